namespace Engine;

/// <summary>Light, fog and weather for all shaders. Colors may be brighter than 1.</summary>
public static class SceneEnvironment
{
    static SceneEnvironment()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    public static bool HasFog { get => current.HasFog; set => current.HasFog = value; }
    public static bool FogIsLinear { get => current.FogIsLinear; set => current.FogIsLinear = value; }        // from FogStart to FogEnd, not by FogDensity
    public static float FogDensity { get => current.FogDensity; set => current.FogDensity = value; }
    public static float FogStart { get => current.FogStart; set => current.FogStart = value; }
    public static float FogEnd { get => current.FogEnd; set => current.FogEnd = value; }
    public static Color FogColor { get => current.FogColor; set => current.FogColor = value; }
    public static Vector3 SunDirection { get => current.SunDirection; set => current.SunDirection = value; }  // toward the sun
    public static Color SunLight { get => current.SunLight; set => current.SunLight = value; }                // factor for what the sun lights
    public static Color AmbientLight { get => current.AmbientLight; set => current.AmbientLight = value; }    // factor for what lies in the shade
    public static Color SkyLight { get => current.SkyLight; set => current.SkyLight = value; }                // added to what faces up
    public static Color RimLight { get => current.RimLight; set => current.RimLight = value; }                // added to silhouettes, less where they face down
    public static float Wetness { get => current.Wetness; set => current.Wetness = value; }                   // 0 to 1
    public static float Snow { get => current.Snow; set => current.Snow = value; }

    /// <summary>All settings at once: save them before a temporary change of light, and set them again afterwards.</summary>
    public static Settings Current { get => current; set => current = value; }

    public struct Settings
    {
        internal bool HasFog, FogIsLinear;
        internal float FogDensity, FogStart, FogEnd, Wetness, Snow;
        internal Color FogColor, SunLight, AmbientLight, SkyLight, RimLight;
        internal Vector3 SunDirection;
    }

    static Settings current;

    static void Reset()
    {
        HasFog = FogIsLinear = false;
        FogDensity = 0.006f;
        FogStart = 0;
        FogEnd = 300;
        FogColor = new(0.875f, 0.945f, 0.965f);
        SunDirection = new(0.45f, 0.8f, -0.55f);
        SunLight = new(1.12f, 1.04f, 0.92f);
        AmbientLight = new(0.46f, 0.42f, 0.68f);
        SkyLight = new(0.16f, 0.20f, 0.28f);
        RimLight = new(0.9f, 0.8f, 0.6f);
        Wetness = Snow = 0;
    }
}
