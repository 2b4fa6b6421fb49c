using Engine;
using SDL;
using static SDL.SDL3;

namespace Velmora.Tests.Pictures;

/// Gamepads, fingers and focus as reported by SDL; only the hardware is missing.
public sealed unsafe class InputDeviceTests : IDisposable
{
    readonly Headless game = Headless.Start(it => (it.WindowMode, it.Width, it.Height) = (WindowMode.Offscreen, 320, 200));
    SDL_JoystickID id;
    SDL_Joystick* pad;

    public InputDeviceTests() => SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // the window is offscreen and never has the focus

    public void Dispose()
    {
        if (pad != null) Unplug();
        SDL_ResetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS);
        game.Dispose();
    }

    void PlugIn()
    {
        var description = new SDL_VirtualJoystickDesc
            { version = (uint)sizeof(SDL_VirtualJoystickDesc), type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD, naxes = 6, nbuttons = 15 };
        id = SDL_AttachVirtualJoystick(&description);
        pad = SDL_OpenJoystick(id);
        game.Frame(2);
    }

    void Unplug()
    {
        SDL_CloseJoystick(pad);
        pad = null;
        SDL_DetachVirtualJoystick(id);
        game.Frame(2);
    }

    void Tilt(int axis, float value)
    {
        SDL_SetJoystickVirtualAxis(pad, axis, (short)(value * 32767));
        game.Frame(2);
    }

    void Push(SDL_GamepadButton button, bool down)
    {
        SDL_SetJoystickVirtualButton(pad, (int)button, down);
        game.Frame(2);
    }

    static string PressedKeys => string.Join(" ", Enum.GetValues<Keys>().Where(key => Input.IsDown(key)));

    [Fact]
    public void A_stick_has_a_dead_zone_and_hysteresis()
    {
        PlugIn();
        foreach (var (axis, by, keys) in new[]
        {
            (0, 0.3f, ""), (0, 0.5f, ""), (0, 0.7f, "PadRight"), (0, 0.45f, "PadRight"), (0, 0.3f, ""), (0, -1f, "PadLeft"), (0, 1f, "PadRight"), (0, 0f, ""),
            (1, -0.8f, "PadUp"), (1, 0.8f, "PadDown"), (1, 0f, ""), (2, 1f, ""), (4, 1f, ""), (5, 1f, ""),
        })
        {
            Tilt(axis, by);
            Assert.Equal((axis, by, keys), (axis, by, PressedKeys));
        }
    }

    [Fact]
    public void An_unplugged_gamepad_releases_its_buttons_and_works_again_when_reconnected()
    {
        PlugIn();
        Tilt(0, -1);
        Push(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER, true);
        Assert.Equal("PadLeft PadShoulderRight", PressedKeys);
        Unplug();
        Assert.Equal("", PressedKeys);
        PlugIn();
        Push(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH, true);
        Assert.Equal("PadA", PressedKeys);
    }

    /// A stick is never quite still.
    [Fact]
    public void An_idle_second_gamepad_does_not_reset_the_stick_of_the_first()
    {
        PlugIn();
        var firstId = id;
        var firstPad = pad;
        PlugIn();
        Tilt(0, 1);
        SDL_SetJoystickVirtualAxis(firstPad, 0, 200);
        game.Frame(2);
        string pressed = PressedKeys;
        SDL_CloseJoystick(firstPad);
        SDL_DetachVirtualJoystick(firstId);
        Assert.Equal("PadRight", pressed);
    }

    [Fact]
    public void The_cursor_of_a_resting_mouse_is_hidden()
    {
        for (int round = 0; round < 2; round++)
        {
            SDL_Event moved = default;
            moved.motion.type = SDL_EventType.SDL_EVENT_MOUSE_MOTION;
            SDL_PushEvent(&moved);
            game.Frame();
            Assert.True(SDL_CursorVisible());
            Assert.True(System.Threading.SpinWait.SpinUntil(() =>
            {
                game.Frame();
                return !SDL_CursorVisible();
            }, 10_000));
        }
    }

    void Finger(SDL_EventType kind, ulong finger, float x, float y)
    {
        SDL_Event e = default;
        e.tfinger.type = kind;
        e.tfinger.touchID = (SDL_TouchID)1;
        e.tfinger.fingerID = (SDL_FingerID)finger;
        e.tfinger.x = x;
        e.tfinger.y = y;
        SDL_PushEvent(&e);
    }

    [Fact]
    public void Finger_ids_start_at_zero_and_positions_at_the_bottom_left()
    {
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 71, 0.5f, 0.25f);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 99, 0.1f, 1);
        game.Frame();
        Assert.Equal(["0 <160, 150> Began", "1 <32, 0> Began"], Touches());
        Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 71, 0.5f, 0.25f);
        Finger(SDL_EventType.SDL_EVENT_FINGER_MOTION, 99, 0.2f, 1);
        game.Frame();
        Assert.Equal(["0 <160, 150> Ended", "1 <64, 0> Moved"], Touches());
        Finger(SDL_EventType.SDL_EVENT_FINGER_CANCELED, 99, 0.2f, 1);
        game.Frame(2);
        Assert.Empty(Touches());

        static string[] Touches() => [.. Input.Touches.ToArray().Select(it => $"{it.Finger} {it.Position} {it.Phase}")];
    }

    /// A message of the system may take the focus for less than a frame. The finger once stayed down for ever then, and the next touch was lost.
    [Fact]
    public void A_finger_goes_on_when_the_focus_returns_within_the_same_frame()
    {
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 71, 0.5f, 0.5f);
        game.Frame();
        foreach (var kind in (SDL_EventType[])[SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST, SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED])
        {
            SDL_Event e = default;
            e.window.type = kind;
            SDL_PushEvent(&e);
        }
        Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 71, 0.5f, 0.5f);
        game.Frame();
        Assert.Equal(TouchPhase.Ended, Assert.Single(Input.Touches.ToArray()).Phase);
    }
}
