// Where a video is shown, and how it is fitted there.
using Engine.Canvases;
using Vorel.Cameras;

namespace Vorel.Videos;

public delegate Vector2 ScalingMethod(Vector2 sourceSize, Vector2 targetSize);

public static class ScalingMethods
{
    public static ScalingMethod? GetMethod(VideoFit aspectRatio) => aspectRatio switch
    {
        VideoFit.None => NoScaling,
        VideoFit.Height => FitVertically,
        VideoFit.Width => FitHorizontally,
        VideoFit.Inside => FitInside,
        VideoFit.Outside => FitOutside,
        VideoFit.Stretch => Stretch,
        _ => null,
    };

    public static float GetAspectRatio(Vector2 size) => size.X == 0 || size.Y == 0 ? 0 : size.X / size.Y;
    public static Vector2 NoScaling(Vector2 source, Vector2 target) => source;
    public static Vector2 FitVertically(Vector2 source, Vector2 target) => new(source.X * target.Y / source.Y, target.Y);
    public static Vector2 FitHorizontally(Vector2 source, Vector2 target) => new(target.X, source.Y * target.X / source.X);
    public static Vector2 FitInside(Vector2 source, Vector2 target) =>
        source * (source.X / source.Y > target.X / target.Y ? target.X / source.X : target.Y / source.Y);

    public static Vector2 FitOutside(Vector2 source, Vector2 target)
    {
        float targetRatio = GetAspectRatio(target), sourceRatio = GetAspectRatio(source);
        return targetRatio < sourceRatio ? new(target.Y * sourceRatio, target.Y) : new(target.X, sourceRatio == 0 ? 0 : target.X / sourceRatio);
    }

    public static Vector2 Stretch(Vector2 source, Vector2 target) => target;
}

public abstract class VideoTarget : Component
{
    [Stored] public VideoFit AspectRatio;
    [Stored] public Vector2 Size;                                                         // of the last video shown
    Action<VideoTarget>? _modified;

    public event Action<VideoTarget>? Modified { add => _modified += value; remove => _modified -= value; }
    public void NotifyModified() => _modified?.Invoke(this);

    public abstract VideoOutput RenderMode { get; }
    public abstract Vector2 GetTargetSize();
    public abstract void SetScaledSize(Vector2 size);

    public virtual void Resize(Vector2 sourceSize, VideoFit aspectRatio)
    {
        (Size, AspectRatio) = (sourceSize, aspectRatio);
        if (ScalingMethods.GetMethod(aspectRatio) is { } method) SetScaledSize(method(sourceSize, GetTargetSize()));
    }
}

/// <summary>Directly in front of a camera, or behind everything that it sees.</summary>
public class CameraVideoTarget : VideoTarget
{
    public enum CameraPlane { FarClip = 0, NearClip = 1 }

    [Stored] public Camera? _camera;
    [Stored] public float _cameraAlpha = 1;
    [Stored] public CameraPlane _cameraPlane;

    public Camera? TargetCamera => GetCamera();
    public float TargetCameraAlpha => _cameraAlpha;
    public Camera? GetCamera() => CameraManager.Current is { } cameras ? cameras.GUICamera : _camera;

    public override VideoOutput RenderMode => _cameraPlane == CameraPlane.NearClip ? VideoOutput.CameraNear : VideoOutput.CameraFar;
    public override Vector2 GetTargetSize() => _camera is { } camera ? new(2 * camera.Size, camera.Size) : default;
    public override void SetScaledSize(Vector2 size) { if (_camera is { } camera) camera.Size = size.Y; }
}

public abstract class RendererVideoTarget : VideoTarget
{
    [Stored] public Renderer? Renderer;
    [Stored] public string _propertyName = "_MainTex";

    public Renderer? TargetMaterialRenderer => GetRenderer();
    public string TargetMaterialProperty { get => _propertyName; set => _propertyName = value; }
    public Renderer? GetRenderer() => Renderer;
    public override VideoOutput RenderMode => VideoOutput.Material;
}

/// <summary>On a mesh of size 1. Its initial scale is the available space.</summary>
public class MeshRendererVideoTarget : RendererVideoTarget
{
    Node? _transform;

    protected override void OnCreated() => _transform = GetRenderer()?.Node;
    public override Vector2 GetTargetSize() => _transform is { } it ? new(it.LocalScale.X, it.LocalScale.Y) : default;
    public override void SetScaledSize(Vector2 size) { if (_transform is { } it) it.LocalScale = new(size, it.LocalScale.Z); }
}

/// <summary>On a quad inside a rectangle, hidden until the first frame arrives.</summary>
public class SpriteRendererVideoTarget : RendererVideoTarget
{
    AnchoredRect? _rectTransform;
    MeshRenderer? _spriteRenderer;

    protected override void OnCreated()
    {
        if (GetRenderer() is not { } renderer) return;
        _rectTransform = renderer.Node.Rect;
        renderer.Node.LocalScale = default;
        _spriteRenderer = renderer as MeshRenderer;
        if (_spriteRenderer == null) return;
        _spriteRenderer.Mesh = Mesh.Quad;
        _spriteRenderer.Material.Set(_propertyName, new Texture(1, 1));
    }

    public override Vector2 GetTargetSize() => _rectTransform?.Size ?? default;
    public override void SetScaledSize(Vector2 size) { if (_rectTransform != null && GetRenderer() is { } it) it.Node.LocalScale = new(size, 0); }
}

public class RenderTextureVideoTarget : VideoTarget
{
    [Stored] public RenderTexture? _texture;

    public RenderTexture? TargetTexture { get => _texture; set => SetTargetTexture(value); }
    public override VideoOutput RenderMode => VideoOutput.Texture;
    public override Vector2 GetTargetSize() => TargetTexture is { } it ? new(it.Width, it.Height) : default;

    public void SetTargetTexture(RenderTexture? texture)
    {
        _texture = texture;
        NotifyModified();
    }

    /// <summary>Gives the player the new texture at once and destroys the old one.</summary>
    public override void SetScaledSize(Vector2 size)
    {
        if (TargetTexture is not { } old) return;
        int width = Math.Max(1, (int)size.X), height = Math.Max(1, (int)size.Y);
        if (old.Width == width && old.Height == height) return;
        SetTargetTexture(new(width, height));
        Destroy(old);
    }
}
