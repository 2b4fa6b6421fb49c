using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Flow;
using Vorel.Patterns.States;
using Vorel.Types;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>The lessons of the first ride. Their order on the road is that of m_FTUXStateOrder.</summary>
public sealed class eSegmentFTUXStateId : TypeSafeEnum
{
    public static readonly eSegmentFTUXStateId LANE_CHANGE_LEFT_TUTORIAL_STATE = new(), LANE_CHANGE_RIGHT_TUTORIAL_STATE = new(),
        JUMP_TUTORIAL_FIRST_STATE = new(), PETAL_TUTORIAL_STATE = new(), EMBER_TUTORIAL_STATE = new(), FTUX_COMPLETE_STATE = new();

    static eSegmentFTUXStateId() { }

    public static implicit operator eSegmentFTUXStateId(string value) => CastedImplicitOperator<eSegmentFTUXStateId>(value);
}

/// <summary>Runs the lessons of the first ride, one road segment after the other.
/// Continues while the ride is paused, but not under a popup.</summary>
public sealed class SegmentFTUXContext : Context
{
    [Stored] public DayCycleController? m_DayCycleController;
    [Stored] public PlayerController m_PlayerController = null!;
    [Stored] public ObstacleGenerator m_ObstacleGenerator = null!;
    [Stored] public GameScenePause m_GameScenePauseManager = null!;
    [Stored] public FTUXHint? m_Hint;
    [Stored] public PlayerContext m_PlayerContext = null!;
    [Stored] public List<SegmentFTUXTaggedState> m_FTUXStateOrder = [];   // in the order of their segments on the road
    [Stored] public Renderer? m_PauseOverlay;
    [Stored] public float m_OverlayAlpha = 0.2f, m_FadeTime = 0.15f;

    int m_FTUXSegmentIndex;
    StoppableCoroutine? overlayFade;

    public DayCycleController? DayCycleController => m_DayCycleController;
    public PlayerController PlayerController => m_PlayerController;
    public PlayerContext PlayerContext => m_PlayerContext;
    public ObstacleGenerator ObstacleGenerator => m_ObstacleGenerator;
    public GameScenePause GameScenePauseManager => m_GameScenePauseManager;
    public FTUXHint? Hint => m_Hint;

    /// <summary>The obstacle that the player has to pass now.</summary>
    public Node? Obstacle { get; set; }

    /// <summary>Raised when the player swipes in the wrong direction.</summary>
    public event Action? SwipeRejected;
    public void RejectSwipe() => SwipeRejected?.Invoke();

    /// <summary>True while no popup covers the ride.</summary>
    public static bool IsInFront => FlowManager.Current?.CurrentView is null or GameSceneView;

    protected override void OnCreated()
    {
        base.OnCreated();
        FadeExtensions.SetRendererAlpha(m_PauseOverlay, 0, false);
        DisablePauseOverlay();
    }

    public void Initialize()
    {
        Hint?.Initialize();
        Telemetry.Tutorial_Started();
    }

    /// <summary>Returns null once all lessons are on the road.</summary>
    public Segment? GetNextSegment() =>
        m_FTUXSegmentIndex < m_FTUXStateOrder.Count ? SegmentManager.Instance.GetSegment(m_FTUXStateOrder[m_FTUXSegmentIndex++].SegmentTag) : null;

    protected override void OnFrame()
    {
        if (CurrentState == null || !IsInFront) return;
        if (CurrentState.IsDone) SetCurrentState(CurrentState.GetNextStateId());
        if (CurrentState != null) CurrentState.UpdateState();
    }

    protected override void OnLateFrame() { }

    public void EnablePauseOverlay() => ShowOverlay(true);
    public void DisablePauseOverlay() => ShowOverlay(false);

    void ShowOverlay(bool isOn) => m_PauseOverlay?.Node.Active = isOn;

    public void FadeOverlayIn()
    {
        EnablePauseOverlay();
        FadeOverlay(m_OverlayAlpha, null);
    }

    public void FadeOverlayOut() => FadeOverlay(0, DisablePauseOverlay);

    void FadeOverlay(float alpha, Action? onDone)
    {
        if (m_PauseOverlay == null) return;
        overlayFade?.Stop();
        overlayFade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_PauseOverlay, alpha, m_FadeTime, onDone));
    }
}
