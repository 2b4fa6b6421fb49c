namespace Engine;

/// <summary>Work beside the frames that somebody waits for: decoding, questions to servers.</summary>
public static class Workers
{
    const int Grace = 2000, Frame = 16;                                                   // ms

    sealed class Count { public int Value; }

    static Count busy = new();                                                            // an ended run's workers count no more
    static long latest;

    static Workers() => Statics.OnReset(() => busy = new());

    /// <summary>From now until the task is over a worker is busy.</summary>
    public static T Watch<T>(T task) where T : Task
    {
        var count = busy;
        Interlocked.Increment(ref count.Value);
        Volatile.Write(ref latest, Environment.TickCount64);
        task.ContinueWith(_ => Interlocked.Decrement(ref count.Value), TaskContinuationOptions.ExecuteSynchronously);
        return task;
    }

    /// <summary>In equal steps nothing depends on how quick a worker is: the frame waits. One that takes very long, such as a server
    /// that never answers, is only not outrun: time is then no faster than the real one.</summary>
    internal static void Wait()
    {
        long end = Math.Max(Volatile.Read(ref latest) + Grace, Environment.TickCount64 + Frame);
        while (Volatile.Read(ref busy.Value) > 0 && !Messages.AreWaiting && Environment.TickCount64 < end) Thread.Sleep(1);
    }
}
