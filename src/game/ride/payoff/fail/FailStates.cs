// Steps after a lost ride: an offer, the popup, and the next ride.
using System.Collections;
using Vorel.Achievements;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Types.Coroutines;
using Step = Velmora.eStoryModeFailPayoffStateId;

namespace Velmora;

public sealed class StoryModeFailDoubleEmberState : StoryModeFailPayoffState
{
    const string SHOW_DOUBLE_EMBERS_ON_ENDLESS = "ShowDoubleEmbersOnEndless";

    public override void OnBegin()
    {
        base.OnBegin();
        IsDone = !(DoubleEmbersOffer.IsPossible(m_PayoffContext) && ShouldOffer() && DoubleEmbersOffer.TryOpen(m_PayoffContext, true));
    }

    // An endless ride always ends this way, so only a new record is a reason for the offer.
    bool ShouldOffer() => !m_PayoffContext.IsEndless
        || CustomAchievementManager.Instance.GetHighScore(m_PayoffContext.CharacterId) > m_PayoffContext.PreviousHighScore
        || ConfigurationManager.Instance.GetBoolValue(SHOW_DOUBLE_EMBERS_ON_ENDLESS, false);

    public override void ResumeState() => IsDone = true;

    public override string GetNextStateId() => Step.POPUP_STATE;
}

public sealed class StoryModeFailPopupState : StoryModeFailPayoffState
{
    const string GO_TO_RIDE_FAILED_POPUP = "GO_TO_RIDE_FAILED_MENU";

    [Stored] public CameraScreenshot? m_Screenshot;

    public override void OnBegin()
    {
        base.OnBegin();
        m_PayoffContext.EmberUI?.Hide(null, false);
        m_PayoffContext.PetalUI?.Hide();
        this.StartStoppableCoroutine(OpenPopup(), true);
    }

    IEnumerator OpenPopup()
    {
        yield return null;
        if (m_Screenshot != null) m_Screenshot.TakeScreenshot(Open);
        else Open(null);
    }

    static void Open(Texture? texture)
    {
        FlowParameters parameters = [];
        if (texture != null) parameters[InGamePopupView.FLOW_PARAMETER_SCREENSHOT] = texture;
        FlowManager.Instance.TriggerAction(GO_TO_RIDE_FAILED_POPUP, parameters);
    }

    public override void ResumeState() => IsDone = true;

    /// <summary>The popup's own button resumes while the popup is still open; otherwise the player has already gone elsewhere.</summary>
    public override string GetNextStateId() =>
        FlowManager.Current?.CurrentView is FailedRunPopupView ? Step.RESET_STATE : Step.END_STATE;
}

/// <summary>Fades to white and starts the next ride of the same horse.</summary>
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

    public override string GetNextStateId() => Step.END_STATE;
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
