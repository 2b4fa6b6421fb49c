namespace Engine;

/// <summary>Pictures of the window as it stands at the end of a frame.</summary>
static class Shots
{
    static readonly List<string> files = [];
    static Action<Texture>? taker;

    static Shots() => Statics.OnReset(() =>
    {
        files.Clear();
        taker = null;
    });

    internal static bool AreWanted => files.Count > 0 || taker != null;

    internal static void Save(string file) => files.Add(file);
    internal static void Take(Action<Texture> then) => taker = then;

    /// <summary>The step EndOfFrame.</summary>
    internal static void Shoot()
    {
        if (!AreWanted) return;
        var then = Once.Take(ref taker);
        if (Gpu.IsUp)
        {
            var picture = Drawing.Read();
            then?.Invoke(picture);
            byte[] data = files.Count > 0 ? picture.EncodePng() : [];
            foreach (string file in files) Write(file, data);
        }
        else Log.Error("There is no picture to save in a run without one");
        files.Clear();
    }

    static void Write(string file, byte[] data)
    {
        try
        {
            if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
            File.WriteAllBytes(file, data);
        }
        catch (Exception error) when (Refusals.Is(error)) { Log.Error($"The picture {file} could not be saved: {error.Message}"); }
    }
}
