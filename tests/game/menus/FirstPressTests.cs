using Engine;
using Velmora.Stage;
using Velmora.Tests.Game.Earned;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.UI.Components;

namespace Velmora.Tests.Game;

/// Playing by keyboard: a press activates the focused button. If nothing has the focus, it only sets the focus.
public class FirstPressTests
{
    static FocusNavigator Focus => Node.FindEverywhere<FocusNavigator>().Single();

    [Fact]
    public void The_first_press_on_a_screen_only_shows_the_focus()
    {
        using var session = new PlaySession();
        List<string> failures = [];
        foreach (string moment in (string[])["front door", "menu", "tree", "trophies", "stable", "horse for sale", "paused", "lost"])
        {
            Moments.All[moment].Reach(session);
            session.Wait(1);
            string? screen = PlaySession.Top?.Key;
            session.Game.Press(Keys.Return);
            session.Wait(1);
            if (PlaySession.Top?.Key != screen || Focus.Focused == null) failures.Add($"{moment}: {screen} > {PlaySession.Top?.Key}, {Focus.Focused?.Node.Name}");
        }
        Assert.Empty(failures);
    }

    /// Otherwise every other press at the carousel would only bring the frame back.
    [Fact]
    public void The_focus_moves_along_to_the_next_horse()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        foreach (var key in (Keys[])[Keys.Return, Keys.Right, Keys.Right, Keys.Return])
        {
            session.Game.Press(key);
            session.Wait(1.5f);
        }
        session.Until<StoreView>();
    }

    /// Otherwise a player who has looked at another page, and then turns to the next horse, would be led to that page again.
    [Fact]
    public void After_moving_to_the_next_horse_a_press_selects_that_horse()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        foreach (var key in (Keys[])[Keys.Return, Keys.Down, Keys.Left, Keys.Return])
        {
            session.Wait(1);
            session.Game.Press(key);
        }
        session.Game.Until(() => PlaySession.Top is not MainMenuView, 5);
        session.Wait(1);
        session.Game.Press(Keys.Escape);
        session.Until<MainMenuView>();
        foreach (var key in (Keys[])[Keys.Right, Keys.Return])
        {
            session.Wait(1.5f);
            session.Game.Press(key);
        }
        session.Wait(0.5f);
        Assert.NotNull(Focus.Focused?.Node.FindUp<CarouselScrollItemController>());
    }

    /// Otherwise it would surround the tree's button while the carousel returns.
    [Fact]
    public void The_focus_frame_disappears_with_its_page()
    {
        using var session = new PlaySession();
        Moments.All["horse for sale"].Reach(session);
        for (int i = 0; i < 2; i++)
        {
            session.Wait(1);
            session.Game.Press(Keys.Up);
        }
        Assert.Equal("CloseButton", Focus.Focused?.Node.Name);
        Assert.NotEmpty(Focus.Node.FindAll<Renderer>());
        session.Wait(1);
        session.Game.Press(Keys.Return);
        session.Game.Until(() => PlaySession.Top is MainMenuView, 5);
        session.Game.Frame(3);
        Assert.Empty(Focus.Node.FindAll<Renderer>());
    }

    /// A player who is still skipping the video neither starts a ride nor is asked whether to quit.
    [Theory]
    [InlineData(Keys.Return)]
    [InlineData(Keys.Escape)]
    [InlineData(Keys.PadA)]
    public void Hasty_presses_stop_at_the_landing_page(Keys key)
    {
        using var session = new PlaySession();
        session.Game.Until(() => PlaySession.Top?.Key is "INTRO" or "NATIVE_MOVIE_PLAYER", 30);
        float idleTime = 0;
        bool isAsked = false;
        for (int i = 0; i < 60 && idleTime < 0.5f; i++)
        {
            session.Game.Press(key, 0.07f);
            session.Wait(0.12f);
            idleTime = PlaySession.Top?.Key == "LANDING_PAGE" && !PlaySession.Flow.IsBusy ? idleTime + 0.2f : 0;
            isAsked |= PlaySession.Top?.Key == "DIALOG_PROMPT";
        }
        session.Wait(2);
        Assert.Equal(("LANDING_PAGE", false), (PlaySession.Top?.Key, isAsked));
    }

    [Fact]
    public void Hammering_on_a_key_does_not_quit_at_the_reminder_to_take_a_break()
    {
        using var session = new PlaySession();
        Moments.All["menu"].Reach(session);
        session.Game.Press(Keys.Escape);
        session.Game.Until(() => PlaySession.Top?.Key == "DIALOG_PROMPT" && !PlaySession.Flow.IsBusy, 20);
        for (int i = 0; i < 5; i++)
        {
            session.Game.Press(Keys.Space, 0.07f);
            session.Wait(0.3f);
            if (i < 2) Assert.Equal("DIALOG_PROMPT", PlaySession.Top?.Key);
        }
        session.Until<MainMenuView>(2);
        Assert.False(Headless.IsOver);
    }

    /// The last heart is lost in the middle of a jump, and the key is still being pressed. There must be time to see the question.
    [Fact]
    public void Presses_meant_for_jumping_do_not_buy_hearts()
    {
        using var session = new PlaySession();
        Moments.All["offer"].Reach(session);
        float embersBefore = EmberManager.Instance.CurrentEmbers;
        for (int i = 0; i < 6; i++)
        {
            session.Game.Press(Keys.Space, 0.07f);
            session.Wait(0.2f);
        }
        Assert.Equal(("INSERT_COINS", embersBefore), (PlaySession.Top?.Key, EmberManager.Instance.CurrentEmbers));
        session.Wait(1);
        session.Game.Press(Keys.Space);
        session.Wait(0.5f);
        Assert.Equal(embersBefore - 20, EmberManager.Instance.CurrentEmbers);
    }

    /// Also the second time, when the button is where it was before.
    [Fact]
    public void Quick_presses_pause_and_resume()
    {
        using var session = new PlaySession();
        Moments.All["galloping"].Reach(session);
        for (int i = 0; i < 2; i++)
        {
            session.Game.Press(Keys.Escape, 0.05f);
            session.Until<PausePopupView>(0.3f);
            var position = PlaySession.Buttons().Find(it => it.Name == "ResumeButton").At;
            for (int taps = 0; taps < 3; taps++)
            {
                session.Game.Tap(position.X, position.Y);
                session.Wait(0.2f);
            }
            session.Until<GameSceneView>(4);
        }
    }

    /// A player who waits at this page has started the game on purpose.
    [Fact]
    public void Quick_presses_get_past_the_landing_page()
    {
        using var session = new PlaySession();
        session.Game.Until(() => PlaySession.Top?.Key == "LANDING_PAGE" && !PlaySession.Flow.IsBusy, 60);
        var position = PlaySession.Buttons().Find(it => it.Name == "PlayButton").At;
        for (int i = 0; i < 2; i++)
        {
            session.Wait(0.3f);
            session.Game.Tap(position.X, position.Y);
        }
        session.Game.Until(() => PlaySession.Top?.Key != "LANDING_PAGE", 1);
    }

    /// Even if the previous page plays a farewell first, and however many quick steps came before. On a page that covers no other, one tap is enough.
    [Fact]
    public void Two_presses_are_always_enough_to_leave_a_page()
    {
        using var session = new PlaySession();
        Moments.All["tree"].Reach(session);
        string[] steps = ["TREETOP MainMenuButton", "MAIN_MENU SettingsButton", "AGE_GATE Escape", "MAIN_MENU SettingsButton", "AGE_GATE Escape",
            "MAIN_MENU Escape", "DIALOG_PROMPT"];
        foreach (string step in steps)
        {
            session.Game.Until(() => PlaySession.Top?.Key == step.Split(' ')[0] && !PlaySession.Flow.IsBusy);
            for (int i = step.EndsWith("Button") ? 1 : 0; i < 2; i++)
            {
                session.Wait(0.3f);
                if (step.EndsWith("Escape")) session.Game.Press(Keys.Escape, 0.1f);
                else if (PlaySession.Buttons().Find(it => step.EndsWith(it.Name)) is { Name: not null, At: var at }) session.Game.Tap(at.X, at.Y);
            }
        }
    }

    /// The gate first confirms the digits, and the page opens a moment later.
    [Fact]
    public void Two_presses_are_enough_after_the_parental_gate()
    {
        using var session = new PlaySession();
        PassTheGate(session);
        for (int i = 0; i < 2; i++)
        {
            session.Wait(0.3f);
            session.Game.Press(Keys.Escape, 0.1f);
        }
        session.Game.Until(() => PlaySession.Top?.Key == "MAIN_MENU", 1);
    }

    static void PassTheGate(PlaySession session)
    {
        Moments.All["parents' gate"].Reach(session);
        foreach (char digit in ((SequenceChallenge)Node.FindEverywhere<AgeGate>().Single().Challenge!).Answer) session.Game.Press(Keys.Digit0 + (digit - '0'));
        session.Game.Until(() => PlaySession.Top?.Key == "SETTINGS" && !PlaySession.Flow.IsBusy);
    }

    /// "Close the game" is where the gate had its 0. Another finger that follows does not make the press intended.
    [Fact]
    public void Pressing_the_last_digit_twice_does_not_quit_the_game()
    {
        using var session = new PlaySession();
        PassTheGate(session);
        var close = StableFixture.ToScreen(Node.FindEverywhere<QuitButtonEffect>().Single().Node.Position);
        Headless.Finger(0, true, close);
        session.Wait(1);
        Headless.Finger(1, true, default);
        session.Game.Frame();
        Headless.Finger(0, false, close);
        session.Wait(0.1f);
        Assert.False(Headless.IsOver);
    }

    /// Nobody can read that fast: the input is still meant for the ride, even if the player paused during the fall.
    [Theory, InlineData("keys", true), InlineData("taps", true), InlineData("keys", false), InlineData("taps", false)]
    public void Hasty_input_neither_accepts_nor_declines_new_hearts(string input, bool startsDuringFall)
    {
        using var session = new PlaySession();
        Moments.All["offer comes"].Reach(session);
        session.Game.Press(Keys.Left);                                         // the player is steering
        if (!startsDuringFall) session.Until<InsertCoinsPopupView>(0.1f);
        float embersBefore = EmberManager.Instance.CurrentEmbers;
        for (int i = 0, inputsAtPopup = 0; inputsAtPopup < 5; i++)
        {
            var position = WholeGame.At(0, i % 2 * -64);                       // on the heart, then on an empty place
            if (input == "taps") session.Game.Tap(position.X, position.Y);
            else session.Game.Press(i % 3 == 2 ? Keys.Space : Keys.Left, 0.07f);
            session.Wait(0.2f);
            if (PlaySession.Top is InsertCoinsPopupView) inputsAtPopup++;
        }
        Assert.Equal(("INSERT_COINS", embersBefore), (PlaySession.Top?.Key, EmberManager.Instance.CurrentEmbers));
    }

    /// The new armor is still being presented, and a button in the corner starts a ride.
    [Fact]
    public void Repeated_presses_after_a_purchase_do_not_leave_the_stable()
    {
        using var session = new PlaySession();
        Moments.All["armour paid"].Reach(session);
        session.Until<StableView>();
        for (int i = 0; i < 5; i++)
        {
            session.Game.Press(i % 2 == 0 ? Keys.Right : Keys.Space, 0.07f);
            session.Wait(0.2f);
        }
        Assert.True(PlaySession.Top is StableView { IsIdle: true });
    }

    /// Small fingers slip when they tap. A finger that drags across the price does not mean it.
    [Theory, InlineData(40, true), InlineData(90, false)]
    public void A_horse_is_bought_by_a_tap_and_not_by_a_drag(float distance, bool isBought)
    {
        using var session = new PlaySession();
        Moments.All["horse for sale"].Reach(session);
        float embersBefore = EmberManager.Instance.CurrentEmbers;
        var position = PlaySession.Buttons().Find(it => it.Name == "BuyButton").At;
        session.Game.Drag(position - WholeGame.ToPixels(distance / 2, 0), position + WholeGame.ToPixels(distance / 2, 0), 0.2f);
        session.Wait(0.3f);
        Assert.Equal(isBought, EmberManager.Instance.CurrentEmbers < embersBefore);
    }

    [Theory, InlineData(Keys.Escape), InlineData(Keys.PadB)]
    public void The_countdown_can_be_paused_again(Keys key)
    {
        using var session = new PlaySession();
        Moments.All["countdown"].Reach(session);
        session.Game.Press(key, 0.1f);
        session.Until<PausePopupView>();
    }
}
