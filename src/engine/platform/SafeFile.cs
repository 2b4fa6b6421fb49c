namespace Engine;

/// <summary>What saving asks of the disk. Tests put one here that fails.</summary>
public interface IDisk
{
    void Write(string path, byte[] content);
    void Move(string from, string to);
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
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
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
            catch (Exception error) when (error is IOException or UnauthorizedAccessException && --left > 0)
            {
                if (Directory.Exists(path)) PutAside(path);
                else Unlock(path);
            }
        }
    }

    public static void Copy(string from, string to) => Write(to, Read(from));

    /// <summary>Waits a moment for somebody who holds the file.</summary>
    public static byte[] Read(string path)
    {
        for (int left = Tries; ; Thread.Sleep(Pause))
        {
            try { return File.ReadAllBytes(path); }
            catch (IOException) when (File.Exists(path) && --left > 0) { }
        }
    }

    /// <summary>Before reading what nothing else can stand in for: waits while others hold all of these copies. False when they keep them;
    /// whoever began without them then would write over everything the player has.</summary>
    public static bool Await(params string[] copies)
    {
        for (long end = Environment.TickCount64 + Patience; ; Thread.Sleep(Pause))
        {
            string[] there = Array.FindAll(copies, File.Exists);
            if (there.Length == 0 || Array.Exists(there, it => !IsHeld(it))) return true;
            if (Environment.TickCount64 >= end) return false;
        }
    }

    public static bool IsHeld(string path)
    {
        try { using var file = File.OpenRead(path); }
        catch (IOException error) { return Host.IsHeld(error); }
        catch (UnauthorizedAccessException) { }                                           // waiting does not help
        return false;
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
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }          // the old one counts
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
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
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
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }          // another user's, or gone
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
