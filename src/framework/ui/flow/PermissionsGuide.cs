using Vorel.Cameras;
using Vorel.Permissions;

namespace Vorel.Flow;

/// <summary>Frames the system's camera permission dialog with four boxes, points at its OK button, and closes once the answer is known.</summary>
public class PermissionsGuide : View
{
    static readonly Vector2 besideButton = new(-20, -40);

    [Stored] public Node? Arrow;
    [Stored] public BoxCollider TopText = null!, LeftText = null!, RightText = null!, BottomText = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (CameraManager.Instance.GUICamera is { } camera)
        {
            var (popup, low, high) = (Permissions.Permissions.NativePopupBounds, camera.ViewportToWorld(Vector3.Zero), camera.ViewportToWorld(Vector3.One));
            float width = high.X - low.X, tall = popup.Size.Y;
            SetBox(TopText, 0, (high.Y + popup.Max.Y) / 2, width, high.Y - popup.Max.Y);
            SetBox(LeftText, (low.X + popup.Min.X) / 2, 0, popup.Min.X - low.X, tall);
            SetBox(RightText, (high.X + popup.Max.X) / 2, 0, high.X - popup.Max.X, tall);
            SetBox(BottomText, 0, (low.Y + popup.Min.Y) / 2, width, popup.Min.Y - low.Y);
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
        Arrow.Position = new(button.Min.X + besideButton.X, button.Min.Y + besideButton.Y, Arrow.Position.Z);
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
