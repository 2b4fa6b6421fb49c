using Velmora.Analytics;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Teaches one activity in steps. A step ends in its own time: the next begins when it has said goodbye.</summary>
public class ActivityFtuxContext : StableFairyGuideContext
{
    [Stored] public string m_BeginningFtuxStateId = eStableFtuxStateId.ITEM_IN_TRAY;
    StableFtuxContext? m_FtuxContext;
    protected eStableFtuxStateId? m_CurrentGameState;
    string? m_NextState;

    public StableFtuxContext? StableFtuxContext => m_FtuxContext;
    public eStableFtuxStateId? CurrentGameState => m_CurrentGameState;
    public bool isActive { get; set; }
    protected string ActivityName => Node.Name.Replace("Context", "", StringComparison.Ordinal);

    public void Initialize(StableFtuxContext context)
    {
        m_FtuxContext = context;
        SetCurrentState(m_BeginningFtuxStateId);
        isActive = true;
        Telemetry.StableFTUX_Started(ActivityName);
    }

    public void Reset()
    {
        foreach (var state in States) (state as ActivityFtuxState)?.Reset();
    }

    public override void SetCurrentState(string stateId)
    {
        if (CurrentState != null && CurrentState.StateId == stateId) return;
        m_NextState = stateId;
        if (CurrentState is not ActivityFtuxState current)
        {
            BeginNextState();
            return;
        }
        PreviousStateId = current.StateId;
        current.StartEndingSequence(BeginNextState);
    }

    void BeginNextState()
    {
        CurrentState = m_NextState == null ? null : GetState(m_NextState);
        CurrentState?.OnBegin();
    }

    protected void LogCompleted() => Telemetry.StableFTUX_Completed(ActivityName);
    protected void ReturnToWheel() => (StableFtuxContext?.CurrentState as StableFtuxState)?.SetStableContextToNoneState();

    protected void End()
    {
        SetCurrentState("");
        ReturnToWheel();
        isActive = false;
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (!isActive || args is not eStableFtuxStateId step) return;
        m_CurrentGameState = step;
        if (subject is StableView) OnViewStep(step);
        else OnGameStep(step);
    }

    /// <summary>Whether it is taught with something in the hand. The purchase page puts that back: it must be taken again first.</summary>
    protected virtual bool UsesHand => false;

    /// <summary>The purchase page comes and goes.</summary>
    protected virtual void OnViewStep(eStableFtuxStateId step)
    {
        if (step == eStableFtuxStateId.RETURN_FROM_PURCHASE_NO_ITEM)
        {
            bool neededHand = UsesHand && (PreviousStateId == eStableFtuxStateId.TEACH_ACTIVITY || PreviousStateId == eStableFtuxStateId.DRAGGING_ITEM);
            SetCurrentState(neededHand ? eStableFtuxStateId.ITEM_IN_TRAY : PreviousStateId ?? "");
        }
        else if (step == eStableFtuxStateId.PURCHASE_ITEM) SetCurrentState(step);
    }

    protected virtual void OnGameStep(eStableFtuxStateId step) => SetCurrentState(step);
}

public class ActivityBrushFtuxContext : ActivityFtuxContext
{
    protected override bool UsesHand => true;

    protected override void OnGameStep(eStableFtuxStateId step)
    {
        if (step != eStableFtuxStateId.ACTIVITY_COMPLETE)
        {
            SetCurrentState(step);
            return;
        }
        LogCompleted();
        (CurrentState as ActivityFtuxState)?.PlayVo();
        SetCurrentState("");
        StableSaveManager.Instance.BrushFtuxComplete = true;
        ReturnToWheel();
        isActive = false;
    }
}

public class ActivityFoodFtuxContext : ActivityFtuxContext
{
    protected override bool UsesHand => true;

    protected override void OnGameStep(eStableFtuxStateId step)
    {
        if (step != eStableFtuxStateId.ACTIVITY_COMPLETE)
        {
            SetCurrentState(step);
            return;
        }
        StableSaveManager.Instance.FoodFtuxComplete = true;
        LogCompleted();
        SetCurrentState("");
        StableFtuxContext?.SetCurrentState(ActivityScrollableObject.eActivity.NONE.ToString());
    }
}

public class ActivityArmorFtuxContext : ActivityFtuxContext
{
    protected override void OnViewStep(eStableFtuxStateId step)
    {
        base.OnViewStep(step);
        if (step != eStableFtuxStateId.TEACH_ACTIVITY) return;
        StableSaveManager.Instance.ArmorFtuxComplete = true;
        LogCompleted();
        SetCurrentState(step);
    }

    protected override void OnGameStep(eStableFtuxStateId step)
    {
        if (step == eStableFtuxStateId.FORCE_FINISH_ACTIVITY_FTUX) End();
        else SetCurrentState(step);
    }
}

public class ActivityDecorFtuxContext : ActivityFtuxContext
{
    Node? m_CurrentSticker;
    Collider? m_Collider, m_Collider2d;

    public Node? CurrentSticker => m_CurrentSticker;
    public Bounds CurrentStickerBounds => (m_Collider != null ? m_Collider : m_Collider2d)?.Bounds ?? default;

    public void NextActivityFtux() => End();

    public override void OnNotify(ISubject subject, object args)
    {
        if (isActive && subject is DecorationStickerOnStageManager && args is object[] and [eStableFtuxStateId step, Node sticker])
        {
            m_CurrentSticker = sticker;
            var colliders = sticker.All<Collider>();
            (m_Collider, m_Collider2d) = (Array.Find(colliders, it => it is not FlatCollider), Array.Find(colliders, it => it is FlatCollider));
            m_CurrentGameState = step;
            SetCurrentState(step);
        }
        else base.OnNotify(subject, args);
    }

    protected override void OnGameStep(eStableFtuxStateId step)
    {
        if (step == eStableFtuxStateId.TEACH_ACTIVITY) return;                              // only with the thing to show it on
        if (step == eStableFtuxStateId.ITEM_IN_TRAY && StableSaveManager.Instance.DecorFtuxComplete) NextActivityFtux();
        else SetCurrentState(step);
    }
}
