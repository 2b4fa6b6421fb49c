namespace Engine.Canvases;

/// <summary>Sends fingers, mouse, keys and gamepad to the canvases. Only the latest enabled one acts.</summary>
[Order(-1001)]
public class TapSystem : Component
{
    static readonly LiveList<TapSystem> live = new();

    readonly List<Tap> taps = [];
    Choice? selected;
    Vector2 mouse = new(float.NaN);
    bool hasScrolled;

    public static TapSystem? Current
    {
        get
        {
            for (int i = live.Count - 1; i >= 0; i--)
                if (live[i] is { } it) return it;
            return null;
        }
    }

    /// <summary>In pixels: a finger that strays farther drags.</summary>
    public float DragThreshold = MathF.Max(1, MathF.Round(Host.Dpi * 0.1f));

    /// <summary>Selected as soon as this system acts.</summary>
    public Choice? First;

    /// <summary>Whether the player walks by keys or gamepad just now.</summary>
    public bool UsesKeys { get; private set; }

    public Choice? Selected
    {
        get => selected.IfExists();
        set
        {
            if (ReferenceEquals(selected, value)) return;
            var old = selected.IfExists();
            selected = value;
            Try(old, null, static (it, _) => it.OnSelected(false));
            if (ReferenceEquals(selected, value)) Try(value, null, static (it, _) => it.OnSelected(true));
        }
    }

    internal override void WentLive() => live.Add(this);

    internal override void WentStill()
    {
        live.Remove(this);
        foreach (var tap in taps) Drop(tap);
        taps.Clear();
        Selected = null;
    }

    internal static void Forget(Choice it)
    {
        foreach (var system in live.Items)
            if (system is not null && ReferenceEquals(system.selected, it)) system.selected = null;
    }

    protected override void OnFirstFrame()
    {
        if (First.IfExists() is { IsLive: true } first && Selected is not { Exists: true }) Selected = first;
    }

    protected override void OnFrame()
    {
        if (Current != this)
        {
            foreach (var tap in taps) Drop(tap);
            taps.Clear();
            return;
        }
        foreach (var touch in Input.Touches) Take(touch);
        if (Input.Touches.Length == 0) Hover();
        if (Input.Wheel != 0) ListFor(Input.Mouse)?.OnWheel(Input.Wheel);
        foreach (var (way, key) in Walking.Steps)
            if (Input.WentDown(key)) Step(way);
        foreach (var key in Walking.Presses)
            if (Input.WentDown(key)) Submit();
    }

    // Beside its list a page scrolls, too.
    ScrollView? ListFor(Vector2 place) => Painting.At(place)?.Node.FindUp<ScrollView>() ?? Node.Parent?.Find<ScrollView>();

    Tap Of(int finger)
    {
        foreach (var tap in taps) if (tap.Finger == finger) return tap;
        var it = new Tap(finger);
        taps.Add(it);
        return it;
    }

    void Take(Touch touch)
    {
        UsesKeys = false;
        var tap = Of(touch.Finger);
        tap.Position = touch.Position;
        if (touch.Phase == Phase.Began) Begin(tap);
        else if (tap.IsOn)
        {
            if (touch.Phase == Phase.Canceled) { Drop(tap); return; }
            Follow(tap);
            if (touch.Phase == Phase.Ended) End(tap);
        }
    }

    void Begin(Tap tap)
    {
        tap.IsOn = true;
        (tap.IsDragging, tap.HasPulled, tap.IsMeant) = (false, false, Input.IsMeant);
        tap.From = tap.Position;
        Enter(tap, Painting.At(tap.Position));
        tap.Pressed = tap.Over;
        if (tap.Pressed != null) Input.Asks();
        tap.Dragged = DraggedFrom(tap.Target);
        if (Selected is { } before && !ReferenceEquals(before, tap.Pressed)) Selected = null;
        Try(tap.Pressed, tap, static (it, tap) => it.OnDown(tap!));
        if (!ReferenceEquals(tap.Dragged, tap.Pressed) && tap.Dragged is ScrollView view) view.OnDown(tap);
    }

    void Follow(Tap tap)
    {
        Enter(tap, Painting.At(tap.Position));
        tap.HasPulled |= Vector2.Distance(tap.From, tap.Position) >= Input.PullHere;
        if (!tap.IsDragging && Vector2.Distance(tap.From, tap.Position) >= DragThreshold)
        {
            tap.IsDragging = true;
            var step = tap.Position - tap.From;
            if (MathF.Abs(step.X) > MathF.Abs(step.Y) && tap.Pressed?.TakesPush(tap) == true) tap.Dragged = tap.Pressed;
            // what lies on a moving list is let go
            if (tap.Dragged is { } mover && !ReferenceEquals(mover, tap.Pressed))
            {
                Try(tap.Pressed, tap, static (it, tap) => it.OnUp(tap!));
                tap.Pressed = null;
            }
            Try(tap.Dragged, tap, static (it, tap) => it.OnDragBegun(tap!));
        }
        if (tap.IsDragging && !tap.Position.Equals(tap.Last)) Try(tap.Dragged, tap, static (it, tap) => it.OnDrag(tap!));
        tap.Last = tap.Position;
    }

    void End(Tap tap)
    {
        if (!tap.IsMeant || tap.HasPulled)
        {
            Drop(tap);
            return;
        }
        var pressed = tap.Pressed;
        bool isClick = pressed != null && ReferenceEquals(pressed, tap.Over);
        Try(pressed, tap, static (it, tap) => it.OnUp(tap!));
        if (isClick) Try(pressed, tap, static (it, tap) => it.OnClick(tap!));
        if (tap.IsDragging) Try(tap.Dragged, tap, static (it, tap) => it.OnDragEnded(tap!));
        tap.LetGo();
        // the mouse stays where it is, a finger is gone
        if (Input.WentUp(0) && tap.Finger == 0) mouse = tap.Position;
        else Enter(tap, null);
    }

    // The system sleeps, or the window lost its focus: no click. Who has been left does not take the end for a press.
    static void Drop(Tap tap)
    {
        Enter(tap, null);
        if (tap.IsOn)
        {
            Try(tap.Pressed, tap, static (it, tap) => it.OnUp(tap!));
            if (tap.IsDragging) Try(tap.Dragged, tap, static (it, tap) => it.OnDragEnded(tap!));
        }
        tap.LetGo();
    }

    /// <summary>Under a mouse that rests lies something else now.</summary>
    internal static void Scrolled()
    {
        if (Current is { } it) it.hasScrolled = true;
    }

    void Hover()
    {
        if (hasScrolled && !UsesKeys && Input.Mouse.Equals(mouse) && Of(0) is { Target: not null } resting) Enter(resting, Painting.At(mouse));
        hasScrolled = false;
        if (Input.Mouse.Equals(mouse)) return;
        bool isFirst = float.IsNaN(mouse.X);
        mouse = Input.Mouse;
        if (isFirst) return;
        UsesKeys = false;
        var tap = Of(0);
        tap.Position = mouse;
        Enter(tap, Painting.At(mouse));
    }

    static void Enter(Tap tap, Graphic? target)
    {
        tap.Target = target;
        var over = target?.Node.FindUp<ITaps>();
        if (ReferenceEquals(over, tap.Over)) return;
        var old = tap.Over;
        tap.Over = over;
        Try(old, tap, static (it, tap) => it.OnLeave(tap!));
        Try(over, tap, static (it, tap) => it.OnEnter(tap!));
    }

    static ITaps? DraggedFrom(Graphic? target)
    {
        for (var node = target?.Node; node is not null; node = node.Parent)
            foreach (var it in node.ComponentList)
                if (it is ITaps { TakesDrags: true } taps && it.IsLive) return taps;
        return null;
    }

    // Without a choice, the first arrow or press only shows where the player is.
    void Step(Vector2 way)
    {
        UsesKeys = true;
        if (Selected is { IsLive: true } from) from.OnArrow(way);
        else Selected = Start();
    }

    // What a finger has touched last is not framed yet; what a screen begins with is.
    void Submit()
    {
        Input.Asks();
        bool isFramed = Input.IsMeant && (UsesKeys || ReferenceEquals(Selected, First));
        UsesKeys = true;
        if (Selected is not { IsLive: true } it) Selected = Start();
        else if (isFramed) Try(it, null, static (it, _) => it.OnSubmit());
    }

    /// <summary>As if a finger had tapped it.</summary>
    public void Press(Choice it)
    {
        Selected = it;
        var tap = new Tap(-1) { Target = it.Target, Over = it };
        Try(it, tap, static (it, tap) => it.OnEnter(tap!));
        Try(it, tap, static (it, tap) => it.OnDown(tap!));
        Try(it, tap, static (it, tap) => it.OnUp(tap!));
    }

    // On the topmost canvas that has any: the one that leads on, else the first.
    Choice? Start()
    {
        if (First.IfExists() is { IsLive: true, CanAct: true } first) return first;
        var all = Canvas.Sorted();
        for (int i = all.Count - 1; i >= 0; i--)
        {
            Choice? best = null;
            foreach (var it in Choice.Live.Items)
                if (it is { Links.IsNone: false, CanAct: true } && it.Node.IsBelow(all[i].Node) && IsSeen(it)
                    && (best is null || (it.LeadsOn == best.LeadsOn ? it.Node.IsBefore(best.Node) : it.LeadsOn)))
                    best = it;
            if (best is not null) return best;
        }
        return null;
    }

    static bool IsSeen(Choice it) => it.Target is not { IsOpen: false };

    static void Try(ITaps? it, Tap? tap, Action<ITaps, Tap?> tell)
    {
        if (it is null or EngineObject { Exists: false }) return;
        try { tell(it, tap); }
        catch (Exception error) { Log.Error(error); }
    }
}
