using System.Numerics;

namespace Engine.Canvases;

public class Row : Component
{
    public bool IsVertical;
    public float Spacing;
    public Anchor Align;
    public Vector4 Padding;
    protected virtual void Measure() { }
    protected virtual void Arrange() { }
}

public class Grid : Component
{
    public Vector2 Cell, Spacing;
    public int Columns;
}

// -1 = no wish; shape = width / height
public class Wish : Component
{
    public float Width, Height;
}

public class Fit : Component
{
    public bool Width, Height;
    public float Shape;
}

public static class Layout
{
    public static void Rebuild(Node node) { }
    public static event Action? Complete { add { } remove { } }
}
