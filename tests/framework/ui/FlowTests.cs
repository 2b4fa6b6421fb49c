using Engine;
using Vorel.Analytics;
using Vorel.Flow;
using Vorel.Platforms;
using Vorel.TouchInput;

namespace Velmora.Tests.Framework.Ui;

public class FlowTests
{
    [Fact]
    public void A_popup_takes_the_focus_and_gives_it_back()
    {
        using var fixture = new FlowFixture();
        Assert.Equal("Home.loaded Home.open", RecordingView.Take());

        Assert.True(fixture.Go("ASK"));
        Assert.Equal("Home.lose Prompt.loaded Prompt.open", RecordingView.Take());
        Assert.Equal(-4, fixture.Top.Node.LocalPosition.Z);
        Assert.Equal(-3, Node.FindByName("Overlay(Clone)")!.LocalPosition.Z);

        Assert.True(fixture.Go("TELL"));
        Assert.Equal(-5, fixture.Top.Node.LocalPosition.Z);
        Assert.Equal(-4, Node.FindByName("Overlay(Clone)")!.LocalPosition.Z);

        fixture.Go("CLOSE");
        fixture.Go("CLOSE");
        Assert.Equal("Prompt.lose Note.loaded Note.open Note.close Prompt.gain Note.gone Prompt.close Home.gain Prompt.gone", RecordingView.Take());
        Assert.Null(Node.FindByName("Overlay(Clone)"));
        Assert.Equal("HOME", fixture.ViewKeys);
    }

    [Fact]
    public void A_loading_screen_hides_the_transition_and_the_new_view_opens_after_it()
    {
        using var fixture = new FlowFixture();
        fixture.Go("ASK");
        RecordingView.Take();

        fixture.Flow.TriggerAction("RIDE", new() { ["HORSE"] = 7, ["ACTION"] = "mine" });
        Assert.False(TouchManager.Instance.IsHandlingTouches);
        fixture.Game.Until(() => RecordingView.Lines.Contains("Ride.loaded"));
        Assert.Equal(-75, fixture.Flow.LoadingScreen!.Node.LocalPosition.Z);
        Assert.DoesNotContain("Ride.open", RecordingView.Lines);
        fixture.RunUntilIdle();

        Assert.Equal("Home.close Prompt.close Prompt.gone Home.gone Ride.loaded Ride.open", RecordingView.Take());
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.False(fixture.Flow.LoadingScreen.Node.Active);
        Assert.Equal(("PROMPT", 7, 1.5f, "mine"),
            (fixture.Top.GetParameter("FROM"), fixture.Top.GetParameter("HORSE"), fixture.Top.GetParameter("SPEED"), fixture.Top.GetParameter("ACTION")));
        Assert.Equal(("PROMPT", "RIDE"), (fixture.Top.FromViewKey, fixture.Top.FromActionKey));

        var before = fixture.Top;
        fixture.Go("RIDE");
        Assert.Equal("Ride.handle", RecordingView.Take());
        fixture.Go("AGAIN");
        Assert.Equal("Ride.close Ride.gone Ride.loaded Ride.open", RecordingView.Take());
        Assert.NotSame(before, fixture.Top);
        Assert.Equal("RIDE", fixture.ViewKeys);
    }

    [Fact]
    public void A_plain_action_over_a_popup_replaces_both_without_closing_sequences()
    {
        using var fixture = new FlowFixture();
        fixture.Go("ASK");
        RecordingView.Take();
        fixture.Go("PLAIN");
        string phases = RecordingView.Take();
        Assert.DoesNotContain("close", phases);
        Assert.EndsWith("gone", phases);
        Assert.Equal("RIDE", fixture.ViewKeys);
    }

    [Fact]
    public void The_back_key_closes_popups_goes_home_and_asks_before_leaving()
    {
        using var fixture = new FlowFixture();
        var dialog = new FakeDialog();
        fixture.Flow.AppQuitConfirmationDialog = dialog;

        fixture.Go("RIDE");
        fixture.Go("ASK");
        fixture.Game.Press(Keys.Escape);                            // ignored: too soon after the popup opened to be meant for it
        fixture.RunUntilIdle();
        Assert.Equal("PROMPT", fixture.Flow.CurrentView!.Key);
        PressEscape("RIDE");

        int handledCount = 0;
        fixture.Flow.BackButtonReleased += () => handledCount++;
        PressEscape("RIDE");
        Assert.Equal(1, handledCount);

        fixture.Flow.ClearBackButtonAction();
        fixture.Game.Press(Keys.Escape);                            // pressed twice: the page that the first press opened stays
        fixture.RunUntilIdle();
        Assert.Equal("RIDE", fixture.Flow.CurrentView!.Key);
        PressEscape("HOME");
        fixture.Game.Press(Keys.Escape);                            // still meant for the previous view
        Assert.Equal(0, dialog.ShowCount);
        PressEscape("HOME");
        Assert.Equal(1, dialog.ShowCount);

        void PressEscape(string expectedKey)
        {
            fixture.Game.Seconds(1);
            fixture.Game.Press(Keys.Escape);
            fixture.RunUntilIdle();
            Assert.Equal(expectedKey, fixture.Flow.CurrentView!.Key);
        }
    }

    [Fact]
    public void A_back_key_that_opened_a_view_does_not_close_it_on_release()
    {
        using var fixture = new FlowFixture();
        var dialog = new FakeDialog();
        fixture.Flow.AppQuitConfirmationDialog = dialog;
        fixture.Go("RIDE");
        fixture.Game.Seconds(1);
        Node.FindEverywhere<BackButton>().First().Pressed += () => fixture.Flow.TriggerAction("HOME");
        fixture.Game.Press(Keys.Escape, 2);
        fixture.RunUntilIdle();
        Assert.Equal(("HOME", 0), (fixture.Flow.CurrentView!.Key, dialog.ShowCount));
    }

    sealed class FakeDialog : IConfirmationDialog
    {
        public int ShowCount;
        public void Show() => ShowCount++;
    }

    [Fact]
    public void While_a_view_opens_other_actions_are_dropped_and_queued_ones_wait()
    {
        using var fixture = new FlowFixture();
        RecordingView.Delay = phase => phase == "lose" ? 0.5f : 0;
        Assert.True(fixture.Flow.TriggerAction("ASK"));
        Assert.False(fixture.Flow.TriggerAction("RIDE"));
        Assert.False(fixture.Flow.TriggerAction("TELL"));
        fixture.RunUntilIdle();
        Assert.Equal("NOTE", fixture.Flow.CurrentView!.Key);
        Assert.Equal("HOME PROMPT NOTE", fixture.ViewKeys);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    public void A_queued_action_runs_after_another_view_has_opened(float delay)
    {
        using var fixture = new FlowFixture();
        RecordingView.Delay = phase => phase == "open" ? 0.5f : 0;
        Assert.True(fixture.Flow.TriggerAction("ASK"));
        fixture.Game.Seconds(delay);
        Assert.False(fixture.Flow.TriggerAction("TELL"));
        fixture.RunUntilIdle();
        fixture.Game.Seconds(1);
        Assert.Equal("HOME PROMPT NOTE", fixture.ViewKeys);
    }

    // The player must always be able to go on, and callbacks that wait for the end of the transition must run.
    [Theory]
    [InlineData("NOWHERE", "", "HOME")]
    [InlineData("LOST_POPUP", "", "HOME")]
    [InlineData("ASK", "Prompt.loaded", "PROMPT")]
    [InlineData("ASK", "Prompt.open", "PROMPT")]
    [InlineData("ASK", "Home.lose", "PROMPT")]
    [InlineData("RIDE", "Home.close", "RIDE")]
    public void A_missing_scene_or_a_failing_view_does_not_stop_the_flow(string action, string failingPhase, string expectedKey)
    {
        using var fixture = new FlowFixture();
        RecordingView.FailingPhase = failingPhase;
        bool isDone = false;
        Assert.True(fixture.Flow.TriggerAction(action, null, () => isDone = true));
        fixture.RunUntilIdle();
        RecordingView.FailingPhase = "";

        Assert.NotEmpty(fixture.Game.Errors);
        Assert.True(isDone);
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.Equal(expectedKey, fixture.Flow.CurrentView!.Key);
        Assert.True(fixture.Go("HOME"));
        Assert.Equal("HOME", fixture.ViewKeys);
    }

    /// Its animation has failed halfway, or waits for something that comes much too late.
    [Theory]
    [InlineData("lose")]
    [InlineData("open")]
    public void A_view_that_never_completes_a_phase_does_not_block_the_flow(string phase)
    {
        using var fixture = new FlowFixture();
        RecordingView.Delay = it => it == phase ? 25 : 0;
        Assert.True(fixture.Flow.TriggerAction("ASK"));
        fixture.Game.Until(() => !fixture.Flow.IsBusy, timeout: 60);
        RecordingView.Delay = _ => 0;
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        fixture.Game.Seconds(10);

        Assert.DoesNotContain("Prompt.handle", RecordingView.Lines);
        Assert.Equal("PROMPT", fixture.Flow.CurrentView!.Key);
        Assert.True(fixture.Go("HOME"));
        Assert.Equal("HOME", fixture.ViewKeys);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_loading_screen_that_hangs_does_not_block_the_flow(bool isLoaded)
    {
        using var fixture = new FlowFixture();
        Assert.True(fixture.Flow.TriggerAction("RIDE"));
        if (isLoaded) fixture.Game.Until(() => !fixture.Flow.LoadingScreen!.IsBusy);
        fixture.Game.Until(() => fixture.Flow.LoadingScreen!.IsBusy);
        fixture.Flow.LoadingScreen!.StopCoroutines();
        fixture.Game.Until(() => !fixture.Flow.IsBusy, timeout: 60);
        fixture.Game.Frame();
        Assert.Equal("RIDE", fixture.ViewKeys);
        Assert.Empty(Node.FindEverywhere<SlowLoadingScreen>());
        Assert.True(fixture.Go("AGAIN"));
    }

    [Fact]
    public void Invalid_actions_are_rejected()
    {
        using var fixture = new FlowFixture();
        Assert.False(fixture.Go("NO_SUCH_ACTION"));
        Assert.False(fixture.Go("UNKNOWN"));
        Assert.False(fixture.Go("CLOSE"));
        Assert.Equal("HOME", fixture.Flow.CurrentView!.Key);
        Assert.False(fixture.Flow.IsBusy);
    }

    [Fact]
    public void A_redirection_selects_the_view_and_an_invalid_one_changes_nothing()
    {
        using var fixture = new FlowFixture();
        string? targetKey = "NOTE";
        fixture.Flow.RedirectAction += _ => targetKey;
        fixture.Go("ASK");
        Assert.Equal("HOME NOTE", fixture.ViewKeys);

        targetKey = "NO_SUCH_VIEW";
        fixture.Go("RIDE");
        targetKey = "RIDE";
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(fixture.Go("RIDE"));
        Assert.Equal("RIDE", fixture.ViewKeys);
    }

    [Theory]
    [InlineData("ASK", "Prompt CLOSE", "HOME")]
    [InlineData("RIDE", "Ride HOME", "HOME")]
    [InlineData("RIDE", "Ride ASK", "PROMPT")]
    [InlineData("HOME", "Home RIDE", "HOME")]                       // already there, so it is not loaded again
    public void A_view_may_trigger_an_action_as_soon_as_it_is_loaded(string action, string pendingAction, string expectedKey)
    {
        using var fixture = new FlowFixture();
        RecordingView.PendingAction = pendingAction;
        fixture.Go(action);
        RecordingView.PendingAction = "";
        Assert.Equal((expectedKey, ViewStateId.Opened), (fixture.Top.Key, fixture.Top.State));
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(fixture.Go("AGAIN"));
        Assert.Equal("RIDE", fixture.ViewKeys);
    }

    [Fact]
    public void The_telemetry_context_follows_the_views()
    {
        using var fixture = new FlowFixture();
        Assert.Equal("Home.", VorelTelemetry.GetFullContext());
        fixture.Go("ASK");
        Assert.Equal("Home.Prompt.", VorelTelemetry.GetFullContext());
        fixture.Go("RIDE");
        Assert.Equal("Ride.", VorelTelemetry.GetFullContext());
    }

    /// A child with ten fingers: any action at any time, slow views, the back key, short frames in between.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Thousands_of_random_actions_leave_the_flow_intact(int seed)
    {
        using var fixture = new FlowFixture();
        var random = new Random(seed);
        RecordingView.Delay = _ => random.Next(3) * 0.03f;
        string[] actions = ["CLOSE", "HOME", "RIDE", "AGAIN", "PLAIN", "ASK", "TELL", "INSTEAD", "UNKNOWN", "NO_SUCH_ACTION"];
        int completed = 0, started = 0;
        for (int i = 0; i < 4000; i++)
        {
            if (random.Next(5) == 0) fixture.Game.Press(Keys.Escape);
            else
            {
                string action = actions[random.Next(actions.Length)];
                bool isQueued = action == "TELL" && fixture.Flow.IsBusy;
                if (fixture.Flow.TriggerAction(action, null, isQueued ? null : () => completed++)) started++;
            }
            if (random.Next(2) == 0) fixture.Game.Frame(random.Next(8));
        }
        fixture.RunUntilIdle();
        RecordingView.Take();

        Assert.True(started > 100);
        Assert.Equal(started, completed);
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(fixture.Go("HOME"));
        Assert.Equal("HOME", fixture.ViewKeys);
        Assert.Equal(ViewStateId.Opened, fixture.Top.State);
    }
}
