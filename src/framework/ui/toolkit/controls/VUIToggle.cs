using Engine.Canvases;

namespace Vorel.UI;

/// <summary>A toggle with the events of a button.</summary>
public class VUIToggle : Toggle, IVUIButton, IVUIStylable<VUIStyleResource>
{
    [Stored] public VUIStyleResource? _style;
    [Stored] public VUIStyleMask DefaultStyleMask = VUIStyleMask.Default;
    [Stored] public PlatformStyleMaskDictionary PlatformSpecificStyleMasks = new();
    [Stored] public VUIStyleMask ActiveStyleMask = VUIStyleMask.Default;

    Action<IVUIButton>? _deselected, _pressed, _released, _selected;
    Action<bool>? _valueChanged;
    protected bool _isPointerInside;

    public virtual event Action<IVUIButton>? Deselected { add => _deselected += value; remove => _deselected -= value; }
    public virtual event Action<IVUIButton>? Pressed { add => _pressed += value; remove => _pressed -= value; }
    public virtual event Action<IVUIButton>? Released { add => _released += value; remove => _released -= value; }
    public virtual event Action<IVUIButton>? Selected { add => _selected += value; remove => _selected -= value; }
    public virtual event Action<bool>? ValueChanged { add => _valueChanged += value; remove => _valueChanged -= value; }

    public virtual VUIStyleResource? Style { get => _style; set => SetStyle(value); }

    protected override void OnEnabled() => Changed.Add(OnValueChanged);
    protected override void OnDisabled() => Changed.Remove(OnValueChanged);

    public virtual void OnValueChanged(bool value) => _valueChanged?.Invoke(value);

    public virtual void SetStyle(VUIStyleResource? style)
    {
        _style = style;
        ActiveStyleMask = PlatformSpecificStyleMasks.GetForPlatform(DefaultStyleMask);
    }

    public static void SafeInvoke(Action<IVUIButton>? action, IVUIButton button) => action?.Invoke(button);

    void Raise(Action<IVUIButton>? action)
    {
        if (CanInteract) SafeInvoke(action, this);
    }

    public override void OnDown(Pointer pointer)
    {
        base.OnDown(pointer);
        Raise(_pressed);
    }

    public override void OnUp(Pointer pointer)
    {
        base.OnUp(pointer);
        if (_isPointerInside && !pointer.IsDragging) Raise(_released);
    }

    public override void OnEnter(Pointer pointer)
    {
        base.OnEnter(pointer);
        _isPointerInside = true;
    }

    public override void OnLeave(Pointer pointer)
    {
        base.OnLeave(pointer);
        _isPointerInside = false;
    }

    public override void OnFocusChanged(bool on)
    {
        base.OnFocusChanged(on);
        Raise(on ? _selected : _deselected);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        Raise(_released);
    }
}
