using Vorel.Cameras;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Makes the horse react to a touch at once, whatever the finger does next: it is the first thing that a child touches.
/// A finger that nothing else has claimed may go on stroking it.</summary>
sealed class Petting : TapListener
{
    const float StrokeLength = 0.09f;                               // share of the viewport's height, for each heart

    /// <summary>The node below which the horse is found.</summary>
    [Stored] public Node? HorseRoot;
    [Stored] public Particles Hearts = null!;
    [Stored] public TouchPriority Priority;
    [Stored] public bool SwallowsTouches;
    CharacterBehaviour? horse;
    int? fingerId;
    Vector2 lastPosition;

    public static Petting Make(Node parent, Vector3 position, float width, float height, TouchPriority priority, bool swallowsTouches)
    {
        var node = new Node("OnHorse", parent) { LocalPosition = position };
        node.Add<BoxCollider>().Size = V(width, height, 1);
        var it = node.Add<Petting>();
        (it.Priority, it.SwallowsTouches) = (priority, swallowsTouches);
        it.Hearts = Sparkles.Burst(node, "Hearts", "Heart", 0xFF5A7A, 0xFFB0C4, 5, 40, 120, 1.3f);
        it.Hearts.Gravity = -0.08f;
        return it;
    }

    protected override void OnFirstFrame()
    {
        RegisterTouch(Priority, SwallowsTouches);
        if (TouchManager.Current is not { } touches) return;
        touches.OnTouchBegan += ResetFinger;
        touches.OnTouchMoved += OnStroked;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (TouchManager.Current is not { } touches) return;
        touches.OnTouchBegan -= ResetFinger;
        touches.OnTouchMoved -= OnStroked;
    }

    void ResetFinger(TouchEvent touch) => fingerId = null;

    public override bool OnTapped(TouchEvent touch)
    {
        if (horse is not { Exists: true }) horse = HorseRoot?.Find<CharacterBehaviour>();
        if (horse == null) return SwallowsTouches;
        (fingerId, lastPosition) = (touch.FingerId, touch.Position);
        MoveHearts(touch);
        Hearts.Play();
        horse.Greet();
        return SwallowsTouches;
    }

    void OnStroked(TouchEvent touch)
    {
        if (touch.FingerId != fingerId || Vector2.Distance(touch.Position, lastPosition) < StrokeLength * Host.ViewportHeight) return;
        if (!SwallowsTouches && TouchManager.Instance.IsTouchClaimed(touch.FingerId)) return;
        lastPosition = touch.Position;
        MoveHearts(touch);
        if (Node.Get<Collider>()!.Bounds.Contains(Hearts.Node.Position with { Z = Node.Position.Z })) Hearts.Emit(1);
    }

    void MoveHearts(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is { } camera)
            Hearts.Node.Position = camera.ScreenToWorld(new(touch.Position, 0)) with { Z = Hearts.Node.Position.Z };
    }
}
