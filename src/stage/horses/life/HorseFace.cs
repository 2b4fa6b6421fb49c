namespace Velmora.Stage;

/// <summary>Small life that never stops: breath, blinks, pupils that wander, an ear that listens. Eyes and ears turn to a hand and to who speaks before
/// the head does. Works on top of what the animation poses.</summary>
sealed class HorseFace : Component
{
    const float LidsClosed = 1.32f, Side = 0.9f, Height = 0.6f, Pricked = 0.35f;            // radians: over the eye's ball; as far as it can look; its ears
    const float Remembers = 0.7f, Enjoys = 0.5f, Glance = 1.7f;                             // seconds
    const float Nearer = 0.8f;                                                              // hands are between it and the child
    const float Walking = 3, Quick = 14;

    [Stored] public Node[] m_Lids = [], m_Eyes = [], m_Ears = [], m_Ribs = [];
    [Stored] public Node m_Head = null!;

    Animator? animator;
    StableCharacterBehaviour? brushed;
    Camera? onlooker;
    Vector2? interest;                                                                      // where it looks, each -1 to 1, instead of wandering
    Vector2 hand, gaze, ears;
    float age, sinceHand = Remembers, squint, pricked;
    int seed;

    static int faces;
    static HorseFace() => Statics.OnReset(() => faces = 0);

    protected override void OnCreated()
    {
        animator = Node.FindUp<Animator>();
        brushed = Node.Get<StableCharacterBehaviour>();
        seed = ++faces * 31;                        // no two horses blink together
        age = Hash(seed) * 20;
    }

    [Pausable] protected override void OnLateFrame()
    {
        age += Time.Delta;
        Breathe();
        Notice();
        Look();
        Listen();
    }

    void Breathe()
    {
        float breath = MathF.Sin(age * 1.7f);
        foreach (var rib in m_Ribs) rib.LocalScale = V(1 + 0.022f * breath, 1 + 0.016f * breath, 1);
    }

    // A hand first, then a voice, with glances away. At the gallop neither, and none that its camera cannot have in one picture with it: a portrait is
    // filmed far from all hands.
    void Notice()
    {
        sinceHand += Time.Delta;
        foreach (var touch in Input.Touches)
            if (touch.Phase is not (Phase.Ended or Phase.Canceled)) (hand, sinceHand) = (touch.Position, 0);
        interest = null;
        float shut = EnjoysBrush ? 1 : 0;
        var called = Hash((int)(age / Glance) * 5 + seed) < 0.75f ? FairyLips.Place : null;
        if ((sinceHand < Remembers ? hand : called) is { } place && Speed <= Walking && Onlooker() is { } camera && Depth(camera) is { } depth)
        {
            interest = Towards(camera.FromScreen(new(place, depth * Nearer)));
            if (sinceHand == 0) shut = MathF.Max(shut, Threat(camera));
        }
        squint += (shut - squint) * MathF.Min(1, Time.Delta * Quick);
    }

    float Speed => animator is { Exists: true } ? animator.Number("Speed") : 0;

    // With shut eyes, for half a lid looks bored; now and then it peeps.
    bool EnjoysBrush => brushed is { Exists: true } && Time.Now - brushed.LastStroke < Enjoys && Hash((int)(age / 1.3f) * 11 + seed) < 0.6f;

    Camera? Onlooker()
    {
        if (onlooker is { IsLive: true }) return onlooker;
        onlooker = null;
        foreach (var it in Camera.All)
            if (it is { IsFlat: false, Target: null } && (it.Mask & 1 << Node.Layer) != 0) onlooker = it;
        return onlooker;
    }

    // Null where the camera's picture cannot hold the head.
    float? Depth(Camera camera) =>
        camera.ToViewport(m_Head.Position) is { X: > -0.5f and < 1.5f, Y: > -0.5f and < 1.5f, Z: > 0 } seen && seen.Z < camera.Far ? seen.Z : null;

    Vector2 Towards(Vector3 place)
    {
        Vector3 way = place - m_Head.Position, ahead = m_Head.Up, side = -m_Head.Forward, up = Vector3.Cross(ahead, side);
        float x = Vector3.Dot(way, side), y = Vector3.Dot(way, up), z = Vector3.Dot(way, ahead);
        return new(Math.Clamp(MathF.Atan2(x, z) / Side, -1, 1), Math.Clamp(MathF.Atan2(y, MathF.Sqrt(x * x + z * z)) / Height, -1, 1));
    }

    // What comes near an eye shuts it.
    float Threat(Camera camera)
    {
        float nearest = float.MaxValue;
        foreach (var it in m_Eyes)
            nearest = MathF.Min(nearest, Vector3.Distance(it.Position, camera.FromScreen(new(hand, camera.ToViewport(it.Position).Z))));
        return Smooth(0.34f, 0.24f, nearest);
    }

    static float Once(float t, float length) => t < 0 || t > length ? 0 : MathF.Sin(MathF.PI * t / length);

    void Look()
    {
        int turn = (int)(age / 2.6f);
        float t = age - turn * 2.6f - 1.8f * Hash(turn + seed), blink = MathF.Max(Once(t, 0.20f), turn % 4 == 0 ? Once(t - 0.26f, 0.18f) : 0);
        float closed = MathF.Min(1, MathF.Max(blink * 1.25f, squint));

        int glance = (int)(age / Glance);
        var wander = Hash(glance * 3 + seed) < 0.45f ? Vector2.Zero : new Vector2(Hash(glance + seed) - 0.5f, (Hash(glance * 7 + seed) - 0.5f) * 0.7f) * 1.3f;
        gaze = Vector2.Lerp(gaze, interest ?? wander, MathF.Min(1, Time.Delta * Quick));
        for (int i = 0; i < m_Lids.Length; i++)
        {
            float side = i == 0 ? -1 : 1;
            m_Lids[i].LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, closed * LidsClosed);
            m_Eyes[i].LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -gaze.Y * 0.30f)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitY, gaze.X * side * 0.42f);
        }
    }

    void Listen()
    {
        int turn = (int)(age / 1.9f);
        float twitch = Once(age - turn * 1.9f - Hash(turn + seed + 9), 0.45f) * 1.1f;
        pricked += ((animator != null && animator.Now().Is("Greet") ? 1 : interest != null ? 0.6f : 0) - pricked) * MathF.Min(1, Time.Delta * Quick);
        float lift = Pricked * pricked + 0.04f * MathF.Sin(age * 1.3f) - 0.5f * Smooth(6, 11, Speed);          // laid back in the gallop
        ears = Vector2.Lerp(ears, turn % 2 == 0 ? new(-twitch, 0) : new(0, twitch), MathF.Min(1, Time.Delta * 18));
        for (int i = 0; i < m_Ears.Length; i++)
            m_Ears[i].LocalRotation = Quaternion.Conjugate(HorseRig.HeadTurn) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -lift)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitY, i == 0 ? ears.X : ears.Y);
    }
}
