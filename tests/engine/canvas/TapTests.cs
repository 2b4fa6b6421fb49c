using Engine.Canvases;

namespace Velmora.Tests.Engine;

public class TapTests
{
    sealed class Witness : Component, ITaps
    {
        public readonly List<string> Heard = [];
        public void OnEnter(Tap tap) => Heard.Add("enter");
        public void OnLeave(Tap tap) => Heard.Add("leave");
        public void OnDown(Tap tap) => Heard.Add("down");
        public void OnUp(Tap tap) => Heard.Add("up");
        public void OnClick(Tap tap) => Heard.Add("click");
    }

    static Button Push(Node parent, string name, float x, float y, List<string> log)
    {
        var button = Board.Control<Button>(parent, name, x, y);
        button.Clicked.Add(() => log.Add(name));
        return button;
    }

    [Fact]
    public void A_tap_is_told_in_its_order_and_a_release_elsewhere_is_no_click()
    {
        using var board = new Board();
        var node = Board.Box(board.Root, "Thing", 100, 100);
        node.Add<Picture>();
        var witness = node.Add<Witness>();
        board.Game.Frame();
        board.Game.Tap(150, 125);
        Assert.Equal(["enter", "down", "up", "click", "leave"], witness.Heard);
        witness.Heard.Clear();
        board.Game.Drag(new(150, 125), new(500, 500), 0.1f);
        Assert.Equal(["enter", "down", "leave", "up"], witness.Heard);
        witness.Heard.Clear();
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 125));
        board.Game.Frame();
        Input.LetGo();                               // another window came in between
        board.Game.Frame();
        Assert.Equal(["enter", "down", "leave", "up"], witness.Heard);
    }

    [Fact]
    public void Only_what_lies_on_top_and_may_act_is_pressed()
    {
        using var board = new Board();
        List<string> log = [];
        Push(board.Root, "below", 100, 100, log);
        var top = new Node("Sheet", board.Root, rect: true);
        top.Rect!.Fill();
        var group = top.Add<Group>();
        var button = Push(top, "above", 100, 100, log);
        board.Game.Frame();
        board.Game.Tap(150, 125);
        Assert.Equal(["above"], log);

        button.IsInteractable = false;               // still covers what is below
        board.Game.Tap(150, 125);
        Assert.Equal(["above"], log);

        group.TakesTaps = false;
        board.Game.Frame();
        board.Game.Tap(150, 125);
        Assert.Equal(["above", "below"], log);

        board.Taps.Enabled = false;
        board.Game.Tap(150, 125);
        Assert.Equal(2, log.Count);
    }

    [Fact]
    public void The_latest_tap_system_acts_alone()
    {
        using var board = new Board();
        List<string> log = [];
        var button = Push(board.Root, "one", 100, 100, log);
        var other = new Node("Popup").Add<TapSystem>();
        board.Game.Frame();
        board.Game.Tap(150, 125);
        Assert.Equal(["one"], log);
        Assert.Equal(button, other.Selected);
        Assert.Null(board.Taps.Selected);
        EngineObject.Destroy(other);
        board.Game.Frame();
        Assert.Same(board.Taps, TapSystem.Current);
    }

    [Theory]
    [InlineData(Keys.Right, Keys.Up, Keys.Return)]
    [InlineData(Keys.PadRight, Keys.PadUp, Keys.PadA)]
    public void Keys_and_gamepad_walk_the_links_and_press(Keys right, Keys up, Keys press)
    {
        using var board = new Board();
        List<string> log = [];
        Button first = Push(board.Root, "first", 100, 100, log), second = Push(board.Root, "second", 300, 100, log),
            close = Push(board.Root, "close", 900, 700, log);
        second.Links = new() { IsAutomatic = false, Up = close };
        board.Game.Frame();
        board.Game.Press(press);                     // only shows where one is
        Assert.Equal(first, board.Taps.Selected);
        Assert.Empty(log);
        board.Game.Press(right);
        board.Game.Press(press);
        board.Game.Press(right);                     // leads nowhere
        board.Game.Press(press);
        board.Game.Press(up);
        board.Game.Press(press);
        Assert.Equal(["second", "second", "close"], log);
    }

    [Fact]
    public void What_a_finger_touched_last_is_framed_before_a_key_presses_it()
    {
        using var board = new Board();
        List<string> log = [];
        Push(board.Root, "one", 100, 100, log);
        board.Game.Frame();
        board.Game.Tap(150, 125);
        board.Game.Press(Keys.Return);
        Assert.Equal(["one"], log);
        board.Game.Press(Keys.Return);
        Assert.Equal(["one", "one"], log);
    }

    [Fact]
    public void A_list_is_pulled_by_its_buttons_and_stops_at_its_ends()
    {
        using var board = new Board();
        List<string> log = [];
        var view = Board.Box(board.Root, "View", 100, 100, 200, 200);
        view.Add<Picture>();
        view.Add<global::Engine.Canvases.Window>();
        var scroll = view.Add<ScrollView>();
        var content = scroll.Content = Board.Box(view, "Content", 0, -400, 200, 600);
        Push(content, "low", 0, 0, log);
        Push(content, "high", 0, 500, log);
        board.Game.Frame();
        Assert.Equal(1, scroll.Position.Y, 3);
        board.Game.Tap(150, 225);
        board.Game.Tap(150, 125);                    // nothing there; the low one is outside of the window
        board.Game.Tap(150, 60);
        Assert.Equal(["high"], log);

        board.Game.Drag(new(150, 225), new(150, 285), 0.1f);
        Assert.Equal(["high"], log);
        Assert.InRange(scroll.Position.Y, 0.5f, 0.95f);
        scroll.Position = new(0, 0);
        board.Game.Frame();
        board.Game.Tap(150, 125);
        Assert.Equal(["high", "low"], log);
        board.Game.Drag(new(150, 150), new(150, 290), 0.05f);
        board.Game.Seconds(2);
        Assert.Equal(0, scroll.Position.Y, 3);
    }

    [Fact]
    public void A_list_stays_where_a_resting_finger_lets_go()
    {
        using var board = new Board();
        var view = Board.Box(board.Root, "View", 100, 100, 200, 200);
        view.Add<Picture>();
        var scroll = view.Add<ScrollView>();
        scroll.Content = Board.Box(view, "Content", 0, -400, 200, 600);
        board.Game.Frame();
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 150));
        board.Game.Frame();
        for (int y = 170; y <= 250; y += 20)
        {
            Headless.Move(0, new(150, y));
            board.Game.Frame();
        }
        board.Game.Seconds(0.5f);
        float rest = scroll.Position.Y;
        InputQueue.Add(InputKind.FingerUp, 0, new(150, 250));
        board.Game.Seconds(1);
        Assert.InRange(rest, 0.1f, 0.9f);
        Assert.Equal(rest, scroll.Position.Y);
    }

    [Fact]
    public void A_list_that_scrolls_brings_others_under_a_resting_mouse()
    {
        using var board = new Board();
        var view = Board.Box(board.Root, "View", 100, 100, 200, 200);
        view.Add<global::Engine.Canvases.Window>();
        var content = view.Add<ScrollView>().Content = Board.Box(view, "Content", 0, -400, 200, 600);
        Witness[] rows = [.. Enumerable.Range(0, 12).Select(i =>
        {
            var row = Board.Box(content, "Row" + i, 0, 50 * i, 200);
            row.Add<Picture>();
            return row.Add<Witness>();
        })];
        board.Game.Frame();
        InputQueue.Add(InputKind.MouseMove, 0, new(10, 10));
        board.Game.Frame();
        InputQueue.Add(InputKind.MouseMove, 0, new(150, 225));
        board.Game.Frame();
        Assert.Equal(["enter"], rows[10].Heard);
        InputQueue.Add(InputKind.Wheel, 0, new(0, -1));
        board.Game.Frame(3);
        Assert.Equal(["enter", "leave"], rows[10].Heard);
        Assert.Equal(["enter"], rows[9].Heard);

        // beside the list of its own page, too
        board.Taps.Node.SetParent(board.Root);
        float before = content.LocalPosition.Y;
        InputQueue.Add(InputKind.MouseMove, 0, new(10, 10));
        InputQueue.Add(InputKind.Wheel, 0, new(0, -1));
        board.Game.Frame();
        Assert.NotEqual(before, content.LocalPosition.Y);
    }

    [Fact]
    public void Of_a_set_one_is_on_unless_none_may_be()
    {
        using var board = new Board();
        var set = board.Root.Add<ToggleSet>();
        Toggle a = Board.Control<Toggle>(board.Root, "A", 0, 0), b = Board.Control<Toggle>(board.Root, "B", 200, 0);
        (a.Set, b.Set) = (set, set);
        List<bool> heard = [];
        a.Changed.Add(heard.Add);
        board.Game.Frame();
        board.Game.Tap(50, 25);
        board.Game.Seconds(1);                       // a double tap is one change
        board.Game.Tap(50, 25);                      // the last one stays on
        Assert.True(a.IsOn);
        board.Game.Tap(250, 25);
        Assert.Equal((false, true), (a.IsOn, b.IsOn));
        Assert.Equal([true, false], heard);
        set.MayBeNone = true;
        board.Game.Tap(250, 25);
        Assert.True(b.IsOn);
        board.Game.Seconds(1);
        board.Game.Tap(250, 25);
        Assert.False(b.IsOn);
    }

    /// On a list that moves up and down.
    [Theory]
    [InlineData(150, 125, 190, 127, true)]
    [InlineData(150, 125, 110, 127, false)]
    [InlineData(150, 125, 150, 325, false)]
    [InlineData(20, 125, 190, 127, false)]           // beside the knob
    public void A_knob_can_be_pushed_to_its_side(float x, float y, float toX, float toY, bool isOn)
    {
        using var board = new Board();
        var list = Board.Box(board.Root, "List", 0, 0, 400, 700);
        list.Add<ScrollView>();
        var toggle = Board.Control<Toggle>(list, "Switch", 0, 100, 300);
        toggle.Way = Board.Box(toggle.Node, "Way", 120, 0, 60, 50);
        board.Game.Frame();
        board.Game.Drag(new(x, y), new(toX, toY), 0.2f);
        Assert.Equal(isOn, toggle.IsOn);
        if (!isOn) return;
        board.Game.Drag(new(x, y), new(toX, toY), 0.2f);
        Assert.True(toggle.IsOn);
    }

    [Fact]
    public void A_slider_follows_finger_and_keys_within_its_ends()
    {
        using var board = new Board();
        var slider = Board.Control<Slider>(board.Root, "Slider", 100, 100, 200);
        slider.Max = 10;
        slider.Handle = Board.Box(slider.Node, "Handle", 0, 0, 0, 50);
        board.Game.Frame();
        board.Game.Tap(250, 125);
        Assert.Equal(7.5f, slider.Value, 3);
        Assert.Equal(250, slider.Handle.Position.X, 3);
        board.Game.Drag(new(250, 125), new(900, 125), 0.1f);
        Assert.Equal(10, slider.Value);
        board.Game.Press(Keys.Left);
        Assert.Equal(9, slider.Value, 3);
    }

    [Fact]
    public void A_list_of_options_opens_above_all_and_closes_with_a_choice_or_a_tap_elsewhere()
    {
        using var board = new Board();
        var drop = Board.Control<DropDown>(board.Root, "Drop", 100, 400);
        drop.Options = ["en", "fr", "de"];
        drop.Caption = Board.Box(drop.Node, "Caption").Add<Words>();
        drop.List = Board.Box(drop.Node, "List", 0, -200, 100, 200);
        drop.List.Add<Row>().IsVertical = true;
        drop.Item = Board.Control<Button>(drop.List, "Item", 0, 0);
        Push(board.Root, "covering", 100, 200, []);
        board.Game.Frame();
        Assert.Equal("en", drop.Caption.Text);

        board.Game.Tap(150, 425);
        board.Game.Frame();
        Assert.True(drop.IsOpen);
        board.Game.Tap(150, 325);                    // the second row
        Assert.Equal("fr", drop.Caption.Text);
        Assert.False(drop.IsOpen);
        board.Game.Frame();

        board.Game.Tap(150, 425);
        board.Game.Frame();
        board.Game.Tap(900, 700);
        Assert.False(drop.IsOpen);
        Assert.Equal(1, drop.Chosen);
    }

    [Fact]
    public void Looks_follow_what_happens()
    {
        using var board = new Board();
        var button = Board.Control<Button>(board.Root, "Button", 100, 100);
        button.Colors = new() { Fade = 0, Normal = new(1, 0, 0), Pressed = new(0, 1, 0), Selected = new(0, 0, 1), Disabled = new(0, 0, 0) };
        board.Game.Frame();
        Assert.Equal(new(1, 0, 0), button.Target!.Tint);
        InputQueue.Add(InputKind.FingerDown, 0, new(150, 125));
        board.Game.Frame();
        Assert.Equal(new(0, 1, 0), button.Target.Tint);
        InputQueue.Add(InputKind.FingerUp, 0, new(150, 125));
        board.Game.Frame();
        Assert.Equal(new(0, 0, 1), button.Target.Tint);
        board.Root.Add<Group>().IsInteractable = false;
        board.Game.Frame();
        Assert.Equal(new(0, 0, 0), button.Target.Tint);
    }
}
