using System.Numerics;

namespace Engine.Canvases;

// 1 = top
public class ScrollView : Component
{
    public Node? Content;
    public bool IsHorizontal, IsVertical;
    public Vector2 Position { get; set; }
}

// masks what is below
public class Window : Component
{
    public bool IsRounded;
}
