using System.Numerics;
using Engine;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Game;

/// The horse on the carousel and in its stable, as bare nodes.
public sealed class CaredHorseTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = [new Crumbs()]);
    readonly Node root = new("Lily");
    readonly Animator animator;
    readonly CharacterData data = new();

    sealed class Crumbs : StageModule
    {
        public override void Register(Catalogue c) => c.Template(StableCharacterBehaviour.FOOD_PARTICLE_PATH, () =>
        {
            var crumbs = new Node("Crumbs").Add<Particles>();
            (crumbs.PlaysAtStart, crumbs.Loops) = (false, false);
            return crumbs.Node;
        });
    }

    public CaredHorseTests()
    {
        new Node("Bip001 MouthEdgeRight", new Node("Bip001 Head", new Node("Root", root)));
        animator = root.Add<Animator>();
        animator.Machine = new Machine().Number("Speed").Number("Happiness")
            .Whole("ArmourType").Flag("OpenMouth").Trigger("EquipArmour").Trigger("Reaction02").Trigger("MouthChew")
            .State("Idle", new Clip("Idle", 1, true)).State("Chew", new Clip("Chew", 1, false))
            .Link("Idle", "Chew", "MouthChew", 0).Attach<MouthChewAnimationTimerEvent>("Chew");
    }

    public void Dispose() => game.Dispose();

    (MainMenuCharacterBehaviour horse, Node anchor) OnCarousel()
    {
        var anchor = new Node("Anchor") { Position = new(340, 0, 5) };
        var horse = root.Add<MainMenuCharacterBehaviour>();
        horse.m_ForwardPosition = new(340, 0, -5);
        horse.Initialize(anchor, eCharacterId.LILY, null);
        return (horse, anchor);
    }

    [Fact]
    public void It_stands_where_its_anchor_is_seen_by_the_other_camera()
    {
        var (horse, anchor) = OnCarousel();
        Assert.Equal(2, root.Position.X, 4);
        anchor.Position = new(-170, 1, 5);
        game.Frame();
        Assert.Equal(new Vector3(-1, 1, 0), root.Position);
        horse.FollowAnchor = false;
        anchor.Position = default;
        game.Frame();
        Assert.Equal(-1, root.Position.X, 4);
    }

    [Fact]
    public void It_steps_forward_for_half_a_second_and_turns_back_at_any_moment()
    {
        var (horse, anchor) = OnCarousel();
        horse.MoveForward(false);
        Assert.Equal(3, animator.Number("Speed"));
        game.Seconds(0.45f);
        Assert.Equal(3, animator.Number("Speed"));
        game.Seconds(0.3f);
        Assert.Equal(0, animator.Number("Speed"));
        Assert.Equal(-5, anchor.Position.Z, 3);

        horse.MoveBackward(false);
        game.Seconds(0.3f);
        Assert.Equal(-3, animator.Number("Speed"));
        horse.MoveForward(false);
        game.Seconds(0.75f);
        Assert.Equal((0, true), (animator.Number("Speed"), horse.IsReady));
        Assert.Equal(-5, anchor.Position.Z, 3);
    }

    StableCharacterBehaviour InStable()
    {
        var horse = root.Add<StableCharacterBehaviour>();
        data.Initialize(eCharacterId.LILY);
        horse.Initialize(eCharacterId.LILY, data);
        return horse;
    }

    [Fact]
    public void It_looks_at_the_part_that_was_dressed()
    {
        InStable();
        data.EquippedArmours.Add(eArmourId.LILY_PETAL_BODY);
        data.NotifyObservers(CharacterData.EVENT_DATA_UPDATED);
        Assert.Equal((2, true), (animator.Number("ArmourType"), animator.Flag("EquipArmour")));
    }

    [Fact]
    public void It_opens_its_mouth_for_food_and_chews()
    {
        var horse = InStable();
        horse.OnNotify(new BaseSubject(), "OpenMouth");
        Assert.True(animator.Flag("OpenMouth"));
        horse.OnNotify(new BaseSubject(), "CloseMouth");
        horse.OnNotify(new BaseSubject(), new[] { "MouthChew", "CARROT" });
        Assert.Equal((false, true), (animator.Flag("OpenMouth"), animator.Flag("MouthChew")));

        var crumbs = root.Find<Particles>()!;
        Assert.Equal("Bip001 MouthEdgeRight", crumbs.Node.Parent!.Name);
        game.Seconds(0.05f);
        Assert.False(crumbs.IsPlaying);
        game.Seconds(0.1f);
        Assert.True(crumbs.IsPlaying);
    }

    [Fact]
    public void A_bought_piece_appears_even_without_smoke()
    {
        bool isDone = false;
        InStable().OnItemUnlocked(eArmourId.LILY_PETAL_HEAD.Value, () => isDone = true);
        Assert.True(isDone);
    }

    [Fact]
    public void Once_it_sets_off_neither_a_hand_nor_a_jewel_stops_it()
    {
        animator.Machine!.State("SetOff", new Clip("SetOff", 1, false)).State("Greet", new Clip("Greet", 1, false)).Link("*", "Greet", "EquipArmour", 0);
        var horse = InStable();
        horse.SetOff();
        game.Seconds(0.3f);
        horse.Greet();
        data.EquippedArmours.Add(eArmourId.LILY_PETAL_BODY);
        data.NotifyObservers(CharacterData.EVENT_DATA_UPDATED);
        game.Seconds(0.3f);
        Assert.True(animator.Now().Is("SetOff"));
    }
}
