using Engine.Canvases;
using ColorBlock = Engine.Canvases.Colors;

namespace Vorel.UI;

/// A switch with the events of a button.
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

    public virtual VUIStyleResource? Style { get => _style.Alive(); set => SetStyle(value); }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Changed.Add(OnValueChanged);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Changed.Remove(OnValueChanged);
    }

    public virtual void OnValueChanged(bool value) => _valueChanged?.Invoke(value);

    public virtual void SetStyle(VUIStyleResource? style)
    {
        _style = style;
        ActiveStyleMask = PlatformSpecificStyleMasks.Choose(DefaultStyleMask);
    }

    public static void SafeInvoke(Action<IVUIButton>? action, IVUIButton button) => action?.Invoke(button);

    void Raise(Action<IVUIButton>? action)
    {
        if (CanAct) SafeInvoke(action, this);
    }

    public override void OnDown(Tap tap)
    {
        base.OnDown(tap);
        Raise(_pressed);
    }

    public override void OnUp(Tap tap)
    {
        base.OnUp(tap);
        if (_isPointerInside && !tap.IsDragging) Raise(_released);
    }

    public override void OnEnter(Tap tap)
    {
        base.OnEnter(tap);
        _isPointerInside = true;
    }

    public override void OnLeave(Tap tap)
    {
        base.OnLeave(tap);
        _isPointerInside = false;
    }

    public override void OnSelected(bool on)
    {
        base.OnSelected(on);
        Raise(on ? _selected : _deselected);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        Raise(_released);
    }
}

/// Looks like a button and stays pressed while it is on.
public class VUIToggleButton : VUIToggle
{
    [Stored] public VUIText? _text;
    [Stored] public ColorBlock _backgroundColors = new(), _textColors = VUIStyleResource.Defaults.ToggleButtonTextColors;

    public string Text
    {
        get => _text == null ? "" : _text.Value;
        set { if (_text != null) _text.SetValue(value); }
    }

    public Font? Font
    {
        get => _text == null ? null : _text.Font;
        set { if (_text != null && value != null) _text.Font = value; }
    }

    public FontStyle FontStyle
    {
        get => _text == null ? FontStyle.Normal : _text.FontStyle;
        set { if (_text != null) _text.SetStyle(value); }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetStyle(_style);
        _backgroundColors = Colors;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowState(false);
    }

    void ShowState(bool immediate) => Show(IsOn ? Look.Pressed : Look.Normal, immediate);

    void Show(Look look, bool immediate)
    {
        if (Target.Alive() is { } target && VUIStyleResource.ShouldStyleBackground(ActiveStyleMask))
            target.FadeTint(_backgroundColors.Of(look), immediate ? 0 : _backgroundColors.Fade);
        if (_text == null || !VUIStyleResource.ShouldStyleText(ActiveStyleMask)) return;
        _text.Color = new(1, 1, 1);
        _text.FadeTint(_textColors.Of(look), immediate ? 0 : _textColors.Fade);
    }

    public override void SetStyle(VUIStyleResource? style)
    {
        base.SetStyle(style);
        if (style == null) return;
        _backgroundColors = VUIStyleResource.ShouldStyleBackground(ActiveStyleMask) ? style.ToggleButtonColors.Copy() : new();
        if (VUIStyleResource.ShouldStyleText(ActiveStyleMask))
        {
            _textColors = style.ToggleButtonTextColors.Copy();
            if (_text != null) _text.FadeTint(_textColors.Of(Look.Normal), 0);
        }
        ShowState(false);
    }

    public override void OnDown(Tap tap)
    {
        base.OnDown(tap);
        Show(Look.Pressed, false);
    }

    public override void OnUp(Tap tap)
    {
        base.OnUp(tap);
        ShowState(false);
    }

    public override void OnEnter(Tap tap)
    {
        base.OnEnter(tap);
        Show(Look.Highlighted, false);
    }

    public override void OnLeave(Tap tap)
    {
        base.OnLeave(tap);
        ShowState(false);
    }

    public override void OnSelected(bool on)
    {
        base.OnSelected(on);
        if (on) Show(Look.Highlighted, false);
        else ShowState(true);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        Show(Look.Pressed, false);
    }

    public override void OnValueChanged(bool value)
    {
        base.OnValueChanged(value);
        ShowState(false);
    }

    protected override void OnLook(Look look, bool instant)
    {
        base.OnLook(look, instant);
        Show(IsOn || look == Look.Pressed ? Look.Pressed : look == Look.Highlighted ? look : Look.Normal, instant);
    }
}

/// Tells which of its toggles is on.
public class VUIToggleGroup : ToggleSet
{
    [Stored] public List<Toggle> _toggles = [];
    Toggle? _selectedToggle;
    Action<Toggle?>? _activeToggleChanged;

    public event Action<Toggle?>? ActiveToggleChanged { add => _activeToggleChanged += value; remove => _activeToggleChanged -= value; }

    protected override void OnCreated()
    {
        base.OnCreated();
        // those that a template listed
        foreach (var toggle in _toggles) Register(toggle);
    }

    void Register(Toggle toggle)
    {
        toggle.Set = this;
        toggle.Changed.Add(OnChanged);
    }

    public void AddToggle(Toggle? toggle)
    {
        if (toggle == null || _toggles.Contains(toggle)) return;
        Register(toggle);
        _toggles.Add(toggle);
    }

    public void RemoveToggle(Toggle? toggle)
    {
        if (toggle == null || !_toggles.Remove(toggle)) return;
        toggle.Set = null;
        toggle.Changed.Remove(OnChanged);
    }

    public Toggle? GetActiveToggle() => _toggles.Find(toggle => toggle != null && toggle.IsOn);

    void OnChanged(bool value)
    {
        var active = GetActiveToggle();
        if (active == _selectedToggle) return;
        _selectedToggle = active;
        OnActiveToggleChanged(active);
    }

    public void OnActiveToggleChanged(Toggle? toggle) => _activeToggleChanged?.Invoke(toggle);
}
