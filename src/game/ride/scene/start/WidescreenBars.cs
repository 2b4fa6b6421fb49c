using Vorel.Cameras;

namespace Velmora;

/// <summary>Letterbox bars for the opening scene of a ride. The meters appear when they leave.</summary>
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

    /// <summary>Share of the screen's height that the bottom bar hides.</summary>
    public float CoveredHeightRatio => CameraManager.Current?.GUICamera is not { Size: > 0 } camera ? 0
        : Math.Max(0, (m_BottomBar.Position.Y + m_BottomBar.LocalScale.Y / 2) / camera.Size + 1) / 2
            * Math.Max(0, 1 - Math.Abs(m_BottomBar.Position.X) / m_BottomBar.LocalScale.X);

    public void Initialize(bool isFtux) => m_IsFtux = isFtux;

    protected override void OnFirstFrame()
    {
        Host.Resized += MoveOffscreen;                                   // after the bars' own handlers
        MoveOffscreen();
    }

    protected override void OnDestroyed() => Host.Resized -= MoveOffscreen;

    // Parks the bars beside the screen until they are needed.
    void MoveOffscreen()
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

    /// <summary>Always takes BAR_MOVE_TIME; the argument is ignored. IsMovedIn stays true.</summary>
    public void MoveBarsOut(float time)
    {
        MoveBar(m_TopBar, m_TopBar.Position with { X = 0, Y = m_TopBar.Position.Y + m_TopBar.LocalScale.Y }, null);
        MoveBar(m_BottomBar, m_BottomBar.Position with { X = 0, Y = m_BottomBar.Position.Y - m_BottomBar.LocalScale.Y }, null);
    }

    static void MoveBar(Node bar, Vector3 position, Action? onComplete)
    {
        var tween = Tween.Move(bar, position, BAR_MOVE_TIME).With(Ease.Linear);
        if (onComplete != null) tween.OnComplete(onComplete);
    }

    /// <summary>Moves a meter out with the bars and shrinks it, so that it is gone when the hearts take its place.</summary>
    public static Tween MoveMeterOut(Node meter)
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

/// <summary>Keeps a bar as wide as the screen.</summary>
[Order(-1)]
public sealed class WidescreenBar : Component
{
    protected override void OnCreated()
    {
        Host.Resized += FitWidth;
        FitWidth();
    }

    protected override void OnDestroyed() => Host.Resized -= FitWidth;

    void FitWidth()
    {
        if (CameraManager.Instance.GUICamera is { } camera) Node.LocalScale = new(2 * camera.Size * camera.Aspect, Node.LocalScale.Y, 1);
    }
}
