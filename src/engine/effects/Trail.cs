namespace Engine;

public sealed class Trail : Renderer
{
    public float Life, Width;
    public bool Emits;
    public Gradient? Colors;
    public void Clear() { }
}
