namespace Engine;

public enum Anchor { TopLeft, Top, TopRight, Left, Middle, Right, BottomLeft, Bottom, BottomRight }

// 3D text mesh and distance-field label in one
public sealed class WorldText : Renderer
{
    public string Text { get; set; } = "";
    public Font Font { get; set; } = null!;
    public float Size { get; set; }
    public float FontSize { get; set; }
    public Color Color { get; set; }
    public Anchor Anchor { get; set; }
    public float LineSpacing { get; set; }
    public float WrapWidth { get; set; }                                                  // 0 = only at line breaks
    public bool HasTags { get; set; }                                                     // <b>, <i>, <color>, <size>: no width of their own
}
