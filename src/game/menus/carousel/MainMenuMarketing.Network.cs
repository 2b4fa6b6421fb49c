// What the house shows of its other games.
using Vorel.Advertising;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora;

public partial class MainMenuMarketing
{
    static void Preload(string location) => AdvertisementHelper.PreloadAdvertisement(location, false);
    static void Show(string location) => AdvertisementHelper.ShowAdvertisement(location, 0, "", false);

    static void PlaceHubButton(string location)
    {
        if (!VorelNetworkHubButtonManager.IsInstanceNull) VorelNetworkHubButtonManager.Instance.ShowHubButton(location, null);
    }

    static void RemoveHubButton()
    {
        if (!VorelNetworkHubButtonManager.IsInstanceNull) VorelNetworkHubButtonManager.Instance.RemoveVorelNetworkHubButton(true);
    }

    // the question for a rating has no caller yet
    static bool AskForRating() => false;
}
