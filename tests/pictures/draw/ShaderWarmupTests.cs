using System.Numerics;
using System.Threading;
using Engine;

namespace Velmora.Tests.Pictures;

public sealed class ShaderWarmupTests
{
    [Fact]
    public void After_a_warmup_hidden_objects_appear_without_new_shader_programs()
    {
        using var fixture = new RenderFixture();
        MeshRenderer[] hidden = [.. new[] { "Velmora/Plants", "Velmora/Gift", "Velmora/Gauge" }.Select(it => RenderFixture.Quad(it, new(1, 0, 0)))];
        foreach (var it in hidden) it.Node.Active = false;
        var before = fixture.Capture();
        Resources.WarmUp();
        Assert.Equal(before, fixture.Capture());
        int lastCreated = GpuProgram.LastCreatedFrame;

        fixture.Game.Frame(2);
        foreach (var it in hidden) it.Node.Active = true;
        Assert.NotEqual(before, fixture.Capture());
        hidden[0].SharedMaterial!.Shader = Shader.Find("Velmora/Plants Fading")!;
        fixture.Capture();
        Assert.Equal(lastCreated, GpuProgram.LastCreatedFrame);
    }

    [Fact]
    public void Hair_appears_without_new_shader_programs()
    {
        using var fixture = new RenderFixture();
        var hair = MotionTests.CreateStrip(new Node("Bone", new Node("Head")), Vector3.UnitY * 9, Vector3.UnitX * 60);
        hair.Node.Add<Hair>();
        hair.Node.Active = false;
        Resources.WarmUp();
        var before = fixture.Capture();
        int lastCreated = GpuProgram.LastCreatedFrame;

        fixture.Game.Frame(2);
        hair.Node.Active = true;
        Assert.NotEqual(before, fixture.Capture());
        Assert.Equal(lastCreated, GpuProgram.LastCreatedFrame);
    }

    /// Its shot turns them into ice in the middle of a ride.
    [Fact]
    public void A_power_warms_up_the_shader_that_it_gives_to_obstacles()
    {
        using var fixture = new RenderFixture([.. StageModule.Of(typeof(Velmora.Stage.Herd).Assembly, includeFirst: false)]);
        Resources.LoadRequired<Node>($"Prefabs/Powerups/{ePowerupId.FREEZE.Value}");
        Resources.WarmUp();
        var before = fixture.Capture();
        int lastCreated = GpuProgram.LastCreatedFrame;

        fixture.Game.Frame(2);
        RenderFixture.Quad("Velmora/Ice", new(1, 1, 1));
        Assert.NotEqual(before, fixture.Capture());
        Assert.Equal(lastCreated, GpuProgram.LastCreatedFrame);
    }

    /// Otherwise the loading screen would freeze while a texture is decoded.
    [Fact]
    public void Behind_a_loading_screen_no_frame_waits_for_a_texture()
    {
        using var fixture = new RenderFixture(step: 0);
        fixture.Game.Frame();
        using var canDecode = new ManualResetEventSlim();
        bool hasWaited = false;
        var texture = new Texture(new LazyImage(8, 8, _ =>
        {
            hasWaited |= !canDecode.Wait(2000);
            var colors = new LazyImage.Pixels(64);
            colors.All.Fill(new(0, 0, 255, 255));
            return colors;
        }, () => []), 8, 8, false);
        RenderFixture.Quad("sprite", new(1, 1, 1)).SharedMaterial!.Set("_MainTex", texture);
        Resources.WarmUp(isCovered: true);
        fixture.Game.Frame(3);
        Assert.True(Resources.IsWarmingUp);
        canDecode.Set();
        fixture.Game.Until(() => !Resources.IsWarmingUp);
        Assert.Equal(new(0, 0, 255), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        Assert.False(hasWaited);
    }

    sealed class LaterScene : StageModule
    {
        internal static int CreatedCount;

        public override void Register(AssetRegistry registry) => registry.AddScene("Later", () =>
            RenderFixture.Quad("Velmora/Plants", new(1, 0, 0), size: Rng.Range(40f, 60f)).Node.Add<Counter>());

        sealed class Counter : Component
        {
            protected override void OnCreated() => CreatedCount++;
        }
    }

    [Fact]
    public void A_scene_that_may_follow_is_warmed_up_without_running()
    {
        using var fixture = new RenderFixture(new LaterScene());
        ulong randomState = Rng.State;
        LaterScene.CreatedCount = 0;
        Resources.WarmUp(later: ["Later"]);
        var before = fixture.Capture();
        Assert.Equal((0, randomState), (LaterScene.CreatedCount, Rng.State));
        int lastCreated = GpuProgram.LastCreatedFrame;

        fixture.Game.Frame(2);
        Scenes.LoadNow("Later");
        Assert.NotEqual(before, fixture.Capture());
        Assert.Equal((1, lastCreated), (LaterScene.CreatedCount, GpuProgram.LastCreatedFrame));
    }

    [Fact]
    public void A_failed_warmup_does_not_keep_the_world_hidden()
    {
        using var fixture = new RenderFixture();
        var world = fixture.Camera;
        (world.IsOrthographic, world.ClearColor) = (false, new(0, 1, 0));
        var hidden = RenderFixture.Quad("sprite", new(1, 0, 0));
        hidden.SharedMaterial!.Set("_MainTex", new Texture(new LazyImage(8, 8, null, () => throw new IOException("gone")), 8, 8, false));
        hidden.Node.Active = false;
        Resources.WarmUp(isCovered: true);
        fixture.Game.Frame(2);
        Assert.False(Resources.IsWarmingUp);
        Assert.Single(fixture.Game.Errors);
        Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
    }

    /// A script must run the same with and without rendering.
    [Fact]
    public void A_warmup_takes_one_frame_when_most_frames_are_not_drawn()
    {
        using var fixture = new RenderFixture();
        RenderPipeline.FrameInterval = 10;
        for (int i = 0; i < 10; i++)
        {
            Resources.WarmUp(isCovered: true);
            fixture.Game.Frame();
            Assert.False(Resources.IsWarmingUp);
        }
    }
}
