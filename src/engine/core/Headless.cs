using System.Numerics;

namespace Engine;

// no window, no GL, silent mixer, 1/60 s a frame, seed 1, preferences in memory
public sealed class Headless : IDisposable
{
    public static Headless Start(Action<HostOptions>? options = null) => default!;
    public void Frame(int count = 1) { }
    public void Seconds(float scaled) { }
    public void Until(Func<bool> test, float atMost = 10) { }
    public void Tap(float x, float y) { }
    public void Drag(Vector2 from, Vector2 to, float seconds) { }
    public void Press(Keys key) { }
    public DateTime Now { get; set; }
    public IReadOnlyList<string> Errors { get; } = [];                                    // Dispose fails the test on unexpected ones
    public void Dispose() { }
}

public static class Statics
{
    public static void OnReset(Action reset) { }
}
