using Vorel.Pausing;

namespace Velmora.Stage;

/// <summary>Small life that never stops: breath, blinks, pupils that wander, an ear that listens. Works on top of what the animation poses.</summary>
sealed class HorseFace : Component
{
    const float LidsClosed = 1.32f;      // radians over the eye's ball
    const float Pricked = 0.35f;

    [Stored] public Node[] m_Lids = [], m_Eyes = [], m_Ears = [], m_Ribs = [];

    /// <summary>0 to 1 closes the eyes.</summary>
    public float Squint;

    /// <summary>Where it looks, each -1 to 1, instead of wandering.</summary>
    public Vector2? Interest;

    Vector2 gaze;
    Vector2 ears;
    float age;
    int seed;
    Animator? animator;

    protected override void OnCreated()
    {
        animator = Node.FindUp<Animator>();
        seed = Node.Name.Length * 7 + Id % 97;      // no two horses blink together
        age = Hash(seed) * 20;
    }

    protected override void OnLateFrame()
    {
        if (!PauseManager.IsInstanceNull && PauseManager.Instance.IsPaused) return;
        age += Time.Delta;
        Breathe();
        Look();
        Listen();
    }

    void Breathe()
    {
        float breath = MathF.Sin(age * 1.7f);
        foreach (var rib in m_Ribs) rib.LocalScale = V(1 + 0.022f * breath, 1 + 0.016f * breath, 1);
    }

    static float Once(float t, float length) => t < 0 || t > length ? 0 : MathF.Sin(MathF.PI * t / length);

    void Look()
    {
        int turn = (int)(age / 2.6f);
        float t = age - turn * 2.6f - 1.8f * Hash(turn + seed), blink = MathF.Max(Once(t, 0.20f), turn % 4 == 0 ? Once(t - 0.26f, 0.18f) : 0);
        float closed = MathF.Min(1, MathF.Max(blink * 1.25f, Squint));

        int glance = (int)(age / 1.7f);
        var wander = Hash(glance * 3 + seed) < 0.45f ? Vector2.Zero : new Vector2(Hash(glance + seed) - 0.5f, (Hash(glance * 7 + seed) - 0.5f) * 0.7f) * 1.3f;
        gaze = Vector2.Lerp(gaze, Interest ?? wander, MathF.Min(1, Time.Delta * 14));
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
        float twitch = Once(age - turn * 1.9f - Hash(turn + seed + 9), 0.45f) * 1.1f, speed = animator == null ? 0 : animator.Number("Speed");
        // laid back in the gallop
        float lift = (animator != null && animator.Now().Is("Greet") ? Pricked : 0) + 0.04f * MathF.Sin(age * 1.3f) - 0.5f * Smooth(6, 11, speed);
        ears = Vector2.Lerp(ears, turn % 2 == 0 ? new(-twitch, 0) : new(0, twitch), MathF.Min(1, Time.Delta * 18));
        for (int i = 0; i < m_Ears.Length; i++)
            m_Ears[i].LocalRotation = Quaternion.Conjugate(HorseRig.HeadTurn) * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -lift)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitY, i == 0 ? ears.X : ears.Y);
    }
}
