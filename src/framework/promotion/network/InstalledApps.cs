using Vorel.Advertising;

namespace Vorel.VorelNetwork;

/// <summary>Detects which of the publisher's other games are on this device, as far as the host program can tell.</summary>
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

    static AppsQueryInterop() => Statics.OnReset(PackageTable.Clear);

    bool _appInstallationStatusUpdated;

    /// <summary>Maps package names to the games' short codes. Filled from the configuration.</summary>
    public static OrderedDictionary<string, string> PackageTable { get; } = [];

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

public static class AppFilter
{
    public static bool IsAppInstalled(string? app) =>
        !string.IsNullOrEmpty(app) && VorelNetworkService.User?.UserTelemetry.ListOfInstalledApps is { Length: > 0 } list && list.Split(',').Contains(app);
}
