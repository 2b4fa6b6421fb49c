namespace Velmora.Tests.Engine;

public sealed class TweenTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node node = new("it");
    public void Dispose() => game.Dispose();

    [Fact]
    public void It_starts_from_the_current_value_and_is_over_when_OnComplete_runs()
    {
        Tween? tween = null;
        string log = "";
        tween = Tween.Move(node, new(10, 0, 0), 1).With(Ease.Linear).Delay(0.5f).OnStart(() => log += "b").OnComplete(() => log += tween!.IsOver);
        node.Position = new(2, 0, 0);
        game.Seconds(1);
        Assert.Equal(6, node.Position.X, 0.2f);
        game.Seconds(0.6f);
        Assert.Equal((10, "bTrue"), (node.Position.X, log));
    }

    [Fact]
    public void No_duration_no_distance_or_infinite_speed_ends_in_the_next_frame()
    {
        int done = 0;
        Tween.Move(node, Vector3.One, 0).OnComplete(() => done++);
        Tween.Move(node, Vector3.One, float.PositiveInfinity).AtSpeed().OnComplete(() => done++);
        Tween.Scale(node, Vector3.One, 5).AtSpeed().OnComplete(() => done++);
        Assert.Equal(0, done);
        game.Frame();
        Assert.Equal((3, Vector3.One), (done, node.Position));
    }

    [Fact]
    public void Sequences_repeat_and_a_callback_can_kill_them()
    {
        int steps = 0;
        var sequence = Tween.Sequence(Tween.Scale(node, new(2), 0.1f).OnComplete(() => steps++),
            Tween.Scale(node, new(1), 0.1f).OnComplete(() => steps++)).Repeat(3);
        game.Seconds(0.65f);
        Assert.Equal((6, true, Vector3.One), (steps, sequence.IsOver, node.LocalScale));
        var endless = Tween.Rotate(node, new(0, 360, 0), 0.1f).Repeat(-1).OnUpdate(() => { if (++steps == 30) Tween.KillAll(node); });
        game.Seconds(2);
        Assert.Equal((30, true), (steps, endless.IsOver));
    }

    [Fact]
    public void A_destroyed_owner_ends_it_silently()
    {
        bool wasCompleted = false;
        var tween = Tween.Value(node, () => 0, _ => { }, 1, 0.1f).OnComplete(() => wasCompleted = true);
        EngineObject.Destroy(node);
        game.Seconds(1);
        Assert.Equal((true, false), (tween.IsOver, wasCompleted));
    }

    [Fact]
    public void Punches_and_shakes_return_to_where_they_began()
    {
        node.LocalPosition = new(1, 2, 3);
        float furthest = 0f;
        Tween.Punch(node, new(0.5f), 0.5f, scale: true);
        Tween.Shake(node, 2, 0.5f).OnUpdate(() => furthest = MathF.Max(furthest, Vector3.Distance(node.LocalPosition, new(1, 2, 3))));
        game.Seconds(1);
        Assert.Equal((new Vector3(1, 2, 3), Vector3.One), (node.LocalPosition, node.LocalScale));
        Assert.InRange(furthest, 0.5f, 2);
    }
}
