using Vorel.Utilities;

namespace Vorel.Flow;

public enum LoadingScreenMode { Camera, RenderTexture }

/// <summary>Keeps the last frame on screen until the next view is ready.</summary>
public class ScreenBufferLoadingScreen : LoadingScreen
{
    const float MaxDepth = 100;

    /// <summary>Camera: nothing else is drawn meanwhile. RenderTexture: other cameras continue to render, unseen.</summary>
    [Stored] public LoadingScreenMode _mode;
    [Stored] public (int width, int height) _textureSize = (1024, 1024);
    readonly List<Camera> disabledCameras = [];
    Camera _camera = null!;
    ScreenSnapshot? snapshot;

    public LoadingScreenMode CurrentMode { get => _mode; set => _mode = value; }

    public (int width, int height) TextureSize
    {
        get => _textureSize;
        set
        {
            _textureSize = value;
            snapshot?.Size = value;
        }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        DestroyOnHidden = DeactivateAfterLoading = false;
        _camera = Node.Add<Camera>();
        _camera.IsOrthographic = true;                   // perspective cameras do not draw while the next view is prepared
        _camera.ClearMode = ClearMode.None;
        _camera.Depth = MaxDepth;
        _camera.Mask = 0;
        _camera.Enabled = false;
        snapshot = Node.Add<ScreenSnapshot>();
        snapshot.Size = _textureSize;
    }

    /// <summary>Waits one frame, because the current one must be captured completely before anything changes.</summary>
    public override void Show(Action? onShown, FlowParameters? flowParameters)
    {
        IsBusy = snapshot!.IsRenderingToTexture = _camera.Enabled = true;
        DelayCall.ByOneFrame(() => base.Show(onShown, flowParameters));
    }

    protected override void OnShown()
    {
        base.OnShown();
        if (_mode != LoadingScreenMode.Camera) return;
        foreach (var camera in Camera.All)
        {
            if (camera == _camera || camera.Target != null) continue;
            camera.Enabled = false;
            disabledCameras.Add(camera);
        }
    }

    protected override void OnHidden()
    {
        _camera.Enabled = false;
        foreach (var camera in disabledCameras)
            camera.IfExists()?.Enabled = true;
        disabledCameras.Clear();
        base.OnHidden();
    }
}

/// <summary>Captures the screen once, then shows that image instead of the current frame.</summary>
sealed class ScreenSnapshot : PostEffect
{
    public (int width, int height) Size
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Destroy(texture);
            texture = null;
        }
    }

    public bool IsRenderingToTexture;
    RenderTexture? texture;

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        texture ??= new(Size.width, Size.height);
        if (IsRenderingToTexture) RenderTexture.Blit(from, texture);
        IsRenderingToTexture = false;
        RenderTexture.Blit(texture, to);
    }
}
