namespace Velmora.Stage;

/// The ride's recordings by their short names.
static class RideSounds
{
    public static Sound? Of(string name) => Resources.Load<Sound>("Audio/SFX/Ride_" + name);

    /// "Petal" finds Ride_Petal_1, Ride_Petal_2 and so on, or the one that has no number.
    public static List<Sound> AllOf(string name)
    {
        List<Sound> found = [];
        for (int i = 1; Of($"{name}_{i}") is { } sound; i++) found.Add(sound);
        if (found.Count == 0 && Of(name) is { } only) found.Add(only);
        return found;
    }
}
