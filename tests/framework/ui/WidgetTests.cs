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
using static Velmora.Tests.Framework.Ui.WidgetWorld;

namespace Velmora.Tests.Framework.Ui;

public class WidgetTests
{
    [Theory]
    [InlineData(0, 0, 0, "Down Fire", 1)]
    [InlineData(0, 200, 0, "Down Up Cancel", 0)]
    [InlineData(20, 30, 0, "Down Cancel Up", 0)]                    // beyond its threshold, though still on the button
    [InlineData(40, 30, 0, "Down Down Fire", 1)]
    public void A_button_tells_what_the_finger_does(float threshold, float right, float up, string heard, int fired)
    {
        using var world = new WidgetWorld();
        var button = Box<UIButton>(set: it => it._cancelThreshold = threshold);
        int times = 0;
        button.ButtonFiredResponse += () => times++;
        Ear ear = new();
        button.RegisterObserver(ear);
        world.Game.Frame();

        if (right == 0) world.Tap(0, 0);
        else world.Drag(default, new(right, up), 1 / 60f);
        Assert.Equal((heard, fired), (ear.Take(), times));
        Assert.Equal(ButtonComponentState.ButtonIdle, button.ButtonComponentState);
    }

    [Fact]
    public void A_button_that_is_off_leaves_the_finger_to_what_lies_behind()
    {
        using var world = new WidgetWorld();
        int front = 0, back = 0;
        var near = Box<UIButton>(z: -5);
        near.ButtonFiredResponse += () => front++;
        Box<UIButton>().ButtonFiredResponse += () => back++;
        world.Game.Frame();

        world.Tap(0, 0);
        near.SetEnabled(false);
        world.Tap(0, 0);
        near.SetEnabled(true);
        near.SetActive(false);
        world.Tap(0, 0);
        Assert.Equal((1, 2), (front, back));
    }

    [Fact]
    public void Copies_of_a_button_keep_the_listeners_of_their_scene()
    {
        using var world = new WidgetWorld();
        var panel = Box<UIPanel>(x: 300);
        var button = Box<UIButton>();
        button.OnFired.Add(panel.Initialize);
        var copy = EngineObject.Copy(button);
        copy.Node.LocalPosition = new(-200, 0, 0);
        world.Game.Frame();
        world.Tap(-200, 0);
        Assert.Empty(world.Game.Errors);
    }

    [Fact]
    public void A_panel_slides_out_and_back_and_stands_still_while_the_game_is_paused()
    {
        using var world = new WidgetWorld();
        var panel = Box<UIPanel>(x: 10, set: it => it.HiddenPositionDiff = new(0, 300, 0));
        List<bool> ends = [];
        panel.PanelAnimationComplete += ends.Add;
        world.Game.Frame();

        panel.Hide();
        world.Game.Seconds(0.15f);
        float half = panel.Node.LocalPosition.Y;
        Assert.InRange(half, 80, 220);
        PauseManager.Instance.Pause();
        world.Game.Seconds(1);
        Assert.Equal(half, panel.Node.LocalPosition.Y);
        PauseManager.Instance.Resume();
        world.Game.Seconds(0.3f);
        Assert.Equal(new Vector3(10, 300, 0), panel.Node.LocalPosition);
        Assert.Equal([true], ends);

        panel.Show();
        world.Game.Frame(3);
        panel.Hide();                                               // a slide cut short reports at once, with the new state
        Assert.Equal([true, true], ends);
        world.Game.Seconds(0.5f);
        panel.Hide(0, false, true, false);
        Assert.Equal((true, 3), (panel.IsHidden, ends.Count));
    }

    [Fact]
    public void A_panel_that_the_scene_holds_hidden_knows_its_place()
    {
        using var world = new WidgetWorld();
        var panel = Box<UIPanel>(x: 500, set: it => (it.HiddenPositionDiff, it.IsHiddenAtStart) = (new(400, 0, 0), true));
        world.Game.Frame();
        Assert.True(panel.IsHidden);
        panel.Show();
        world.Game.Seconds(0.5f);
        Assert.Equal(100, panel.Node.LocalPosition.X);
    }

    [Fact]
    public void A_slider_jumps_to_the_finger_and_stays_in_its_range()
    {
        using var world = new WidgetWorld();
        var slider = Box<UISlider>(width: 400, set: it =>
        {
            it.MinBound = new Node("Min", it.Node) { LocalPosition = new(-100, 0, 0) };
            it.MaxBound = new Node("Max", it.Node) { LocalPosition = new(100, 0, 0) };
            it.Slider = new Node("Thumb", it.Node);
            (it.MinValue, it.MaxValue) = (10, 20);
        });
        Assert.Equal(15, slider.CurrentValue);
        world.Tap(50, 20);
        Assert.Equal((17.5f, 50f), (slider.CurrentValue, slider.Slider.LocalPosition.X));
        world.Drag(default, new(190, 0));
        Assert.Equal((1f, 20f), (slider.Ratio, slider.CurrentValue));
        (slider.MinValue, slider.MaxValue) = (5, 5);
        slider.CurrentValue = 7;
        Assert.Equal(5, slider.CurrentValue);
    }

    static ScrollableView List(float contentHeight, out UIButton button)
    {
        var view = Box<ScrollableView>(width: 200, height: 200, set: it =>
        {
            it.ScrollingObject = new Node("Content", it.Node);
            it.ScrollingObject.Add<BoxCollider>().Size = new(200, contentHeight, 1);
        });
        button = Box<UIButton>(z: -1, width: 200, height: contentHeight);
        button.Node.SetParent(view.ScrollingObject);
        view.ButtonsToCancelOnMove.Add(button);
        return view;
    }

    [Fact]
    public void A_list_glides_to_what_keys_reach()
    {
        using var world = new WidgetWorld();
        var list = List(600, out _);
        var last = new Node("Last", list.ScrollingObject) { LocalPosition = new(0, -270, 0) };
        world.Game.Frame();
        Assert.True(list.IsAtBeginning && !list.Shows(last));
        list.Show(last, 30);
        world.Game.Seconds(1);
        Assert.Equal(-70, last.Position.Y, 0.1f);
        list.Show(last, 30);                                         // it is there already
        world.Game.Frame();
        Assert.False(list.IsGliding);
        Assert.True(list.Shows(last) && !list.IsAtBeginning);
    }

    [Fact]
    public void A_list_follows_the_finger_coasts_on_and_stops_at_its_end()
    {
        using var world = new WidgetWorld();
        var list = List(600, out var button);
        int fired = 0;
        button.ButtonFiredResponse += () => fired++;
        world.Game.Frame();
        Assert.Equal(-200, list.ScrollingObject.Position.Y);        // top on top

        world.Drag(default, new(0, 8));                             // hardly moved: a tap
        Assert.Equal((1, -200f), (fired, list.ScrollingObject.Position.Y));

        world.Drag(default, new(0, 90), 0.5f);
        float left = list.ScrollingObject.Position.Y;
        Assert.Equal(1, fired);
        Assert.InRange(left, -130, -110);
        world.Game.Seconds(1);
        Assert.InRange(list.ScrollingObject.Position.Y - left, 20, 113);

        world.Drag(new(0, -90), new(0, 90), 0.1f);
        world.Drag(new(0, -90), new(0, 90), 0.1f);
        world.Drag(new(0, -90), new(0, 90), 0.1f);
        world.Game.Seconds(2);
        Assert.Equal(200, list.ScrollingObject.Position.Y);

        CameraManager.Instance.GUICamera!.Viewport = new(0, 0.25f, 1, 0.5f);      // bars above and below
        world.Drag(new(0, 45), new(0, -45), 0.5f);
        Assert.InRange(list.ScrollingObject.Position.Y, 20, 40);
    }

    [Fact]
    public void A_list_stays_where_a_resting_finger_lets_go_and_follows_one_hand_at_a_time()
    {
        using var world = new WidgetWorld();
        var list = List(1000, out _);
        world.Game.Frame();
        float Place() => list.ScrollingObject.Position.Y;
        void Move(int finger, float height)
        {
            Headless.Move(finger, new(512, 384 + height));
            world.Game.Frame();
        }

        Headless.Finger(1, true, new(512, 384));
        world.Game.Frame();
        for (int height = 20; height <= 80; height += 20) Move(1, height);
        world.Game.Seconds(0.5f);
        float rest = Place();
        Headless.Finger(1, false, new(512, 464));
        world.Game.Seconds(1);
        Assert.Equal(rest, Place());

        Headless.Finger(1, true, new(512, 384));
        world.Game.Frame();
        Move(1, 20);
        Move(1, 30);
        Headless.Finger(2, true, new(512, 304));
        world.Game.Frame();
        rest = Place();
        Move(1, 31);
        Move(2, -79);
        Assert.Equal(rest, Place(), 2f);
    }

    [Fact]
    public void A_list_that_fits_its_window_does_not_move_until_it_grows()
    {
        using var world = new WidgetWorld();
        var list = List(150, out _);
        world.Game.Frame();
        float rest = list.ScrollingObject.Position.Y;
        world.Drag(default, new(0, 90));
        Assert.Equal(rest, list.ScrollingObject.Position.Y);

        list.ScrollingObject.Get<BoxCollider>()!.Size = new(200, 400, 1);
        world.Game.Frame(2);
        world.Drag(default, new(0, -90), 0.5f);
        Assert.InRange(list.ScrollingObject.Position.Y, -100, rest - 50);
    }

    [Fact]
    public void Of_a_group_exactly_one_is_on()
    {
        using var world = new WidgetWorld();
        var toggles = Enumerable.Range(1, 3)
            .Select(id => Box<UIToggleButton>(x: id * 120 - 240, set: it => (it.UIButtonID, it.ButtonOn) = (id, id == 1))).ToList();
        var group = Box<ToggleButtonGroup>(y: 300, set: it => it.ToggleButtons = [.. toggles]);
        Ear ear = new();
        group.RegisterObserver(ear);
        world.Game.Frame();

        world.Tap(0, 0);
        world.Tap(0, 0);
        Assert.Equal([false, true, false], toggles.Select(it => it.ButtonOn));
        Assert.Equal("2 2", ear.Take());
    }

    [Fact]
    public void A_steering_pad_presses_the_half_under_the_finger()
    {
        using var world = new WidgetWorld();
        Ear left = new(), right = new(), way = new();
        var pad = Box<UIDirectionalButton>(width: 200, set: it =>
        {
            it.ButtonLeft = Box<UIButton>(y: 300);
            it.ButtonRight = Box<UIButton>(y: -300);
        });
        pad.ButtonLeft.RegisterObserver(left);
        pad.ButtonRight.RegisterObserver(right);
        pad.RegisterObserver(way);
        world.Game.Frame();
        world.Drag(new(-50, 0), new(50, 0), 1 / 60f);
        Assert.Equal(("Down Cancel", "Cancel Down Cancel", "Left Right None"), (left.Take(), right.Take(), way.Take()));
    }

    [Theory]
    [InlineData("Short", false, 300, 60, true, 1)]
    [InlineData("A line that is far too long for its box", false, 300, 60, false, 1)]
    [InlineData("Several words that need several lines", true, 200, 200, true, 2)]
    [InlineData("So many words that even several lines are not enough and all of it must shrink a lot to fit", true, 200, 90, false, 2)]
    public void Words_fit_their_box(string text, bool isMultiline, float width, float height, bool keepsSize, int leastLines)
    {
        using var world = new WidgetWorld();
        var label = Box<BoundedText>(width: width, height: height, set: it =>
        {
            it.IsMultiline = isMultiline;
            it.MultilineCharacterSizeStep = 2;
            it.CharacterSizeMin = 4;
            var words = it.Node.Add<WorldText>();
            (words.FontSize, words.Size) = (10, 40);
        });
        world.Game.Frame();
        label.UpdateText(text);

        var mesh = label.Node.Get<WorldText>()!;
        Assert.InRange(mesh.Bounds.Size.X, 1, width + 0.1f);
        if (isMultiline) Assert.InRange(mesh.Bounds.Size.Y, 1, height + 0.1f);
        Assert.Equal(keepsSize, mesh.Size == 40);
        Assert.True(mesh.Text.Split('\n').Length >= leastLines);
        Assert.Equal(text, mesh.Text.Replace('\n', ' '));

        label.Node.Get<BoxCollider>()!.Enabled = false;             // its screen answers nobody for a while
        mesh.Text = "x";                                            // written by someone else
        world.Game.Frame();
        Assert.Equal(40, mesh.Size);
    }

    [Fact]
    public void Labels_follow_the_language()
    {
        using var world = new WidgetWorld();
        var service = new LocalizationService(null);
        CoreServices.Set<ILocalizationService>(service);
        var label = Box<LocalizedText>(width: 600, set: it =>
        {
            it.LocalizedKey = "QUIT_CONFIRMATION_MESSAGE";
            it.Node.Add<WorldText>();
            it.Node.Add<LocalizedFontText>();
        });
        var mesh = label.Node.Get<WorldText>()!;
        world.Game.Frame();
        string english = mesh.Text;
        service.Locale = Locale.Parse("fr");
        Assert.Equal("On fait une pause\u202F?", mesh.Text);
        service.Locale = Locale.Parse("en");
        Assert.Equal((english, 1f), (mesh.Text, mesh.Size));
        label.SetKey("NO_SUCH_KEY");
        Assert.Equal("", mesh.Text);
    }
}
