// Returns to the carousel, where the horse shows what it has won.
using Vorel.Flow;
using Step = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora;

public sealed class StoryModeSuccessPayoffTransitionToCarouselState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        PendingMoments.Remove(eMoment.Feast, m_PayoffContext.CharacterId);
        m_PayoffContext.FadeFromWhite(null);                                               // if the flower has not done so
        (CurrentView as TreetopView)?.TriggerEvolution();
    }

    public override void ResumeState() => IsDone = CurrentView is MainMenuView;

    public override string GetNextStateId() => Step.STABLE_PROGRESSION_STATE;
}

/// <summary>Takes a player who did not wait for the flower to the main menu.</summary>
public sealed class StoryModeSuccessLoadMainMenuState : StoryModeSuccessPayoffState
{
    const string GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU";

    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.FadeToWhite(() => FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION));
    }

    /// <summary>Ignores the tree, which also resumes the payoff when the flower's popup has closed behind the white.</summary>
    public override void ResumeState()
    {
        if (CurrentView is MainMenuView) m_PayoffContext.FadeFromWhite(() => IsDone = true);
    }

    public override string GetNextStateId() => Step.SCOREBOARD_STATE;
}

public sealed class StoryModeSuccessPayoffStableProgressionState : HorseProgressState;
public sealed class StoryModeSuccessScoreboardState : HorseProgressState;

/// <summary>The horse's stable shows the new flower or score.</summary>
public abstract class HorseProgressState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        if (CurrentView is MainMenuView menu) menu.StartPayoff();
        else IsDone = true;
    }

    public override void ResumeState() => IsDone = true;
    public override void Skip() => SkipAndFinish();

    public override string GetNextStateId() => Step.END_STATE;
}

public sealed class StoryModeSuccessPayoffEndState : StoryModeSuccessPayoffState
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
