using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Pausing;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;
using static Velmora.Tests.Framework.Ui.WidgetFixture;

namespace Velmora.Tests.Framework.Ui;

public class WidgetTests
{
    [Theory]
    [InlineData(0, 0, 0, "Down Fire", 1)]
    [InlineData(0, 200, 0, "Down Up Cancel", 0)]
    [InlineData(20, 30, 0, "Down Cancel Up", 0)]                    // beyond its drag threshold, though still on the button
    [InlineData(40, 30, 0, "Down Down Fire", 1)]
    public void A_button_notifies_of_each_touch_phase(float threshold, float right, float up, string notifications, int fired)
    {
        using var fixture = new WidgetFixture();
        var button = Create<UIButton>(configure: it => it._cancelThreshold = threshold);
        int times = 0;
        button.ButtonFiredResponse += () => times++;
        NotificationRecorder log = new();
        button.RegisterObserver(log);
        fixture.Game.Frame();

        if (right == 0) fixture.Tap(0, 0);
        else fixture.Drag(default, new(right, up), 1 / 60f);
        Assert.Equal((notifications, fired), (log.Take(), times));
        Assert.Equal(ButtonComponentState.ButtonIdle, button.ButtonComponentState);
    }

    [Fact]
    public void A_disabled_button_lets_touches_through()
    {
        using var fixture = new WidgetFixture();
        int front = 0, back = 0;
        var frontButton = Create<UIButton>(z: -5);
        frontButton.ButtonFiredResponse += () => front++;
        Create<UIButton>().ButtonFiredResponse += () => back++;
        fixture.Game.Frame();

        fixture.Tap(0, 0);
        frontButton.SetEnabled(false);
        fixture.Tap(0, 0);
        frontButton.SetEnabled(true);
        frontButton.SetActive(false);
        fixture.Tap(0, 0);
        Assert.Equal((1, 2), (front, back));
    }

    [Fact]
    public void Copies_of_a_button_keep_the_listeners_of_their_scene()
    {
        using var fixture = new WidgetFixture();
        var panel = Create<UIPanel>(x: 300);
        var button = Create<UIButton>();
        button.OnFired.Add(panel.Initialize);
        var copy = EngineObject.Copy(button);
        copy.Node.LocalPosition = new(-200, 0, 0);
        fixture.Game.Frame();
        fixture.Tap(-200, 0);
        Assert.Empty(fixture.Game.Errors);
    }

    [Fact]
    public void A_panel_slides_out_and_back_and_stops_while_the_game_is_paused()
    {
        using var fixture = new WidgetFixture();
        var panel = Create<UIPanel>(x: 10, configure: it => it.HiddenPositionDiff = new(0, 300, 0));
        List<bool> ends = [];
        panel.PanelAnimationComplete += ends.Add;
        fixture.Game.Frame();

        panel.Hide();
        fixture.Game.Seconds(0.15f);
        float half = panel.Node.LocalPosition.Y;
        Assert.InRange(half, 80, 220);
        PauseManager.Instance.Pause();
        fixture.Game.Seconds(1);
        Assert.Equal(half, panel.Node.LocalPosition.Y);
        PauseManager.Instance.Resume();
        fixture.Game.Seconds(0.3f);
        Assert.Equal(new Vector3(10, 300, 0), panel.Node.LocalPosition);
        Assert.Equal([true], ends);

        panel.Show();
        fixture.Game.Frame(3);
        panel.Hide();                                               // an interrupted slide reports its end at once, with the new state
        Assert.Equal([true, true], ends);
        fixture.Game.Seconds(0.5f);
        panel.Hide(0, false, true, false);
        Assert.Equal((true, 3), (panel.IsHidden, ends.Count));
    }

    [Fact]
    public void A_panel_that_starts_hidden_knows_its_visible_position()
    {
        using var fixture = new WidgetFixture();
        var panel = Create<UIPanel>(x: 500, configure: it => (it.HiddenPositionDiff, it.IsHiddenAtStart) = (new(400, 0, 0), true));
        fixture.Game.Frame();
        Assert.True(panel.IsHidden);
        panel.Show();
        fixture.Game.Seconds(0.5f);
        Assert.Equal(100, panel.Node.LocalPosition.X);
    }

    [Fact]
    public void A_slider_jumps_to_the_finger_and_stays_in_its_range()
    {
        using var fixture = new WidgetFixture();
        var slider = Create<UISlider>(width: 400, configure: it =>
        {
            it.MinBound = new Node("Min", it.Node) { LocalPosition = new(-100, 0, 0) };
            it.MaxBound = new Node("Max", it.Node) { LocalPosition = new(100, 0, 0) };
            it.Slider = new Node("Thumb", it.Node);
            (it.MinValue, it.MaxValue) = (10, 20);
        });
        Assert.Equal(15, slider.CurrentValue);
        fixture.Tap(50, 20);
        Assert.Equal((17.5f, 50f), (slider.CurrentValue, slider.Slider.LocalPosition.X));
        fixture.Drag(default, new(190, 0));
        Assert.Equal((1f, 20f), (slider.Ratio, slider.CurrentValue));
        (slider.MinValue, slider.MaxValue) = (5, 5);
        slider.CurrentValue = 7;
        Assert.Equal(5, slider.CurrentValue);
    }

    static ScrollableView CreateList(float contentHeight, out UIButton button)
    {
        var view = Create<ScrollableView>(width: 200, height: 200, configure: it =>
        {
            it.ScrollingObject = new Node("Content", it.Node);
            it.ScrollingObject.Add<BoxCollider>().Size = new(200, contentHeight, 1);
        });
        button = Create<UIButton>(z: -1, width: 200, height: contentHeight);
        button.Node.SetParent(view.ScrollingObject);
        view.ButtonsToCancelOnMove.Add(button);
        return view;
    }

    [Fact]
    public void A_list_scrolls_to_an_item_focused_by_keyboard()
    {
        using var fixture = new WidgetFixture();
        var list = CreateList(600, out _);
        var last = new Node("Last", list.ScrollingObject) { LocalPosition = new(0, -270, 0) };
        fixture.Game.Frame();
        Assert.True(list.IsAtBeginning && !list.IsInView(last));
        list.ScrollIntoView(last, 30);
        fixture.Game.Seconds(1);
        Assert.Equal(-70, last.Position.Y, 0.1f);
        list.ScrollIntoView(last, 30);                               // it is visible already
        fixture.Game.Frame();
        Assert.False(list.IsSmoothScrolling);
        Assert.True(list.IsInView(last) && !list.IsAtBeginning);
    }

    [Fact]
    public void A_list_follows_the_finger_keeps_its_momentum_and_stops_at_its_end()
    {
        using var fixture = new WidgetFixture();
        var list = CreateList(600, out var button);
        int fired = 0;
        button.ButtonFiredResponse += () => fired++;
        fixture.Game.Frame();
        Assert.Equal(-200, list.ScrollingObject.Position.Y);        // the list's top is at the top of the view

        fixture.Drag(default, new(0, 8));                           // hardly moved, so it is a tap
        Assert.Equal((1, -200f), (fired, list.ScrollingObject.Position.Y));

        fixture.Drag(default, new(0, 90), 0.5f);
        float releasedY = list.ScrollingObject.Position.Y;
        Assert.Equal(1, fired);
        Assert.InRange(releasedY, -130, -110);
        fixture.Game.Seconds(1);
        Assert.InRange(list.ScrollingObject.Position.Y - releasedY, 20, 113);

        fixture.Drag(new(0, -90), new(0, 90), 0.1f);
        fixture.Drag(new(0, -90), new(0, 90), 0.1f);
        fixture.Drag(new(0, -90), new(0, 90), 0.1f);
        fixture.Game.Seconds(2);
        Assert.Equal(200, list.ScrollingObject.Position.Y);

        CameraManager.Instance.GUICamera!.Viewport = new(0, 0.25f, 1, 0.5f);      // letterbox bars above and below
        fixture.Drag(new(0, 45), new(0, -45), 0.5f);
        Assert.InRange(list.ScrollingObject.Position.Y, 20, 40);
    }

    [Fact]
    public void A_list_stays_where_a_resting_finger_lets_go_and_follows_one_finger_at_a_time()
    {
        using var fixture = new WidgetFixture();
        var list = CreateList(1000, out _);
        fixture.Game.Frame();
        float GetContentY() => list.ScrollingObject.Position.Y;
        void Move(int finger, float height)
        {
            Headless.MoveFinger(finger, new(512, 384 + height));
            fixture.Game.Frame();
        }

        Headless.Finger(1, true, new(512, 384));
        fixture.Game.Frame();
        for (int height = 20; height <= 80; height += 20) Move(1, height);
        fixture.Game.Seconds(0.5f);
        float restingY = GetContentY();
        Headless.Finger(1, false, new(512, 464));
        fixture.Game.Seconds(1);
        Assert.Equal(restingY, GetContentY());

        Headless.Finger(1, true, new(512, 384));
        fixture.Game.Frame();
        Move(1, 20);
        Move(1, 30);
        Headless.Finger(2, true, new(512, 304));
        fixture.Game.Frame();
        restingY = GetContentY();
        Move(1, 31);
        Move(2, -79);
        Assert.Equal(restingY, GetContentY(), 2f);
    }

    [Fact]
    public void A_list_that_fits_its_window_does_not_move_until_it_grows()
    {
        using var fixture = new WidgetFixture();
        var list = CreateList(150, out _);
        fixture.Game.Frame();
        float restingY = list.ScrollingObject.Position.Y;
        fixture.Drag(default, new(0, 90));
        Assert.Equal(restingY, list.ScrollingObject.Position.Y);

        list.ScrollingObject.Get<BoxCollider>()!.Size = new(200, 400, 1);
        fixture.Game.Frame(2);
        fixture.Drag(default, new(0, -90), 0.5f);
        Assert.InRange(list.ScrollingObject.Position.Y, -100, restingY - 50);
    }

    [Fact]
    public void Exactly_one_toggle_of_a_group_is_on()
    {
        using var fixture = new WidgetFixture();
        var toggles = Enumerable.Range(1, 3)
            .Select(id => Create<UIToggleButton>(x: id * 120 - 240, configure: it => (it.UIButtonID, it.ButtonOn) = (id, id == 1))).ToList();
        var group = Create<ToggleButtonGroup>(y: 300, configure: it => it.ToggleButtons = [.. toggles]);
        NotificationRecorder log = new();
        group.RegisterObserver(log);
        fixture.Game.Frame();

        fixture.Tap(0, 0);
        fixture.Tap(0, 0);
        Assert.Equal([false, true, false], toggles.Select(it => it.ButtonOn));
        Assert.Equal("2 2", log.Take());
    }

    [Fact]
    public void A_directional_button_presses_the_half_under_the_finger()
    {
        using var fixture = new WidgetFixture();
        NotificationRecorder left = new(), right = new(), direction = new();
        var pad = Create<UIDirectionalButton>(width: 200, configure: it =>
        {
            it.ButtonLeft = Create<UIButton>(y: 300);
            it.ButtonRight = Create<UIButton>(y: -300);
        });
        pad.ButtonLeft.RegisterObserver(left);
        pad.ButtonRight.RegisterObserver(right);
        pad.RegisterObserver(direction);
        fixture.Game.Frame();
        fixture.Drag(new(-50, 0), new(50, 0), 1 / 60f);
        Assert.Equal(("Down Cancel", "Cancel Down Cancel", "Left Right None"), (left.Take(), right.Take(), direction.Take()));
    }

    [Theory]
    [InlineData("Short", false, 300, 60, true, 1)]
    [InlineData("A line that is far too long for its box", false, 300, 60, false, 1)]
    [InlineData("Several words that need several lines", true, 200, 200, true, 2)]
    [InlineData("So many words that even several lines are not enough and all of it must shrink a lot to fit", true, 200, 90, false, 2)]
    public void Text_fits_its_box(string text, bool isMultiline, float width, float height, bool keepsSize, int minLines)
    {
        using var fixture = new WidgetFixture();
        var label = Create<BoundedText>(width: width, height: height, configure: it =>
        {
            it.IsMultiline = isMultiline;
            it.MultilineCharacterSizeStep = 2;
            it.CharacterSizeMin = 4;
            var newText = it.Node.Add<WorldText>();
            (newText.FontSize, newText.Scale) = (10, 40);
        });
        fixture.Game.Frame();
        label.UpdateText(text);

        var worldText = label.Node.Get<WorldText>()!;
        Assert.InRange(worldText.Bounds.Size.X, 1, width + 0.1f);
        if (isMultiline) Assert.InRange(worldText.Bounds.Size.Y, 1, height + 0.1f);
        Assert.Equal(keepsSize, worldText.Scale == 40);
        Assert.True(worldText.Text.Split('\n').Length >= minLines);
        Assert.Equal(text, worldText.Text.Replace('\n', ' '));

        label.Node.Get<BoxCollider>()!.Enabled = false;             // as when its screen is not interactive for a while
        worldText.Text = "x";                                       // changed by other code
        fixture.Game.Frame();
        Assert.Equal(40, worldText.Scale);
    }

    [Fact]
    public void Labels_follow_the_language()
    {
        using var fixture = new WidgetFixture();
        var service = new LocalizationService(null);
        CoreServices.Set<ILocalizationService>(service);
        var label = Create<LocalizedText>(width: 600, configure: it =>
        {
            it.LocalizedKey = "QUIT_CONFIRMATION_MESSAGE";
            it.Node.Add<WorldText>();
            it.Node.Add<LocalizedFontText>();
        });
        var worldText = label.Node.Get<WorldText>()!;
        fixture.Game.Frame();
        string english = worldText.Text;
        service.Locale = Locale.Parse("fr");
        Assert.Equal("On fait une pause\u202F?", worldText.Text);
        service.Locale = Locale.Parse("en");
        Assert.Equal((english, 1f), (worldText.Text, worldText.Scale));
        label.SetKey("NO_SUCH_KEY");
        Assert.Equal("", worldText.Text);
    }
}
