using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>While a brush waits in the air, it comes to the finger that strokes the horse: nobody has to fetch it first.</summary>
sealed class BrushedCoat : Tapped
{
    [Stored] public BrushGameController m_Brush = null!;

    public static void Make(Node signs, BrushGameController brush)
    {
        var node = new Node("Coat", signs) { LocalPosition = V(-50, 10, 120) };
        node.Add<BoxCollider>().Size = V(560, 440, 1);
        node.Add<BrushedCoat>().m_Brush = brush;
    }

    protected override void OnFirstFrame() => Listen(TouchPriority.Lowest, keepsFinger: true);

    public override bool OnTapped(TouchEvent touch)
    {
        if (!m_Brush.HasItem || m_Brush.IsHeld || CameraManager.Instance.GUICamera is not { } eye) return false;
        m_Brush.Node.Position = eye.FromScreen(new(touch.Position, 0)) with { Z = m_Brush.Node.Position.Z };
        TouchManager.Instance.Feel(touch, m_Brush.Node);
        return true;
    }
}
