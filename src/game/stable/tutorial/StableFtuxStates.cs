using Vorel.Patterns.States;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>One activity of the wheel and its lesson.</summary>
public class StableFtuxState : State
{
    [Stored] public eActivity m_ActivityFtux = eActivity.NONE;
    [Stored] public ActivityFtuxContext? m_ActivityFtuxContext;

    protected StableFtuxContext? m_StableFTUXContext => CurrentContext as StableFtuxContext;
    public virtual bool IsComplete => false;
    /// <summary>Whether the lesson is incomplete and an item for it is available.</summary>
    public bool IsDue => !IsComplete && m_StableFTUXContext?.m_Tray.HasAvailableItem(m_ActivityFtux) == true;
    /// <summary>True if the lesson was already complete when the wheel came here.</summary>
    public bool WasAlreadyComplete { get; private set; }
    public bool IsTeaching => m_ActivityFtuxContext is { isActive: true };

    protected override void OnCreated() => StateId = m_ActivityFtux.ToString();

    public virtual void OnSelected()
    {
        WasAlreadyComplete = IsComplete;
        if (IsDue) m_ActivityFtuxContext?.Initialize(m_StableFTUXContext!);
    }

    /// <summary>Ends the lesson, whether complete or not.</summary>
    public void SetStableContextToNoneState() => m_ActivityFtuxContext?.isActive = false;

    public override void UpdateState() => m_ActivityFtuxContext?.UpdateCurrentState();

    public override void OnEnd()
    {
        m_ActivityFtuxContext?.SetCurrentState("");
        base.OnEnd();
    }
}

public class StableBrushFtuxState : StableFtuxState
{
    public const string FIRST_TIME_GROOMING_EVENT = "FIRST_TIME_GROOMING_EVENT";
    public override bool IsComplete => StableSaveManager.Instance.BrushFtuxComplete;

    public override void OnSelected()
    {
        base.OnSelected();
        if (!WasAlreadyComplete) NotifyObservers(VoiceoverEventHandler.BuildParameters(FIRST_TIME_GROOMING_EVENT));
    }

    public void OnBrushGameComplete() => SetStableContextToNoneState();
}

public class StableFoodFtuxState : StableFtuxState
{
    public override bool IsComplete => StableSaveManager.Instance.FoodFtuxComplete;
    public void OnFoodGameComplete() => SetStableContextToNoneState();
}

public class StableDecorFtuxState : StableFtuxState
{
    public override bool IsComplete => StableSaveManager.Instance.DecorFtuxComplete;
}

public class StableArmorFtuxState : StableFtuxState
{
    [Stored] public StableItemManager? m_StableItemManager;
    [Stored] public StableScrollItemController? m_StableScrollItemController;
    public override bool IsComplete => StableSaveManager.Instance.ArmorFtuxComplete;

    public void SetFtuxStateToNone() => SetStableContextToNoneState();

    public void ScrollToFirstLockedArmor()
    {
        if (m_StableScrollItemController?.ScrollData is { } data
            && data.ComponentList.FindIndex(it => it is StableBaseTrayItem { Purchased: false }) is >= 0 and var index)
            m_StableScrollItemController.SnapToItem(index);
    }
}
