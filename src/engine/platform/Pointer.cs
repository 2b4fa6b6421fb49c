using System.Diagnostics;
using static SDL.SDL3;

namespace Engine;

/// <summary>The mouse's arrow. It leaves the picture when the mouse rests.</summary>
static class Pointer
{
    const double Patience = 3;                                                            // seconds
    static long stirred = Stopwatch.GetTimestamp();

    internal static void Stir()
    {
        stirred = Stopwatch.GetTimestamp();
        SDL_ShowCursor();
    }

    internal static void Rest()
    {
        if (Stopwatch.GetElapsedTime(stirred).TotalSeconds >= Patience) SDL_HideCursor();
    }
}
