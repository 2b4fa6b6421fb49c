using System.Numerics;

namespace Engine;

public enum Spread { Constant, Curve, TwoConstants, TwoCurves }

// readable and writable as one value
public struct Amount
{
    public Spread Mode;
    public float Min, Max;
    public Curve? Low, High;
    public float Factor;
    public static implicit operator Amount(float value) => default!;
}

public struct Particle
{
    public Vector3 Position, Velocity;
    public float Left, Lifetime, Size, Angle;
    public Color32 Color;
    public uint Seed;
}

public sealed class Particles : Renderer
{
    public float Duration;
    public bool Loops, StartsWarm, PlaysAtStart, InWorld;
    public float StartDelay, Speedup;
    public int Most;
    public uint Seed;
    public Amount Lifetime, StartSpeed, StartSize, StartAngle, Gravity;
    public Gradient? ColorLow, ColorHigh;                                                 // start colour between two gradients
    public Amount OverTime, OverDistance;
    public List<(float time, int low, int high)> Bursts = [];
    public Shape From;
    public float Radius, Arc;
    public Vector3 BoxSize;
    public enum Shape { Point, Sphere, Cone, Circle, Box, Edge }
    public Vector3 Velocity;
    public float Inherits;
    public Gradient? ColorOverLife;
    public Curve? SizeOverLife;
    public Amount Spin;
    public bool IsStretched;
    public float StretchLength;
    public Material? TrailMaterial { get; set; }
    public float TrailLife;
    public List<Node> Planes = [];
    public float Bounce;
    public Collider? Watched;
    public event Action<int>? Entered { add { } remove { } }                              // into the watched collider
    public void Play(bool below = true) { }
    public void Stop(bool below = true, bool clear = false) { }
    public void Pause() { }
    public void Emit(int count) { }
    public bool IsPlaying { get; }
    public bool IsAlive { get; }
    public int Count { get; }
    public Span<Particle> Live => default;                                                // steer them in place
}
