namespace Velmora.Tests.Engine;

public class InputTests
{
    static void Send(InputKind kind, float x = 0, int code = 0) => InputQueue.Add(kind, code, new(x, 0));
    static string CurrentTouches => string.Join(" ", Input.Touches.ToArray().Select(it => $"{it.Finger}:{it.Phase}@{it.Position.X}"));

    [Fact]
    public void A_click_between_two_frames_begins_now_and_ends_next()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 10);
        Send(InputKind.ButtonUp, 10);
        game.Frame();
        Assert.Equal("0:Began@10", CurrentTouches);
        Assert.True(Input.JustPressed(0));
        game.Frame();
        Assert.Equal("0:Ended@10", CurrentTouches);
        Assert.True(Input.JustReleased(0));
        game.Frame();
        Assert.Equal("", CurrentTouches);
    }

    /// A child's swipe is often shorter than a frame on a slow machine.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_swipe_between_two_frames_keeps_its_full_length(bool withMouse)
    {
        using var game = Headless.Start();
        Send(withMouse ? InputKind.ButtonDown : InputKind.FingerDown, 10);
        Send(withMouse ? InputKind.MouseMove : InputKind.FingerMove, 50);
        Send(withMouse ? InputKind.ButtonUp : InputKind.FingerUp, 90);
        game.Frame();
        Assert.Equal("0:Began@10", CurrentTouches);
        game.Frame();
        Assert.Equal("0:Ended@90", CurrentTouches);
    }

    /// The second tap would press whatever the new page has at that place.
    [Theory]
    [InlineData(true, 0.2f, 0, "")]
    [InlineData(false, 0.2f, 0, "0:Began@10")]
    [InlineData(true, 0.5f, 0, "")]                                                  // small children take their time
    [InlineData(true, 0.7f, 0, "0:Began@10")]
    [InlineData(true, 0.2f, 90, "0:Began@100")]
    [InlineData(true, 0.2f, 90, "", 1824)]                                           // for a finger, the same distance as 38 at a height of 768
    [InlineData(true, 0.2f, 30, "0:Began@40", 240)]
    public void A_double_tap_belongs_to_the_page_that_it_began_on(bool opensPage, float pause, int distance, string expected, int height = 768)
    {
        using var game = Headless.Start(options => (options.Width, options.Height) = (height * 3 / 2, height));
        Send(InputKind.FingerDown, 10);
        Send(InputKind.FingerUp, 10);
        game.Frame(2);
        if (opensPage) Input.Debounce();
        game.Seconds(pause);
        Send(InputKind.FingerDown, 10 + distance);
        game.Frame();
        Assert.Equal(expected, CurrentTouches);
    }

    /// For example a tap on an item or a list, followed by a drag.
    [Fact]
    public void A_tap_followed_by_a_drag_is_no_double_tap()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 10);
        Send(InputKind.FingerUp, 10);
        game.Frame(2);
        Input.Debounce();
        game.Seconds(0.2f);
        Send(InputKind.FingerDown, 12);
        Send(InputKind.FingerMove, 30);
        game.Frame(3);
        Assert.Equal("", CurrentTouches);
        Send(InputKind.FingerMove, 90);
        game.Frame();
        Assert.Equal("0:Began@12", CurrentTouches);
        game.Frame();
        Assert.Equal("0:Moved@90", CurrentTouches);
    }

    [Fact]
    public void Repeated_taps_on_a_button_do_not_reach_the_page_that_it_opened()
    {
        using var game = Headless.Start();
        for (int i = 0; i < 7; i++)
        {
            Send(InputKind.FingerDown, 10);
            game.Frame();
            Assert.Equal(i == 0 ? "0:Began@10" : "", CurrentTouches);
            game.Seconds(0.12f);
            Send(InputKind.FingerUp, 10);
            game.Frame();
            if (i == 0) Input.Debounce();
            game.Seconds(0.28f);
        }
    }

    /// Nobody can respond to a page before reading it, and yet no page may seem dead.
    /// Taps go on, at one position or alternating between two, and "first" is the first one that counts.
    [Theory]
    [InlineData(1, true, 0.3f, 0, 3)]                                                // knows the page that it asked for
    [InlineData(2, true, 0.3f, 0, 3)]                                                // asked for it by a double click
    [InlineData(3, true, 0.3f, 0, 8)]                                                // was busy tapping
    [InlineData(1, true, 0.3f, 200, 8)]                                              // taps all over the place
    [InlineData(0, false, 0.3f, 0, 8)]                                               // taps at once on a page that opened by itself
    [InlineData(1, false, 0.8f, 0, 4)]                                               // goes on slowly
    [InlineData(1, false, 1, 0, 2)]                                                  // looks first
    public void A_new_page_ignores_taps_that_were_not_meant_for_it(int tapsBefore, bool isUserInitiated, float pause, float distance, int first)
    {
        using var game = Headless.Start();
        game.Seconds(3);
        for (int i = 0; i < tapsBefore; i++) Tap(10);
        Input.GuardNewPage(isUserInitiated);
        int taps = 1;
        while (!Tap(10 + taps % 2 * distance)) taps++;
        Assert.Equal(first, taps);

        bool Tap(float x)
        {
            Send(InputKind.FingerDown, x);
            game.Frame();
            bool isIntended = Input.IsIntended;
            Send(InputKind.FingerUp, x);
            game.Seconds(pause);
            return isIntended;
        }
    }

    /// Small hands press either button.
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
            InputDevices.HandleEvent(in e);
            game.Frame();
            Assert.Equal(type == SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN ? "0:Began@0" : "0:Ended@0", CurrentTouches);
        }
    }

    /// A child that is dragging an apple and presses with the whole hand still holds it.
    [Fact]
    public void The_touch_ends_with_the_last_mouse_button()
    {
        using var game = Headless.Start();
        List<string> touches = [];
        foreach (var (button, isDown) in ((byte, bool)[])[(1, true), (3, true), (1, false), (2, true), (3, false), (2, false)])
        {
            SDL.SDL_Event e = new() { type = (uint)(isDown ? SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL.SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP) };
            e.button.button = button;
            InputDevices.HandleEvent(in e);
            game.Frame();
            touches.Add(CurrentTouches);
        }
        Assert.Equal(["0:Began@0", .. Enumerable.Repeat("0:Stationary@0", 4), "0:Ended@0"], touches);
    }

    /// Whoever is called away with a finger on the window lifts it elsewhere. After ten times, no touch counted any more.
    [Fact]
    public void Fingers_whose_end_was_missed_do_not_add_up()
    {
        using var game = Headless.Start();
        for (ulong id = 1; id <= 11; id++)
        {
            InputDevices.ReleaseAll();
            game.Frame(2);
            SDL.SDL_Event e = new() { type = (uint)SDL.SDL_EventType.SDL_EVENT_FINGER_DOWN };
            e.tfinger.fingerID = (SDL.SDL_FingerID)id;
            InputDevices.HandleEvent(in e);
            game.Frame();
            Assert.Equal("0:Began@0", CurrentTouches);
        }
    }

    [Theory]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_1, Keys.Digit1)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_0, Keys.Digit0)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_9, Keys.Digit9)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_4, Keys.Digit4)]
    [InlineData(SDL.SDL_Scancode.SDL_SCANCODE_KP_0, Keys.Digit0)]
    public void Digit_keys_are_read_by_position_from_the_number_row_and_the_keypad(SDL.SDL_Scancode scancode, Keys key)
    {
        using var game = Headless.Start();
        SDL.SDL_Event e = new() { type = (uint)SDL.SDL_EventType.SDL_EVENT_KEY_DOWN };
        (e.key.scancode, e.key.key) = (scancode, SDL.SDL_Keycode.SDLK_AMPERSAND);   // what the top row types on a French keyboard
        InputDevices.HandleEvent(in e);
        game.Frame();
        Assert.True(Input.JustPressed(key));
        Assert.Equal(key == Keys.Digit4, Input.JustPressed(Keys.Left));              // without Num Lock, the number pad also has arrow keys
    }

    /// For example a code that is typed quickly on a slow machine.
    [Fact]
    public void Keys_typed_between_two_frames_keep_their_order()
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
            read.AddRange(Enum.GetValues<Keys>().Where(Input.JustPressed));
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
        Assert.Equal("0:Stationary@100 1:Began@150", CurrentTouches);
        Send(InputKind.MouseMove, 180);
        game.Frame();
        Assert.Equal("0:Stationary@100 1:Moved@180", CurrentTouches);
        Send(InputKind.ButtonUp, 180);
        game.Frame();
        Assert.Equal("0:Ended@100 1:Ended@180", CurrentTouches);
        game.Frame();
        Assert.Equal("", CurrentTouches);
    }

    [Fact]
    public void Losing_the_focus_releases_everything()
    {
        using var game = Headless.Start();
        Send(InputKind.FingerDown, 5, code: 3);
        Send(InputKind.KeyDown, code: (int)Keys.Left);
        game.Frame();
        Input.ReleaseAll();
        game.Frame();
        Assert.Equal("3:Canceled@5", CurrentTouches);
        Assert.False(Input.IsDown(Keys.Left));
        game.Frame();
        Assert.Equal("", CurrentTouches);
    }

    [Fact]
    public void A_mouse_button_pressed_while_the_focus_is_lost_does_not_stay_down()
    {
        using var game = Headless.Start();
        Send(InputKind.ButtonDown, 5);
        Input.ReleaseAll();
        game.Frame(2);
        Assert.Equal("", CurrentTouches);
        Assert.False(Input.IsDown(0));
    }

    /// Hints wait until hands are idle, and most hands are holding a tablet.
    [Fact]
    public void A_thumb_resting_on_the_screen_is_idle_until_it_moves()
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
        Assert.Equal((true, true, false), (Input.IsDown(Keys.Escape), Input.JustPressed(Keys.Escape), Input.JustReleased(Keys.Escape)));
        game.Frame();
        Assert.Equal((false, false, true), (Input.IsDown(Keys.Escape), Input.JustPressed(Keys.Escape), Input.JustReleased(Keys.Escape)));
    }
}
