namespace Velmora.Stage;

/// <summary>Loads the sound files in content/Audio by name. A wrong name is logged, and fails the tests.</summary>
static class Sounds
{
    const string EffectFolder = "Audio/SFX/";

    public static Sound? Effect(string name) => Resources.LoadRequired<Sound>(EffectFolder + name);
    public static Sound? Music(string name) => Resources.LoadRequired<Sound>("Audio/Music/" + name);

    /// <summary>"Ride_Petal" finds Ride_Petal_1, Ride_Petal_2 and so on, or the one that has no number.</summary>
    public static List<Sound> All(string name)
    {
        List<Sound> found = [];
        for (int i = 1; Resources.Load<Sound>($"{EffectFolder}{name}_{i}") is { } sound; i++) found.Add(sound);
        if (found.Count == 0 && Effect(name) is { } only) found.Add(only);
        return found;
    }
}
