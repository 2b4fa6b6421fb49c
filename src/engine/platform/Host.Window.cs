using System.Reflection;

namespace Engine;

/// <summary>The program and its window.</summary>
public static partial class Host
{
    static Host() => Statics.OnReset(() =>
    {
        RunsUnfocused = StaysAwake = false;
        RenderScale = 1;
        Samples = 0;
        Margins = new(0, 0, 0);
        Dpi = 96;
        Diagonal = 13;
        Resized = null;
    });

    /// <summary>Throws a HostException when there can be no picture.</summary>
    internal static void Begin(HostOptions options, Assembly caller)
    {
        Time.Begin(options.FixedStep, null);
        Frame.Begin(options, BackEndFor(options), caller);
    }

    internal static BackEnd BackEndFor(HostOptions options) => options.Screen == Screen.None ? new BackEnd() : new WindowBackEnd();

    public static void Quit() => Frame.Close();

    /// <summary>The index of the button pressed, or -1.</summary>
    public static int Ask(string title, string text, params string[] buttons) =>
        Window.IsOpen && !Window.IsOffscreen ? MessageBox.Ask(title, text, buttons) : -1;

    /// <summary>Also where no window could be opened.</summary>
    public static void Tell(string text) => MessageBox.Ask(Title, text, []);

    /// <summary>For this frame: nothing moves, so the picture before it stays and the next frame follows at once.</summary>
    public static void KeepPicture() => Drawing.IsKept = true;

    public static bool RunsUnfocused { get; set; }
    public static bool StaysAwake { get; set; }                  // also while nobody touches anything
    public static bool IsFullScreen { get => Window.IsFull; set => Window.SetFull(value); }
    /// <summary>Letters belong to places on the keyboard; on a French one an A stands where others have the Q.</summary>
    public static bool HasFrenchKeys => Devices.HasFrenchKeys;
    public static string Graphics => Gpu.Name;
    public static bool CanDrawEffects => Gpu.IsUp;
    public static float RenderScale { get; set; } = 1;           // of cameras with depth; flat ones stay sharp
    public static Color Margins { get; set; }                    // where no camera draws
    public static int Samples { get; set; }                      // of each pixel; 0 or 1 is quickest. Set at start to what the machine does easily
    public static int Width => Frame.BackEnd.Width;
    public static int Height => Frame.BackEnd.Height;
    /// <summary>Without the bars above and below: they lie in windows that are narrower than 4:3.</summary>
    public static float PictureHeight => Math.Min(Height, Width * 0.75f);
    public static float Dpi { get; set; } = 96;
    public static float Diagonal { get; set; } = 13;
    public static Area SafeArea => new(0, 0, Width, Height);
    public static event Action? Resized;                         // aspect, sizes and widgets follow
    internal static void WasResized() => Resized?.Invoke();
}
