namespace Engine;

// What the program knows about the machine it runs on.
public static partial class Host
{
    public static string DataFolder { get; } = "";
    public static string ContentFolder { get; } = "";
    public static string Id { get; } = "";                                                // Id: 32 hex digits in a file of its own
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
