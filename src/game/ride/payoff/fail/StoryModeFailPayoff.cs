using Vorel.Types;

namespace Velmora;

/// <summary>Steps of the payoff after a lost ride.</summary>
public sealed class eStoryModeFailPayoffStateId : TypeSafeEnum
{
    public static readonly eStoryModeFailPayoffStateId DOUBLE_EMBERS_STATE = new();
    public static readonly eStoryModeFailPayoffStateId POPUP_STATE = new();
    public static readonly eStoryModeFailPayoffStateId RESET_STATE = new();
    public static readonly eStoryModeFailPayoffStateId END_STATE = new();

    static eStoryModeFailPayoffStateId() { }

    public static implicit operator eStoryModeFailPayoffStateId(string value) => CastedImplicitOperator<eStoryModeFailPayoffStateId>(value);
}

public sealed class StoryModeFailPayoffContext : PayoffContext
{
    public override void StartPayoff(string startingPayoffStateId)
    {
        base.StartPayoff(startingPayoffStateId);
        SetCurrentState(string.IsNullOrEmpty(startingPayoffStateId) ? eStoryModeFailPayoffStateId.DOUBLE_EMBERS_STATE : startingPayoffStateId);
    }
}

public class StoryModeFailPayoffState : PayoffState
{
    [Stored] public string m_StoryModeFailPayoffStateId = "";

    public override string StateId { get => m_StoryModeFailPayoffStateId; set => m_StoryModeFailPayoffStateId = value; }
    protected StoryModeFailPayoffContext m_PayoffContext => (StoryModeFailPayoffContext)CurrentContext;
    public override string GetNextStateId() => "";
}
