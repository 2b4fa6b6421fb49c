namespace Engine;

/// <summary>Where all sound leaves the game. Its clock counts mixed samples and stands still while the host does.</summary>
public static class Speaker
{
    static double owed;
    static readonly float[] unheard = new float[Mixer.Block * 2];

    public static double Clock => Mixer.Clock / (double)Mixer.Rate;
    public static int Rate => Mixer.Rate;
    public static float Volume { get => Mixer.Volume; set => Mixer.Volume = Math.Clamp(value, 0, 1); }

    /// <summary>Receives every mixed block (interleaved stereo): measuring and tests. Without a device it is the only listener.</summary>
    public static Action<float[]>? Listener { get; set; }
    /// <summary>Receives what goes into each mixed block, a track for each bus.</summary>
    public static Action<float[][]>? Tracks { get; set; }
    internal static bool HasDevice { get; set; }

    static Speaker() => Statics.OnReset(() => (Listener, Tracks, owed) = (null, null, 0));

    /// <summary>Without a device the frame's clock drives the mixer.</summary>
    internal static void Follow(float seconds)
    {
        if (HasDevice) return;
        owed += seconds * Mixer.Rate;
        for (; owed >= Mixer.Block; owed -= Mixer.Block)
        {
            Mixer.Mix(unheard, isSilent: Listener == null && Tracks == null);
            Listener?.Invoke(unheard);
        }
    }
}
