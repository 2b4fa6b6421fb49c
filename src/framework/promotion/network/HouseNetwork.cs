using Vorel.DeepLinks;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Networking;

namespace Vorel.VorelNetwork;

/// <summary>Guards every way out of this subsystem. A server is contacted only if the configuration names a real one;
/// the built-in addresses name none, and their content ships with the game.</summary>
public static class HouseNetwork
{
    public const string TexturePath = "Textures/Promotion/", VideoPath = "Videos/House/";
    const string BuiltInDomain = ".invalid";

    /// <summary>Accepts only http and https: other schemes can start programs or open files.</summary>
    public static bool TryParseWebUrl(string? address, out Uri uri)
    {
        bool isWebUrl = Uri.TryCreate(address, UriKind.Absolute, out var parsed) && parsed.Scheme is "http" or "https" && parsed?.Host is { Length: > 0 };
        uri = isWebUrl ? parsed! : new("about:blank");
        return isWebUrl;
    }

    /// <summary>True if the game itself handles this link. Nothing leaves the program then, so no age gate is needed.</summary>
    public static bool IsDeepLink(string? address) => DeepLinkHandler.CanHandle(address);

    public static bool IsBuiltIn(Uri uri) => uri.Host.EndsWith(BuiltInDomain, StringComparison.OrdinalIgnoreCase);
    public static bool IsRemote(string? address) => TryParseWebUrl(address, out var uri) && !IsBuiltIn(uri);

    /// <summary>Built-in content is available offline, too.</summary>
    public static bool IsAvailable => !IsRemote(VorelNetworkCreativesConfiguration.HubUIAssetPath) || VorelInternetReachability.Instance.IsInternetReachable;

    /// <summary>True if the connection is encrypted or local. Required before secrets are sent.</summary>
    public static bool IsSecure(string address) => TryParseWebUrl(address, out var uri) && (uri.Scheme == "https" || uri.IsLoopback);

    /// <summary>The texture that ships with the game for an address without a real host.</summary>
    public static Texture? GetBuiltInTexture(Uri uri) => IsBuiltIn(uri) ? Resources.Load<Texture>(TexturePath + NameOf(uri)) : null;

    /// <summary>The game's own video of that name, whatever the host: the engine animates its videos itself and cannot play others.</summary>
    public static Video? GetBuiltInVideo(string address) => TryParseWebUrl(address, out var uri) ? Resources.Load<Video>(VideoPath + NameOf(uri)) : null;

    static string NameOf(Uri uri) => Path.GetFileNameWithoutExtension(uri.LocalPath);

    /// <summary>Opens pages in the browser; the caller has to show the age gate first. Links into the game
    /// are handled after the current frame.</summary>
    public static bool Open(string? address)
    {
        if (IsDeepLink(address))
        {
            MainThread.Post(() => DeepLinkManager.Handle(address));
            return true;
        }
        if (!TryParseWebUrl(address, out var uri) || IsBuiltIn(uri))
        {
            Log.Info($"No page to open for \"{address}\".");
            return false;
        }
        return Web.Open(uri.AbsoluteUri);
    }
}
