using Vorel.Patterns.Observer;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Keeps the fairy busy once everything has been learnt: she rests by the horse, points at the play button, and helps who hesitates.</summary>
public class StableHintManager : SubjectObserver
{
    public enum eCommonFairyStates { GIVING_HINT, PLAY_BUTTON_IDLE, IDLE }

    public const string PLAY_BUTTON_FTUX_VO = "PLAY_BUTTON_FTUX_VO", USER_ACTIVE_TAP = "User_Active_Tap", USER_ACTIVE_DRAG = "User_Active_Drag",
        USER_ACTIVE_DRAG_SCROLLER = "User_Active_Drag_Scroller", USER_INACTIVE = "User_Inactive", USER_INACTIVE_SCROLLER = "User_Inactive_Scroller",
        RETURN_FROM_PURCHASE_POPUP = "Return_Purchase_Popup", HUNGRY_VO_EVENT = "HUNGRY_VO_EVENT";
    public const float MOVE_FAIRY_WAIT_TIME = 10, FAIRY_SPEED = 500;
    const float Hungry = 0.5f;

    [Stored] public StableFairyGuideBehaviour? m_FairyGuide;
    [Stored] public Node m_PlayButtonFairyAnchor = null!, m_PlayButtonPulseAnchor = null!, m_BesideCharacterAnchor = null!;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public List<ActivityHintManager> m_ActivityHints = [];
    readonly Timer m_FairyMoveTimer = new(MOVE_FAIRY_WAIT_TIME), m_InactivityTimer = new(MOVE_FAIRY_WAIT_TIME);
    eCommonFairyStates m_CurrentHintState = eCommonFairyStates.GIVING_HINT;
    ActivityHintManager? m_CurrentActivity;
    eCharacterId? m_Character;
    bool m_IsActive, m_CanBuy, hasSuggested;

    public eCommonFairyStates CurrentState { get => m_CurrentHintState; set => m_CurrentHintState = value; }
    StableFairyGuideBehaviour? Fairy => m_FairyGuide;

    public bool IsActive
    {
        get => m_IsActive;
        set
        {
            if (!value)
            {
                m_FairyMoveTimer.Stop();
                StopPulse();
                if (m_IsActive)
                {
                    m_CurrentActivity?.ChangeStateToNone();
                    if (m_CurrentHintState == eCommonFairyStates.GIVING_HINT) m_CurrentHintState = eCommonFairyStates.IDLE;
                    Fairy?.StopHint(null, true);
                }
            }
            else if (!m_IsActive) MoveFairyToPosition();
            m_IsActive = value;
        }
    }

    public void Initialize(eCharacterId character)
    {
        m_Character = character;
        hasSuggested = StableDataManager.Instance.GetHappinessPoints(character) <= HappinessMeterController.LOW_ENERGY_THRESHOLD;      // it says so itself
        m_FairyMoveTimer.IsHandlingPauseManager = true;
        m_FairyMoveTimer.OnDone = MoveFairyToPosition;
        m_InactivityTimer.IsHandlingPauseManager = true;
        m_InactivityTimer.OnDone = OnInactive;
        if (StableSaveManager.Instance.AllStableFtuxComplete) SetUpFairy(false);
    }

    public void SetUpFairy(bool initialize)
    {
        if (initialize) Fairy?.Initialize();
        Fairy?.SetFairyGuideSpeed(FAIRY_SPEED);
    }

    public bool OnScenceClose()
    {
        if (!m_IsActive) return false;
        Fairy?.Leave();
        return true;
    }

    protected override void OnFrame()
    {
        if (!m_IsActive) return;
        m_FairyMoveTimer.Update();
        m_InactivityTimer.Update();
    }

    void StopPulse()
    {
        m_PulseTapHint.OnDone = null;
        m_PulseTapHint.StopHint();
    }

    void MoveFairyToPosition()
    {
        Fairy?.EnableFairyBody(true);
        if (StableSaveManager.Instance is { AllStableFtuxComplete: true, PlayButtonFtuxComplete: false })
        {
            PlayGameHint(true);
            return;
        }
        StopPulse();
        if (m_CurrentHintState != eCommonFairyStates.IDLE) RestBesideHorse();
        else
        {
            Fairy?.PlayPointAt(m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, () => Rest(PLAY_BUTTON_FTUX_VO));
            m_CurrentHintState = eCommonFairyStates.PLAY_BUTTON_IDLE;
        }
    }

    // Whoever has found nothing to do yet hears one thing in a visit: what the horse lacks, or that it is ready.
    void Rest(string suggestion)
    {
        m_FairyMoveTimer.Start();
        bool isHungry = StableDataManager.Instance.GetAppetite(m_Character!) <= Hungry;
        if (hasSuggested || m_CurrentActivity != null || !Input.IsIdle || isHungry != suggestion is HUNGRY_VO_EVENT) return;
        hasSuggested = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(suggestion));
    }

    void RestBesideHorse()
    {
        Fairy?.FadeInIdle(m_BesideCharacterAnchor.Position, false, () => Rest(HUNGRY_VO_EVENT));
        m_CurrentHintState = eCommonFairyStates.IDLE;
    }

    void PlayGameHint(bool isFtux)
    {
        m_CurrentHintState = eCommonFairyStates.GIVING_HINT;
        m_FairyMoveTimer.Stop();
        m_InactivityTimer.Stop();
        Fairy?.PlayPointAt(m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, () =>
        {
            m_PulseTapHint.Node.Position = m_PlayButtonPulseAnchor.Position - new System.Numerics.Vector3(0, 0, 1);
            m_PulseTapHint.OnDone = isFtux ? null : m_PulseTapHint.StartHint;
            m_PulseTapHint.StartHint();
            if (!isFtux) return;
            NotifyObservers(VoiceoverEventHandler.BuildParameters(PLAY_BUTTON_FTUX_VO));
            StableSaveManager.Instance.PlayButtonFtuxComplete = true;
            m_FairyMoveTimer.Start();
            m_InactivityTimer.Start();
        });
    }

    // Nobody has touched anything for a while.
    void OnInactive()
    {
        if (StableDataManager.Instance.GetAppetite(m_Character!) >= 1 && !m_CanBuy)
        {
            PlayGameHint(false);
            return;
        }
        if (m_CurrentHintState != eCommonFairyStates.GIVING_HINT)                           // else the ring beats for the hint
        {
            StopPulse();
            if (m_CurrentActivity != null && m_CurrentActivity.CanPlayCorrectHint())
            {
                m_CurrentHintState = eCommonFairyStates.GIVING_HINT;
                m_FairyMoveTimer.Stop();
                Fairy?.StopHint(null, false);
                m_CurrentActivity.PlayCorrectHint();
            }
        }
        m_InactivityTimer.Start();
    }

    void Interrupt()
    {
        if (m_CurrentHintState != eCommonFairyStates.GIVING_HINT) return;
        m_CurrentActivity?.ChangeStateToNone();
        StopPulse();
        MoveFairyToPosition();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is eActivity activity) ChangeActivity(activity);
        else if (m_IsActive && args is string news) OnPlayerNews(news);
        else if (m_IsActive && args is eStableFtuxStateId step) OnStep(subject, step);
    }

    void OnPlayerNews(string news)
    {
        switch (news)
        {
            case USER_INACTIVE or USER_INACTIVE_SCROLLER: m_InactivityTimer.Restart(); break;
            case USER_ACTIVE_TAP:
                m_InactivityTimer.Restart();
                Interrupt();
                break;
            case USER_ACTIVE_DRAG or USER_ACTIVE_DRAG_SCROLLER:
                m_InactivityTimer.Stop();
                Interrupt();
                break;
            case StableItemManager.CAN_BUY_AN_ITEM: m_CanBuy = true; break;
            case StableItemManager.CANNOT_BUY_AN_ITEM: m_CanBuy = false; break;
        }
    }

    void OnStep(ISubject subject, eStableFtuxStateId step)
    {
        if (step == eStableFtuxStateId.DRAGGING_ITEM)
        {
            m_InactivityTimer.Stop();
            Interrupt();
        }
        else if (step == eStableFtuxStateId.PURCHASE_ITEM)
        {
            m_FairyMoveTimer.Stop();
            m_InactivityTimer.Stop();
            m_CurrentActivity?.ChangeStateToNone();
            Fairy?.FairyGuideFadeOut(null, true);
            Fairy?.EnableFairyBody(false);
        }
        else if (step == eStableFtuxStateId.FORCE_FINISH_ACTIVITY_FTUX) Interrupt();
        else if (subject is StableView && (step == eStableFtuxStateId.RETURN_FROM_PURCHASE_NO_ITEM || step == eStableFtuxStateId.TEACH_ACTIVITY))
        {
            Fairy?.EnableFairyBody(true);
            m_InactivityTimer.Start();
            RestBesideHorse();
        }
    }

    void ChangeActivity(eActivity activity)
    {
        if (m_CurrentActivity != null && m_CurrentActivity.ActivityName == activity) return;
        if (m_ActivityHints.Find(hint => hint != null && hint.ActivityName == activity) is not { } next)
        {
            m_CurrentActivity?.ChangeStateToNone();
            m_CurrentActivity = null;
            return;
        }
        if (m_CurrentActivity != null && m_CurrentHintState == eCommonFairyStates.GIVING_HINT)
        {
            m_CurrentActivity.ChangeStateToNone();
            Fairy?.StopHint(null, false);
            if (m_IsActive) MoveFairyToPosition();
        }
        m_CurrentActivity = next;
        m_InactivityTimer.Start(next.InactivityWaitTime);
        if (!m_FairyMoveTimer.IsStarted) m_FairyMoveTimer.Start();
    }
}
