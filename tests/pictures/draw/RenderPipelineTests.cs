using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

public class RenderPipelineTests
{
    static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    [Fact]
    public void Every_shader_is_accepted_by_the_driver()
    {
        using var fixture = new RenderFixture();
        _ = typeof(Velmora.Stage.ProceduralMath).Assembly;
        Assert.NotNull(Shader.Find("lit"));
        foreach (var shader in Shader.All)
            foreach (int bonesPerVertex in new[] { 0, 2, 4 })
                for (int keywords = 0; keywords < 1 << shader.Keywords.Count; keywords++)
                    shader.GetProgram(keywords, bonesPerVertex);
        Assert.Empty(fixture.Game.Errors);
    }

    [Fact]
    public void Nearer_sprites_cover_farther_ones_and_order_decides_between_equals()
    {
        using var fixture = new RenderFixture();
        var near = RenderFixture.Quad("sprite", Red, z: -1);
        var far = RenderFixture.Quad("sprite", Green, z: 1);
        Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        near.Node.Position = far.Node.Position;
        far.Order = 1;
        Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        far.Material.Set("_Color", new Color(0, 1, 0, 0.5f));
        var mixed = RenderFixture.Pixel(fixture.Capture(), 0, 0);
        Assert.InRange(mixed.R, 126, 129);
        Assert.InRange(mixed.G, 126, 129);
    }

    [Fact]
    public void A_reused_frame_is_shown_once_and_never_in_a_screenshot()
    {
        using var fixture = new RenderFixture();
        var quad = RenderFixture.Quad("unlit", Red);
        fixture.Capture();
        quad.Material.Set("_Color", Green);
        Host.ReuseLastFrame();
        Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        quad.Material.Set("_Color", Blue);
        Host.ReuseLastFrame();
        Texture? taken = null;
        Screenshots.Take(it => taken = it);
        fixture.Capture();
        Assert.Equal(new(0, 0, 255), taken!.Pixels[100 * 320 + 160]);
    }

    [Fact]
    public void Opaque_objects_hide_sprites_behind_them()
    {
        using var fixture = new RenderFixture();
        RenderFixture.Quad("sprite", Red, z: 5);
        var solid = RenderFixture.Quad("unlit", Blue);
        Assert.Equal(new(0, 0, 255), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        solid.Node.Layer = 3;
        fixture.Camera.Mask = ~(1 << 3);
        Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
    }

    [Fact]
    public void The_static_background_is_cached_and_every_change_is_drawn_at_once()
    {
        using var fixture = new RenderFixture();
        fixture.Camera.ClearMode = ClearMode.Sky;
        fixture.Camera.Sky = new(Shader.Find("sky")!);
        var unlit = RenderFixture.Quad("unlit", Red, -20);
        var lit = RenderFixture.Quad("lit", Green, 60, 3);
        MeshRenderer[] all = [unlit, lit, RenderFixture.Quad("unlit", Blue, 90, 6)];
        foreach (var it in all) it.IsStatic = true;
        var moving = RenderFixture.Quad("unlit", new(1, 1, 0), 0, 1, 40);
        RenderFixture.Quad("sprite", new(1, 1, 1, 0.5f), 40, 2, 90);
        foreach (var change in (Action[])
        [
            () => { }, () => unlit.Node.Position += new Vector3(7, 0, 0), () => unlit.SharedMaterial!.Set("_Color", Blue), () => SceneEnvironment.SunLight = Red,
            () => fixture.Camera.Sky.Set("_Top", Red), () => fixture.Camera.Size = 80, () => lit.Node.Active = false, () => lit.Node.Active = true,
            () => fixture.Camera.Node.Position += new Vector3(5, 0, 0), () => Window.Resize(640, 400),
        ])
        {
            change();
            moving.Node.Position += new Vector3(3, 0, 0);
            var first = fixture.Capture();
            int fewest = int.MaxValue;
            for (int i = 0; i < 20; i++)
            {
                fixture.Game.Frame();
                fewest = Math.Min(fewest, Gpu.Triangles);
            }
            var cached = fixture.Capture();
            foreach (var it in all) it.IsStatic = false;
            var uncached = fixture.Capture();
            Assert.Equal((0, 0), (Differing(first), Differing(cached)));
            if (Gpu.IsSoftware) Assert.True(fewest < Gpu.Triangles);
            foreach (var it in all) it.IsStatic = true;
            fixture.Game.Frame(12);

            int Differing(Color32[] pixels) => pixels.Zip(uncached).Count(it =>
                Math.Abs(it.First.R - it.Second.R) > 1 || Math.Abs(it.First.G - it.Second.G) > 1 || Math.Abs(it.First.B - it.Second.B) > 1);
        }
    }

    [Fact]
    public void Instances_are_drawn_at_their_own_positions()
    {
        using var fixture = new RenderFixture();
        var one = RenderFixture.Quad("unlit", Red, size: 4);
        for (int i = 1; i < 30; i++)
        {
            var it = EngineObject.Copy(one.Node);
            it.Position = new(i * 5, 0, 0);
        }
        var pixels = fixture.Capture();
        for (int i = 0; i < 30; i++)
        {
            Assert.Equal(255, RenderFixture.Pixel(pixels, i * 5, 0).R);
            Assert.Equal(0, RenderFixture.Pixel(pixels, i * 5 + 2, 3).R);
        }
        Assert.Equal(1, Gpu.DrawCalls);
        one.Node.LocalScale = new(-4, 4, 1);
        Assert.Equal(255, RenderFixture.Pixel(fixture.Capture(), 0, 0).R);   // the front of a mirrored mesh is still its front
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Different_meshes_share_a_draw_call_when_their_materials_match(bool supportsMultiDraw)
    {
        using var fixture = new RenderFixture();
        Gpu.SupportsMultiDraw &= supportsMultiDraw;
        for (int i = 0; i < 30; i++)
        {
            var it = RenderFixture.Quad("unlit", i < 15 ? Red : Green, i * 5, size: 4);
            it.Mesh = Square(i % 3 == 0 ? 1 : 40 + i);
        }
        for (int round = 0; round < 2; round++)
        {
            var pixels = fixture.Capture();
            for (int i = 0; i < 30; i++) Assert.Equal(i < 15 ? new(255, 0, 0) : new(0, 255, 0), RenderFixture.Pixel(pixels, i * 5, 0));
            Assert.Equal(Gpu.SupportsMultiDraw ? 2 : 30, Gpu.DrawCalls);
        }

        // many vertices, so that the shared buffers must grow while they are in use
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
            return new() { Positions = [.. points, .. new Vector3[rows == 1 ? 0 : 2000]], Indices = [.. triangles] };
        }
    }

    [Fact]
    public void Only_the_visible_clusters_of_a_large_mesh_are_drawn()
    {
        using var fixture = new RenderFixture();
        const int cells = 100;
        var it = RenderFixture.Quad("unlit", Red, size: 4);
        var mesh = new Mesh { Positions = new Vector3[(cells + 1) * (cells + 1)] };
        var triangles = new List<int>();
        for (int y = 0, i = 0; y <= cells; y++)
        for (int x = 0; x <= cells; x++, i++)
        {
            mesh.Positions[i] = new(x, y - cells / 2f, 0);
            if (x < cells && y < cells) triangles.AddRange([i, i + cells + 1, i + cells + 2, i, i + cells + 2, i + 1]);
        }
        mesh.Indices = [.. triangles];
        mesh.BuildClusters();
        it.Mesh = mesh;
        Check(0);
        int whole = Gpu.Triangles;
        Assert.InRange(whole, 4000, 10000);          // 160 x 200 of 400 x 400 units are visible
        it.Node.Position = new(120, 0, 0);
        Check(120);
        Assert.InRange(Gpu.Triangles, 1000, whole / 2);

        void Check(int from)
        {
            var pixels = fixture.Capture();
            for (int y = -100; y < 100; y++)
            for (int x = -160; x < 160; x++) Assert.Equal(x >= from ? 255 : 0, RenderFixture.Pixel(pixels, x, y).R);
        }
    }

    [Fact]
    public void Small_objects_are_drawn_with_a_lower_LOD_that_looks_the_same()
    {
        using var fixture = new RenderFixture();
        var ball = new Node("Ball").Add<MeshRenderer>();
        ball.Mesh = new Stage.SdfModel { Color = new(0, 1, 0) }.Sphere(default, 1).Build(0.08f, 0).ToMesh();
        ball.SharedMaterial = new(Shader.Find("unlit")!);
        (int near, int far) = (CountTriangles(80), CountTriangles(20));
        Assert.InRange(far, 20, near / 2);
        ball.Mesh.Lods = [];
        Assert.InRange(CountTriangles(20), near, ball.Mesh.Indices.Length / 3);

        int CountTriangles(float size)
        {
            ball.Node.LocalScale = new(size);
            var pixels = fixture.Capture();
            foreach (var (x, y) in ((float, float)[])[(0, 0), (0.9f, 0), (0, -0.9f), (0.62f, 0.62f)])
                Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(pixels, (int)(x * size), (int)(y * size)));
            Assert.Equal(new(0, 0, 0), RenderFixture.Pixel(pixels, (int)(0.8f * size), (int)(0.8f * size)));
            return Gpu.Triangles;
        }
    }

    [Fact]
    public void Changes_to_a_mesh_are_drawn_at_once()
    {
        using var fixture = new RenderFixture();
        RenderFixture.Quad("unlit", Green, -50, size: 10);
        var it = RenderFixture.Quad("unlit", Red, size: 10);
        it.Mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
        for (int i = 0; i < 20; i++)
        {
            for (int k = 0; k < 4; k++) it.Mesh.Positions[k].X += 0.5f;
            it.Mesh.MarkDirty(MeshAttributes.Positions);
            if (i == 15)
            {
                it.Mesh.Positions = [.. it.Mesh.Positions, default];
                it.Mesh.Indices = [.. it.Mesh.Indices, 0, 4, 4];
            }
            var pixels = fixture.Capture();
            Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(pixels, i * 5 + 5, 0));
            Assert.Equal(new(0, 0, 0), RenderFixture.Pixel(pixels, i * 5 - 5, 0));
            Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(pixels, -50, 0));
        }
    }

    [Fact]
    public void Sprites_and_particles_share_a_draw_call_whatever_their_color()
    {
        using var fixture = new RenderFixture();
        fixture.Camera.ClearColor = new(0, 0, 0.5f);
        for (int i = 0; i < 10; i++) RenderFixture.Quad("sprite", new(i / 9f, 1, 0, i % 2 == 0 ? 1 : 0.5f), i * 10, size: 8);
        var pixels = fixture.Capture();
        for (int i = 0; i < 10; i++)
        {
            int share = i % 2 == 0 ? 2 : 1;
            var pixel = RenderFixture.Pixel(pixels, i * 10, 0);
            Assert.InRange(pixel.R - i / 9f * 127.5f * share, -1.5f, 1.5f);
            Assert.InRange(pixel.B - (2 - share) * 64, -1.5f, 1.5f);
        }
        Assert.Equal(1, Gpu.DrawCalls);

        RenderFixture.Quad("particles", Red, -100, size: 40);
        var adding = RenderFixture.Quad("particles", Red, -50, size: 40).SharedMaterial!;
        adding.Set("_Glow", 1f);
        pixels = fixture.Capture();
        Assert.InRange(RenderFixture.Pixel(pixels, -100, 0).B, 0, 3);
        Assert.InRange(RenderFixture.Pixel(pixels, -50, 0).B, 126, 129);
        Assert.Equal(2, Gpu.DrawCalls);
    }

    [Fact]
    public void Transparent_and_zero_sized_objects_take_no_draw_call()
    {
        using var fixture = new RenderFixture();
        var faded = RenderFixture.Quad("sprite", Red);
        var mesh = faded.Mesh = (Mesh)EngineObject.Copy(faded.Mesh!);
        mesh.Colors = new Color32[mesh.Positions.Length];
        var shrunk = RenderFixture.Quad("unlit", Red, 20);
        shrunk.Node.LocalScale = default;
        fixture.Capture();
        Assert.Equal(0, Gpu.DrawCalls);
        shrunk.Node.LocalScale = Vector3.One;
        Array.Fill(mesh.Colors, new(255, 255, 255, 255));
        mesh.MarkDirty(MeshAttributes.Colors);
        var pixels = fixture.Capture();
        Assert.Equal((255, 255, 2), (RenderFixture.Pixel(pixels, 0, 0).R, RenderFixture.Pixel(pixels, 20, 0).R, Gpu.DrawCalls));
    }

    [Fact]
    public void A_mesh_collapsed_to_a_point_is_drawn_because_its_shader_may_expand_it()
    {
        using var fixture = new RenderFixture();
        var halo = RenderFixture.Quad("sprite", Red);
        halo.Mesh = (Mesh)EngineObject.Copy(halo.Mesh!);
        halo.Mesh.Positions = new Vector3[halo.Mesh.Positions.Length];
        halo.Mesh.MarkDirty(MeshAttributes.Positions);
        fixture.Capture();
        Assert.Equal(1, Gpu.DrawCalls);
    }

    [Fact]
    public void Textures_are_not_upside_down_and_keep_their_alpha()
    {
        using var fixture = new RenderFixture();
        var texture = Texture.Paint(2, 2, canvas => canvas.DrawRect(0, 0, 2, 1, new SkiaSharp.SKPaint { Color = new(255, 255, 0, 128) }));
        texture.IsFiltered = false;
        var it = RenderFixture.Quad("sprite", new(1, 1, 1));
        it.SharedMaterial!.Set("_MainTex", texture);
        var pixels = fixture.Capture();
        Assert.InRange(RenderFixture.Pixel(pixels, 0, 20).R, 127, 129);  // not upside down
        Assert.Equal(0, RenderFixture.Pixel(pixels, 0, -20).R);
        Assert.Equal(new(255, 255, 0, 128), texture.Pixels[2]);
    }

    [Fact]
    public void Unused_textures_leave_GPU_memory_and_return_when_drawn()
    {
        using var fixture = new RenderFixture();
        const int size = 512;
        Texture Large() => new(new LazyImage(size, size, null, () => [.. Enumerable.Repeat(new Color32(255, 0, 0), size * size)]), size, size, false);
        var hidden = RenderFixture.Quad("sprite", new(1, 1, 1), -50, size: 40);
        var visible = RenderFixture.Quad("unlit", new(1, 1, 1), 50, size: 40);
        Texture unused = Large(), used = Large();
        hidden.SharedMaterial!.Set("_MainTex", unused);
        visible.SharedMaterial!.Set("_MainTex", used);
        fixture.Capture();
        hidden.Node.Active = false;
        Resources.UnloadUnused(isCovered: true);
        fixture.Game.Frame();
        Resources.ScheduleTrim();
        for (int i = 0; i < 3; i++) fixture.Game.Frame();
        Assert.Equal((false, true), (unused.IsUploaded, used.IsUploaded));
        Assert.Equal((!Gpu.IsSoftware, true), (hidden.SharedMaterial.Shader.HasProgram(0, 0), visible.SharedMaterial.Shader.HasProgram(0, 0)));
        hidden.Node.Active = true;
        var pixels = fixture.Capture();
        Assert.Equal((new Color32(255, 0, 0), new Color32(255, 0, 0)), (RenderFixture.Pixel(pixels, -50, 0), RenderFixture.Pixel(pixels, 50, 0)));
    }

    [Fact]
    public void The_texture_size_follows_the_window_size()
    {
        using var fixture = new RenderFixture();
        const int size = 512;
        var texture = new Texture(new LazyImage(size, size, null, () => new Color32[size * size]), size, size, false) { FullSizeFrom = 800 };
        RenderFixture.Quad("sprite", new(1, 1, 1)).SharedMaterial!.Set("_MainTex", texture);
        foreach (var (width, height, expectedWidth) in new[]
            { (320, 200, size / 2), (1200, 900, size), (320, 900, size / 2), (1200, 900, size), (320, 200, size / 2) })
        {
            Window.Resize(width, height);
            for (int i = 0; i < 4; i++) fixture.Game.Frame();
            Gpu.BindTextureForUpload(texture.Handle!.Id);
            Gpu.Gl.GetTexLevelParameter(Silk.NET.OpenGL.TextureTarget.Texture2D, 0, Silk.NET.OpenGL.GetTextureParameter.TextureWidth, out int actualWidth);
            Assert.Equal(expectedWidth, actualWidth);
        }
    }

    /// Head and tail of one body share a draw call. Its copy has a skeleton of its own.
    [Fact]
    public void Skinned_meshes_follow_their_bones()
    {
        using var fixture = new RenderFixture();
        var body = new Node("Body");
        var bone = new Node("Bone", body) { LocalScale = new(20, 20, 1) };
        Node[] bones = [bone, new("Tail", body) { LocalScale = new(20, 20, 1), LocalPosition = new(-60, 0, 0) }];
        Matrix4x4[] inverseBindPoses = [Matrix4x4.Identity, Matrix4x4.Identity];
        for (int part = 0; part < 2; part++)
        {
            var mesh = (Mesh)EngineObject.Copy(Mesh.Quad);
            mesh.Skin = [.. mesh.Positions.Select(_ => (new Vector4(part, 0, 0, 0), new Vector4(1, 0, 0, 0)))];
            mesh.InverseBindPoses = inverseBindPoses;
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

        void Check(int draws, params (int x, int y)[] positions)
        {
            var pixels = fixture.Capture();
            foreach (var (x, y) in positions) Assert.Equal(255, RenderFixture.Pixel(pixels, x, y).R);
            Assert.Equal(0, RenderFixture.Pixel(pixels, 0, 0).R);
            if (Gpu.SupportsMultiDraw) Assert.Equal(draws, Gpu.DrawCalls);
        }
    }

    [Fact]
    public void Text_lies_inside_its_bounds()
    {
        using var fixture = new RenderFixture();
        var label = new Node("Words").Add<WorldText>();
        label.Text = "Hüa, Ägypten!";
        label.FontSize = 300;
        label.Alignment = Alignment.Center;
        label.Color = new(1, 1, 1);
        var pixels = fixture.Capture();
        var box = label.Bounds;
        int inside = 0, outside = 0;
        for (int y = -100; y < 100; y++)
        for (int x = -160; x < 160; x++)
        {
            if (RenderFixture.Pixel(pixels, x, y).G < 40) continue;
            if (MathF.Abs(x) <= box.Size.X / 2 + 1 && MathF.Abs(y) <= box.Size.Y / 2 + 1) inside++;
            else outside++;
        }
        Assert.InRange(inside, 500, 20000);
        Assert.Equal(0, outside);
    }

    sealed class Negative : PostEffect
    {
        protected override void Apply(RenderTexture from, RenderTexture? to)
        {
            RenderTexture.Blit(from, to);
            RenderTexture.Clear(to, new(0, 0, 1));
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void Post_effects_and_a_lower_render_scale_reach_the_window(int samples)
    {
        using var fixture = new RenderFixture();
        Host.MsaaSamples = samples;
        fixture.Camera.IsOrthographic = false;
        RenderFixture.Quad("unlit", Red);
        Host.RenderScale = 0.5f;
        Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        fixture.Camera.Node.Add<Negative>();
        Assert.Equal(new(0, 0, 255), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        fixture.Camera.Target = new RenderTexture(64, 64);
        Assert.Equal(new(0, 0, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        Assert.Equal(new(0, 0, 255), fixture.Camera.Target.Pixels[32 * 64 + 32]);
    }

    [Theory]
    [InlineData(0, true, false)]
    [InlineData(4, false, false)]
    [InlineData(4, true, true)]
    public void Render_textures_may_have_MSAA_where_the_window_has(int samples, bool hasMsaa, bool isSmooth)
    {
        using var fixture = new RenderFixture();
        Host.MsaaSamples = samples;
        RenderFixture.Quad("unlit", Red).Node.LocalAngles = new(0, 0, 20);
        fixture.Camera.Target = new RenderTexture(64, 64) { HasMsaa = hasMsaa };
        fixture.Game.Frame(2);
        Assert.Equal(new(255, 0, 0), fixture.Camera.Target.Pixels[32 * 64 + 32]);
        Assert.Equal(isSmooth, fixture.Camera.Target.Pixels.Any(it => it.R is > 20 and < 235));
    }

    sealed class Overlay : Component
    {
        public int Presses;
        Rect area = new(20, 20, 200, 100);

        protected override void OnFrame() => DebugGui.Window("Tools", ref area, () => { if (DebugGui.Button("Press")) Presses++; });
    }

    [Fact]
    public void Debug_windows_are_drawn_and_can_be_clicked()
    {
        using var fixture = new RenderFixture();
        var overlay = new Node("Overlay").Add<Overlay>();
        Assert.NotEqual(new(0, 0, 0), RenderFixture.Pixel(fixture.Capture(), 21 - 160, 21 - 100));
        foreach (var kind in new[] { InputKind.ButtonDown, InputKind.ButtonUp })
        {
            InputQueue.Add(kind, 0, new(100, 85));
            fixture.Game.Frame();
        }
        Assert.Equal(1, overlay.Presses);
    }

    [Fact]
    public void Rendering_allocates_nothing_in_steady_state()
    {
        using var fixture = new RenderFixture();
        for (int i = 0; i < 40; i++) RenderFixture.Quad(i % 2 == 0 ? "sprite" : "unlit", Red, i * 2 - 40, i * 0.1f, 20);
        var label = new Node("Words").Add<WorldText>();
        label.Text = "Steady";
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
            fixture.Game.Frame();
        }
    }
}
