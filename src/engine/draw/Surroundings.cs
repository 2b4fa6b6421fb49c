using System.Numerics;

namespace Engine;

/// <summary>The light and air that every shader knows. Colours may be brighter than 1.</summary>
public static class Surroundings
{
    static Surroundings()
    {
        Calm();
        Statics.OnReset(Calm);
    }

    public static bool Fog { get; set; }
    public static bool FogIsLinear { get; set; }                 // from FogStart to FogEnd; else by FogDensity, squared
    public static float FogDensity { get; set; }
    public static float FogStart { get; set; }
    public static float FogEnd { get; set; }
    public static Color FogColor { get; set; }
    public static Vector3 Sun { get; set; }                      // the direction in which it stands
    public static Color Key { get; set; }                        // what the sun lights is multiplied by this,
    public static Color Shade { get; set; }                      // and what it does not light by this
    public static Color SkyLight { get; set; }                   // added from above
    public static Color Rim { get; set; }                        // an edge against the light
    public static float Wet { get; set; }                        // 0 to 1
    public static float Snow { get; set; }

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
