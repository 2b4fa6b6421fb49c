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

    public static IDisk Disk { get; set; } = new RealDisk();

    static SafeFile() => Statics.OnReset(() => Disk = new RealDisk());

    public static void Write(string path, byte[] content)
    {
        Disk.Write(path + Beside, content);
        Disk.Move(path + Beside, path);
    }

    public static void Copy(string from, string to) => Write(to, File.ReadAllBytes(from));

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
