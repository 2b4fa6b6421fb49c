namespace Engine;

public enum Keys { Escape, Return, Space, Left, Right, Up, Down, A, D, S, W, Q, E, Ctrl, Shift, Alt, F11, PadA, PadB, PadX, PadY, PadStart, PadLeft, PadRight,
    PadUp, PadDown, PadShoulderLeft, PadShoulderRight, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Backspace }

public enum Phase { Began, Moved, Stationary, Ended, Canceled }

/// <summary>One finger in this frame. Places are pixels from the bottom left.</summary>
public readonly record struct Touch(int Finger, Vector2 Position, Vector2 Delta, float DeltaTime, int Taps, Phase Phase);

/// <summary>Fingers, mouse, keys and gamepad, as they are in this frame. The mouse's left button is finger 0.</summary>
public static partial class Input
{
    static readonly Switches buttons = new(16), keys = new(40);
    static readonly Fingers fingers = new();
    static List<InputEvent> waiting = [], late = [];

    static Input() => Statics.OnReset(() =>
    {
        buttons.Clear();
        keys.Clear();
        fingers.Clear();
        waiting.Clear();
        late.Clear();
        InputQueue.Events.Clear();
        (IsMultiTouch, Mouse, Wheel, windowFinger) = (true, default, 0, null);
        (IsPadInUse, IsFingerInUse) = (false, false);
        (row, isBusy, hasAsked, isAsked, isOpen, stirred, shown, early) = (0, false, true, false, false, -Unread, -Unread, null);
    });

    /// <summary>So far a small finger slips when it taps, in a picture of 1024 x 768.</summary>
    public const float TapSlip = 40;
    /// <summary>The same on this screen, in pixels: on finer ones fingers stray by more.</summary>
    public static float TapSlipHere => TapSlip * Host.PictureHeight / 768;
    /// <summary>Whoever draws so far over a button, in pixels, presses nothing: a thumb that rolls goes farther than one that slips.</summary>
    public static float PullHere => 1.5f * TapSlipHere;

    public static ReadOnlySpan<Touch> Touches => fingers.Now;
    public static bool IsMultiTouch { get; set; } = true;
    public static Vector2 Mouse { get; private set; }
    public static float Wheel { get; private set; }
    /// <summary>What was pressed last belongs to a gamepad.</summary>
    public static bool IsPadInUse { get; private set; }
    /// <summary>The last touch was on the screen itself, not by mouse, keys or gamepad.</summary>
    public static bool IsFingerInUse { get; private set; }
    /// <summary>Nobody moves a finger, holds a key or turns the mouse's wheel.</summary>
    public static bool IsIdle => fingers.AreAtRest && !keys.AreAnyDown && Wheel == 0;
    public static bool IsDown(int button) => buttons.IsDown(button);
    public static bool WentDown(int button) => buttons.WentDown(button);
    public static bool WentUp(int button) => buttons.WentUp(button);
    public static bool IsDown(Keys key) => keys.IsDown((int)key);
    public static bool WentDown(Keys key) => keys.WentDown((int)key);
    public static bool WentUp(Keys key) => keys.WentUp((int)key);

    /// <summary>The step Input. What cannot happen in one frame, as press and release of a quick click, waits for the next.</summary>
    internal static void Take()
    {
        buttons.Begin();
        keys.Begin();
        fingers.Begin();
        Wheel = 0;
        hasTyped = false;
        if (letsGo)
        {
            fingers.Cancel();
            buttons.Release();
            keys.Release();
            letsGo = false;
        }
        (waiting, late) = (late, waiting);
        late.Clear();
        foreach (var e in waiting) Take(e);
        foreach (var e in InputQueue.Events) Take(e);
        InputQueue.Events.Clear();
        fingers.Finish(IsMultiTouch);
    }

    static void Take(InputEvent e)
    {
        // the order of one device's events holds: after one that waits, all wait
        foreach (var other in late)
            if (Family(other.Kind) == Family(e.Kind) && (other.Code == e.Code || IsTyped(other) && IsTyped(e))) { late.Add(e); return; }
        bool isDown = e.Kind is InputKind.KeyDown or InputKind.ButtonDown or InputKind.FingerDown;
        if (isDown || e.Kind is InputKind.KeyUp or InputKind.ButtonUp or InputKind.FingerUp) Judge(isDown, e.Position);
        if (isDown)
            (IsPadInUse, IsFingerInUse) = (e.Kind == InputKind.KeyDown && e.Code is >= (int)Keys.PadA and <= (int)Keys.PadShoulderRight, e.Kind == InputKind.FingerDown);
        bool done = e.Kind switch
        {
            InputKind.KeyDown or InputKind.KeyUp => Key(e),
            InputKind.ButtonDown or InputKind.ButtonUp => Button(e),
            InputKind.MouseMove => Move(e.Position),
            InputKind.FingerDown or InputKind.FingerMove or InputKind.FingerUp or InputKind.FingerCancel when IsForWindow(e) => Point(e),
            InputKind.FingerDown => fingers.Down(e.Code, e.Position),
            InputKind.FingerMove => fingers.Move(e.Code, e.Position),
            InputKind.FingerUp => fingers.Up(e.Code, e.Position, Phase.Ended),
            InputKind.FingerCancel => fingers.Up(e.Code, e.Position, Phase.Canceled),
            _ => Turn(Math.Abs(e.Position.X) > Math.Abs(e.Position.Y) ? -e.Position.X : e.Position.Y),      // to the right is on, as down is
        };
        if (!done) late.Add(e);
    }

    static int Family(InputKind kind) => kind switch
    {
        InputKind.KeyDown or InputKind.KeyUp => 0,
        InputKind.ButtonDown or InputKind.ButtonUp or InputKind.MouseMove => 1,
        InputKind.Wheel => 2,
        _ => 3,
    };

    static bool Turn(float by)
    {
        Wheel += by;
        return true;
    }

    // What is typed keeps its order: one digit in each frame.
    static bool hasTyped;
    static bool IsTyped(InputEvent e) => Family(e.Kind) == 0 && e.Code is >= (int)Keys.Digit0 and <= (int)Keys.Backspace;

    static bool Key(InputEvent e)
    {
        bool down = e.Kind == InputKind.KeyDown, types = down && IsTyped(e);
        if (types && hasTyped) return false;
        hasTyped |= types;
        return keys.Set(e.Code, down);
    }

    static bool Button(InputEvent e)
    {
        bool down = e.Kind == InputKind.ButtonDown;
        if (!buttons.Set(e.Code, down)) return false;
        Mouse = e.Position;
        if (e.Code != 0) return true;
        if (!down) fingers.ReleaseMouse(e.Position);
        else if (!DebugGui.Covers(e.Position)) fingers.Down(Fingers.Mouse, e.Position);
        return true;
    }

    // A finger on a developers' window is its mouse, and nobody else's finger.
    static int? windowFinger;
    static bool IsForWindow(InputEvent e) => windowFinger == e.Code || e.Kind == InputKind.FingerDown && windowFinger == null && DebugGui.Covers(e.Position);

    static bool Point(InputEvent e)
    {
        if (e.Kind != InputKind.FingerMove && !buttons.Set(0, e.Kind == InputKind.FingerDown)) return false;
        Mouse = e.Position;
        if (e.Kind != InputKind.FingerMove) windowFinger = e.Kind == InputKind.FingerDown ? e.Code : null;
        return true;
    }

    static bool Move(Vector2 to)
    {
        if (buttons.IsDown(0) && !fingers.MoveMouse(to, keys.IsDown((int)Keys.Ctrl))) return false;
        Mouse = to;
        return true;
    }

    /// <summary>A tap has changed what one sees: the rest of a double tap touches nothing, nor does drumming for so many seconds. Where the next tap would
    /// take back what this one did, that is for ever.</summary>
    public static void Answered(float drumming = 3)
    {
        Answers++;
        fingers.Answered(drumming);
    }
    /// <summary>Whoever presses a button by another way than a touch sees by it whether that was such an answer.</summary>
    public static int Answers { get; private set; }

    /// <summary>The window lost its focus: nothing stays pressed. Whatever was pressed at that very moment would never hear of its end.</summary>
    internal static void LetGo()
    {
        late.Clear();
        InputQueue.Events.Clear();
        letsGo = true;
    }
    static bool letsGo;
}
