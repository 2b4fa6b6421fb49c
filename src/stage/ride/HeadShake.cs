using VelMora.Extensions;
using Vorel.Audio;

namespace Velmora.Stage;

/// <summary>A swipe that leads nowhere: the horse shakes its head. It does so while the ride stands still, too.</summary>
sealed class HeadShake : Component
{
    const float Length = 1.2f, Swings = 3, Widest = 0.8f;               // radians

    [Stored] public PlayerController m_Player = null!;
    [Stored] public SegmentFTUXContext m_Lessons = null!;
    [Stored] public Sound? m_Snort;

    float age = Length;
    Node? neck;
    Quaternion posed, shaken;

    protected override void OnFirstFrame() => m_Lessons.Refused += Begin;

    void Begin()
    {
        if (age < Length || m_Player.Behaviour is not { } horse) return;
        (age, neck) = (0, horse.Node.FindTransform("Bip001 Neck"));
        if (m_Snort != null) AudioManager.Current?.PlaySFX(m_Snort);
    }

    // After the bones are posed. Those of a horse that rests are not posed anew.
    protected override void OnLateFrame()
    {
        if (age >= Length || neck is not { Exists: true }) return;
        age += Time.RealDelta;
        if (neck.LocalRotation != shaken) posed = neck.LocalRotation;
        neck.LocalRotation = posed;
        float t = MathF.Min(1, age / Length);
        if (t < 1) neck.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, Widest * (1 - t * t) * MathF.Sin(t * Swings * MathF.Tau)) * neck.Rotation;
        shaken = neck.LocalRotation;
    }
}
