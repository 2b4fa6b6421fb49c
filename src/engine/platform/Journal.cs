using System.Security.Cryptography;

namespace Engine;

/// <summary>Writes files that belong together: a payment is stored in one, what it bought in another. All of them go to a journal first, so that a
/// crash at any moment leaves every file old or, after the next start, every file new. The last journal is kept, in case a file gets lost.</summary>
sealed class Journal(string? path)
{
    const string DoneSuffix = ".done";

    List<(string path, byte[] content)>? pending;                                         // found at startup: newer than the files, which may be locked

    string Folder => Path.GetDirectoryName(path)!;

    public void Write(IReadOnlyList<(string path, byte[] content)> files)
    {
        if (path != null && files.Count > 1)
        {
            CreateFolderOf(path);
            AtomicFile.Write(path, Pack(files));
            if (IsOld) File.SetLastWriteTimeUtc(path, File.GetLastWriteTimeUtc(path + DoneSuffix));    // the clock has been set back
        }
        Apply(files);
    }

    /// <summary>Call before any of the files is read.</summary>
    public void Recover()
    {
        if (!File.Exists(path) || IsOld) return;
        pending = AtomicFile.FirstValid(() => Unpack(AtomicFile.Read(path)));
        if (pending == null) return;                                                      // incomplete: all files are still old
        try { Apply(pending); }
        catch (Exception error) when (FileErrors.Is(error))
        {
            Log.Warning($"The journal cannot be applied yet, the next start tries again: {error.Message}");
        }
    }

    // Older than the last journal applied: restored from a backup.
    bool IsOld => File.GetLastWriteTimeUtc(path!) < File.GetLastWriteTimeUtc(path + DoneSuffix);

    /// <summary>What the file should contain, even if it cannot be written.</summary>
    public byte[]? GetPending(string file) => Find(pending, file);

    /// <summary>What was last written to a file that may be gone.</summary>
    public byte[]? GetLast(string file) => File.Exists(path + DoneSuffix) ? Find(Unpack(AtomicFile.Read(path + DoneSuffix)), file) : null;

    static byte[]? Find(List<(string path, byte[] content)>? files, string file) => files?.Find(it => it.path == file).content;

    // A lost folder, as on a drive that was unplugged, counts as a failed write.
    static void CreateFolderOf(string file)
    {
        try { Directory.CreateDirectory(Path.GetDirectoryName(file)!); }
        catch (Exception error) when (FileErrors.Is(error))
        {
            FileErrors.Add(file);
            throw;
        }
    }

    // A file that cannot be written does not hold up the others, and gets its content after the next start.
    void Apply(IReadOnlyList<(string path, byte[] content)> files)
    {
        bool isJournaled = path != null && files.Count > 1;
        Exception? firstError = null;
        foreach (var (file, content) in files)
        {
            try
            {
                CreateFolderOf(file);
                AtomicFile.Write(file, content);
            }
            catch (Exception error) when (FileErrors.Is(error))
            {
                firstError ??= error;
                if (isJournaled) FileErrors.Remove(file);                                 // nothing is lost: the journal has it
            }
        }
        if (firstError != null) throw new IOException(firstError.Message, firstError);
        if (!isJournaled) return;
        try { AtomicFile.Disk.Move(path!, path + DoneSuffix); }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // replaced by the next journal or the next start
    }

    // Paths are relative: the folder may have moved before the next start.
    byte[] Pack(IReadOnlyList<(string path, byte[] content)> files)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(new byte[SHA256.HashSizeInBytes]);
        writer.Write(files.Count);
        foreach (var (file, content) in files)
        {
            writer.Write(Path.GetRelativePath(Folder, file).Replace('\\', '/'));
            writer.Write(content.Length);
            writer.Write(content);
        }
        byte[] data = stream.ToArray();
        SHA256.HashData(data.AsSpan(SHA256.HashSizeInBytes), data);
        return data;
    }

    List<(string path, byte[] content)>? Unpack(byte[] data)
    {
        if (data.Length < SHA256.HashSizeInBytes) return null;
        if (!SHA256.HashData(data.AsSpan(SHA256.HashSizeInBytes)).AsSpan().SequenceEqual(data.AsSpan(0, SHA256.HashSizeInBytes))) return null;
        using var reader = new BinaryReader(new MemoryStream(data, SHA256.HashSizeInBytes, data.Length - SHA256.HashSizeInBytes));
        List<(string path, byte[] content)> files = [];
        for (int remaining = reader.ReadInt32(); remaining > 0; remaining--)
            files.Add((Path.GetFullPath(reader.ReadString(), Folder), reader.ReadBytes(reader.ReadInt32())));
        // players share saved games: none may write outside this folder
        return files.TrueForAll(it => it.path.StartsWith(Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal)) ? files : null;
    }
}
