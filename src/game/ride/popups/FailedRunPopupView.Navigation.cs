using Velmora.Analytics;
using Vorel.Flow;

namespace Velmora;

/// <summary>Where to go next: the same ride again, the horse's stable, or the main menu. Only the first choice counts.</summary>
public sealed partial class FailedRunPopupView
{
    const string TELEMETRY_MAIN_MENU = "main_menu", TELEMETRY_STABLE = "stable", TELEMETRY_RETRY = "retry", GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU",
        GO_TO_STABLE_ACTION = "GO_TO_STABLE", StableViewKey = "STABLE";

    bool HasBackButton => FlowManager.Current?.BackButton != null;

    void ListenToButtons()
    {
        m_MainMenuButton.ButtonFiredResponse += OnMainMenuButtonFired;
        m_StableButton.ButtonFiredResponse += OnStableButtonFired;
        if (HasBackButton) FlowManager.Instance.BackButtonReleased += OnMainMenuButtonFired;
        m_RestartButton.ButtonFiredResponse += OnRestartButtonFired;
    }

    void DisableButtons()
    {
        m_MainMenuButton.ButtonFiredResponse -= OnMainMenuButtonFired;
        m_StableButton.ButtonFiredResponse -= OnStableButtonFired;
        m_RestartButton.ButtonFiredResponse -= OnRestartButtonFired;
        if (HasBackButton) FlowManager.Instance.BackButtonReleased -= OnMainMenuButtonFired;
    }

    void PrepareExit()
    {
        if (m_IsNewHighscore)
        {
            // below the white or the leaves that cover the way out, and too flat to reach through them
            m_Fairy?.Node.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
            m_Fairy?.ResizeFairyGuide(FAIRY_GUIDE_SCALE with { Z = 40 });
            MoveFairy(m_OffscreenTransform);
        }
        DisableButtons();
    }

    void OnMainMenuButtonFired()
    {
        PrepareExit();
        Telemetry.Run_Lost(TELEMETRY_MAIN_MENU);
        FlowParameters parameters = [];
        if (PayoffController.IsInPayoff && PayoffController.IsEndless) parameters[PARAMETER_ENDLESS_MODE] = m_IsNewHighscore;
        FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION, parameters);
    }

    void OnStableButtonFired()
    {
        PrepareExit();
        FlowManager.Instance.TriggerAction(GO_TO_STABLE_ACTION, new()
        {
            [GameSceneView.PARAM_KEY_RIDE_DEFINITION] =
                RideDefinition.CreateRide(m_CharacterId, new CharacterData(m_CharacterId)),
            [StableView.PROMISED_ACTIVITY] = m_Notification.Activity,
        });
        Telemetry.Run_Lost(TELEMETRY_STABLE);
    }

    void OnRestartButtonFired()
    {
        if (VelmoraAnalyticsEvents.RunnerEntryPoint != StableViewKey) VelmoraAnalyticsEvents.RunnerEntryPoint = FlowManager.Instance.CurrentView?.Key ?? "";
        PrepareExit();
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
        else Log.Warning("Restart without a payoff to resume.");
        Telemetry.Run_Lost(TELEMETRY_RETRY);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        DisableButtons();
    }
}
