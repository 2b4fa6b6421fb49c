namespace Engine;

/// <summary>What saving asks of the disk. Tests put one here that fails.</summary>
public interface IDisk
{
    void Write(string path, byte[] content);
    void Move(string from, string to);
    byte[] Read(string path) => File.ReadAllBytes(path);
}

/// <summary>Replaces files so that a crash at any moment leaves the old or the new one, never a mixture:
/// written beside, brought to the disk, renamed.</summary>
public static class SafeFile
{
    const string Beside = ".new";
    const int Tries = 10, Pause = 20;                                                     // ms: a virus scanner soon lets go
    const int Patience = 10_000;                                                          // ms: a backup needs longer

    public static IDisk Disk { get; set; } = new RealDisk();

    static SafeFile() => Statics.OnReset(() => Disk = new RealDisk());

    public static void Write(string path, byte[] content)
    {
        try
        {
            Disk.Write(path + Beside, content);
            TakePlace(path);
            Refusals.Forget(path);
        }
        catch (Exception error) when (Refusals.Is(error))
        {
            Refusals.Note(path);
            throw;
        }
    }

    static void TakePlace(string path)
    {
        for (int left = Tries; ; Thread.Sleep(Pause))
        {
            try
            {
                Disk.Move(path + Beside, path);
                return;
            }
            catch (Exception error) when (Refusals.Is(error) && --left > 0)
            {
                if (Directory.Exists(path)) PutAside(path);
                else Unlock(path);
            }
        }
    }

    /// <summary>Waits a moment for whoever refuses the file.</summary>
    public static byte[] Read(string path)
    {
        for (int left = Tries; ; Thread.Sleep(Pause))
        {
            try { return Disk.Read(path); }
            catch (Exception error) when (Refusals.Is(error) && File.Exists(path) && --left > 0) { }
        }
    }

    /// <summary>The first copy that is whole. As long as none is while the system refuses one, it waits; if that one stays refused, the game does not start:
    /// whoever went on without it would write over everything the player has.</summary>
    public static T? FirstWhole<T>(params Func<T?>[] copies) where T : class
    {
        List<Func<T?>> left = [.. copies];
        for (long end = Environment.TickCount64 + Patience; ; Thread.Sleep(Pause))
        {
            foreach (var copy in left.ToArray())
            {
                try
                {
                    if (copy() is { } whole) return whole;
                    left.Remove(copy);
                }
                catch (Exception error) when (Refusals.Is(error)) { }
            }
            if (left.Count == 0) return null;
            if (Environment.TickCount64 >= end) throw new HostException(Announcement.SavedGamesAreRefused(Host.DataFolder));
        }
    }

    /// <summary>Before reading: what was written whole but never took its place, since somebody held the old file, takes it now.</summary>
    public static void Finish(string path, Predicate<string> isWhole)
    {
        string beside = path + Beside;
        try
        {
            if (!File.Exists(beside)) return;
            if (File.GetLastWriteTimeUtc(beside) >= File.GetLastWriteTimeUtc(path) && isWhole(beside)) TakePlace(path);
            else File.Delete(beside);
        }
        catch (Exception error) when (Refusals.Is(error)) { }                             // the old one counts
    }

    /// <summary>Keeps what cannot be read, for whoever can mend it. Answers its new name, null when it cannot be moved.</summary>
    public static string? PutAside(string path)
    {
        string aside = path + ".broken";
        for (int i = 2; Path.Exists(aside); i++) aside = $"{path}.broken{i}";
        try
        {
            if (Directory.Exists(path)) Directory.Move(path, aside);
            else File.Move(path, aside);
            return Path.GetFileName(aside);
        }
        catch (Exception error) when (Refusals.Is(error)) { return null; }
    }

    /// <summary>What came back from a read-only copy can be read and written again, with what a folder holds.</summary>
    public static void Unlock(string path, string holds = "*")
    {
        try
        {
            var attributes = File.GetAttributes(path);
            if (attributes.HasFlag(FileAttributes.ReparsePoint)) return;
            bool isFolder = attributes.HasFlag(FileAttributes.Directory);
            if (!OperatingSystem.IsWindows())
            {
                var mode = File.GetUnixFileMode(path);
                var ours = mode | UnixFileMode.UserRead | UnixFileMode.UserWrite | (isFolder ? UnixFileMode.UserExecute : 0);
                if (ours != mode) File.SetUnixFileMode(path, ours);
            }
            else if (!isFolder && attributes.HasFlag(FileAttributes.ReadOnly)) File.SetAttributes(path, attributes & ~FileAttributes.ReadOnly);
            if (!isFolder) return;
            foreach (string inside in Directory.EnumerateFileSystemEntries(path, holds)) Unlock(inside);
        }
        catch (Exception error) when (Refusals.Is(error)) { }                             // another user's, or gone
    }

    sealed class RealDisk : IDisk
    {
        public void Write(string path, byte[] content)
        {
            using var file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None);
            file.Write(content);
            file.Flush(flushToDisk: true);
        }

        public void Move(string from, string to) => File.Move(from, to, overwrite: true);
    }
}
