using System.Diagnostics;

namespace Engine;

/// <summary>A software renderer fills pixels when told to. Told in portions, it fills while the next things are prepared; on a
/// busy machine each portion costs more than it wins. So both ways are tried now and then, and the quicker one is kept.</summary>
static class Pace
{
    internal const int Portion = 18000;              // triangles
    const int Trial = 12, Trials = 16, Rest = 2400;  // frames, turns, frames
    const double Worth = 0.93;                       // of the other's time, as a root
    static readonly double[] took = [0, 0];
    static int frame = -90;                          // the first ones say nothing
    static long start;
    static bool isBetter;

    internal static bool IsInPortions { get; private set; }

    internal static void Begin() => start = Stopwatch.GetTimestamp();

    /// <summary>Before waiting for the frame rate.</summary>
    internal static void End()
    {
        if (!Gpu.IsSoftware || start == 0) return;
        double now = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        if (frame < 0) { frame++; return; }
        int at = frame++ % (Trial * Trials + Rest);
        if (at >= Trial * Trials) { IsInPortions = isBetter; return; }
        if (at == 0) took[0] = took[1] = 0;
        if (at % Trial > 2) took[at / Trial % 2] += Math.Sqrt(now);          // roots: single long frames count less
        if (at == Trial * Trials - 1) isBetter = took[1] < took[0] * Worth;
        IsInPortions = (at + 1) / Trial % 2 == 1;
    }
}
