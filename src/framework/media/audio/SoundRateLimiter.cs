namespace Vorel.Audio;

/// <summary>Limits sounds that come in quick succession to one every 60 ms. More of them would merge into a buzz.</summary>
sealed class SoundRateLimiter
{
    const double MinInterval = 0.06;
    static readonly string[] LimitedPrefixes = ["Ride_Petal_", "Ride_Ember_", "UI_Scroll_"];

    double next = double.NegativeInfinity;

    public bool Allows(Sound clip)
    {
        if (!IsLimited(clip.Name)) return true;
        if (AudioOutput.Clock < next) return false;
        next = AudioOutput.Clock + MinInterval;
        return true;
    }

    static bool IsLimited(string name)
    {
        foreach (string start in LimitedPrefixes)
            if (name.StartsWith(start, StringComparison.Ordinal)) return true;
        return false;
    }
}
