using Engine.Canvases;
using Vorel.Extensions;

namespace Vorel.UI;

/// <summary>Applies a style's colors to a button and its label.</summary>
public class ButtonStyler : Component, IVUIStylable<VUIStyleResource>
{
    [Stored] public VUIButton? _button;
    [Stored] public bool _isBackgroundStyled = true, _isForegroundStyled = true;

    public VUIStyleResource? Style { set => SetStyle(value); }

    public void Reset() => _button = Node.Get<VUIButton>();

    public void SetStyle(VUIStyleResource? style)
    {
        if (_button == null || style == null || !VUIStyleResource.ShouldStyleBackground(_button.ActiveStyleMask)) return;
        if (_isBackgroundStyled) _button.BackgroundColors = style.ButtonColors;
        if (_isForegroundStyled) _button.ForegroundColors = style.ButtonTextColors;
    }
}

/// <summary>Applies one of a style's colors to an image or text.</summary>
public class GraphicColorStyler : Component, IVUIStylable<VUIStyleResource>
{
    public enum ColorType { Default, Neutral, NeutralInverted, Primary, PrimaryInverted, Text, TextInverted }

    [Stored] public Graphic? _target;
    [Stored] public ColorType _colorType;

    public VUIStyleResource? Style { set => SetStyle(value); }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style != null && _target != null) _target.Color = GetColor(style, _colorType);
    }

    public static Color GetColor(VUIStyleResource style, ColorType type) => type switch
    {
        ColorType.Neutral => style.NeutralColor,
        ColorType.NeutralInverted => style.NeutralColor.Invert(),
        ColorType.Primary => style.PrimaryColor,
        ColorType.PrimaryInverted => style.PrimaryColor.Invert(),
        ColorType.TextInverted => style.TextColor.Invert(),
        _ => style.TextColor
    };
}

public class TextFieldStyler : Component, IVUIStylable<VUIStyleResource>
{
    [Stored] public VUIImage? _background;
    [Stored] public VUIText? _text;

    public VUIStyleResource? Style { set => SetStyle(value); }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style == null) return;
        _background?.Color = style.NeutralColor;
        _text?.Color = style.TextColor;
    }
}
