using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Brings a brush that waits in the air to the finger that strokes the horse, so that nobody has to fetch it first.</summary>
sealed class BrushTouchArea : TapListener
{
    [Stored] public BrushGameController m_Brush = null!;

    public static void Make(Node ui, BrushGameController brush)
    {
        var node = new Node("Coat", ui) { LocalPosition = V(-50, 10, 120) };
        node.Add<BoxCollider>().Size = V(560, 440, 1);
        node.Add<BrushTouchArea>().m_Brush = brush;
    }

    protected override void OnFirstFrame() => RegisterTouch(TouchPriority.Lowest, swallowsTouches: true);

    public override bool OnTapped(TouchEvent touch)
    {
        if (!m_Brush.HasItem || m_Brush.IsHeld || CameraManager.Instance.GUICamera is not { } camera) return false;
        m_Brush.Node.Position = camera.ScreenToWorld(new(touch.Position, 0)) with { Z = m_Brush.Node.Position.Z };
        TouchManager.Instance.InjectTouch(touch, m_Brush.Node);
        return true;
    }
}
