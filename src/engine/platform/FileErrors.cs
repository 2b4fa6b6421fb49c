namespace Engine;

/// <summary>Tracks files that could not be written because the disk is full or access is denied.
/// Their owners retry; when that fails for a while, the player should be told, once.</summary>
public static class FileErrors
{
    const double NotifyAfter = 8, Recent = 2;                                             // seconds: brief problems pass by themselves

    static readonly Dictionary<string, (double first, double last)> files = [];
    static bool isLasting, wasNotified;

    static FileErrors() => Statics.OnReset(() =>
    {
        lock (files) files.Clear();
        isLasting = wasNotified = false;
    });

    /// <summary>True for errors of the file system, such as a full disk, a missing file or denied access.</summary>
    public static bool Is(Exception error) => error is IOException or UnauthorizedAccessException;

    internal static void Add(string path)
    {
        double now = Time.RealClock;
        lock (files)
        {
            double first = files.TryGetValue(path, out var before) ? before.first : now;
            files[path] = (first, now);
            isLasting |= now - first >= NotifyAfter;
        }
    }

    internal static void Remove(string path)
    {
        lock (files)
            if (files.Remove(path) && files.Count == 0) isLasting = false;
    }

    /// <summary>True when saving has failed for a while and the player has not been told.</summary>
    public static bool ShouldNotify => isLasting && !wasNotified;

    public static void MarkNotified() => wasNotified = true;

    /// <summary>True when the latest writes failed. Reported on exit even to a player who was told before: saving could have recovered since.</summary>
    internal static bool HasRecent
    {
        get { lock (files) return files.Values.Any(it => Time.RealClock - it.last < Recent); }
    }
}
