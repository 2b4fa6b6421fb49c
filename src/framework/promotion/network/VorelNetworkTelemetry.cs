using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Authentication.Services;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Json;
using Vorel.Networking;
using Vorel.Ntp;
using Vorel.Saving;
using Vorel.UserData;

namespace Vorel.VorelNetwork;

/// <summary>Reports installs, launches and device properties.</summary>
public static class VorelNetworkTelemetry
{
    const string FirstLaunchDateKey = "VorelNetworkFirstLaunchDate", TokenSentKey = "AttributionTokenSent",
        StoreExposedKey = "TOTAL_NB_STORE_EXPOSED", Unknown = "Unknown";
    const string AttributionAddress = "https://api.house.invalid/live/v2/ios-search-ads-attribution";

    static readonly Dictionary<string, string> AUDIO_OUTPUTS = new() { ["Speakers"] = "Device", ["Speaker"] = "Device" };
    static bool m_IsFirstInstall;
    static VorelNetworkTelemetry() => Statics.OnReset(() => m_IsFirstInstall = false);

    static VorelNetworkTracking? Tracking => VorelNetworkService.User?.UserTelemetry;
    static string Text(object value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
    static string FormatBool(bool value) => value ? "true" : "false";

    public static void LogInstall()
    {
        if (Tracking is not { } tracking || !SaveManager.Instance.IsFirstLaunch) return;
        m_IsFirstInstall = tracking.VorelIDCreated;
        if (!tracking.VorelIDCreated && tracking.TotalNbInstall < 2) tracking.TotalNbInstall++;  // a known player with a new record has reinstalled
        ClearFirstInstall(tracking);
        var parameters = new Dictionary<string, string>
        {
            ["projectID"] = tracking.ProjectID, ["vorelID"] = VorelUserData.Instance.PrivateId, ["icloud_enabled"] = tracking.iCloudEnabled.ToString(),
            ["total_nb_install"] = Text(tracking.TotalNbInstall), ["reinstall"] = FormatBool(!m_IsFirstInstall), ["install_date"] = VorelNetworkUser.Today,
        };
        SetConnectionStatus(parameters);
        tracking.InitialInstallDate = VorelNetworkUser.Today;
        VorelTelemetry.LogEvent(m_IsFirstInstall ? "FirstInstall" : "Reinstall", parameters);
    }

    static void ClearFirstInstall(VorelNetworkTracking tracking)
    {
        if (tracking.TotalNbInstall > 1 || tracking.TotalNbLaunch > 1) m_IsFirstInstall = false;
    }

    public static void Launch()
    {
        if (SaveManager.Current is not { } store || Tracking is not { } tracking) return;
        if (tracking.TotalNbInstall == 0) tracking.TotalNbInstall = 1;
        bool isFirst = store.IsFirstLaunch;
        var parameters = GetInstallProperties(tracking);
        parameters["launch_from_first_install"] = FormatBool(isFirst && m_IsFirstInstall);
        parameters["launch_from_reinstall"] = FormatBool(isFirst && !m_IsFirstInstall);
        SetConnectionStatus(parameters);
        SetHardwareInfoProperties();
        VorelTelemetry.LogEvent("Launch", parameters);
    }

    internal static Dictionary<string, string> GetInstallProperties(VorelNetworkTracking tracking) => new()
    {
        ["projectID"] = tracking.ProjectID, ["vorelID"] = VorelUserData.Instance.PrivateId, ["initial_launch_date"] = InitialLaunchDate(),
        ["total_nb_install"] = Text(tracking.TotalNbInstall), ["total_nb_launch"] = Text(tracking.TotalNbLaunch),
    };

    public static string InitialLaunchDate()
    {
        var store = SaveManager.Instance;
        if (!store.ContainsKey(FirstLaunchDateKey)) store.Save(FirstLaunchDateKey, VorelNetworkUser.Today, true);
        return store.Load(FirstLaunchDateKey, "");
    }

    public static void SetConnectionStatus(Dictionary<string, string> parameters) =>
        (parameters["connection_status"], parameters["connection_type"]) = Connection();

    internal static (string status, string type) Connection() => VorelInternetReachability.Instance.NetworkReachability switch
    {
        1 => ("online", "cellular"),
        2 => ("online", "wifi"),
        _ => ("offline", "No Connection"),
    };

    static T? Device<T>() where T : class => CoreServices.Get<IHardwareService>()?.GetDevice<T>(0);

    public static void SetHardwareInfoProperties()
    {
        double total = ConvertBytesToMegabytes(GetTotalDeviceSpace()), free = ConvertBytesToMegabytes(GetAvailableFreeSpace());
        var battery = Device<IBattery>();
        var offset = TimeZoneInfo.Local.GetUtcOffset(ValidatedTime.LocalTime);
        string architecture = VorelNetworkNativeUtilities.GetAndroidDeviceArchitecture();

        Set("RAM", Host.Memory < 1 ? Unknown : Text(Host.Memory));
        Set("ARCHITECTURE", architecture == "" ? Unknown : architecture);
        Set("TOTAL_STORAGE", total > 0 ? Text((long)total) : Unknown);
        Set("CURRENT_STORAGE", Text((long)free));
        Set("REMAINING_STORAGE", $"{(total > 0 ? (int)(free / total * 100) : 0)}%");
        Set("TIMEZONE", "UTC" + offset.ToString("c", CultureInfo.InvariantCulture));
        Set("BATTERY_STATE", battery == null ? Unknown : battery is { Status: BatteryStatus.Charging, Level: 1 }
            ? nameof(BatteryStatus.Full) : battery.Status.ToString());
        Set("BATTERY_LEVEL", battery is null or { Level: -1 } ? "NoBattery" : $"{(int)(battery.Level * 100)}%");
        Set("ASPECTRATIO", Hub.Utilities.VorelNetworkHardwareSettings.GetAspectRatio());
        Set("VOLUME_SOURCE", GetAudioOutputEntry());
        Set("VOLUME_LEVEL", $"{(int)((Device<ISpeaker>()?.VolumeRatio ?? 0) * 100)}%");

        static void Set(string name, string value) => VorelTelemetry.SetUserProperty("DEVICE_" + name, value);
    }

    public static long GetTotalDeviceSpace() => Device<IStorage>()?.TotalSize ?? 0;
    public static long GetAvailableFreeSpace() => Device<IStorage>()?.AvailableFreeSpace ?? 0;
    public static double ConvertBytesToMegabytes(long bytes) => bytes / 1024d / 1024d;
    public static string GetAudioOutputEntry() => AudioOutputEntry(Device<ISpeaker>()?.AudioSource ?? "");

    internal static string AudioOutputEntry(string name) => name == "" ? Unknown : AUDIO_OUTPUTS.TryGetValue(name, out string? known) ? known
        : name.Contains("Bluetooth", StringComparison.Ordinal) ? "Bluetooth" : name.Contains("Headphone", StringComparison.Ordinal) ? "Headphone" : name;

    public static void SetStoreExposed()
    {
        var store = SaveManager.Instance;
        if (Tracking is { } tracking && store.ContainsKey(StoreExposedKey))
        {
            tracking.StoreExposed = store.Load(StoreExposedKey, 0);
            store.Remove(StoreExposedKey);
        }
        HostInputs.StoreViewOpened += () =>
        {
            if (Tracking is not { } currentTracking) return;
            currentTracking.StoreExposed++;
            VorelNetworkService.User!.SaveTelemetry();
            VorelTelemetry.SetUserProperty(StoreExposedKey, Text(currentTracking.StoreExposed));
        };
    }

    public static void PostAttributionTokenEvent(string token)
    {
        if (Tracking is not { } tracking || SaveManager.Instance.Load(TokenSentKey, false)) return;
        string id = VorelUserData.Instance.PrivateId, address = $"{AttributionAddress}?id={Uri.EscapeDataString(id)}&app={Uri.EscapeDataString(tracking.ProjectID)}";
        if (!HouseNetwork.IsRemote(address)) return;
        var body = new JsonTable { ["token"] = token, ["is_dev"] = IsInternalDevice().ToString(), ["vorelID"] = id, ["projectID"] = tracking.ProjectID };
        var request = new WebRequest("POST", address) { Body = System.Text.Encoding.UTF8.GetBytes(body.ToJson(false)), ContentType = "application/json" };
        request.Send().Done += () => OnRequestCompleted(request);
    }

    public static void OnRequestCompleted(WebRequest request)
    {
        if (request.Result != WebResult.Done)
        {
            Debugging.Devorel.LogNative("AdServices", request.Error);
            return;
        }
        if (Tracking is not { } tracking) return;
        VorelTelemetry.SetUserProperties(System.Text.Encoding.UTF8.GetString(request.Data).HashtableFromJson());
        SaveManager.Instance.Save(TokenSentKey, true);
        ClearFirstInstall(tracking);
        VorelTelemetry.LogEvent("IdentifySource", new()
        {
            ["vorelID"] = VorelUserData.Instance.PrivateId, ["icloud_enabled"] = tracking.iCloudEnabled.ToString(), ["is_dev"] = IsInternalDevice().ToString(),
            ["projectID"] = tracking.ProjectID, ["type"] = "UA", ["source"] = "SearchAds", ["install_date"] = tracking.InitialInstallDate ?? "",
            ["total_nb_install"] = Text(tracking.TotalNbInstall), ["reinstall"] = FormatBool(!m_IsFirstInstall),
        });
    }

    public static bool IsInternalDevice() => CoreServices.Get<IAuthenticationService>()?.IsAuthenticated ?? false;
    public static bool GetIsLandscape() => Host.Width >= Host.Height;
    public static void SetAgeGateListOfInstalledApps() => AgeGateTelemetry.SetListOfInstalledApps(Tracking?.ListOfInstalledApps ?? "");

    /// <summary>Tracks since when a game has been installed or uninstalled.</summary>
    public static void UpdateAppInstallationStatus(string appName, bool isInstalled)
    {
        const string never = "NotInstalled";
        var store = SaveManager.Instance;
        var (installKey, uninstallKey) = VorelNetworkAppInstallationStatus.Keys(appName);
        var (install, installDate) = ReadDate(installKey);
        var (uninstall, uninstallDate) = ReadDate(uninstallKey);
        if (!isInstalled && install == "") (install, uninstall) = (never, uninstall == "" ? never : uninstall);
        else if (!isInstalled && installDate > uninstallDate) uninstall = SaveToday(uninstallKey);
        else if (isInstalled && uninstall == "")
        {
            bool isThisGame = appName == VorelNetworkInitializer.ProjectId;
            if (install == "" || (isThisGame && store.IsFirstLaunch)) install = SaveToday(installKey);
            uninstall = isThisGame ? Unknown : "Installed";
        }
        else if (isInstalled && uninstallDate > installDate) install = SaveToday(installKey);

        VorelTelemetry.SetUserProperty(installKey, install);
        VorelTelemetry.SetUserProperty(uninstallKey, uninstall);
        VorelNetworkAppInstallationStatus.Add(appName, install, uninstall);

        (string text, DateTime date) ReadDate(string key) =>
            DateTime.TryParse(store.Load(key, ""), CultureInfo.InvariantCulture, out var date) ? (FormatDate(date), date) : ("", DateTime.MinValue);

        string SaveToday(string key)
        {
            store.Save(key, Time.Local.Date.ToString(CultureInfo.InvariantCulture), true);
            return FormatDate(Time.Local);
        }

        static string FormatDate(DateTime date) => date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }
}
