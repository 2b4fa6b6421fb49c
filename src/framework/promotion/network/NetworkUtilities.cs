using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Canvases;
using Vorel.Advertising;
using Vorel.Advertising.Debugging;
using Vorel.Core;
using Vorel.Patterns.Singleton;

namespace Vorel.VorelNetwork;

/// Which of the maker's other games are on this device, as far as the program around can tell.
public sealed class AppsQueryService
{
    readonly AppsQueryInterop m_AppsQueryInterop = new();

    public string GetListOfInstalledApps()
    {
        VorelNetworkAppInstallationStatus.Load();
        string list = m_AppsQueryInterop.DetectInstalledApps();
        VorelNetworkAppInstallationStatus.Save();
        return list;
    }

    public string QuerySchemeToAppAcronym(IDictionary<string, string> packageMap) => m_AppsQueryInterop.QuerySchemeToAppAcronym(packageMap);
    public bool CheckAppInstalled(string app) => m_AppsQueryInterop.CheckAppInstalled(app);
}

public sealed class AppsQueryInterop
{
    public const string Authenticator = "com.vorelworks.authenticator";

    static AppsQueryInterop() => Statics.OnReset(() => PackageTable = BuiltIn());

    bool _appInstallationStatusUpdated;

    /// From a game's package to its short code. Configurations add to it.
    public static OrderedDictionary<string, string> PackageTable { get; private set; } = BuiltIn();

    static OrderedDictionary<string, string> BuiltIn() => new()
    {
        ["example.lantern"] = "LNT", ["example.pebble"] = "PBL", ["example.mossy"] = "MSS", ["example.kite"] = "KTE", ["example.dream"] = "DRM",
    };

    public string DetectInstalledApps() => QuerySchemeToAppAcronym(PackageTable);

    public string QuerySchemeToAppAcronym(IDictionary<string, string> packageMap)
    {
        if (HostInputs.InstalledPackages() is not { } installed) return "";
        List<string> found = [];
        foreach (string package in installed)
            if (packageMap.TryGetValue(package, out string? app) && !found.Contains(app)) found.Add(app);
        packageMap.Remove(Authenticator);
        if (!_appInstallationStatusUpdated)
            foreach (string app in packageMap.Values) VorelNetworkTelemetry.UpdateAppInstallationStatus(app, found.Contains(app));
        _appInstallationStatusUpdated = true;
        return string.Join(',', found);
    }

    public bool CheckAppInstalled(string app) => false;
}

/// From a picture's name to its whole address.
public static class UriExtensions
{
    static string? Pattern => CoreServices.Get<IVorelNetworkService>() == null ? null : VorelNetworkService.Configuration?.BaseUri;

    public static string BuildAssetUri(string assetName) => Pattern is { } pattern ? string.Format(CultureInfo.InvariantCulture, pattern, assetName) : "";

    public static void BuildAssetUri(ConfigURIs? config, List<string> uris)
    {
        if (config == null || Pattern == null) return;
        foreach (var it in config.Creatives) uris.Add(BuildAssetUri(it.URI ?? ""));
    }
}

public static class AppFilter
{
    public static bool IsAppInstalled(string? app) =>
        !string.IsNullOrEmpty(app) && VorelNetworkService.User?.UserTelemetry.ListOfInstalledApps is { Length: > 0 } list && list.Split(',').Contains(app);
}

public static class MathExtensions
{
    const double Factor = 100;

    public static double Truncate(double value) => Math.Truncate(value);

    /// Goes through the decimal text of the number, or 2.345 would already lie below its half.
    public static float TruncateToTwoDecimals(float value) =>
        MathF.Abs(value) < 1e7f ? (float)Math.Round((decimal)value, 2, MidpointRounding.AwayFromZero) : value;

    public static float TruncateTwoDecimalsNoRounding(float value) => (float)(Math.Truncate(value * Factor) / Factor);
}

public static class GraphicExtensions
{
    public static Sprite SpriteFromTexture(Texture texture) => new(texture, 1);
}

/// What a phone's own side would do.
public static class VorelNetworkNativeUtilities
{
    public static string GetAndroidDeviceArchitecture() => RuntimeInformation.ProcessArchitecture.ToString();
    public static float GetDeviceVolume() => Speaker.Volume;
    public static void OpenAmazonStore(string url) { }
    public static void CloseStore() { }

    public static void OpenGoogleStore(string url)
    {
        if (!string.IsNullOrEmpty(url)) HouseNetwork.Open(url);
    }
}

/// Passes on that the program was put away or taken up again.
public sealed class ApplicationPauseHelper : SingletonComponent<ApplicationPauseHelper>
{
    static ApplicationPauseHelper() => Statics.OnReset(() => OnApplicationPaused = null);

    public static event Action<bool>? OnApplicationPaused;
    public static void Init() => PrewarmInstance();
    protected override void OnSuspended(bool on) => OnApplicationPaused?.Invoke(on);
}

/// A developers' panel.
public sealed class VNWDebug : Component
{
    [Stored] public Node? m_DebugMenu;
    [Stored] public Button? m_CloseButton, m_RemoveUserIdButton, m_ConsoleButton;
    [Stored] public Words? m_UserIdText;

    protected override void OnCreated()
    {
        m_DebugMenu.Alive()?.Active = false;
        m_ConsoleButton.Alive()?.Clicked.Add(static () => AdvertisementConsole.SetToggleButtonVisibility(true));
    }
}

public sealed class VNCloudStorageDebugButtons : Component;
