namespace Vorel.Analytics;

/// <summary>Stack of the open contexts.</summary>
public static partial class VorelTelemetry
{
    static readonly Stack<TelemetryContext> s_contextStack = new();

    public static void StartContext(TelemetryContext telemetryContext) => s_contextStack.Push(telemetryContext);

    public static void EndContext()
    {
        if (!s_contextStack.TryPeek(out var top)) return;
        top.LogEvents();
        s_contextStack.Pop();
    }

    public static void ClearContext() => s_contextStack.Clear();

    public static TelemetryContext? GetCurrentContext()
    {
        if (s_contextStack.TryPeek(out var top)) return top;
        Log.Error("There is no context on the stack");
        return null;
    }

    /// <summary>Names of all open contexts, oldest first, each followed by a dot.</summary>
    public static string GetFullContext() => string.Concat(s_contextStack.Reverse().Select(context => context.ContextName + "."));
}
