using Vorel.Utilities;

namespace Vorel.Flow;

public enum LoadingScreenMode { Camera, RenderTexture }

/// Keeps the last picture on the screen until the next one is ready.
public class ScreenBufferLoadingScreen : LoadingScreen
{
    const float MaxDepth = 100;

    /// Camera: nothing draws meanwhile. RenderTexture: a copy of the picture is drawn.
    [Stored] public LoadingScreenMode _mode;
    [Stored] public (int width, int height) _textureSize = (1024, 1024);
    readonly Dictionary<Camera, Backdrop> _cameraInfo = [];
    Camera? _camera;

    public LoadingScreenMode CurrentMode { get => _mode; set => _mode = value; }
    public (int width, int height) TextureSize { get => _textureSize; set => _textureSize = value; }

    protected override void OnCreated()
    {
        base.OnCreated();
        DestroyOnHidden = DeactivateAfterLoading = false;
        if (_mode != LoadingScreenMode.RenderTexture) return;
        _camera = Node.Add<Camera>();
        (_camera.Backdrop, _camera.Depth, _camera.Mask, _camera.Enabled) = (Backdrop.Nothing, MaxDepth, 0, false);
        Node.Add<FrozenPicture>().Size = _textureSize;
    }

    /// The picture of the frame in which this is called must be complete before anything changes.
    public override void Show(Action? show, FlowParameters? flowParameters)
    {
        IsBusy = true;
        if (_camera != null)
        {
            Node.Get<FrozenPicture>()!.IsRenderingToTexture = true;
            _camera.Enabled = true;
        }
        DelayCall.ByOneFrame(() => base.Show(show, flowParameters));
    }

    public override void Hide(Action? hide)
    {
        if (_camera != null) _camera.Enabled = false;
        base.Hide(hide);
    }

    protected override void OnShown()
    {
        base.OnShown();
        if (_mode != LoadingScreenMode.Camera) return;
        foreach (var camera in Camera.All)
        {
            _cameraInfo[camera] = camera.Backdrop;
            camera.Enabled = false;
            camera.Backdrop = Backdrop.Nothing;
            camera.Render();
        }
    }

    protected override void OnHidden()
    {
        base.OnHidden();
        foreach (var (camera, backdrop) in _cameraInfo)
        {
            if (!camera.Exists) continue;
            camera.Render();
            camera.Backdrop = backdrop;
            camera.Enabled = true;
        }
        _cameraInfo.Clear();
    }
}

/// Takes one picture of the screen, then shows it in place of what is drawn.
sealed class FrozenPicture : ImageEffect
{
    public (int width, int height) Size;
    public bool IsRenderingToTexture;
    RenderTexture? picture;

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        picture ??= new(Size.width, Size.height);
        if (IsRenderingToTexture) RenderTexture.Draw(from, picture);
        IsRenderingToTexture = false;
        RenderTexture.Draw(picture, to);
    }
}
