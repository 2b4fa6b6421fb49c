namespace Vorel.Hardware.Devices;

public enum ScreenOrientation { Portrait = 1, PortraitUpsideDown, LandscapeLeft, LandscapeRight }

public interface IDisplay
{
    float AspectRatio { get; }
    float NativeAspectRatio { get; }
    (int width, int height) Resolution { get; }                                           // rendered size
    (int width, int height) NativeResolution { get; }
    bool IsActive { get; }
    bool IsMain { get; }
    IReadOnlyList<Rect> Cutouts { get; }
    float DensityDpi { get; }
    int DensityScale { get; }                                                             // 0 (coarse) to 3 (fine)
    bool IsFullScreen { get; set; }
    bool IsLandscape { get; }
    bool IsPortrait { get; }
    ScreenOrientation Orientation { get; }
    float PhysicalSize { get; }                                                           // diagonal in inches
    Rect SafeArea { get; }
}
