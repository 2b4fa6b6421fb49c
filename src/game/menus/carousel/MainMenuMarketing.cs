using Velmora.Analytics;
using Vorel.Achievements;
using Vorel.Configurations;
using Vorel.Flow;

namespace Velmora;

/// <summary>Decides when the main menu may show marketing: never before the first ride is done, never during a payoff.</summary>
public partial class MainMenuMarketing
{
    public static readonly IReadOnlyList<string> INTRO_VIDEO_VIEWS = TreetopView.INTRO_VIDEO_VIEWS;
    public static readonly IReadOnlyList<string> VALID_LAST_ACTIVE_VIEWS = ["PAUSE_MENU", "FAILED_RUN_MENU", "STABLE"];
    public const string GAME_LAUNCH_EVENT = "SwrveMessage_GameLaunch";
    const string Launch = "Launch", HomeButton = "HomeButton", MainMenu = "MainMenu";

    bool m_MainMenuHasFocus = true;

    static string LastView => FlowManager.Current?.LastActiveViewKey ?? "";

    public bool IsPreviousViewAnIntroVideo() => INTRO_VIDEO_VIEWS.Contains(LastView);
    public bool ShouldShowHomeButtonInterstitial() => VALID_LAST_ACTIVE_VIEWS.Contains(LastView);

    public void ShowMainMenuMarketing()
    {
        if (IsPreviousViewAnIntroVideo())
        {
            ShowInterstitial(Launch);
            VelmoraAnalyticsEvents.LogEvent(GAME_LAUNCH_EVENT, []);
        }
        else if (WaitsForPayoff()) PayoffController.OnPayoffComplete += OnPayoffComplete;
        else if (ShouldShowHomeButtonInterstitial()) ShowInterstitial(HomeButton);
    }

    static bool WaitsForPayoff()
    {
        if (PayoffController.PayoffCharacter is not { } horse) return false;
        return PayoffController.PayoffAchievement is not null != CustomAchievementManager.Instance.AreAllAchievementsEarned(horse);
    }

    public void PreLoadAdvertisement()
    {
        if (IsPreviousViewAnIntroVideo()) Preload(Launch);
        else if (ShouldShowHomeButtonInterstitial()) Preload(HomeButton);
    }

    public void PreloadDailyBonus(string location)
    {
        if (ConfigurationManager.Instance.GetBoolValue("DailyBonusShowIncentivized", false)) Preload(location);
    }

    public void ShowInterstitial(string location)
    {
        if (!CustomSaveManager.Instance.HasCompletedNewFtux) return;
        Preload(location);
        Show(location);
    }

    public void OnPayoffComplete()
    {
        PayoffController.OnPayoffComplete -= OnPayoffComplete;
        ShowRateThisAppOrAdvertisement(MainMenu);
    }

    public void ShowRateThisAppOrAdvertisement(string location)
    {
        if (!AskForRating()) ShowInterstitial(location);
    }

    public void ShowHubButton()
    {
        if (FlowManager.Current?.CurrentView is null) return;
        if (m_MainMenuHasFocus) PlaceHubButton(MainMenu);
        else RemoveHubButton();
    }

    public void HideHubButton()
    {
        if (FlowManager.Current?.CurrentView is not null) RemoveHubButton();
    }

    public void OnMainMenuDestroyed() => RemoveHubButton();

    public void OnMainMenuFocusChanged(bool hasFocus)
    {
        if (m_MainMenuHasFocus == hasFocus) return;
        m_MainMenuHasFocus = hasFocus;
        if (hasFocus) ShowHubButton();
        else HideHubButton();
    }
}
