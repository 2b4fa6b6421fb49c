namespace Engine;

/// <summary>Files that the disk did not take: it is full, or closed to us. Each is tried again by its owner; when that fails for a while,
/// the player should hear of it, once.</summary>
public static class Refusals
{
    const double Patience = 8, Recent = 2;                                                // seconds: short troubles end by themselves

    static readonly Dictionary<string, (double first, double last)> files = [];
    static bool isLasting, wasTold;

    static Refusals() => Statics.OnReset(() =>
    {
        lock (files) files.Clear();
        isLasting = wasTold = false;
    });

    /// <summary>The disk said no: it is full, closed to us, or gone.</summary>
    public static bool Is(Exception error) => error is IOException or UnauthorizedAccessException;

    internal static void Note(string path)
    {
        double now = Time.RealClock;
        lock (files)
        {
            double first = files.TryGetValue(path, out var before) ? before.first : now;
            files[path] = (first, now);
            isLasting |= now - first >= Patience;
        }
    }

    internal static void Forget(string path)
    {
        lock (files)
            if (files.Remove(path) && files.Count == 0) isLasting = false;
    }

    /// <summary>Nothing has been kept for a while, and nobody knows it yet.</summary>
    public static bool MustBeTold => isLasting && !wasTold;

    public static void WereTold() => wasTold = true;

    /// <summary>The last writes of all were refused. Who was told before believes that they came through since.</summary>
    internal static bool EndedSo
    {
        get { lock (files) return files.Values.Any(it => Time.RealClock - it.last < Recent); }
    }
}
