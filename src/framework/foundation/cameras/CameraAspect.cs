namespace Vorel.Cameras;

public enum CameraDimension { Width, Height }

/// <summary>The range of aspect ratios in which the image fills the window. Outside it, bars appear.</summary>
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
    Rect _viewPort;

    public void CalculateAspect()
    {
        if (_aspectLimits == null) _aspectLimits = Resources.Load<CameraAspect>(CameraAspectPath);
        _orthographicSize = null;
        if (_aspectLimits == null) return;

        _aspectLimits.Get(out float min, out float max);
        float screenAspect = (float)Host.Width / Host.Height;
        _viewPort = new Rect(0, 0, 1, 1);
        if (_aspectLimits.FitTo == CameraDimension.Width)
        {
            if (screenAspect > max) ApplyPillarbox(max);
            else ApplyLetterbox(Math.Max(screenAspect, min));
        }
        else if (_aspectLimits.FitTo == CameraDimension.Height)
        {
            if (screenAspect >= min) ApplyPillarbox(Math.Min(screenAspect, max));
            else ApplyLetterbox(min);
        }
    }

    public void ApplyAspect(Camera camera)
    {
        if (_aspectLimits == null) return;
        if (_orthographicSize is { } size) camera.Size = size;
        camera.Aspect = _aspectRatio;
        camera.Viewport = _viewPort;
    }

    void ApplyLetterbox(float aspect)
    {
        _aspectRatio = aspect;
        if (_aspectLimits!.ChangeOrthographicSize) _orthographicSize = _aspectLimits.FixedCameraWidth / aspect * 0.5f;
        float height = Host.Width / aspect / Host.Height;
        _viewPort = new Rect(0, (1 - height) * 0.5f, 1, height);
    }

    void ApplyPillarbox(float aspect)
    {
        _aspectRatio = aspect;
        float width = aspect * Host.Height / Host.Width;
        _viewPort = new Rect((1 - width) * 0.5f, 0, width, 1);
    }
}
