using Vorel.Audio.Voiceovers;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Nobody needs help: the fairy rests beside the horse, then at the play button. Once in a visit she says what the horse lacks, or that it is ready.</summary>
public class StableHintManager : StableHint
{
    public enum eCommonFairyStates { GIVING_HINT, PLAY_BUTTON_IDLE, IDLE }

    // What shelves and hands tell (USER_...) is for whoever wants to listen. Nobody here does: the stable looks at the hands itself.
    public const string PLAY_BUTTON_FTUX_VO = "PLAY_BUTTON_FTUX_VO", USER_ACTIVE_TAP = "User_Active_Tap", USER_ACTIVE_DRAG = "User_Active_Drag",
        USER_ACTIVE_DRAG_SCROLLER = "User_Active_Drag_Scroller", USER_INACTIVE = "User_Inactive", USER_INACTIVE_SCROLLER = "User_Inactive_Scroller",
        RETURN_FROM_PURCHASE_POPUP = "Return_Purchase_Popup", HUNGRY_VO_EVENT = "HUNGRY_VO_EVENT";
    public const float MOVE_FAIRY_WAIT_TIME = 10, FAIRY_SPEED = 500;
    const float Hungry = 0.5f;

    [Stored] public Node m_PlayButtonFairyAnchor = null!, m_PlayButtonPulseAnchor = null!, m_BesideCharacterAnchor = null!;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public List<ActivityHintManager> m_ActivityHints = [];
    readonly Timer m_FairyMoveTimer = new(MOVE_FAIRY_WAIT_TIME);
    eCommonFairyStates m_CurrentHintState;
    ActivityHintManager? m_CurrentActivity;
    eCharacterId? m_Character;
    bool hasSuggested;
    string? due;                                                                            // what she says here, once the horse has thought to the end

    public eCommonFairyStates CurrentState { get => m_CurrentHintState; set => m_CurrentHintState = value; }
    /// <summary>What is shown to who hesitates at the open shelf.</summary>
    public ActivityHintManager? CurrentActivity => m_CurrentActivity;
    public bool IsActive { get; set; } = true;
    public bool IsHungry => StableDataManager.Instance.GetAppetite(m_Character!) <= Hungry;

    public void Initialize(eCharacterId character)
    {
        m_Character = character;
        hasSuggested = StableDataManager.Instance.GetHappinessPoints(character) <= HappinessMeterController.LOW_ENERGY_THRESHOLD;      // it says so itself
        m_FairyMoveTimer.OnDone = MoveFairyToPosition;
    }

    public void SetUpFairy() => Fairy?.SetFairyGuideSpeed(FAIRY_SPEED);

    public void ChangeActivity(eActivity activity) => m_CurrentActivity = m_ActivityHints.Find(hint => hint.ActivityName == activity);

    /// <summary>She is still seen to go.</summary>
    public void OnScenceClose() => Fairy?.StopHint(() => Fairy.EnableFairyBody(false), false);

    public override void OnBegin()
    {
        base.OnBegin();
        if (m_CurrentActivity != null && PlayButtonHint.IsDue) m_CurrentHintState = eCommonFairyStates.IDLE;      // what was just praised rests a while
        MoveFairyToPosition();
    }

    void MoveFairyToPosition()
    {
        due = null;
        if (m_CurrentHintState == eCommonFairyStates.IDLE)
        {
            m_CurrentHintState = eCommonFairyStates.PLAY_BUTTON_IDLE;
            Fairy?.PlayPointAt(m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, () => Rest(PLAY_BUTTON_FTUX_VO));
        }
        else
        {
            m_CurrentHintState = eCommonFairyStates.IDLE;
            Fairy?.FadeInIdle(m_BesideCharacterAnchor.Position, false, () => Rest(HUNGRY_VO_EVENT));
        }
    }

    void Rest(string suggestion)
    {
        m_FairyMoveTimer.Start();
        due = suggestion;
    }

    public override void UpdateState()
    {
        m_FairyMoveTimer.Update();
        if (due != null && CurrentContext is not StableFtuxContext { BubbleHintManager.m_BubbleHint.IsShowing: true }) Suggest(Once.Take(ref due)!);
    }

    void Suggest(string suggestion)
    {
        // Who chose the shelf itself looks round in peace. The last lesson says it, too, as soon as the horse is fed.
        bool isBrowsing = m_CurrentActivity != null && !(PlayButtonHint.IsDue ? IsHungry : CurrentContext is StableFtuxContext { WasLedHere: true });
        if (hasSuggested || isBrowsing || !Input.IsIdle || VoiceoverManager.Instance.IsPlaying || IsHungry != suggestion is HUNGRY_VO_EVENT) return;
        hasSuggested = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(suggestion));
    }

    public override void OnEnd()
    {
        m_FairyMoveTimer.Stop();
        due = null;
        m_CurrentHintState = eCommonFairyStates.GIVING_HINT;
        Fairy?.StopHint(null, false);
        base.OnEnd();
    }
}

/// <summary>"Tap here to ride": a ring beats on the play button as long as she points at it.</summary>
public class PlayButtonHint : StableHint
{
    [Stored] public StableHintManager m_Hints = null!;
    readonly Timer m_FirstTime = new(StableHintManager.MOVE_FAIRY_WAIT_TIME);

    /// <summary>The last lesson: all others are learnt.</summary>
    public static bool IsDue => StableSaveManager.Instance is { AllStableFtuxComplete: true, PlayButtonFtuxComplete: false };

    public override void OnBegin()
    {
        base.OnBegin();
        m_FirstTime.OnDone = Learn;
        Fairy?.PlayPointAt(m_Hints.m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, PlayGameHint);
    }

    static void Learn() => StableSaveManager.Instance.PlayButtonFtuxComplete = true;

    void PlayGameHint()
    {
        var ring = m_Hints.m_PulseTapHint;
        ring.Node.Active = true;
        ring.Node.Position = m_Hints.m_PlayButtonPulseAnchor.Position - Vector3.UnitZ;
        ring.OnDone = ring.StartHint;
        ring.StartHint();
        if (!IsDue) return;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(StableHintManager.PLAY_BUTTON_FTUX_VO));
        m_FirstTime.Start();
    }

    public override void UpdateState() => m_FirstTime.Update();

    public override void OnEnd()
    {
        if (m_FirstTime.IsStarted) Learn();
        m_FirstTime.Stop();
        m_Hints.m_PulseTapHint.StopHint(false);
        m_Hints.m_PulseTapHint.Node.Active = false;
        Fairy?.StopHint(null, false);
        base.OnEnd();
    }
}
