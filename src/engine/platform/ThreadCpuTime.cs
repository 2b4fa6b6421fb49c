using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>With a software renderer, the main thread also waits in the middle of drawing, for pixels or for a busy core. This clock stops meanwhile.
/// Where it is not available, all time counts as work.</summary>
static partial class ThreadCpuTime
{
    const int ThreadCpuTimeId = 3;

    /// <summary>CPU seconds used by the calling thread.</summary>
    internal static double Now => OperatingSystem.IsLinux() && GetTime(ThreadCpuTimeId, out var it) == 0
        ? it.Seconds + it.Nanoseconds / 1e9 : Stopwatch.GetElapsedTime(0).TotalSeconds;

    struct TimeSpec { public nint Seconds, Nanoseconds; }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out TimeSpec now);
}
