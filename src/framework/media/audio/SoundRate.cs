namespace Vorel.Audio;

// Things picked up in a row would ring together into a buzz: one such sound every 60 ms is enough.
sealed class SoundRate
{
    const double Rest = 0.06;
    static readonly string[] Pickups = ["Ride_Petal", "Ride_Ember", "Ride_Heart"];

    double next = double.NegativeInfinity;

    public bool Allows(Sound clip)
    {
        if (!IsPickup(clip.Name)) return true;
        if (Speaker.Clock < next) return false;
        next = Speaker.Clock + Rest;
        return true;
    }

    static bool IsPickup(string name)
    {
        foreach (string start in Pickups)
            if (name.StartsWith(start, StringComparison.Ordinal)) return true;
        return false;
    }
}
