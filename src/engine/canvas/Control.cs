namespace Engine.Canvases;

public enum ControlState { Normal, Hovered, Pressed, Focused, Disabled }

/// <summary>Base of everything that can be focused and pressed: buttons, toggles, sliders. Shows its state by color or sprite.</summary>
public abstract class Control : Component, IPointerListener
{
    internal static readonly LiveList<Control> Live = new();

    [Stored] bool isInteractable = true;
    bool isHovered, isPressed, isFocused, isStateShown;
    ControlState state;

    protected Control() => Node?.GetOrAddRect();

    public virtual bool IsInteractable
    {
        get => isInteractable;
        set
        {
            if (isInteractable == value) return;
            isInteractable = value;
            if (IsLive) Refresh(false);
        }
    }

    /// <summary>True if neither the control itself nor a group above it is disabled.</summary>
    public bool CanInteract
    {
        get
        {
            if (!isInteractable) return false;
            for (var it = Node; it is not null; it = it.Parent)
                foreach (var component in it.ComponentList)
                    if (component is CanvasGroup { Enabled: true, IsInteractable: false }) return false;
            return true;
        }
    }

    public Graphic? StateGraphic;
    public StateColors Colors
    {
        get => colors;
        set
        {
            colors = value;
            if (IsActivated) Refresh(true);
        }
    }
    [Stored] StateColors colors = new();

    /// <summary>Sprites used instead of colors, for those states that have one.</summary>
    public StateSprites? Sprites;
    public FocusNeighbors Neighbors = new();

    /// <summary>Gets the focus first when keys are used.</summary>
    [Stored] public bool IsDefault;

    internal override void Activate()
    {
        Live.Add(this);
        (isHovered, isPressed, isFocused) = (false, false, false);
        Refresh(true);
    }

    internal override void Deactivate()
    {
        Live.Remove(this);
        InputDispatcher.ReleaseFocus(this);
        isHovered = isPressed = isFocused = isStateShown = false;
    }

    public void Focus()
    {
        if (InputDispatcher.Current is { } dispatcher) dispatcher.Focused = this;
    }

    /// <summary>The control that an arrow key leads to from here.</summary>
    public Control? FindNeighbor(Vector2 direction)
    {
        bool isVertical = MathF.Abs(direction.Y) > MathF.Abs(direction.X);
        if (Neighbors.IsNone) return null;
        if (!Neighbors.IsAutomatic)
        {
            var next = isVertical ? direction.Y > 0 ? Neighbors.Up : Neighbors.Down : direction.X > 0 ? Neighbors.Right : Neighbors.Left;
            return next is { IsLive: true } ? next : null;
        }
        return Nearest(direction);
    }

    // The nearest control ahead; sideways distance counts double.
    Control? Nearest(Vector2 direction)
    {
        var from = Center;
        Control? best = null;
        float min = float.MaxValue;
        foreach (var it in Live.Items)
        {
            if (it is null || it == this || it.Neighbors.IsNone || !it.CanInteract) continue;
            var step = it.Center - from;
            float ahead = step.X * direction.X + step.Y * direction.Y, aside = MathF.Abs(step.X * direction.Y - step.Y * direction.X);
            if (ahead <= 1e-3f || ahead + 2 * aside >= min) continue;
            (best, min) = (it, ahead + 2 * aside);
        }
        return best;
    }

    Vector3 Center
    {
        get
        {
            var a = Node.Rect!.LocalBounds;
            return Node.ToWorld(new(a.X + a.Width / 2, a.Y + a.Height / 2, 0));
        }
    }

    /// <summary>Moves the focus. Sliders use some of the arrows themselves.</summary>
    protected internal virtual void OnArrow(Vector2 direction) => FindNeighbor(direction)?.Focus();

    public virtual bool TakesDrags => false;
    public virtual bool TakesHorizontalDrag(Pointer pointer) => false;
    public virtual void OnEnter(Pointer pointer) { isHovered = true; Refresh(false); }
    public virtual void OnLeave(Pointer pointer) { isHovered = false; Refresh(false); }

    public virtual void OnDown(Pointer pointer)
    {
        isPressed = true;
        if (CanInteract && !Neighbors.IsNone) Focus();
        Refresh(false);
    }

    public virtual void OnDrag(Pointer pointer) { }
    public virtual void OnDragBegun(Pointer pointer) { }
    public virtual void OnDragEnded(Pointer pointer) { }
    public virtual void OnUp(Pointer pointer) { isPressed = false; Refresh(false); }
    public virtual void OnClick(Pointer pointer) { }
    public virtual void OnFocusChanged(bool on) { isFocused = on; Refresh(false); }
    public virtual void OnSubmit() { }

    protected virtual void OnStateChanged(ControlState newState, bool instant)
    {
        if (StateGraphic is not { } target) return;
        if (Sprites is { } sprites && target is Image image)
            image.Sprite = sprites.Of(newState) ?? sprites.Of(newState == ControlState.Focused ? ControlState.Hovered : ControlState.Normal) ?? sprites.Normal;
        else target.FadeTint(Colors.Of(newState), instant ? 0 : Colors.FadeDuration);
    }

    ControlState CurrentState => !CanInteract ? ControlState.Disabled : isPressed && isHovered ? ControlState.Pressed : isFocused ? ControlState.Focused
        : isHovered ? ControlState.Hovered : ControlState.Normal;

    /// <summary>Runs after each layout: groups above may have changed.</summary>
    internal virtual void UpdateVisuals() { if (CurrentState != state) Refresh(false); }

    void Refresh(bool instant)
    {
        var now = CurrentState;
        if (isStateShown && now == state && !instant) return;
        (state, isStateShown) = (now, true);
        OnStateChanged(now, instant);
    }
}

/// <summary>Tints of the StateGraphic for each state.</summary>
[Record]
public sealed class StateColors
{
    public Color Normal = new(1, 1, 1), Hovered = Gray(245), Pressed = Gray(200), Focused = Gray(245), Disabled = Gray(200) with { A = 128 / 255f };
    public float Multiplier = 1, FadeDuration = 0.1f;

    static Color Gray(int tone) => new(tone / 255f, tone / 255f, tone / 255f);

    public Color Of(ControlState state)
    {
        var it = state switch { ControlState.Hovered => Hovered, ControlState.Pressed => Pressed, ControlState.Focused => Focused,
            ControlState.Disabled => Disabled, _ => Normal };
        return new(it.R * Multiplier, it.G * Multiplier, it.B * Multiplier, it.A * Multiplier);
    }

    public StateColors Copy() => (StateColors)MemberwiseClone();
}

[Record]
public sealed class StateSprites
{
    public Sprite? Normal, Hovered, Pressed, Focused, Disabled;

    internal Sprite? Of(ControlState state) =>
        state switch { ControlState.Hovered => Hovered, ControlState.Pressed => Pressed, ControlState.Focused => Focused,
            ControlState.Disabled => Disabled, _ => Normal };
}

/// <summary>Where the arrow keys lead. IsAutomatic: to the nearest control in that direction.</summary>
[Record]
public sealed class FocusNeighbors
{
    public Control? Up, Down, Left, Right;
    public bool IsAutomatic = true, IsNone;
}
