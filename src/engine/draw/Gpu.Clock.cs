using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>How long a graphics card takes for its pictures. It tells some pictures later, and nobody waits for that.</summary>
static partial class Gpu
{
    const int Unanswered = 8;                        // so many, and the next picture is not timed
    static readonly Queue<(uint query, double told)> timed = new();
    static readonly Queue<uint> spare = new();
    static uint timing;
    static long begun;

    /// <summary>From here to EndTime nobody may be the first to touch the window's own pixels: the card waits there until the display is done with them.</summary>
    internal static void BeginTime()
    {
        if (timing != 0) Gl.EndQuery(QueryTarget.TimeElapsed);                             // the picture before was never finished: it does not count
        else if (IsSoftware || timed.Count > Unanswered) return;
        else timing = spare.TryDequeue(out uint it) ? it : Gl.GenQuery();
        Gl.BeginQuery(QueryTarget.TimeElapsed, timing);
        begun = Stopwatch.GetTimestamp();
    }

    internal static void EndTime()
    {
        if (timing == 0) return;
        Gl.EndQuery(QueryTarget.TimeElapsed);
        timed.Enqueue((timing, Stopwatch.GetElapsedTime(begun).TotalMilliseconds));
        timing = 0;
    }

    /// <summary>Milliseconds for an earlier picture, if there is news, and how long the card was being told what to draw: if it took no longer, it may have
    /// waited for that.</summary>
    internal static (double took, double told)? Took()
    {
        if (!timed.TryPeek(out var it)) return null;
        Gl.GetQueryObject(it.query, QueryObjectParameterName.ResultAvailable, out uint isKnown);
        if (isKnown == 0) return null;
        Gl.GetQueryObject(it.query, QueryObjectParameterName.Result, out ulong nanoseconds);
        spare.Enqueue(timed.Dequeue().query);
        return (nanoseconds / 1e6, it.told);
    }
}
