using Engine.Canvases;
using ColorBlock = Engine.Canvases.Colors;

namespace Vorel.UI;

/// <summary>Looks like a button and stays pressed while it is on.</summary>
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
        get => _text?.Font;
        set { if (_text != null && value != null) _text.Font = value; }
    }

    public FontStyle FontStyle
    {
        get => _text == null ? FontStyle.Normal : _text.FontStyle;
        set { if (_text != null) _text.SetStyle(value); }
    }

    protected override void OnCreated()
    {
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
        if (Target is { } target && VUIStyleResource.ShouldStyleBackground(ActiveStyleMask))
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
            _text?.FadeTint(_textColors.Of(Look.Normal), 0);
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
        Show(IsOn ? Look.Pressed : Look.Highlighted, false);
    }

    public override void OnLeave(Tap tap)
    {
        base.OnLeave(tap);
        ShowState(false);
    }

    public override void OnSelected(bool on)
    {
        base.OnSelected(on);
        if (on) Show(IsOn ? Look.Pressed : Look.Highlighted, false);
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
