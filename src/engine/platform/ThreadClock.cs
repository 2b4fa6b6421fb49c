using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Beside a software renderer the main thread also waits in the midst of drawing, for pixels or for a core that others keep busy. This clock stands
/// still meanwhile. Where there is none, all time counts as work.</summary>
static partial class ThreadClock
{
    const int OfThread = 3;

    /// <summary>Seconds that the calling thread has worked.</summary>
    internal static double Now => OperatingSystem.IsLinux() && Read(OfThread, out var it) == 0
        ? it.Seconds + it.Nanoseconds / 1e9 : Stopwatch.GetElapsedTime(0).TotalSeconds;

    struct Moment { public nint Seconds, Nanoseconds; }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int Read(int clock, out Moment now);
}
