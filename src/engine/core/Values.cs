using System.Numerics;

namespace Engine;

// clamp, x 255, half to even
public record struct Color(float R, float G, float B, float A = 1)
{
    public static implicit operator Color32(Color c) => default!;
}

public record struct Color32(byte R, byte G, byte B, byte A = 255)
{
    public static implicit operator Color(Color32 c) => default!;
}

public record struct Bounds(Vector3 Center, Vector3 Size)
{
    public Vector3 Min { get; }
    public Vector3 Max { get; }
    public void Include(Bounds other) { }
    public bool Has(Vector3 point) => default!;
}

public record struct Ray(Vector3 From, Vector3 Direction);

// upper edges excluded
public record struct Area(float X, float Y, float Width, float Height)
{
    public bool Has(Vector2 point) => default!;
}
