using Velmora.Analytics;
using Vorel.Advertising;
using Vorel.DeepLinks;
using Vorel.DeepLinks.Interop;
using Vorel.Flow;
using Vorel.UI.Components;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora;

/// <summary>Pause menu: restart the ride or go home. Closing it resumes the ride.</summary>
public sealed class PausePopupView : InGamePopupView
{
    const string GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU", StableViewKey = "STABLE", PARAM_KEY_PLAYER_CONTEXT = "PlayerContext";

    [Stored] public UIButton m_RestartButton = null!, m_MainMenuButton = null!;
    [Stored] public List<Node> m_LostEmbers = [];                          // show what the two ways of leaving cost

    PlayerContext? m_PlayerContext;

    RideDefinition? CurrentRide => m_PlayerContext?.RideDefinition;

    protected override void OnCreated()
    {
        base.OnCreated();
        NativeApp.SetListener(this);
    }

    public void OnOpenUrl(string? link) => DeepLinkManager.Handle(link);

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        m_PlayerContext = parameters?.GetValueOrDefault(PARAM_KEY_PLAYER_CONTEXT) as PlayerContext;
        foreach (var node in m_LostEmbers)
            node.Active = CurrentRide is { IsFTUX: false } && m_PlayerContext is { IsEndOfRunState: false, FailedDuringHillslide: false };
        if (CurrentRide is not { IsFTUX: true }) return;
        m_RestartButton.SetEnabled(false);
        m_MainMenuButton.SetEnabled(false);
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        VelmoraAnalyticsEvents.PauseCount++;
        BlurTexture();
        m_RestartButton.ButtonFiredResponse += OnRestartButtonFired;
        m_MainMenuButton.ButtonFiredResponse += OnMainMenuButtonFired;
        AdvertisementHelper.ShowAdvertisement(GameConstants.ADVERTISEMENT_PAUSE_LOCATION, 0, "", false);
        if (CustomSaveManager.Instance.HasCompletedNewFtux)                                 // until then its links lead nowhere
            VorelNetworkHubButtonManager.Current?.ShowHubButton(VorelNetworkHubButtonConfiguration.LOCATION_INGAME, null);
    }

    void OnRestartButtonFired()
    {
        if (CurrentRide is not { } ride) return;
        if (VelmoraAnalyticsEvents.RunnerEntryPoint != StableViewKey) VelmoraAnalyticsEvents.RunnerEntryPoint = Key ?? "";
        VelmoraAnalyticsEvents.SetRunRestarted();
        FlowManager.Instance.TriggerAction("RESET_GAME_SCENE", new()
        {
            [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(ride, false),
            [VelMoraLoadingScreen.LOADING_SCREEN_TYPE_KEY] = VelMoraLoadingScreen.eLoadingScreenType.FADE_TO_WHITE,
        });
    }

    void OnMainMenuButtonFired()
    {
        VelmoraAnalyticsEvents.SetHomeButtonPressed();
        FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION);
    }

    protected override void StartClosingSequence()
    {
        if (m_Blur != null) FadeBlurOut(base.StartClosingSequence);
        else base.StartClosingSequence();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_RestartButton.ButtonFiredResponse -= OnRestartButtonFired;
        m_MainMenuButton.ButtonFiredResponse -= OnMainMenuButtonFired;
        VorelNetworkHubButtonManager.Current?.RemoveVorelNetworkHubButton(true);
    }
}
