namespace Vorel.Cameras.Effects;

/// <summary>Shows a render texture instead of what its camera drew.</summary>
public class CameraRenderTextureRenderer : PostEffect
{
    RenderTexture? _renderTexture;

    public void SetRenderTexture(RenderTexture? target)
    {
        if (_renderTexture != null && _renderTexture != target) Destroy(_renderTexture);
        _renderTexture = target;
    }

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        if (IsLive && _renderTexture != null) RenderTexture.Blit(_renderTexture, to);
    }
}
