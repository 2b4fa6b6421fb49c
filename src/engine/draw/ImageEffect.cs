namespace Engine;

// beside a camera
public abstract class ImageEffect : Component
{
    protected abstract void Apply(RenderTexture from, RenderTexture? to);
}
