using System.Numerics;
using Engine;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

/// Components that make things pulse, float, bounce and sweep.
public sealed class MotionTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node node = new("Thing") { LocalScale = new(2, 2, 2), LocalPosition = new(1, 1, 1) };

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_pulse_oscillates_between_its_scales_and_counts()
    {
        var pulse = node.Add<Pulse>();
        pulse.m_ScaleX = false;
        pulse.Speed = 10;
        int done = 0;
        pulse.IsEnabled = true;
        game.Seconds(0.3f);
        pulse.CountedPulse(2, () => done++);
        Assert.InRange(node.LocalScale.Y, 2 * 1.05f, 2 * 1.09f);       // starts in the middle, growing
        float min = 9, max = 0;
        for (int i = 0; i < 70; i++)
        {
            game.Frame();
            (min, max) = (MathF.Min(min, node.LocalScale.Y), MathF.Max(max, node.LocalScale.Y));
        }
        Assert.Equal((0, 2f), (done, node.LocalScale.X));
        Assert.InRange(min, 1.8f, 1.82f);
        Assert.InRange(max, 2.38f, 2.4f);
        game.Seconds(0.2f);
        Assert.Equal((1, true), (done, pulse.IsEnabled));      // two pulses of 2 pi at ten radians per second

        Vorel.Pausing.PauseManager.Instance.Pause();
        var still = node.LocalScale;
        game.Frame(5);
        Assert.Equal(still, node.LocalScale);
    }

    [Fact]
    public void A_hovering_object_returns_to_its_original_position()
    {
        var hover = node.Add<Hover>();
        node.LocalPosition = new(5, 5, 5);
        hover.IsHovering = true;
        game.Seconds(1);
        Assert.InRange(Vector3.Distance(node.LocalPosition, new(5, 5, 5)), 0.01f, 0.1f);
        hover.IsHovering = false;
        Assert.Equal(new Vector3(1, 1, 1), node.LocalPosition);
    }

    [Fact]
    public void A_bounce_goes_through_its_steps_to_its_end()
    {
        var bounce = new Node("Bouncer").Add<BouncyScale>();
        bounce.m_ItemToScale = node;
        bounce.m_StartScale = default;
        bounce.m_EndScale = Vector3.One;
        bounce.m_TimeBounceToEnd = 0.1f;
        bounce.m_BounceValues = [new() { Scale = new(1.5f, 1.5f, 0), TimeToBounce = 0.1f }, new() { Scale = new(0.8f, 0.8f, 0), TimeToBounce = 0.1f }];
        int done = 0;
        bounce.Initialize(true);
        Assert.Equal(new Vector3(0, 0, 1), node.LocalScale);
        bounce.StartBounce(() => done++);
        game.Seconds(0.11f);
        Assert.InRange(node.LocalScale.X, 1.3f, 1.5f);
        game.Seconds(0.4f);
        Assert.Equal((Vector3.One, 1), (node.LocalScale, done));
    }

    [Fact]
    public void Rocks_shine_one_after_another()
    {
        var rock = new Node("Rock").Add<MeshRenderer>();
        rock.Mesh = Mesh.Quad;
        var control = new Node("Control").Add<RockShineController>();
        (control.m_MinTime, control.m_MaxTime) = (0.1f, 0.1f);
        for (int i = 0; i < 3; i++)
        {
            var shine = new Node("Shine") { Active = false };
            var sheen = shine.Add<RockSheenAnimation>();
            sheen.m_Mesh = rock;
            sheen.m_ParentTransform = rock.Node;
            sheen.m_Speed = 0.02f;
            shine.Active = true;
            control.m_Shines.Add(sheen);
        }
        var order = new List<int>();
        for (int frame = 0; frame < 600 * 2; frame++)
        {
            float[] before = control.m_Shines.Select(it => it.Node.Position.X).ToArray();
            game.Frame();
            int[] moving = Enumerable.Range(0, 3).Where(i => control.m_Shines[i].Node.Position.X < before[i]).ToArray();
            Assert.True(moving.Length <= 1, "two move at once");
            if (moving.Length == 1 && (order.Count == 0 || order[^1] != moving[0])) order.Add(moving[0]);
        }
        Assert.Equal([0, 1, 2, 0], order.Take(4));
    }

    [Fact]
    public void Particles_reach_their_target_at_the_end_of_their_lifetime()
    {
        var sparks = node.Add<Particles>();
        sparks.MaxParticles = 10;
        sparks.Lifetime = 0.5f;
        sparks.StartSpeed = 3;
        sparks.InWorldSpace = true;
        sparks.PlaysAtStart = false;
        sparks.EmissionRate = 0;
        var steered = node.Add<SteeredParticles>();
        int first = 0, each = 0, all = 0;
        steered.Initialize(new(10, 0, 0), true, _ => first++, _ => each++, args => all += (int)args[0], 7);
        steered.Emit(new(0, 5, 0), 5);
        game.Seconds(0.45f);
        Assert.Equal((5, 1, 0, 0), (sparks.Count, first, each, all));
        foreach (ref var spark in sparks.Live) Assert.InRange(Vector3.Distance(spark.Position, new(10, 0, 0)), 0, 0.5f);
        game.Seconds(0.2f);
        Assert.Equal((1, 5, 7, false, false), (first, each, all, steered.IsPlayingEffect, node.Active));

        steered.Emit(default, 2);      // the next burst works like the first one
        game.Seconds(0.7f);
        Assert.Equal((2, 7, 14), (first, each, all));

        steered.Emit(default, 1);      // paused before it has been visible
        PauseManager.Instance.Pause();
        game.Seconds(1);
        PauseManager.Instance.Resume();
        game.Frame();
        Assert.Equal((8, 21), (each, all));

        first = 0;
        sparks.Lifetime = 0.01f;       // shorter than a frame
        steered.Emit(default, 1);
        game.Frame(2);
        Assert.Equal(1, first);
    }
}
