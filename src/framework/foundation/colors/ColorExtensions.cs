namespace Vorel.Colors;

public static class ColorExtensions
{
    public static Color ToLuminosity(this Color color)
    {
        float gray = 0.21f * color.R + 0.71f * color.G + 0.07f * color.B;
        return new Color(gray, gray, gray, color.A);
    }

    public static Color Darken(this Color color, float amount)
    {
        HSLColor hsl = color;
        hsl.L -= hsl.L * amount;
        return hsl;
    }

    public static Color Lighten(this Color color, float amount)
    {
        HSLColor hsl = color;
        hsl.L += (1 - hsl.L) * amount;
        return hsl;
    }

    public static Color Desaturate(this Color color, float amount)
    {
        HSLColor hsl = color;
        hsl.S -= hsl.S * amount;
        return hsl;
    }

    public static Color Saturate(this Color color, float amount)
    {
        HSLColor hsl = color;
        hsl.S += (1 - hsl.S) * amount;
        return hsl;
    }

    public static Color32 Darken(this Color32 color, float amount) => ((Color)color).Darken(amount);
    public static Color32 Lighten(this Color32 color, float amount) => ((Color)color).Lighten(amount);

    /// <summary>Parses "RGBA(1, 0.5, 0, 1)". Anything else gives white.</summary>
    public static Color Parse(this Color color, string colorString)
    {
        int start = colorString.IndexOf('(') + 1;
        int end = Math.Max(colorString.Length - 1, start);
        string[] parts = colorString.Length == 0 ? [] : colorString[start..end].Split(',');
        float[] values = new float[4];
        bool ok = parts.Length == 4;
        for (int i = 0; ok && i < 4; i++) ok = float.TryParse(parts[i].Trim(), NumberStyles.Any, CultureInfo.InvariantCulture, out values[i]);
        if (ok) return new Color(values[0], values[1], values[2], values[3]);
        Log.Warning("Invalid color from parsing: " + colorString + " returning white instead.");
        return new Color(1, 1, 1);
    }

    public static Color FromHex(this string hex, float alpha = 1)
    {
        if (hex.Length != 6)
        {
            Log.Error("ColorExtensions FromHex: string passed in is not 6 characters long!");
            return default;
        }
        float Channel(int at) => byte.Parse(hex.AsSpan(at, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture) / 255f;
        return new Color(Channel(0), Channel(2), Channel(4), alpha);
    }

    /// <summary>Truncates instead of rounding: 0.5 becomes 7F.</summary>
    public static string ToHex(this Color color) =>
        string.Create(CultureInfo.InvariantCulture, $"{(int)(color.R * 255):X2}{(int)(color.G * 255):X2}{(int)(color.B * 255):X2}");
}
