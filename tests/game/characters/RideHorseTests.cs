using System.Numerics;
using Engine;

namespace Velmora.Tests.Game;

/// A bare horse made of nodes, driven like in a ride.
public sealed class RideHorseTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node root = new("LilyInGame");
    readonly Node hip;
    readonly Material skin = new(Shader.Find("lit")!), sparkles = new(Shader.Find("lit")!);
    readonly Animator animator;
    readonly InGameCharacterBehaviour horse;

    public RideHorseTests()
    {
        var body = new Node("Root", root);
        hip = new Node("Bip001", body);
        new Node("Bip001 Spine1", hip);
        foreach (string name in new[] { "Skin", "Mane" }) new Node(name, body).Add<MeshRenderer>().SharedMaterial = skin;
        new Node("Trail", body).Add<Particles>().SharedMaterial = sparkles;
        animator = root.Add<Animator>();
        animator.StateMachine = new StateMachine().AddFloat("Speed").AddFloat("Direction")
            .AddFloat("IsFailedRun").AddTrigger("ChangeLanes").AddTrigger("Collision").AddTrigger("JumpStart").AddTrigger("JumpLand")
            .AddBool("IsHeavyLand").AddState("Run", new AnimationClip("Run", 1, true));
        root.Add<KinematicBody>();
        horse = root.Add<InGameCharacterBehaviour>();
        horse.Initialize(eCharacterId.LILY, null);
        FrameUpdateVariables.InitializeSpeeds(40, 0);
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(0.1f, 1), InlineData(1.5f, 0.5f), InlineData(4.5f, 1.25f), InlineData(9, 1.25f), InlineData(10.8f, 0.9f), InlineData(15, 1.25f)]
    public void Every_gait_plays_at_its_own_pace(float speed, float playbackRate)
    {
        FrameUpdateVariables.SpeedUp(speed);
        horse.UpdateBehaviour(0, false, false);
        Assert.Equal(playbackRate, animator.Speed, 4);
        horse.OnPause();
        Assert.Equal(0, animator.Speed);
        horse.OnResume();
        Assert.Equal(playbackRate, animator.Speed, 4);

        // moves have their own speed
        horse.UpdateBehaviour(0, true, false);
        horse.UpdateBehaviour(0, false, false);
        Assert.Equal(1, animator.Speed);
    }

    [Fact]
    public void A_lane_change_in_the_air_only_turns_the_head()
    {
        horse.UpdateBehaviour(0, false, true);
        horse.TriggerLaneChange(-2.6f);
        Assert.Equal(-2.6f, animator.GetFloat("Direction"));
        Assert.False(animator.GetBool("ChangeLanes"));
    }

    [Fact]
    public void The_sparkles_behind_it_do_not_flash_after_a_hit()
    {
        horse.TriggerCollision();
        for (int i = 0; i < 6; i++)
        {
            game.Frame();
            Assert.Equal(1, sparkles.GetColor("_Color").A);
        }
    }

    [Fact]
    public void A_hit_flickers_for_a_second_and_another_hit_restarts_it()
    {
        horse.TriggerCollision();
        float min = 1;
        for (int i = 0; i < 40; i++)
        {
            game.Frame();
            min = MathF.Min(min, skin.GetColor("_Color").A);
        }
        Assert.Equal(0, min);
        horse.StartBlink();
        game.Seconds(0.8f);
        bool isFlickering = false;
        for (int i = 0; i < 6; i++)
        {
            game.Frame();
            isFlickering |= skin.GetColor("_Color").A == 0;
        }
        Assert.True(isFlickering, "the flicker of the second hit ended too early");
        game.Seconds(0.4f);
        Assert.Equal(1, skin.GetColor("_Color").A);
    }

    [Theory]
    [InlineData(3, 1.91f), InlineData(2, 1.12f)]
    public void In_flight_only_the_extra_height_lifts_the_root(float height, float corrected)
    {
        hip.LocalPosition = new(0, height, 0);
        horse.LateUpdateBehaviour();
        Assert.Equal(height, hip.LocalPosition.Y);
        horse.FlightOffset = 2;
        horse.LateUpdateBehaviour();
        Assert.Equal(corrected, hip.LocalPosition.Y, 4);
    }

    [Fact]
    public void It_reports_the_items_that_it_collides_with()
    {
        var touchedItems = new List<PathItem>();
        horse.OnItemContact = touchedItems.Add;
        CreateItem(new(0, 0, 6));
        var item = new Node("Item").Add<TestItem>();
        CreateItem(new(0, 0, 3)).Add<PathItemCollision>().SetPathItem(item);
        for (int i = 0; i < 20; i++)
        {
            root.Position += new Vector3(0, 0, 0.5f);
            game.Frame();
        }
        Assert.Equal([item], touchedItems);
    }

    static Node CreateItem(Vector3 position)
    {
        var node = new Node("Thing") { Position = position, Tag = "PathItem" };
        node.Add<BoxCollider>().IsTrigger = true;
        return node;
    }

    sealed class TestItem : PathItem;
}
