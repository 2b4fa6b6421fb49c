using Engine.Canvases;

namespace Velmora.Tests.Engine;

public class PointerTests
{
    sealed class PointerLog : Component, IPointerListener
    {
        public readonly List<string> Lines = [];
        public void OnEnter(Pointer pointer) => Lines.Add("enter");
        public void OnLeave(Pointer pointer) => Lines.Add("leave");
        public void OnDown(Pointer pointer) => Lines.Add("down");
        public void OnUp(Pointer pointer) => Lines.Add("up");
        public void OnClick(Pointer pointer) => Lines.Add("click");
    }

    static Button AddButton(Node parent, string name, float x, float y, List<string> log)
    {
        var button = CanvasFixture.Control<Button>(parent, name, x, y);
        button.Clicked.Add(() => log.Add(name));
        return button;
    }

    [Fact]
    public void Pointer_events_come_in_order_and_a_release_elsewhere_is_no_click()
    {
        using var fixture = new CanvasFixture();
        var node = CanvasFixture.Box(fixture.Root, "Thing", 100, 100);
        node.Add<Image>();
        var log = node.Add<PointerLog>();
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        Assert.Equal(["enter", "down", "up", "click", "leave"], log.Lines);
        log.Lines.Clear();
        fixture.Game.Drag(new(150, 125), new(500, 500), 0.1f);
        Assert.Equal(["enter", "down", "leave", "up"], log.Lines);
        log.Lines.Clear();
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 125));
        fixture.Game.Frame();
        Input.ReleaseAll();                          // another window took the focus in between
        fixture.Game.Frame();
        Assert.Equal(["enter", "down", "leave", "up"], log.Lines);
    }

    [Fact]
    public void Only_the_topmost_control_is_pressed_and_only_if_interactable()
    {
        using var fixture = new CanvasFixture();
        List<string> log = [];
        AddButton(fixture.Root, "below", 100, 100, log);
        var top = new Node("Sheet", fixture.Root, rect: true);
        top.Rect!.Fill();
        var group = top.Add<CanvasGroup>();
        var button = AddButton(top, "above", 100, 100, log);
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        Assert.Equal(["above"], log);

        button.IsInteractable = false;               // still blocks what is below
        fixture.Game.Tap(150, 125);
        Assert.Equal(["above"], log);

        group.IsHitTestable = false;
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        Assert.Equal(["above", "below"], log);

        fixture.Dispatcher.Enabled = false;
        fixture.Game.Tap(150, 125);
        Assert.Equal(2, log.Count);
    }

    [Fact]
    public void Only_the_latest_input_dispatcher_is_active()
    {
        using var fixture = new CanvasFixture();
        List<string> log = [];
        var button = AddButton(fixture.Root, "one", 100, 100, log);
        var other = new Node("Popup").Add<InputDispatcher>();
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        Assert.Equal(["one"], log);
        Assert.Equal(button, other.Focused);
        Assert.Null(fixture.Dispatcher.Focused);
        EngineObject.Destroy(other);
        fixture.Game.Frame();
        Assert.Same(fixture.Dispatcher, InputDispatcher.Current);
    }

    [Theory]
    [InlineData(Keys.Right, Keys.Up, Keys.Return)]
    [InlineData(Keys.PadRight, Keys.PadUp, Keys.PadA)]
    public void Keys_and_gamepad_move_the_focus_and_press(Keys right, Keys up, Keys press)
    {
        using var fixture = new CanvasFixture();
        List<string> log = [];
        Button first = AddButton(fixture.Root, "first", 100, 100, log), second = AddButton(fixture.Root, "second", 300, 100, log),
            close = AddButton(fixture.Root, "close", 900, 700, log);
        second.Neighbors = new() { IsAutomatic = false, Up = close };
        fixture.Game.Frame();
        fixture.Game.Press(press);                   // only shows the focus
        Assert.Equal(first, fixture.Dispatcher.Focused);
        Assert.Empty(log);
        fixture.Game.Press(right);
        fixture.Game.Press(press);
        fixture.Game.Press(right);                   // has no neighbor
        fixture.Game.Press(press);
        fixture.Game.Press(up);
        fixture.Game.Press(press);
        Assert.Equal(["second", "second", "close"], log);
    }

    [Fact]
    public void After_a_tap_the_first_key_only_shows_the_focus()
    {
        using var fixture = new CanvasFixture();
        List<string> log = [];
        AddButton(fixture.Root, "one", 100, 100, log);
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        fixture.Game.Press(Keys.Return);
        Assert.Equal(["one"], log);
        fixture.Game.Press(Keys.Return);
        Assert.Equal(["one", "one"], log);
    }

    [Fact]
    public void A_list_can_be_dragged_by_its_buttons_and_stops_at_its_ends()
    {
        using var fixture = new CanvasFixture();
        List<string> log = [];
        var view = CanvasFixture.Box(fixture.Root, "View", 100, 100, 200, 200);
        view.Add<Image>();
        view.Add<global::Engine.Canvases.ClipRect>();
        var scroll = view.Add<ScrollView>();
        var content = scroll.Content = CanvasFixture.Box(view, "Content", 0, -400, 200, 600);
        AddButton(content, "low", 0, 0, log);
        AddButton(content, "high", 0, 500, log);
        fixture.Game.Frame();
        Assert.Equal(1, scroll.Position.Y, 3);
        fixture.Game.Tap(150, 225);
        fixture.Game.Tap(150, 125);                  // nothing there; the low button is outside the clip rect
        fixture.Game.Tap(150, 60);
        Assert.Equal(["high"], log);

        fixture.Game.Drag(new(150, 225), new(150, 285), 0.1f);
        Assert.Equal(["high"], log);
        Assert.InRange(scroll.Position.Y, 0.5f, 0.95f);
        scroll.Position = new(0, 0);
        fixture.Game.Frame();
        fixture.Game.Tap(150, 125);
        Assert.Equal(["high", "low"], log);
        fixture.Game.Drag(new(150, 150), new(150, 290), 0.05f);
        fixture.Game.Seconds(2);
        Assert.Equal(0, scroll.Position.Y, 3);
    }

    [Fact]
    public void A_list_stays_where_a_resting_finger_lets_go()
    {
        using var fixture = new CanvasFixture();
        var view = CanvasFixture.Box(fixture.Root, "View", 100, 100, 200, 200);
        view.Add<Image>();
        var scroll = view.Add<ScrollView>();
        scroll.Content = CanvasFixture.Box(view, "Content", 0, -400, 200, 600);
        fixture.Game.Frame();
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 150));
        fixture.Game.Frame();
        for (int y = 170; y <= 250; y += 20)
        {
            Headless.MoveFinger(0, new(150, y));
            fixture.Game.Frame();
        }
        fixture.Game.Seconds(0.5f);
        float rest = scroll.Position.Y;
        InputQueue.Add(InputKind.FingerUp, 0, new(150, 250));
        fixture.Game.Seconds(1);
        Assert.InRange(rest, 0.1f, 0.9f);
        Assert.Equal(rest, scroll.Position.Y);
    }

    [Fact]
    public void Scrolling_a_list_updates_what_a_resting_mouse_hovers_over()
    {
        using var fixture = new CanvasFixture();
        var view = CanvasFixture.Box(fixture.Root, "View", 100, 100, 200, 200);
        view.Add<global::Engine.Canvases.ClipRect>();
        var content = view.Add<ScrollView>().Content = CanvasFixture.Box(view, "Content", 0, -400, 200, 600);
        PointerLog[] rows = [.. Enumerable.Range(0, 12).Select(i =>
        {
            var row = CanvasFixture.Box(content, "Row" + i, 0, 50 * i, 200);
            row.Add<Image>();
            return row.Add<PointerLog>();
        })];
        fixture.Game.Frame();
        InputQueue.Add(InputKind.MouseMove, 0, new(10, 10));
        fixture.Game.Frame();
        InputQueue.Add(InputKind.MouseMove, 0, new(150, 225));
        fixture.Game.Frame();
        Assert.Equal(["enter"], rows[10].Lines);
        InputQueue.Add(InputKind.Wheel, 0, new(0, -1));
        fixture.Game.Frame(3);
        Assert.Equal(["enter", "leave"], rows[10].Lines);
        Assert.Equal(["enter"], rows[9].Lines);

        // also when the pointer is beside the list, if the page has only one
        fixture.Dispatcher.Node.SetParent(fixture.Root);
        float before = content.LocalPosition.Y;
        InputQueue.Add(InputKind.MouseMove, 0, new(10, 10));
        InputQueue.Add(InputKind.Wheel, 0, new(0, -1));
        fixture.Game.Frame();
        Assert.NotEqual(before, content.LocalPosition.Y);
    }

    [Fact]
    public void One_toggle_of_a_group_is_on_unless_all_may_be_off()
    {
        using var fixture = new CanvasFixture();
        var group = fixture.Root.Add<ToggleGroup>();
        Toggle a = CanvasFixture.Control<Toggle>(fixture.Root, "A", 0, 0), b = CanvasFixture.Control<Toggle>(fixture.Root, "B", 200, 0);
        (a.Group, b.Group) = (group, group);
        List<bool> changes = [];
        a.Changed.Add(changes.Add);
        fixture.Game.Frame();
        fixture.Game.Tap(50, 25);
        fixture.Game.Seconds(1);                     // otherwise a double tap, which counts as one change
        fixture.Game.Tap(50, 25);                    // the last one cannot be switched off
        Assert.True(a.IsOn);
        fixture.Game.Tap(250, 25);
        Assert.Equal((false, true), (a.IsOn, b.IsOn));
        Assert.Equal([true, false], changes);
        group.AllowsNone = true;
        fixture.Game.Tap(250, 25);
        Assert.True(b.IsOn);
        fixture.Game.Seconds(1);
        fixture.Game.Tap(250, 25);
        Assert.False(b.IsOn);
    }

    /// The toggle is in a list that scrolls vertically.
    [Theory]
    [InlineData(150, 125, 190, 127, true)]
    [InlineData(150, 125, 110, 127, false)]
    [InlineData(150, 125, 150, 325, false)]
    [InlineData(20, 125, 190, 127, false)]           // starts beside the knob
    public void A_toggle_can_be_dragged_to_its_other_side(float x, float y, float toX, float toY, bool isOn)
    {
        using var fixture = new CanvasFixture();
        var list = CanvasFixture.Box(fixture.Root, "List", 0, 0, 400, 700);
        list.Add<ScrollView>();
        var toggle = CanvasFixture.Control<Toggle>(list, "Switch", 0, 100, 300);
        toggle.Track = CanvasFixture.Box(toggle.Node, "Way", 120, 0, 60, 50);
        fixture.Game.Frame();
        fixture.Game.Drag(new(x, y), new(toX, toY), 0.2f);
        Assert.Equal(isOn, toggle.IsOn);
        if (!isOn) return;
        fixture.Game.Drag(new(x, y), new(toX, toY), 0.2f);
        Assert.True(toggle.IsOn);
    }

    [Fact]
    public void A_slider_follows_finger_and_keys_within_its_ends()
    {
        using var fixture = new CanvasFixture();
        var slider = CanvasFixture.Control<Slider>(fixture.Root, "Slider", 100, 100, 200);
        slider.Max = 10;
        slider.Handle = CanvasFixture.Box(slider.Node, "Handle", 0, 0, 0, 50);
        fixture.Game.Frame();
        fixture.Game.Tap(250, 125);
        Assert.Equal(7.5f, slider.Value, 3);
        Assert.Equal(250, slider.Handle.Position.X, 3);
        fixture.Game.Drag(new(250, 125), new(900, 125), 0.1f);
        Assert.Equal(10, slider.Value);
        fixture.Game.Press(Keys.Left);
        Assert.Equal(9, slider.Value, 3);
    }

    [Fact]
    public void A_dropdown_opens_on_top_and_closes_on_a_choice_or_a_tap_elsewhere()
    {
        using var fixture = new CanvasFixture();
        var drop = CanvasFixture.Control<DropDown>(fixture.Root, "Drop", 100, 400);
        drop.Options = ["en", "fr", "de"];
        drop.Caption = CanvasFixture.Box(drop.Node, "Caption").Add<Label>();
        drop.List = CanvasFixture.Box(drop.Node, "List", 0, -200, 100, 200);
        drop.List.Add<StackLayout>().IsVertical = true;
        drop.Item = CanvasFixture.Control<Button>(drop.List, "Item", 0, 0);
        AddButton(fixture.Root, "covering", 100, 200, []);
        fixture.Game.Frame();
        Assert.Equal("en", drop.Caption.Text);

        fixture.Game.Tap(150, 425);
        fixture.Game.Frame();
        Assert.True(drop.IsOpen);
        fixture.Game.Tap(150, 325);                  // the second row
        Assert.Equal("fr", drop.Caption.Text);
        Assert.False(drop.IsOpen);
        fixture.Game.Frame();

        fixture.Game.Tap(150, 425);
        fixture.Game.Frame();
        fixture.Game.Tap(900, 700);
        Assert.False(drop.IsOpen);
        Assert.Equal(1, drop.SelectedIndex);
    }

    [Fact]
    public void Button_colors_follow_its_state()
    {
        using var fixture = new CanvasFixture();
        var button = CanvasFixture.Control<Button>(fixture.Root, "Button", 100, 100);
        button.Colors = new() { FadeDuration = 0, Normal = new(1, 0, 0), Pressed = new(0, 1, 0), Focused = new(0, 0, 1), Disabled = new(0, 0, 0) };
        fixture.Game.Frame();
        Assert.Equal(new(1, 0, 0), button.StateGraphic!.Tint);
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 125));
        fixture.Game.Frame();
        Assert.Equal(new(0, 1, 0), button.StateGraphic.Tint);
        InputQueue.Add(InputKind.FingerUp, 0, new(150, 125));
        fixture.Game.Frame();
        Assert.Equal(new(0, 0, 1), button.StateGraphic.Tint);
        fixture.Root.Add<CanvasGroup>().IsInteractable = false;
        fixture.Game.Frame();
        Assert.Equal(new(0, 0, 0), button.StateGraphic.Tint);
    }
}
