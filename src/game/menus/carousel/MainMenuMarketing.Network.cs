// What the house shows of its other games.
using Vorel.Advertising;

namespace Velmora;

public partial class MainMenuMarketing
{
    static void Preload(string location) => AdvertisementHelper.PreloadAdvertisement(location, false);
    static void Show(string location) => AdvertisementHelper.ShowAdvertisement(location, 0, "", false);

    // the button to the other games and the question for a rating have no screens yet
    static void PlaceHubButton(string location) { }
    static void RemoveHubButton() { }
    static bool AskForRating() => false;
}
