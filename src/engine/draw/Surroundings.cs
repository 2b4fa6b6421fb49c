namespace Engine;

/// <summary>The light and air that every shader knows. Colours may be brighter than 1.</summary>
public static class Surroundings
{
    static Surroundings()
    {
        Calm();
        Statics.OnReset(Calm);
    }

    public static bool Fog { get => now.Fog; set => now.Fog = value; }
    public static bool FogIsLinear { get => now.FogIsLinear; set => now.FogIsLinear = value; }                // from FogStart to FogEnd; else by FogDensity, squared
    public static float FogDensity { get => now.FogDensity; set => now.FogDensity = value; }
    public static float FogStart { get => now.FogStart; set => now.FogStart = value; }
    public static float FogEnd { get => now.FogEnd; set => now.FogEnd = value; }
    public static Color FogColor { get => now.FogColor; set => now.FogColor = value; }
    public static Vector3 Sun { get => now.Sun; set => now.Sun = value; }                                     // the direction in which it stands
    public static Color Key { get => now.Key; set => now.Key = value; }                                       // what the sun lights is multiplied by this,
    public static Color Shade { get => now.Shade; set => now.Shade = value; }                                 // and what it does not light by this
    public static Color SkyLight { get => now.SkyLight; set => now.SkyLight = value; }                        // added from above
    public static Color Rim { get => now.Rim; set => now.Rim = value; }                                       // an edge against the light
    public static float Wet { get => now.Wet; set => now.Wet = value; }                                       // 0 to 1
    public static float Snow { get => now.Snow; set => now.Snow = value; }

    /// <summary>All of it at once: whoever lends the world another light keeps the old one and gives it back.</summary>
    public static Look Now { get => now; set => now = value; }

    public struct Look
    {
        internal bool Fog, FogIsLinear;
        internal float FogDensity, FogStart, FogEnd, Wet, Snow;
        internal Color FogColor, Key, Shade, SkyLight, Rim;
        internal Vector3 Sun;
    }

    static Look now;

    static void Calm()
    {
        Fog = FogIsLinear = false;
        FogDensity = 0.006f;
        FogStart = 0;
        FogEnd = 300;
        FogColor = new(0.875f, 0.945f, 0.965f);
        Sun = new(0.45f, 0.8f, -0.55f);
        Key = new(1.12f, 1.04f, 0.92f);
        Shade = new(0.46f, 0.42f, 0.68f);
        SkyLight = new(0.16f, 0.20f, 0.28f);
        Rim = new(0.9f, 0.8f, 0.6f);
        Wet = Snow = 0;
    }
}
