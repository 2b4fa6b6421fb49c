namespace Engine;

// The program and its window.
public static partial class Host
{
    public static void Run(HostOptions options)
    {
        Frame.Begin(options, new BackEnd());
        while (!Frame.IsOver) Frame.Run();
        Frame.End();
    }

    public static void Quit() => Frame.Close();
    public static void Minimise() { }
    public static int Ask(string title, string text, params string[] buttons) => 0;
    public static bool RunsUnfocused { get; set; }
    public static bool StaysAwake { get; set; }
    public static bool CanDrawEffects { get; }
    public static float RenderScale { get; set; } = 1;
    public static int Width => Frame.BackEnd.Width;
    public static int Height => Frame.BackEnd.Height;
    public static float Dpi { get; set; } = 96;
    public static float Diagonal { get; set; } = 13;
    public static Area SafeArea => new(0, 0, Width, Height);
    public static event Action? Resized;                                                  // aspect, sizes and widgets follow
    internal static void WasResized() => Resized?.Invoke();
}
