using System.Numerics;
using Engine;
using Vorel.Patterns.Observer;
using Vorel.Pausing;
using Vorel.UI.Components;

namespace Velmora.Tests.Game;

/// Small components that scenes attach to nodes, mostly to animate them.
public sealed class SmallPartsTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    static MeshRenderer CreateQuad(string name = "Thing")
    {
        var it = new Node(name).Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!));
        return it;
    }

    [Fact]
    public void Simple_animations_swing_rotate_and_scale()
    {
        var swing = new Node("Swing") { Position = new(5, 0, 0) }.Add<SinUpdate>();
        (swing.m_Amplitude, swing.m_Frequency) = (new(2, 0, 0), new(MathF.PI / 2, 1, 1));
        var turn = new Node("Turn").Add<RotateUpdate>();
        turn.m_TurnSpeed = new(0, 0, 90);
        var wheel = new Node("Wheel").Add<ApplyConstantRotation>();
        (wheel.m_RotationAxis, wheel.m_Speed) = (ApplyConstantRotation.eAxis.y, 30);
        var grown = new Node("Grown").Add<Scaler>();
        (grown.m_TargetXScale, grown.m_TargetYScale) = (3, 5);
        game.Frame();
        grown.StartScale(0.5f);
        game.Seconds(1);
        Assert.Equal(7, swing.Node.Position.X, 0.05f);
        Assert.Equal(90, turn.Node.LocalAngles.Z, 2f);
        Assert.Equal(30, wheel.Node.LocalAngles.Y, 1f);
        Assert.Equal(new Vector3(3, 5, 1), grown.Node.LocalScale);

        PauseManager.Instance.Pause();
        float before = wheel.Node.LocalAngles.Y;
        game.Seconds(0.5f);
        Assert.Equal(before, wheel.Node.LocalAngles.Y);
    }

    [Fact]
    public void Letters_crossfade_and_highlighted_nodes_are_in_front_of_the_overlay()
    {
        var letter = new Node("Letter") { Active = false }.Add<ScoreboardFontCharacter>();
        (letter.m_TextMesh1, letter.m_TextMesh2) = (new Node("Old", letter.Node).Add<WorldText>(), new Node("New", letter.Node).Add<WorldText>());
        letter.Node.Active = true;
        letter.SetCharacter("3", immediate: true, null);
        int done = 0;
        letter.SetCharacter("4", immediate: false, () => done++);
        var highlighted = new Node("Chosen") { Position = new(0, 0, 7) };
        var overlay = new Node("Dark") { Active = false }.Add<HighLightOverlay>();
        overlay.m_Overlay = CreateQuad("Sheet");
        overlay.m_HighlightItems = [highlighted];
        overlay.Node.Active = true;
        overlay.BeginHighLight(() => done++);
        game.Seconds(1.2f);
        Assert.Equal((2, "4", false), (done, letter.m_TextMesh1.Text, letter.m_TextMesh2.Node.Active));
        Assert.True(overlay.m_Overlay.Node.Active && highlighted.Position.Z < overlay.m_OverlayDepth);
        overlay.RemoveHighLight(immediate: true, null);
        Assert.Equal((7, false), (highlighted.Position.Z, overlay.m_Overlay.Node.Active));
    }

    sealed class Listener : Observer
    {
        public object? LastArgs;
        public override void OnNotify(ISubject subject, object args) => LastArgs = args;
    }

    [Fact]
    public void Animated_values_reach_materials_and_listeners()
    {
        var (one, two) = (CreateQuad("One"), CreateQuad("Two"));
        var colorAnimation = new Node("Ink").Add<ColorAnimation>();
        (colorAnimation.m_Renderer, colorAnimation.m_Renderers, colorAnimation.m_Color) = (one, [two], new(0.2f, 0.4f, 0.6f));
        game.Frame();
        Assert.All([one, two], it => Assert.Equal(colorAnimation.m_Color, it.Material.GetColor("_Color")));

        var eventTrigger = new Node("Bell").Add<AnimationEventTrigger>();
        var listener = new Node("Ear").Add<Listener>();
        eventTrigger.RegisterObserver(listener);
        eventTrigger.ID = 7;
        eventTrigger.OnAnimationEvent();
        Assert.Equal(7, listener.LastArgs);
    }

    /// One sweep across the object every ten seconds.
    [Fact]
    public void A_shine_sweeps_over_an_object_from_time_to_time()
    {
        var quad = CreateQuad();
        quad.Node.LocalScale = new(100, 100, 1);
        var sheenNode = new Node("Light") { Active = false };
        var sheen = sheenNode.Add<SheenAnimation>();
        (sheen.m_Mesh, sheen.m_ParentTransform, sheen.m_Speed) = (quad, quad.Node, 0.002f);
        sheenNode.Active = true;
        game.Seconds(9.5f);
        float restX = sheen.Node.Position.X;
        game.Seconds(0.7f);
        Assert.True(sheen.Node.Position.X < restX);
        game.Seconds(3);
        Assert.Equal(restX, sheen.Node.Position.X, 0.1f);
    }

    [Fact]
    public void Finished_particles_are_destroyed_and_a_pause_stops_them()
    {
        Particles Sparks(string name)
        {
            var it = new Node(name).Add<Particles>();
            (it.Loops, it.Duration, it.Lifetime, it.EmissionRate, it.MaxParticles) = (false, 0.2f, 0.2f, 50, 20);
            return it;
        }
        var once = Sparks("Once");
        once.Node.Add<OneShotParticles>();
        once.Play();
        var pausable = Sparks("Held");
        pausable.Loops = true;
        pausable.Node.Add<PausableParticleSystem>();
        pausable.Play();
        game.Seconds(0.1f);
        PauseManager.Instance.Pause();
        int before = pausable.Count;
        game.Seconds(1);
        Assert.Equal(before, pausable.Count);
        PauseManager.Instance.Resume();
        game.Seconds(1);
        Assert.NotEqual(0, pausable.Count);
        Assert.Null(Node.FindByName("Once"));
    }

    [Fact]
    public void A_pressed_button_swells_and_springs_back()
    {
        var button = new Node("Button") { LocalScale = new(2) }.Add<UIButton>();
        var effect = button.Node.Add<UIButtonScaleEffect>();
        effect.m_DownScale = new(1.5f);
        game.Frame();
        button.OnButtonDown();
        Assert.Equal(new Vector3(3), button.Node.LocalScale);
        button.OnButtonCancel();
        Assert.Equal(new Vector3(2), button.Node.LocalScale);
    }

    [Fact]
    public void Masks_pass_their_limits_to_the_shader()
    {
        var (high, low) = (new Node("High") { Position = new(0, 7, 0) }, new Node("Low") { Position = new(0, -3, 0) });
        var clip = new Node("Clip").Add<ClipHeight>();
        (clip.m_TopClipTransform, clip.m_BottomClipTransform) = (high, low);
        var quad = CreateQuad();
        clip.SetTargetObject(quad.Node);
        var wide = new Node("Wide").Add<ClipWidth>();
        wide.m_LeftClipTransform = new("Left") { Position = new(-9, 0, 0) };
        wide.SetTargetObject(quad.Node);
        game.Frame();
        Assert.Equal((7, -3, -9, ClipWidth.DEFAULT_RIGHT_LIMIT),
            (quad.Material.GetFloat("_PositionTop"), quad.Material.GetFloat("_PositionBottom"), quad.Material.GetFloat("_PositionLeft"),
                quad.Material.GetFloat("_PositionRight")));
    }

    [Fact]
    public void Nodes_can_be_anchored_to_the_edges_of_others()
    {
        var sheet = CreateQuad("Sheet");
        sheet.Node.LocalScale = new(10, 4, 1);
        var corner = new Node("Corner").Add<AutoPositionToRenderer>();
        (corner.m_Reference, corner.m_Anchor, corner.m_HardOffset) = (sheet, AutoPositionToRenderer.ePosition.UPPER_LEFT, new(1, 0, 0));
        game.Frame(2);
        Assert.Equal(new Vector3(-4, 2, 0), corner.Node.Position);
        Assert.Null(corner.Node.Get<AutoPositionToRenderer>());
    }

    [Fact]
    public void Random_choices_follow_their_weights()
    {
        WeightedValue<string>[] values = [new(0, "never"), new(3, "often"), new(1, "seldom")];
        var drawn = Enumerable.Range(0, 2000).Select(_ => WeightedValue<string>.ChooseByRandom(values).Value).CountBy(it => it).ToDictionary();
        Assert.False(drawn.ContainsKey("never"));
        Assert.InRange(drawn["often"] / (float)drawn["seldom"], 2.4f, 3.7f);
    }
}
