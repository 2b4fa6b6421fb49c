using System.Collections;
using Vorel.Achievements;
using Vorel.Patterns.Observer;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Moves the tree to its next stage behind a blinding light.
/// Each stage is shown once, after the ride whose flower reached its threshold.</summary>
public class TreetopEvolution : Subject
{
    public const string EVENT_EVOLUTION_STARTED = "TreetopEvolutionStarted";
    public const float DEFAULT_FLARE_FADE_TIME = 3, DEFAULT_MAX_FLARE_BRIGHTNESS = 40;
    public static readonly Vector3 DEFAULT_FLARE_POSITION = new(0, 0, -20);

    [Stored] public TreetopController m_TreetopController = null!;
    [Stored] public TransitionFlare? m_TransitionFlare;
    [Stored] public List<Vector3> m_FlareProgressionPosition = [];
    [Stored] public float m_FlareMaxBrightness = DEFAULT_MAX_FLARE_BRIGHTNESS, m_FlareFadeInTime = DEFAULT_FLARE_FADE_TIME,
        m_FlareFadeOutTime = DEFAULT_FLARE_FADE_TIME;
    [Stored] public InterpolateValue.EaseType m_EaseType = InterpolateValue.EaseType.QuadIn;
    readonly Timer m_FadeTimer = new(DEFAULT_FLARE_FADE_TIME);
    int m_ProgressionState;
    bool m_HasEvolution, m_IsFadingIn = true, m_EvolutionComplete, m_EvolutionVOComplete;
    Action? m_OnEvolutionCompleted;

    public int ProgressionState => m_ProgressionState;
    public bool HasEvolution => m_HasEvolution;
    public bool CanEvolve => m_ProgressionState < CustomAchievementManager.Instance.ProgressionThresholds.Count;

    static int EarnedState => CustomAchievementManager.Instance.GetProgressionState();

    public void Initialize()
    {
        m_ProgressionState = Math.Min(EarnedState, PendingMoments.GetStartValue(eMoment.Growth, null, EarnedState));  // starts at the stage last seen
        if (m_ProgressionState == EarnedState) PendingMoments.Remove(eMoment.Growth);
        m_HasEvolution = PayoffController.IsInPayoff && m_ProgressionState < EarnedState;
        (m_FadeTimer.OnUpdate, m_FadeTimer.OnDone) = (OnFadeUpdate, OnFadeDone);
    }

    public void StartEvolution(Action? onDone)
    {
        m_OnEvolutionCompleted = onDone;
        if (m_TransitionFlare == null)
        {
            (m_ProgressionState, m_EvolutionComplete, m_EvolutionVOComplete) = (EarnedState, true, true);
            TryToEnd();
            return;
        }
        (m_EvolutionComplete, m_EvolutionVOComplete) = (false, false);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_EVOLUTION_STARTED, m_ProgressionState, null, _ => OnEvolutionVODone()));
        m_TransitionFlare.Initialize(m_FlareMaxBrightness, false);
        PlaceFlare();
        m_IsFadingIn = true;
        m_FadeTimer.Start(m_FlareFadeInTime);
    }

    void PlaceFlare() => m_TransitionFlare!.Node.LocalPosition =
        m_ProgressionState < m_FlareProgressionPosition.Count ? m_FlareProgressionPosition[m_ProgressionState] : DEFAULT_FLARE_POSITION;

    protected override void OnFrame() => m_FadeTimer.Update();

    void OnFadeUpdate()
    {
        float ratio = m_IsFadingIn ? m_FadeTimer.Ratio : 1 - m_FadeTimer.Ratio;
        m_TransitionFlare?.LerpBrightness(InterpolateValue.GetValue(m_EaseType, ratio, 1, 0));
    }

    void OnFadeDone()
    {
        OnFadeUpdate();
        if (m_IsFadingIn) OnFadeInComplete();
        else OnEvolutionDone();
    }

    public void OnFadeInComplete() => Run(UpdateTreetop());

    IEnumerator UpdateTreetop()
    {
        var unloading = m_TreetopController.DestroyBackground() ? Resources.UnloadUnused(isCovered: true) : null;
        while (unloading is { IsOver: false })
        {
            Host.ReuseLastFrame();                                                         // the flare is not quite opaque: a bare trunk would show
            yield return null;
        }
        m_ProgressionState++;
        m_TreetopController.Initialize(m_ProgressionState, false);
        Host.ReuseLastFrame();                                                             // the new tree is not in place until the next frame
        PlaceFlare();
        m_IsFadingIn = false;
        m_FadeTimer.Start(m_FlareFadeOutTime);
    }

    public void OnEvolutionDone()
    {
        m_EvolutionComplete = true;
        TryToEnd();
    }

    public void OnEvolutionVODone()
    {
        m_EvolutionVOComplete = true;
        TryToEnd();
    }

    void TryToEnd()
    {
        if (!m_EvolutionComplete || !m_EvolutionVOComplete) return;
        PendingMoments.Remove(eMoment.Growth);
        if (m_ProgressionState < EarnedState)                                              // repeats if the player missed an earlier stage
        {
            PendingMoments.Add(eMoment.Growth, from: m_ProgressionState);
            StartEvolution(m_OnEvolutionCompleted);
            return;
        }
        Pending.Take(ref m_OnEvolutionCompleted)?.Invoke();
    }

    public void ResetTreetopEvolution()
    {
        m_ProgressionState = 0;
        m_TreetopController.Initialize(0, false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        (m_FadeTimer.OnUpdate, m_FadeTimer.OnDone, m_OnEvolutionCompleted) = (null, null, null);
    }
}
