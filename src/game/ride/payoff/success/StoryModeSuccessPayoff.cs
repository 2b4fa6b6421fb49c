using Velmora.Analytics;
using Vorel.Flow;
using Vorel.Types;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Steps of the payoff after a won ride.</summary>
public sealed class eStoryModeSuccessPayoffStateId : TypeSafeEnum
{
    public static readonly eStoryModeSuccessPayoffStateId
        BREAK_AWAY_STATE = new(), DOUBLE_EMBERS_STATE = new(), LOAD_RIDE_END_STATE = new(), RIDE_END_STATE = new(),
        LOAD_TREETOP_STATE = new(), LOAD_TREETOP_DAILY_BONUS_STATE = new(), DAILY_BONUS_STATE = new(), LOAD_MAIN_MENU_STATE = new(),
        BUD_BLOOM_STATE = new(), NEW_BRANCHES_STATE = new(), BRANCH_COMPLETE_STATE = new(), GAME_COMPLETE_STATE = new(),
        TRANSITION_TO_CAROUSEL_STATE = new(), STABLE_PROGRESSION_STATE = new(), SCOREBOARD_STATE = new(), END_STATE = new();

    static eStoryModeSuccessPayoffStateId() { }

    public static implicit operator eStoryModeSuccessPayoffStateId(string value) => CastedImplicitOperator<eStoryModeSuccessPayoffStateId>(value);
}

/// <summary>The payoff after a won ride, from the slow gallop off the road to the horse's new flower and back to the carousel.</summary>
public sealed class StoryModeSuccessPayoffContext : PayoffContext
{
    [Stored] public UIButton? m_SkipButton;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (m_SkipButton != null) m_SkipButton.ButtonFiredResponse += OnSkipButtonFired;
    }

    void OnSkipButtonFired()
    {
        if (CurrentState is PayoffState { HasSkipped: false } state) state.Skip();
    }

    public override void StartPayoff(string startingPayoffStateId)
    {
        base.StartPayoff(startingPayoffStateId);
        SetCurrentState(string.IsNullOrEmpty(startingPayoffStateId) ? eStoryModeSuccessPayoffStateId.BREAK_AWAY_STATE : startingPayoffStateId);
        if (PendingMoments.Contains(eMoment.Medal, CharacterId)) Telemetry.EndlessMode_Unlocked(CharacterId.Value);
    }
}

public class StoryModeSuccessPayoffState : PayoffState
{
    [Stored] public string m_StoryModeSuccessPayoffStateId = "";

    public override string StateId { get => m_StoryModeSuccessPayoffStateId; set => m_StoryModeSuccessPayoffStateId = value; }
    protected StoryModeSuccessPayoffContext m_PayoffContext => (StoryModeSuccessPayoffContext)CurrentContext;
    protected static View? CurrentView => FlowManager.Current?.CurrentView;

    public override string GetNextStateId() => "";

    protected void SkipAndFinish()
    {
        base.Skip();
        IsDone = true;
    }
}
