namespace Velmora.Tests.Engine;

public class HeadlessTests
{
    /// The game is shut down on the way out of the test, and complains of errors that it has logged.
    [Fact]
    public void Logged_errors_do_not_hide_why_a_test_failed()
    {
        var told = Assert.Throws<InvalidOperationException>(static () =>
        {
            using var game = Headless.Start();
            game.Frame();
            Log.Error("something went wrong");
            Assert.Equal("expected", "found");
        });
        Assert.Contains("something went wrong", told.Message);
        Assert.Contains("expected", told.InnerException?.Message);
    }

    /// In one long step a horse would go through what lies on its road.
    [Fact]
    public void After_a_hiccup_the_game_goes_on_with_a_short_step()
    {
        using var game = Headless.Start(o => o.FixedStep = 0);
        game.Frame();
        Thread.Sleep(300);
        game.Frame();
        Assert.InRange(Time.Delta, 0.01f, 0.1f);
    }
}
