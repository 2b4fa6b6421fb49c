namespace Engine;

public static class Log
{
    static Log() => Statics.OnReset(() => Written = null);

    /// <summary>Level ("plain", "warning", "error") and text, on the main thread.</summary>
    public static event Action<string, string>? Written;

    internal static bool IsSilent;                                                        // tests read Written instead of the console

    internal static bool IsTerse;                                                         // players only see warnings and errors

    public static void Info(string text) => Write("plain", text);
    public static void Warning(string text) => Write("warning", text);
    public static void Error(string text) => Write("error", text);

    /// <summary>For what is no cause for concern: passed to listeners, but not printed to the terminal.</summary>
    public static void Debug(string text) => Write("plain", text, isQuiet: true);
    public static void Error(Exception error) => Write("error", error.ToString());

    static void Write(string level, string text, bool isQuiet = false)
    {
        if (!MainThread.IsCurrent)
        {
            MainThread.Post(() => Write(level, text, isQuiet));
            return;
        }
        if (!IsSilent && !isQuiet && !(IsTerse && level == "plain"))
            (level == "plain" ? Console.Out : Console.Error).WriteLine(level == "plain" ? text : $"{level}: {text}");
        try { Written?.Invoke(level, text); }
        catch (Exception error) { Console.Error.WriteLine(error); }                       // logging this would call the failing listener again
    }
}
