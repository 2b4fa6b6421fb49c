using System.Numerics;
using Engine;
using Engine.Canvases;
using TrophySystem;
using Vorel.AgeGates;
using Vorel.Cameras;
using Vorel.Settings.ButtonEffects;
using Vorel.UI.Components;

namespace Velmora.Tests.Game;

/// Somebody with mouse, wheel and keys, and a window that can be put away.
public class AtAComputerTests
{
    [Fact]
    public void The_front_door_waits_for_its_button_and_Escape_leads_out()
    {
        using var visit = new HubVisit();
        visit.Game.Until(() => HubVisit.Rests("LANDING_PAGE"), 90);
        visit.Game.Seconds(1);
        Headless.Focus(true);
        Headless.Suspend(true);
        visit.Game.Seconds(2);
        Headless.Suspend(false);
        visit.Game.Seconds(3);
        Assert.True(HubVisit.Rests("LANDING_PAGE"));

        Rest();
        visit.Tap(Node.Named("CancelButton")!);                      // at once: would rather stay
        visit.Game.Seconds(2);
        Assert.True(HubVisit.Rests("LANDING_PAGE"));
        Rest();
        visit.Game.Until(() => Headless.IsOver, 5);

        void Rest()
        {
            visit.Game.Press(Keys.Escape);
            Assert.True(Vorel.Audio.AudioManager.Instance.IsUISFXPlaying());                    // it clicks as a button does
            visit.Game.Until(() => HubVisit.Rests("DIALOG_PROMPT"), 10);
            visit.Game.Seconds(1);
            visit.Tap(Node.Named("ConfirmButton")!);
        }
    }

    /// The whole film is one button.
    [Fact]
    public void A_key_draws_no_frame_round_a_film()
    {
        using var visit = new HubVisit();
        visit.Game.Until(() => HubVisit.Rests("NATIVE_MOVIE_PLAYER"), 90);
        visit.Game.Until(() => TapSystem.Current?.Selected != null, 10);
        visit.Game.Press(Keys.Up);
        Assert.Equal("FullscreenButton", TapSystem.Current!.Selected!.Node.Name);
        Assert.Null(Node.Named("Focus"));
        visit.Game.Press(Keys.Right);                                // the sign in the corner has room
        Assert.NotNull(Node.Named("Focus"));
    }

    [Fact]
    public void The_wheel_turns_trophies_and_horses()
    {
        using var visit = HubVisit.AtTheDoors();
        var horses = Node.Everywhere<CarouselScrollItemController>().Single(it => it.Node.ActiveInTree);
        int before = horses.GetSelectedComponentIndex();
        Turn(visit, horses.Node.Position, -1);
        Assert.NotEqual(before, horses.GetSelectedComponentIndex());

        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        var list = Node.Everywhere<ScrollableView>().Single(it => it.Node.ActiveInTree);
        Assert.True(list.IsAtBeginning);
        Turn(visit, list.Node.Position, -2);
        Assert.False(list.IsAtBeginning);
        Turn(visit, list.Node.Position, 2);
        Assert.True(list.IsAtBeginning);
    }

    /// A trackpad reports parts of notches, at last for fingers that are gone. They may be back before that is over.
    [Theory]
    [InlineData(2, 1, 1, 2)]
    [InlineData(0.4f, 1, 1, 2)]
    [InlineData(0.4f, 1, -1, 0)]
    public void Each_sweep_of_two_fingers_over_a_trackpad_is_one_horse(float seconds, int first, int second, int horses)
    {
        using var visit = HubVisit.AtTheDoors();
        var tray = Node.Everywhere<CarouselScrollItemController>().Single(it => it.Node.ActiveInTree);
        var place = CameraManager.Instance.GUICamera!.ToScreen(tray.Node.Position);
        int before = tray.GetSelectedComponentIndex();
        Sweep(first, seconds);
        Sweep(second, 4);
        Assert.Equal((before + horses) % 10, tray.GetSelectedComponentIndex());

        void Sweep(int way, float seconds)
        {
            float speed = 0.2f;
            for (int frame = 0; frame < seconds * 60; frame++, visit.Game.Frame())
            {
                if (speed > 0.05f) Headless.Wheel(new(place.X, place.Y), -way * speed);
                speed *= frame < 5 ? 1.7f : 0.95f;
            }
        }
    }

    /// Nothing but that present answers, and the fairy points at the place where it lies.
    [Fact]
    public void Neither_wheel_nor_keys_take_the_first_present_away()
    {
        using var visit = HubVisit.AtTheDoors();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray()) it.IsEarned = it.IsRevealed = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(3);
        var list = Node.Everywhere<ScrollableView>().Single(it => it.Node.ActiveInTree);
        Turn(visit, list.Node.Position, -2);
        Assert.True(list.IsAtBeginning);
        for (int i = 0; i < 4; i++) visit.Game.Press(Keys.Down);
        visit.Game.Seconds(2);
        Assert.True(list.IsAtBeginning);
    }

    static void Turn(HubVisit visit, Vector3 at, float notches)
    {
        var place = CameraManager.Instance.GUICamera!.ToScreen(at);
        Headless.Wheel(new(place.X, place.Y), notches);
        visit.Game.Seconds(2);
    }

    [Fact]
    public void Digits_can_be_typed_at_the_gate_and_taken_back()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Go("GO_TO_AGE_GATE", "AGE_GATE");
        foreach (var key in (Keys[])[Keys.Digit0, Keys.Digit7, Keys.Backspace, Keys.Digit9]) visit.Game.Press(key);
        Assert.Equal("09", Node.Everywhere<AgeGate>().Single(it => it.Node.ActiveInTree).GetUserInput());
    }

    [Fact]
    public void Keys_go_on_where_they_were_before_a_page_came_over_the_parents_page()
    {
        using var visit = HubVisit.AtTheDoors();
        visit.Go("GO_TO_SETTINGS", "SETTINGS");
        while (TapSystem.Current!.Selected?.Node.Get<HelpAndFaqOpenUrlButtonEffect>() == null) visit.Game.Press(Keys.Down);
        var help = TapSystem.Current.Selected;
        visit.Game.Press(Keys.Return);
        visit.Game.Until(() => HubVisit.Rests("DIALOG_PROMPT"), 10);
        visit.Game.Seconds(1);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => HubVisit.Rests("SETTINGS"), 10);
        Assert.Same(help, TapSystem.Current!.Selected);
    }

    /// Not below the shelf, which takes all touches: nobody could answer.
    [Theory, InlineData(false), InlineData(true)]
    public void A_disk_that_takes_nothing_is_told_at_the_doors_and_only_once(bool hasShelf)
    {
        using var visit = HubVisit.AtTheDoors();
        if (hasShelf) HouseShelfTests.OpenShelf(visit);
        SafeFile.Disk = new FullDisk();
        for (int second = 0; second < 12; second++)
        {
            Assert.Throws<IOException>(() => SafeFile.Write("/nowhere/saved", []));
            visit.Game.Seconds(1);
        }
        if (hasShelf)
        {
            visit.Game.Seconds(6);
            Assert.True(HubVisit.Rests("MAIN_MENU"));
            Assert.Single(visit.Game.Errors);                                               // the shelf notes that it was seen
            visit.Game.Press(Keys.Escape);
        }
        visit.Game.Until(() => HubVisit.Rests("DIALOG_PROMPT"), 10);
        visit.Game.Seconds(1);
        visit.Tap(Node.Named("ConfirmButton")!);
        visit.Arrive("MAIN_MENU");
        Assert.Throws<IOException>(() => SafeFile.Write("/nowhere/saved", []));
        visit.Game.Seconds(10);
        Assert.True(HubVisit.Rests("MAIN_MENU"));
    }

    sealed class FullDisk : IDisk
    {
        public void Write(string path, byte[] content) => throw new IOException("No space left on device");
        public void Move(string from, string to) { }
    }
}
