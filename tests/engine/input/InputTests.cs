namespace Velmora.Tests.Engine;

public class InputTests
{
    static void Send(InputKind kind, float x = 0, float y = 0, int code = 0) => InputQueue.Add(kind, code, new(x, y));
    static string Now => string.Join(" ", Input.Touches.ToArray().Select(it => $"{it.Finger}:{it.Phase}@{it.Position.X}"));

    [Fact]
    public void A_click_between_two_frames_begins_now_and_ends_next()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 10);
        Send(InputKind.ButtonUp, 10);
        game.Frame();
        Assert.Equal("0:Began@10", Now);
        Assert.True(Input.WentDown(0));
        game.Frame();
        Assert.Equal("0:Ended@10", Now);
        Assert.True(Input.WentUp(0));
        game.Frame();
        Assert.Equal("", Now);
    }

    /// A child's swipe is often shorter than a frame on a slow machine.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_swipe_between_two_frames_keeps_its_whole_way(bool withMouse)
    {
        using var game = Headless.Start();
        Send(withMouse ? InputKind.ButtonDown : InputKind.FingerDown, 10);
        Send(withMouse ? InputKind.MouseMove : InputKind.FingerMove, 50);
        Send(withMouse ? InputKind.ButtonUp : InputKind.FingerUp, 90);
        game.Frame();
        Assert.Equal("0:Began@10", Now);
        game.Frame();
        Assert.Equal("0:Ended@90", Now);
    }

    /// The second tap would press whatever the new page has at that place.
    [Theory]
    [InlineData(true, 0.2f, 0, "")]
    [InlineData(false, 0.2f, 0, "0:Began@10")]
    [InlineData(true, 0.5f, 0, "")]                                                  // small children take their time
    [InlineData(true, 0.7f, 0, "0:Began@10")]
    [InlineData(true, 0.2f, 90, "0:Began@100")]
    [InlineData(true, 0.2f, 90, "", 1824)]                                           // as far apart for a finger as 38 at 768
    [InlineData(true, 0.2f, 30, "0:Began@40", 240)]
    public void A_double_tap_belongs_to_the_page_that_it_began_on(bool isAnother, float pause, int away, string expected, int height = 768)
    {
        using var game = Headless.Start(options => (options.Width, options.Height) = (height * 3 / 2, height));
        Send(InputKind.FingerDown, 10);
        Send(InputKind.FingerUp, 10);
        game.Frame(2);
        if (isAnother) Input.Answered();
        game.Seconds(pause);
        Send(InputKind.FingerDown, 10 + away);
        game.Frame();
        Assert.Equal(expected, Now);
    }

    /// Who taps a thing and then grasps it, or a list and then moves it.
    [Fact]
    public void A_finger_that_comes_back_to_pull_is_no_double_tap()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 10);
        Send(InputKind.FingerUp, 10);
        game.Frame(2);
        Input.Answered();
        game.Seconds(0.2f);
        Send(InputKind.FingerDown, 12);
        Send(InputKind.FingerMove, 30);
        game.Frame(3);
        Assert.Equal("", Now);
        Send(InputKind.FingerMove, 90);
        game.Frame();
        Assert.Equal("0:Began@12", Now);
        game.Frame();
        Assert.Equal("0:Moved@90", Now);
    }

    [Fact]
    public void Who_drums_on_a_button_touches_nothing_on_the_page_that_it_opened()
    {
        using var game = Headless.Start();
        for (int i = 0; i < 7; i++)
        {
            Send(InputKind.FingerDown, 10);
            game.Frame();
            Assert.Equal(i == 0 ? "0:Began@10" : "", Now);
            game.Seconds(0.12f);
            Send(InputKind.FingerUp, 10);
            game.Frame();
            if (i == 0) Input.Answered();
            game.Seconds(0.28f);
        }
    }

    /// Nobody decides what nobody could read, and no page feels dead: taps go on, at one place or two by turns, and one of them is the first to count.
    [Theory]
    [InlineData(1, true, 0.3f, 0, 3)]                                                // knows the page that it asked for
    [InlineData(2, true, 0.3f, 0, 3)]                                                // by a double click
    [InlineData(3, true, 0.3f, 0, 8)]                                                // was busy
    [InlineData(1, true, 0.3f, 200, 8)]                                              // taps about
    [InlineData(0, false, 0.3f, 0, 8)]                                               // comes at once, to what came by itself
    [InlineData(1, false, 0.8f, 0, 4)]                                               // goes on slowly
    [InlineData(1, false, 1, 0, 2)]                                                  // looks first
    public void A_page_that_has_just_come_is_answered_by_who_means_it(int before, bool isAsked, float pause, float apart, int first)
    {
        using var game = Headless.Start();
        game.Seconds(3);
        for (int i = 0; i < before; i++) Tap(10);
        Input.Surprised(isAsked);
        int taps = 1;
        while (!Tap(10 + taps % 2 * apart)) taps++;
        Assert.Equal(first, taps);

        bool Tap(float x)
        {
            Send(InputKind.FingerDown, x);
            game.Frame();
            bool isMeant = Input.IsMeant;
            Send(InputKind.FingerUp, x);
            game.Seconds(pause);
            return isMeant;
        }
    }

    /// Small hands press either.
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void The_right_button_does_what_the_left_one_does(byte button)
    {
        using var game = Headless.Start();
        foreach (var type in (SDL.SDL_EventType[])[SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP])
        {
            SDL.SDL_Event e = new() { type = (uint)type };
            e.button.button = button;
            Devices.Take(in e);
            game.Frame();
            Assert.Equal(type == SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN ? "0:Began@0" : "0:Ended@0", Now);
        }
    }

    /// Whoever carries an apple and presses with the whole hand still has it.
    [Fact]
    public void The_last_button_that_is_released_lets_go()
    {
        using var game = Headless.Start();
        List<string> seen = [];
        foreach (var (button, isDown) in ((byte, bool)[])[(1, true), (3, true), (1, false), (2, true), (3, false), (2, false)])
        {
            SDL.SDL_Event e = new() { type = (uint)(isDown ? SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP) };
            e.button.button = button;
            Devices.Take(in e);
            game.Frame();
            seen.Add(Now);
        }
        Assert.Equal(["0:Began@0", .. Enumerable.Repeat("0:Stationary@0", 4), "0:Ended@0"], seen);
    }

    [Theory]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_1, Keys.Digit1)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_0, Keys.Digit0)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_9, Keys.Digit9)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_4, Keys.Digit4)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_0, Keys.Digit0)]
    public void Digits_come_from_the_upper_row_and_the_number_pad_by_place(SDL.SDL_Scancode place, Keys key)
    {
        using var game = Headless.Start();
        SDL.SDL_Event e = new() { type = (uint)SDL.SDL_EventType.SDL_EVENT_KEY_DOWN };
        (e.key.scancode, e.key.key) = (place, SDL.SDL_Keycode.SDLK_AMPERSAND);      // what the French upper row writes
        Devices.Take(in e);
        game.Frame();
        Assert.True(Input.WentDown(key));
        Assert.Equal(key == Keys.Digit4, Input.WentDown(Keys.Left));                 // without Num Lock the pad has arrows, too
    }

    /// A code that is typed quickly, on a slow machine.
    [Fact]
    public void What_is_typed_between_two_frames_comes_in_its_order()
    {
        using var game = Headless.Start();
        Keys[] typed = [Keys.Digit7, Keys.Digit7, Keys.Backspace, Keys.Digit2, Keys.Digit9, Keys.Digit0];
        foreach (var key in typed)
        {
            Send(InputKind.KeyDown, code: (int)key);
            Send(InputKind.KeyUp, code: (int)key);
        }
        List<Keys> read = [];
        for (int frame = 0; frame < 12; frame++)
        {
            game.Frame();
            read.AddRange(Enum.GetValues<Keys>().Where(Input.WentDown));
        }
        Assert.Equal(typed, read);
    }

    [Fact]
    public void With_Ctrl_the_mouse_moves_a_second_finger()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 100);
        game.Frame();
        Send(InputKind.KeyDown, code: (int)Keys.Ctrl);
        Send(InputKind.MouseMove, 150);
        game.Frame();
        Assert.Equal("0:Stationary@100 1:Began@150", Now);
        Send(InputKind.MouseMove, 180);
        game.Frame();
        Assert.Equal("0:Stationary@100 1:Moved@180", Now);
        Send(InputKind.ButtonUp, 180);
        game.Frame();
        Assert.Equal("0:Ended@100 1:Ended@180", Now);
        game.Frame();
        Assert.Equal("", Now);
    }

    [Fact]
    public void Losing_the_focus_lets_everything_go()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 5, code: 3);
        Send(InputKind.KeyDown, code: (int)Keys.Left);
        game.Frame();
        Input.LetGo();
        game.Frame();
        Assert.Equal("3:Canceled@5", Now);
        Assert.False(Input.IsDown(Keys.Left));
        game.Frame();
        Assert.Equal("", Now);
    }

    [Fact]
    public void What_is_pressed_while_the_focus_goes_is_not_held_for_ever()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 5);
        Input.LetGo();
        game.Frame(2);
        Assert.Equal("", Now);
        Assert.False(Input.IsDown(0));
    }

    /// Hints wait for idle hands, and most of them hold a tablet.
    [Fact]
    public void A_thumb_that_rests_on_the_glass_is_idle_until_it_stirs()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 10);
        game.Frame();
        Assert.False(Input.IsIdle);
        game.Seconds(3);
        Send(InputKind.FingerMove, 13);
        game.Frame();
        Assert.True(Input.IsIdle);
        Send(InputKind.FingerMove, 40);
        game.Frame();
        Assert.False(Input.IsIdle);
    }

    [Fact]
    public void Keys_show_both_edges_of_a_quick_press()
    {
        using var game = Headless.Start();
        Send(InputKind.KeyDown, code: (int)Keys.Escape);
        Send(InputKind.KeyUp, code: (int)Keys.Escape);
        game.Frame();
        Assert.Equal((true, true, false), (Input.IsDown(Keys.Escape), Input.WentDown(Keys.Escape), Input.WentUp(Keys.Escape)));
        game.Frame();
        Assert.Equal((false, false, true), (Input.IsDown(Keys.Escape), Input.WentDown(Keys.Escape), Input.WentUp(Keys.Escape)));
    }
}
