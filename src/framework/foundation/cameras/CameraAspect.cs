namespace Vorel.Cameras;

public enum CameraDimension { Width, Height }

/// <summary>Between which screen shapes the picture fills the window; beyond them bars appear.</summary>
public class CameraAspect : DataAsset
{
    public const float DefaultCameraWidth = 768;

    [Stored] public bool _changeOrthographicSize = true;
    [Stored] public Vector2 _screenSizeTallest = Vector2.One;
    [Stored] public Vector2 _screenSizeWidest = Vector2.One;
    [Stored] public CameraDimension _fitTo = CameraDimension.Width;
    [Stored] public float _fixedCameraWidth = DefaultCameraWidth;

    public bool ChangeOrthographicSize => _changeOrthographicSize;
    public CameraDimension FitTo => _fitTo;
    public float FixedCameraWidth => _fixedCameraWidth;

    public void Get(out float min, out float max)
    {
        float tallest = _screenSizeTallest.X / _screenSizeTallest.Y;
        float widest = _screenSizeWidest.X / _screenSizeWidest.Y;
        (min, max) = (Math.Min(tallest, widest), Math.Max(tallest, widest));
    }
}

public class CameraSizeCalculator
{
    public const string CameraAspectPath = "Prefabs/Cameras/CameraAspect";

    CameraAspect? _aspectLimits;
    float? _orthographicSize;
    float _aspectRatio;
    Area _viewPort;

    public void CalculateAspect()
    {
        if (_aspectLimits == null) _aspectLimits = Resources.Load<CameraAspect>(CameraAspectPath);
        _orthographicSize = null;
        if (_aspectLimits == null) return;

        _aspectLimits.Get(out float min, out float max);
        float screen = (float)Host.Width / Host.Height;
        _viewPort = new Area(0, 0, 1, 1);
        if (_aspectLimits.FitTo == CameraDimension.Width)
        {
            if (screen > max) BarsLeftAndRight(max);
            else BarsAboveAndBelow(Math.Max(screen, min));
        }
        else if (_aspectLimits.FitTo == CameraDimension.Height)
        {
            if (screen >= min) BarsLeftAndRight(Math.Min(screen, max));
            else BarsAboveAndBelow(min);
        }
    }

    public void ApplyAspect(Camera camera)
    {
        if (_aspectLimits == null) return;
        if (_orthographicSize is { } size) camera.Size = size;
        camera.Aspect = _aspectRatio;
        camera.Viewport = _viewPort;
    }

    void BarsAboveAndBelow(float aspect)
    {
        _aspectRatio = aspect;
        if (_aspectLimits!.ChangeOrthographicSize) _orthographicSize = _aspectLimits.FixedCameraWidth / aspect * 0.5f;
        float height = Host.Width / aspect / Host.Height;
        _viewPort = new Area(0, (1 - height) * 0.5f, 1, height);
    }

    void BarsLeftAndRight(float aspect)
    {
        _aspectRatio = aspect;
        float width = aspect * Host.Height / Host.Width;
        _viewPort = new Area((1 - width) * 0.5f, 0, width, 1);
    }
}
