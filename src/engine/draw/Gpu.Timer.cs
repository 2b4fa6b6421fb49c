using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Measures how long the GPU takes for a frame. Results arrive some frames later, and nothing waits for them.</summary>
static partial class Gpu
{
    const int MaxPendingQueries = 8;                 // with more than these, the next frame is not timed
    static readonly Queue<(uint query, double submitTime)> pendingQueries = new();
    static readonly Queue<uint> freeQueries = new();
    static uint activeQuery;
    static long timerStart;

    /// <summary>Call it after the frame's first access to the window's pixels: there the GPU waits for the display, which must not count.</summary>
    internal static void BeginTimer()
    {
        if (activeQuery != 0) Gl.EndQuery(QueryTarget.TimeElapsed);                        // the previous frame was never finished: it does not count
        else if (IsSoftware || pendingQueries.Count > MaxPendingQueries) return;
        else activeQuery = freeQueries.TryDequeue(out uint it) ? it : Gl.GenQuery();
        Gl.BeginQuery(QueryTarget.TimeElapsed, activeQuery);
        timerStart = Stopwatch.GetTimestamp();
    }

    internal static void EndTimer()
    {
        if (activeQuery == 0) return;
        Gl.EndQuery(QueryTarget.TimeElapsed);
        pendingQueries.Enqueue((activeQuery, Stopwatch.GetElapsedTime(timerStart).TotalMilliseconds));
        activeQuery = 0;
    }

    /// <summary>Returns the GPU time of an earlier frame in milliseconds, if available, and how long its commands took to submit: if the GPU took no
    /// longer than that, it may have waited for them.</summary>
    internal static (double gpuTime, double submitTime)? ReadTimer()
    {
        if (!pendingQueries.TryPeek(out var it)) return null;
        Gl.GetQueryObject(it.query, QueryObjectParameterName.ResultAvailable, out uint isAvailable);
        if (isAvailable == 0) return null;
        Gl.GetQueryObject(it.query, QueryObjectParameterName.Result, out ulong nanoseconds);
        freeQueries.Enqueue(pendingQueries.Dequeue().query);
        return (nanoseconds / 1e6, it.submitTime);
    }
}
