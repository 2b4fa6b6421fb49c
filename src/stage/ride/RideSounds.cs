namespace Velmora.Stage;

/// <summary>The ride's recordings by their short names.</summary>
static class RideSounds
{
    const string Start = "Audio/SFX/Ride_";

    public static Sound? Of(string name) => Resources.Need<Sound>(Start + name);

    /// <summary>"Petal" finds Ride_Petal_1, Ride_Petal_2 and so on, or the one that has no number.</summary>
    public static List<Sound> AllOf(string name)
    {
        List<Sound> found = [];
        for (int i = 1; Resources.Load<Sound>($"{Start}{name}_{i}") is { } sound; i++) found.Add(sound);
        if (found.Count == 0 && Of(name) is { } only) found.Add(only);
        return found;
    }
}
