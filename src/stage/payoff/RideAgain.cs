using Vorel.Flow;

namespace Velmora.Stage;

/// Without the great tree the horse's show leads to the horses, and without them to the next ride.
sealed class RideAgain : StoryModeSuccessPayoffState
{
    bool isUnderWay;

    static bool HasMenu => Scenes.Has("MainMenu");

    public override void OnBegin()
    {
        base.OnBegin();
        IsDone = HasMenu;
        if (!HasMenu) m_PayoffContext.FadeToWhite(() =>
        {
            isUnderWay = true;
            FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE",
                new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(m_PayoffContext.CurrentRide, false) });
        });
    }

    public override void ResumeState()
    {
        if (isUnderWay) m_PayoffContext.FadeFromWhite(() => IsDone = true);
    }

    public override string GetNextStateId() => HasMenu ? eStoryModeSuccessPayoffStateId.LOAD_MAIN_MENU_STATE : eStoryModeSuccessPayoffStateId.END_STATE;
}
