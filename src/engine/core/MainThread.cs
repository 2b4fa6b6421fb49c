using System.Collections.Concurrent;

namespace Engine;

public static class MainThread
{
    static readonly ConcurrentQueue<(Action work, object? run)> posted = new();
    static readonly AsyncLocal<object?> origin = new();                                   // run that started a worker: tasks and threads inherit it
    static object? run;
    static int mainThread = Environment.CurrentManagedThreadId;

    static MainThread() => Statics.OnReset(posted.Clear);

    internal static bool IsCurrent => Environment.CurrentManagedThreadId == mainThread;
    internal static void Claim()
    {
        mainThread = Environment.CurrentManagedThreadId;
        origin.Value = run = new();
    }

    /// <summary>Runs work on the main thread at the start of a later frame; may be called from any thread. Answers from workers of an ended run
    /// are dropped.</summary>
    public static void Post(Action work) => posted.Enqueue((work, origin.Value));

    internal static bool HasPending => !posted.IsEmpty;

    /// <summary>Runs in the Posted step. Work posted meanwhile waits for the next frame.</summary>
    internal static void RunPosted()
    {
        for (int left = posted.Count; left > 0 && posted.TryDequeue(out var it); left--)
        {
            if (it.run != null && it.run != run) continue;
            try { it.work(); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    /// <summary>Calls a method by name on all components of a named node that have it.</summary>
    public static void Send(string node, string method, string? text = null)
    {
        if (!IsCurrent)
        {
            Post(() => Send(node, method, text));
            return;
        }
        var target = Node.FindByName(node);
        if (target is not { Exists: true } || !Invoker.Invoke(target, method, text)) Log.Warning($"No component of \"{node}\" handles the message {method}");
    }
}
