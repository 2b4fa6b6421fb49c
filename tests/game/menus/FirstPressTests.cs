using Engine;
using Velmora.Stage;
using Velmora.Tests.Game.Earned;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.UI.Components;

namespace Velmora.Tests.Game;

/// Who plays with keys: a press does what is framed. Where nothing is, it frames something and does nothing else.
public class FirstPressTests
{
    static KeyFocus Focus => Node.Everywhere<KeyFocus>().Single();

    [Fact]
    public void The_first_press_on_a_screen_only_shows_where_one_is()
    {
        using var play = new Play();
        List<string> faults = [];
        foreach (string moment in (string[])["front door", "menu", "tree", "trophies", "stable", "horse for sale", "paused", "lost"])
        {
            Moments.All[moment].Reach(play);
            play.Wait(1);
            string? screen = Play.Top?.Key;
            play.Game.Press(Keys.Return);
            play.Wait(1);
            if (Play.Top?.Key != screen || Focus.Chosen == null) faults.Add($"{moment}: {screen} > {Play.Top?.Key}, {Focus.Chosen?.Node.Name}");
        }
        Assert.Empty(faults);
    }

    /// Else every other press at the horses would only bring it back.
    [Fact]
    public void The_frame_comes_along_to_the_next_horse()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        foreach (var key in (Keys[])[Keys.Return, Keys.Right, Keys.Right, Keys.Return])
        {
            play.Game.Press(key);
            play.Wait(1.5f);
        }
        play.Until<StoreView>();
    }

    /// Else who looked at another page, and turns to the next horse, is led to that page again.
    [Fact]
    public void After_a_step_to_the_next_horse_a_press_is_about_that_horse()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        foreach (var key in (Keys[])[Keys.Return, Keys.Down, Keys.Left, Keys.Return])
        {
            play.Wait(1);
            play.Game.Press(key);
        }
        play.Game.Until(() => Play.Top is not MainMenuView, 5);
        play.Wait(1);
        play.Game.Press(Keys.Escape);
        play.Until<MainMenuView>();
        foreach (var key in (Keys[])[Keys.Right, Keys.Return])
        {
            play.Wait(1.5f);
            play.Game.Press(key);
        }
        play.Wait(0.5f);
        Assert.NotNull(Focus.Chosen?.Node.FindUp<CarouselScrollItemController>());
    }

    /// Else it lies round the tree's button while the horses come back.
    [Fact]
    public void The_frame_goes_with_the_page_that_it_was_on()
    {
        using var play = new Play();
        Moments.All["horse for sale"].Reach(play);
        for (int i = 0; i < 2; i++)
        {
            play.Wait(1);
            play.Game.Press(Keys.Up);
        }
        Assert.Equal("CloseButton", Focus.Chosen?.Node.Name);
        Assert.NotEmpty(Focus.Node.All<Renderer>());
        play.Wait(1);
        play.Game.Press(Keys.Return);
        play.Game.Until(() => Play.Top is MainMenuView, 5);
        play.Game.Frame(3);
        Assert.Empty(Focus.Node.All<Renderer>());
    }

    /// Whoever is still pressing the film away neither rides nor is asked whether to leave.
    [Theory]
    [InlineData(Keys.Return)]
    [InlineData(Keys.Escape)]
    [InlineData(Keys.PadA)]
    public void Hasty_presses_end_at_the_front_door(Keys key)
    {
        using var play = new Play();
        play.Game.Until(() => Play.Top?.Key is "INTRO" or "NATIVE_MOVIE_PLAYER", 30);
        float calm = 0;
        bool isAsked = false;
        for (int i = 0; i < 60 && calm < 0.5f; i++)
        {
            play.Game.Press(key, 0.07f);
            play.Wait(0.12f);
            calm = Play.Top?.Key == "LANDING_PAGE" && !Play.Flow.IsBusy ? calm + 0.2f : 0;
            isAsked |= Play.Top?.Key == "DIALOG_PROMPT";
        }
        play.Wait(2);
        Assert.Equal(("LANDING_PAGE", false), (Play.Top?.Key, isAsked));
    }

    [Fact]
    public void Who_hammers_on_a_key_goes_on_playing_when_asked_for_a_rest()
    {
        using var play = new Play();
        Moments.All["menu"].Reach(play);
        play.Game.Press(Keys.Escape);
        play.Game.Until(() => Play.Top?.Key == "DIALOG_PROMPT" && !Play.Flow.IsBusy, 20);
        for (int i = 0; i < 5; i++)
        {
            play.Game.Press(Keys.Space, 0.07f);
            play.Wait(0.3f);
            if (i < 2) Assert.Equal("DIALOG_PROMPT", Play.Top?.Key);
        }
        play.Until<MainMenuView>(2);
        Assert.False(Headless.IsOver);
    }

    /// The last heart falls in the middle of a jump, and the key goes on: there is time to see what is asked.
    [Fact]
    public void Who_is_still_jumping_buys_no_hearts()
    {
        using var play = new Play();
        Moments.All["offer"].Reach(play);
        float purse = EmberManager.Instance.CurrentEmbers;
        for (int i = 0; i < 6; i++)
        {
            play.Game.Press(Keys.Space, 0.07f);
            play.Wait(0.2f);
        }
        Assert.Equal(("INSERT_COINS", purse), (Play.Top?.Key, EmberManager.Instance.CurrentEmbers));
        play.Wait(1);
        play.Game.Press(Keys.Space);
        play.Wait(0.5f);
        Assert.Equal(purse - 20, EmberManager.Instance.CurrentEmbers);
    }

    /// The second time as well, where the button was already.
    [Fact]
    public void Quick_thumbs_pause_and_go_on()
    {
        using var play = new Play();
        Moments.All["galloping"].Reach(play);
        for (int i = 0; i < 2; i++)
        {
            play.Game.Press(Keys.Escape, 0.05f);
            play.Until<PausePopupView>(0.3f);
            var at = Play.Buttons().Find(it => it.Name == "ResumeButton").At;
            for (int taps = 0; taps < 3; taps++)
            {
                play.Game.Tap(at.X, at.Y);
                play.Wait(0.2f);
            }
            play.Until<GameSceneView>(4);
        }
    }

    /// Whoever sits there and waits has started it.
    [Fact]
    public void Quick_thumbs_open_the_front_door()
    {
        using var play = new Play();
        play.Game.Until(() => Play.Top?.Key == "LANDING_PAGE" && !Play.Flow.IsBusy, 60);
        var at = Play.Buttons().Find(it => it.Name == "PlayButton").At;
        for (int i = 0; i < 2; i++)
        {
            play.Wait(0.3f);
            play.Game.Tap(at.X, at.Y);
        }
        play.Game.Until(() => Play.Top?.Key != "LANDING_PAGE", 1);
    }

    /// Also where the page before says farewell first, and however many ways were quick before. One tap does on what lies over no other page.
    [Fact]
    public void Who_knows_the_ways_needs_two_presses_at_most()
    {
        using var play = new Play();
        Moments.All["tree"].Reach(play);
        string[] ways = ["TREETOP MainMenuButton", "MAIN_MENU SettingsButton", "AGE_GATE Escape", "MAIN_MENU SettingsButton", "AGE_GATE Escape", "MAIN_MENU Escape", "DIALOG_PROMPT"];
        foreach (string way in ways)
        {
            play.Game.Until(() => Play.Top?.Key == way.Split(' ')[0] && !Play.Flow.IsBusy);
            for (int i = way.EndsWith("Button") ? 1 : 0; i < 2; i++)
            {
                play.Wait(0.3f);
                if (way.EndsWith("Escape")) play.Game.Press(Keys.Escape, 0.1f);
                else if (Play.Buttons().Find(it => way.EndsWith(it.Name)) is { Name: not null, At: var at }) play.Game.Tap(at.X, at.Y);
            }
        }
    }

    /// The gate tells first that the numbers were right, and the page comes a moment later.
    [Fact]
    public void Who_has_opened_the_parents_gate_needs_two_presses_as_well()
    {
        using var play = new Play();
        PassTheGate(play);
        for (int i = 0; i < 2; i++)
        {
            play.Wait(0.3f);
            play.Game.Press(Keys.Escape, 0.1f);
        }
        play.Game.Until(() => Play.Top?.Key == "MAIN_MENU", 1);
    }

    static void PassTheGate(Play play)
    {
        Moments.All["parents' gate"].Reach(play);
        foreach (char digit in ((SequenceChallenge)Node.Everywhere<AgeGate>().Single().Challenge!).Answer) play.Game.Press(Keys.Digit0 + (digit - '0'));
        play.Game.Until(() => Play.Top?.Key == "SETTINGS" && !Play.Flow.IsBusy);
    }

    /// "Close the game" lies where the gate had its 0. Another finger, later, does not make it meant.
    [Fact]
    public void Who_presses_the_last_digit_twice_does_not_end_the_game()
    {
        using var play = new Play();
        PassTheGate(play);
        var close = StableVisit.Seen(Node.Everywhere<CloseEffect>().Single().Node.Position);
        Headless.Finger(0, true, close);
        play.Wait(1);
        Headless.Finger(1, true, default);
        play.Game.Frame();
        Headless.Finger(0, false, close);
        play.Wait(0.1f);
        Assert.False(Headless.IsOver);
    }

    /// Nobody can read so fast: the hand still means the road, even where it rested during the fall.
    [Theory, InlineData("keys", true), InlineData("taps", true), InlineData("keys", false), InlineData("taps", false)]
    public void Who_is_still_busy_neither_takes_nor_refuses_new_hearts(string hand, bool fallsBusy)
    {
        using var play = new Play();
        Moments.All["offer comes"].Reach(play);
        play.Game.Press(Keys.Left);                                            // somebody steers
        if (!fallsBusy) play.Until<InsertCoinsPopupView>(0.1f);
        float purse = EmberManager.Instance.CurrentEmbers;
        for (int i = 0, seen = 0; seen < 5; i++)
        {
            var at = WholeGame.At(0, i % 2 * -64);                             // the heart lies there, then nothing
            if (hand == "taps") play.Game.Tap(at.X, at.Y);
            else play.Game.Press(i % 3 == 2 ? Keys.Space : Keys.Left, 0.07f);
            play.Wait(0.2f);
            if (Play.Top is InsertCoinsPopupView) seen++;
        }
        Assert.Equal(("INSERT_COINS", purse), (Play.Top?.Key, EmberManager.Instance.CurrentEmbers));
    }

    /// The new piece is still being shown, and one button in the corner leads out on the road.
    [Fact]
    public void Who_is_still_pressing_after_a_purchase_stays_in_the_stable()
    {
        using var play = new Play();
        Moments.All["armour paid"].Reach(play);
        play.Until<StableView>();
        for (int i = 0; i < 5; i++)
        {
            play.Game.Press(i % 2 == 0 ? Keys.Right : Keys.Space, 0.07f);
            play.Wait(0.2f);
        }
        Assert.True(Play.Top is StableView { IsAtRest: true });
    }

    /// Small fingers slip when they tap; one that draws over the price does not mean it.
    [Theory, InlineData(40, true), InlineData(90, false)]
    public void A_horse_is_bought_by_a_tap_and_not_by_a_pull(float way, bool isBought)
    {
        using var play = new Play();
        Moments.All["horse for sale"].Reach(play);
        float purse = EmberManager.Instance.CurrentEmbers;
        var at = Play.Buttons().Find(it => it.Name == "BuyButton").At;
        play.Game.Drag(at - WholeGame.Way(way / 2, 0), at + WholeGame.Way(way / 2, 0), 0.2f);
        play.Wait(0.3f);
        Assert.Equal(isBought, EmberManager.Instance.CurrentEmbers < purse);
    }

    [Theory, InlineData(Keys.Escape), InlineData(Keys.PadB)]
    public void Who_is_not_ready_yet_pauses_again_while_it_counts_down(Keys key)
    {
        using var play = new Play();
        Moments.All["countdown"].Reach(play);
        play.Game.Press(key, 0.1f);
        play.Until<PausePopupView>();
    }
}
