namespace Velmora.Tests.Engine;

public class AssetCacheTests
{
    sealed class CountingStage(string path) : StageModule
    {
        public int BuildCount;

        public override void Register(AssetRegistry registry)
        {
            registry.AddTexture(path, 3, 2, canvas =>
            {
                BuildCount++;
                canvas.Clear(new SkiaSharp.SKColor(10, 200, 30));
                using var paint = new SkiaSharp.SKPaint { Color = new(250, 3, 200) };
                canvas.DrawRect(1, 0, 1, 2, paint);
            });
            registry.AddMesh(path, () =>
            {
                BuildCount++;
                var mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
                mesh.Submeshes = [(0, 3), (3, 3)];
                mesh.Skin = [.. mesh.Positions.Select(p => (new Vector4(1, 2, 3, 4), new Vector4(p, 1)))];
                mesh.InverseBindPoses = [Matrix4x4.CreateTranslation(1, 2, 3)];
                return mesh;
            });
        }
    }

    [Fact]
    public void Expensive_assets_are_built_once_and_cached_for_later_runs()
    {
        string path = "Test/" + Guid.NewGuid();
        for (int run = 0; ; run++)
        {
            var stage = new CountingStage(path);
            using var game = Headless.Start(it => it.Stage = [stage]);
            var texture = Resources.Load<Texture>(path)!;
            var mesh = Resources.Load<Mesh>(path)!;

            Assert.Equal((3, 2), (texture.Width, texture.Height));
            Color32 green = new(10, 200, 30), pink = new(250, 3, 200);
            Assert.Equal([green, pink, green, green, pink, green], texture.Pixels);
            Assert.Equal(Mesh.Quad.Positions, mesh.Positions);
            Assert.Equal([(0, 3), (3, 3)], mesh.Submeshes!);
            Assert.Equal(new Color32(1, 2, 3, 4), mesh.Skin![3].Bones);
            Assert.Equal(new Vector3(1, 2, 3), mesh.InverseBindPoses![0].Translation);
            if (run > 0 && stage.BuildCount == 0) return;        // a background task writes the files
            Assert.True(run < 100, "still made anew");
            Thread.Sleep(20);
        }
    }

    [Fact]
    public void A_damaged_texture_is_rebuilt()
    {
        using var game = Headless.Start();
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, [8, 0, 0, 0, 1, 2, 3]);
        var texture = new Texture(new LazyImage(1, 1, _ => LazyImage.Load(file, 1, 1), () => [new(255, 0, 0)]), 1, 1, false);
        Assert.Equal([new Color32(255, 0, 0)], texture.Pixels);
        File.Delete(file);
    }

    /// An exception in every frame would keep everything else from being drawn.
    [Fact]
    public void A_texture_that_cannot_be_painted_stays_empty()
    {
        using var game = Headless.Start();
        var texture = new Texture(new LazyImage(1, 1, null, () => throw new InvalidOperationException("not a font file")), 1, 1, false);
        Assert.Equal([default], texture.Pixels);
        Assert.Contains("not a font file", Assert.Single(game.Errors));
    }

    /// The shipped file stays damaged, so the texture was painted again at every start.
    [Fact]
    public void The_replacement_of_a_damaged_texture_is_cached()
    {
        string path = "Test/" + Guid.NewGuid(), shipped = Path.Combine(Host.ContentFolder, "baked");
        bool isNew = !Directory.Exists(shipped);
        Directory.CreateDirectory(shipped);
        string name = "", damaged = "";
        try
        {
            for (int run = 0; ; run++)
            {
                int buildCount = 0;
                using var game = Headless.Start();
                name = AssetCache.FileNameOf(path, "");
                File.WriteAllBytes(damaged = Path.Combine(shipped, name + ".picture"), [1, 2, 3]);
                var texture = AssetCache.GetTexture(name, 2, 2, false, 0, () => { buildCount++; return new Texture(2, 2); });
                Assert.Equal(4, texture.Pixels.Length);
                if (run > 0 && buildCount == 0) return;              // a background task writes the file
                Assert.True(run < 100, "still painted anew");
                Thread.Sleep(20);
            }
        }
        finally
        {
            File.Delete(damaged);
            if (isNew) Directory.Delete(shipped);
        }
    }

    /// One wrong byte is enough: a mesh with a wrong number in it would throw in every frame.
    [Theory]
    [InlineData(1, 0)]
    [InlineData(0, 1)]
    public void A_checksum_detects_files_that_changed_on_disk(int meshes, int textures)
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName, path = "Test/" + Guid.NewGuid();
        try
        {
            AssetCache.BakeFolder = folder;
            using (Headless.Start())
            {
                var made = Mesh.Quad;
                if (meshes > 0) AssetCache.GetMesh("a", () => (Mesh)EngineObject.Copy(made));
                if (textures > 0) AssetCache.GetTexture("a", 64, 64, false, 0, () => new Texture(64, 64));
            }
            AssetCache.BakeFolder = null;
            string file = Directory.GetFiles(folder).Single();
            byte[] bytes = File.ReadAllBytes(file);
            bytes[^1] ^= 1;                                          // the checksum itself: the contents can still be unpacked
            File.WriteAllBytes(file, bytes);
            if (textures > 0) Assert.Null(LazyImage.Load(file, 64, 64));
            else Assert.Throws<InvalidDataException>(() => AssetCache.ReadMesh(new MemoryStream(bytes)));
        }
        finally
        {
            AssetCache.BakeFolder = null;
            Directory.Delete(folder, true);
        }
    }

    /// The list of cache keys is such a text: half of it left the game without any textures.
    [Fact]
    public void A_truncated_text_is_rebuilt()
    {
        using var game = Headless.Start();
        string name = AssetCache.FileNameOf("Test/" + Guid.NewGuid(), ""), shipped = Path.Combine(Host.ContentFolder, "baked"),
            file = Path.Combine(shipped, name + ".text");
        string text = string.Join('\n', Enumerable.Range(0, 100));
        bool isNew = !Directory.Exists(shipped);
        Directory.CreateDirectory(shipped);
        try
        {
            AssetCache.BakeFolder = shipped;
            AssetCache.GetText(name, () => text);
            AssetCache.BakeFolder = null;
            byte[] whole = File.ReadAllBytes(file);
            foreach (int length in (int[])[0, 3, 4, 20, whole.Length / 2, whole.Length])
            {
                File.WriteAllBytes(file, whole[..length]);
                Assert.Equal(text, AssetCache.GetText(name, () => text));
            }
        }
        finally
        {
            AssetCache.BakeFolder = null;
            File.Delete(file);
            if (isNew) Directory.Delete(shipped);
        }
    }

    /// From another version, or from a bake that was killed.
    [Fact]
    public void Baking_deletes_stale_files_and_nothing_else()
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName, old = new('a', 24), own = new('b', 24);
        string[] kept = [own + ".shape", "mine.txt"];
        foreach (string file in (string[])[old + ".picture", own + ".shape.4711", .. kept]) File.WriteAllText(Path.Join(folder, file), "");
        AssetCache.DeleteStale(folder, [own]);
        Assert.Equal(kept, Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Directory.Delete(folder, true);
    }

    /// Compares half size read row by row from the file with the downsampled full texture.
    [Fact]
    public unsafe void A_texture_read_at_half_size_equals_the_downsampled_one()
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName;
        try
        {
            AssetCache.BakeFolder = folder;
            using (Headless.Start())
                AssetCache.GetTexture("a", 6, 4, false, 0, () =>
                {
                    var it = new Texture(6, 4);
                    for (int i = 0; i < it.Pixels.Length; i++) it.Pixels[i] = new((byte)(i * 37), (byte)(i * 11), (byte)(255 - i * 5));
                    return it;
                });
            string file = Directory.GetFiles(folder).Single();
            LazyImage.Pixels small = LazyImage.Load(file, 6, 4, half: true)!, whole = LazyImage.Load(file, 6, 4)!;
            LazyImage.Downsample((uint*)whole.Start, (uint*)whole.Start, 6, 4);
            Assert.Equal(whole.All[..6].ToArray(), small.All.ToArray());
            small.Free();
            whole.Free();
        }
        finally
        {
            AssetCache.BakeFolder = null;
            Directory.Delete(folder, true);
        }
    }

    /// Each pixel of a mipmap is the average of four. By the time the image is taken, another size may be needed, as the window may have changed.
    [Fact]
    public unsafe void A_worker_builds_the_mipmaps_of_a_texture()
    {
        uint[] wide = [0xFF000000, 0xFF000004, 0x01020304, 0x01020304, 0xFF0000FF, 0xFF000001, 0x01020304, 0x01020304];
        uint[] high = [0xFF000004, 0xFF000002, 0x80000000, 0x80000002];
        uint[] half = [0xFF000041, 0x01020304], least = [0x80010223];
        Check(wide, 4, 2, false, true, [.. wide, .. half, .. least]);
        Check(wide, 4, 2, true, true, [.. half, .. least]);
        Check(wide, 4, 2, true, false, half);
        Check(high, 1, 4, false, true, [.. high, 0xFF000003, 0x80000001, 0xC0000002]);

        static void Check(uint[] colors, int width, int height, bool half, bool mipmaps, uint[] expected)
        {
            LazyImage.Pixels Unpack(bool half)
            {
                var it = new LazyImage.Pixels(colors.Length);
                colors.CopyTo(new Span<uint>(it.Start, colors.Length));
                return it;
            }
            foreach (bool decodedHalf in (bool[])[half, !half])
            {
                var picture = new LazyImage(width, height, Unpack, () => []);
                picture.BeginDecode(decodedHalf, mipmaps);
                var taken = picture.Take(half, mipmaps);
                Assert.Equal(expected, new Span<uint>(taken.Start, expected.Length).ToArray());
                taken.Free();
            }
        }
    }
}
