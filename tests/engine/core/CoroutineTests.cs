using System.Collections;

namespace Velmora.Tests.Engine;

// Where coroutines resume and when they end.
public sealed class CoroutineTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Runner runner = new Node("runner").Add<Runner>();
    readonly List<string> lines = [];

    public void Dispose() => game.Dispose();

    sealed class Runner : Component
    {
        public Action? Late;
        protected override void OnLateFrame() => Late?.Invoke();
    }

    void Note(string what) => lines.Add($"{what}@{Time.Frame}");

    IEnumerator Steps(params object?[] waits)
    {
        Note("start");
        foreach (object? wait in waits)
        {
            yield return wait;
            Note("next");
        }
    }

    [Fact]
    public void A_coroutine_starts_at_once_and_never_resumes_in_the_frame_of_its_yield()
    {
        runner.Run(Steps(null, Wait.Seconds(0), Wait.Seconds(0.05f)));
        runner.Late = () => { runner.Run(Steps((object?)null)); runner.Late = null; };
        game.Frame(6);
        Assert.Equal("start@0 next@1 start@1 next@2 next@2 next@5", string.Join(" ", lines));
    }

    [Fact]
    public void Finished_waits_cost_no_frame_unless_they_repeat()
    {
        var over = runner.Run(Steps());
        Assert.True(over.IsOver);
        lines.Clear();
        runner.Run(Steps(over, Steps(over)));
        Assert.Equal("start@0 next@0 start@0 next@0 next@0", string.Join(" ", lines));
        lines.Clear();
        runner.Run(Steps(over, over, null));
        Assert.Equal("start@0 next@0", string.Join(" ", lines));
        game.Frame(2);
        Assert.Equal("start@0 next@0 next@1 next@2", string.Join(" ", lines));
    }

    [Fact]
    public void A_reused_wait_starts_over_and_the_end_of_a_frame_is_a_step_of_its_own()
    {
        object pause = Wait.Seconds(0.1f);
        runner.Run(Steps(pause, pause));
        game.Frame(12);
        Assert.Equal("start@0 next@6 next@12", string.Join(" ", lines));
        lines.Clear();
        runner.Late = () => Note("late");
        runner.Run(Steps(Wait.EndOfFrame, Wait.EndOfFrame));
        game.Frame(2);
        Assert.Equal("start@12 late@13 next@13 late@14 next@14", string.Join(" ", lines));
    }

    [Fact]
    public void Stopped_and_failed_coroutines_are_over_and_release_their_waiters()
    {
        IEnumerator Fails() { yield return null; throw new InvalidOperationException("on purpose"); }
        Coroutine? self = null;
        IEnumerator StopsItself() { yield return null; self!.Stop(); Note("finishes"); yield return null; Note("never"); }
        runner.Run(Steps(runner.Run(Fails())));
        self = runner.Run(StopsItself());
        game.Frame(3);
        Assert.Equal("start@0 next@1 finishes@1", string.Join(" ", lines));
        Assert.Single(game.Errors);
    }

    [Fact]
    public void Coroutines_survive_disabling_and_end_with_deactivation()
    {
        var routine = runner.Run(Steps(null, null, null, null));
        runner.Enabled = false;
        game.Frame();
        Assert.False(routine.IsOver);
        runner.Node.Active = false;
        Assert.True(routine.IsOver);
        Assert.True(runner.Run(Steps()).IsOver);
        Assert.Equal("start@0 next@1", string.Join(" ", lines));
        Assert.Contains("not active", Assert.Single(game.Errors));
    }
}
