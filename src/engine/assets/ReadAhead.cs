namespace Engine;

/// <summary>An old disk needs some 10 ms for each file that nobody has read since the computer was switched on, and a ride asks for hundreds, one after
/// the other. So a worker reads them all while the first screens are looked at: from then on the system has them in memory.</summary>
public static class ReadAhead
{
    static volatile bool rests;

    /// <summary>While a screen is being loaded the disk is needed for that.</summary>
    public static bool Rests { get => rests; set => rests = value; }

    /// <summary>Folders of the content, that which is needed first in front.</summary>
    public static void Begin(params string[] folders) =>
        new Thread(() =>
        {
            byte[] part = new byte[1 << 17];
            foreach (string folder in folders)
            {
                try
                {
                    foreach (string file in Directory.EnumerateFiles(Path.Combine(Host.ContentFolder, folder))) Read(file, part);
                }
                catch (Exception error) when (Refusals.Is(error)) { }                     // whoever needs it will say so
            }
        }) { Name = "Read ahead", IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();

    static void Read(string path, byte[] part)
    {
        using var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete, options: FileOptions.SequentialScan);
        for (long at = 0; RandomAccess.Read(file, part, at) is > 0 and var count; at += count)
            while (rests) Thread.Sleep(10);
    }
}
