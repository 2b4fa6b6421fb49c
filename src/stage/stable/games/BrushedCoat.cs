using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>While a brush waits in the air, a finger that strokes the horse holds it: nobody has to fetch it first.</summary>
sealed class BrushedCoat : Component, ITouchable
{
    [Stored] public BrushGameController m_Brush = null!;
    TouchableComponent? touches;
    Node? held;                                                     // its finger does not follow another brush

    public static void Make(Node signs, BrushGameController brush)
    {
        var node = new Node("Coat", signs) { LocalPosition = V(-50, 10, 120) };
        node.Add<BoxCollider>().Size = V(560, 440, 1);
        node.Add<BrushedCoat>().m_Brush = brush;
    }

    protected override void OnFirstFrame()
    {
        touches = new(this);
        touches.TouchHandler.HandleMultipleTouch = true;             // a thumb may rest at the edge
        touches.RegisterTouchComponent(TouchPriority.Lowest);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();

    public bool OnTouchBegan(TouchEvent touch)
    {
        if (!m_Brush.HasItem || !m_Brush.OnTouchBegan(touch)) return false;
        held = m_Brush.CurrentItem;
        return true;
    }

    public void OnTouchMoved(TouchEvent touch)
    {
        if (m_Brush.HasItem && m_Brush.CurrentItem == held) m_Brush.OnTouchMoved(touch);
    }

    public void OnTouchEnded(TouchEvent touch)
    {
        if (m_Brush.HasItem && m_Brush.CurrentItem == held) m_Brush.OnTouchEnded(touch);
    }
}
