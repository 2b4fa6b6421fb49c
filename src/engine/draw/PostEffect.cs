namespace Engine;

/// <summary>An effect on the finished image of the camera on the same node.</summary>
public abstract class PostEffect : Component
{
    /// <summary>The material it draws with, so that it can be warmed up before it is needed.</summary>
    protected internal virtual Material? EffectMaterial => null;

    /// <summary>Render size as a fraction of the window's width and height: a blurred image needs few pixels.</summary>
    protected internal virtual float RenderScale => 1;

    /// <summary>Draws the result of the previous frame again where nobody can tell. False when it has to be rendered anew.</summary>
    protected internal virtual bool TryReuseLast() => false;

    protected abstract void Apply(RenderTexture from, RenderTexture? to);
    internal void Render(RenderTexture from, RenderTexture? to) => Apply(from, to);
}
