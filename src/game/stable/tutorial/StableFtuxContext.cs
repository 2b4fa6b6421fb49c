using Vorel.Patterns.States;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Decides who helps now, and with what: the list in <see cref="SelectState"/> is evaluated from the top in every frame.
/// Whatever the player does, the previous helper has ended, including its ring and its lines, before the next one begins.</summary>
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
    [Stored] public State m_AwayState = null!, m_ScrollWheelState = null!, m_PlayButtonState = null!;
    readonly Timer m_InactivityTimer = new();                                               // done once the player has been idle for a while
    StableFtuxState? selected;                                                              // by the wheel
    eActivity promisedActivity = eActivity.NONE;                                            // by the previous page
    bool m_IsActive;

    public StableHintManager HintManager => m_HintManager;
    public StableBubbleHintManager BubbleHintManager => m_BubbleHintManager;
    public bool IsActive => m_IsActive;
    /// <summary>True while the player is still being praised for a lesson just completed.</summary>
    public bool WaitingForLastVo { get; set; }

    // The first condition that applies decides.
    State? SelectState()
    {
        bool isAllKnown = StableSaveManager.Instance.AllStableFtuxComplete;
        if (!m_View.IsOnTop || Time.IsPaused) return m_AwayState;                           // a page covers the stable
        if (m_Wheel.IsLeaving && !isAllKnown) return null;                                  // the next shelf is on its way
        if (IsTeaching) return selected;                                                    // the lesson of the open shelf
        if (HasMoreToLearn && selected is not { WasAlreadyComplete: true }) return IsPlayerFree ? m_ScrollWheelState : null;  // how to turn to the next one
        if (!m_HintManager.IsActive) return null;
        if (PlayButtonHint.IsDue && IsPlayerFree && !WaitingForLastVo && !m_HintManager.IsHungry) return m_PlayButtonState;  // everything is learned: now the ride
        if (m_HintManager.CurrentActivity is not { } hint) return IdleState;                // no shelf is open
        if (IsHelpDue(hint, hint.IsCorrectHint) && hint.CanPlayCorrectHint()) return hint;      // repeats a step
        if (IsHelpDue(m_PlayButtonState, IsHandEmpty) && (IsReady || CurrentState == m_PlayButtonState)) return m_PlayButtonState;  // nothing else is left to do
        return IdleState;
    }

    /// <summary>No help is needed: the fairy waits beside the horse or at the play button.</summary>
    State IdleState => m_HintManager;

    /// <summary>Whether the open shelf has an unfinished lesson.</summary>
    public bool IsTeaching => selected is { IsTeaching: true };
    bool HasMoreToLearn => States.Exists(it => it is StableFtuxState { IsDue: true });

    /// <summary>Order in which new activities are shown: first the promised one, then food if the horse is hungry.</summary>
    public int GetPriority(eActivity activity) => activity == promisedActivity ? 0 : activity is eActivity.FOOD && m_HintManager.IsHungry ? 1 : 2;

    /// <summary>The player is looking at a shelf that is not affordable yet, so it must not be taken away.</summary>
    public bool IsBrowsing => selected is { IsComplete: false };

    /// <summary>Choosing decorations or armor takes time, as long as another item is affordable.</summary>
    public bool IsChoosing => CanBuy && selected?.m_ActivityFtux is eActivity.DECOR or eActivity.ARMOR;

    /// <summary>The open shelf was promised, or its lesson has just been completed.</summary>
    public bool WasLedHere => selected is { IsComplete: true } shelf && (!shelf.WasAlreadyComplete || shelf.m_ActivityFtux == promisedActivity);

    /// <summary>True if nothing else is waiting: no embers, and no floating brush or fruit.</summary>
    public bool IsPlayerFree => !m_EmberGame.isPlayingGame() && !m_Brush.IsItemWanted && !m_Food.IsItemWanted;
    bool IsReady => m_Food.IsCharacterFull && (selected?.m_ActivityFtux is eActivity.FOOD || !CanBuy);  // nothing else is left to do: a full horse needs no carrot
    bool IsHandEmpty => !m_Brush.HasItem && !m_Food.HasItem;
    bool CanBuy => m_Tray.ScrollData is StableScrollData data && data.TrayItems.Any(static it => it is { Purchased: false, IsAvailable: true });

    // Help for an idle player stays until it no longer fits; an unrelated touch does not end it.
    bool IsHelpDue(State help, bool fits) => m_InactivityTimer.IsDone || (help == CurrentState && fits && m_Tray.IsIdle);

    /// <summary>Opens the shelf promised by the previous page, as if its petal had been tapped. New visitors learn to turn the wheel.</summary>
    public void Initialize(eActivity promised)
    {
        promisedActivity = promised;
        if (CustomSaveManager.Instance.HasViewedStable && m_Wheel is { CurrentActivity: eActivity.NONE, IsLeaving: false })
        {
            m_Wheel.Select(promised);
            m_HintManager.ChangeActivity(promised);                                         // no other hints while it turns
        }
        FairyGuide?.Initialize();
        if (StableSaveManager.Instance.AllStableFtuxComplete) m_HintManager.SetUpFairy();
        m_IsActive = FairyGuide != null;
    }

    protected override void OnFrame()
    {
        if (!m_IsActive) return;
        if (m_Tray.CurrentActivity != (selected?.m_ActivityFtux ?? eActivity.NONE)) SelectActivity(m_Tray.CurrentActivity);
        if (!Input.IsIdle || m_Tray.IsDragging || CurrentState == m_AwayState) m_InactivityTimer.Restart();
        m_InactivityTimer.Update();
        if (SelectState() is var help && help != CurrentState) SetCurrentState(help?.StateId ?? "");
        m_BubbleHintManager.IsActive = !IsTeaching && CurrentState != m_AwayState;          // no wishes during a lesson or a purchase
        base.OnFrame();
    }

    void SelectActivity(eActivity activity)
    {
        selected?.SetStableContextToNoneState();
        selected = GetState(activity.ToString()) as StableFtuxState;
        selected?.OnSelected();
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
