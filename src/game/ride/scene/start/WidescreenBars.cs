using Vorel.Cameras;

namespace Velmora;

/// <summary>Two black bars that make a scene of the ride's first moments. When they go, the meters come.</summary>
public sealed class WidescreenBars : Component
{
    const float BAR_MOVE_TIME = 0.5f, MeterRise = 125, MeterShrinkTime = 0.15f;

    [Stored] public Node m_TopBar = null!, m_BottomBar = null!;
    [Stored] public PetalMeter? m_PetalMeter;
    [Stored] public PowerupUI? m_PowerUpMeter;
    [Stored] public InGameEmberUI? m_EmberUI;
    [Stored] public HealthUIController? m_HeartUI;

    bool m_IsFtux;

    public bool IsMovedIn { get; private set; }

    /// <summary>How much of the picture's height the lower one takes away.</summary>
    public float Covered => CameraManager.Current?.GUICamera is not { Size: > 0 } camera ? 0
        : Math.Max(0, (m_BottomBar.Position.Y + m_BottomBar.LocalScale.Y / 2) / camera.Size + 1) / 2
            * Math.Max(0, 1 - Math.Abs(m_BottomBar.Position.X) / m_BottomBar.LocalScale.X);

    public void Initialize(bool isFtux) => m_IsFtux = isFtux;

    protected override void OnFirstFrame()
    {
        Host.Resized += Park;                                            // after the bars themselves
        Park();
    }

    protected override void OnDestroyed() => Host.Resized -= Park;

    // Beside the picture, until they are wanted.
    void Park()
    {
        if (IsMovedIn) return;
        m_TopBar.Position = m_TopBar.Position with { X = -m_TopBar.LocalScale.X };
        m_BottomBar.Position = m_BottomBar.Position with { X = m_BottomBar.LocalScale.X };
    }

    public void MoveBarsIn(Action? onComplete)
    {
        IsMovedIn = true;
        MoveBar(m_TopBar, m_TopBar.Position with { X = 0 }, null);
        MoveBar(m_BottomBar, m_BottomBar.Position with { X = 0 }, onComplete);
    }

    /// <summary>They always take the same time.</summary>
    public void MoveBarsOut(float time)
    {
        MoveBar(m_TopBar, m_TopBar.Position with { X = 0, Y = m_TopBar.Position.Y + m_TopBar.LocalScale.Y }, null);
        MoveBar(m_BottomBar, m_BottomBar.Position with { X = 0, Y = m_BottomBar.Position.Y - m_BottomBar.LocalScale.Y }, null);
    }

    static void MoveBar(Node bar, Vector3 position, Action? onComplete)
    {
        var tween = Tween.Move(bar, position, BAR_MOVE_TIME).With(Ease.Linear);
        if (onComplete != null) tween.OnDone(onComplete);
    }

    /// <summary>What stood between them leaves, too, and is no longer seen when the hearts come to its place.</summary>
    public static Tween TakeOut(Node meter)
    {
        Tween.Scale(meter, new(0.01f), MeterShrinkTime).With(Ease.InQuad);
        return Tween.Move(meter, meter.Position + new Vector3(0, MeterRise, 0), BAR_MOVE_TIME).With(Ease.Linear);
    }

    public void ShowUI()
    {
        m_PetalMeter?.Show();
        m_PowerUpMeter?.ShowPanel();
        m_EmberUI?.Show();
        if (!m_IsFtux) m_HeartUI?.ShowHealthDisplay(true);
    }
}

/// <summary>As wide as the picture.</summary>
[Order(-1)]
public sealed class WidescreenBar : Component
{
    protected override void OnCreated()
    {
        Host.Resized += Fit;
        Fit();
    }

    protected override void OnDestroyed() => Host.Resized -= Fit;

    void Fit()
    {
        if (CameraManager.Instance.GUICamera is { } camera) Node.LocalScale = new(2 * camera.Size * camera.Aspect, Node.LocalScale.Y, 1);
    }
}
