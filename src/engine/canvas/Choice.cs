namespace Engine.Canvases;

public enum Look { Normal, Highlighted, Pressed, Selected, Disabled }

/// <summary>What can be chosen and pressed: buttons, switches, sliders. It shows how it stands by its looks.</summary>
public abstract class Choice : Component, ITaps
{
    internal static readonly LiveList<Choice> Live = new();

    [Stored] bool isInteractable = true;
    bool isInside, isPressed, isSelected, isShown;
    Look look;

    protected Choice() => Node?.NeedRect();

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

    /// <summary>Its own flag, with those of the groups above.</summary>
    public bool CanAct
    {
        get
        {
            if (!isInteractable) return false;
            for (var it = Node; it is not null; it = it.Parent)
                foreach (var component in it.ComponentList)
                    if (component is Group { Enabled: true, IsInteractable: false }) return false;
            return true;
        }
    }

    public Graphic? Target;
    public Colors Colors
    {
        get => colors;
        set
        {
            colors = value;
            if (IsUp) Refresh(true);
        }
    }
    [Stored] Colors colors = new();

    /// <summary>Pictures instead of colours, for those looks that have one.</summary>
    public Faces? Faces;
    public Links Links = new();

    /// <summary>Keys come here first.</summary>
    [Stored] public bool LeadsOn;

    internal override void WentLive()
    {
        Live.Add(this);
        (isInside, isPressed, isSelected) = (false, false, false);
        Refresh(true);
    }

    internal override void WentStill()
    {
        Live.Remove(this);
        TapSystem.Forget(this);
        isInside = isPressed = isSelected = isShown = false;
    }

    public void Select()
    {
        if (TapSystem.Current is { } system) system.Selected = this;
    }

    /// <summary>Who is reached from here by an arrow key.</summary>
    public Choice? Towards(Vector2 direction)
    {
        bool isUpright = MathF.Abs(direction.Y) > MathF.Abs(direction.X);
        if (Links.IsNone) return null;
        if (!Links.IsAutomatic)
        {
            var next = isUpright ? direction.Y > 0 ? Links.Up : Links.Down : direction.X > 0 ? Links.Right : Links.Left;
            return next is { IsLive: true } ? next : null;
        }
        return Nearest(direction);
    }

    // What lies ahead, the straight way preferred.
    Choice? Nearest(Vector2 direction)
    {
        var from = Middle;
        Choice? best = null;
        float least = float.MaxValue;
        foreach (var it in Live.Items)
        {
            if (it is null || it == this || it.Links.IsNone || !it.CanAct) continue;
            var step = it.Middle - from;
            float ahead = step.X * direction.X + step.Y * direction.Y, aside = MathF.Abs(step.X * direction.Y - step.Y * direction.X);
            if (ahead <= 1e-3f || ahead + 2 * aside >= least) continue;
            (best, least) = (it, ahead + 2 * aside);
        }
        return best;
    }

    Vector3 Middle
    {
        get
        {
            var a = Node.Rect!.Area;
            return Node.ToWorld(new(a.X + a.Width / 2, a.Y + a.Height / 2, 0));
        }
    }

    /// <summary>Sliders use some of the arrows themselves.</summary>
    protected internal virtual void OnArrow(Vector2 direction) => Towards(direction)?.Select();

    public virtual bool TakesDrags => false;
    public virtual bool TakesPush(Tap tap) => false;
    public virtual void OnEnter(Tap tap) { isInside = true; Refresh(false); }
    public virtual void OnLeave(Tap tap) { isInside = false; Refresh(false); }

    public virtual void OnDown(Tap tap)
    {
        isPressed = true;
        if (CanAct && !Links.IsNone) Select();
        Refresh(false);
    }

    public virtual void OnDrag(Tap tap) { }
    public virtual void OnDragBegun(Tap tap) { }
    public virtual void OnDragEnded(Tap tap) { }
    public virtual void OnUp(Tap tap) { isPressed = false; Refresh(false); }
    public virtual void OnClick(Tap tap) { }
    public virtual void OnSelected(bool on) { isSelected = on; Refresh(false); }
    public virtual void OnSubmit() { }

    protected virtual void OnLook(Look look, bool instant)
    {
        if (Target is not { } target) return;
        if (Faces is { } faces && target is Picture picture)
            picture.Sprite = faces.Of(look) ?? faces.Of(look == Look.Selected ? Look.Highlighted : Look.Normal) ?? faces.Normal;
        else target.FadeTint(Colors.Of(look), instant ? 0 : Colors.Fade);
    }

    Look Now => !CanAct ? Look.Disabled : isPressed && isInside ? Look.Pressed : isSelected ? Look.Selected : isInside ? Look.Highlighted : Look.Normal;

    /// <summary>Groups above may have changed.</summary>
    internal virtual void Watch() { if (Now != look) Refresh(false); }

    void Refresh(bool instant)
    {
        var now = Now;
        if (isShown && now == look && !instant) return;
        (look, isShown) = (now, true);
        OnLook(now, instant);
    }
}

/// <summary>What a target's colour is multiplied with.</summary>
[Record]
public sealed class Colors
{
    public Color Normal = new(1, 1, 1), Highlighted = Grey(245), Pressed = Grey(200), Selected = Grey(245), Disabled = Grey(200) with { A = 128 / 255f };
    public float Multiplier = 1, Fade = 0.1f;

    static Color Grey(int tone) => new(tone / 255f, tone / 255f, tone / 255f);

    public Color Of(Look look)
    {
        var it = look switch { Look.Highlighted => Highlighted, Look.Pressed => Pressed, Look.Selected => Selected, Look.Disabled => Disabled, _ => Normal };
        return new(it.R * Multiplier, it.G * Multiplier, it.B * Multiplier, it.A * Multiplier);
    }

    public Colors Copy() => (Colors)MemberwiseClone();
}

[Record]
public sealed class Faces
{
    public Sprite? Normal, Highlighted, Pressed, Selected, Disabled;

    internal Sprite? Of(Look look) =>
        look switch { Look.Highlighted => Highlighted, Look.Pressed => Pressed, Look.Selected => Selected, Look.Disabled => Disabled, _ => Normal };
}

/// <summary>Where the arrow keys lead. Automatic: to what is nearest in that direction.</summary>
[Record]
public sealed class Links
{
    public Choice? Up, Down, Left, Right;
    public bool IsAutomatic = true, IsNone;
}
