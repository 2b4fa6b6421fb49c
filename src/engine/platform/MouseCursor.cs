using System.Diagnostics;
using static SDL.SDL3;

namespace Engine;

/// <summary>Hides the mouse pointer while the mouse rests.</summary>
static class MouseCursor
{
    const double HideDelay = 3;                                                           // seconds
    static long lastMoved = Stopwatch.GetTimestamp();

    internal static void Show()
    {
        lastMoved = Stopwatch.GetTimestamp();
        SDL_ShowCursor();
    }

    internal static void HideWhenIdle()
    {
        if (Stopwatch.GetElapsedTime(lastMoved).TotalSeconds >= HideDelay) SDL_HideCursor();
    }
}
