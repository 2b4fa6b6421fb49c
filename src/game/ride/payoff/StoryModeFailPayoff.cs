using Engine;
using Vorel.Flow;
using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

/// The steps after a lost ride.
public sealed class eStoryModeFailPayoffStateId : TypeSafeEnum
{
    public static readonly eStoryModeFailPayoffStateId DOUBLE_EMBERS_STATE = new();
    public static readonly eStoryModeFailPayoffStateId POPUP_STATE = new();
    public static readonly eStoryModeFailPayoffStateId RESET_STATE = new();
    public static readonly eStoryModeFailPayoffStateId END_STATE = new();

    static eStoryModeFailPayoffStateId() { }

    public static implicit operator string(eStoryModeFailPayoffStateId id) => id.Value;
    public static implicit operator eStoryModeFailPayoffStateId(string value) => CastedImplicitOperator<eStoryModeFailPayoffStateId>(value);
}

public sealed class StoryModeFailPayoffContext : PayoffContext
{
    public override void StartPayoff(string startingPayoffStateId) =>
        SetCurrentState(string.IsNullOrEmpty(startingPayoffStateId) ? eStoryModeFailPayoffStateId.DOUBLE_EMBERS_STATE : startingPayoffStateId);
}

public class StoryModeFailPayoffState : PayoffState
{
    [Stored] public string m_StoryModeFailPayoffStateId = "";

    protected StoryModeFailPayoffContext m_PayoffContext = null!;

    public override void AssignContext(Context context)
    {
        base.AssignContext(context);
        StateId = m_StoryModeFailPayoffStateId;
        if (context is StoryModeFailPayoffContext payoff) m_PayoffContext = payoff;
    }

    public override string GetNextStateId() => "";
}

/// White, and the next ride of the same horse.
public sealed class StoryModeFailPayoffResetState : StoryModeFailPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.FadeToWhite(() =>
        {
            m_PayoffContext.CharacterData.Update(m_PayoffContext.CharacterId, false);
            FlowManager.Instance.TriggerAction("RESET_GAME_SCENE", new() { ["RideDefinition"] = RideDefinition.CreateRide(m_PayoffContext.CurrentRide, true) });
        });
    }

    public override void ResumeState() => m_PayoffContext.FadeFromWhite(() => IsDone = true);

    public override string GetNextStateId() => eStoryModeFailPayoffStateId.END_STATE;
}

public sealed class StoryModeFailPayoffEndState : StoryModeFailPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        PayoffController.DestroyPayoff();
    }
}
