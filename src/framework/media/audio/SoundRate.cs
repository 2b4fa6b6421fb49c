namespace Vorel.Audio;

/// <summary>What comes in a row would ring together into a buzz: one such sound every 60 ms is enough.</summary>
sealed class SoundRate
{
    const double Rest = 0.06;
    static readonly string[] Rows = ["Ride_Petal_", "Ride_Ember_", "UI_Scroll_"];

    double next = double.NegativeInfinity;

    public bool Allows(Sound clip)
    {
        if (!IsOfRow(clip.Name)) return true;
        if (Speaker.Clock < next) return false;
        next = Speaker.Clock + Rest;
        return true;
    }

    static bool IsOfRow(string name)
    {
        foreach (string start in Rows)
            if (name.StartsWith(start, StringComparison.Ordinal)) return true;
        return false;
    }
}
