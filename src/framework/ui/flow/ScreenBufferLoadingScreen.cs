using Vorel.Utilities;

namespace Vorel.Flow;

public enum LoadingScreenMode { Camera, RenderTexture }

/// <summary>Keeps the last picture on the screen until the next one is ready.</summary>
public class ScreenBufferLoadingScreen : LoadingScreen
{
    const float MaxDepth = 100;

    /// <summary>Camera: nothing else is drawn meanwhile. RenderTexture: the others go on, unseen.</summary>
    [Stored] public LoadingScreenMode _mode;
    [Stored] public (int width, int height) _textureSize = (1024, 1024);
    readonly List<Camera> stopped = [];
    Camera _camera = null!;
    FrozenPicture? picture;

    public LoadingScreenMode CurrentMode { get => _mode; set => _mode = value; }

    public (int width, int height) TextureSize
    {
        get => _textureSize;
        set
        {
            _textureSize = value;
            picture?.Size = value;
        }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        DestroyOnHidden = DeactivateAfterLoading = false;
        _camera = Node.Add<Camera>();
        _camera.Backdrop = Backdrop.Nothing;
        _camera.Depth = MaxDepth;
        _camera.Mask = 0;
        _camera.Enabled = false;
        picture = Node.Add<FrozenPicture>();
        picture.Size = _textureSize;
    }

    /// <summary>The picture of the frame in which this is called must be complete before anything changes.</summary>
    public override void Show(Action? show, FlowParameters? flowParameters)
    {
        IsBusy = picture!.IsRenderingToTexture = _camera.Enabled = true;
        DelayCall.ByOneFrame(() => base.Show(show, flowParameters));
    }

    protected override void OnShown()
    {
        base.OnShown();
        if (_mode != LoadingScreenMode.Camera) return;
        foreach (var camera in Camera.All)
        {
            if (camera == _camera || camera.Target != null) continue;
            camera.Enabled = false;
            stopped.Add(camera);
        }
    }

    protected override void OnHidden()
    {
        _camera.Enabled = false;
        foreach (var camera in stopped)
            camera.IfExists()?.Enabled = true;
        stopped.Clear();
        base.OnHidden();
    }
}

/// <summary>Takes one picture of the screen, then shows it in place of what is drawn.</summary>
sealed class FrozenPicture : ImageEffect
{
    public (int width, int height) Size
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Destroy(picture);
            picture = null;
        }
    }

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
