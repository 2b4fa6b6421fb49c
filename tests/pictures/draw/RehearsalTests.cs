using System.Numerics;
using System.Threading;
using Engine;

namespace Velmora.Tests.Pictures;

public sealed class RehearsalTests
{
    [Fact]
    public void After_a_rehearsal_that_nobody_sees_hidden_things_appear_without_new_programs()
    {
        using var photo = new Photo();
        MeshRenderer[] hidden = [.. new[] { "Velmora/Plants", "Velmora/Gift", "Velmora/Gauge" }.Select(it => Photo.Quad(it, new(1, 0, 0)))];
        foreach (var it in hidden) it.Node.Active = false;
        var before = photo.Take();
        Resources.Rehearse();
        Assert.Equal(before, photo.Take());
        int made = GpuProgram.LatestMade;

        photo.Game.Frame(2);
        foreach (var it in hidden) it.Node.Active = true;
        Assert.NotEqual(before, photo.Take());
        hidden[0].SharedMaterial!.Shader = Shader.Find("Velmora/Plants Fading")!;
        photo.Take();
        Assert.Equal(made, GpuProgram.LatestMade);
    }

    [Fact]
    public void Hair_appears_without_new_programs()
    {
        using var photo = new Photo();
        var hair = MotionTests.Strip(new Node("Bone", new Node("Head")), Vector3.UnitY * 9, Vector3.UnitX * 60);
        hair.Node.Add<Hair>();
        hair.Node.Active = false;
        Resources.Rehearse();
        var before = photo.Take();
        int made = GpuProgram.LatestMade;

        photo.Game.Frame(2);
        hair.Node.Active = true;
        Assert.NotEqual(before, photo.Take());
        Assert.Equal(made, GpuProgram.LatestMade);
    }

    /// Its shot turns them into ice in the midst of a ride.
    [Fact]
    public void A_power_brings_the_look_that_it_gives_to_obstacles()
    {
        using var photo = new Photo([.. StageModule.Of(typeof(Velmora.Stage.Herd).Assembly, starts: false)]);
        Resources.Need<Node>($"Prefabs/Powerups/{ePowerupId.FREEZE.Value}");
        Resources.Rehearse();
        var before = photo.Take();
        int made = GpuProgram.LatestMade;

        photo.Game.Frame(2);
        Photo.Quad("Velmora/Ice", new(1, 1, 1));
        Assert.NotEqual(before, photo.Take());
        Assert.Equal(made, GpuProgram.LatestMade);
    }

    /// Else the cover would stand still while one is unpacked.
    [Fact]
    public void Behind_a_cover_nothing_waits_for_its_picture()
    {
        using var photo = new Photo(step: 0);
        photo.Game.Frame();
        using var unpacked = new ManualResetEventSlim();
        bool hasWaited = false;
        var picture = new Texture(new StoredPicture(8, 8, _ =>
        {
            hasWaited |= !unpacked.Wait(2000);
            var colors = new StoredPicture.Colors(64);
            colors.All.Fill(new(0, 0, 255, 255));
            return colors;
        }, () => []), 8, 8, false);
        Photo.Quad("sprite", new(1, 1, 1)).SharedMaterial!.Set("_MainTex", picture);
        Resources.Rehearse(isCovered: true);
        photo.Game.Frame(3);
        Assert.True(Resources.IsRehearsing);
        unpacked.Set();
        photo.Game.Until(() => !Resources.IsRehearsing);
        Assert.Equal(new(0, 0, 255), Photo.At(photo.Take(), 0, 0));
        Assert.False(hasWaited);
    }

    sealed class Later : StageModule
    {
        internal static int Lives;

        public override void Register(Catalogue c) => c.Scene("Later", () =>
            Photo.Quad("Velmora/Plants", new(1, 0, 0), size: Dice.Range(40f, 60f)).Node.Add<Life>());

        sealed class Life : Component
        {
            protected override void OnCreated() => Lives++;
        }
    }

    [Fact]
    public void A_scene_that_may_follow_is_known_before_it_lives()
    {
        using var photo = new Photo(new Later());
        ulong dice = Dice.State;
        Later.Lives = 0;
        Resources.Rehearse(later: ["Later"]);
        var before = photo.Take();
        Assert.Equal((0, dice), (Later.Lives, Dice.State));
        int made = GpuProgram.LatestMade;

        photo.Game.Frame(2);
        Scenes.LoadNow("Later");
        Assert.NotEqual(before, photo.Take());
        Assert.Equal((1, made), (Later.Lives, GpuProgram.LatestMade));
    }

    [Fact]
    public void What_cannot_be_rehearsed_leaves_no_cover_before_the_world()
    {
        using var photo = new Photo();
        var world = photo.Eye;
        (world.IsFlat, world.Background) = (false, new(0, 1, 0));
        var hidden = Photo.Quad("sprite", new(1, 0, 0));
        hidden.SharedMaterial!.Set("_MainTex", new Texture(new StoredPicture(8, 8, null, () => throw new IOException("gone")), 8, 8, false));
        hidden.Node.Active = false;
        Resources.Rehearse(isCovered: true);
        photo.Game.Frame(2);
        Assert.False(Resources.IsRehearsing);
        Assert.Single(photo.Game.Errors);
        Assert.Equal(new(0, 255, 0), Photo.At(photo.Take(), 0, 0));
    }

    /// A script plays the same with and without its pictures.
    [Fact]
    public void A_rehearsal_takes_one_frame_where_only_some_are_drawn()
    {
        using var photo = new Photo();
        Drawing.Every = 10;
        for (int i = 0; i < 10; i++)
        {
            Resources.Rehearse(isCovered: true);
            photo.Game.Frame();
            Assert.False(Resources.IsRehearsing);
        }
    }
}
