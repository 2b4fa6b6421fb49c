using System.Numerics;

namespace Engine;

public enum Keys { Escape, Return, Space, Left, Right, Up, Down, A, D, S, W, Ctrl, Shift, Alt, F11, PadA, PadB, PadX, PadY, PadStart, PadLeft, PadRight, PadUp, PadDown }

public enum Phase { Began, Moved, Stationary, Ended, Canceled }

public readonly struct Touch
{
    public int Finger { get; }
    public Vector2 Position { get; }
    public Vector2 Delta { get; }
    public float DeltaTime { get; }
    public int Taps { get; }
    public Phase Phase { get; }
}

public static class Input
{
    public static ReadOnlySpan<Touch> Touches => default;                                 // real fingers, or the mouse's left button as finger 0
    public static bool IsMultiTouch { get; set; }
    public static Vector2 Mouse { get; }
    public static bool IsDown(int button) => default!;
    public static bool WentDown(int button) => default!;
    public static bool WentUp(int button) => default!;
    public static float Wheel { get; }
    public static bool IsDown(Keys key) => default!;
    public static bool WentDown(Keys key) => default!;
    public static bool WentUp(Keys key) => default!;
}
