using System.Collections.Concurrent;

namespace Engine;

public static class Messages
{
    static readonly ConcurrentQueue<(Action work, object? run)> posted = new();
    static readonly AsyncLocal<object?> origin = new();                                   // the run in which a worker began: tasks and threads inherit it
    static object? run;
    static int mainThread = Environment.CurrentManagedThreadId;

    static Messages() => Statics.OnReset(posted.Clear);

    internal static bool IsMain => Environment.CurrentManagedThreadId == mainThread;
    internal static void ClaimMain()
    {
        mainThread = Environment.CurrentManagedThreadId;
        origin.Value = run = new();
    }

    /// <summary>Runs work on the main thread at the start of a later frame; may be called from any thread. What workers of an ended run
    /// still answer is dropped.</summary>
    public static void Post(Action work) => posted.Enqueue((work, origin.Value));

    internal static bool AreWaiting => !posted.IsEmpty;

    /// <summary>The step Posted. What is posted meanwhile waits for the next frame.</summary>
    internal static void Deliver()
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
        if (!IsMain)
        {
            Post(() => Send(node, method, text));
            return;
        }
        var target = Node.Named(node);
        if (target is not { Exists: true } || !Calls.Named(target, method, text)) Log.Warning($"Nobody takes the message {method} for \"{node}\"");
    }
}
