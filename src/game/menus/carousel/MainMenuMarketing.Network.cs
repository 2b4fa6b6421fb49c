// What the house shows of its other games, and its question for a rating.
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

    // Each payoff counts as a round, but whoever already leaves the horses is asked nothing, and nobody is while a yes would lead nowhere.
    static bool AskForRating()
    {
        if (RateThisAppManager.Current is not { } manager) return false;
        RateThisAppManager.HasCompletedInitialCondition = static () =>
            RateThisAppManager.Current is { HasProductPage: true } && FlowManager.Current?.CurrentView is MainMenuView { IsAtRest: true };
        return manager.TriggerPopup();
    }
}
