using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Where a finger touches the road, a few stars fly up. Nothing else comes of it: swipes lead the horse.</summary>
sealed class RoadSparkle : Component, ITappable
{
    [Stored] public Particles m_Stars = null!;
    TappableComponent? touches;

    public static void Make(Node signs)
    {
        var node = new Node("RoadSparkle", signs) { LocalPosition = V(0, 0, 390) };
        node.Add<BoxCollider>().Size = V(4000, 2000, 1);
        node.Add<RoadSparkle>().m_Stars = Sparkles.Burst(signs, "TouchStars", "Star", 0xFFC83C, 0xFFFFFF, 8, 24, 170, 0.7f);
    }

    protected override void OnFirstFrame()
    {
        touches = new(this);
        touches.TouchHandler.SwallowsTouches = false;
        touches.RegisterTouchComponent(TouchPriority.Low2);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();

    public bool OnTapped(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is not { } screen) return false;
        m_Stars.Node.Position = screen.FromScreen(new(touch.Position, 0)) with { Z = m_Stars.Node.Position.Z };
        m_Stars.Play();
        return false;                                                   // the swipe that may follow goes on to the horse
    }
}
