using Velmora.Analytics;
using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>Teaches an activity in steps. The current step depends on what the player holds.</summary>
public class ActivityFtuxContext : StableFairyGuideContext
{
    [Stored] public string m_BeginningFtuxStateId = eStableFtuxStateId.ITEM_IN_TRAY;
    [Stored] public StableTouchableGameController? m_GameController;
    protected string m_CurrentGameState = eStableFtuxStateId.ITEM_IN_TRAY;                  // the step while nothing is held

    public StableFtuxContext? StableFtuxContext { get; private set; }
    public bool isActive { get; set; }
    protected virtual string FirstStep => m_BeginningFtuxStateId;
    string ActivityName => Node.Name.Replace("Context", "", StringComparison.Ordinal);

    public virtual string CurrentGameState => m_GameController switch
    {
        { IsHeld: true } => eStableFtuxStateId.DRAGGING_ITEM, { HasItem: true } => eStableFtuxStateId.TEACH_ACTIVITY, _ => m_CurrentGameState,
    };

    public void Initialize(StableFtuxContext context)
    {
        StableFtuxContext = context;
        m_CurrentGameState = FirstStep;
        isActive = true;
        Reset();
        Telemetry.StableFTUX_Started(ActivityName);
    }

    public void Reset()
    {
        foreach (var state in States) (state as ActivityFtuxState)?.Reset();
    }

    public void UpdateCurrentState()
    {
        if (m_GameController is { HasItem: true }) m_CurrentGameState = eStableFtuxStateId.ITEM_IN_TRAY;  // taking an item proves that the shelf was found
        SetCurrentState(CurrentGameState);
    }

    /// <summary>Called when a step has finished.</summary>
    public void SetNextState(string step)
    {
        m_CurrentGameState = step;
        SetCurrentState(step);
    }

    public override void SetCurrentState(string stateId)
    {
        if ((CurrentState?.StateId ?? "") != stateId) base.SetCurrentState(stateId);
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (!isActive || args is not eStableFtuxStateId step || step != eStableFtuxStateId.ACTIVITY_COMPLETE) return;
        isActive = false;
        OnCompleted();
        LogCompleted();
    }

    protected virtual void OnCompleted() { }
    internal void LogCompleted() => Telemetry.StableFTUX_Completed(ActivityName);
}

public class ActivityBrushFtuxContext : ActivityFtuxContext
{
    protected override void OnCompleted()
    {
        StableSaveManager.Instance.BrushFtuxComplete = true;
        (GetState(eStableFtuxStateId.DRAGGING_ITEM) as ActivityFtuxState)?.PlayVo();
    }
}

public class ActivityFoodFtuxContext : ActivityFtuxContext
{
    static ActivityFoodFtuxContext() => PlayerStatics.OnReset(() => IsMeterExplained = false);

    /// <summary>Since the last launch. A player who never feeds would otherwise hear the same before each ride.</summary>
    public static bool IsMeterExplained { get; set; }

    protected override string FirstStep => IsMeterExplained ? eStableFtuxStateId.ITEM_IN_TRAY.Value : base.FirstStep;
    protected override void OnCompleted() => StableSaveManager.Instance.FoodFtuxComplete = true;
}

/// <summary>Completed by the first piece that is put on, whether just bought or left by the child who played before.</summary>
public class ActivityArmorFtuxContext : ActivityFtuxContext
{
    public override void OnNotify(ISubject subject, object args)
    {
        if (!isActive || args is not eStableFtuxStateId step) return;
        if (step == eStableFtuxStateId.FORCE_FINISH_ACTIVITY_FTUX) isActive = false;
        else if (subject is StableView or ArmourItemManager && step == eStableFtuxStateId.TEACH_ACTIVITY && !StableSaveManager.Instance.ArmorFtuxComplete)
        {
            StableSaveManager.Instance.ArmorFtuxComplete = true;
            LogCompleted();
            m_CurrentGameState = step;
            if (subject is ArmourItemManager)                                               // after a purchase, its page has said it
                VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM), null, null);
        }
    }
}

/// <summary>Teaches resizing with the decoration that was placed last.</summary>
public class ActivityDecorFtuxContext : ActivityFtuxContext
{
    Node? m_CurrentSticker;
    Collider? m_Collider, m_Collider2d;

    public Node? CurrentSticker => m_CurrentSticker;
    public Bounds CurrentStickerBounds => (m_Collider != null ? m_Collider : m_Collider2d)?.Bounds ?? default;
    // A finger covers the item it holds; with keys, an item is resized while it is carried.
    public override string CurrentGameState =>
        TransformableController.IsHoldingScalable && Input.Touches.Length > 0 ? eStableFtuxStateId.DRAGGING_ITEM : m_CurrentGameState;

    public void NextActivityFtux() => isActive = false;

    public override void OnNotify(ISubject subject, object args)
    {
        if (!isActive) return;
        if (args is object[] and [eStableFtuxStateId step, Node sticker])
        {
            m_CurrentSticker = sticker;
            var colliders = sticker.FindAll<Collider>();
            (m_Collider, m_Collider2d) = (Array.Find(colliders, it => it is not FlatCollider), Array.Find(colliders, it => it is FlatCollider));
            m_CurrentGameState = step;
        }
        else if (args is eStableFtuxStateId newStep && newStep == eStableFtuxStateId.ITEM_IN_TRAY && StableSaveManager.Instance.DecorFtuxComplete)
            NextActivityFtux();
    }
}
