namespace Engine;

// One frame after another, and what the window tells about focus and closing.
internal static class Frame
{
    public static BackEnd BackEnd { get; private set; } = new();
    public static bool IsOver { get; private set; }                                       // closed: no frame follows

    public static void Begin(HostOptions options, BackEnd backEnd) { BackEnd = backEnd; }
    public static void Run() { }
    public static void End() { }

    public static void Focus(bool on) { }
    public static void Suspend(bool on) { }
    public static void Close() { }
}
