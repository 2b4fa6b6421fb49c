using System.Numerics;

namespace Engine;

// the one shared generator
public static class Dice
{
    public static float Value { get; }                                                    // 0 to 1, both ends possible
    public static float Range(float low, float high) => default!;                         // both ends possible
    public static int Range(int low, int high) => default!;                               // high excluded; equal or reversed bounds answer low
    public static Vector3 InSphere { get; }
    public static ulong State { get; set; }
    public static void Seed(int seed) { }
}
