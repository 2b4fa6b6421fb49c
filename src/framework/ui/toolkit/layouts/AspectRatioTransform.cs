using Vorel.Cameras;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Types;

namespace Vorel.UI.Layouts;

/// <summary>Shows, moves, rotates and scales nodes depending on the window's aspect ratio.</summary>
public class AspectRatioTransform : Component
{
    public const float AspectPrecision = 1000;

    public enum ClampMode { AllAspects, ClampToRange, ClampToMinOnly, ClampToMaxOnly }

    [Record]
    public sealed class Transformer
    {
        [Stored] public Vector2 _aspectMin, _aspectMax;              // width and height, such as 4 and 3
        [Stored] public ClampMode _clampMode = ClampMode.ClampToRange;
        [Stored] public List<Activator> _activators = [];
        [Stored] public List<Transformable> _transformables = [];

        static int ToFixedPoint(Vector2 aspect) => aspect.Y == 0 ? 0 : (int)MathF.Floor(aspect.X / aspect.Y * AspectPrecision);

        public void Apply(int currentAspect)
        {
            int min = ToFixedPoint(_aspectMin), max = ToFixedPoint(_aspectMax);
            float ratio = min == max ? 0 : Math.Clamp((float)(currentAspect - min) / (max - min), 0, 1);
            bool isApplicable = _clampMode == ClampMode.AllAspects || (min <= currentAspect && currentAspect < max)
                || (_clampMode == ClampMode.ClampToMinOnly && currentAspect > min) || (_clampMode == ClampMode.ClampToMaxOnly && currentAspect >= max);
            if (!isApplicable) return;
            foreach (var it in _activators) it.Apply();
            ApplyTransformables(ratio);
        }

        public void ApplyTransformables(float ratio)
        {
            foreach (var it in _transformables) it.Apply(ratio);
        }
    }

    [Record]
    public sealed class Activator
    {
        [Stored] public Node?[] _roots = [];
        [Stored] public bool _isActive = true;

        public void Apply()
        {
            foreach (var root in _roots) if (root != null) root.Active = _isActive;
        }
    }

    [Record]
    public sealed class Transformable
    {
        [Stored] public Node?[] _roots = [];
        [Stored] public bool _scale;
        [Stored] public MinMaxFloat _scaleRange = new(1, 1);
        [Stored] public bool _splitAxes;
        [Stored] public Vector3 _scaleMin = Vector3.One, _scaleMax = Vector3.One;
        [Stored] public bool _reposition;
        [Stored] public Vector3 _localPositionMin, _localPositionMax;
        [Stored] public bool _rotate;
        [Stored] public Vector3 _localRotationMin, _localRotationMax;

        public void Apply(float ratio)
        {
            foreach (var root in _roots)
            {
                if (root == null) continue;
                if (_scale) root.LocalScale = new(_scaleRange.Min + (_scaleRange.Max - _scaleRange.Min) * ratio);
                else if (_splitAxes) root.LocalScale = Vector3.Lerp(_scaleMin, _scaleMax, ratio);
                if (_reposition) root.LocalPosition = Vector3.Lerp(_localPositionMin, _localPositionMax, ratio);
                if (_rotate) root.LocalAngles = Vector3.Lerp(_localRotationMin, _localRotationMax, ratio);
            }
        }
    }

    [Stored] public bool _rescaleOnAwake = true;
    [Stored] public List<Transformer> _transformerEntries = [];
    int _previousAspectRatio;

    static int Aspect => (int)MathF.Floor((CameraManager.Instance.GUICamera?.Aspect ?? 1) * AspectPrecision);

    protected override void OnCreated()
    {
        if (_rescaleOnAwake) Rescale();
        Host.Resized += OnResized;                                   // the window can be resized at any time
    }

    protected override void OnDestroyed() => Host.Resized -= OnResized;

    void OnResized()
    {
        if (_rescaleOnAwake && Aspect != _previousAspectRatio) Rescale();
    }

    public void Rescale()
    {
        if (_transformerEntries.Count == 0) return;
        _previousAspectRatio = Aspect;
        foreach (var it in _transformerEntries) it.Apply(_previousAspectRatio);
    }
}

/// <summary>Applies another scale in either portrait or landscape orientation.</summary>
public class OrientationSpecificScaler : Component
{
    public enum Orientation { Landscape = 0, Portrait = 1 }

    [Stored] public Orientation _orientation;
    [Stored] public Vector3 _scale = Vector3.One;

    protected override void OnCreated()
    {
        if (IsEqualToScreenOrientation(_orientation)) Node.LocalScale *= _scale;
    }

    public static bool IsEqualToScreenOrientation(Orientation orientation) =>
        orientation == Orientation.Portrait ? Host.Width < Host.Height : Host.Width > Host.Height;
}

/// <summary>Keeps a rectangle clear of notches and rounded corners.</summary>
public class SafeAreaPadding : Component
{
    Engine.Canvases.AnchoredRect? _rectTransform;

    protected override void OnCreated()
    {
        _rectTransform = Node.Rect;
        ApplySafeArea(_rectTransform);
    }

    public static void ApplySafeArea(Engine.Canvases.AnchoredRect? rectTransform)
    {
        if (rectTransform == null || CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is null) return;
        var (area, screen) = (Host.SafeArea, new Vector2(Host.Width, Host.Height));
        rectTransform.AnchorMin = new Vector2(area.X, area.Y) / screen;
        rectTransform.AnchorMax = new Vector2(area.X + area.Width, area.Y + area.Height) / screen;
    }
}
