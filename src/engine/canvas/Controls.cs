namespace Engine.Canvases;

public class Button : Choice
{
    /// <summary>Another list may be put in its place for a while.</summary>
    public Signal Clicked { get; set; } = new();

    public override void OnClick(Tap tap) => Press();
    public override void OnSubmit() => Press();
    void Press() { if (CanAct) Clicked.Fire(); }
}

/// <summary>On or off. In a set at most one is on.</summary>
public class Toggle : Choice
{
    [Stored] bool isOn;
    [Stored] ToggleSet? set;

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            if (!value && IsUp && Set is { MayBeNone: false } all && !all.HasOther(this)) return;
            isOn = value;
            ShowMark(false);
            if (value && IsUp) Set?.Chose(this);
            Changed.Fire(value);
        }
    }

    /// <summary>Seen while it is on.</summary>
    public Graphic? Mark;
    public Signal<bool> Changed = new();

    /// <summary>Where its knob runs from side to side: a finger can push it there, too.</summary>
    [Stored] public Node? Way;

    public ToggleSet? Set
    {
        get => set.IfExists();
        set
        {
            if (ReferenceEquals(this.set, value)) return;
            this.set?.Members.Remove(this);
            this.set = value;
            if (IsUp) Join();
        }
    }

    void Join()
    {
        if (Set is not { } all || all.Members.Contains(this)) return;
        all.Members.Add(this);
        if (isOn) all.Chose(this);
    }

    internal override void WentLive()
    {
        base.WentLive();
        Join();
        ShowMark(true);
    }

    internal override void WentStill()
    {
        base.WentStill();
        set?.Members.Remove(this);
    }

    void ShowMark(bool instant) => Mark.IfExists()?.FadeTint(new(1, 1, 1, isOn ? 1 : 0), instant ? 0 : 0.1f);

    /// <summary>Who double-clicks everything means one change as well.</summary>
    public override void OnClick(Tap tap)
    {
        if (ReferenceEquals(tap.Dragged, this)) return;
        Input.Answered();
        Flip();
    }

    public override bool TakesPush(Tap tap) =>
        Way.IfExists() is { Rect.Area: var way } node && tap.On(node) is { } at && MathF.Abs(at.X - way.X - way.Width / 2) < way.Width;

    public override void OnDrag(Tap tap)
    {
        if (CanAct) IsOn = tap.Position.X > tap.From.X;
    }

    public override void OnSubmit() => Flip();
    void Flip() { if (CanAct) IsOn = !isOn; }
}

public class ToggleSet : Component
{
    internal readonly List<Toggle> Members = [];

    public bool MayBeNone;

    internal bool HasOther(Toggle it) => Members.Exists(other => other != it && other.IsOn);

    internal void Chose(Toggle it)
    {
        for (int i = Members.Count - 1; i >= 0; i--)
            if (i < Members.Count && Members[i] != it) Members[i].IsOn = false;
    }
}

/// <summary>A handle that runs from left to right; Fill grows with it.</summary>
public class Slider : Choice
{
    [Stored] float value;

    public float Min, Max = 1;
    public bool IsWhole;

    /// <summary>Both lie in rectangles that span the way: only their anchors move.</summary>
    public Node? Handle, Filling;
    public Signal<float> Changed = new();

    public float Value
    {
        get => value;
        set
        {
            value = Math.Clamp(IsWhole ? MathF.Round(value) : value, Min, MathF.Max(Min, Max));
            bool isOther = !this.value.Equals(value);
            this.value = value;
            Show();
            if (isOther) Changed.Fire(value);
        }
    }

    float Part => Max > Min ? (value - Min) / (Max - Min) : 0;

    void Show()
    {
        if (Handle.IfExists()?.Rect is { } handle)
            (handle.AnchorMin, handle.AnchorMax) = (handle.AnchorMin with { X = Part }, handle.AnchorMax with { X = Part });
        if (Filling.IfExists()?.Rect is { } filling) filling.AnchorMax = filling.AnchorMax with { X = Part };
    }

    internal override void Watch()
    {
        base.Watch();
        Show();
    }

    public override bool TakesDrags => true;
    public override void OnDown(Tap tap)
    {
        base.OnDown(tap);
        Follow(tap);
    }
    public override void OnDrag(Tap tap) => Follow(tap);

    void Follow(Tap tap)
    {
        if (!CanAct) return;
        var way = Handle.IfExists()?.Parent ?? Node;
        if (way.Rect is not { } rect || tap.On(way) is not { } point || rect.Area is not { Width: > 0 } area) return;
        Value = Min + (Max - Min) * Math.Clamp((point.X - area.X) / area.Width, 0, 1);
    }

    protected internal override void OnArrow(Vector2 direction)
    {
        if (direction.X == 0 || !CanAct) base.OnArrow(direction);
        else Value += MathF.Sign(direction.X) * (IsWhole ? 1 : (Max - Min) / 10);
    }
}
