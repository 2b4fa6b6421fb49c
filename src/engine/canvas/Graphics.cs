namespace Engine.Canvases;

// tint is apart from Color; real time
public abstract class Graphic : Renderer
{
    public Color Color { get; set; }
    public bool TakesTaps { get; set; }
    public void FadeTint(Color to, float seconds) { }
    protected virtual void OnMesh(Mesh mesh) { }
}

// sliced when the sprite has borders
public class Picture : Graphic
{
    public Sprite? Sprite { get; set; }
    public bool KeepsShape;
    public float Filled;
}

public sealed class Sprite : EngineObject
{
    public Sprite(Texture texture, float pixelsPerUnit = 100) { }
}

public class Words : Graphic
{
    public string Text { get; set; } = "";
    public Font Font = null!;
    public float Size, LineSpacing;
    public bool IsBold, IsItalic, HasTags;
    public Anchor Anchor;
    public float BestMin, BestMax;
}
