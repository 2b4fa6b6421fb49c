namespace Engine;

/// <summary>Works on the finished picture of the camera beside it.</summary>
public abstract class ImageEffect : Component
{
    protected abstract void Apply(RenderTexture from, RenderTexture? to);
    internal void Work(RenderTexture from, RenderTexture? to) => Apply(from, to);
}
