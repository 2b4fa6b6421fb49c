namespace Vorel.Audio;

/// <summary>Limits sounds that come in quick succession to one every 60 ms. More of them would merge into a buzz.</summary>
sealed class SoundRateLimiter
{
    const double MinInterval = 0.06;
    static readonly string[] LimitedPrefixes = ["Ride_Petal_", "Ride_Ember_", "UI_Scroll_"];

    double nextTime = double.NegativeInfinity;

    public bool Allows(Sound clip)
    {
        if (!IsLimited(clip.Name)) return true;
        if (AudioOutput.Clock < nextTime) return false;
        nextTime = AudioOutput.Clock + MinInterval;
        return true;
    }

    static bool IsLimited(string name)
    {
        foreach (string prefix in LimitedPrefixes)
            if (name.StartsWith(prefix, StringComparison.Ordinal)) return true;
        return false;
    }
}
