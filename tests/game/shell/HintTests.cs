using Engine;
using Vorel.Curves;

namespace Velmora.Tests.Game;

/// Hands and an arrow that demonstrate a gesture: once, in the right place, and then they disappear.
public sealed class HintTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    static T Hand<T>() where T : HandHint, new() => new Node(typeof(T).Name).Add<T>();

    /// Returns how far the hand moved to the left and to the right.
    (float left, float right) Watch(HandHint hint, float atMost)
    {
        int done = 0;
        hint.OnDone = () => done++;
        hint.StartHint();
        var hand = hint.Node.Children.First(it => it.Name == "HandHint");
        float left = 0, right = 0;
        game.Until(() =>
        {
            (left, right) = (MathF.Min(left, hand.Position.X), MathF.Max(right, hand.Position.X));
            return done > 0;
        }, atMost);
        game.Seconds(1);
        Assert.Equal((1, false, false), (done, hint.IsPlaying, hand.Active));
        return (left, right);
    }

    [Fact]
    public void The_shake_hint_moves_to_both_sides()
    {
        var (left, right) = Watch(Hand<ShakeHint>(), 3);
        Assert.Equal(-200, left, 1f);
        Assert.Equal(200, right, 1f);
    }

    [Fact]
    public void The_hold_hint_does_not_move() => Assert.Equal((0, 0), Watch(Hand<ClickHoldHint>(), 3));

    [Fact]
    public void The_path_hint_follows_all_its_paths()
    {
        var paths = new Node("Ways");
        foreach (float side in (float[])[-1, 1])
        {
            var path = new Node("Way", paths).Add<BezierPath>();
            path.Points = [default, new(side * 50, 0, 0), new(side * 100, 0, 0), new(side * 150, 0, 0)];
            path.UpdateLength();
        }
        var hint = Hand<MultiPathHint>();
        hint.m_PathsAnchor = paths;
        var (left, right) = Watch(hint, 6);
        Assert.Equal(-150, left, 3f);
        Assert.Equal(150, right, 3f);
    }

    [Fact]
    public void The_flick_hint_appears_after_idle_time()
    {
        var hint = Hand<FlickHandHint>();
        hint.CenteredOffset = default;
        hint.StartHint(new Dictionary<string, object?>
        {
            [FlickHandHint.PARAM_ORIGIN] = new Node("From"), [FlickHandHint.PARAM_TARGET] = new Node("To") { Position = new(500, 0, 0) },
        });
        game.Seconds(hint.DefaultDelay - 0.2f);
        Assert.False(hint.IsPlaying);
        game.Seconds(0.4f);
        Assert.True(hint.IsPlaying);
        Assert.Equal(hint.m_FlickDistance, Watch(hint, 3).right, 1f);
    }

    [Fact]
    public void An_arrow_nudges_twice_and_rests()
    {
        var hint = new Node("Hint").Add<ArrowHint>();
        hint.m_ArrowHint = new Node("Arrow", hint.Node);
        hint.m_BounceOffset = 40;
        hint.StartHint(immediate: true);
        game.Seconds(0.5f);
        Assert.Equal(40, hint.m_ArrowHint.LocalPosition.X, 2f);
        game.Seconds(1.7f);
        Assert.False(hint.m_ArrowHint.Active || hint.IsPlaying);
        game.Seconds(ArrowHint.FTUX_HINT_INACTIVITY_TIME);
        Assert.True(hint.m_ArrowHint.Active && hint.IsPlaying);
        hint.StopHint();
        game.Seconds(4);
        Assert.False(hint.m_ArrowHint.Active);
    }
}
