namespace Vorel.Saving.FileStorage;

/// What saving asks of the disk. Tests put one here that fails or forgets.
public interface IDisk
{
    void Write(string path, byte[] data);
    void Move(string from, string to);
}

/// Replaces files so that a crash at any moment leaves the old or the new one, never a mixture:
/// written beside, brought to the disk, renamed.
public static class SafeFile
{
    const string Beside = ".new";

    public static IDisk Disk { get; set; } = new RealDisk();

    static SafeFile() => Statics.OnReset(() => Disk = new RealDisk());

    public static void Write(string path, byte[] data)
    {
        Disk.Write(path + Beside, data);
        Disk.Move(path + Beside, path);
    }

    public static void Copy(string from, string to) => Write(to, File.ReadAllBytes(from));

    sealed class RealDisk : IDisk
    {
        public void Write(string path, byte[] data)
        {
            using var file = new FileStream(path, FileMode.Create, FileAccess.Write);
            file.Write(data);
            file.Flush(flushToDisk: true);
        }

        public void Move(string from, string to) => File.Move(from, to, overwrite: true);
    }
}
