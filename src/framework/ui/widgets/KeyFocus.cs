using System.Numerics;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// Lets keys and gamepad walk over the buttons of the screen on top and press them. A finger or the mouse ends it.
public class KeyFocus : Component
{
    const float Sideways = 2;                                       // a step to the side counts double: the straight way is preferred

    static readonly (Vector2 way, Keys key, Keys pad)[] steps =
    [
        (new(-1, 0), Keys.Left, Keys.PadLeft), (new(1, 0), Keys.Right, Keys.PadRight), (new(0, 1), Keys.Up, Keys.PadUp), (new(0, -1), Keys.Down, Keys.PadDown)
    ];
    static readonly Keys[] presses = [Keys.Return, Keys.Space, Keys.PadA];

    readonly List<BaseTouchable> buttons = [];
    BaseTouchable? pressed;

    /// The button that a press would reach.
    public BaseTouchable? Chosen { get; private set; }

    /// Whether the player uses keys just now.
    public bool IsShown => Chosen != null;

    protected override void OnFrame()
    {
        if (Input.Touches.Length > 0) Choose(null);
        if (FlowManager.IsInstanceNull || !FlowManager.IsTouchInputEnabled || FlowManager.Instance.CurrentView is not { UsesKeys: false } view)
        {
            pressed = null;
            Choose(null);
            return;
        }
        if (Chosen != null && !CanPress(Chosen, view)) Choose(null);

        foreach (var (way, key, pad) in steps)
            if ((Input.WentDown(key) || Input.WentDown(pad)) && !view.TakesStep(way, Chosen)) Choose(Next(view, way));
        foreach (var key in presses)
        {
            if (Input.WentDown(key)) Press(view);
            if (Input.WentUp(key)) Release();
        }
    }

    /// The first press only shows where the player is.
    void Press(View view)
    {
        if (Chosen == null) Choose(First(view));
        else if (((IButton)Chosen).OnButtonDown()) pressed = Chosen;
    }

    void Release()
    {
        var button = pressed;
        pressed = null;
        if (button != null && button == Chosen) ((IButton)button).OnButtonFire();
    }

    void Choose(BaseTouchable? button)
    {
        if (button == Chosen) return;
        if (pressed != null) ((IButton)pressed).OnButtonCancel();
        pressed = null;
        Chosen = button;
        OnChosen(button);
    }

    protected virtual void OnChosen(BaseTouchable? button) { }

    static bool CanPress(BaseTouchable button, View view) =>
        button is IButton && button.IsLive && button.IsActive && button is not UIButton { IsEnabled: false }
        && button.Node.FindUp<View>() == view && button.Node.Get<Collider>() != null && button.Node.Find<Renderer>() != null;

    void Collect(View view)
    {
        view.Node.All(buttons);
        buttons.RemoveAll(button => !CanPress(button, view));
    }

    BaseTouchable? Next(View view, Vector2 way)
    {
        if (Chosen == null) return First(view);
        Collect(view);
        var from = Place(Chosen);
        var (best, least) = (Chosen, float.MaxValue);
        foreach (var button in buttons)
        {
            var step = Place(button) - from;
            float ahead = Vector2.Dot(step, way), aside = Math.Abs(step.X * way.Y - step.Y * way.X);
            if (ahead < 1 || ahead + Sideways * aside >= least) continue;
            (best, least) = (button, ahead + Sideways * aside);
        }
        return best;
    }

    /// The largest button is what the screen is about; of equal ones the last.
    BaseTouchable? First(View view)
    {
        Collect(view);
        buttons.Reverse();
        return buttons.MaxBy(Size);
    }

    static float Size(BaseTouchable button) => button.Node.Get<Collider>()!.Bounds.Size is var size ? size.X * size.Y : 0;

    static Vector2 Place(BaseTouchable button) => new(button.Node.Position.X, button.Node.Position.Y);
}
