namespace Engine.Canvases;

/// <summary>Dispatches touches, mouse, keys and gamepad to the canvases. Only the most recently enabled one is active.</summary>
[Order(-1001)]
public class InputDispatcher : Component
{
    static readonly LiveList<InputDispatcher> live = new();

    readonly List<Pointer> pointers = [];
    Control? focused;
    Vector2 lastMouse = new(float.NaN);
    bool hasScrolled;

    public static InputDispatcher? Current
    {
        get
        {
            for (int i = live.Count - 1; i >= 0; i--)
                if (live[i] is { } it) return it;
            return null;
        }
    }

    /// <summary>Pixels that a pressed pointer must move to start a drag.</summary>
    public float DragThreshold = MathF.Max(1, MathF.Round(Host.Dpi * 0.1f));

    /// <summary>Focused at first, and when keys are used without a focus.</summary>
    public Control? InitialFocus;

    /// <summary>True while the player navigates by keys or gamepad.</summary>
    public bool UsesKeys { get; private set; }

    public Control? Focused
    {
        get => focused.IfExists();
        set
        {
            if (ReferenceEquals(focused, value)) return;
            var old = focused.IfExists();
            focused = value;
            Dispatch(old, null, static (it, _) => it.OnFocusChanged(false));
            if (ReferenceEquals(focused, value)) Dispatch(value, null, static (it, _) => it.OnFocusChanged(true));
        }
    }

    internal override void Activate() => live.Add(this);

    internal override void Deactivate()
    {
        live.Remove(this);
        foreach (var pointer in pointers) PointerCancel(pointer);
        pointers.Clear();
        Focused = null;
    }

    internal static void ReleaseFocus(Control it)
    {
        foreach (var dispatcher in live.Items)
            if (dispatcher is not null && ReferenceEquals(dispatcher.focused, it)) dispatcher.focused = null;
    }

    protected override void OnFirstFrame()
    {
        if (InitialFocus.IfExists() is { IsLive: true } first && Focused is not { Exists: true }) Focused = first;
    }

    protected override void OnFrame()
    {
        if (Current != this)
        {
            foreach (var pointer in pointers) PointerCancel(pointer);
            pointers.Clear();
            return;
        }
        foreach (var touch in Input.Touches) Process(touch);
        if (Input.Touches.Length == 0) Hover();
        if (Input.Wheel != 0) FindScrollView(Input.MousePosition)?.OnWheel(Input.Wheel);
        foreach (var (direction, key) in NavigationKeys.Directions)
            if (Input.JustPressed(key)) MoveFocus(direction);
        foreach (var key in NavigationKeys.Submit)
            if (Input.JustPressed(key)) Submit();
    }

    // A page also scrolls when the pointer is beside its list.
    ScrollView? FindScrollView(Vector2 position) => VisualTree.HitTest(position)?.Node.FindUp<ScrollView>() ?? Node.Parent?.Find<ScrollView>();

    Pointer GetPointer(int finger)
    {
        foreach (var pointer in pointers) if (pointer.Finger == finger) return pointer;
        var it = new Pointer(finger);
        pointers.Add(it);
        return it;
    }

    void Process(Touch touch)
    {
        UsesKeys = false;
        var pointer = GetPointer(touch.Finger);
        pointer.Position = touch.Position;
        if (touch.Phase == TouchPhase.Began) PointerDown(pointer);
        else if (pointer.IsDown)
        {
            if (touch.Phase == TouchPhase.Canceled) { PointerCancel(pointer); return; }
            PointerMove(pointer);
            if (touch.Phase == TouchPhase.Ended) PointerUp(pointer);
        }
    }

    void PointerDown(Pointer pointer)
    {
        pointer.IsDown = true;
        (pointer.IsDragging, pointer.IsTapCanceled, pointer.IsIntended) = (false, false, Input.IsIntended);
        pointer.StartPosition = pointer.Position;
        SetTarget(pointer, VisualTree.HitTest(pointer.Position));
        pointer.Pressed = pointer.Hovered;
        if (pointer.Pressed != null) Input.NoteControlPress();
        pointer.Dragged = FindDragTarget(pointer.Target);
        if (Focused is { } before && !ReferenceEquals(before, pointer.Pressed)) Focused = null;
        Dispatch(pointer.Pressed, pointer, static (it, pointer) => it.OnDown(pointer!));
        if (!ReferenceEquals(pointer.Dragged, pointer.Pressed) && pointer.Dragged is ScrollView view) view.OnDown(pointer);
    }

    void PointerMove(Pointer pointer)
    {
        SetTarget(pointer, VisualTree.HitTest(pointer.Position));
        pointer.IsTapCanceled |= Vector2.Distance(pointer.StartPosition, pointer.Position) >= Input.TapCancelDistance;
        if (!pointer.IsDragging && Vector2.Distance(pointer.StartPosition, pointer.Position) >= DragThreshold)
        {
            pointer.IsDragging = true;
            var step = pointer.Position - pointer.StartPosition;
            if (MathF.Abs(step.X) > MathF.Abs(step.Y) && pointer.Pressed?.TakesHorizontalDrag(pointer) == true) pointer.Dragged = pointer.Pressed;
            // a control on a list that starts to move is released
            if (pointer.Dragged is { } mover && !ReferenceEquals(mover, pointer.Pressed))
            {
                Dispatch(pointer.Pressed, pointer, static (it, pointer) => it.OnUp(pointer!));
                pointer.Pressed = null;
            }
            Dispatch(pointer.Dragged, pointer, static (it, pointer) => it.OnDragBegun(pointer!));
        }
        if (pointer.IsDragging && !pointer.Position.Equals(pointer.LastPosition)) Dispatch(pointer.Dragged, pointer, static (it, pointer) => it.OnDrag(pointer!));
        pointer.LastPosition = pointer.Position;
    }

    void PointerUp(Pointer pointer)
    {
        if (!pointer.IsIntended || pointer.IsTapCanceled)
        {
            PointerCancel(pointer);
            return;
        }
        var pressed = pointer.Pressed;
        bool isClick = pressed != null && ReferenceEquals(pressed, pointer.Hovered);
        Dispatch(pressed, pointer, static (it, pointer) => it.OnUp(pointer!));
        if (isClick) Dispatch(pressed, pointer, static (it, pointer) => it.OnClick(pointer!));
        if (pointer.IsDragging) Dispatch(pointer.Dragged, pointer, static (it, pointer) => it.OnDragEnded(pointer!));
        pointer.Release();
        // the mouse stays where it is, a finger is gone
        if (Input.JustReleased(0) && pointer.Finger == 0) lastMouse = pointer.Position;
        else SetTarget(pointer, null);
    }

    // Ends a press without a click, as when the window becomes inactive. OnLeave comes first, so that OnUp is not taken for a press.
    static void PointerCancel(Pointer pointer)
    {
        SetTarget(pointer, null);
        if (pointer.IsDown)
        {
            Dispatch(pointer.Pressed, pointer, static (it, pointer) => it.OnUp(pointer!));
            if (pointer.IsDragging) Dispatch(pointer.Dragged, pointer, static (it, pointer) => it.OnDragEnded(pointer!));
        }
        pointer.Release();
    }

    /// <summary>Called after scrolling: another control may be under a resting mouse now.</summary>
    internal static void NoteScroll()
    {
        if (Current is { } it) it.hasScrolled = true;
    }

    void Hover()
    {
        if (hasScrolled && !UsesKeys && Input.MousePosition.Equals(lastMouse) && GetPointer(0) is { Target: not null } resting)
            SetTarget(resting, VisualTree.HitTest(lastMouse));
        hasScrolled = false;
        if (Input.MousePosition.Equals(lastMouse)) return;
        bool isFirst = float.IsNaN(lastMouse.X);
        lastMouse = Input.MousePosition;
        if (isFirst) return;
        UsesKeys = false;
        var pointer = GetPointer(0);
        pointer.Position = lastMouse;
        SetTarget(pointer, VisualTree.HitTest(lastMouse));
    }

    static void SetTarget(Pointer pointer, Graphic? target)
    {
        pointer.Target = target;
        var over = target?.Node.FindUp<IPointerListener>();
        if (ReferenceEquals(over, pointer.Hovered)) return;
        var old = pointer.Hovered;
        pointer.Hovered = over;
        Dispatch(old, pointer, static (it, pointer) => it.OnLeave(pointer!));
        Dispatch(over, pointer, static (it, pointer) => it.OnEnter(pointer!));
    }

    static IPointerListener? FindDragTarget(Graphic? target)
    {
        for (var node = target?.Node; node is not null; node = node.Parent)
            foreach (var it in node.ComponentList)
                if (it is IPointerListener { TakesDrags: true } listener && it.IsLive) return listener;
        return null;
    }

    // Without a focus, the first arrow or press only shows where the player is.
    void MoveFocus(Vector2 direction)
    {
        UsesKeys = true;
        if (Focused is { IsLive: true } from) from.OnArrow(direction);
        else Focused = FindInitialFocus();
    }

    // While the focus is not shown, as after a touch, the first press only shows it. InitialFocus reacts at once.
    void Submit()
    {
        bool canSubmit = UsesKeys || ReferenceEquals(Focused, InitialFocus);
        UsesKeys = true;
        if (Focused is not { IsLive: true } it)
        {
            Focused = FindInitialFocus();
            return;
        }
        Input.NoteControlPress();
        if (canSubmit && Input.IsIntended) Dispatch(it, null, static (it, _) => it.OnSubmit());
    }

    /// <summary>Presses and releases the control like a finger, but without OnClick.</summary>
    public void Press(Control it)
    {
        Focused = it;
        var pointer = new Pointer(-1) { Target = it.StateGraphic, Hovered = it };
        Dispatch(it, pointer, static (it, pointer) => it.OnEnter(pointer!));
        Dispatch(it, pointer, static (it, pointer) => it.OnDown(pointer!));
        Dispatch(it, pointer, static (it, pointer) => it.OnUp(pointer!));
    }

    // On the topmost canvas that has controls: the default one, else the first.
    Control? FindInitialFocus()
    {
        if (InitialFocus.IfExists() is { IsLive: true, CanInteract: true } first) return first;
        var all = Canvas.Sorted();
        for (int i = all.Count - 1; i >= 0; i--)
        {
            Control? best = null;
            foreach (var it in Control.Live.Items)
                if (it is { Neighbors.IsNone: false, CanInteract: true } && it.Node.IsDescendantOf(all[i].Node) && IsReachable(it)
                    && (best is null || (it.IsDefault == best.IsDefault ? it.Node.IsBeforeInTree(best.Node) : it.IsDefault)))
                    best = it;
            if (best is not null) return best;
        }
        return null;
    }

    static bool IsReachable(Control it) => it.StateGraphic is not { IsReachable: false };

    static void Dispatch(IPointerListener? it, Pointer? pointer, Action<IPointerListener, Pointer?> notify)
    {
        if (it is null or EngineObject { Exists: false }) return;
        try { notify(it, pointer); }
        catch (Exception error) { Log.Error(error); }
    }
}
