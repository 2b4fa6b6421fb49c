using Vorel.Cameras;
using Vorel.Permissions;

namespace Vorel.Flow;

/// <summary>Frames the system's camera permission dialog with four boxes, points at its OK button, and closes once the answer is known.</summary>
public class PermissionsGuide : View
{
    static readonly Vector2 arrowOffset = new(-20, -40);

    [Stored] public Node? Arrow;
    [Stored] public BoxCollider TopText = null!, LeftText = null!, RightText = null!, BottomText = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (CameraManager.Instance.GUICamera is { } camera)
        {
            var (popup, min, max) = (Permissions.Permissions.NativePopupBounds, camera.ViewportToWorld(Vector3.Zero), camera.ViewportToWorld(Vector3.One));
            float width = max.X - min.X, height = popup.Size.Y;
            SetBox(TopText, 0, (max.Y + popup.Max.Y) / 2, width, max.Y - popup.Max.Y);
            SetBox(LeftText, (min.X + popup.Min.X) / 2, 0, popup.Min.X - min.X, height);
            SetBox(RightText, (max.X + popup.Max.X) / 2, 0, max.X - popup.Max.X, height);
            SetBox(BottomText, 0, (min.Y + popup.Min.Y) / 2, width, popup.Min.Y - min.Y);
        }
        PointAtButton();
        if (FlowManager.IsInstanceNull) OnViewLoaded([]);
    }

    static void SetBox(BoxCollider box, float x, float y, float width, float height)
    {
        box.Node.Position = new(x, y, box.Node.Position.Z);
        box.Size = new(Math.Abs(width), Math.Abs(height), 1);
    }

    void PointAtButton()
    {
        if (Arrow == null) return;
        var button = Permissions.Permissions.NativeOkButtonBounds;
        Arrow.Position = new(button.Min.X + arrowOffset.X, button.Min.Y + arrowOffset.Y, Arrow.Position.Z);
        Arrow.Up = button.Center with { Z = Arrow.Position.Z } - Arrow.Position;
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (Permissions.Permissions.GetDeviceStatus(PermissionMediaType.Camera) != PermissionStatusType.Unknown) OnPermissionsComplete();
        else Request(PermissionMediaType.Camera);
    }

    public virtual void RequestMicPermission() => Request(PermissionMediaType.Mic);

    void Request(PermissionMediaType media) => Permissions.Permissions.RequestPermission(media, Node.Name, nameof(OnPermissionsComplete));

    public virtual void OnPermissionsComplete()
    {
        FlowManager.Current?.TriggerAction("CLOSE");
    }
}
