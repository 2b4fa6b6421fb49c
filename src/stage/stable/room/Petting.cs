using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The first thing a child touches is the horse: it answers at once, whatever the finger does next.
/// A finger that nobody else needs may go on stroking it.</summary>
sealed class Petting : Tapped
{
    const float Stroke = 0.09f;                                     // of the picture's height, for each heart

    /// <summary>The horse is looked for below.</summary>
    [Stored] public Node? m_Stand;
    [Stored] public Particles m_Hearts = null!;
    [Stored] public TouchPriority m_Priority;
    [Stored] public bool m_KeepsFinger;
    CharacterBehaviour? horse;
    int? finger;
    Vector2 stroked;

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
        Listen(m_Priority, m_KeepsFinger);
        if (TouchManager.Current is not { } touches) return;
        touches.OnTouchBegan += Forget;
        touches.OnTouchMoved += OnStroked;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (TouchManager.Current is not { } touches) return;
        touches.OnTouchBegan -= Forget;
        touches.OnTouchMoved -= OnStroked;
    }

    void Forget(TouchEvent touch) => finger = null;

    public override bool OnTapped(TouchEvent touch)
    {
        if (horse is not { Exists: true }) horse = m_Stand?.Find<CharacterBehaviour>();
        if (horse == null) return m_KeepsFinger;
        (finger, stroked) = (touch.FingerId, touch.Position);
        MoveHearts(touch);
        m_Hearts.Play();
        horse.Greet();
        return m_KeepsFinger;
    }

    void OnStroked(TouchEvent touch)
    {
        if (touch.FingerId != finger || Vector2.Distance(touch.Position, stroked) < Stroke * Host.PictureHeight) return;
        if (!m_KeepsFinger && TouchManager.Instance.Holds(touch.FingerId)) return;
        stroked = touch.Position;
        MoveHearts(touch);
        if (Node.Get<Collider>()!.Bounds.Has(m_Hearts.Node.Position with { Z = Node.Position.Z })) m_Hearts.Emit(1);
    }

    void MoveHearts(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is { } camera)
            m_Hearts.Node.Position = camera.FromScreen(new(touch.Position, 0)) with { Z = m_Hearts.Node.Position.Z };
    }
}
