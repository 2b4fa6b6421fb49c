namespace Velmora.Tests.Engine;

public class HeadlessTests
{
    /// Disposing the game at the end of a failed test reports the errors that were logged. That must not replace the test's own exception.
    [Fact]
    public void Logged_errors_do_not_hide_why_a_test_failed()
    {
        var exception = Assert.Throws<InvalidOperationException>(static () =>
        {
            using var game = Headless.Start();
            game.Frame();
            Log.Error("something went wrong");
            Assert.Equal("expected", "found");
        });
        Assert.Contains("something went wrong", exception.Message);
        Assert.Contains("expected", exception.InnerException?.Message);
    }

    /// In one long step a horse would pass through obstacles on its road.
    [Fact]
    public void After_a_hitch_the_game_continues_with_a_short_step()
    {
        using var game = Headless.Start(o => o.FixedStep = 0);
        game.Frame();
        Thread.Sleep(300);
        game.Frame();
        Assert.InRange(Time.Delta, 0.01f, 0.1f);
    }

    [Fact]
    public void The_slowest_request_of_a_living_object_sets_the_time_scale()
    {
        using var game = Headless.Start();
        var (one, other) = (new Node("One").Add<MeshRenderer>(), new Node("Other").Add<MeshRenderer>());
        Time.Slow(one, 0.5f);
        Time.Slow(other, 0.2f);
        Assert.Equal(0.2f, Time.Scale);
        EngineObject.Destroy(other.Node);
        game.Frame(2);
        Assert.Equal(0.5f, Time.Scale);
        Time.Slow(one, 1);
        Assert.Equal(1, Time.Scale);
    }
}
