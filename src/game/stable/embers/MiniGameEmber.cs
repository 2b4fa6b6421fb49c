using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>An ember of the minigame: flies in, hovers, and flies to the counter when touched.</summary>
public class MiniGameEmber : Component
{
    public const float MINIMUM_RANGE = 2, MAXIMUM_RANGE = 2.7f, FACE_HEIGHT = 290;          // below the counter

    [Stored] public int m_EmberAmount = 3;
    [Stored] public float m_MoveSpeed = 3, m_ScaleTime = 0.3f, m_DestroyTime = 0.6f;        // units per second; seconds
    [Stored] public Vector3 m_StartScale;
    [Stored] public Hover? m_Hover;
    [Stored] public UIButton? m_Button;
    [Stored] public List<Particles> m_ParticleTrails = [], m_ParticleTap = [];
    [Stored] public Particles? m_EmberCircle;
    Vector3 m_EndPosition;
    Node m_EmberUI = null!;                                        // moves with the window's edge
    Action<MiniGameEmber>? m_OnCollectedCallBack;
    Action? m_OnTapCallBack;

    public int EmberAmount => m_EmberAmount;
    public Vector3 EndPosition => m_EndPosition;
    public bool Tapped { get; private set; }
    public PulseTapHint? PulseHint { get; set; }

    protected override void OnCreated()
    {
        if (m_Button != null)
        {
            m_Button.ButtonFiredResponse += OnButtonFired;
            m_Button.IsEnabled = false;
        }
        Node.LocalScale = Vector3.Zero;
    }

    protected override void OnDestroyed()
    {
        m_Button?.ButtonFiredResponse -= OnButtonFired;
        UnsubscribeTouches();
        (PulseHint, m_OnCollectedCallBack, m_OnTapCallBack) = (null, null, null);
        Tween.KillAll(Node);
        StopCoroutines();
    }

    public void Initialize(Vector3 position, Node emberSymbol, Action<MiniGameEmber> onCollect, Action onTap)
    {
        m_EndPosition = position;
        m_EmberUI = emberSymbol;
        m_OnCollectedCallBack = onCollect;
        m_OnTapCallBack = onTap;
        Node.LocalScale = Vector3.Zero;
    }

    public void Move(float delay)
    {
        if (PulseHint != null)
        {
            PulseHint.Node.SetParent(Node, keepWorld: false);                               // grows with the ember
            PulseHint.Node.LocalPosition = new(0, 0, -1);
        }
        Tween.Scale(Node, Vector3.One, m_ScaleTime).Delay(delay).With(Ease.InOutCubic);
        Tween.Move(Node, m_EndPosition with { Z = Node.Position.Z }, m_MoveSpeed).AtSpeed().Delay(delay).With(Ease.InOutCubic).OnComplete(OnLanded);
    }

    void OnLanded()
    {
        m_Button?.IsEnabled = true;
        TouchManager.Instance.OnTouchMoved += OnSwept;
        if (PulseHint != null)
        {
            PulseHint.Node.Active = true;
            PulseHint.OnDone = PulseHint.StartHint;
            PulseHint.StartHint();
            StableSaveManager.Instance.EmberGameFtuxComplete = true;
        }
        if (m_Hover == null) return;
        m_Hover.VerticalFloatSpeed = Rng.Range(MINIMUM_RANGE, MAXIMUM_RANGE);
        m_Hover.IsHovering = true;
    }

    // Also collects the ember when a finger only sweeps over it.
    void OnSwept(TouchEvent touch)
    {
        if (Time.IsPaused || m_Button?.Node.Get<Collider>() is not { } area || CameraManager.Instance.GUICamera is not { } camera) return;
        var touchPosition = camera.ScreenToWorld(new(touch.Position, 0));
        if (area.Bounds.Contains(touchPosition with { Z = area.Bounds.Center.Z })) OnButtonFired();
    }

    void UnsubscribeTouches() => TouchManager.Current?.OnTouchMoved -= OnSwept;

    void OnButtonFired()
    {
        if (m_Button is { IsEnabled: false }) return;                                       // already collected before the finger lifted
        Tapped = true;
        m_Button?.IsEnabled = false;
        foreach (var burst in m_ParticleTap) burst.Play();
        m_EmberCircle?.Play();
        Collect();
        m_OnTapCallBack?.Invoke();
    }

    public void Collect(float delay = 0)
    {
        UnsubscribeTouches();
        m_Button?.IsEnabled = false;
        if (PulseHint != null)
        {
            PulseHint.OnDone = null;
            PulseHint.StopHint();
            PulseHint.Node.Active = false;
        }
        Tween.KillAll(Node);
        Node.LocalScale = Vector3.One;
        foreach (var trail in m_ParticleTrails) trail.Play();
        if (m_Hover != null)
        {
            var position = Node.Position;
            m_Hover.IsHovering = false;
            Node.Position = position;
        }
        var from = Node.Position;
        Tween.Value(Node, () => 0, t => Node.Position = GetPathPoint(from, t), 1, m_DestroyTime).Delay(delay).With(Ease.Linear).OnComplete(OnArrived);
    }

    // Avoids the horse's face: from below, the path first leads sideways; from the side, first up.
    Vector3 GetPathPoint(Vector3 from, float t)
    {
        var to = m_EmberUI.Position;
        Vector3 slow = Vector3.Lerp(from, to, t * t), quick = Vector3.Lerp(to, from, (1 - t) * (1 - t) * (1 - t));
        return to.Y - from.Y > FACE_HEIGHT ? slow with { X = quick.X } : slow with { Y = quick.Y };
    }

    void OnArrived()
    {
        m_OnCollectedCallBack?.Invoke(this);
        foreach (var burst in m_ParticleTap)
        {
            burst.Stop();
            burst.Play();
        }
        foreach (var trail in m_ParticleTrails) trail.Stop();
        Tapped = false;
    }
}
