using VelMora.Extensions;
using Vorel.Audio;

namespace Velmora.Stage;

/// <summary>Makes the horse shake its head at a swipe that leads nowhere, even while the ride is paused.</summary>
sealed class HeadShake : Component
{
    const float Duration = 1.2f, Swings = 3, MaxAngle = 0.8f;           // radians

    [Stored] public PlayerController Player = null!;
    [Stored] public SegmentFTUXContext Lessons = null!;
    [Stored] public Sound? Snort;

    float elapsed = Duration;
    Node? neck;
    Quaternion animatedRotation, appliedRotation;

    protected override void OnFirstFrame() => Lessons.SwipeRejected += Begin;

    void Begin()
    {
        if (elapsed < Duration || Player.Behaviour is not { } horse) return;
        (elapsed, neck) = (0, horse.Node.FindTransform("Bip001 Neck"));
        if (Snort != null) AudioManager.Current?.PlaySFX(Snort);
    }

    // Runs after the bones are posed. Those of a resting horse are not posed again in each frame.
    protected override void OnLateFrame()
    {
        if (elapsed >= Duration || neck is not { Exists: true }) return;
        elapsed += Time.RealDelta;
        if (neck.LocalRotation != appliedRotation) animatedRotation = neck.LocalRotation;
        neck.LocalRotation = animatedRotation;
        float t = MathF.Min(1, elapsed / Duration);
        if (t < 1) neck.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MaxAngle * (1 - t * t) * MathF.Sin(t * Swings * MathF.Tau)) * neck.Rotation;
        appliedRotation = neck.LocalRotation;
    }
}
