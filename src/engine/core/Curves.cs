namespace Engine;

/// <summary>Colors over 0 to 1, linear between the keys. Immutable, so copies share it.</summary>
[Record]
public sealed class Gradient
{
    readonly (float at, Color color)[] keys;

    public Gradient(params (float at, Color color)[] keys) => this.keys = [.. keys.OrderBy(key => key.at)];

    public Color Evaluate(float t)
    {
        if (keys.Length == 0) return new(1, 1, 1);
        if (!(t > keys[0].at)) return keys[0].color;
        for (int i = 1; i < keys.Length; i++)
        {
            if (t >= keys[i].at) continue;
            var (from, a) = keys[i - 1];
            var (to, b) = keys[i];
            return Color.Lerp(a, b, (t - from) / (to - from));
        }
        return keys[^1].color;
    }
}

/// <summary>A smooth curve through its keys that never overshoots them. Immutable, so copies share it.</summary>
[Record]
public sealed class Curve
{
    readonly (float at, float value)[] keys;
    readonly float[] tangents;

    public Curve(params (float at, float value)[] keys)
    {
        this.keys = keys = [.. keys.OrderBy(key => key.at)];
        tangents = new float[keys.Length];
        if (keys.Length < 2) return;
        float Slope(int i) => keys[i + 1].at > keys[i].at ? (keys[i + 1].value - keys[i].value) / (keys[i + 1].at - keys[i].at) : 0;
        tangents[0] = Slope(0);
        tangents[^1] = Slope(keys.Length - 2);
        for (int i = 1; i < keys.Length - 1; i++)
        {
            float before = Slope(i - 1), after = Slope(i);
            tangents[i] = before * after <= 0 ? 0 : 2 * before * after / (before + after);  // flat at a peak
        }
    }

    public float Evaluate(float t)
    {
        if (keys.Length == 0) return 0;
        if (!(t > keys[0].at)) return keys[0].value;
        for (int i = 1; i < keys.Length; i++)
        {
            if (t >= keys[i].at) continue;
            var (from, a) = keys[i - 1];
            var (to, b) = keys[i];
            float width = to - from, s = (t - from) / width, s2 = s * s, s3 = s2 * s;
            return (2 * s3 - 3 * s2 + 1) * a + (s3 - 2 * s2 + s) * width * tangents[i - 1]
                + (3 * s2 - 2 * s3) * b + (s3 - s2) * width * tangents[i];
        }
        return keys[^1].value;
    }
}
