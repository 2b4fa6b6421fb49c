using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Where a finger touches what has no answer of its own, a few stars fly up. Nothing else comes of it: a swipe still leads the horse.</summary>
sealed class FingerStars : Tapped
{
    [Stored] public Particles m_Stars = null!;
    [Stored] public TouchPriority m_Priority;

    public static void Make(Node signs, TouchPriority priority = TouchPriority.Low2)
    {
        var node = new Node("FingerStars", signs) { LocalPosition = V(0, 0, 340) };
        node.Add<BoxCollider>().Size = V(4000, 2000, 1);
        var it = node.Add<FingerStars>();
        it.m_Priority = priority;
        it.m_Stars = Sparkles.Burst(signs, "TouchStars", "Star", 0xFF5C9E, 0xFFB21A, 10, 52, 230, 1.1f);
    }

    protected override void OnFirstFrame() => Listen(m_Priority, keepsFinger: false);

    public override bool OnTapped(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is not { } screen) return false;
        m_Stars.Node.Position = screen.FromScreen(new(touch.Position, 0)) with { Z = m_Stars.Node.Position.Z };
        m_Stars.Play();
        return false;                                                   // the swipe that may follow goes on to the horse
    }
}
