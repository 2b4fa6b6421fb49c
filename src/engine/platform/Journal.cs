using System.Security.Cryptography;

namespace Engine;

/// <summary>Brings files to the disk that belong together: what was paid stands in one, what was given for it in another. All of it is noted
/// first, so that a crash at any moment leaves every file old or, after the next start, every file new. The last note stays, should a file get lost.</summary>
sealed class Journal(string? path)
{
    const string Done = ".done";

    List<(string path, byte[] content)>? noted;                                           // found at the start: newer than all other copies, which may be held

    string Folder => Path.GetDirectoryName(path)!;

    public void Write(IReadOnlyList<(string path, byte[] content)> files)
    {
        if (path != null && files.Count > 1)
        {
            Directory.CreateDirectory(Folder);
            SafeFile.Write(path, Pack(files));
            if (IsOld) File.SetLastWriteTimeUtc(path, File.GetLastWriteTimeUtc(path + Done));          // the clock was set back since
        }
        Spread(files);
    }

    /// <summary>Before any of the files is read.</summary>
    public void Finish()
    {
        if (!File.Exists(path) || IsOld) return;
        noted = SafeFile.FirstWhole(() => Unpack(SafeFile.Read(path)));
        if (noted == null) return;                                                        // it was never whole: all files are old
        try { Spread(noted); }
        catch (Exception error) when (Refusals.Is(error))
        {
            Log.Warning($"The last changes could not be brought to their files yet: {error.Message}");
        }
    }

    // Older than the last one that was carried out: a backup brought it back.
    bool IsOld => File.GetLastWriteTimeUtc(path!) < File.GetLastWriteTimeUtc(path + Done);

    /// <summary>What the file should hold, though it may refuse it.</summary>
    public byte[]? Noted(string file) => Find(noted, file);

    /// <summary>What was written last into a file that may be there no more.</summary>
    public byte[]? Last(string file) => File.Exists(path + Done) ? Find(Unpack(SafeFile.Read(path + Done)), file) : null;

    static byte[]? Find(List<(string path, byte[] content)>? files, string file) => files?.Find(it => it.path == file).content;

    // One that is refused does not keep the others back, and has its content after the next start.
    void Spread(IReadOnlyList<(string path, byte[] content)> files)
    {
        bool isNoted = path != null && files.Count > 1;
        Exception? refusal = null;
        foreach (var (file, content) in files)
        {
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                SafeFile.Write(file, content);
            }
            catch (Exception error) when (Refusals.Is(error))
            {
                refusal ??= error;
                if (isNoted) Refusals.Forget(file);                                       // nothing is lost: the note has it
            }
        }
        if (refusal != null) throw new IOException(refusal.Message, refusal);
        if (!isNoted) return;
        try { SafeFile.Disk.Move(path!, path + Done); }
        catch (Exception error) when (Refusals.Is(error)) { }                             // the next note, or the next start, takes its place
    }

    // Names are relative: the folder may have moved before the next start.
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
        byte[] all = stream.ToArray();
        SHA256.HashData(all.AsSpan(SHA256.HashSizeInBytes), all);
        return all;
    }

    List<(string path, byte[] content)>? Unpack(byte[] all)
    {
        if (all.Length < SHA256.HashSizeInBytes) return null;
        if (!SHA256.HashData(all.AsSpan(SHA256.HashSizeInBytes)).AsSpan().SequenceEqual(all.AsSpan(0, SHA256.HashSizeInBytes))) return null;
        using var reader = new BinaryReader(new MemoryStream(all, SHA256.HashSizeInBytes, all.Length - SHA256.HashSizeInBytes));
        List<(string path, byte[] content)> files = [];
        for (int left = reader.ReadInt32(); left > 0; left--) files.Add((Path.GetFullPath(reader.ReadString(), Folder), reader.ReadBytes(reader.ReadInt32())));
        // saved games are passed on: none may write elsewhere
        return files.TrueForAll(it => it.path.StartsWith(Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal)) ? files : null;
    }
}
