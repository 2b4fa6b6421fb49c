namespace Engine;

public struct Particle
{
    public Vector3 Position, Velocity;
    public float TimeLeft, Lifetime, Size, Angle;    // seconds, units, degrees
    public Color32 Color;
    public uint Seed;
}

/// <summary>A particle system: many small sprites that are emitted, fly and fade. All values may be written at any time.</summary>
public sealed partial class Particles : Renderer
{
    public enum Shape { Point, Sphere, Cone, Circle, Box, Edge }

    public float Duration = 5;
    public bool Loops = true, IsPrewarmed, PlaysAtStart = true, InWorldSpace;
    public float StartDelay, TimeScale = 1;
    public int MaxParticles = 1000;
    public uint Seed;                                // 0: a different one for each system
    public ParticleValue Lifetime = 5, StartSpeed = 5, StartSize = 1, StartAngle = 0, Gravity = 0;
    public Gradient? StartColorMin, StartColorMax;   // the start color lies between the two
    public ParticleValue EmissionRate = 10, EmissionPerDistance = 0;  // particles per second, and per unit moved
    public List<(float time, int minCount, int maxCount)> Bursts = [];
    public Shape EmissionShape = Shape.Cone;
    public float Radius = 1, Arc = 360;
    public Vector3 BoxSize = Vector3.One;
    public Vector3 Velocity;
    public Gradient? ColorOverLifetime;
    public Curve? SizeOverLifetime;
    public ParticleValue Spin = 0;
    public bool IsStretched;                         // along their velocity
    public float StretchLength = 2;
    public Material? TrailMaterial { get; set; }
    public float TrailLifetime = 0.5f;
    public List<Node> CollisionPlanes = [];          // particles bounce off planes through these nodes, with Up as the normal
    public float Bounce = 0.5f;
    public Collider? Trigger;
    public event Action<int>? TriggerEntered;        // how many entered the trigger in this frame

    internal static readonly LiveList<Particles> LiveSystems = new();
    static uint seedCounter;

    static Particles() => Statics.OnReset(() => seedCounter = 0);

    bool isPlaying, isPaused;
    float clock, emissionRemainder;                  // seconds since the start; fraction of the next particle
    Vector3 lastPosition;                            // of the node, at the last step
    uint randomState;

    public bool IsPlaying => isPlaying;              // also while paused
    public bool IsAlive => isPlaying || count > 0;
    public int Count => count;
    public Span<Particle> Live => particles.AsSpan(0, count);    // may be changed in place

    public void Play(bool includeChildren = true)
    {
        if (includeChildren)
        {
            ForEach(Node, static it => it.Play(false));
            return;
        }
        if (isPaused) { isPaused = false; return; }
        if (isPlaying && (Loops || clock <= Duration)) return;          // a burst can be repeated while its last particles still fly
        isPlaying = true;
        clock = -StartDelay;
        emissionRemainder = 0;
        lastPosition = Node.Position;
        randomState = Seed != 0 ? Seed : ++seedCounter * 2654435761 | 1;
        if (!IsPrewarmed || !Loops) return;
        for (float t = 0; t < Duration; t += 0.1f) Step(0.1f);
    }

    /// <summary>Stops emission; live particles remain, unless cleared.</summary>
    public void Stop(bool includeChildren = true, bool clear = false)
    {
        if (includeChildren)
        {
            ForEach(Node, clear ? static it => it.Stop(false, true) : static it => it.Stop(false));
            return;
        }
        isPlaying = isPaused = false;
        if (clear) count = 0;
    }

    public void Pause() => isPaused = isPlaying;

    public void Emit(int count)
    {
        if (randomState == 0) randomState = Seed != 0 ? Seed : ++seedCounter * 2654435761 | 1;
        for (int i = 0; i < count; i++) Spawn(0);
    }

    // Includes everything below the node.
    static void ForEach(Node node, Action<Particles> act)
    {
        for (int i = 0; i < node.ComponentList.Count; i++)
            if (node.ComponentList[i] is Particles it) act(it);
        for (int i = 0; i < node.ChildList.Count; i++) ForEach(node.ChildList[i], act);
    }

    internal override void Activate()
    {
        base.Activate();
        LiveSystems.Add(this);
        lastPosition = Node.Position;
        if (PlaysAtStart) Play(false);
    }

    internal override void Deactivate()
    {
        base.Deactivate();
        LiveSystems.Remove(this);
        isPlaying = isPaused = false;
        count = 0;
        PooledArrays<Particle>.Return(particles);
        PooledArrays<bool>.Return(isInTrigger);
        (particles, isInTrigger) = ([], []);
    }

    internal static void StepAll()
    {
        foreach (var system in LiveSystems.Items)
            if (system is { isPaused: false, IsAlive: true }) system.Step(Time.Delta * system.TimeScale);
    }
}
