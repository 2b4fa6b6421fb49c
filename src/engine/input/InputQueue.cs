namespace Engine;

internal enum InputKind { FingerDown, FingerMove, FingerUp, FingerCancel, MouseMove, ButtonDown, ButtonUp, Wheel, KeyDown, KeyUp }

/// <summary>Code: finger, mouse button or (int)Keys. Position: pixels from the bottom left; for the wheel its movement, right and up.</summary>
internal readonly record struct InputEvent(InputKind Kind, int Code = 0, Vector2 Position = default);

/// <summary>Events from the window, a script or a test since the last frame. Input takes them in its step.</summary>
internal static class InputQueue
{
    public static readonly List<InputEvent> Events = [];
    public static long LastInputTime { get; private set; } = Environment.TickCount64;     // ms

    public static void Add(InputKind kind, int code = 0, Vector2 position = default)
    {
        Events.Add(new(kind, code, position));
        LastInputTime = Environment.TickCount64;
    }
}
