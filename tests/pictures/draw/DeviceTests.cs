using Engine;
using SDL;
using static SDL.SDL3;

namespace Velmora.Tests.Pictures;

/// Gamepad, fingers and focus as the window library reports them: only the metal is missing.
public sealed unsafe class DeviceTests : IDisposable
{
    readonly Headless game = Headless.Start(it => (it.Screen, it.Width, it.Height) = (Screen.Offscreen, 320, 200));
    SDL_JoystickID id;
    SDL_Joystick* pad;

    public DeviceTests() => SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");     // nobody sees this window, so it has no focus

    public void Dispose()
    {
        if (pad != null) PullOut();
        SDL_ResetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS);
        game.Dispose();
    }

    void PlugIn()
    {
        var like = new SDL_VirtualJoystickDesc
            { version = (uint)sizeof(SDL_VirtualJoystickDesc), type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD, naxes = 6, nbuttons = 15 };
        id = SDL_AttachVirtualJoystick(&like);
        pad = SDL_OpenJoystick(id);
        game.Frame(2);
    }

    void PullOut()
    {
        SDL_CloseJoystick(pad);
        pad = null;
        SDL_DetachVirtualJoystick(id);
        game.Frame(2);
    }

    void Tilt(int axis, float by)
    {
        SDL_SetJoystickVirtualAxis(pad, axis, (short)(by * 32767));
        game.Frame(2);
    }

    void Push(SDL_GamepadButton button, bool down)
    {
        SDL_SetJoystickVirtualButton(pad, (int)button, down);
        game.Frame(2);
    }

    static string Down => string.Join(" ", Enum.GetValues<Keys>().Where(key => Input.IsDown(key)));

    [Fact]
    public void A_stick_answers_when_it_is_meant_and_rests_near_the_middle()
    {
        PlugIn();
        foreach (var (axis, by, keys) in new[]
        {
            (0, 0.3f, ""), (0, 0.5f, ""), (0, 0.7f, "PadRight"), (0, 0.45f, "PadRight"), (0, 0.3f, ""), (0, -1f, "PadLeft"), (0, 1f, "PadRight"), (0, 0f, ""),
            (1, -0.8f, "PadUp"), (1, 0.8f, "PadDown"), (1, 0f, ""), (2, 1f, ""), (4, 1f, ""), (5, 1f, ""),
        })
        {
            Tilt(axis, by);
            Assert.Equal((axis, by, keys), (axis, by, Down));
        }
    }

    [Fact]
    public void A_gamepad_pulled_out_in_mid_ride_holds_nothing_and_works_again_when_it_is_back()
    {
        PlugIn();
        Tilt(0, -1);
        Push(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER, true);
        Assert.Equal("PadLeft PadShoulderRight", Down);
        PullOut();
        Assert.Equal("", Down);
        PlugIn();
        Push(SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH, true);
        Assert.Equal("PadA", Down);
    }

    /// A stick is never quite still.
    [Fact]
    public void A_second_gamepad_that_nobody_holds_does_not_let_go_of_the_first_ones_stick()
    {
        PlugIn();
        var other = id;
        var resting = pad;
        PlugIn();
        Tilt(0, 1);
        SDL_SetJoystickVirtualAxis(resting, 0, 200);
        game.Frame(2);
        string down = Down;
        SDL_CloseJoystick(resting);
        SDL_DetachVirtualJoystick(other);
        Assert.Equal("PadRight", down);
    }

    [Fact]
    public void The_arrow_of_a_resting_mouse_leaves_the_picture()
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

    void Finger(SDL_EventType what, ulong finger, float x, float y)
    {
        SDL_Event e = default;
        e.tfinger.type = what;
        e.tfinger.touchID = (SDL_TouchID)1;
        e.tfinger.fingerID = (SDL_FingerID)finger;
        e.tfinger.x = x;
        e.tfinger.y = y;
        SDL_PushEvent(&e);
    }

    [Fact]
    public void Fingers_are_numbered_from_the_first_and_measured_from_the_bottom()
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
}
