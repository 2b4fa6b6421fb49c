namespace Engine;

/// <summary>Work beside the frames that somebody waits for: decoding, questions to servers.</summary>
public static class Workers
{
    sealed class Count { public int Value; }

    static Count busy = new();                                                            // an ended run's workers count no more

    static Workers() => Statics.OnReset(() => busy = new());

    internal static bool AreBusy => Volatile.Read(ref busy.Value) > 0;

    public static Task Run(Action work) => Run(() =>
    {
        work();
        return Task.CompletedTask;
    });

    public static async Task Run(Func<Task> work)
    {
        var count = busy;
        Interlocked.Increment(ref count.Value);
        try { await Task.Run(work).ConfigureAwait(false); }
        finally { Interlocked.Decrement(ref count.Value); }
    }
}
