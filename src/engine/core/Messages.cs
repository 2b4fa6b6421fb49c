using System.Collections.Concurrent;

namespace Engine;

public static class Messages
{
    static readonly ConcurrentQueue<Action> posted = new();
    static int mainThread = Environment.CurrentManagedThreadId;

    static Messages() => Statics.OnReset(posted.Clear);

    internal static bool IsMain => Environment.CurrentManagedThreadId == mainThread;
    internal static void ClaimMain() => mainThread = Environment.CurrentManagedThreadId;

    /// <summary>Runs work on the main thread at the start of a later frame; may be called from any thread.</summary>
    public static void Post(Action work) => posted.Enqueue(work);

    /// <summary>The step Posted. What is posted meanwhile waits for the next frame.</summary>
    internal static void Deliver()
    {
        for (var left = posted.Count; left > 0 && posted.TryDequeue(out var work); left--)
        {
            try { work(); }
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
