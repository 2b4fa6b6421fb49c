using System.Numerics;

namespace Engine.Canvases;

// bottom-left, top-left, top-right, bottom-right
public sealed class RectPlace
{
    public Vector2 AnchorMin, AnchorMax, Pivot, SizeDelta, AnchoredPosition;
    public Area Area { get; }
    public void SetSize(int axis, float size) { }
    public Vector3[] Corners() => default!;
    public event Action? Resized { add { } remove { } }
}
