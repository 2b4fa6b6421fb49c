using Silk.NET.OpenGL;

namespace Engine;

/// <summary>How long a graphics card takes for its pictures. It tells some pictures later, and nobody waits for that.</summary>
static partial class Gpu
{
    const int Unanswered = 8;                        // so many, and the next picture is not timed
    static readonly Queue<uint> timed = new(), spare = new();
    static uint timing;

    static void BeginTime()
    {
        if (timing != 0) Gl.EndQuery(QueryTarget.TimeElapsed);                             // the picture before was never shown: it does not count
        else if (IsSoftware || timed.Count > Unanswered) return;
        else timing = spare.TryDequeue(out uint it) ? it : Gl.GenQuery();
        Gl.BeginQuery(QueryTarget.TimeElapsed, timing);
    }

    internal static void EndTime()
    {
        if (timing == 0) return;
        Gl.EndQuery(QueryTarget.TimeElapsed);
        timed.Enqueue(timing);
        timing = 0;
    }

    /// <summary>Milliseconds for an earlier picture, if there is news.</summary>
    internal static double? Took()
    {
        if (!timed.TryPeek(out uint it)) return null;
        Gl.GetQueryObject(it, QueryObjectParameterName.ResultAvailable, out uint isKnown);
        if (isKnown == 0) return null;
        Gl.GetQueryObject(it, QueryObjectParameterName.Result, out ulong nanoseconds);
        spare.Enqueue(timed.Dequeue());
        return nanoseconds / 1e6;
    }
}
