using Vorel.Patterns.States;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Who helps now, and with what? The list in <see cref="WhoHelps"/> is read from its top in each frame. Whoever helped before
/// has ended with ring, words and all before the next one begins, whoever leaves, turns the wheel, opens a page or does nothing at all.</summary>
public class StableFtuxContext : StableFairyGuideContext
{
    [Stored] public StableView m_View = null!;
    [Stored] public StableHintManager m_HintManager = null!;
    [Stored] public StableBubbleHintManager m_BubbleHintManager = null!;
    [Stored] public StableScrollItemController m_Tray = null!;
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    [Stored] public EmberMiniGameController m_EmberGame = null!;
    [Stored] public BrushGameController m_Brush = null!;
    [Stored] public FoodGameController m_Food = null!;
    [Stored] public State m_Away = null!, m_ScrollWheel = null!, m_PlayButton = null!;
    readonly Timer m_InactivityTimer = new();                                               // done when nobody has touched anything for a while
    StableFtuxState? chosen;                                                                // by the wheel
    eActivity promised = eActivity.NONE;                                                    // by the page before
    bool m_IsActive;

    public StableHintManager HintManager => m_HintManager;
    public StableBubbleHintManager BubbleHintManager => m_BubbleHintManager;
    public bool IsActive => m_IsActive;
    /// <summary>What was learnt last is still praised.</summary>
    public bool WaitingForLastVo { get; set; }

    // The first line that is due helps.
    State? WhoHelps()
    {
        bool isAllKnown = StableSaveManager.Instance.AllStableFtuxComplete;
        if (!m_View.IsInFront || Time.IsPaused) return m_Away;                              // a page lies over the stable
        if (m_Wheel.IsLeaving && !isAllKnown) return null;                                  // the next shelf is on its way
        if (IsTeaching) return chosen;                                                      // the lesson of the open shelf
        if (IsMoreToLearn && chosen is not { WasKnown: true }) return HasTime ? m_ScrollWheel : null;      // how to turn to the next one
        if (!m_HintManager.IsActive) return null;
        if (PlayButtonHint.IsDue && HasTime && !WaitingForLastVo && !m_HintManager.IsHungry) return m_PlayButton;     // all shelves are known: now the ride
        if (m_HintManager.CurrentActivity is not { } hint) return Rest;                     // no shelf is open
        if (IsLate(m_PlayButton, IsHandEmpty) && (IsReady || CurrentState == m_PlayButton)) return m_PlayButton;      // what she said holds
        if (IsLate(hint, hint.IsRight) && hint.CanPlayCorrectHint()) return hint;               // a step of the lesson again
        return Rest;
    }

    /// <summary>Nobody needs help: the fairy waits, here and there.</summary>
    State Rest => m_HintManager;

    /// <summary>The open shelf has a lesson, and it is not over yet.</summary>
    public bool IsTeaching => chosen is { IsTaught: true };
    bool IsMoreToLearn => States.Exists(it => it is StableFtuxState { IsDue: true });

    /// <summary>Of all that is new, what was promised comes first; a hungry horse was promised a snack, too.</summary>
    public int TurnOf(eActivity activity) => activity == promised ? 0 : activity is eActivity.FOOD && m_HintManager.IsHungry ? 1 : 2;

    /// <summary>Somebody looks at a shelf that the purse cannot pay yet: nobody takes it away.</summary>
    public bool IsBrowsing => chosen is { IsComplete: false };

    /// <summary>Who makes the stable pretty, or dresses the horse, takes time to choose, as long as the purse can pay the next thing.</summary>
    public bool IsChoosing => m_CanBuy && chosen?.m_ActivityFtux is eActivity.DECOR or eActivity.ARMOR;

    /// <summary>The open shelf was promised, or has just been learnt.</summary>
    public bool WasLedHere => chosen is { IsComplete: true } shelf && (!shelf.WasKnown || shelf.m_ActivityFtux == promised);

    /// <summary>Nothing else calls: no embers float, no brush and no fruit waits in the air.</summary>
    public bool HasTime => !m_EmberGame.isPlayingGame() && !m_Brush.IsItemWanted && !m_Food.IsItemWanted;
    bool IsReady => m_Food.IsCharacterFull && !m_CanBuy;                                    // nothing else is left to do
    bool IsHandEmpty => !m_Brush.HasItem && !m_Food.HasItem;
    bool m_CanBuy => m_Tray.ScrollData is StableScrollData things && things.CanPurchaseAnItem();

    // Who hesitates is helped until the help no longer fits: a touch beside it ends nothing.
    bool IsLate(State help, bool fits) => m_InactivityTimer.IsDone || (help == CurrentState && fits && m_Tray.IsAtRest);

    /// <summary>What the page before showed lies on the shelf, as if its petal had been tapped. Who sees the wheel for the first time learns to turn it.</summary>
    public void Initialize(eActivity promised)
    {
        this.promised = promised;
        if (CustomSaveManager.Instance.HasViewedStable && m_Wheel is { CurrentActivity: eActivity.NONE, IsLeaving: false })
        {
            m_Wheel.Choose(promised);
            m_HintManager.ChangeActivity(promised);                                         // nobody speaks of something else while it turns
        }
        FairyGuide?.Initialize();
        if (StableSaveManager.Instance.AllStableFtuxComplete) m_HintManager.SetUpFairy();
        m_IsActive = FairyGuide != null;
    }

    protected override void OnFrame()
    {
        if (!m_IsActive) return;
        if (m_Tray.CurrentActivity != (chosen?.m_ActivityFtux ?? eActivity.NONE)) Choose(m_Tray.CurrentActivity);
        if (!Input.IsIdle || m_Tray.IsCarrying || CurrentState == m_Away) m_InactivityTimer.Restart();
        m_InactivityTimer.Update();
        if (WhoHelps() is var help && help != CurrentState) SetCurrentState(help?.StateId ?? "");
        m_BubbleHintManager.IsActive = !IsTeaching && CurrentState != m_Away;               // the horse thinks of nothing while one learns or buys
        base.OnFrame();
    }

    void Choose(eActivity activity)
    {
        chosen?.SetStableContextToNoneState();
        chosen = GetState(activity.ToString()) as StableFtuxState;
        chosen?.Choose();
        m_HintManager.ChangeActivity(activity);
        m_InactivityTimer.Start(m_HintManager.CurrentActivity?.InactivityWaitTime ?? 0);
    }

    public void StartHintManager(bool start) => m_HintManager.IsActive = start;

    public void OnSceneClose()
    {
        m_IsActive = m_BubbleHintManager.IsActive = false;
        SetCurrentState("");
        m_HintManager.OnScenceClose();
    }
}
