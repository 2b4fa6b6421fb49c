using Engine;
using TrophySystem;
using Velmora.Analytics;
using Vorel.Achievements;
using Vorel.Advertising;
using Vorel.DeepLinks;
using Vorel.DeepLinks.Interop;
using Vorel.Flow;
using Vorel.UI.Components;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora;

/// <summary>Ride again, or go home; closing it goes on with the ride.</summary>
public sealed class PausePopupView : InGamePopupView
{
    const string GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU", StableViewKey = "STABLE", PARAM_KEY_PLAYER_CONTEXT = "PlayerContext",
        PARAM_KEY_TROPHY_CONTROLLER = "TrophyController";

    [Stored] public UIButton m_RestartButton = null!, m_MainMenuButton = null!;

    PlayerContext? m_PlayerContext;
    InGameTrophyController? m_TrophyController;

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
        m_TrophyController = parameters?.GetValueOrDefault(PARAM_KEY_TROPHY_CONTROLLER) as InGameTrophyController;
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
        if (CustomSaveManager.Instance.HasCompletedNewFtux)                                 // until then its pictures lead nowhere
            VorelNetworkHubButtonManager.Current?.ShowHubButton(VorelNetworkHubButtonConfiguration.LOCATION_INGAME, null);
    }

    void OnRestartButtonFired()
    {
        if (CurrentRide is not { } ride) return;
        Time.Scale = 1;
        if (VelmoraAnalyticsEvents.RunnerEntryPoint != StableViewKey) VelmoraAnalyticsEvents.RunnerEntryPoint = Key ?? "";
        VelmoraAnalyticsEvents.SetRunRestarted();
        KeepTrophies();
        FlowManager.Instance.TriggerAction("RESET_GAME_SCENE", new()
        {
            [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(ride, false),
            [VelMoraLoadingScreen.LOADING_SCREEN_TYPE_KEY] = VelMoraLoadingScreen.eLoadingScreenType.FADE_TO_WHITE,
        });
    }

    // The petals count as a score and the trophies stay; the embers of an unfinished ride do not come home.
    void OnMainMenuButtonFired()
    {
        VelmoraAnalyticsEvents.SetHomeButtonPressed();
        Time.Scale = 1;
        KeepTrophies();
        FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION);
    }

    void KeepTrophies()
    {
        if (CurrentRide is not { } ride) return;
        GameStatistics.Instance.OnRunLeft(ride.CharacterId, ride.IsEndless, m_PlayerContext!.PetalsCollected);
        List<Trophy> trophies = [.. m_TrophyController?.GetDisplayedTrophies(true) ?? []];
        CustomAchievementManager.Instance.CompleteAchievement(null, ride.CharacterId, m_PlayerContext.PetalsCollected, m_PlayerContext.EmbersCollected,
            false, trophies, ride.IsEndless, ride.IsFTUX, true);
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
