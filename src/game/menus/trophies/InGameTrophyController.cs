using TrophySystem;
using Velmora.Analytics;
using Vorel.Patterns.GameEvents;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Finds the trophies that are won during a ride and shows them one by one.</summary>
public class InGameTrophyController : Component
{
    public const float DELAY_TIMER = 2;                                                    // seconds between two checks

    [Stored] public List<PathItemGenerator> m_PathItemGenerators = [];
    [Stored] public InGameTrophyBanner? m_DefaultBanner;                                   // also marks where the banners appear

    readonly Timer m_DelayTimer = new();
    readonly List<Trophy> m_DisplayedTrophies = [], newTrophies = [];
    TrophyNotificationManager? m_BannerManager;
    bool m_EventReceived;

    /// <summary>Progress of each trophy when the ride began, without those already earned.</summary>
    public Dictionary<string, float> InitialTrophyCompletion { get; } = [];

    public void Initialize()
    {
        if (m_DefaultBanner != null) m_BannerManager = new(m_DefaultBanner);
        GameEvents.Register(CustomGameEvent.OnRunCompleted, this);
        GameStatistics.Instance.OnEventRegistered += OnStatisticsUpdated;
        m_DelayTimer.OnDone = OnTimerDone;
        foreach (Trophy trophy in TrophyManager.Instance.GetEarnedTrophies(false)) InitialTrophyCompletion[trophy.Id] = trophy.CompletionRatio;
        UpdateDisplayedTrophies();
        m_DelayTimer.Start(DELAY_TIMER);
    }

    public void UpdateTrophyProgress() => m_DelayTimer.Update();

    void OnStatisticsUpdated() => m_EventReceived = true;

    void OnTimerDone()
    {
        if (m_EventReceived && UpdateDisplayedTrophies() is { Count: > 0 } found)
        {
            foreach (Trophy trophy in found) Earn(trophy);                                  // earned once it is announced, even if the battery dies
            m_BannerManager?.QueueBanner(found);
        }
        m_EventReceived = false;
        m_DelayTimer.Start(DELAY_TIMER);
    }

    public List<Trophy> UpdateDisplayedTrophies()
    {
        TrophyManager.Instance.GetCompletedUnearnedTrophies(newTrophies);
        for (int i = newTrophies.Count - 1; i >= 0; i--)
            if (m_DisplayedTrophies.Contains(newTrophies[i])) newTrophies.RemoveAt(i);
        m_DisplayedTrophies.AddRange(newTrophies);
        return newTrophies;
    }

    /// <summary>Called at the end of a ride. First counts what is still on the road.</summary>
    public IReadOnlyList<Trophy> GetDisplayedTrophies(bool markAsEarned)
    {
        SweepForMissingTrophies();
        if (!markAsEarned) return m_DisplayedTrophies;
        foreach (Trophy trophy in m_DisplayedTrophies) Earn(trophy);
        return m_DisplayedTrophies;
    }

    static void Earn(Trophy trophy)
    {
        if (trophy.IsEarned) return;
        trophy.IsEarned = true;
        VelmoraAnalyticsUserProperties.UpdateTotalAchievementsEarned();
        Telemetry.Achievement_Triggered(trophy.Id);
    }

    public void SweepForMissingTrophies()
    {
        foreach (var generator in m_PathItemGenerators) generator?.ForceActiveItemDespawnEvents();
        UpdateDisplayedTrophies();
    }

    public void OnRunCompleted(object sender, object[] args)
    {
        m_DelayTimer.Stop();
        m_DelayTimer.OnDone = null;
    }

    protected override void OnDestroyed()
    {
        GameEvents.Unregister(CustomGameEvent.OnRunCompleted, this);
        GameStatistics.Instance.OnEventRegistered -= OnStatisticsUpdated;
        m_DelayTimer.OnDone = null;
        if (!PayoffController.IsInPayoff) TrophyManager.Instance.OnRunQuit();
    }
}
