using Vorel.Flow;

namespace Velmora.Stage;

/// Until the great tree stands, the horse's show leads to the next ride.
sealed class RideAgain : StoryModeSuccessPayoffState
{
    bool isUnderWay;

    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.FadeToWhite(() =>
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

    public override string GetNextStateId() => eStoryModeSuccessPayoffStateId.END_STATE;
}
