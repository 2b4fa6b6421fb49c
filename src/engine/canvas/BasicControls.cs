namespace Engine.Canvases;

public class Button : Control
{
    /// <summary>May be replaced by another signal for a while.</summary>
    public Signal Clicked { get; set; } = new();

    public override void OnClick(Pointer pointer) => Press();
    public override void OnSubmit() => Press();
    void Press() { if (CanInteract) Clicked.Fire(); }
}

/// <summary>A switch. In a ToggleGroup, at most one is on.</summary>
public class Toggle : Control
{
    [Stored] bool isOn;
    [Stored] ToggleGroup? group;

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            if (!value && IsActivated && Group is { AllowsNone: false } toggleGroup && !toggleGroup.HasOtherOn(this)) return;
            isOn = value;
            UpdateMark(false);
            if (value && IsActivated) Group?.TurnOffOthers(this);
            Changed.Fire(value);
        }
    }

    /// <summary>Visible while it is on.</summary>
    public Graphic? Mark;
    public Signal<bool> Changed = new();

    /// <summary>If set, the toggle is a sliding switch: dragging from here to the right turns it on, to the left off.</summary>
    [Stored] public Node? Track;

    public ToggleGroup? Group
    {
        get => group.IfExists();
        set
        {
            if (ReferenceEquals(this.group, value)) return;
            this.group?.Members.Remove(this);
            this.group = value;
            if (IsActivated) Join();
        }
    }

    void Join()
    {
        if (Group is not { } toggleGroup || toggleGroup.Members.Contains(this)) return;
        toggleGroup.Members.Add(this);
        if (isOn) toggleGroup.TurnOffOthers(this);
    }

    internal override void Activate()
    {
        base.Activate();
        Join();
        UpdateMark(true);
    }

    internal override void Deactivate()
    {
        base.Deactivate();
        group?.Members.Remove(this);
    }

    void UpdateMark(bool instant) => Mark.IfExists()?.FadeTint(new(1, 1, 1, isOn ? 1 : 0), instant ? 0 : 0.1f);

    /// <summary>A double click counts as one change.</summary>
    public override void OnClick(Pointer pointer)
    {
        if (ReferenceEquals(pointer.Dragged, this)) return;
        Input.Debounce();
        Flip();
    }

    public override bool TakesHorizontalDrag(Pointer pointer) =>
        Track.IfExists() is { Rect.LocalBounds: var bounds } node && pointer.GetPosition(node) is { } position
        && MathF.Abs(position.X - bounds.X - bounds.Width / 2) < bounds.Width;

    public override void OnDrag(Pointer pointer)
    {
        if (CanInteract) IsOn = pointer.Position.X > pointer.StartPosition.X;
    }

    public override void OnSubmit() => Flip();
    void Flip() { if (CanInteract) IsOn = !isOn; }
}

public class ToggleGroup : Component
{
    internal readonly List<Toggle> Members = [];

    public bool AllowsNone;

    internal bool HasOtherOn(Toggle it) => Members.Exists(other => other != it && other.IsOn);

    internal void TurnOffOthers(Toggle it)
    {
        for (int i = Members.Count - 1; i >= 0; i--)
            if (i < Members.Count && Members[i] != it) Members[i].IsOn = false;
    }
}

/// <summary>A handle that moves from left to right; Fill grows with it.</summary>
public class Slider : Control
{
    [Stored] float value;

    public float Min, Max = 1;
    public bool IsInteger;

    /// <summary>Both are children of rectangles that span the track: only their anchors move.</summary>
    public Node? Handle, Fill;
    public Signal<float> Changed = new();

    public float Value
    {
        get => value;
        set
        {
            value = Math.Clamp(IsInteger ? MathF.Round(value) : value, Min, MathF.Max(Min, Max));
            bool hasChanged = !this.value.Equals(value);
            this.value = value;
            MoveHandle();
            if (hasChanged) Changed.Fire(value);
        }
    }

    float Ratio => Max > Min ? (value - Min) / (Max - Min) : 0;

    void MoveHandle()
    {
        if (Handle.IfExists()?.Rect is { } handle)
            (handle.AnchorMin, handle.AnchorMax) = (handle.AnchorMin with { X = Ratio }, handle.AnchorMax with { X = Ratio });
        if (Fill.IfExists()?.Rect is { } filling) filling.AnchorMax = filling.AnchorMax with { X = Ratio };
    }

    internal override void UpdateVisuals()
    {
        base.UpdateVisuals();
        MoveHandle();
    }

    public override bool TakesDrags => true;
    public override void OnDown(Pointer pointer)
    {
        base.OnDown(pointer);
        Follow(pointer);
    }
    public override void OnDrag(Pointer pointer) => Follow(pointer);

    void Follow(Pointer pointer)
    {
        if (!CanInteract) return;
        var track = Handle.IfExists()?.Parent ?? Node;
        if (track.Rect is not { } rect || pointer.GetPosition(track) is not { } point || rect.LocalBounds is not { Width: > 0 } area) return;
        Value = Min + (Max - Min) * Math.Clamp((point.X - area.X) / area.Width, 0, 1);
    }

    protected internal override void OnArrow(Vector2 direction)
    {
        if (direction.X == 0 || !CanInteract) base.OnArrow(direction);
        else Value += MathF.Sign(direction.X) * (IsInteger ? 1 : (Max - Min) / 10);
    }
}
