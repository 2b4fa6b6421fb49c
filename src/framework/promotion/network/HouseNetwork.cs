using Vorel.DeepLinks;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Networking;

namespace Vorel.VorelNetwork;

/// <summary>Guards every way out of this subsystem. A host is asked only when the settings name a real one;
/// the built-in addresses name none, and what they stand for comes with the game.</summary>
public static class HouseNetwork
{
    public const string PicturePath = "Textures/Promotion/", FilmPath = "Videos/House/";
    const string NoHost = ".invalid";

    /// <summary>http and https only: other schemes can start programs or open files.</summary>
    public static bool IsPage(string? address, out Uri page)
    {
        bool isOne = Uri.TryCreate(address, UriKind.Absolute, out var found) && found.Scheme is "http" or "https" && found?.Host is { Length: > 0 };
        page = isOne ? found! : new("about:blank");
        return isOne;
    }

    /// <summary>Whether the game itself follows this link. Nothing leaves the program then, so nobody has to ask a grown-up.</summary>
    public static bool IsInside(string? address) => DeepLinkHandler.Knows(address);

    public static bool IsBuiltIn(Uri page) => page.Host.EndsWith(NoHost, StringComparison.OrdinalIgnoreCase);
    public static bool MayAsk(string? address) => IsPage(address, out var page) && !IsBuiltIn(page);

    /// <summary>What comes with the game is there without a network, too.</summary>
    public static bool IsWithinReach => !MayAsk(VorelNetworkCreativesConfiguration.HubUIAssetPath) || VorelInternetReachability.Instance.IsInternetReachable;

    /// <summary>A secret travels only where nobody listens.</summary>
    public static bool MayTellSecrets(string address) => IsPage(address, out var page) && (page.Scheme == "https" || page.IsLoopback);

    /// <summary>What the game brings along for an address that names no real host.</summary>
    public static Texture? BuiltInPicture(Uri page) => IsBuiltIn(page) ? Resources.Load<Texture>(PicturePath + NameOf(page)) : null;

    /// <summary>The game's own film of that name, whatever host the settings name: the engine acts its films and can play no others.</summary>
    public static Video? BuiltInFilm(string address) => IsPage(address, out var page) ? Resources.Load<Video>(FilmPath + NameOf(page)) : null;

    static string NameOf(Uri page) => Path.GetFileNameWithoutExtension(page.LocalPath);

    /// <summary>Pages open in the browser, and only after the gate: whoever calls has asked there. Links into the game
    /// are followed once this frame is over.</summary>
    public static bool Open(string? address)
    {
        if (IsInside(address))
        {
            Messages.Post(() => DeepLinkManager.Handle(address));
            return true;
        }
        if (!IsPage(address, out var page) || IsBuiltIn(page))
        {
            Log.Plain($"No page is opened for \"{address}\".");
            return false;
        }
        return Web.Open(page.AbsoluteUri);
    }
}
