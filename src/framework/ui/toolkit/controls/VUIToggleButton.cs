using Engine.Canvases;
using ColorBlock = Engine.Canvases.StateColors;

namespace Vorel.UI;

/// <summary>A toggle that looks like a button and stays pressed while it is on.</summary>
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

    void ShowState(bool immediate) => Show(IsOn ? ControlState.Pressed : ControlState.Normal, immediate);

    void Show(ControlState state, bool immediate)
    {
        if (StateGraphic is { } target && VUIStyleResource.ShouldStyleBackground(ActiveStyleMask))
            target.FadeTint(_backgroundColors.Of(state), immediate ? 0 : _backgroundColors.FadeDuration);
        if (_text == null || !VUIStyleResource.ShouldStyleText(ActiveStyleMask)) return;
        _text.Color = new(1, 1, 1);
        _text.FadeTint(_textColors.Of(state), immediate ? 0 : _textColors.FadeDuration);
    }

    public override void SetStyle(VUIStyleResource? style)
    {
        base.SetStyle(style);
        if (style == null) return;
        _backgroundColors = VUIStyleResource.ShouldStyleBackground(ActiveStyleMask) ? style.ToggleButtonColors.Copy() : new();
        if (VUIStyleResource.ShouldStyleText(ActiveStyleMask))
        {
            _textColors = style.ToggleButtonTextColors.Copy();
            _text?.FadeTint(_textColors.Of(ControlState.Normal), 0);
        }
        ShowState(false);
    }

    public override void OnDown(Pointer pointer)
    {
        base.OnDown(pointer);
        Show(ControlState.Pressed, false);
    }

    public override void OnUp(Pointer pointer)
    {
        base.OnUp(pointer);
        ShowState(false);
    }

    public override void OnEnter(Pointer pointer)
    {
        base.OnEnter(pointer);
        Show(IsOn ? ControlState.Pressed : ControlState.Hovered, false);
    }

    public override void OnLeave(Pointer pointer)
    {
        base.OnLeave(pointer);
        ShowState(false);
    }

    public override void OnFocusChanged(bool on)
    {
        base.OnFocusChanged(on);
        if (on) Show(IsOn ? ControlState.Pressed : ControlState.Hovered, false);
        else ShowState(true);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        Show(ControlState.Pressed, false);
    }

    public override void OnValueChanged(bool value)
    {
        base.OnValueChanged(value);
        ShowState(false);
    }

    protected override void OnStateChanged(ControlState newState, bool instant)
    {
        base.OnStateChanged(newState, instant);
        Show(IsOn || newState == ControlState.Pressed ? ControlState.Pressed : newState == ControlState.Hovered ? newState : ControlState.Normal, instant);
    }
}
