using System.Numerics;

namespace Engine.Canvases;

public enum CanvasKind { Overlay, Camera, World }

public sealed class Canvas : Component
{
    public CanvasKind Kind;
    public Camera? Camera;
    public int Order;
    public Vector2 Reference;
    public float Match;
    public static void UpdateAll() { }
}

public sealed class Group : Component
{
    public float Alpha;
    public bool TakesTaps, IsInteractable;
}
