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
        using var world = new FlowWorld();
        Assert.Equal("Home.loaded Home.open", Page.Take());

        Assert.True(world.Go("ASK"));
        Assert.Equal("Home.lose Prompt.loaded Prompt.open", Page.Take());
        Assert.Equal(-4, world.Top.Node.LocalPosition.Z);
        Assert.Equal(-3, Node.Named("Overlay(Clone)")!.LocalPosition.Z);

        Assert.True(world.Go("TELL"));
        Assert.Equal(-5, world.Top.Node.LocalPosition.Z);
        Assert.Equal(-4, Node.Named("Overlay(Clone)")!.LocalPosition.Z);

        world.Go("CLOSE");
        world.Go("CLOSE");
        Assert.Equal("Prompt.lose Note.loaded Note.open Note.close Prompt.gain Note.gone Prompt.close Home.gain Prompt.gone", Page.Take());
        Assert.Null(Node.Named("Overlay(Clone)"));
        Assert.Equal("HOME", world.Screens);
    }

    [Fact]
    public void A_loading_screen_covers_the_change_and_the_new_screen_opens_after_it()
    {
        using var world = new FlowWorld();
        world.Go("ASK");
        Page.Take();

        world.Flow.TriggerAction("RIDE", new() { ["HORSE"] = 7, ["ACTION"] = "mine" });
        Assert.False(TouchManager.Instance.IsHandlingTouches);
        world.Game.Until(() => Page.Diary.Contains("Ride.loaded"));
        Assert.Equal(-75, world.Flow.LoadingScreen!.Node.LocalPosition.Z);
        Assert.DoesNotContain("Ride.open", Page.Diary);
        world.Rest();

        Assert.Equal("Home.close Prompt.close Prompt.gone Home.gone Ride.loaded Ride.open", Page.Take());
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.False(world.Flow.LoadingScreen.Node.Active);
        Assert.Equal(("PROMPT", 7, 1.5f, "mine"),
            (world.Top.GetParameter("FROM"), world.Top.GetParameter("HORSE"), world.Top.GetParameter("SPEED"), world.Top.GetParameter("ACTION")));
        Assert.Equal(("PROMPT", "RIDE"), (world.Top.FromViewKey, world.Top.FromActionKey));

        var before = world.Top;
        world.Go("RIDE");
        Assert.Equal("Ride.handle", Page.Take());
        world.Go("AGAIN");
        Assert.Equal("Ride.close Ride.gone Ride.loaded Ride.open", Page.Take());
        Assert.NotSame(before, world.Top);
        Assert.Equal("RIDE", world.Screens);
    }

    [Fact]
    public void A_plain_action_over_a_popup_replaces_both_without_their_closing()
    {
        using var world = new FlowWorld();
        world.Go("ASK");
        Page.Take();
        world.Go("PLAIN");
        string phases = Page.Take();
        Assert.DoesNotContain("close", phases);
        Assert.EndsWith("gone", phases);
        Assert.Equal("RIDE", world.Screens);
    }

    [Fact]
    public void The_back_key_closes_popups_goes_home_and_asks_before_leaving()
    {
        using var world = new FlowWorld();
        var quit = new Asked();
        world.Flow.AppQuitConfirmationDialog = quit;

        world.Go("RIDE");
        world.Go("ASK");
        world.Game.Press(Keys.Escape);                              // nobody can mean what has only just come
        world.Rest();
        Assert.Equal("PROMPT", world.Flow.CurrentView!.Key);
        Escape("RIDE");

        int heard = 0;
        world.Flow.BackButtonReleased += () => heard++;
        Escape("RIDE");
        Assert.Equal(1, heard);

        world.Flow.ClearBackButtonAction();
        world.Game.Press(Keys.Escape);                              // pressed twice: what the first press brought stays
        world.Rest();
        Assert.Equal("RIDE", world.Flow.CurrentView!.Key);
        Escape("HOME");
        world.Game.Press(Keys.Escape);                              // still meant for the screen before
        Assert.Equal(0, quit.Times);
        Escape("HOME");
        Assert.Equal(1, quit.Times);

        void Escape(string to)
        {
            world.Game.Seconds(1);
            world.Game.Press(Keys.Escape);
            world.Rest();
            Assert.Equal(to, world.Flow.CurrentView!.Key);
        }
    }

    [Fact]
    public void A_back_key_that_led_to_a_screen_does_not_leave_it_on_its_way_up()
    {
        using var world = new FlowWorld();
        var quit = new Asked();
        world.Flow.AppQuitConfirmationDialog = quit;
        world.Go("RIDE");
        world.Game.Seconds(1);
        Node.Everywhere<BackButton>().First().Pressed += () => world.Flow.TriggerAction("HOME");
        world.Game.Press(Keys.Escape, 2);
        world.Rest();
        Assert.Equal(("HOME", 0), (world.Flow.CurrentView!.Key, quit.Times));
    }

    sealed class Asked : IConfirmationDialog
    {
        public int Times;
        public void Show() => Times++;
    }

    [Fact]
    public void While_a_screen_opens_other_actions_are_dropped_and_queued_ones_wait()
    {
        using var world = new FlowWorld();
        Page.Delay = phase => phase == "lose" ? 0.5f : 0;
        Assert.True(world.Flow.TriggerAction("ASK"));
        Assert.False(world.Flow.TriggerAction("RIDE"));
        Assert.False(world.Flow.TriggerAction("TELL"));
        world.Rest();
        Assert.Equal("NOTE", world.Flow.CurrentView!.Key);
        Assert.Equal("HOME PROMPT NOTE", world.Screens);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    public void A_postponed_action_outlives_the_opening_of_another_screen(float after)
    {
        using var world = new FlowWorld();
        Page.Delay = phase => phase == "open" ? 0.5f : 0;
        Assert.True(world.Flow.TriggerAction("ASK"));
        world.Game.Seconds(after);
        Assert.False(world.Flow.TriggerAction("TELL"));
        world.Rest();
        world.Game.Seconds(1);
        Assert.Equal("HOME PROMPT NOTE", world.Screens);
    }

    // The player must always be able to go on, and who waits for the end of the change must hear of it.
    [Theory]
    [InlineData("NOWHERE", "", "HOME")]
    [InlineData("LOST_POPUP", "", "HOME")]
    [InlineData("ASK", "Prompt.loaded", "PROMPT")]
    [InlineData("ASK", "Prompt.open", "PROMPT")]
    [InlineData("ASK", "Home.lose", "PROMPT")]
    [InlineData("RIDE", "Home.close", "RIDE")]
    public void A_missing_scene_or_a_failing_screen_does_not_stop_the_flow(string action, string fails, string arrives)
    {
        using var world = new FlowWorld();
        Page.Fails = fails;
        bool isDone = false;
        Assert.True(world.Flow.TriggerAction(action, null, () => isDone = true));
        world.Rest();
        Page.Fails = "";

        Assert.NotEmpty(world.Game.Errors);
        Assert.True(isDone);
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.Equal(arrives, world.Flow.CurrentView!.Key);
        Assert.True(world.Go("HOME"));
        Assert.Equal("HOME", world.Screens);
    }

    /// Its animation has failed half way, or waits for somebody who comes much too late.
    [Theory]
    [InlineData("lose")]
    [InlineData("open")]
    public void A_screen_that_does_not_end_its_phase_does_not_keep_the_player(string phase)
    {
        using var world = new FlowWorld();
        Page.Delay = it => it == phase ? 25 : 0;
        Assert.True(world.Flow.TriggerAction("ASK"));
        world.Game.Until(() => !world.Flow.IsBusy, atMost: 60);
        Page.Delay = _ => 0;
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        world.Game.Seconds(10);

        Assert.DoesNotContain("Prompt.handle", Page.Diary);
        Assert.Equal("PROMPT", world.Flow.CurrentView!.Key);
        Assert.True(world.Go("HOME"));
        Assert.Equal("HOME", world.Screens);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_cover_that_stops_half_way_does_not_keep_the_player(bool isLoaded)
    {
        using var world = new FlowWorld();
        Assert.True(world.Flow.TriggerAction("RIDE"));
        if (isLoaded) world.Game.Until(() => !world.Flow.LoadingScreen!.IsBusy);
        world.Game.Until(() => world.Flow.LoadingScreen!.IsBusy);
        world.Flow.LoadingScreen!.StopRoutines();
        world.Game.Until(() => !world.Flow.IsBusy, atMost: 60);
        world.Game.Frame();
        Assert.Equal("RIDE", world.Screens);
        Assert.Empty(Node.Everywhere<SlowCover>());
        Assert.True(world.Go("AGAIN"));
    }

    [Fact]
    public void Actions_that_make_no_sense_are_refused()
    {
        using var world = new FlowWorld();
        Assert.False(world.Go("NO_SUCH_ACTION"));
        Assert.False(world.Go("UNKNOWN"));
        Assert.False(world.Go("CLOSE"));
        Assert.Equal("HOME", world.Flow.CurrentView!.Key);
        Assert.False(world.Flow.IsBusy);
    }

    [Fact]
    public void A_redirection_chooses_the_screen_and_one_into_nowhere_changes_nothing()
    {
        using var world = new FlowWorld();
        string? way = "NOTE";
        world.Flow.RedirectAction += _ => way;
        world.Go("ASK");
        Assert.Equal("HOME NOTE", world.Screens);

        way = "NO_SUCH_VIEW";
        world.Go("RIDE");
        way = "RIDE";
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(world.Go("RIDE"));
        Assert.Equal("RIDE", world.Screens);
    }

    [Theory]
    [InlineData("ASK", "Prompt CLOSE", "HOME")]
    [InlineData("RIDE", "Ride HOME", "HOME")]
    [InlineData("RIDE", "Ride ASK", "PROMPT")]
    [InlineData("HOME", "Home RIDE", "HOME")]                       // already there: not loaded again
    public void A_screen_may_move_on_as_soon_as_it_is_loaded(string action, string leaves, string arrives)
    {
        using var world = new FlowWorld();
        Page.Leaves = leaves;
        world.Go(action);
        Page.Leaves = "";
        Assert.Equal((arrives, ViewStateId.Opened), (world.Top.Key, world.Top.State));
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(world.Go("AGAIN"));
        Assert.Equal("RIDE", world.Screens);
    }

    [Fact]
    public void Telemetry_knows_where_the_player_is()
    {
        using var world = new FlowWorld();
        Assert.Equal("Home.", VorelTelemetry.GetFullContext());
        world.Go("ASK");
        Assert.Equal("Home.Prompt.", VorelTelemetry.GetFullContext());
        world.Go("RIDE");
        Assert.Equal("Ride.", VorelTelemetry.GetFullContext());
    }

    /// A child with ten fingers: any action at any moment, slow screens, the back key, short frames between.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Thousands_of_hasty_taps_leave_the_flow_whole(int seed)
    {
        using var world = new FlowWorld();
        var random = new Random(seed);
        Page.Delay = _ => random.Next(3) * 0.03f;
        string[] actions = ["CLOSE", "HOME", "RIDE", "AGAIN", "PLAIN", "ASK", "TELL", "INSTEAD", "UNKNOWN", "NO_SUCH_ACTION"];
        int done = 0, started = 0;
        for (int i = 0; i < 4000; i++)
        {
            if (random.Next(5) == 0) world.Game.Press(Keys.Escape);
            else
            {
                string action = actions[random.Next(actions.Length)];
                bool isPostponed = action == "TELL" && world.Flow.IsBusy;
                if (world.Flow.TriggerAction(action, null, isPostponed ? null : () => done++)) started++;
            }
            if (random.Next(2) == 0) world.Game.Frame(random.Next(8));
        }
        world.Rest();
        Page.Take();

        Assert.True(started > 100);
        Assert.Equal(started, done);
        Assert.True(TouchManager.Instance.IsHandlingTouches);
        Assert.True(world.Go("HOME"));
        Assert.Equal("HOME", world.Screens);
        Assert.Equal(ViewStateId.Opened, world.Top.State);
    }
}
