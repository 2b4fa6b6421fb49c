namespace Engine;

/// <summary>The file operations of saving. Tests replace it with one that fails.</summary>
public interface IDisk
{
    void Write(string path, byte[] content);
    void Move(string from, string to);
    byte[] Read(string path) => File.ReadAllBytes(path);
}

/// <summary>Replaces files so that a crash at any moment leaves the old or the new one, never
/// a mixture: writes to a temporary file, flushes it to disk, and renames it.</summary>
public static class AtomicFile
{
    const string TempSuffix = ".new";
    const int Tries = 10, RetryDelay = 20;                                                // ms: a virus scanner soon lets go
    const int Timeout = 10_000;                                                           // ms: a backup needs longer

    public static IDisk Disk { get; set; } = new RealDisk();

    static AtomicFile() => Statics.OnReset(() => Disk = new RealDisk());

    public static void Write(string path, byte[] content)
    {
        try
        {
            Disk.Write(path + TempSuffix, content);
            Commit(path);
            FileErrors.Remove(path);
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            FileErrors.Add(path);
            throw;
        }
    }

    static void Commit(string path)
    {
        for (int left = Tries; ; Thread.Sleep(RetryDelay))
        {
            try
            {
                Disk.Move(path + TempSuffix, path);
                return;
            }
            catch (Exception error) when (FileErrors.Is(error) && --left > 0)
            {
                if (Directory.Exists(path)) RenameBroken(path);
                else MakeWritable(path);
            }
        }
    }

    /// <summary>Retries for a moment while another program locks the file.</summary>
    public static byte[] Read(string path)
    {
        for (int left = Tries; ; Thread.Sleep(RetryDelay))
        {
            try { return Disk.Read(path); }
            catch (Exception error) when (FileErrors.Is(error) && File.Exists(path) && --left > 0) { }
        }
    }

    /// <summary>Returns the first copy that is intact. While there is none but access to one is refused, it retries. If that lasts, the game does not
    /// start: going on without that copy would overwrite everything the player has.</summary>
    public static T? FirstValid<T>(params Func<T?>[] copies) where T : class
    {
        List<Func<T?>> remaining = [.. copies];
        for (long end = Environment.TickCount64 + Timeout; ; Thread.Sleep(RetryDelay))
        {
            foreach (var copy in remaining.ToArray())
            {
                try
                {
                    if (copy() is { } value) return value;
                    remaining.Remove(copy);
                }
                catch (Exception error) when (FileErrors.Is(error)) { }
            }
            if (remaining.Count == 0) return null;
            if (Environment.TickCount64 >= end) throw new HostException(HostErrors.SavesInaccessible(Host.DataFolder));
        }
    }

    /// <summary>Call before reading. Finishes a write that was complete but not renamed: the program crashed, or another one held the old file.</summary>
    public static void Recover(string path, Predicate<string> isValid)
    {
        string tempPath = path + TempSuffix;
        try
        {
            if (!File.Exists(tempPath)) return;
            if (File.GetLastWriteTimeUtc(tempPath) >= File.GetLastWriteTimeUtc(path) && isValid(tempPath)) Commit(path);
            else File.Delete(tempPath);
        }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // keep the old one
    }

    /// <summary>Renames an unreadable file, so that it can be repaired. Returns its new name, or null when it cannot be moved.</summary>
    public static string? RenameBroken(string path)
    {
        string brokenPath = path + ".broken";
        for (int i = 2; Path.Exists(brokenPath); i++) brokenPath = $"{path}.broken{i}";
        try
        {
            if (Directory.Exists(path)) Directory.Move(path, brokenPath);
            else File.Move(path, brokenPath);
            return Path.GetFileName(brokenPath);
        }
        catch (Exception error) when (FileErrors.Is(error)) { return null; }
    }

    /// <summary>Makes a file, or a folder and its contents, readable and writable again, for example after a restore from a read-only copy.</summary>
    public static void MakeWritable(string path, string pattern = "*")
    {
        try
        {
            var attributes = File.GetAttributes(path);
            if (attributes.HasFlag(FileAttributes.ReparsePoint)) return;
            bool isFolder = attributes.HasFlag(FileAttributes.Directory);
            if (!OperatingSystem.IsWindows())
            {
                var mode = File.GetUnixFileMode(path);
                var newMode = mode | UnixFileMode.UserRead | UnixFileMode.UserWrite | (isFolder ? UnixFileMode.UserExecute : 0);
                if (newMode != mode) File.SetUnixFileMode(path, newMode);
            }
            else if (!isFolder && attributes.HasFlag(FileAttributes.ReadOnly)) File.SetAttributes(path, attributes & ~FileAttributes.ReadOnly);
            if (!isFolder) return;
            foreach (string child in Directory.EnumerateFileSystemEntries(path, pattern)) MakeWritable(child);
        }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // another user's, or gone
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
