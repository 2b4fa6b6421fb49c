namespace Engine;

internal enum InputKind { FingerDown, FingerMove, FingerUp, FingerCancel, MouseMove, ButtonDown, ButtonUp, Wheel, KeyDown, KeyUp }

/// <summary>Code: finger, mouse button or (int)Keys. Position: pixels from the bottom left; for the wheel its turn, to the right and up.</summary>
internal readonly record struct InputEvent(InputKind Kind, int Code = 0, Vector2 Position = default);

/// <summary>What the window, a script or a test did since the last frame. Input takes it at its step.</summary>
internal static class InputQueue
{
    public static readonly List<InputEvent> Events = [];
    public static long Latest { get; private set; } = Environment.TickCount64;            // ms, when somebody did something

    public static void Add(InputKind kind, int code = 0, Vector2 position = default)
    {
        Events.Add(new(kind, code, position));
        Latest = Environment.TickCount64;
    }
}
