namespace Engine;

public static class DebugGui
{
    public static void Window(string title, ref Area place, Action content) { }
    public static void Label(string text, Color? color = null) { }
    public static bool Button(string text) => default!;
    public static bool Toggle(string text, bool on) => default!;
    public static void Box(Area place, Color color) { }
}
