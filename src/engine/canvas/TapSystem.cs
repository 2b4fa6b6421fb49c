using System.Numerics;

namespace Engine.Canvases;

public class TapSystem : Component
{
    public static TapSystem? Current { get; }
    public float DragThreshold;
    public Choice? First;
    public Choice? Selected { get; set; }
}

public interface ITaps
{
    void OnEnter(Tap tap) { }
    void OnLeave(Tap tap) { }
    void OnDown(Tap tap) { }
    void OnUp(Tap tap) { }
    void OnClick(Tap tap) { }
    void OnDrag(Tap tap) { }
    void OnSelected(bool on) { }
    void OnSubmit() { }
}

public sealed class Tap
{
    public Vector2 Position { get; }
    public bool IsDragging { get; }
    public int Finger { get; }
}
