namespace Engine;

/// <summary>Background work that the game waits for: decoding, server requests.</summary>
public static class BackgroundTasks
{
    const int Timeout = 2000, FrameDuration = 16;                                         // ms

    sealed class Count { public int Value; }

    static Count busy = new();                                                            // an ended run's workers no longer count
    static long lastStart;

    static BackgroundTasks() => Statics.OnReset(() => busy = new());

    /// <summary>Counts a worker as busy until the task is over.</summary>
    public static T Track<T>(T task) where T : Task
    {
        var count = busy;
        Interlocked.Increment(ref count.Value);
        Volatile.Write(ref lastStart, Environment.TickCount64);
        task.ContinueWith(_ => Interlocked.Decrement(ref count.Value), TaskContinuationOptions.ExecuteSynchronously);
        return task;
    }

    /// <summary>With fixed time steps, the frame waits for all workers, so that nothing depends on their speed. After the timeout, as with a server
    /// that never answers, frames merely run no faster than real time.</summary>
    internal static void WaitAll()
    {
        long end = Math.Max(Volatile.Read(ref lastStart) + Timeout, Environment.TickCount64 + FrameDuration);
        while (Volatile.Read(ref busy.Value) > 0 && !MainThread.HasPending && Environment.TickCount64 < end) Thread.Sleep(1);
    }
}
