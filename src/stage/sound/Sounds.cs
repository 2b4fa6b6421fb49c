namespace Velmora.Stage;

/// <summary>The recordings below content/Audio, by their names. A wrong one is a line in the log, and tests fail on it.</summary>
static class Sounds
{
    const string Effects = "Audio/SFX/";

    public static Sound? Of(string name) => Resources.Need<Sound>(Effects + name);
    public static Sound? Music(string name) => Resources.Need<Sound>("Audio/Music/" + name);

    /// <summary>"Ride_Petal" finds Ride_Petal_1, Ride_Petal_2 and so on, or the one that has no number.</summary>
    public static List<Sound> All(string name)
    {
        List<Sound> found = [];
        for (int i = 1; Resources.Load<Sound>($"{Effects}{name}_{i}") is { } sound; i++) found.Add(sound);
        if (found.Count == 0 && Of(name) is { } only) found.Add(only);
        return found;
    }
}
