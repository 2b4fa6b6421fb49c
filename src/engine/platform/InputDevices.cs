using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Translates device events into the engine's own.</summary>
static unsafe class InputDevices
{
    const float PressThreshold = 0.55f, ReleaseThreshold = 0.4f;
    static readonly List<SDL_FingerID> fingers = [];
    static readonly HashSet<(SDL_JoystickID pad, Keys key)> pressedSticks = [];  // per gamepad: an idle one must not release another's keys
    static bool isAltDown;
    static int pressedButtons;                                                 // one bit per mouse button

    internal static void HandleEvent(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                HandleKey(e.key.scancode, e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN, e.key.repeat);
                HandleKey(ToArrowKey(e.key), e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN, e.key.repeat);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                MouseCursor.Show();
                InputQueue.Add(InputKind.MouseMove, 0, ToPixels(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                MouseCursor.Show();
                HandleButton(e.button.button, e.Type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, ToPixels(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputQueue.Add(InputKind.Wheel, 0, new(e.wheel.x, e.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                HandleFinger(InputKind.FingerDown, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                HandleFinger(InputKind.FingerMove, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                HandleFinger(InputKind.FingerUp, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(InputKind.FingerCancel, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                SDL_OpenGamepad(e.gdevice.which);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                var removed = e.gdevice.which;
                pressedSticks.RemoveWhere(it => it.pad == removed);
                for (var key = Keys.PadA; key <= Keys.PadShoulderRight; key++) InputQueue.Add(InputKind.KeyUp, (int)key);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                if (ToPadKey((SDL_GamepadButton)e.gbutton.button) is { } pad)
                    InputQueue.Add(e.Type == SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN ? InputKind.KeyDown : InputKind.KeyUp, (int)pad);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                var (which, axis, tilt) = (e.gaxis.which, (SDL_GamepadAxis)e.gaxis.axis, e.gaxis.value / 32767f);
                if (axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX) { HandleStick(which, -tilt, Keys.PadLeft); HandleStick(which, tilt, Keys.PadRight); }
                if (axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY) { HandleStick(which, -tilt, Keys.PadUp); HandleStick(which, tilt, Keys.PadDown); }
                break;
        }
    }

    static Vector2 ToPixels(float x, float y) => new(x * Window.PixelDensity, Window.Height - y * Window.PixelDensity);

    // The right and middle buttons act as the left one: small hands press any, and often several. The last one released ends the press.
    static void HandleButton(int button, bool isDown, Vector2 position)
    {
        if (button is 1 or 2 or 3)
        {
            int bit = 1 << button;
            pressedButtons = isDown ? pressedButtons | bit : pressedButtons & ~bit;
            if (!isDown && pressedButtons != 0) return;
            button = 0;
        }
        InputQueue.Add(isDown ? InputKind.ButtonDown : InputKind.ButtonUp, button, position);
    }

    /// <summary>Call when the window has lost the focus: it may miss the release. Fingers that never end would use up all indices.</summary>
    internal static void ReleaseAll()
    {
        pressedButtons = 0;
        fingers.Clear();
        Input.ReleaseAll();
    }

    static void HandleFinger(InputKind kind, SDL_TouchFingerEvent e)
    {
        int index = fingers.IndexOf(e.fingerID);
        if (index < 0)
        {
            if (kind != InputKind.FingerDown) return;
            index = fingers.IndexOf(default);        // the lowest free index
            if (index < 0) { index = fingers.Count; fingers.Add(default); }
            fingers[index] = e.fingerID;
        }
        InputQueue.Add(kind, index, new(e.x * Window.Width, (1 - e.y) * Window.Height));
        if (kind is InputKind.FingerUp or InputKind.FingerCancel) fingers[index] = default;
    }

    static void HandleStick(SDL_JoystickID pad, float tilt, Keys key)
    {
        bool wasPressed = pressedSticks.Contains((pad, key)), isPressed = tilt > (wasPressed ? ReleaseThreshold : PressThreshold);
        if (isPressed == wasPressed) return;
        if (isPressed) pressedSticks.Add((pad, key));
        else pressedSticks.Remove((pad, key));
        InputQueue.Add(isPressed ? InputKind.KeyDown : InputKind.KeyUp, (int)key);
    }

    static void HandleKey(SDL_Scancode code, bool isDown, bool isRepeat)
    {
        if (code is SDL_Scancode.SDL_SCANCODE_LALT or SDL_Scancode.SDL_SCANCODE_RALT) isAltDown = isDown;
        if (isRepeat) return;
        if (isDown && (code == SDL_Scancode.SDL_SCANCODE_F11 || (isAltDown && code == SDL_Scancode.SDL_SCANCODE_RETURN)))
        {
            Window.SetFullScreen(!Window.IsFullScreen);
            if (code == SDL_Scancode.SDL_SCANCODE_RETURN) return;
        }
        if (ToKey(code) is { } key) InputQueue.Add(isDown ? InputKind.KeyDown : InputKind.KeyUp, (int)key);
    }

    // Without Num Lock, digits on the number pad also act as arrows, so that a parent's code can still be typed. A Mac has no such key.
    static SDL_Scancode ToArrowKey(SDL_KeyboardEvent e) =>
        (e.mod & SDL_Keymod.SDL_KMOD_NUM) != 0 || OperatingSystem.IsMacOS() ? SDL_Scancode.SDL_SCANCODE_UNKNOWN : e.scancode switch
        {
            SDL_Scancode.SDL_SCANCODE_KP_4 => SDL_Scancode.SDL_SCANCODE_LEFT,
            SDL_Scancode.SDL_SCANCODE_KP_6 => SDL_Scancode.SDL_SCANCODE_RIGHT,
            SDL_Scancode.SDL_SCANCODE_KP_8 => SDL_Scancode.SDL_SCANCODE_UP,
            SDL_Scancode.SDL_SCANCODE_KP_2 => SDL_Scancode.SDL_SCANCODE_DOWN,
            _ => SDL_Scancode.SDL_SCANCODE_UNKNOWN,
        };

    internal static bool IsAzerty => SDL_GetKeyFromScancode(SDL_Scancode.SDL_SCANCODE_Q, SDL_Keymod.SDL_KMOD_NONE, false) == SDL_Keycode.SDLK_A;

    // Maps by key position, so that French and German keyboards fit.
    static Keys? ToKey(SDL_Scancode code) => code switch
    {
        SDL_Scancode.SDL_SCANCODE_ESCAPE or SDL_Scancode.SDL_SCANCODE_AC_BACK => Keys.Escape,
        SDL_Scancode.SDL_SCANCODE_RETURN or SDL_Scancode.SDL_SCANCODE_KP_ENTER => Keys.Return,
        SDL_Scancode.SDL_SCANCODE_SPACE => Keys.Space,
        SDL_Scancode.SDL_SCANCODE_BACKSPACE => Keys.Backspace,
        SDL_Scancode.SDL_SCANCODE_LEFT => Keys.Left,
        SDL_Scancode.SDL_SCANCODE_RIGHT => Keys.Right,
        SDL_Scancode.SDL_SCANCODE_UP => Keys.Up,
        SDL_Scancode.SDL_SCANCODE_DOWN => Keys.Down,
        SDL_Scancode.SDL_SCANCODE_A => Keys.A,
        SDL_Scancode.SDL_SCANCODE_D => Keys.D,
        SDL_Scancode.SDL_SCANCODE_S => Keys.S,
        SDL_Scancode.SDL_SCANCODE_W => Keys.W,
        SDL_Scancode.SDL_SCANCODE_Q => Keys.Q,
        SDL_Scancode.SDL_SCANCODE_E => Keys.E,
        SDL_Scancode.SDL_SCANCODE_LCTRL or SDL_Scancode.SDL_SCANCODE_RCTRL => Keys.Ctrl,
        SDL_Scancode.SDL_SCANCODE_LSHIFT or SDL_Scancode.SDL_SCANCODE_RSHIFT => Keys.Shift,
        SDL_Scancode.SDL_SCANCODE_LALT or SDL_Scancode.SDL_SCANCODE_RALT => Keys.Alt,
        SDL_Scancode.SDL_SCANCODE_F11 => Keys.F11,
        >= SDL_Scancode.SDL_SCANCODE_1 and <= SDL_Scancode.SDL_SCANCODE_9 => Keys.Digit1 + (code - SDL_Scancode.SDL_SCANCODE_1),
        >= SDL_Scancode.SDL_SCANCODE_KP_1 and <= SDL_Scancode.SDL_SCANCODE_KP_9 => Keys.Digit1 + (code - SDL_Scancode.SDL_SCANCODE_KP_1),
        SDL_Scancode.SDL_SCANCODE_0 or SDL_Scancode.SDL_SCANCODE_KP_0 => Keys.Digit0,
        _ => null,
    };

    static Keys? ToPadKey(SDL_GamepadButton button) => button switch
    {
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH => Keys.PadA,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST => Keys.PadB,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST => Keys.PadX,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH => Keys.PadY,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START => Keys.PadStart,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT => Keys.PadLeft,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT => Keys.PadRight,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP => Keys.PadUp,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN => Keys.PadDown,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER => Keys.PadShoulderLeft,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER => Keys.PadShoulderRight,
        _ => null,
    };
}
