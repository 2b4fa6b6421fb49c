namespace Engine;

// the program, its window and the machine
public static class Host
{
    public static void Run(HostOptions options) { }
    public static void Quit() { }
    public static void Minimise() { }
    public static int Ask(string title, string text, params string[] buttons) => default!;
    public static bool RunsUnfocused { get; set; }
    public static bool StaysAwake { get; set; }
    public static bool CanDrawEffects { get; }
    public static float RenderScale { get; set; }
    public static string DataFolder { get; } = "";
    public static string ContentFolder { get; } = "";
    public static string Id { get; } = "";                                                // Id: 32 hex digits in a file of its own
    public static int Width { get; }
    public static int Height { get; }
    public static float Dpi { get; set; }
    public static float Diagonal { get; set; }                                            // 96 and 13 unless set
    public static Area SafeArea { get; }
    public static event Action? Resized { add { } remove { } }                            // aspect, sizes and widgets follow
    public static int Memory { get; }
    public static long FreeBytes { get; }
    public static string Language { get; } = "";
    public static string Version { get; } = "";
    public static string OsVersion { get; } = "";
    public static int Platform { get; }
    public static bool IsEditor { get; }                                                  // 11; false, always
}

public sealed class HostOptions
{
    public Screen Screen;
    public bool Sound;
    public double FixedStep;
    public int Seed;
    public string? SaveFolder;
    public int Width, Height;
    public List<StageModule> Stage = [];
}

public enum Screen { Window, Offscreen, None }
