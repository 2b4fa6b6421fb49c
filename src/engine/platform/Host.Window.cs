using System.Reflection;

namespace Engine;

/// <summary>The program and its window.</summary>
public static partial class Host
{
    static Host() => Statics.OnReset(() =>
    {
        RunsUnfocused = StaysAwake = false;
        RenderScale = 1;
        MsaaSamples = 0;
        ClearColor = new(0, 0, 0);
        Dpi = 96;
        Diagonal = 13;
        Resized = null;
    });

    /// <summary>Throws a HostException when nothing can be displayed.</summary>
    internal static void StartUp(HostOptions options, Assembly caller)
    {
        Time.Begin(options.FixedStep, null);
        Frame.StartUp(options, CreateBackEnd(options), caller);
    }

    internal static BackEnd CreateBackEnd(HostOptions options) => options.WindowMode == WindowMode.Headless ? new BackEnd() : new WindowBackEnd();

    public static void Quit() => Frame.RequestClose();

    /// <summary>Returns the index of the pressed button, or -1.</summary>
    public static int ShowMessageBox(string title, string text, params string[] buttons) =>
        Window.IsOpen && !Window.IsOffscreen ? MessageBox.Show(title, text, buttons) : -1;

    /// <summary>Also works when no window could be opened.</summary>
    public static void ShowMessage(string text) => MessageBox.Show(Title, text, []);

    /// <summary>For this frame only: nothing moves, so the previous image stays and the next frame follows at once.</summary>
    public static void ReuseLastFrame() => RenderPipeline.ReusesLastFrame = true;

    public static bool RunsUnfocused { get; set; }
    public static bool StaysAwake { get; set; }                  // also without any input
    public static bool IsFullScreen { get => Window.IsFullScreen; set => Window.SetFullScreen(value); }
    /// <summary>True for French keyboards. Keys are named by position, and there an A stands where others have the Q.</summary>
    public static bool IsAzerty => InputDevices.IsAzerty;
    public static string GpuName => Gpu.Name;
    public static bool CanDrawEffects => Gpu.IsInitialized;
    public static float RenderScale { get; set; } = 1;           // of perspective cameras; orthographic ones stay sharp
    public static Color ClearColor { get; set; }                 // where no camera draws
    public static int MsaaSamples { get; set; }                  // per pixel; 0 or 1 is fastest. Chosen at startup to suit the machine
    public static int Width => Frame.BackEnd.Width;
    public static int Height => Frame.BackEnd.Height;
    /// <summary>Without the bars above and below, which appear in windows narrower than 4:3.</summary>
    public static float ViewportHeight => Math.Min(Height, Width * 0.75f);
    public static float Dpi { get; set; } = 96;
    public static float Diagonal { get; set; } = 13;
    public static Rect SafeArea => new(0, 0, Width, Height);
    public static event Action? Resized;                         // aspect ratios, sizes and widgets depend on it
    internal static void RaiseResized() => Resized?.Invoke();
}
