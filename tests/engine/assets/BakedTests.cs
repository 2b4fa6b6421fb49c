namespace Velmora.Tests.Engine;

public class BakedTests
{
    sealed class Slow(string path) : StageModule
    {
        public int Made;

        public override void Register(Catalogue c)
        {
            c.Picture(path, 3, 2, canvas =>
            {
                Made++;
                canvas.Clear(new SkiaSharp.SKColor(10, 200, 30));
                using var ink = new SkiaSharp.SKPaint { Color = new(250, 3, 200) };
                canvas.DrawRect(1, 0, 1, 2, ink);
            });
            c.Shape(path, () =>
            {
                Made++;
                var mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
                mesh.Parts = [(0, 3), (3, 3)];
                mesh.Skin = [.. mesh.Points.Select(p => (new Vector4(1, 2, 3, 4), new Vector4(p, 1)))];
                mesh.Rest = [Matrix4x4.CreateTranslation(1, 2, 3)];
                return mesh;
            });
            c.Sound(path, 0.1f, t => { Made++; return ((float)Math.Sin(t * 440), 0.25f); });
        }
    }

    [Fact]
    public void What_took_long_is_made_once_for_all_runs()
    {
        string path = "Test/" + Guid.NewGuid();
        for (int run = 0; ; run++)
        {
            var stage = new Slow(path);
            using var game = Headless.Start(it => it.Stage = [stage]);
            var picture = Resources.Load<Texture>(path)!;
            var mesh = Resources.Load<Mesh>(path)!;
            var sound = Resources.Load<Sound>(path)!;

            Assert.Equal((3, 2), (picture.Width, picture.Height));
            Color32 green = new(10, 200, 30), pink = new(250, 3, 200);
            Assert.Equal([green, pink, green, green, pink, green], picture.Pixels);
            Assert.Equal(Mesh.Quad.Points, mesh.Points);
            Assert.Equal([(0, 3), (3, 3)], mesh.Parts!);
            Assert.Equal(new Color32(1, 2, 3, 4), mesh.Skin![3].Bones);
            Assert.Equal(new Vector3(1, 2, 3), mesh.Rest![0].Translation);
            Assert.Equal(0.1f, sound.Length, 3);
            if (run > 0 && stage.Made == 0) return;              // the files are written by a worker
            Assert.True(run < 100, "still made anew");
            Thread.Sleep(20);
        }
    }

    [Fact]
    public void A_damaged_picture_is_made_again()
    {
        using var game = Headless.Start();
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, [8, 0, 0, 0, 1, 2, 3]);
        var picture = new Texture(new StoredPicture(1, 1, _ => StoredPicture.Unpack(file, 1, 1), () => [new(255, 0, 0)]), 1, 1, false);
        Assert.Equal([new Color32(255, 0, 0)], picture.Pixels);
        File.Delete(file);
    }

    /// Nothing else would be drawn, in every frame.
    [Fact]
    public void A_picture_that_cannot_be_painted_stays_empty()
    {
        using var game = Headless.Start();
        var picture = new Texture(new StoredPicture(1, 1, null, () => throw new InvalidOperationException("no font")), 1, 1, false);
        Assert.Equal([default], picture.Pixels);
        Assert.Contains("no font", Assert.Single(game.Errors));
    }

    /// The one that came with the game stays damaged, and was painted anew at every start.
    [Fact]
    public void What_was_made_in_place_of_a_damaged_picture_is_kept()
    {
        string path = "Test/" + Guid.NewGuid(), shipped = Path.Combine(Host.ContentFolder, "baked");
        bool isNew = !Directory.Exists(shipped);
        Directory.CreateDirectory(shipped);
        string name = "", damaged = "";
        try
        {
            for (int run = 0; ; run++)
            {
                int made = 0;
                using var game = Headless.Start();
                name = Baked.NameOf(path, "");
                File.WriteAllBytes(damaged = Path.Combine(shipped, name + ".picture"), [1, 2, 3]);
                var picture = Baked.Picture(name, 2, 2, false, 0, () => { made++; return new Texture(2, 2); });
                Assert.Equal(4, picture.Pixels.Length);
                if (run > 0 && made == 0) return;                    // the file is written by a worker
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

    /// One wrong byte is enough: a shape with a wrong number in it would throw in every frame.
    [Theory]
    [InlineData(1, 0)]
    [InlineData(0, 1)]
    public void A_part_that_changed_on_the_disk_is_seen_by_its_checksum(int shapes, int pictures)
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName, path = "Test/" + Guid.NewGuid();
        try
        {
            Baked.Target = folder;
            using (Headless.Start())
            {
                var made = Mesh.Quad;
                if (shapes > 0) Baked.Shape("a", () => (Mesh)EngineObject.Copy(made));
                if (pictures > 0) Baked.Picture("a", 64, 64, false, 0, () => new Texture(64, 64));
            }
            Baked.Target = null;
            string file = Directory.GetFiles(folder).Single();
            byte[] bytes = File.ReadAllBytes(file);
            bytes[^1] ^= 1;                                          // the checksum itself: the contents still unpack
            File.WriteAllBytes(file, bytes);
            if (pictures > 0) Assert.Null(StoredPicture.Unpack(file, 64, 64));
            else Assert.Throws<InvalidDataException>(() => Baked.ReadShape(new MemoryStream(bytes)));
        }
        finally
        {
            Baked.Target = null;
            Directory.Delete(folder, true);
        }
    }

    /// The list of all code that paints is such a text: half of it left the game without any picture.
    [Fact]
    public void A_text_that_was_cut_off_is_made_again()
    {
        using var game = Headless.Start();
        string name = Baked.NameOf("Test/" + Guid.NewGuid(), ""), shipped = Path.Combine(Host.ContentFolder, "baked"), file = Path.Combine(shipped, name + ".text");
        string text = string.Join('\n', Enumerable.Range(0, 100));
        bool isNew = !Directory.Exists(shipped);
        Directory.CreateDirectory(shipped);
        try
        {
            Baked.Target = shipped;
            Baked.Text(name, () => text);
            Baked.Target = null;
            byte[] whole = File.ReadAllBytes(file);
            foreach (int length in (int[])[0, 3, 4, 20, whole.Length / 2, whole.Length])
            {
                File.WriteAllBytes(file, whole[..length]);
                Assert.Equal(text, Baked.Text(name, () => text));
            }
        }
        finally
        {
            Baked.Target = null;
            File.Delete(file);
            if (isNew) Directory.Delete(shipped);
        }
    }

    /// Of another version, or of a baking that was killed.
    [Fact]
    public void Baking_clears_what_it_does_not_know_and_nothing_else()
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName, old = new('a', 24), own = new('b', 24);
        string[] kept = [own + ".shape", "mine.txt"];
        foreach (string file in (string[])[old + ".picture", own + ".shape.4711", .. kept]) File.WriteAllText(Path.Join(folder, file), "");
        Baked.Clear(folder, [own]);
        Assert.Equal(kept, Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Directory.Delete(folder, true);
    }

    /// Row by row from its file, and from the whole picture.
    [Fact]
    public unsafe void Read_at_half_its_size_a_picture_is_the_same_as_one_made_smaller()
    {
        string folder = Directory.CreateTempSubdirectory("baked").FullName;
        try
        {
            Baked.Target = folder;
            using (Headless.Start())
                Baked.Picture("a", 6, 4, false, 0, () =>
                {
                    var it = new Texture(6, 4);
                    for (int i = 0; i < it.Pixels.Length; i++) it.Pixels[i] = new((byte)(i * 37), (byte)(i * 11), (byte)(255 - i * 5));
                    return it;
                });
            string file = Directory.GetFiles(folder).Single();
            StoredPicture.Colors small = StoredPicture.Unpack(file, 6, 4, half: true)!, whole = StoredPicture.Unpack(file, 6, 4)!;
            StoredPicture.Halve((uint*)whole.Start, (uint*)whole.Start, 6, 4);
            Assert.Equal(whole.All[..6].ToArray(), small.All.ToArray());
            small.Free();
            whole.Free();
        }
        finally
        {
            Baked.Target = null;
            Directory.Delete(folder, true);
        }
    }

    /// Each pixel of a smaller copy is the mean of four. Whoever takes the picture may want another form by then: the window may have changed.
    [Fact]
    public unsafe void A_worker_makes_the_smaller_copies_of_a_picture()
    {
        uint[] wide = [0xFF000000, 0xFF000004, 0x01020304, 0x01020304, 0xFF0000FF, 0xFF000001, 0x01020304, 0x01020304];
        uint[] high = [0xFF000004, 0xFF000002, 0x80000000, 0x80000002];
        uint[] half = [0xFF000041, 0x01020304], least = [0x80010223];
        Check(wide, 4, 2, false, true, [.. wide, .. half, .. least]);
        Check(wide, 4, 2, true, true, [.. half, .. least]);
        Check(wide, 4, 2, true, false, half);
        Check(high, 1, 4, false, true, [.. high, 0xFF000003, 0x80000001, 0xC0000002]);

        static void Check(uint[] colors, int width, int height, bool half, bool copies, uint[] expected)
        {
            StoredPicture.Colors Unpack(bool half)
            {
                var it = new StoredPicture.Colors(colors.Length);
                colors.CopyTo(new Span<uint>(it.Start, colors.Length));
                return it;
            }
            foreach (bool before in (bool[])[half, !half])
            {
                var picture = new StoredPicture(width, height, Unpack, () => []);
                picture.Fetch(before, copies);
                var taken = picture.Take(half, copies);
                Assert.Equal(expected, new Span<uint>(taken.Start, expected.Length).ToArray());
                taken.Free();
            }
        }
    }
}
