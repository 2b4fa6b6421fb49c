using System.Numerics;

namespace Engine.Canvases;

public enum Look { Normal, Highlighted, Pressed, Selected, Disabled }

public abstract class Choice : Component, ITaps
{
    public bool IsInteractable { get; set; }
    public bool CanAct { get; }                                                           // its own flag; with those of the groups above
    public Graphic? Target;
    public Colors Colors = new();
    public Links Links = new();
    public void Select() { }
    public Choice? Towards(Vector2 direction) => default!;
    public virtual void OnEnter(Tap tap) { }
    public virtual void OnLeave(Tap tap) { }
    public virtual void OnDown(Tap tap) { }
    public virtual void OnDrag(Tap tap) { }
    public virtual void OnUp(Tap tap) { }
    public virtual void OnClick(Tap tap) { }
    public virtual void OnSelected(bool on) { }
    public virtual void OnSubmit() { }
    protected virtual void OnLook(Look look, bool instant) { }
}

[Record]
public sealed class Colors
{
    public Color Normal, Highlighted, Pressed, Selected, Disabled;
    public float Fade;
}

[Record]
public sealed class Links
{
    public Choice? Up, Down, Left, Right;
    public bool IsAutomatic, IsNone;
}
