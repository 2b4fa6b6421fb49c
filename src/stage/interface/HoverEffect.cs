using Vorel.Cameras;
using Vorel.Flow;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Enlarges the button under the mouse a little, to show that it can be pressed.</summary>
sealed class HoverEffect : Component
{
    readonly List<ButtonBounce> buttons = [];
    ButtonBounce? hovered;
    Vector2 lastMousePosition;

    protected override void OnFrame()
    {
        if (Input.Touches.Length > 0 || Input.MousePosition == lastMousePosition) return;
        lastMousePosition = Input.MousePosition;
        var current = Find();
        if (ReferenceEquals(current, hovered)) return;
        if (hovered is { Exists: true }) hovered.IsHovered = false;
        hovered = current;
        current?.IsHovered = true;
    }

    // The smallest, if several overlap.
    ButtonBounce? Find()
    {
        if (FlowManager.Current?.CurrentView is not { } view || !FlowManager.IsTouchInputEnabled
            || CameraManager.Instance.GUICamera is not { } camera) return null;
        var point = camera.ScreenToWorld(new(lastMousePosition, 0));
        ButtonBounce? best = null;
        float min = float.MaxValue;
        view.Node.FindAll(buttons);
        foreach (var it in buttons)
        {
            if (!it.Node.ActiveInTree || it.Node.Get<UIButton>() is not { IsEnabled: true }
                || it.Node.Get<Collider>() is not { Enabled: true, Bounds: var area }) continue;
            if (area.Size.X >= min || !area.Contains(point with { Z = area.Center.Z })) continue;
            (best, min) = (it, area.Size.X);
        }
        return best;
    }
}
