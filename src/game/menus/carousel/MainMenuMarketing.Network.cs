// The house's other games. There is no network yet: "nothing to show" is a normal answer.
namespace Velmora;

public partial class MainMenuMarketing
{
    static void Preload(string location) { }
    static void Show(string location) { }
    static void PlaceHubButton(string location) { }
    static void RemoveHubButton() { }
    static bool AskForRating() => false;
}
