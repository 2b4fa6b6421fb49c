// Mixes colors around the hue circle.

namespace Vorel.Colors;

public static class HSLUtility
{
    const float Pi = 3.1415927f;

    /// <summary>Takes the shorter arc. t is not clamped.</summary>
    public static HSLColor Average(HSLColor color1, HSLColor color2, float t)
    {
        float h1 = color1.H, h2 = color2.H;
        float distanceFirstWrapped = Math.Abs(h1 + 360 - h2), distance = Math.Abs(h1 - h2), distanceSecondWrapped = Math.Abs(h1 - (h2 + 360));
        if (distanceSecondWrapped < distanceFirstWrapped && distanceSecondWrapped < distance) h2 += 360;
        else if (distanceFirstWrapped < distance) h1 += 360;
        return new HSLColor((h1 + (h2 - h1) * t) % 360, Lerp(color1.S, color2.S, t), Lerp(color1.L, color2.L, t), Lerp(color1.A, color2.A, t));
    }

    public static Color AverageColor(Color color1, Color color2, float t) => Average(color1, color2, t);

    public static HSLColor Average(IList<HSLColor> colors)
    {
        float sin = 0, cos = 0, s = 0, l = 0, a = 0;
        foreach (var color in colors)
        {
            sin += MathF.Sin(color.H * Pi / 180);
            cos += MathF.Cos(color.H * Pi / 180);
            s += color.S;
            l += color.L;
            a += color.A;
        }
        int count = colors.Count;
        float hue = MathF.Atan2(sin / count, cos / count) * 180 / Pi % 360;
        if (hue < 0) hue += 360;
        return new HSLColor(hue, s / count, l / count, a / count);
    }

    public static Color AverageColor(IEnumerable<Color> colors)
    {
        List<HSLColor> list = [.. colors.Select(HSLColor.FromRGBA)];
        return list.Count == 0 ? new Color(1, 1, 1) : Average(list);
    }

    public static float CalulateValue(bool valueASmaller, float valA, float valB, float t) =>
        valueASmaller ? valA + (valB - valA) * t : valB + (valA - valB) * (1 - t);

    static float Lerp(float a, float b, float t) => a + (b - a) * t;
}
