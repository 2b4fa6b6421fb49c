namespace Engine;

/// <summary>Reads the content files in the background during the first screens, so that the system has them in memory. An old disk needs some 10 ms
/// for each file that has not been read since the computer was started, and a ride opens hundreds, one after another.</summary>
public static class ReadAhead
{
    static volatile bool isPaused;

    /// <summary>Set while a screen is loading and needs the disk itself.</summary>
    public static bool IsPaused { get => isPaused; set => isPaused = value; }

    /// <summary>Takes content folders, those needed first in front.</summary>
    public static void Start(params string[] folders) =>
        new Thread(() =>
        {
            byte[] buffer = new byte[1 << 17];
            foreach (string folder in folders)
            {
                try
                {
                    foreach (string file in Directory.EnumerateFiles(Path.Combine(Host.ContentFolder, folder))) Read(file, buffer);
                }
                catch (Exception error) when (FileErrors.Is(error)) { }                   // whoever needs the file will report it
            }
        }) { Name = "Read ahead", IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();

    static void Read(string path, byte[] buffer)
    {
        using var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete, options: FileOptions.SequentialScan);
        for (long at = 0; RandomAccess.Read(file, buffer, at) is > 0 and var count; at += count)
            while (isPaused) Thread.Sleep(10);
    }
}
