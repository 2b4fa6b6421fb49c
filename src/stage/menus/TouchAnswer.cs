using Vorel.Audio;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Nothing to press, yet it answers a finger: it hops, chimes and sparkles. What moves about is followed.</summary>
sealed class TouchAnswer : Tapped
{
    const float Time = 0.5f, SwingTime = 2.6f;

    [Stored] public Node m_Hops = null!;
    [Stored] public FairyGuideBehaviour? m_Fairy;
    [Stored] public FairyGuideContext? m_Guide;                     // where she has no behaviour of her own
    [Stored] public Particles m_Sparks = null!;
    [Stored] public Sound? m_Sound;
    [Stored] public bool m_Swings;                                  // from its hook, instead of a hop
    [Stored] public float m_Strength = 0.3f;
    [Stored] public bool m_LetsSlide;                               // a finger that goes on from here is for what lies behind
    /// <summary>At the lowest it only looks on: what lies below or behind gets the finger, too.</summary>
    [Stored] public TouchPriority m_Priority = TouchPriority.Interface3;
    Tween? hop;
    float swinging = 1;                                             // 1: it hangs still

    public Action? Answered;

    public static TouchAnswer Make(Node parent, Vector3 place, float size, Node hops, string sound)
    {
        var node = new Node("Answer", parent) { LocalPosition = place };
        node.Add<BoxCollider>().Size = V(size, size, 1);
        var it = node.Add<TouchAnswer>();
        it.m_Hops = hops;
        it.m_Sound = Sounds.Of(sound);
        it.m_Sparks = Sparkles.Burst(node, "Sparks", "Star", 0xFFE06A, 0xFFFFFF, 14, 20, 230);
        return it;
    }

    protected override void OnFirstFrame()
    {
        Listen(m_Priority, IsKeeping);
        if (m_LetsSlide) TouchManager.Instance.OnTouchMoved += OnSlid;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchMoved -= OnSlid;
    }

    public bool Holds(TouchEvent touch) => Touches?.TouchHandler.ClaimedTouches.ContainsKey(touch.FingerId) == true;

    void OnSlid(TouchEvent touch) => LetSlide(Touches?.TouchHandler, touch);

    /// <summary>A finger that goes on from here now belongs to what lies behind. True when it has just done so.</summary>
    public static bool LetSlide(TouchHandler? from, TouchEvent touch, bool isOnlySideways = false)
    {
        if (from?.ClaimedTouches.TryGetValue(touch.FingerId, out var begun) != true) return false;
        var way = touch.Position - begun.Position;
        if ((isOnlySideways ? MathF.Abs(way.X) : way.Length()) < Input.TapSlipHere) return false;
        TouchManager.Instance.Feel(begun);                           // whoever holds it is not asked again
        return from.ClaimedTouches.Remove(touch.FingerId);
    }

    bool IsKeeping => m_Priority != TouchPriority.Lowest;
    FairyGuide? Fairy => m_Guide is { Exists: true } ? m_Guide.FairyGuide : m_Fairy is { Exists: true } ? m_Fairy.FairyGuide : null;
    Node? Thing => m_Guide is null && m_Fairy is null ? m_Hops : Fairy?.m_Body;

    protected override void OnLateFrame()
    {
        if (Fairy is { } fairy) Node.Position = fairy.Node.Position;
    }

    protected override void OnFrame()
    {
        if (swinging >= 1) return;
        swinging = MathF.Min(1, swinging + Engine.Time.Delta / SwingTime);
        m_Hops.LocalAngles = V(0, 0, 13 * (1 - swinging) * (1 - swinging) * MathF.Sin(swinging * 3 * MathF.Tau));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (Thing is not { ActiveInTree: true } thing) return false;
        m_Sparks.Play();
        AudioManager.Instance.PlayUISFX(m_Sound);
        Answered?.Invoke();
        if (m_Swings) swinging = 0;
        // a second one would begin from a crooked size
        else if (hop is null or { IsOver: true }) hop = Tween.Punch(thing, thing.LocalScale * m_Strength, Time, scale: true, swings: 4);
        return IsKeeping;
    }
}
