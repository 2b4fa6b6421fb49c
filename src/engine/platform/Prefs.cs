namespace Engine;

// one JSON file, written a moment after the last change and on Flush, suspension, quit
public static class Prefs
{
    public static int Int(string key, int otherwise = 0) => default!;
    public static float Float(string key, float otherwise = 0) => default!;
    public static string Text(string key, string otherwise = "") => default!;
    public static void Set(string key, int value) { }
    public static void Set(string key, float value) { }
    public static void Set(string key, string value) { }
    public static bool Has(string key) => default!;
    public static void Remove(string key) { }
    public static void Clear() { }
    public static void Flush() { }
}
