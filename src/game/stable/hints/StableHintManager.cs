using Vorel.Audio.Voiceovers;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Active while no help is needed: the fairy waits beside the horse, then at the
/// play button. Once per visit she says that the horse is hungry, or that it is ready.</summary>
public class StableHintManager : StableHint
{
    public enum eCommonFairyStates { GIVING_HINT, PLAY_BUTTON_IDLE, IDLE }

    // Nothing here listens to the USER_... notifications of shelves and items: the stable checks itself what is held.
    public const string PLAY_BUTTON_FTUX_VO = "PLAY_BUTTON_FTUX_VO", USER_ACTIVE_TAP = "User_Active_Tap", USER_ACTIVE_DRAG = "User_Active_Drag",
        USER_ACTIVE_DRAG_SCROLLER = "User_Active_Drag_Scroller", USER_INACTIVE = "User_Inactive", USER_INACTIVE_SCROLLER = "User_Inactive_Scroller",
        RETURN_FROM_PURCHASE_POPUP = "Return_Purchase_Popup", HUNGRY_VO_EVENT = "HUNGRY_VO_EVENT";
    public const float MOVE_FAIRY_WAIT_TIME = 10, FAIRY_SPEED = 500;
    const float HungerThreshold = 0.5f;

    [Stored] public Node m_PlayButtonFairyAnchor = null!, m_PlayButtonPulseAnchor = null!, m_BesideCharacterAnchor = null!;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public List<ActivityHintManager> m_ActivityHints = [];
    readonly Timer m_FairyMoveTimer = new(MOVE_FAIRY_WAIT_TIME);
    eCommonFairyStates m_CurrentHintState;
    ActivityHintManager? m_CurrentActivity;
    eCharacterId? m_Character;
    bool hasSuggested;
    string? pendingSuggestion;                                                              // said once the horse's thought bubble is gone

    public eCommonFairyStates CurrentState { get => m_CurrentHintState; set => m_CurrentHintState = value; }
    /// <summary>Hints for an idle player at the open shelf.</summary>
    public ActivityHintManager? CurrentActivity => m_CurrentActivity;
    public bool IsActive { get; set; } = true;
    public bool IsHungry => StableDataManager.Instance.GetAppetite(m_Character!) <= HungerThreshold;

    public void Initialize(eCharacterId character)
    {
        m_Character = character;
        hasSuggested = StableDataManager.Instance.GetHappinessPoints(character) <= HappinessMeterController.LOW_ENERGY_THRESHOLD;  // StableView says so on opening
        m_FairyMoveTimer.OnDone = MoveFairyToPosition;
    }

    public void SetUpFairy() => Fairy?.SetFairyGuideSpeed(FAIRY_SPEED);

    public void ChangeActivity(eActivity activity) => m_CurrentActivity = m_ActivityHints.Find(hint => hint.ActivityName == activity);

    /// <summary>Lets the fairy fade out instead of vanishing.</summary>
    public void OnScenceClose() => Fairy?.StopHint(() => Fairy.EnableFairyBody(false), false);

    public override void OnBegin()
    {
        base.OnBegin();
        if (m_CurrentActivity != null && PlayButtonHint.IsDue) m_CurrentHintState = eCommonFairyStates.IDLE;      // so that she goes straight to the play button
        MoveFairyToPosition();
    }

    void MoveFairyToPosition()
    {
        pendingSuggestion = null;
        if (m_CurrentHintState == eCommonFairyStates.IDLE)
        {
            m_CurrentHintState = eCommonFairyStates.PLAY_BUTTON_IDLE;
            Fairy?.PlayPointAt(m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, () => ScheduleSuggestion(PLAY_BUTTON_FTUX_VO));
        }
        else
        {
            m_CurrentHintState = eCommonFairyStates.IDLE;
            Fairy?.FadeInIdle(m_BesideCharacterAnchor.Position, false, () => ScheduleSuggestion(HUNGRY_VO_EVENT));
        }
    }

    void ScheduleSuggestion(string suggestion)
    {
        m_FairyMoveTimer.Start();
        pendingSuggestion = suggestion;
    }

    public override void UpdateState()
    {
        m_FairyMoveTimer.Update();
        if (pendingSuggestion != null && CurrentContext is not StableFtuxContext { BubbleHintManager.m_BubbleHint.IsShowing: true })
            Suggest(Pending.Take(ref pendingSuggestion)!);
    }

    void Suggest(string suggestion)
    {
        // A player who chose the shelf may look around undisturbed, unless hunger delays the last lesson. That one says itself that the horse is ready.
        bool isBrowsing = m_CurrentActivity != null && !(PlayButtonHint.IsDue ? IsHungry : CurrentContext is StableFtuxContext { WasLedHere: true });
        if (hasSuggested || isBrowsing || !Input.IsIdle || VoiceoverManager.Instance.IsPlaying || IsHungry != suggestion is HUNGRY_VO_EVENT) return;
        hasSuggested = true;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(suggestion));
    }

    public override void OnEnd()
    {
        m_FairyMoveTimer.Stop();
        pendingSuggestion = null;
        m_CurrentHintState = eCommonFairyStates.GIVING_HINT;
        Fairy?.StopHint(null, false);
        base.OnEnd();
    }
}

/// <summary>"Tap here to ride": a ring pulses on the play button while the fairy points at it.</summary>
public class PlayButtonHint : StableHint
{
    [Stored] public StableHintManager m_Hints = null!;
    readonly Timer m_LearnTimer = new(StableHintManager.MOVE_FAIRY_WAIT_TIME);
    bool isMarked;                                                                          // by the ring

    /// <summary>The last lesson, due when all others are complete.</summary>
    public static bool IsDue => StableSaveManager.Instance is { AllStableFtuxComplete: true, PlayButtonFtuxComplete: false };

    public override void OnBegin()
    {
        base.OnBegin();
        m_LearnTimer.OnDone = MarkLearned;
        isMarked = false;
        PointAtButton(PlayGameHint);
        Host.Resized += OnResized;
    }

    void PointAtButton(Action? onDone) =>
        Fairy?.PlayPointAt(m_Hints.m_PlayButtonFairyAnchor.Position, FairyGuideContext.ePointDirection.RIGHT, false, onDone);

    // The button follows the window's edge.
    void OnResized()
    {
        PlaceRing();
        PointAtButton(isMarked ? null : PlayGameHint);
    }

    void PlaceRing() => m_Hints.m_PulseTapHint.Node.Position = m_Hints.m_PlayButtonPulseAnchor.Position - Vector3.UnitZ;

    static void MarkLearned() => StableSaveManager.Instance.PlayButtonFtuxComplete = true;

    void PlayGameHint()
    {
        var ring = m_Hints.m_PulseTapHint;
        ring.Node.Active = isMarked = true;
        PlaceRing();
        ring.OnDone = ring.StartHint;
        ring.StartHint();
        if (!IsDue) return;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(StableHintManager.PLAY_BUTTON_FTUX_VO));
        m_LearnTimer.Start();
    }

    public override void UpdateState() => m_LearnTimer.Update();

    public override void OnEnd()
    {
        Host.Resized -= OnResized;
        if (m_LearnTimer.IsStarted) MarkLearned();
        m_LearnTimer.Stop();
        m_Hints.m_PulseTapHint.StopHint(false);
        m_Hints.m_PulseTapHint.Node.Active = false;
        Fairy?.StopHint(null, false);
        base.OnEnd();
    }
}
