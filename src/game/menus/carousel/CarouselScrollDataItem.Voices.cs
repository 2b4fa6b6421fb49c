// Speech of the selected horse: first its name, then its story if the player stays.
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Utilities;

namespace Velmora;

public partial class CarouselScrollDataItem
{
    public const string EVENT_CHARACTER_SELECTED = "EventCharacterSelected", EVENT_CAROUSEL_INACTIVITY = "EventCarouselInactivity",
        EVENT_CHARACTER_ARRIVED = "EventCharacterArrived";
    public const float TIMER_NAME_TIME = 1, TIMER_INACTIVITY_TIME_1 = 5, TIMER_INACTIVITY_TIME_2 = 20;

    protected readonly Timer m_Timer = new();
    bool m_PickGuardianVOHasPlayed;

    /// <summary>True while the horse is about to say its name.</summary>
    public bool IsNameTimerRunning => m_Timer.IsStarted && m_Timer.OnDone == OnTimerNameDone;
    protected virtual bool IsChosen => Behaviour is { IsReady: true };

    public void StartNameTimer()
    {
        if (m_PickGuardianVOHasPlayed) return;
        m_PickGuardianVOHasPlayed = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_CHARACTER_ARRIVED, m_CharacterId));
        m_Timer.OnDone = OnTimerNameDone;
        m_Timer.Start(TIMER_NAME_TIME);
    }

    // Waits while something won is still to be shown, while anyone speaks, and while the player is leaving and would not hear the end.
    void OnTimerNameDone()
    {
        if (PayoffController.IsInPayoff || PendingMoments.Contains(eMoment.Door, m_CharacterId) || VoiceoverManager.Instance.IsPlaying
            || FlowManager.Current?.CurrentView is not MainMenuView { IsIdle: true }) m_Timer.Start(TIMER_NAME_TIME);
        else NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_CHARACTER_SELECTED, m_CharacterId, null, _ => StartStoryTimer(TIMER_INACTIVITY_TIME_1)));
    }

    protected void StartStoryTimer(float time)
    {
        if (!Exists || !IsChosen) return;
        m_Timer.OnDone = OnTimerInactivityDone;
        m_Timer.Start(time);
    }

    // Waits until everything else has been shown and said, and a little longer.
    public void OnTimerInactivityDone()
    {
        if (VoiceoverManager.Instance.IsPlaying || FlowManager.Current?.CurrentView is not MainMenuView { IsIdle: true, HasShownAll: true })
            m_Timer.Start(TIMER_INACTIVITY_TIME_1);
        else NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_CAROUSEL_INACTIVITY, m_CharacterId, null, _ => StartStoryTimer(TIMER_INACTIVITY_TIME_2)));
    }

    public void PauseTimer(bool isPaused)
    {
        if (isPaused) m_Timer.Stop();
        else m_Timer.Restart();
    }

    public void ResetNamePlayed() => m_PickGuardianVOHasPlayed = false;

    [Pausable] protected override void OnFrame() => m_Timer.Update();
}
