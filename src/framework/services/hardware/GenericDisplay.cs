namespace Vorel.Hardware.Devices;

/// <summary>Reports the window, which is all that a desktop game knows of its display.</summary>
public class GenericDisplay : IDisplay
{
    public float AspectRatio => Ratio(Resolution);
    public float NativeAspectRatio => Ratio(NativeResolution);
    public (int width, int height) Resolution => (Host.Width, Host.Height);
    public (int width, int height) NativeResolution => (Host.Width, Host.Height);
    public bool IsActive => true;
    public bool IsMain => true;
    public IReadOnlyList<Rect> Cutouts => [];
    public float DensityDpi => Host.Dpi;
    public int DensityScale => GetDensityScale(DensityDpi);
    public bool IsFullScreen { get => Host.IsFullScreen; set => Host.IsFullScreen = value; }
    public bool IsLandscape => GetIsLandscape(Orientation);
    public bool IsPortrait => GetIsPortrait(Orientation) && AspectRatio < 1;
    public ScreenOrientation Orientation => Host.Width >= Host.Height ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;
    public float PhysicalSize => Host.Diagonal;                                           // of the screen, not of the window
    public Rect SafeArea => Host.SafeArea;

    public static int GetDensityScale(float dpi) => dpi >= 400 ? 3 : dpi >= 326 ? 2 : dpi >= 163 ? 1 : 0;
    public static bool GetIsLandscape(ScreenOrientation orientation) => orientation is ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight;
    public static bool GetIsPortrait(ScreenOrientation orientation) => orientation is ScreenOrientation.Portrait or ScreenOrientation.PortraitUpsideDown;
    public static float GetDiagonalSizeInInches(int width, int height, float dpi) => dpi > 0 ? GetDiagonalSizeInPixels(width, height) / dpi : 0;
    public static int GetDiagonalSizeInPixels(int width, int height) => (int)GetHypotenuse(width, height);
    public static double GetHypotenuse(double a, double b) => Math.Sqrt(a * a + b * b);

    static float Ratio((int width, int height) size) => size.height > 0 ? (float)size.width / size.height : 0;
}
