namespace Engine;

public static class Log
{
    public static void Plain(string text) { }
    public static void Warning(string text) { }
    public static void Error(string text) { }
    public static void Error(Exception error) { }
    public static event Action<string, string>? Written { add { } remove { } }
}
