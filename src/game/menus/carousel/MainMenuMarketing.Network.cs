// Cross-promotion of other games, and the request for a rating.
using Vorel.Advertising;
using Vorel.Flow;
using Vorel.Ratings;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora;

public partial class MainMenuMarketing
{
    static void Preload(string location) => AdvertisementHelper.PreloadAdvertisement(location, false);
    static void Show(string location) => AdvertisementHelper.ShowAdvertisement(location, 0, "", false);

    static void PlaceHubButton(string location) => VorelNetworkHubButtonManager.Current?.ShowHubButton(location, null);

    static void RemoveHubButton() => VorelNetworkHubButtonManager.Current?.RemoveVorelNetworkHubButton(true);

    // Counts every payoff, but opens the popup only while the menu is idle and there is a product page that a "yes" can lead to.
    static bool AskForRating()
    {
        if (RateThisAppManager.Current is not { } manager) return false;
        RateThisAppManager.HasCompletedInitialCondition = static () =>
            RateThisAppManager.Current is { HasProductPage: true } && FlowManager.Current?.CurrentView is MainMenuView { IsIdle: true };
        return manager.TriggerPopup();
    }
}
