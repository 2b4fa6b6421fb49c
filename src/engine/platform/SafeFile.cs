namespace Engine;

/// A file is either the old or the new one, whenever the program ends.
internal static class SafeFile
{
    public static void Write(string path, byte[] content)
    {
        var beside = path + ".new";
        using (var file = new FileStream(beside, FileMode.Create, FileAccess.Write, FileShare.None))
        {
            file.Write(content);
            file.Flush(flushToDisk: true);
        }
        File.Move(beside, path, overwrite: true);
    }
}
