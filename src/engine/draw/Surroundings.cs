using System.Numerics;

namespace Engine;

public static class Surroundings
{
    public static bool Fog { get; set; }
    public static bool FogIsLinear { get; set; }
    public static float FogDensity { get; set; }
    public static Color FogColor { get; set; }
    public static Vector3 Sun { get; set; }
}
