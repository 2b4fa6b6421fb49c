using System.Text.Json;
using System.Text.Json.Serialization;
using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Debugging;
using Vorel.Downloads.Requests;
using Vorel.Initialization.Launch;
using Vorel.Json;
using Vorel.Saving;
using Vorel.UserData;
using Vorel.Utilities;

namespace Vorel.VorelNetwork;

/// <summary>What the ad network stores about this device. Serialized under these names, fields first.</summary>
public sealed class VorelNetworkTracking
{
    public string ProjectID = "";
    public bool VorelIDCreated;
    public int TotalNbInstall, TotalNbLaunch;
    public bool iCloudEnabled, ReInstall;
    public string? FirstTimeInstallDate, InitialInstallDate, ReInstallDate;
    public bool SearchAdDataAvailable;
    public int TotalAdsSeen;
    public string? ListOfInstalledApps;
    public int EntitlementPurchaseCount;
    public float TotalRevenue;
    public int StoreExposed, NbDaysSinceInitialInstall, NbDaysSinceReInstall,
        TotalRewardedAdsCached, TotalRewardedAdsViewed, TotalRewardedAdButtonTaps, TotalCurrencyFromRewardedAds;
    public bool RewardedAdsEligible;

    float entitlement, nonSub, nonSubCount, consumable, consumableCount, sub;

    [JsonPropertyOrder(1)] public float TotalEntitlementRevenue { get => MathExtensions.TruncateToTwoDecimals(entitlement); set => entitlement = value; }
    [JsonPropertyOrder(1)] public float TotalNonSubRevenue { get => MathExtensions.TruncateToTwoDecimals(nonSub); set => nonSub = value; }
    [JsonPropertyOrder(1)] public float TotalNonSubPurchaseCount { get => MathExtensions.TruncateToTwoDecimals(nonSubCount); set => nonSubCount = value; }
    [JsonPropertyOrder(1)] public float TotalConsumableRevenue { get => MathExtensions.TruncateToTwoDecimals(consumable); set => consumable = value; }
    [JsonPropertyOrder(1)] public float ConsumablePurchaseCount { get => MathExtensions.TruncateToTwoDecimals(consumableCount); set => consumableCount = value; }
    [JsonPropertyOrder(1)] public float TotalSubRevenue { get => MathExtensions.TruncateToTwoDecimals(sub); set => sub = value; }

    public static VorelNetworkTracking Default => new() { ProjectID = "Unknown", ListOfInstalledApps = "Unknown", RewardedAdsEligible = true };
}

public sealed class VorelNetworkUser : INetworkUser
{
    const string RecordKey = "VorelNetwork", InstallKey = "VorelNetworkFirstInstall", DateFormat = "yyyy-MM-dd", LogTag = "VNW";

    VorelNetworkTracking m_UserTelemetry = VorelNetworkTracking.Default;

    public VorelNetworkTracking UserTelemetry => m_UserTelemetry;
    public int TotalNbInstall => m_UserTelemetry.TotalNbInstall;
    public string PlayerTierByLocale => PlayerDefinition.CountryTierByLocale();
    public string PlayerSpendingTier => RevenueDefinition.GetPlayerSpendingTier(m_UserTelemetry.TotalRevenue);

    public VorelNetworkUser()
    {
        SaveManager.Instance.AddCloudKey(RecordKey, false);
        string text = SaveManager.Instance.Load(RecordKey, "");
        Devorel.LogNative(LogTag, "Loading SaveData from KeyChain");
        UserDataManager.LoadString(RecordKey, stored =>
        {
            if (!string.IsNullOrEmpty(stored)) text = stored;
            else if (text != "") UserDataManager.SaveString(RecordKey, text);
        });
        if (text == "") return;
        try
        {
            m_UserTelemetry = JsonUtility.Read<VorelNetworkTracking>(text) ?? m_UserTelemetry;
        }
        catch (JsonException)
        {
            Log.Warning("Cannot read the saved network data. Starting over.");
        }
    }

    public void SaveTelemetry() => UserDataManager.SaveString(RecordKey, JsonUtility.Write(m_UserTelemetry));

    public void InitializeUserTelemetry(string projectID)
    {
        m_UserTelemetry.ProjectID = projectID;
        AdvertisementHelper.AdvertisementsReady += OnAdvertisementsReady;
        VorelTelemetry.OnAttributionTokenReceived += VorelNetworkTelemetry.PostAttributionTokenEvent;
        VorelNetworkTelemetry.SetStoreExposed();
        LoadTelemetryData();
        SaveTelemetry();
    }

    void OnAdvertisementsReady() => AdvertisementStatusHandler.RegisterAdvertisementCallbacks(OnAdSeenByUser);

    internal static string Today => Timestamp.GetDateTime().ToString(DateFormat, CultureInfo.InvariantCulture);

    public void LoadTelemetryData()
    {
        var tracking = m_UserTelemetry;
        var store = SaveManager.Instance;
        if (!store.ContainsKey(InstallKey))
        {
            store.Save(InstallKey, true);
            tracking.TotalNbInstall++;
        }
        if (IsMissing(tracking.InitialInstallDate)) tracking.InitialInstallDate = Today;
        if (IsMissing(tracking.FirstTimeInstallDate)) tracking.FirstTimeInstallDate = tracking.TotalNbInstall < 2 ? tracking.InitialInstallDate : Today;
        if (store.IsFirstLaunch && tracking.TotalNbInstall > 1) tracking.ReInstallDate = Today;

        Devorel.LogNative(LogTag, $"VNW: InitialInstallDate {tracking.InitialInstallDate}");
        CountDays("FirstTimeInstallDate", tracking.FirstTimeInstallDate, ref tracking.NbDaysSinceInitialInstall);
        CountDays("ReInstallDate", tracking.ReInstallDate, ref tracking.NbDaysSinceReInstall);
        tracking.TotalNbLaunch++;
        tracking.iCloudEnabled = store.IsCloudEnabled;
    }

    static bool IsMissing(string? date) => string.IsNullOrEmpty(date) || date.Equals("UNKNOWN", StringComparison.OrdinalIgnoreCase);

    static void CountDays(string name, string? date, ref int days)
    {
        if (string.IsNullOrEmpty(date)) return;
        Devorel.LogNative(LogTag, $"VNW: {name} {date}");
        if (DateTime.TryParse(date, CultureInfo.InvariantCulture, out var from)) days = (Timestamp.GetDateTime() - from.Date).Days;
    }

    public static void SetUserProperty(string key, string value) => VorelTelemetry.SetUserProperty(key, value);
    internal static void SetUserProperty(string key, float value) => SetUserProperty(key, value.ToString(CultureInfo.InvariantCulture));

    public void BuildUserProperties()
    {
        var tracking = m_UserTelemetry;
        string apps = tracking.ListOfInstalledApps ?? "";
        SetUserProperty("list_app_current", apps);
        if (apps != "") SetUserProperty("nb_app_current", apps.Split(',').Length);
        if (!string.IsNullOrEmpty(tracking.ProjectID)) SetUserProperty("project_name", tracking.ProjectID);
        if (!string.IsNullOrEmpty(VorelUserData.Instance.PrivateId)) SetUserProperty("vorel_id", VorelUserData.Instance.PrivateId);
        SetUserProperty("APP_TOTAL_CONSUMABLE_REVENUE", tracking.TotalConsumableRevenue);
        SetUserProperty("APP_TOTAL_NONSUB_REVENUE", tracking.TotalNonSubRevenue);
        SetUserProperty("APP_TOTAL_NONSUB_PURCHASE", tracking.TotalNonSubPurchaseCount);
        SetUserProperty("APP_TOTAL_ENTITLEMENT_REVENUE", tracking.TotalEntitlementRevenue);
        SetUserProperty("NB_DAYS_SINCE_INITIAL_INSTALL", tracking.NbDaysSinceInitialInstall);
        SetUserProperty("NB_DAYS_SINCE_REINSTALL", tracking.NbDaysSinceReInstall);
        SetUserProperty("total_ads_seen", tracking.TotalAdsSeen);
        SetUserProperty("app_orientation", VorelNetworkTelemetry.GetIsLandscape() ? "Landscape" : "Portrait");
        SaveTelemetry();
    }

    public void LogInitEvents()
    {
        VorelNetworkTelemetry.LogInstall();
        DelayCall.BySeconds(2, LogLaunch, "");
    }

    public void LogLaunch()
    {
        VorelNetworkTelemetry.Launch();
        ResumeLaunch.Init();
    }

    /// <summary>The "more games" page does not count as an ad if the player opened it.</summary>
    public void OnAdSeenByUser(AdStatusListener listener)
    {
        if (listener.Status != AdvertisementServiceStatus.AdDisplayed || Hub.VorelNetworkHubWrapper.HubTrigger != eHubTrigger.AUTOMATIC) return;
        SetUserProperty("total_ads_seen", ++m_UserTelemetry.TotalAdsSeen);
        SaveTelemetry();
    }
}

public static class PlayerDefinition
{
    static readonly (string countries, string tier)[] s_tiers = [("US", "T1US"), ("AU,CA,GB", "T1EN"), ("DE,FR,IT", "T1EU"), ("CN,HK,MO,TW", "T1ZH")];

    public static string CountryTierByLocale()
    {
        string country = HostInputs.StoreCountryCode();
        foreach (var (countries, tier) in s_tiers)
            if (countries.Contains(country, StringComparison.Ordinal)) return tier;
        return "TROW";
    }
}

public static class RevenueDefinition
{
    public enum Type { P00, P01, P10, P20, P30 }

    public readonly record struct Category(float Minimum, float Maximum, Type Tier);

    static readonly Category[] s_categories =
        [new(0, 0, Type.P00), new(0.01f, 9.99f, Type.P01), new(10, 19.99f, Type.P10), new(20, 29.99f, Type.P20), new(30, float.MaxValue, Type.P30)];

    public static string GetPlayerSpendingTier(float totalSpent) =>
        s_categories.FirstOrDefault(it => it.Minimum <= totalSpent && totalSpent <= it.Maximum).Tier.ToString();
}
