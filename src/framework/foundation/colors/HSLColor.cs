namespace Vorel.Colors;

/// <summary>A color as hue in degrees, saturation, lightness and alpha. Every value is clamped when it is set.</summary>
public record struct HSLColor
{
    float _h, _s, _l, _a;

    public HSLColor(float h, float s, float l, float a = 1) => (H, S, L, A) = (h, s, l, a);
    public HSLColor(Color color) => this = FromRGBA(color);

    public float H { readonly get => _h; set => _h = Math.Clamp(value, 0, 360); }
    public float S { readonly get => _s; set => _s = Math.Clamp(value, 0, 1); }
    public float L { readonly get => _l; set => _l = Math.Clamp(value, 0, 1); }
    public float A { readonly get => _a; set => _a = Math.Clamp(value, 0, 1); }

    public static implicit operator HSLColor(Color color) => FromRGBA(color);
    public static implicit operator Color(HSLColor color) => color.ToRGBA();

    public static HSLColor FromRGBA(Color c)
    {
        float max = Math.Max(c.R, Math.Max(c.G, c.B));
        float min = Math.Min(c.R, Math.Min(c.G, c.B));
        float l = (max + min) / 2;
        if (max == min) return new HSLColor(0, 0, l, c.A);
        float delta = max - min;
        float s = l <= 0.5f ? delta / (max + min) : delta / (2 - max - min);
        float sector = c.R == max ? (c.G - c.B) / delta : c.G == max ? (c.B - c.R) / delta + 2 : (c.R - c.G) / delta + 4;
        return new HSLColor(WrapHue(sector * 60), s, l, c.A);
    }

    public readonly Color ToRGBA()
    {
        if (_s == 0) return new Color(_l, _l, _l, _a);
        float n2 = _l <= 0.5f ? _l * (1 + _s) : _l + _s - _l * _s;
        float n1 = 2 * _l - n2;
        return new Color(Value(n1, n2, _h + 120), Value(n1, n2, _h), Value(n1, n2, _h - 120), _a);
    }

    /// <summary>Calculates one channel of the RGB color.</summary>
    public static float Value(float n1, float n2, float hue)
    {
        hue = Math.Clamp(WrapHue(hue), 0, 360);
        if (hue < 60) return n1 + (n2 - n1) * hue / 60;
        if (hue < 180) return n2;
        return hue < 240 ? n1 + (n2 - n1) * (240 - hue) / 60 : n1;
    }

    static float WrapHue(float hue) => hue - 360 * MathF.Floor(hue / 360);
}
