using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

public class DrawingTests
{
    static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    [Fact]
    public void Every_shader_is_accepted_by_the_driver()
    {
        using var photo = new Photo();
        _ = typeof(Velmora.Stage.Craft).Assembly;
        Assert.NotNull(Shader.Find("lit"));
        foreach (var shader in Shader.All)
            foreach (int holds in new[] { 0, 2, 4 })
                for (int keywords = 0; keywords < 1 << shader.Keywords.Count; keywords++)
                    shader.Program(keywords, holds);
        Assert.Empty(photo.Game.Errors);
    }

    [Fact]
    public void Nearer_sprites_cover_farther_ones_and_order_decides_between_equals()
    {
        using var photo = new Photo();
        var near = Photo.Quad("sprite", Red, z: -1);
        var far = Photo.Quad("sprite", Green, z: 1);
        Assert.Equal(new(255, 0, 0), Photo.At(photo.Take(), 0, 0));
        near.Node.Position = far.Node.Position;
        far.Order = 1;
        Assert.Equal(new(0, 255, 0), Photo.At(photo.Take(), 0, 0));
        far.Material.Set("_Color", new Color(0, 1, 0, 0.5f));
        var mixed = Photo.At(photo.Take(), 0, 0);
        Assert.InRange(mixed.R, 126, 129);
        Assert.InRange(mixed.G, 126, 129);
    }

    [Fact]
    public void A_kept_picture_stays_for_one_frame_unless_somebody_takes_it()
    {
        using var photo = new Photo();
        var quad = Photo.Quad("unlit", Red);
        photo.Take();
        quad.Material.Set("_Color", Green);
        Host.KeepPicture();
        Assert.Equal(new(255, 0, 0), Photo.At(photo.Take(), 0, 0));
        Assert.Equal(new(0, 255, 0), Photo.At(photo.Take(), 0, 0));
        quad.Material.Set("_Color", Blue);
        Host.KeepPicture();
        Texture? taken = null;
        Shots.Take(it => taken = it);
        photo.Take();
        Assert.Equal(new(0, 0, 255), taken!.Pixels[100 * 320 + 160]);
    }

    [Fact]
    public void Solid_things_hide_sprites_behind_them()
    {
        using var photo = new Photo();
        Photo.Quad("sprite", Red, z: 5);
        var solid = Photo.Quad("unlit", Blue);
        Assert.Equal(new(0, 0, 255), Photo.At(photo.Take(), 0, 0));
        solid.Node.Layer = 3;
        photo.Eye.Mask = ~(1 << 3);
        Assert.Equal(new(255, 0, 0), Photo.At(photo.Take(), 0, 0));
    }

    [Fact]
    public void What_is_still_is_kept_and_every_change_is_seen_at_once()
    {
        using var photo = new Photo();
        photo.Eye.Backdrop = Backdrop.Sky;
        photo.Eye.Sky = new(Shader.Find("sky")!);
        var still = Photo.Quad("unlit", Red, -20);
        var lit = Photo.Quad("lit", Green, 60, 3);
        MeshRenderer[] all = [still, lit, Photo.Quad("unlit", Blue, 90, 6)];
        foreach (var it in all) it.IsStill = true;
        var moving = Photo.Quad("unlit", new(1, 1, 0), 0, 1, 40);
        Photo.Quad("sprite", new(1, 1, 1, 0.5f), 40, 2, 90);
        foreach (var change in (Action[])
        [
            () => { }, () => still.Node.Position += new Vector3(7, 0, 0), () => still.SharedMaterial!.Set("_Color", Blue), () => Surroundings.Key = Red,
            () => photo.Eye.Sky.Set("_Top", Red), () => photo.Eye.Size = 80, () => lit.Node.Active = false, () => lit.Node.Active = true,
            () => photo.Eye.Node.Position += new Vector3(5, 0, 0), () => Window.Resize(640, 400),
        ])
        {
            change();
            moving.Node.Position += new Vector3(3, 0, 0);
            var first = photo.Take();
            int fewest = int.MaxValue;
            for (int i = 0; i < 20; i++)
            {
                photo.Game.Frame();
                fewest = Math.Min(fewest, Gpu.Triangles);
            }
            var kept = photo.Take();
            foreach (var it in all) it.IsStill = false;
            var drawn = photo.Take();
            Assert.Equal((0, 0), (Differing(first), Differing(kept)));
            if (Gpu.IsSoftware) Assert.True(fewest < Gpu.Triangles);
            foreach (var it in all) it.IsStill = true;
            photo.Game.Frame(12);

            int Differing(Color32[] picture) => picture.Zip(drawn).Count(it =>
                Math.Abs(it.First.R - it.Second.R) > 1 || Math.Abs(it.First.G - it.Second.G) > 1 || Math.Abs(it.First.B - it.Second.B) > 1);
        }
    }

    [Fact]
    public void Each_copy_of_one_thing_stands_in_its_own_place()
    {
        using var photo = new Photo();
        var one = Photo.Quad("unlit", Red, size: 4);
        for (int i = 1; i < 30; i++)
        {
            var it = EngineObject.Copy(one.Node);
            it.Position = new(i * 5, 0, 0);
        }
        var picture = photo.Take();
        for (int i = 0; i < 30; i++)
        {
            Assert.Equal(255, Photo.At(picture, i * 5, 0).R);
            Assert.Equal(0, Photo.At(picture, i * 5 + 2, 3).R);
        }
        Assert.Equal(1, Gpu.Draws);
        one.Node.LocalScale = new(-4, 4, 1);
        Assert.Equal(255, Photo.At(photo.Take(), 0, 0).R);                   // mirrored, its front is still its front
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Shapes_that_differ_share_a_call_when_their_materials_draw_alike(bool takesLists)
    {
        using var photo = new Photo();
        Gpu.TakesLists &= takesLists;
        for (int i = 0; i < 30; i++)
        {
            var it = Photo.Quad("unlit", i < 15 ? Red : Green, i * 5, size: 4);
            it.Mesh = Square(i % 3 == 0 ? 1 : 40 + i);
        }
        for (int round = 0; round < 2; round++)
        {
            var picture = photo.Take();
            for (int i = 0; i < 30; i++) Assert.Equal(i < 15 ? new(255, 0, 0) : new(0, 255, 0), Photo.At(picture, i * 5, 0));
            Assert.Equal(Gpu.TakesLists ? 2 : 30, Gpu.Draws);
        }

        // many corners, so that the common buffers must grow beneath what lies in them
        static Mesh Square(int rows)
        {
            var points = new Vector3[(rows + 1) * 2];
            var triangles = new List<int>();
            for (int i = 0; i <= rows; i++)
            {
                float y = (float)i / rows - 0.5f;
                (points[i * 2], points[i * 2 + 1]) = (new(-0.5f, y, 0), new(0.5f, y, 0));
                if (i > 0) triangles.AddRange([i * 2 - 2, i * 2, i * 2 + 1, i * 2 - 2, i * 2 + 1, i * 2 - 1]);
            }
            return new() { Points = [.. points, .. new Vector3[rows == 1 ? 0 : 2000]], Triangles = [.. triangles] };
        }
    }

    [Fact]
    public void Of_wide_ground_only_what_is_seen_is_drawn()
    {
        using var photo = new Photo();
        const int cells = 100;
        var it = Photo.Quad("unlit", Red, size: 4);
        var mesh = new Mesh { Points = new Vector3[(cells + 1) * (cells + 1)] };
        var triangles = new List<int>();
        for (int y = 0, i = 0; y <= cells; y++)
        for (int x = 0; x <= cells; x++, i++)
        {
            mesh.Points[i] = new(x, y - cells / 2f, 0);
            if (x < cells && y < cells) triangles.AddRange([i, i + cells + 1, i + cells + 2, i, i + cells + 2, i + 1]);
        }
        mesh.Triangles = [.. triangles];
        mesh.Gather();
        it.Mesh = mesh;
        Check(0);
        int whole = Gpu.Triangles;
        Assert.InRange(whole, 4000, 10000);          // 160 x 200 of 400 x 400
        it.Node.Position = new(120, 0, 0);
        Check(120);
        Assert.InRange(Gpu.Triangles, 1000, whole / 2);

        void Check(int from)
        {
            var picture = photo.Take();
            for (int y = -100; y < 100; y++)
            for (int x = -160; x < 160; x++) Assert.Equal(x >= from ? 255 : 0, Photo.At(picture, x, y).R);
        }
    }

    [Fact]
    public void What_is_small_in_the_picture_takes_fewer_triangles_and_looks_the_same()
    {
        using var photo = new Photo();
        var ball = new Node("Ball").Add<MeshRenderer>();
        ball.Mesh = new Stage.Clay { Ink = new(0, 1, 0) }.Ball(default, 1).Build(0.08f, 0).ToMesh();
        ball.SharedMaterial = new(Shader.Find("unlit")!);
        (int near, int far) = (See(80), See(20));
        Assert.InRange(far, 20, near / 2);
        ball.Mesh.Simpler = [];
        Assert.InRange(See(20), near, ball.Mesh.Triangles.Length / 3);

        int See(float size)
        {
            ball.Node.LocalScale = new(size);
            var picture = photo.Take();
            foreach (var (x, y) in ((float, float)[])[(0, 0), (0.9f, 0), (0, -0.9f), (0.62f, 0.62f)])
                Assert.Equal(new(0, 255, 0), Photo.At(picture, (int)(x * size), (int)(y * size)));
            Assert.Equal(new(0, 0, 0), Photo.At(picture, (int)(0.8f * size), (int)(0.8f * size)));
            return Gpu.Triangles;
        }
    }

    [Fact]
    public void A_shape_that_changes_is_seen_as_it_is_now()
    {
        using var photo = new Photo();
        var still = Photo.Quad("unlit", Green, -50, size: 10);
        var it = Photo.Quad("unlit", Red, size: 10);
        it.Mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
        for (int i = 0; i < 20; i++)
        {
            for (int k = 0; k < 4; k++) it.Mesh.Points[k].X += 0.5f;
            it.Mesh.Changed(MeshPart.Points);
            if (i == 15)
            {
                it.Mesh.Points = [.. it.Mesh.Points, default];
                it.Mesh.Triangles = [.. it.Mesh.Triangles, 0, 4, 4];
            }
            var picture = photo.Take();
            Assert.Equal(new(255, 0, 0), Photo.At(picture, i * 5 + 5, 0));
            Assert.Equal(new(0, 0, 0), Photo.At(picture, i * 5 - 5, 0));
            Assert.Equal(new(0, 255, 0), Photo.At(picture, -50, 0));
        }
    }

    [Fact]
    public void Sprites_and_sparks_of_different_colours_are_drawn_at_once()
    {
        using var photo = new Photo();
        photo.Eye.Background = new(0, 0, 0.5f);
        for (int i = 0; i < 10; i++) Photo.Quad("sprite", new(i / 9f, 1, 0, i % 2 == 0 ? 1 : 0.5f), i * 10, size: 8);
        var picture = photo.Take();
        for (int i = 0; i < 10; i++)
        {
            int share = i % 2 == 0 ? 2 : 1;
            var seen = Photo.At(picture, i * 10, 0);
            Assert.InRange(seen.R - i / 9f * 127.5f * share, -1.5f, 1.5f);
            Assert.InRange(seen.B - (2 - share) * 64, -1.5f, 1.5f);
        }
        Assert.Equal(1, Gpu.Draws);

        var covering = Photo.Quad("particles", Red, -100, size: 40).SharedMaterial!;
        var adding = Photo.Quad("particles", Red, -50, size: 40).SharedMaterial!;
        adding.Set("_Glow", 1f);
        picture = photo.Take();
        Assert.InRange(Photo.At(picture, -100, 0).B, 0, 3);
        Assert.InRange(Photo.At(picture, -50, 0).B, 126, 129);
        Assert.Equal(2, Gpu.Draws);
    }

    [Fact]
    public void What_is_faded_out_or_shrunk_to_nothing_takes_no_call()
    {
        using var photo = new Photo();
        var faded = Photo.Quad("sprite", Red);
        var mesh = faded.Mesh = (Mesh)EngineObject.Copy(faded.Mesh!);
        mesh.Colors = new Color32[mesh.Points.Length];
        var shrunk = Photo.Quad("unlit", Red, 20);
        shrunk.Node.LocalScale = default;
        photo.Take();
        Assert.Equal(0, Gpu.Draws);
        shrunk.Node.LocalScale = Vector3.One;
        Array.Fill(mesh.Colors, new(255, 255, 255, 255));
        mesh.Changed(MeshPart.Colors);
        var picture = photo.Take();
        Assert.Equal((255, 255, 2), (Photo.At(picture, 0, 0).R, Photo.At(picture, 20, 0).R, Gpu.Draws));
    }

    [Fact]
    public void A_mesh_that_is_one_point_is_drawn_for_its_shader_to_spread()
    {
        using var photo = new Photo();
        var halo = Photo.Quad("sprite", Red);
        halo.Mesh = (Mesh)EngineObject.Copy(halo.Mesh!);
        halo.Mesh.Points = new Vector3[halo.Mesh.Points.Length];
        halo.Mesh.Changed(MeshPart.Points);
        photo.Take();
        Assert.Equal(1, Gpu.Draws);
    }

    [Fact]
    public void Pictures_keep_their_rows_and_their_soft_edges()
    {
        using var photo = new Photo();
        var picture = Texture.Painted(2, 2, canvas => canvas.DrawRect(0, 0, 2, 1, new SkiaSharp.SKPaint { Color = new(255, 255, 0, 128) }));
        picture.IsSmooth = false;
        var it = Photo.Quad("sprite", new(1, 1, 1));
        it.SharedMaterial!.Set("_MainTex", picture);
        var seen = photo.Take();
        Assert.InRange(Photo.At(seen, 0, 20).R, 127, 129);       // the top is at the top
        Assert.Equal(0, Photo.At(seen, 0, -20).R);
        Assert.Equal(new(255, 255, 0, 128), picture.Pixels[2]);
    }

    [Fact]
    public void What_the_next_screen_does_without_leaves_the_graphics_memory_and_comes_back_when_drawn()
    {
        using var photo = new Photo();
        const int size = 512;
        Texture Large() => new(new StoredPicture(size, size, null, () => [.. Enumerable.Repeat(new Color32(255, 0, 0), size * size)]), size, size, false);
        var old = Photo.Quad("sprite", new(1, 1, 1), -50, size: 40);
        var kept = Photo.Quad("unlit", new(1, 1, 1), 50, size: 40);
        Texture left = Large(), shared = Large();
        old.SharedMaterial!.Set("_MainTex", left);
        kept.SharedMaterial!.Set("_MainTex", shared);
        photo.Take();
        old.Node.Active = false;
        Resources.UnloadUnused(isCovered: true);
        photo.Game.Frame();
        Resources.Settle();
        for (int i = 0; i < 3; i++) photo.Game.Frame();
        Assert.Equal((false, true), (left.IsSent, shared.IsSent));
        Assert.Equal((!Gpu.IsSoftware, true), (old.SharedMaterial.Shader.HasProgram(0, 0), kept.SharedMaterial.Shader.HasProgram(0, 0)));
        old.Node.Active = true;
        var seen = photo.Take();
        Assert.Equal((new Color32(255, 0, 0), new Color32(255, 0, 0)), (Photo.At(seen, -50, 0), Photo.At(seen, 50, 0)));
    }

    [Fact]
    public void A_picture_is_as_fine_as_the_window_needs()
    {
        using var photo = new Photo();
        const int size = 512;
        var picture = new Texture(new StoredPicture(size, size, null, () => new Color32[size * size]), size, size, false) { FineFrom = 800 };
        Photo.Quad("sprite", new(1, 1, 1)).SharedMaterial!.Set("_MainTex", picture);
        foreach (var (width, height, fine) in new[] { (320, 200, size / 2), (1200, 900, size), (320, 900, size / 2), (1200, 900, size), (320, 200, size / 2) })
        {
            Window.Resize(width, height);
            for (int i = 0; i < 4; i++) photo.Game.Frame();
            Gpu.EditTexture(picture.Handle!.Id);
            Gpu.Gl.GetTexLevelParameter(Silk.NET.OpenGL.TextureTarget.Texture2D, 0, Silk.NET.OpenGL.GetTextureParameter.TextureWidth, out int there);
            Assert.Equal(fine, there);
        }
    }

    /// Head and tail of one body are drawn at once; its double has a skeleton of its own.
    [Fact]
    public void Skins_follow_their_bones()
    {
        using var photo = new Photo();
        var body = new Node("Body");
        var bone = new Node("Bone", body) { LocalScale = new(20, 20, 1) };
        Node[] bones = [bone, new("Tail", body) { LocalScale = new(20, 20, 1), LocalPosition = new(-60, 0, 0) }];
        Matrix4x4[] rest = [Matrix4x4.Identity, Matrix4x4.Identity];
        for (int part = 0; part < 2; part++)
        {
            var mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
            mesh.Skin = [.. mesh.Points.Select(_ => (new Vector4(part, 0, 0, 0), new Vector4(1, 0, 0, 0)))];
            mesh.Rest = rest;
            var skin = new Node("Skin", body).Add<SkinRenderer>();
            skin.Mesh = mesh;
            skin.Bones = bones;
            skin.SharedMaterial = new(Shader.Find("unlit")!);
        }
        bone.Position = new(70, 0, 0);
        Check(1, (70, 0), (-60, 0));
        EngineObject.Copy(body).Position = new(0, 50, 0);
        Check(2, (70, 0), (-60, 0), (70, 50), (-60, 50));
        body.LocalScale = new(-1, 1, 1);
        Check(2, (-70, 0), (60, 0), (70, 50), (-60, 50));

        void Check(int draws, params (int x, int y)[] places)
        {
            var seen = photo.Take();
            foreach (var (x, y) in places) Assert.Equal(255, Photo.At(seen, x, y).R);
            Assert.Equal(0, Photo.At(seen, 0, 0).R);
            if (Gpu.TakesLists) Assert.Equal(draws, Gpu.Draws);
        }
    }

    [Fact]
    public void Words_lie_inside_their_bounds()
    {
        using var photo = new Photo();
        var words = new Node("Words").Add<WorldText>();
        words.Text = "Hüa, Ägypten!";
        words.FontSize = 300;
        words.Anchor = Anchor.Middle;
        words.Color = new(1, 1, 1);
        var picture = photo.Take();
        var box = words.Bounds;
        int inside = 0, outside = 0;
        for (int y = -100; y < 100; y++)
        for (int x = -160; x < 160; x++)
        {
            if (Photo.At(picture, x, y).G < 40) continue;
            if (MathF.Abs(x) <= box.Size.X / 2 + 1 && MathF.Abs(y) <= box.Size.Y / 2 + 1) inside++;
            else outside++;
        }
        Assert.InRange(inside, 500, 20000);
        Assert.Equal(0, outside);
    }

    sealed class Negative : ImageEffect
    {
        protected override void Apply(RenderTexture from, RenderTexture? to)
        {
            RenderTexture.Draw(from, to);
            RenderTexture.Clear(to, new(0, 0, 1));
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void Effects_and_smaller_pictures_reach_the_window(int samples)
    {
        using var photo = new Photo();
        Host.Samples = samples;
        photo.Eye.IsFlat = false;
        Photo.Quad("unlit", Red);
        Host.RenderScale = 0.5f;
        Assert.Equal(new(255, 0, 0), Photo.At(photo.Take(), 0, 0));
        photo.Eye.Node.Add<Negative>();
        Assert.Equal(new(0, 0, 255), Photo.At(photo.Take(), 0, 0));
        photo.Eye.Target = new RenderTexture(64, 64);
        Assert.Equal(new(0, 0, 0), Photo.At(photo.Take(), 0, 0));
        Assert.Equal(new(0, 0, 255), photo.Eye.Target.Pixels[32 * 64 + 32]);
    }

    [Theory]
    [InlineData(0, true, false)]
    [InlineData(4, false, false)]
    [InlineData(4, true, true)]
    public void Films_have_smooth_edges_where_the_window_has(int samples, bool isWanted, bool isSmooth)
    {
        using var photo = new Photo();
        Host.Samples = samples;
        Photo.Quad("unlit", Red).Node.LocalAngles = new(0, 0, 20);
        photo.Eye.Target = new RenderTexture(64, 64) { HasSmoothEdges = isWanted };
        photo.Game.Frame(2);
        Assert.Equal(new(255, 0, 0), photo.Eye.Target.Pixels[32 * 64 + 32]);
        Assert.Equal(isSmooth, photo.Eye.Target.Pixels.Any(it => it.R is > 20 and < 235));
    }

    sealed class Overlay : Component
    {
        public int Presses;
        Area place = new(20, 20, 200, 100);

        protected override void OnFrame() => DebugGui.Window("Tools", ref place, () => { if (DebugGui.Button("Press")) Presses++; });
    }

    [Fact]
    public void Developers_see_their_windows_and_can_press_them()
    {
        using var photo = new Photo();
        var overlay = new Node("Overlay").Add<Overlay>();
        Assert.NotEqual(new(0, 0, 0), Photo.At(photo.Take(), 21 - 160, 21 - 100));
        foreach (var kind in new[] { InputKind.ButtonDown, InputKind.ButtonUp })
        {
            InputQueue.Add(kind, 0, new(100, 85));
            photo.Game.Frame();
        }
        Assert.Equal(1, overlay.Presses);
    }

    [Fact]
    public void A_still_frame_allocates_nothing()
    {
        using var photo = new Photo();
        for (int i = 0; i < 40; i++) Photo.Quad(i % 2 == 0 ? "sprite" : "unlit", Red, i * 2 - 40, i * 0.1f, 20);
        var words = new Node("Words").Add<WorldText>();
        words.Text = "Steady";
        var sparks = new Node("Sparks").Add<Particles>();
        sparks.Lifetime = 0.5f;
        var star = new Node("Star");
        star.Add<Trail>();
        for (int i = 0; i < 200; i++) Step(i);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 200; i++) Step(i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Step(int i)
        {
            star.Position = new(i % 50, i % 7, 0);
            photo.Game.Frame();
        }
    }
}
