using Vorel.Cameras;
using Vorel.Flow;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>What lies under the mouse swells a little: it can be pressed.</summary>
sealed class PointerAnswer : Component
{
    readonly List<ButtonBounce> buttons = [];
    ButtonBounce? over;
    Vector2 last;

    protected override void OnFrame()
    {
        if (Input.Touches.Length > 0 || Input.Mouse == last) return;
        last = Input.Mouse;
        var now = Find();
        if (ReferenceEquals(now, over)) return;
        if (over is { Exists: true }) over.IsPointedAt = false;
        over = now;
        now?.IsPointedAt = true;
    }

    // Of several that lie on each other the smallest.
    ButtonBounce? Find()
    {
        if (FlowManager.Current?.CurrentView is not { } view || !FlowManager.IsTouchInputEnabled
            || CameraManager.Instance.GUICamera is not { } eye) return null;
        var point = eye.FromScreen(new(last, 0));
        ButtonBounce? best = null;
        float least = float.MaxValue;
        view.Node.All(buttons);
        foreach (var it in buttons)
        {
            if (!it.Node.ActiveInTree || it.Node.Get<UIButton>() is not { IsEnabled: true }
                || it.Node.Get<Collider>() is not { Enabled: true, Bounds: var area }) continue;
            if (area.Size.X >= least || !area.Has(point with { Z = area.Center.Z })) continue;
            (best, least) = (it, area.Size.X);
        }
        return best;
    }
}
