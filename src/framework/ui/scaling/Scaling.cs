using Vorel.Cameras;

namespace Vorel.UI.Components.Scaling;

/// <summary>Scale factor for screens below a given size in inches.</summary>
[Record]
public sealed class ScaleByDeviceScreenSizeData
{
    [Stored] public string Name = "";
    [Stored] public float ScreenSizeLowerThan, ScaleRatio = 1;
}

/// <summary>Scales its node by the physical size of the screen.</summary>
public class ScaleByDeviceScreenSize : Component
{
    [Stored] public bool ApplyOnAwake = true;
    [Stored] public ScaleByDeviceScreenSizeData[] ScreenSizeData = [];

    protected override void OnCreated() { if (ApplyOnAwake) UpdateScale(); }
    protected override void OnFirstFrame() { if (!ApplyOnAwake) UpdateScale(); }

    public virtual void UpdateScale()
    {
        float inches = GetPhysicalScreenSize();
        float ratio = Array.Find(ScreenSizeData, row => row.ScreenSizeLowerThan > inches)?.ScaleRatio ?? 1;
        Node.LocalScale *= new Vector3(ratio, ratio, 1);
    }

    public static float GetPhysicalScreenSize() => Host.Diagonal;
}

/// <summary>Adjusts a flat quad in the XZ plane to the aspect ratio of its texture.</summary>
public class ScaleToRatio : Component
{
    protected override void OnFirstFrame()
    {
        if (Node.Get<Renderer>()?.SharedMaterial?.Texture is not { } texture) return;
        var scale = Node.LocalScale;
        if (texture.Width > texture.Height && scale.Z >= scale.X) scale.Z = scale.X * texture.Height / texture.Width;
        else if (texture.Width < texture.Height && scale.X >= scale.Z) scale.X = scale.Z * texture.Width / texture.Height;
        Node.LocalScale = scale;
    }
}

public enum ScaleToResolutionAnchor { None, Left, Right, Bottom, Top }

public enum ScaleToResolutionType { All, WidthOnly, HeightOnly }

/// <summary>Scales its node by how much the screen's aspect ratio differs from that of the reference resolution.</summary>
public class ScaleToResolution : Component
{
    [Stored] public Vector2 _defaultSize = new(1024, 768);
    [Stored] public ScaleToResolutionAnchor _anchor;
    [Stored] public ScaleToResolutionType _scaleType;
    [Stored] public Camera? _cameraToUse;
    float _scaleRatio = 1;

    protected override void OnCreated()
    {
        float x = _defaultSize.X / Host.Width, y = _defaultSize.Y / Host.Height;
        _scaleRatio = Math.Max(x, y) / Math.Min(x, y);
        if (_cameraToUse == null) _cameraToUse = CameraManager.Instance.GUICamera;

        float offset = (_cameraToUse is { IsOrthographic: true } camera ? camera.Size : 1) * (_scaleRatio - 1);
        Node.LocalPosition += _anchor switch
        {
            ScaleToResolutionAnchor.Left => new Vector3(offset, 0, 0),
            ScaleToResolutionAnchor.Right => new(-offset, 0, 0),
            ScaleToResolutionAnchor.Bottom => new(0, offset, 0),
            ScaleToResolutionAnchor.Top => new(0, -offset, 0),
            _ => Vector3.Zero
        };
        Node.LocalScale *= _scaleType switch
        {
            ScaleToResolutionType.WidthOnly => new(_scaleRatio, 1, 1),
            ScaleToResolutionType.HeightOnly => new(1, _scaleRatio, 1),
            _ => new Vector3(_scaleRatio, _scaleRatio, 1)
        };
    }
}
