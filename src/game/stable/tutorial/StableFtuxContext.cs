using Vorel.Patterns.Observer;
using Vorel.Patterns.States;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The first visits to the stable: the fairy shows the wheel, then each activity once.</summary>
public class StableFtuxContext : StableFairyGuideContext
{
    [Stored] public StableHintManager? m_HintManager;
    [Stored] public StableBubbleHintManager? m_BubbleHintManager;
    bool m_IsActive;

    public StableHintManager? HintManager => m_HintManager;
    public StableBubbleHintManager? BubbleHintManager => m_BubbleHintManager;
    public bool WaitingForLastVo { get; set; }
    public bool IsActive => m_IsActive;
    internal static bool IsAllDone => StableSaveManager.Instance.AllStableFtuxComplete;

    public void Initialize()
    {
        m_IsActive = FairyGuide != null && !IsAllDone;
        if (!m_IsActive)
        {
            HintManager?.SetUpFairy(true);
            StartHintManager(true);
            BubbleHintManager?.StartBubbleHints();
            return;
        }
        FairyGuide!.Initialize();
        StartHintManager(false);
        SetCurrentState(eActivity.NONE.ToString());
    }

    public void StartHintManager(bool start)
    {
        if (HintManager is { } hints) hints.IsActive = start;
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is ActivityRotationScroller && m_IsActive && !IsAllDone && args is eActivity activity
            && CurrentState?.StateId != activity.ToString()) SetCurrentState(activity.ToString());      // the wheel only swung back: the lesson goes on
        base.OnNotify(subject, args);
    }

    public void OnSceneClose()
    {
        if (HintManager is { } hints && hints.OnScenceClose()) return;
        SetCurrentState("");
        FairyGuide?.Leave();
    }
}

/// <summary>One activity's place in it.</summary>
public class StableFtuxState : State
{
    [Stored] public eActivity m_ActivityFtux = eActivity.NONE;
    [Stored] public ActivityFtuxContext? m_ActivityFtuxContext;
    StableFtuxContext? m_StableFTUXContext;

    protected StableFtuxContext? Tutorial => m_StableFTUXContext ??= CurrentContext as StableFtuxContext;
    protected virtual bool IsComplete => false;

    protected override void OnCreated() => StateId = m_ActivityFtux.ToString();

    public void SetStableContextToNoneState() => Tutorial?.SetCurrentState(eActivity.NONE.ToString());

    /// <summary>Known already: only hints. Else the activity is taught.</summary>
    protected void BeginActivity(Action? onStarted = null)
    {
        if (m_ActivityFtuxContext == null || IsComplete)
        {
            Tutorial?.StartHintManager(true);
            Tutorial?.BubbleHintManager?.StartBubbleHints();
            return;
        }
        Tutorial?.StartHintManager(false);                                          // first: switched off, the hints end whatever step they had begun
        m_ActivityFtuxContext.Initialize(Tutorial!);
        Tutorial?.BubbleHintManager?.StopHint();
        onStarted?.Invoke();
    }

    public override void OnEnd()
    {
        if (m_ActivityFtuxContext != null)
        {
            if (m_ActivityFtux != eActivity.NONE && m_ActivityFtuxContext.CurrentState != null) m_ActivityFtuxContext.SetCurrentState("");
            m_ActivityFtuxContext.isActive = false;
            m_ActivityFtuxContext.Reset();
        }
        if (Tutorial is { HintManager: not { IsActive: true } }) Tutorial.FairyGuide?.FairyGuideFadeOut(null, true);
        base.OnEnd();
    }
}

public class StableBrushFtuxState : StableFtuxState
{
    public const string FIRST_TIME_GROOMING_EVENT = "FIRST_TIME_GROOMING_EVENT";
    protected override bool IsComplete => StableSaveManager.Instance.BrushFtuxComplete;

    public override void OnBegin()
    {
        base.OnBegin();
        BeginActivity(() => NotifyObservers(VoiceoverEventHandler.BuildParameters(FIRST_TIME_GROOMING_EVENT)));
    }

    public void OnBrushGameComplete() => SetStableContextToNoneState();
}

public abstract class TaughtActivityState : StableFtuxState
{
    public override void OnBegin()
    {
        base.OnBegin();
        BeginActivity();
    }
}

public class StableFoodFtuxState : TaughtActivityState
{
    protected override bool IsComplete => StableSaveManager.Instance.FoodFtuxComplete;

    public void OnFoodGameComplete() => SetStableContextToNoneState();
}

public class StableDecorFtuxState : TaughtActivityState
{
    protected override bool IsComplete => StableSaveManager.Instance.DecorFtuxComplete;
}

public class StableArmorFtuxState : TaughtActivityState
{
    [Stored] public StableItemManager? m_StableItemManager;
    [Stored] public StableScrollItemController? m_StableScrollItemController;
    protected override bool IsComplete => StableSaveManager.Instance.ArmorFtuxComplete;

    public void SetFtuxStateToNone() => SetStableContextToNoneState();

    public void ScrollToFirstLockedArmor()
    {
        if (m_StableScrollItemController?.ScrollData is { } data
            && data.ComponentList.FindIndex(it => it is StableBaseTrayItem { Purchased: false }) is >= 0 and var index)
            m_StableScrollItemController.SnapToItem(index);
    }
}
