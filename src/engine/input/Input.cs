namespace Engine;

public enum Keys { Escape, Return, Space, Left, Right, Up, Down, A, D, S, W, Q, E, Ctrl, Shift, Alt, F11, PadA, PadB, PadX, PadY, PadStart, PadLeft, PadRight,
    PadUp, PadDown, PadShoulderLeft, PadShoulderRight, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Backspace }

public enum TouchPhase { Began, Moved, Stationary, Ended, Canceled }

/// <summary>One finger in this frame. Positions are in pixels from the bottom left.</summary>
public readonly record struct Touch(int Finger, Vector2 Position, Vector2 Delta, float DeltaTime, int TapCount, TouchPhase Phase);

/// <summary>The state of fingers, mouse, keys and gamepad in this frame. The left mouse button is finger 0.</summary>
public static partial class Input
{
    static readonly ButtonStates buttons = new(16), keys = new(40);
    static readonly Fingers fingers = new();
    static List<InputEvent> pending = [], deferred = [];

    static Input() => Statics.OnReset(() =>
    {
        buttons.Clear();
        keys.Clear();
        fingers.Clear();
        pending.Clear();
        deferred.Clear();
        InputQueue.Events.Clear();
        (IsMultiTouch, MousePosition, Wheel, debugGuiFinger) = (true, default, 0, null);
        (IsGamepadInUse, IsFingerInUse) = (false, false);
        (pressesInRow, isBusy, hasPressedControl, isUserInitiated, isUnguarded, lastPressAt, pageShownAt, earlyPress) =
            (0, false, true, false, false, -BusyGuardTime, -BusyGuardTime, null);
    });

    /// <summary>How far a small finger slips during a tap, in a window of 1024 x 768.</summary>
    public const float TouchSlop = 40;
    /// <summary>The same in pixels of this window: with more pixels, fingers stray by more.</summary>
    public static float TouchSlopPixels => TouchSlop * Host.ViewportHeight / 768;
    /// <summary>A press that moves this far over a button, in pixels, does not count: a thumb that rolls goes farther than one that slips.</summary>
    public static float TapCancelDistance => 1.5f * TouchSlopPixels;

    public static ReadOnlySpan<Touch> Touches => fingers.Touches;
    public static bool IsMultiTouch { get; set; } = true;
    public static Vector2 MousePosition { get; private set; }
    public static float Wheel { get; private set; }
    /// <summary>True when the last press came from a gamepad.</summary>
    public static bool IsGamepadInUse { get; private set; }
    /// <summary>True when the last press was a touch on the screen, not by mouse, keys or gamepad.</summary>
    public static bool IsFingerInUse { get; private set; }
    /// <summary>True while no finger moves, no key is held and the wheel rests.</summary>
    public static bool IsIdle => fingers.AreAtRest && !keys.IsAnyDown && Wheel == 0;
    public static bool IsDown(int button) => buttons.IsDown(button);
    public static bool JustPressed(int button) => buttons.JustPressed(button);
    public static bool JustReleased(int button) => buttons.JustReleased(button);
    public static bool IsDown(Keys key) => keys.IsDown((int)key);
    public static bool JustPressed(Keys key) => keys.JustPressed((int)key);
    public static bool JustReleased(Keys key) => keys.JustReleased((int)key);

    /// <summary>Runs in the Input step. What cannot happen in one frame, such as press and release of a quick click, waits for the next.</summary>
    internal static void Process()
    {
        buttons.BeginFrame();
        keys.BeginFrame();
        fingers.BeginFrame();
        Wheel = 0;
        hasTyped = false;
        if (isReleasePending)
        {
            fingers.Cancel();
            buttons.ReleaseAll();
            keys.ReleaseAll();
            isReleasePending = false;
        }
        (pending, deferred) = (deferred, pending);
        deferred.Clear();
        foreach (var e in pending) Process(e);
        foreach (var e in InputQueue.Events) Process(e);
        InputQueue.Events.Clear();
        fingers.EndFrame(IsMultiTouch);
    }

    static void Process(InputEvent e)
    {
        // keeps the order: what follows a deferred event of the same device waits, too
        foreach (var other in deferred)
            if (GetDevice(other.Kind) == GetDevice(e.Kind) && (other.Code == e.Code || IsTyped(other) && IsTyped(e))) { deferred.Add(e); return; }
        bool isDown = e.Kind is InputKind.KeyDown or InputKind.ButtonDown or InputKind.FingerDown;
        if (isDown || e.Kind is InputKind.KeyUp or InputKind.ButtonUp or InputKind.FingerUp) TrackPress(isDown, e.Position);
        if (isDown)
            (IsGamepadInUse, IsFingerInUse) =
                (e.Kind == InputKind.KeyDown && e.Code is >= (int)Keys.PadA and <= (int)Keys.PadShoulderRight, e.Kind == InputKind.FingerDown);
        bool isProcessed = e.Kind switch
        {
            InputKind.KeyDown or InputKind.KeyUp => ProcessKey(e),
            InputKind.ButtonDown or InputKind.ButtonUp => ProcessButton(e),
            InputKind.MouseMove => ProcessMouseMove(e.Position),
            InputKind.FingerDown or InputKind.FingerMove or InputKind.FingerUp or InputKind.FingerCancel when IsForDebugGui(e) => ProcessDebugGuiFinger(e),
            InputKind.FingerDown => fingers.Down(e.Code, e.Position),
            InputKind.FingerMove => fingers.Move(e.Code, e.Position),
            InputKind.FingerUp => fingers.Up(e.Code, e.Position, TouchPhase.Ended),
            InputKind.FingerCancel => fingers.Up(e.Code, e.Position, TouchPhase.Canceled),
            _ => ScrollWheel(Math.Abs(e.Position.X) > Math.Abs(e.Position.Y) ? -e.Position.X : e.Position.Y),  // right scrolls on, as down does
        };
        if (!isProcessed) deferred.Add(e);
    }

    static int GetDevice(InputKind kind) => kind switch
    {
        InputKind.KeyDown or InputKind.KeyUp => 0,
        InputKind.ButtonDown or InputKind.ButtonUp or InputKind.MouseMove => 1,
        InputKind.Wheel => 2,
        _ => 3,
    };

    static bool ScrollWheel(float by)
    {
        Wheel += by;
        return true;
    }

    // Typed keys keep their order: one per frame.
    static bool hasTyped;
    static bool IsTyped(InputEvent e) => GetDevice(e.Kind) == 0 && e.Code is >= (int)Keys.Digit0 and <= (int)Keys.Backspace;

    static bool ProcessKey(InputEvent e)
    {
        bool down = e.Kind == InputKind.KeyDown, types = down && IsTyped(e);
        if (types && hasTyped) return false;
        hasTyped |= types;
        return keys.Set(e.Code, down);
    }

    static bool ProcessButton(InputEvent e)
    {
        bool down = e.Kind == InputKind.ButtonDown;
        if (!buttons.Set(e.Code, down)) return false;
        MousePosition = e.Position;
        if (e.Code != 0) return true;
        if (!down) fingers.ReleaseMouse(e.Position);
        else if (!DebugGui.Covers(e.Position)) fingers.Down(Fingers.Mouse, e.Position);
        return true;
    }

    // A finger on a debug window acts as its mouse, and is hidden from the game.
    static int? debugGuiFinger;
    static bool IsForDebugGui(InputEvent e) => debugGuiFinger == e.Code || e.Kind == InputKind.FingerDown && debugGuiFinger == null && DebugGui.Covers(e.Position);

    static bool ProcessDebugGuiFinger(InputEvent e)
    {
        if (e.Kind != InputKind.FingerMove && !buttons.Set(0, e.Kind == InputKind.FingerDown)) return false;
        MousePosition = e.Position;
        if (e.Kind != InputKind.FingerMove) debugGuiFinger = e.Kind == InputKind.FingerDown ? e.Code : null;
        return true;
    }

    static bool ProcessMouseMove(Vector2 to)
    {
        if (buttons.IsDown(0) && !fingers.MoveMouse(to, keys.IsDown((int)Keys.Ctrl))) return false;
        MousePosition = to;
        return true;
    }

    /// <summary>Call when a tap has changed the screen: ignores the rest of a double tap, and repeated taps at the same place for this many seconds.
    /// Pass infinity where the next tap would undo this one.</summary>
    public static void Debounce(float seconds = 3)
    {
        DebounceCount++;
        fingers.Debounce(seconds);
    }
    /// <summary>Tells code that presses a button without a touch whether that press called Debounce.</summary>
    public static int DebounceCount { get; private set; }

    /// <summary>Releases everything when the window loses focus: whatever is held at that moment would never report its release.</summary>
    internal static void ReleaseAll()
    {
        deferred.Clear();
        InputQueue.Events.Clear();
        isReleasePending = true;
    }
    static bool isReleasePending;
}
