using Vorel.Audio;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Makes something that is not a button respond to a touch: it hops, chimes and sparkles. Follows the fairy if it belongs to her.</summary>
sealed class TouchFeedback : TapListener
{
    const float HopTime = 0.5f, SwingTime = 2.6f;

    [Stored] public Node m_HopNode = null!;
    [Stored] public FairyGuideBehaviour? m_Fairy;
    [Stored] public FairyGuideContext? m_Guide;                     // where she has no FairyGuideBehaviour
    [Stored] public Particles m_Sparks = null!;
    [Stored] public Sound? m_Sound;
    [Stored] public bool m_Swings;                                  // swings from its hook instead of hopping
    [Stored] public float m_Strength = 0.3f;
    [Stored] public bool m_ReleasesDrag;                            // a finger that drags on from here goes to what lies behind
    /// <summary>At Lowest it does not claim the touch: what lies below or behind gets it too.</summary>
    [Stored] public TouchPriority m_Priority = TouchPriority.Interface3;
    Tween? hop;
    float swingProgress = 1;                                        // 1: it hangs still

    public Action? Triggered;

    public static TouchFeedback Make(Node parent, Vector3 position, float size, Node hopNode, string sound)
    {
        var node = new Node("Answer", parent) { LocalPosition = position };
        node.Add<BoxCollider>().Size = V(size, size, 1);
        var it = node.Add<TouchFeedback>();
        it.m_HopNode = hopNode;
        it.m_Sound = Sounds.Effect(sound);
        it.m_Sparks = Sparkles.Burst(node, "Sparks", "Star", 0xFFE06A, 0xFFFFFF, 14, 20, 230);
        return it;
    }

    protected override void OnFirstFrame()
    {
        RegisterTouch(m_Priority, ClaimsTouch);
        if (m_ReleasesDrag) TouchManager.Instance.OnTouchMoved += OnTouchMoved;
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

    bool ClaimsTouch => m_Priority != TouchPriority.Lowest;
    FairyGuide? Fairy => m_Guide is { Exists: true } ? m_Guide.FairyGuide : m_Fairy is { Exists: true } ? m_Fairy.FairyGuide : null;
    Node? Target => m_Guide is null && m_Fairy is null ? m_HopNode : Fairy?.m_Body;

    protected override void OnLateFrame()
    {
        if (Fairy is { } fairy) Node.Position = fairy.Node.Position;
    }

    protected override void OnFrame()
    {
        if (swingProgress >= 1) return;
        swingProgress = MathF.Min(1, swingProgress + Engine.Time.Delta / SwingTime);
        m_HopNode.LocalAngles = V(0, 0, 13 * (1 - swingProgress) * (1 - swingProgress) * MathF.Sin(swingProgress * 3 * MathF.Tau));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (Target is not { ActiveInTree: true } target) return false;
        m_Sparks.Play();
        AudioManager.Instance.PlayUISFX(m_Sound);
        Triggered?.Invoke();
        if (m_Swings) swingProgress = 0;
        // a second punch would start from a distorted scale
        else if (hop is null or { IsOver: true }) hop = Tween.Punch(target, target.LocalScale * m_Strength, HopTime, scale: true, swings: 4);
        return ClaimsTouch;
    }
}
