namespace Engine;

/// <summary>The game's sound output. Its clock counts mixed samples and stops while the program is paused.</summary>
public static class AudioOutput
{
    static double pendingFrames;
    static readonly float[] buffer = new float[Mixer.BlockSize * 2];

    public static double Clock => Mixer.Clock / (double)Mixer.SampleRate;
    public static int SampleRate => Mixer.SampleRate;
    public static float Volume { get => Mixer.Volume; set => Mixer.Volume = Math.Clamp(value, 0, 1); }

    /// <summary>Receives every mixed block (interleaved stereo), for measurements and tests. Without a device it is the only listener.</summary>
    public static Action<float[]>? OnMixed { get; set; }
    /// <summary>Receives the parts of each mixed block, one track per bus.</summary>
    public static Action<float[][]>? OnBusesMixed { get; set; }
    internal static bool HasDevice { get; set; }

    static AudioOutput() => Statics.OnReset(() => (OnMixed, OnBusesMixed, pendingFrames) = (null, null, 0));

    /// <summary>Without a device, the frame clock drives the mixer.</summary>
    internal static void Update(float seconds)
    {
        if (HasDevice) return;
        pendingFrames += seconds * Mixer.SampleRate;
        for (; pendingFrames >= Mixer.BlockSize; pendingFrames -= Mixer.BlockSize)
        {
            Mixer.Mix(buffer, isSilent: OnMixed == null && OnBusesMixed == null);
            OnMixed?.Invoke(buffer);
        }
    }
}
