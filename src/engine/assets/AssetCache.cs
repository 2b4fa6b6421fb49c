using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Keeps textures and meshes that are slow to generate as files: some ship with the game, the rest go to the user's cache.
/// A file's name is a hash of everything that determines its contents, so a stale file is never used.</summary>
internal static class AssetCache
{
    const int FormatVersion = 4;                     // increase when the file format changes
    static string? cacheFolder;

    /// <summary>Set while baking: missing files are generated and written here.</summary>
    internal static string? BakeFolder;
    internal static int StoredCount { get; private set; }

    static string ShippedFolder => BakeFolder ?? Path.Combine(Host.ContentFolder, "baked");

    static string CacheFolder
    {
        get
        {
            if (cacheFolder != null) return cacheFolder;
            string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
            string root = OperatingSystem.IsWindows()
                ? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), Host.Title, "cache")
                : OperatingSystem.IsMacOS() ? Path.Combine(home, "Library", "Caches", Host.Title)
                : Path.Combine(Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is ['/', ..] given ? given : Path.Combine(home, ".cache"),
                Host.Title.ToLowerInvariant());
            return cacheFolder = root;
        }
    }

    internal static string FileNameOf(string path, string edition) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{FormatVersion}|{edition}|{path}")).AsSpan(0, 12));

    internal static Texture GetTexture(string name, int width, int height, bool mipmaps, int fullSizeFrom, Func<Texture> make)
    {
        if (BakeFolder != null) return Store(name, ".picture", make(), WriteTexture);
        // if the shipped file is damaged, the cache holds its replacement
        string[] files = [.. new[] { ShippedFolder, CacheFolder }.Select(folder => Path.Combine(folder, name + ".picture")).Where(File.Exists)];
        return new(new LazyImage(width, height,
            files.Length == 0 ? null : half => files.Select(it => LazyImage.Load(it, width, height, half)).FirstOrDefault(it => it != null),
            () => Store(name, ".picture", make(), WriteTexture).GetPremultiplied()), width, height, mipmaps) { FullSizeFrom = fullSizeFrom };
    }
    internal static Mesh GetMesh(string name, Func<Mesh> make)
    {
        lock (preloading)
        {
            currentMeshes.Add(name);
            if (preloading.Remove(name, out var work) && work.Result is { } mesh) return mesh;
        }
        return Get(name, ".shape", make, ReadMesh, it => Compress(WriteMesh(it)));
    }

    static readonly Dictionary<string, HashSet<string>> sceneMeshes = [];                  // names of the meshes that each scene used
    static readonly Dictionary<string, Task<Mesh?>> preloading = [];
    static HashSet<string> currentMeshes = [];                                             // of the scene being loaded

    /// <summary>For a scene that loads behind a loading screen: workers read the meshes it used last time. Others are built once beforehand, see Scenes.Load.</summary>
    internal static void Preload(string scene)
    {
        lock (preloading)
        {
            if (sceneMeshes.TryGetValue(scene, out var known) && known == currentMeshes) return;
            EndPreload();
            sceneMeshes[scene] = currentMeshes = known ?? [];
            foreach (string name in currentMeshes) preloading[name] = BackgroundTasks.Track(Task.Run(() => Read(name, ".shape", ReadMesh)));
        }
    }

    /// <summary>Ends the preload: drops what the scene did not use. Meshes loaded later, like the next biome's, are not recorded for it.</summary>
    internal static void EndPreload()
    {
        lock (preloading)
        {
            currentMeshes.ExceptWith(preloading.Keys);
            preloading.Clear();
            currentMeshes = [];
        }
    }

    static Mesh ReadMesh(string file)
    {
        using var packed = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        return ReadMesh(packed);
    }

    internal static string GetText(string name, Func<string> make) => Get(name, ".text", () => new TextAsset(make()), file =>
    {
        using var packed = new MemoryStream(File.ReadAllBytes(file));
        int length = 0;
        packed.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref length)));
        using var reader = new StreamReader(new ZLibStream(packed, CompressionMode.Decompress));
        var text = new TextAsset(reader.ReadToEnd());
        return text.Bytes.Length == length ? text : throw new InvalidDataException("the file is truncated");
    }, it => Compress(it.Bytes)).Text;

    /// <summary>Deletes what was baked into this folder under other names, and partial files of interrupted runs; nothing else.</summary>
    internal static void DeleteStale(string folder, IEnumerable<string> names)
    {
        HashSet<string> own = [.. names];
        foreach (string file in Directory.EnumerateFiles(folder))
            if (Path.GetFileName(file).Split('.') is [{ Length: 24 } name, .. var kind] && name.All(char.IsAsciiHexDigitLower) && (kind.Length > 1 || !own.Contains(name)))
                File.Delete(file);
    }

    /// <summary>Unpacking a new version over an old one leaves old files. Deletes them if the list of the new ones shipped with the game.</summary>
    internal static void DeleteStaleShipped(string list, IEnumerable<string> names)
    {
        string[] own = [.. names];                              // a copy: the caller may add more later
        if (BakeFolder == null && File.Exists(Path.Combine(ShippedFolder, list + ".text"))) Task.Run(() => DeleteStale(ShippedFolder, own));
    }

    static T Get<T>(string name, string extension, Func<T> make, Func<string, T> read, Func<T, byte[]> write) where T : EngineObject =>
        Read(name, extension, read) ?? Store(name, extension, make(), write);

    static T? Read<T>(string name, string extension, Func<string, T> read) where T : EngineObject
    {
        foreach (string file in (ReadOnlySpan<string>)[Path.Combine(ShippedFolder, name + extension), Path.Combine(BakeFolder ?? CacheFolder, name + extension)])
        {
            try
            {
                if (!File.Exists(file)) continue;
                return read(file);
            }
            catch (Exception error) when (FileErrors.Is(error) || error is ArgumentException or InvalidDataException or OverflowException)
            {
                Log.Warning($"A cached asset cannot be read and is generated again: {error.Message}");
            }
        }
        return null;
    }

    static T Store<T>(string name, string extension, T it, Func<T, byte[]> write)
    {
        byte[] bytes = write(it);
        string to = Path.Combine(BakeFolder ?? CacheFolder, name + extension);
        StoredCount++;
        if (BakeFolder != null) Save(to, bytes);
        else System.Threading.Tasks.Task.Run(() => Save(to, bytes));
        return it;
    }

    static void Save(string file, byte[] bytes)
    {
        string tempFile = file + "." + Environment.ProcessId;
        try
        {
            string folder = Path.GetDirectoryName(file)!;
            if (BakeFolder == null && StoredCount == 1) DeleteExpired(folder);
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(tempFile, bytes);
            File.Move(tempFile, file, overwrite: true);
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            if (BakeFolder != null) throw;                       // without a cache the game is only slower
            if (File.Exists(tempFile)) File.Delete(tempFile);    // but a partial file takes disk space that the saved games need
        }
    }

    // Deletes leftovers of older versions: not read for 14 days.
    static void DeleteExpired(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (string old in Directory.EnumerateFiles(folder))
            if (File.GetLastAccessTimeUtc(old) < DateTime.UtcNow.AddDays(-14)) File.Delete(old);
    }

    // Fastest compression: new assets are compressed while a child waits.
    static byte[] Compress(byte[] plain)
    {
        using var file = new MemoryStream();
        file.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<int>([plain.Length])));
        using (var packer = new ZLibStream(file, CompressionLevel.Fastest)) packer.Write(plain);
        return file.ToArray();
    }

    /// <summary>The checksum is only verified if the stream is read to its end.</summary>
    internal static void ExpectEnd(ZLibStream reader)
    {
        if (reader.ReadByte() >= 0) throw new InvalidDataException("the file is longer than its header says");
    }

    static byte[] WriteTexture(Texture it)
    {
        byte[] file = new byte[8 + it.Width * it.Height * 4];
        MemoryMarshal.Write(file, it.Width);
        MemoryMarshal.Write(file.AsSpan(4), it.Height);
        var colors = MemoryMarshal.Cast<byte, uint>(file.AsSpan(8));
        MemoryMarshal.Cast<Color32, uint>(it.GetPremultiplied()).CopyTo(colors);
        LazyImage.DeltaEncode(colors);
        return Compress(file);
    }

    static byte[] WriteMesh(Mesh it)
    {
        using var file = new MemoryStream();
        Put(it.Positions);
        Put(it.Normals);
        Put(it.Colors);
        for (int i = 0; i < 8; i++) Put(it.GetUv(i));
        Put(it.Indices);
        Put(it.Submeshes);
        Put(it.Skin);
        Put(it.InverseBindPoses);
        Put(it.Lods.Select(lod => lod.unitsPerPixel).ToArray());
        foreach (var lod in it.Lods) Put(lod.indices);
        return file.ToArray();

        void Put<T>(T[]? values) where T : unmanaged
        {
            int count = values?.Length ?? -1;
            file.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<int>(in count)));
            file.Write(MemoryMarshal.AsBytes(values.AsSpan()));
        }
    }

    static readonly List<System.Numerics.Matrix4x4[]> inverseBindPoses = [];

    // Meshes of one body share one array, so that their bones are uploaded once and they can be drawn together.
    static System.Numerics.Matrix4x4[]? ShareInverseBindPoses(System.Numerics.Matrix4x4[]? rest)
    {
        if (rest == null) return null;
        lock (inverseBindPoses)
        {
            foreach (var known in inverseBindPoses)
                if (known.AsSpan().SequenceEqual(rest)) return known;
            inverseBindPoses.Add(rest);
        }
        return rest;
    }

    /// <summary>Reads straight into the mesh's arrays: a buffer in between would be garbage of the same size.</summary>
    internal static Mesh ReadMesh(Stream file)
    {
        int bytesLeft = 0;
        file.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref bytesLeft)));
        using var reader = new ZLibStream(file, CompressionMode.Decompress);
        var it = new Mesh { Positions = Take<System.Numerics.Vector3>() ?? [], Normals = Take<System.Numerics.Vector3>(), Colors = Take<Color32>() };
        for (int i = 0; i < 8; i++)
            if (Take<System.Numerics.Vector2>() is { } uv) it.SetUv(i, uv);
        it.Indices = Take<int>() ?? [];
        it.Submeshes = Take<(int, int)>();
        it.Skin = Take<BoneWeights>();
        it.InverseBindPoses = ShareInverseBindPoses(Take<System.Numerics.Matrix4x4>());
        float[] unitsPerPixel = Take<float>() ?? [];
        it.Lods = new (float, ushort[])[unitsPerPixel.Length];
        for (int i = 0; i < unitsPerPixel.Length; i++) it.Lods[i] = (unitsPerPixel[i], Take<ushort>() ?? []);
        ExpectEnd(reader);
        it.MarkDirty(MeshAttributes.All);
        return it;

        unsafe T[]? Take<T>() where T : unmanaged
        {
            int count = 0;
            reader.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref count)));
            bytesLeft -= sizeof(int);
            if (count < 0) return null;
            if (count > bytesLeft / sizeof(T)) throw new InvalidDataException("the file is truncated");
            bytesLeft -= count * sizeof(T);
            var values = GC.AllocateUninitializedArray<T>(count);
            reader.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
            return values;
        }
    }
}
