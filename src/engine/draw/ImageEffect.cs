namespace Engine;

/// <summary>Works on the finished picture of the camera beside it.</summary>
public abstract class ImageEffect : Component
{
    /// <summary>What it draws with, so that it can be tried before it is needed.</summary>
    protected internal virtual Material? Look => null;

    /// <summary>Of the width and height that the window has: what becomes soft needs few pixels.</summary>
    protected internal virtual float Share => 1;

    /// <summary>Lays down once more what it has made for the frame before, where nobody can tell. False when it has to work.</summary>
    protected internal virtual bool Repeats() => false;

    protected abstract void Apply(RenderTexture from, RenderTexture? to);
    internal void Work(RenderTexture from, RenderTexture? to) => Apply(from, to);
}
