using System.Diagnostics;
using static SDL.SDL3;

namespace Engine;

/// <summary>The mouse's arrow. It leaves the picture when the mouse rests.</summary>
static class Pointer
{
    const double Patience = 3;                                                            // seconds
    static long stirred = Stopwatch.GetTimestamp();

    internal static bool IsHidden { get; private set; }

    internal static void Stir()
    {
        stirred = Stopwatch.GetTimestamp();
        if (IsHidden) SDL_ShowCursor();
        IsHidden = false;
    }

    internal static void Rest()
    {
        if (IsHidden || Window.IsOffscreen || Stopwatch.GetElapsedTime(stirred).TotalSeconds < Patience) return;
        IsHidden = SDL_HideCursor();
    }
}
