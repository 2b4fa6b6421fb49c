using Vorel.Patterns.States;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Helps who knows the stable.</summary>
public abstract class StableHint : State
{
    protected StableFairyGuideBehaviour? Fairy => (CurrentContext as StableFairyGuideContext)?.FairyGuide;
    protected override void OnCreated() => StateId = GetType().Name;
}

/// <summary>What the fairy shows again when nothing happens in an activity: a step of its lesson.</summary>
public class ActivityHintManager : StableHint
{
    [Stored] public ActivityFtuxContext? m_Context;
    [Stored] public eActivity m_ActivityName = eActivity.NONE;
    [Stored] public float m_InactivityWaitTime = 10;

    public eActivity ActivityName => m_ActivityName;
    public float InactivityWaitTime => m_InactivityWaitTime;
    protected virtual string CorrectHint => m_Context?.CurrentGameState ?? "";
    /// <summary>It still fits what the hand does.</summary>
    public bool IsRight => CurrentState()?.StateId == CorrectHint;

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

/// <summary>Once a visit: what the worn pieces are good for.</summary>
public class ArmourHintManager : ActivityHintManager
{
    public const string EXPLAIN_ARMOUR = "EXPLAIN_ARMOUR";

    [Stored] public ArmourLegend m_Legend = null!;
    bool isKnown;

    protected override string CorrectHint => EXPLAIN_ARMOUR;
    public override bool CanPlayCorrectHint() => !isKnown && m_Legend is { Node.Active: true, IsKnown: false };
    public override void UpdateState() => isKnown |= !IsRight;

    public override void OnEnd()
    {
        isKnown = true;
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
        if (!IsRight) PlayCorrectHint();                                                    // the fruit has gone home
    }
}
