using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Pictures, shapes and sounds that took long to make are kept as files: some come with the game, the rest lie in the user's cache.
/// A file's name holds everything that decides about its contents, so an old one is never taken for a new one.</summary>
internal static class Baked
{
    const int Layout = 4;                            // raise when the files look different
    static string? cache;

    /// <summary>While baking, what is not there yet is made and written here.</summary>
    internal static string? Target;
    internal static int Count { get; private set; }

    static string Shipped => Target ?? Path.Combine(Host.ContentFolder, "baked");

    static string Cache
    {
        get
        {
            if (cache != null) return cache;
            string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
            string root = OperatingSystem.IsWindows()
                ? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), Host.Title, "cache")
                : OperatingSystem.IsMacOS() ? Path.Combine(home, "Library", "Caches", Host.Title)
                : Path.Combine(Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is ['/', ..] given ? given : Path.Combine(home, ".cache"),
                Host.Title.ToLowerInvariant());
            return cache = root;
        }
    }

    internal static string NameOf(string path, string edition) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{Layout}|{edition}|{path}")).AsSpan(0, 12));

    internal static Texture Picture(string name, int width, int height, bool mipmaps, int fineFrom, Func<Texture> make)
    {
        if (Target != null) return Keep(name, ".picture", make(), Write);
        // when the one that came with the game is damaged, the cache holds what was made in its place
        string[] files = [.. new[] { Shipped, Cache }.Select(place => Path.Combine(place, name + ".picture")).Where(File.Exists)];
        return new(new StoredPicture(width, height, files.Length == 0 ? null : half => files.Select(it => StoredPicture.Unpack(it, width, height, half)).FirstOrDefault(it => it != null),
            () => Keep(name, ".picture", make(), Write).Multiplied()), width, height, mipmaps) { FineFrom = fineFrom };
    }
    internal static Mesh Shape(string name, Func<Mesh> make)
    {
        lock (ahead)
        {
            shapes.Add(name);
            if (ahead.Remove(name, out var work) && work.Result is { } mesh) return mesh;
        }
        return Get(name, ".shape", make, ReadShape, it => Pack(WriteMesh(it)));
    }

    static readonly Dictionary<string, HashSet<string>> ofScenes = [];                     // the names of their shapes
    static readonly Dictionary<string, Task<Mesh?>> ahead = [];
    static HashSet<string> shapes = [];                                                    // of the scene that is coming

    /// <summary>A scene will come behind a cover: workers read the shapes that it took the last time. What comes without one was made before.</summary>
    internal static void Expect(string scene)
    {
        lock (ahead)
        {
            if (ofScenes.TryGetValue(scene, out var known) && known == shapes) return;
            Finish();
            ofScenes[scene] = shapes = known ?? [];
            foreach (string name in shapes) ahead[name] = Workers.Watch(Task.Run(() => Read(name, ".shape", ReadShape)));
        }
    }

    /// <summary>The scene stands. What it did without is not kept, and what comes from now on, such as the next land of a ride, is not read with it.</summary>
    internal static void Finish()
    {
        lock (ahead)
        {
            shapes.ExceptWith(ahead.Keys);
            ahead.Clear();
            shapes = [];
        }
    }

    static Mesh ReadShape(string file)
    {
        using var packed = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        return ReadShape(packed);
    }

    internal static Sound Sound(string name, Func<Sound> make) =>
        Get(name, Target != null ? ".ogg" : ".wave", make, file => Engine.Sound.From(File.ReadAllBytes(file)),
            it => Target != null ? SoundFile.Ogg(it) : SoundFile.Wave(it));

    internal static string Text(string name, Func<string> make) => Get(name, ".text", () => new TextAsset(make()), file =>
    {
        using var packed = new MemoryStream(File.ReadAllBytes(file));
        int length = 0;
        packed.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref length)));
        using var reader = new StreamReader(new ZLibStream(packed, CompressionMode.Decompress));
        var text = new TextAsset(reader.ReadToEnd());
        return text.Bytes.Length == length ? text : throw new InvalidDataException("the file is cut off");
    }, it => Pack(it.Bytes)).Text;

    /// <summary>Takes away what was baked into this folder under other names, or was killed meanwhile, and nothing else that lies there.</summary>
    internal static void Clear(string folder, IEnumerable<string> names)
    {
        HashSet<string> own = [.. names];
        foreach (string file in Directory.EnumerateFiles(folder))
            if (Path.GetFileName(file).Split('.') is [{ Length: 24 } name, .. var kind] && name.All(char.IsAsciiHexDigitLower) && (kind.Length > 1 || !own.Contains(name)))
                File.Delete(file);
    }

    /// <summary>Who unpacks a new version of the game over an old one keeps the old files, too. They go when the list of the new ones came with the game.</summary>
    internal static void ClearShipped(string list, IEnumerable<string> names)
    {
        string[] own = [.. names];                              // later ones may join them
        if (Target == null && File.Exists(Path.Combine(Shipped, list + ".text"))) Task.Run(() => Clear(Shipped, own));
    }

    static T Get<T>(string name, string kind, Func<T> make, Func<string, T> read, Func<T, byte[]> write) where T : EngineObject =>
        Read(name, kind, read) ?? Keep(name, kind, make(), write);

    static T? Read<T>(string name, string kind, Func<string, T> read) where T : EngineObject
    {
        foreach (string file in (ReadOnlySpan<string>)[Path.Combine(Shipped, name + (kind == ".wave" ? ".ogg" : kind)), Path.Combine(Target ?? Cache, name + kind)])
        {
            try
            {
                if (!File.Exists(file)) continue;
                return read(file);
            }
            catch (Exception error) when (Refusals.Is(error) || error is ArgumentException or InvalidDataException or OverflowException)
            {
                Log.Warning($"A stored part of the game cannot be read and is made again: {error.Message}");
            }
        }
        return null;
    }

    static T Keep<T>(string name, string kind, T it, Func<T, byte[]> write)
    {
        byte[] bytes = write(it);
        string to = Path.Combine(Target ?? Cache, name + kind);
        Count++;
        if (Target != null) Save(to, bytes);
        else System.Threading.Tasks.Task.Run(() => Save(to, bytes));
        return it;
    }

    static void Save(string file, byte[] bytes)
    {
        string beside = file + "." + Environment.ProcessId;
        try
        {
            string folder = Path.GetDirectoryName(file)!;
            if (Target == null && Count == 1) Tidy(folder);
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(beside, bytes);
            File.Move(beside, file, overwrite: true);
        }
        catch (Exception error) when (Refusals.Is(error))
        {
            if (Target != null) throw;                           // a full cache only costs time
            if (File.Exists(beside)) File.Delete(beside);        // but half a file takes the last room from the saved games
        }
    }

    // What an older version of the game left behind.
    static void Tidy(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (string old in Directory.EnumerateFiles(folder))
            if (File.GetLastAccessTimeUtc(old) < DateTime.UtcNow.AddDays(-14)) File.Delete(old);
    }

    // The quickest packing: these files are read while a child waits.
    static byte[] Pack(byte[] plain)
    {
        using var file = new MemoryStream();
        file.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<int>([plain.Length])));
        using (var packer = new ZLibStream(file, CompressionLevel.Fastest)) packer.Write(plain);
        return file.ToArray();
    }

    /// <summary>The checksum is looked at only by who reads to the end.</summary>
    internal static void End(ZLibStream reader)
    {
        if (reader.ReadByte() >= 0) throw new InvalidDataException("the file is longer than it says");
    }

    static byte[] Write(Texture it)
    {
        byte[] file = new byte[8 + it.Width * it.Height * 4];
        MemoryMarshal.Write(file, it.Width);
        MemoryMarshal.Write(file.AsSpan(4), it.Height);
        var colors = MemoryMarshal.Cast<byte, uint>(file.AsSpan(8));
        MemoryMarshal.Cast<Color32, uint>(it.Multiplied()).CopyTo(colors);
        StoredPicture.Differ(colors);
        return Pack(file);
    }

    static byte[] WriteMesh(Mesh it)
    {
        using var file = new MemoryStream();
        Put(it.Points);
        Put(it.Normals);
        Put(it.Colors);
        for (int i = 0; i < 8; i++) Put(it.Uv(i));
        Put(it.Triangles);
        Put(it.Parts);
        Put(it.Skin);
        Put(it.Rest);
        Put(it.Simpler.Select(form => form.pixel).ToArray());
        foreach (var form in it.Simpler) Put(form.triangles);
        return file.ToArray();

        void Put<T>(T[]? values) where T : unmanaged
        {
            int count = values?.Length ?? -1;
            file.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<int>(in count)));
            file.Write(MemoryMarshal.AsBytes(values.AsSpan()));
        }
    }

    static readonly List<System.Numerics.Matrix4x4[]> rests = [];

    // All parts of one body have one table: their bones are sent once, and they can be drawn together.
    static System.Numerics.Matrix4x4[]? Shared(System.Numerics.Matrix4x4[]? rest)
    {
        if (rest == null) return null;
        lock (rests)
        {
            foreach (var known in rests)
                if (known.AsSpan().SequenceEqual(rest)) return known;
            rests.Add(rest);
        }
        return rest;
    }

    /// <summary>Straight into the arrays of the mesh: what lies in between would be garbage as large as they are.</summary>
    internal static Mesh ReadShape(Stream file)
    {
        int left = 0;
        file.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref left)));
        using var reader = new ZLibStream(file, CompressionMode.Decompress);
        var it = new Mesh { Points = Take<System.Numerics.Vector3>() ?? [], Normals = Take<System.Numerics.Vector3>(), Colors = Take<Color32>() };
        for (int i = 0; i < 8; i++)
            if (Take<System.Numerics.Vector2>() is { } uv) it.SetUv(i, uv);
        it.Triangles = Take<int>() ?? [];
        it.Parts = Take<(int, int)>();
        it.Skin = Take<Grip>();
        it.Rest = Shared(Take<System.Numerics.Matrix4x4>());
        float[] pixels = Take<float>() ?? [];
        it.Simpler = new (float, ushort[])[pixels.Length];
        for (int i = 0; i < pixels.Length; i++) it.Simpler[i] = (pixels[i], Take<ushort>() ?? []);
        End(reader);
        it.Changed(MeshPart.All);
        return it;

        unsafe T[]? Take<T>() where T : unmanaged
        {
            int count = 0;
            reader.ReadExactly(MemoryMarshal.AsBytes(new Span<int>(ref count)));
            left -= sizeof(int);
            if (count < 0) return null;
            if (count > left / sizeof(T)) throw new InvalidDataException("the file is cut off");
            left -= count * sizeof(T);
            var values = GC.AllocateUninitializedArray<T>(count);
            reader.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
            return values;
        }
    }
}
