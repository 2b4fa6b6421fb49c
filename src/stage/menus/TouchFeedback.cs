using Vorel.Audio;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Makes something that is not a button respond to a touch: it hops, chimes and sparkles. Follows the fairy if it belongs to her.</summary>
sealed class TouchFeedback : TapListener
{
    const float HopTime = 0.5f, SwingTime = 2.6f;

    [Stored] public Node HopNode = null!;
    [Stored] public FairyGuideBehaviour? FairyBehaviour;
    [Stored] public FairyGuideContext? Guide;                       // where she has no FairyGuideBehaviour
    [Stored] public Particles Sparks = null!;
    [Stored] public Sound? Sound;
    [Stored] public bool Swings;                                    // swings from its hook instead of hopping
    [Stored] public float Strength = 0.3f;
    [Stored] public bool ReleasesDrag;                              // a finger that drags on from here goes to what lies behind
    /// <summary>At Lowest it does not claim the touch: what lies below or behind gets it too.</summary>
    [Stored] public TouchPriority Priority = TouchPriority.Interface3;
    Tween? hop;
    float swingProgress = 1;                                        // 1: it hangs still

    public Action? Triggered;

    public static TouchFeedback Make(Node parent, Vector3 position, float size, Node hopNode, string sound)
    {
        var node = new Node("Answer", parent) { LocalPosition = position };
        node.Add<BoxCollider>().Size = V(size, size, 1);
        var it = node.Add<TouchFeedback>();
        it.HopNode = hopNode;
        it.Sound = Sounds.Effect(sound);
        it.Sparks = Sparkles.Burst(node, "Sparks", "Star", 0xFFE06A, 0xFFFFFF, 14, 20, 230);
        return it;
    }

    protected override void OnFirstFrame()
    {
        RegisterTouch(Priority, ClaimsTouch);
        if (ReleasesDrag) TouchManager.Instance.OnTouchMoved += OnTouchMoved;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchMoved -= OnTouchMoved;
    }

    public bool HasClaimed(TouchEvent touch) => Tappable?.TouchHandler.ClaimedTouches.ContainsKey(touch.FingerId) == true;

    void OnTouchMoved(TouchEvent touch) => ReleaseIfDragged(Tappable?.TouchHandler, touch);

    /// <summary>Hands a finger that drags on from here over to what lies behind. True when it has just done so.</summary>
    public static bool ReleaseIfDragged(TouchHandler? handler, TouchEvent touch, bool isOnlySideways = false)
    {
        if (handler?.ClaimedTouches.TryGetValue(touch.FingerId, out var firstTouch) != true) return false;
        var offset = touch.Position - firstTouch.Position;
        if ((isOnlySideways ? MathF.Abs(offset.X) : offset.Length()) < Input.TouchSlopPixels) return false;
        TouchManager.Instance.InjectTouch(firstTouch);               // its current owner is not asked again
        return handler.ClaimedTouches.Remove(touch.FingerId);
    }

    bool ClaimsTouch => Priority != TouchPriority.Lowest;
    FairyGuide? Fairy => Guide is { Exists: true } ? Guide.FairyGuide : FairyBehaviour is { Exists: true } ? FairyBehaviour.FairyGuide : null;
    Node? Target => Guide is null && FairyBehaviour is null ? HopNode : Fairy?.m_Body;

    protected override void OnLateFrame()
    {
        if (Fairy is { } fairy) Node.Position = fairy.Node.Position;
    }

    protected override void OnFrame()
    {
        if (swingProgress >= 1) return;
        swingProgress = MathF.Min(1, swingProgress + Engine.Time.Delta / SwingTime);
        HopNode.LocalAngles = V(0, 0, 13 * (1 - swingProgress) * (1 - swingProgress) * MathF.Sin(swingProgress * 3 * MathF.Tau));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (Target is not { ActiveInTree: true } target) return false;
        Sparks.Play();
        AudioManager.Instance.PlayUISFX(Sound);
        Triggered?.Invoke();
        if (Swings) swingProgress = 0;
        // a second punch would start from a distorted scale
        else if (hop is null or { IsOver: true }) hop = Tween.Punch(target, target.LocalScale * Strength, HopTime, scale: true, swings: 4);
        return ClaimsTouch;
    }
}
