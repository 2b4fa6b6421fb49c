namespace Engine;

// a jagged strip, gone after 0.1 s
public sealed class Bolt : Renderer
{
    public Node? From, To;
    public float Duration;
    public void Strike() { }
}
