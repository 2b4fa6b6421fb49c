using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>What the fairy shows again when nothing happens in an activity.</summary>
public class ActivityHintManager : Component
{
    [Stored] public ActivityFtuxContext? m_Context;
    [Stored] public eActivity m_ActivityName = eActivity.NONE;
    [Stored] public float m_InactivityWaitTime = 10;

    public eActivity ActivityName => m_ActivityName;
    public float InactivityWaitTime => m_InactivityWaitTime;

    public virtual void PlayCorrectHint() { }
    public virtual bool CanPlayCorrectHint() => false;
    public void ChangeStateToNone() => m_Context?.SetCurrentState("");
    public Vorel.Patterns.States.State? CurrentState() => m_Context?.CurrentState;

    protected void Show(StableTouchableGameController game) =>
        m_Context?.SetCurrentState(game.HasItem ? eStableFtuxStateId.TEACH_ACTIVITY : eStableFtuxStateId.ITEM_IN_TRAY);
}

/// <summary>Once a visit: what the worn pieces are good for.</summary>
public class ArmourHintManager : ActivityHintManager
{
    public const string EXPLAIN_ARMOUR = "EXPLAIN_ARMOUR";

    [Stored] public ArmourLegend m_Legend = null!;
    bool isKnown;

    public override bool CanPlayCorrectHint() => !isKnown && m_Legend is { Node.Active: true, IsKnown: false };

    public override void PlayCorrectHint()
    {
        isKnown = true;
        m_Context?.SetCurrentState(EXPLAIN_ARMOUR);
    }
}

public class BrushHintManager : ActivityHintManager
{
    [Stored] public BrushGameController m_BrushGameController = null!;
    public override void PlayCorrectHint() => Show(m_BrushGameController);
    public override bool CanPlayCorrectHint() => !m_BrushGameController.GameEnd;
}

public class FoodHintManager : ActivityHintManager
{
    [Stored] public FoodGameController m_FoodGameController = null!;
    public override void PlayCorrectHint() => Show(m_FoodGameController);
    public override bool CanPlayCorrectHint() => !m_FoodGameController.IsCharacterFull;
}
