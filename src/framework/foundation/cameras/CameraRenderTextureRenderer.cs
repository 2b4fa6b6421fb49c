namespace Vorel.Cameras.Effects;

/// <summary>Shows a render texture in place of what its camera drew.</summary>
public class CameraRenderTextureRenderer : ImageEffect
{
    RenderTexture? _renderTexture;

    public void SetRenderTexture(RenderTexture? target)
    {
        if (_renderTexture != null && _renderTexture != target) Destroy(_renderTexture);
        _renderTexture = target;
    }

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        if (IsLive && _renderTexture != null) RenderTexture.Draw(_renderTexture, to);
    }
}
