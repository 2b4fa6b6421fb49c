using Vorel.Saving;

namespace Vorel.VorelNetwork;

/// <summary>Guards every way out of this subsystem. A host is asked only when a grown-up agreed and the settings name a real one;
/// the built-in addresses name none, and their pictures come with the game.</summary>
public static class HouseNetwork
{
    public const string AgreedKey = "HouseNetworkAgreed", PicturePath = "Textures/Promotion/";
    const string NoHost = ".invalid";

    public static bool IsAgreed
    {
        get => SaveManager.Instance.Load(AgreedKey, false);
        set => SaveManager.Instance.Save(AgreedKey, value);
    }

    /// <summary>http and https only: other schemes can start programs or open files.</summary>
    public static bool IsPage(string? address, out Uri page)
    {
        bool isOne = Uri.TryCreate(address, UriKind.Absolute, out var found) && found.Scheme is "http" or "https" && found?.Host is { Length: > 0 };
        page = isOne ? found! : new("about:blank");
        return isOne;
    }

    public static bool IsBuiltIn(Uri page) => page.Host.EndsWith(NoHost, StringComparison.OrdinalIgnoreCase);
    public static bool MayAsk(string? address) => IsPage(address, out var page) && !IsBuiltIn(page) && IsAgreed;

    /// <summary>A secret travels only where nobody listens.</summary>
    public static bool MayTellSecrets(string address) => IsPage(address, out var page) && (page.Scheme == "https" || page.IsLoopback);

    /// <summary>What the game brings along for an address that names no real host.</summary>
    public static Texture? BuiltInPicture(Uri page) =>
        IsBuiltIn(page) ? Resources.Load<Texture>(PicturePath + Path.GetFileNameWithoutExtension(page.LocalPath)) : null;

    /// <summary>Pages open in the browser, and only after the gate: whoever calls has asked there.</summary>
    public static bool Open(string? address)
    {
        if (!IsPage(address, out var page) || IsBuiltIn(page))
        {
            Log.Plain($"No page is opened for \"{address}\".");
            return false;
        }
        return Web.Open(page.AbsoluteUri);
    }
}
