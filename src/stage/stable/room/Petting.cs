using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>The first thing a child touches is the horse: it answers at once, whatever the finger does next.</summary>
sealed class Petting : Component, ITappable
{
    /// <summary>The horse is looked for below.</summary>
    [Stored] public Node? m_Stand;
    [Stored] public Particles m_Hearts = null!;
    [Stored] public TouchPriority m_Priority;
    [Stored] public bool m_KeepsFinger;
    TappableComponent? touches;
    CharacterBehaviour? horse;

    public static Petting Make(Node parent, Vector3 place, float wide, float high, TouchPriority priority, bool keepsFinger)
    {
        var node = new Node("OnHorse", parent) { LocalPosition = place };
        node.Add<BoxCollider>().Size = V(wide, high, 1);
        var it = node.Add<Petting>();
        (it.m_Priority, it.m_KeepsFinger) = (priority, keepsFinger);
        it.m_Hearts = Sparkles.Burst(node, "Hearts", "Heart", 0xFF5A7A, 0xFFB0C4, 5, 40, 120, 1.3f);
        it.m_Hearts.Gravity = -0.08f;
        return it;
    }

    protected override void OnFirstFrame()
    {
        touches = new(this);
        touches.TouchHandler.SwallowsTouches = m_KeepsFinger;
        touches.RegisterTouchComponent(m_Priority);
    }

    protected override void OnDestroyed() => touches?.UnregisterTouchComponent();

    public bool OnTapped(TouchEvent touch)
    {
        if (horse is not { Exists: true }) horse = m_Stand?.Find<CharacterBehaviour>();
        if (horse == null) return m_KeepsFinger;
        if (CameraManager.Instance.GUICamera is { } camera)
            m_Hearts.Node.Position = camera.FromScreen(new(touch.Position, 0)) with { Z = m_Hearts.Node.Position.Z };
        m_Hearts.Play();
        horse.Greet();
        return m_KeepsFinger;
    }
}
