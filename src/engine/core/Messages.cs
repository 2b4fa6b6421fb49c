namespace Engine;

// Send: to a named node; Post: to the main thread
public static class Messages
{
    public static void Send(string node, string method, string? text = null) { }
    public static void Post(Action work) { }
}
