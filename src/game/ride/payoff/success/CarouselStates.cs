// Home to the horses, where the ridden one shows what it has won.
using Vorel.Flow;
using Step = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora;

public sealed class StoryModeSuccessPayoffTransitionToCarouselState : StoryModeSuccessPayoffState
{
    public override void OnBegin()
    {
        base.OnBegin();
        Owed.Seen(eMoment.Feast, m_PayoffContext.CharacterId);
        m_PayoffContext.FadeFromWhite(null);                                               // where no flower has done so
        (CurrentView as TreetopView)?.TriggerEvolution();
    }

    public override void ResumeState() => IsDone = CurrentView is MainMenuView;

    public override string GetNextStateId() => Step.STABLE_PROGRESSION_STATE;
}

/// <summary>The way home of a player who did not want to wait for the flower.</summary>
public sealed class StoryModeSuccessLoadMainMenuState : StoryModeSuccessPayoffState
{
    const string GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU";

    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.FadeToWhite(() => FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION));
    }

    /// <summary>The tree, too, wakes once more when the flower's page has closed behind the white.</summary>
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
