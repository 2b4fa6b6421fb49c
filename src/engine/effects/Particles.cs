namespace Engine;

public struct Particle
{
    public Vector3 Position, Velocity;
    public float Left, Lifetime, Size, Angle;        // seconds, units, degrees
    public Color32 Color;
    public uint Seed;
}

/// <summary>Many small pictures that are born, fly and fade. All values may be written at any time.</summary>
public sealed partial class Particles : Renderer
{
    public enum Shape { Point, Sphere, Cone, Circle, Box, Edge }

    public float Duration = 5;
    public bool Loops = true, StartsWarm, PlaysAtStart = true, InWorld;
    public float StartDelay, Speedup = 1;
    public int Most = 1000;
    public uint Seed;                                // 0: another one for each system
    public Amount Lifetime = 5, StartSpeed = 5, StartSize = 1, StartAngle = 0, Gravity = 0;
    public Gradient? ColorLow, ColorHigh;            // start colour between two gradients
    public Amount OverTime = 10, OverDistance = 0;   // births a second, and for each unit moved
    public List<(float time, int low, int high)> Bursts = [];
    public Shape From = Shape.Cone;
    public float Radius = 1, Arc = 360;
    public Vector3 BoxSize = Vector3.One;
    public Vector3 Velocity;
    public Gradient? ColorOverLife;
    public Curve? SizeOverLife;
    public Amount Spin = 0;
    public bool IsStretched;                         // along their way
    public float StretchLength = 2;
    public Material? TrailMaterial { get; set; }
    public float TrailLife = 0.5f;
    public List<Node> Planes = [];                   // they bounce off where these look up
    public float Bounce = 0.5f;
    public Collider? Watched;
    public event Action<int>? Entered;               // how many came into the watched collider in this frame

    internal static readonly LiveList<Particles> Playing = new();
    static uint systems;

    static Particles() => Statics.OnReset(() => systems = 0);

    bool isPlaying, isPaused;
    float clock, debt;                               // seconds since the start; parts of a birth
    Vector3 before;                                  // the node's place at the last step
    uint chance;

    public bool IsPlaying => isPlaying;              // also while paused
    public bool IsAlive => isPlaying || count > 0;
    public int Count => count;
    public Span<Particle> Live => all.AsSpan(0, count);          // steer them in place

    public void Play(bool below = true)
    {
        if (below)
        {
            Each(Node, static it => it.Play(false));
            return;
        }
        if (isPaused) { isPaused = false; return; }
        if (isPlaying) return;
        isPlaying = true;
        clock = -StartDelay;
        debt = 0;
        before = Node.Position;
        chance = Seed != 0 ? Seed : ++systems * 2654435761 | 1;
        if (!StartsWarm || !Loops) return;
        for (float t = 0; t < Duration; t += 0.1f) Step(0.1f);
    }

    /// <summary>Ends the births; what is alive lives on, unless cleared.</summary>
    public void Stop(bool below = true, bool clear = false)
    {
        if (below)
        {
            Each(Node, clear ? static it => it.Stop(false, true) : static it => it.Stop(false));
            return;
        }
        isPlaying = isPaused = false;
        if (clear) count = 0;
    }

    public void Pause() => isPaused = isPlaying;

    public void Emit(int count)
    {
        if (chance == 0) chance = Seed != 0 ? Seed : ++systems * 2654435761 | 1;
        for (int i = 0; i < count; i++) Bear(0);
    }

    // Of a node and those below it.
    static void Each(Node node, Action<Particles> act)
    {
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is Particles it) act(it);
        for (int i = 0; i < node.ChildList.Count; i++) Each(node.ChildList[i], act);
    }

    internal override void WentLive()
    {
        base.WentLive();
        Playing.Add(this);
        before = Node.Position;
        if (PlaysAtStart) Play(false);
    }

    internal override void WentStill()
    {
        base.WentStill();
        Playing.Remove(this);
        isPlaying = isPaused = false;
        count = 0;
        SpareArrays<Particle>.Give(all);
        SpareArrays<bool>.Give(inside);
        (all, inside) = ([], []);
    }

    internal static void StepAll()
    {
        foreach (var system in Playing.Items)
            if (system is { isPaused: false, IsAlive: true }) system.Step(Time.Delta * system.Speedup);
    }
}
