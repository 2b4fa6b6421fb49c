using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>Lets keys and gamepad walk over the buttons of the screen on top and press them. A finger or the mouse ends it.</summary>
public partial class KeyFocus : Component
{
    const float Sideways = 2;                                       // a step to the side counts double: the straight way is preferred
    const int KeptPlaces = 6;
    const float Haste = 2;                                          // so long a new frame also waits for a pause between two presses

    readonly List<BaseTouchable> buttons = [];
    readonly List<BaseTouchable> places = [];                       // where the player was, the latest last: he is there again when an apple is eaten or a popup closed
    IButton? pressed;
    Vector2? gap;                                                   // where the framed button stood before a step turned it away
    float surprised;                                                // seconds: so long a press changes nothing
    float hasty;
    bool usesKeys, isRefused;                                       // the press that goes on is only seen

    /// <summary>Not a finger, as far as one knows.</summary>
    public bool IsInUse => usesKeys;

    /// <summary>The button that a press would reach.</summary>
    public BaseTouchable? Chosen { get; private set; }

    protected override void OnFrame()
    {
        if (Input.Touches.Length > 0)
        {
            usesKeys = false;
            gap = null;
            PutDown();
            Choose(null);
        }
        if (FlowManager.Current?.CurrentView is not { UsesKeys: false, IsAtRest: true } view)       // what lies over it has keys of its own
        {
            (pressed, gap) = (null, null);
            Choose(null);
            return;
        }
        surprised -= Time.RealDelta;
        hasty -= Time.RealDelta;
        if (!FlowManager.IsTouchInputEnabled || TouchManager.Instance.IsResting)          // a short show: whoever was chosen stays it
        {
            Once.Take(ref pressed)?.OnButtonCancel();
            return;
        }
        TurnWheel(view);
        foreach (var key in Walking.Turns) usesKeys |= Input.WentDown(key);
        if (Chosen is not null)
        {
            if (!Chosen.Exists || !CanPress(Chosen, view)) Lead(gap is null ? Before(view) : null);
            else if (HasPassed(Chosen)) Choose(null);
        }
        else if (gap is { } place)
        {
            Collect(view);
            foreach (var next in buttons)
                if (Vector2.Distance(Place(next), place) < 1)
                {
                    Lead(next);
                    break;
                }
        }
        TakeWhatCame(view);
        if (IsCarrying)
        {
            Carry();
            return;
        }

        foreach (var (way, key) in Walking.Steps)
        {
            if (!Input.WentDown(key)) continue;
            if (view.TakesStep(way, Chosen))
            {
                if (Chosen == null) places.Clear();                 // who went on is no longer there
                else if (Chosen.Node.FindUp<ScrollableView>() is null) gap = Place(Chosen);
                continue;
            }
            gap = null;
            Step(view, Next(view, way));
            surprised = Input.IsHurried && Chosen is UIButton { LeadsOn: false } ? Walking.Surprise : 0;      // what costs or leads away asks for a pause
        }
        foreach (var key in Walking.Presses)
        {
            if (Input.WentDown(key)) Press(view);
            if (Input.WentUp(key)) Release();
        }
    }

    // Nobody asked for it: what is framed now was not seen yet.
    void Lead(BaseTouchable? to)
    {
        Choose(to);
        surprised = Walking.Surprise;
        if (to != null) gap = null;
    }

    void Step(View view, BaseTouchable? to)
    {
        Choose(to);
        if (to != null) Remember(to);
        if (to is KeyThing thing) thing.OnReached();
        if (to?.Node.FindUp<ScrollableView>() is { } list) list.Show(to.Node, to.Node.Get<Collider>()!.Bounds.Size.Y);
    }

    void Remember(BaseTouchable place)
    {
        places.Remove(place);
        places.Add(place);
        if (places.Count > KeptPlaces) places.RemoveAt(0);
    }

    // Its list went on without it.
    bool HasPassed(BaseTouchable button) => button.Node.FindUp<ScrollableView>() is { IsGliding: false } list && !list.Shows(button.Node);

    // Does what is framed. Where nothing is, it only shows where the player is: who is still jumping there neither pays nor leaves.
    void Press(View view)
    {
        if (Chosen == null)
        {
            Step(view, First(view));
            (surprised, hasty) = (Walking.Surprise, Chosen is UIButton { LeadsOn: true } ? 0 : Haste);
            return;
        }
        Input.Asks();
        isRefused = surprised > 0 || !Input.IsMeant;
        if (isRefused && (hasty > 0 || Chosen is KeyThing)) surprised = Walking.Surprise;   // or who drums would take back what the first press did
        if (Chosen is KeyThing thing)
        {
            if (!isRefused) Touch(thing);
        }
        else if (Chosen is IButton button && button.OnButtonDown()) pressed = button;
    }

    void Release()
    {
        if (Chosen is KeyThing { IsCarried: false }) PutDown();
        if (Once.Take(ref pressed) is not { } button || button != Chosen) return;
        int answers = Input.Answers;
        if (isRefused) button.OnButtonCancel();
        else button.OnButtonFire();
        if (Input.Answers != answers) surprised = Walking.Surprise;
    }

    void Choose(BaseTouchable? button)
    {
        usesKeys |= button != null;
        if (ReferenceEquals(button, Chosen)) return;                // one that is gone must be let go as well
        Once.Take(ref pressed)?.OnButtonCancel();
        Chosen = button;
        OnChosen(button);
    }

    protected virtual void OnChosen(BaseTouchable? button) { }

    static bool CanPress(BaseTouchable button, View view) =>
        button.IsLive && button.IsActive && (button is KeyThing thing ? thing.IsThere : button is IButton && button is not UIButton { IsEnabled: false })
        && (button == view.Guest || button.Node.FindUp<View>() == view) && button.Node.Get<Collider>() != null && button.Node.Find<Renderer>() != null;

    void Collect(View view)
    {
        view.Node.All(buttons);
        if (view.Guest is { Exists: true } guest) buttons.Add(guest);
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
            if (button is KeyThing thing && !thing.CanComeFrom(Chosen)) continue;
            var step = Place(button) - from;
            float ahead = Vector2.Dot(step, way), aside = Math.Abs(step.X * way.Y - step.Y * way.X);
            if (ahead < 1 || ahead + Sideways * aside >= least) continue;
            (best, least) = (button, ahead + Sideways * aside);
        }
        return best;
    }

    BaseTouchable? Before(View view)
    {
        places.RemoveAll(static it => !it.Exists);
        for (int i = places.Count - 1; i >= 0; i--)
            if (CanPress(places[i], view)) return places[i];
        return null;
    }

    // Where the player was before, else what leads on. Else the largest button is what the screen is about; of equal ones the last.
    BaseTouchable? First(View view)
    {
        if (Before(view) is { } before) return before;
        Collect(view);
        buttons.RemoveAll(button => button is KeyThing);
        buttons.Reverse();
        return buttons.MaxBy(it => (it is UIButton { LeadsOn: true }, Size(it)));
    }

    static float Size(BaseTouchable button) => button.Node.Get<Collider>()!.Bounds.Size is var size ? size.X * size.Y : 0;

    static Vector2 Place(BaseTouchable button) => new(button.Node.Position.X, button.Node.Position.Y);
}
