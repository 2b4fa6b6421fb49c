namespace Velmora.Stage;

/// <summary>Unfolds the wings when they appear, then beats them. The beat runs outward, each joint an eighth of a cycle later.</summary>
sealed class WingBeat : Component
{
    const float UnfoldTime = 0.7f, RisingRate = 2, GlidingRate = 1;  // beats per second

    /// <summary>Three joints per side, left first.</summary>
    [Stored] public Node[] Joints = [];

    /// <summary>Phase of the beat at which the wings start.</summary>
    [Stored] public float Start;

    float unfoldProgress, beat, lastHeight;

    protected override void OnEnabled() => (unfoldProgress, beat) = (0, Start);

    [Pausable] protected override void OnLateFrame()
    {
        float rise = Time.Delta > 0 ? (Node.Position.Y - lastHeight) / Time.Delta : 0;
        lastHeight = Node.Position.Y;
        unfoldProgress = MathF.Min(1, unfoldProgress + Time.Delta / UnfoldTime);
        float effort = SmoothStep(-0.2f, 0.6f, rise) * 0.7f + 0.3f, unfolded = SmoothStep(0, 1, unfoldProgress);
        beat += Time.Delta * Mix(GlidingRate, RisingRate, effort);
        for (int i = 0; i < Joints.Length; i++)
        {
            int joint = i % 3, side = i < 3 ? -1 : 1;
            float wave = MathF.Tau * (beat - 0.13f * joint), strength = (0.35f + 0.65f * effort) * unfolded;
            float lift = (joint == 0 ? 0.3f * unfolded - 0.9f * (1 - unfolded) : 0) + strength * (joint switch
            {
                0 => 0.85f,
                1 => 0.50f,
                _ => 0.45f
            }) * MathF.Sin(wave);
            float fold = (joint == 0 ? 1.1f : joint == 1 ? 0.9f : 0.3f) * (1 - unfolded) + 0.25f * strength * MathF.Max(0, MathF.Cos(wave));
            Joints[i].LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, lift * side) * Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * fold);
        }
    }
}
