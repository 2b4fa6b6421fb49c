using Vorel.Patterns.States;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Base class of hints for players who already know the stable.</summary>
public abstract class StableHint : State
{
    protected StableFairyGuideBehaviour? Fairy => (CurrentContext as StableFairyGuideContext)?.FairyGuide;
    protected override void OnCreated() => StateId = GetType().Name;
}

/// <summary>Repeats a step of an activity's tutorial when the player is idle.</summary>
public class ActivityHintManager : StableHint
{
    [Stored] public ActivityFtuxContext? m_Context;
    [Stored] public eActivity m_ActivityName = eActivity.NONE;
    [Stored] public float m_InactivityWaitTime = 10;

    public eActivity ActivityName => m_ActivityName;
    public float InactivityWaitTime => m_InactivityWaitTime;
    protected virtual string CorrectHint => m_Context?.CurrentGameState ?? "";
    /// <summary>Whether the hint still fits what the player is doing.</summary>
    public bool IsCorrectHint => CurrentState()?.StateId == CorrectHint;

    public virtual bool CanPlayCorrectHint() => false;
    public void PlayCorrectHint() => m_Context?.SetCurrentState(CorrectHint);
    public void ChangeStateToNone() => m_Context?.SetCurrentState("");
    public State? CurrentState() => m_Context?.CurrentState;

    public override void OnBegin()
    {
        base.OnBegin();
        PlayCorrectHint();
    }

    public override void OnEnd()
    {
        ChangeStateToNone();
        base.OnEnd();
    }
}

/// <summary>Explains the effects of the equipped armor, once per visit.</summary>
public class ArmourHintManager : ActivityHintManager
{
    public const string EXPLAIN_ARMOUR = "EXPLAIN_ARMOUR";

    [Stored] public ArmourLegend m_Legend = null!;
    bool wasShown;

    protected override string CorrectHint => EXPLAIN_ARMOUR;
    public override bool CanPlayCorrectHint() => !wasShown && m_Legend is { Node.Active: true, WasShown: false };
    public override void UpdateState() => wasShown |= !IsCorrectHint;

    public override void OnEnd()
    {
        wasShown = true;
        base.OnEnd();
    }
}

public class BrushHintManager : ActivityHintManager
{
    [Stored] public BrushGameController m_BrushGameController = null!;
    public override bool CanPlayCorrectHint() => !m_BrushGameController.GameEnd;
}

public class FoodHintManager : ActivityHintManager
{
    [Stored] public FoodGameController m_FoodGameController = null!;
    public override bool CanPlayCorrectHint() => !m_FoodGameController.IsCharacterFull;

    public override void UpdateState()
    {
        if (!IsCorrectHint) PlayCorrectHint();                                              // the fruit has returned to its shelf
    }
}
