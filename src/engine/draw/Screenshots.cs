namespace Engine;

/// <summary>Captures the window's image at the end of a frame.</summary>
static class Screenshots
{
    static readonly List<string> files = [];
    static Action<Texture>? callback;

    static Screenshots() => Statics.OnReset(() =>
    {
        files.Clear();
        callback = null;
    });

    internal static bool ArePending => files.Count > 0 || callback != null;

    internal static void Save(string file) => files.Add(file);
    internal static void Take(Action<Texture> onTaken) => callback = onTaken;

    /// <summary>Runs in the EndOfFrame step.</summary>
    internal static void Capture()
    {
        if (!ArePending) return;
        var onTaken = Pending.Take(ref callback);
        if (Gpu.IsInitialized)
        {
            var texture = RenderPipeline.CaptureWindow();
            onTaken?.Invoke(texture);
            byte[] data = files.Count > 0 ? texture.EncodePng() : [];
            foreach (string file in files) Write(file, data);
        }
        else Log.Error("Screenshots need a window or an offscreen run: nothing is rendered here");
        files.Clear();
    }

    static void Write(string file, byte[] data)
    {
        try
        {
            if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
            File.WriteAllBytes(file, data);
        }
        catch (Exception error) when (FileErrors.Is(error)) { Log.Error($"Screenshot {file} cannot be saved: {error.Message}"); }
    }
}
