using System.Numerics;
using Engine;
using Engine.Canvases;
using TrophySystem;
using Vorel.AgeGates;
using Vorel.Cameras;
using Vorel.Settings.ButtonEffects;
using Vorel.Settings.Languages;
using Vorel.Settings.Views.Sections;
using Vorel.UI;
using Vorel.UI.Components;
using Vorel.WebViews;

namespace Velmora.Tests.Game;

/// A player with mouse, wheel and keyboard, and a window that can be minimized.
public class DesktopInputTests
{
    [Fact]
    public void The_landing_page_waits_for_its_button_and_Escape_quits()
    {
        using var fixture = new MenuFixture();
        fixture.Game.Until(() => MenuFixture.IsIdleAt("LANDING_PAGE"), 90);
        fixture.Game.Seconds(1);
        Headless.Focus(true);
        Headless.Suspend(true);
        fixture.Game.Seconds(2);
        Headless.Suspend(false);
        fixture.Game.Seconds(3);
        Assert.True(MenuFixture.IsIdleAt("LANDING_PAGE"));

        ConfirmQuitting();
        fixture.Tap(Node.FindByName("CancelButton")!);               // changes their mind at once
        fixture.Game.Seconds(2);
        Assert.True(MenuFixture.IsIdleAt("LANDING_PAGE"));
        ConfirmQuitting();
        fixture.Game.Until(() => Headless.IsOver, 5);

        void ConfirmQuitting()
        {
            fixture.Game.Press(Keys.Escape);
            Assert.True(Vorel.Audio.AudioManager.Instance.IsUISFXPlaying());                    // clicks like a button
            fixture.Game.Until(() => MenuFixture.IsIdleAt("DIALOG_PROMPT"), 10);
            fixture.Game.Seconds(1);
            fixture.Tap(Node.FindByName("ConfirmButton")!);
        }
    }

    /// The whole video is one button.
    [Fact]
    public void Keys_show_no_focus_frame_around_a_video()
    {
        using var fixture = new MenuFixture();
        fixture.Game.Until(() => MenuFixture.IsIdleAt("NATIVE_MOVIE_PLAYER"), 90);
        fixture.Game.Until(() => InputDispatcher.Current?.Focused != null, 10);
        fixture.Game.Press(Keys.Up);
        Assert.Equal("FullscreenButton", InputDispatcher.Current!.Focused!.Node.Name);
        Assert.Null(Node.FindByName("Focus"));
        fixture.Game.Press(Keys.Right);                              // there is room for a frame around the icon in the corner
        Assert.NotNull(Node.FindByName("Focus"));
    }

    [Fact]
    public void The_mouse_wheel_scrolls_trophies_and_horses()
    {
        using var fixture = MenuFixture.AtCarousel();
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single(it => it.Node.ActiveInTree);
        int before = carousel.GetSelectedComponentIndex();
        Scroll(fixture, carousel.Node.Position, -1);
        Assert.NotEqual(before, carousel.GetSelectedComponentIndex());

        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        var list = Node.FindEverywhere<ScrollableView>().Single(it => it.Node.ActiveInTree);
        Assert.True(list.IsAtBeginning);
        Scroll(fixture, list.Node.Position, -2);
        Assert.False(list.IsAtBeginning);
        Scroll(fixture, list.Node.Position, 2);
        Assert.True(list.IsAtBeginning);
    }

    /// A trackpad reports fractions of a wheel step, and continues after the fingers have left. The next swipe may start before that is over.
    [Theory]
    [InlineData(2, 1, 1, 2)]
    [InlineData(0.4f, 1, 1, 2)]
    [InlineData(0.4f, 1, -1, 0)]
    public void Each_two_finger_swipe_on_a_trackpad_moves_by_one_horse(float seconds, int first, int second, int horses)
    {
        using var fixture = MenuFixture.AtCarousel();
        var carousel = Node.FindEverywhere<CarouselScrollItemController>().Single(it => it.Node.ActiveInTree);
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(carousel.Node.Position);
        int before = carousel.GetSelectedComponentIndex();
        Swipe(first, seconds);
        Swipe(second, 4);
        Assert.Equal((before + horses) % 10, carousel.GetSelectedComponentIndex());

        void Swipe(int direction, float seconds)
        {
            float speed = 0.2f;
            for (int frame = 0; frame < seconds * 60; frame++, fixture.Game.Frame())
            {
                if (speed > 0.05f) Headless.Wheel(new(position.X, position.Y), -direction * speed);
                speed *= frame < 5 ? 1.7f : 0.95f;
            }
        }
    }

    /// Only the first reward responds, and the fairy points at it: it must stay in place.
    [Fact]
    public void Neither_mouse_wheel_nor_keys_scroll_the_first_reward_away()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray()) it.IsEarned = it.IsRevealed = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(3);
        var list = Node.FindEverywhere<ScrollableView>().Single(it => it.Node.ActiveInTree);
        Scroll(fixture, list.Node.Position, -2);
        Assert.True(list.IsAtBeginning);
        for (int i = 0; i < 4; i++) fixture.Game.Press(Keys.Down);
        fixture.Game.Seconds(2);
        Assert.True(list.IsAtBeginning);
    }

    static void Scroll(MenuFixture fixture, Vector3 worldPosition, float notches)
    {
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(worldPosition);
        Headless.Wheel(new(position.X, position.Y), notches);
        fixture.Game.Seconds(2);
    }

    [Fact]
    public void Digits_can_be_typed_at_the_gate_and_deleted()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_AGE_GATE", "AGE_GATE");
        foreach (var key in (Keys[])[Keys.Digit0, Keys.Digit7, Keys.Backspace, Keys.Digit9]) fixture.Game.Press(key);
        Assert.Equal("09", Node.FindEverywhere<AgeGate>().Single(it => it.Node.ActiveInTree).GetUserInput());
    }

    [Fact]
    public void The_focus_returns_when_a_popup_over_the_parents_page_closes()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_SETTINGS", "SETTINGS");
        while (InputDispatcher.Current!.Focused?.Node.Get<HelpAndFaqOpenUrlButtonEffect>() == null) fixture.Game.Press(Keys.Down);
        var help = InputDispatcher.Current.Focused;
        fixture.Game.Press(Keys.Return);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("DIALOG_PROMPT"), 10);
        fixture.Game.Seconds(1);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => MenuFixture.IsIdleAt("SETTINGS"), 10);
        Assert.Same(help, InputDispatcher.Current!.Focused);
    }

    /// Only the web view filters domains.
    [Fact]
    public void Links_for_parents_open_in_the_web_view()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_SETTINGS", "SETTINGS");
        var link = Node.FindEverywhere<PrivacyPolicyButtonEffect>().Single();
        link.OpenUrl("https://velmora.invalid/", link._useNativeWebView);
        Assert.Equal("https://velmora.invalid/", NativeWebViewManager.GetCurrentURL());
    }

    /// The language buttons are created after the page.
    [Fact]
    public void Keys_scroll_the_parents_page_to_the_languages()
    {
        using var fixture = MenuFixture.AtCarousel();
        fixture.Go("GO_TO_SETTINGS", "SETTINGS");
        Node.FindEverywhere<LanguageSection>().Single()._toggle!.IsOn = true;
        fixture.Game.Seconds(1);
        while (InputDispatcher.Current!.Focused?.Node.FindUp<ResetSection>() == null) fixture.Game.Press(Keys.Down);
        fixture.Game.Seconds(1);
        while (InputDispatcher.Current.Focused!.Node.FindUp<LanguageSection>() == null) fixture.Game.Press(Keys.Up);
        fixture.Game.Press(Keys.Up);
        fixture.Game.Seconds(1);
        var button = InputDispatcher.Current.Focused;
        Assert.IsType<LanguageToggleButton>(button);
        var page = button.Node.FindUp<VUIScrollRect>()!.Node.Rect!.Corners();
        Assert.InRange(button.Node.Position.Y, page[0].Y, page[2].Y);
    }

    /// Not beneath the cross-promotion shelf, which takes all touches: nobody could answer.
    [Theory, InlineData(false), InlineData(true)]
    public void A_full_disk_is_reported_at_the_carousel_and_only_once(bool hasShelf)
    {
        using var fixture = MenuFixture.AtCarousel();
        if (hasShelf) CrossPromotionTests.OpenShelf(fixture);
        AtomicFile.Disk = new FullDisk();
        for (int second = 0; second < 12; second++)
        {
            Assert.Throws<IOException>(() => AtomicFile.Write("/nowhere/saved", []));
            fixture.Game.Seconds(1);
        }
        if (hasShelf)
        {
            fixture.Game.Seconds(6);
            Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));
            Assert.Single(fixture.Game.Errors);                                             // the shelf saves that it was seen
            fixture.Game.Press(Keys.Escape);
        }
        fixture.Game.Until(() => MenuFixture.IsIdleAt("DIALOG_PROMPT"), 10);
        fixture.Game.Seconds(1);
        fixture.Tap(Node.FindByName("ConfirmButton")!);
        fixture.Arrive("MAIN_MENU");
        Assert.Throws<IOException>(() => AtomicFile.Write("/nowhere/saved", []));
        fixture.Game.Seconds(10);
        Assert.True(MenuFixture.IsIdleAt("MAIN_MENU"));
    }

    sealed class FullDisk : IDisk
    {
        public void Write(string path, byte[] content) => throw new IOException("No space left on device");
        public void Move(string from, string to) { }
    }
}
