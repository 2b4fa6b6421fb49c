using System.Numerics;
using Engine;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Game;

/// The horse on the carousel and in its stable, made of bare nodes.
public sealed class CarouselAndStableHorseTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = [new Effects()]);
    readonly Node root = new("Lily");
    readonly Animator animator;
    readonly CharacterData data = new();

    sealed class Effects : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddTemplate(StableCharacterBehaviour.FOOD_PARTICLE_PATH, () =>
            {
                var crumbs = new Node("Crumbs").Add<Particles>();
                (crumbs.PlaysAtStart, crumbs.Loops) = (false, false);
                return crumbs.Node;
            });
            registry.AddTemplate(CharacterBrushTrail.RESOURCE_PATH_BRUSH_TRAIL + "/DefaultBrushTrail", () =>
            {
                var trail = new Node("Trail").Add<BrushTrail>().Node;
                trail.Add<Particles>().Velocity = new(0, 0, -3);
                return trail;
            });
        }
    }

    public CarouselAndStableHorseTests()
    {
        new Node("Bip001 MouthEdgeRight", new Node("Bip001 Head", new Node("Root", root)));
        animator = root.Add<Animator>();
        animator.StateMachine = new StateMachine().AddFloat("Speed").AddFloat("Happiness")
            .AddInteger("ArmourType").AddBool("OpenMouth").AddTrigger("EquipArmour").AddTrigger("Reaction02").AddTrigger("MouthChew")
            .AddState("Idle", new AnimationClip("Idle", 1, true)).AddState("Chew", new AnimationClip("Chew", 1, false))
            .AddTransition("Idle", "Chew", "MouthChew", 0).AddBehaviour<MouthChewAnimationTimerEvent>("Chew");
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
    public void It_stands_where_the_other_camera_sees_its_anchor()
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
        Assert.Equal(3, animator.GetFloat("Speed"));
        game.Seconds(0.45f);
        Assert.Equal(3, animator.GetFloat("Speed"));
        game.Seconds(0.3f);
        Assert.Equal(0, animator.GetFloat("Speed"));
        Assert.Equal(-5, anchor.Position.Z, 3);

        horse.MoveBackward(false);
        game.Seconds(0.3f);
        Assert.Equal(-3, animator.GetFloat("Speed"));
        horse.MoveForward(false);
        game.Seconds(0.75f);
        Assert.Equal((0, true), (animator.GetFloat("Speed"), horse.IsReady));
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
        Assert.Equal((2, true), (animator.GetFloat("ArmourType"), animator.GetBool("EquipArmour")));
    }

    [Fact]
    public void It_opens_its_mouth_for_food_and_chews()
    {
        var horse = InStable();
        horse.OnNotify(new BaseSubject(), "OpenMouth");
        Assert.True(animator.GetBool("OpenMouth"));
        horse.OnNotify(new BaseSubject(), "CloseMouth");
        horse.OnNotify(new BaseSubject(), new[] { "MouthChew", "CARROT" });
        Assert.Equal((false, true), (animator.GetBool("OpenMouth"), animator.GetBool("MouthChew")));

        var crumbs = root.Find<Particles>()!;
        Assert.Equal("Bip001 MouthEdgeRight", crumbs.Node.Parent!.Name);
        game.Seconds(0.05f);
        Assert.False(crumbs.IsPlaying);
        game.Seconds(0.1f);
        Assert.True(crumbs.IsPlaying);
    }

    [Fact]
    public void Its_sparkles_float_around_it_for_the_camera_that_sees_it()
    {
        var trail = new Node("Components", root).Add<StableCharacterBrushTrail>();
        (trail.m_TrailParentTransform, trail.m_VisibilityTiers) = ("Root", [new(0, 1)]);
        root.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        InStable();
        var sparkles = root.Find<BrushTrail>()!.Node.Get<Particles>()!;
        Assert.Equal((root.Layer, Vector3.Zero), (sparkles.Node.Layer, sparkles.Velocity));
        StableDataManager.Instance.DecreaseCleanliness(eCharacterId.LILY, eBodyPartId.HEAD, 0.5f);
        data.Update(eCharacterId.LILY, true);
        game.Frame();
        Assert.True(sparkles.Exists, "While the horse is brushed, new sparkles in each frame would never be seen.");
    }

    [Fact]
    public void Bought_armour_appears_even_without_a_smoke_effect()
    {
        bool isDone = false;
        InStable().OnItemUnlocked(eArmourId.LILY_PETAL_HEAD.Value, () => isDone = true);
        Assert.True(isDone);
    }

    [Fact]
    public void Setting_off_is_not_interrupted_by_touches_or_new_armour()
    {
        animator.StateMachine!.AddState("SetOff", new AnimationClip("SetOff", 1, false)).AddState("Greet", new AnimationClip("Greet", 1, false))
            .AddTransition("*", "Greet", "EquipArmour", 0);
        var horse = InStable();
        horse.StartLeaving();
        game.Seconds(0.3f);
        horse.Greet();
        data.EquippedArmours.Add(eArmourId.LILY_PETAL_BODY);
        data.NotifyObservers(CharacterData.EVENT_DATA_UPDATED);
        game.Seconds(0.3f);
        Assert.True(animator.GetState().Is("SetOff"));
    }
}
