using Vorel.Configurations.Filtering;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Saving;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub.Configurations;

namespace Vorel.CrossPromo;

/// <summary>Switches, locations and games of the tray.</summary>
public sealed class CrossPromoConfiguration : FilterableConfiguration
{
    public const string CONFIG_FILENAME = "VorelNetworkDrawer";

    public enum eAdTextPosition { LEFT, RIGHT }

    public static class Keys
    {
        public const string ENABLED = "Enabled", AUTO_SCROLLING_ENABLED = "AutoScrollingEnabled", MAX_NB_ICON_TO_SHOW = "MaxNbIconToShow",
        SKIP_LANDING_PAGE = "SkipLandingPage",
            SHOW_AGE_GATE = "ShowAgeGate", SHOW_AGE_GATE_IMAGE = "ShowAgeGateImage", AGE_GATE_MESSAGE_DISPLAY_DELAY = "AgeGateMessageDisplayDelay",
            AUTO_OPEN_TIME = "AutoOpenTime",
            STANDARD_IMAGE_RESOLUTION = "StandardImageResolution", CROSS_PROMO_SCENE_FADE_IN_TIME = "CrossPromoSceneFadeInTime",
            APP_CAMPAIGN_TOKEN = "AppCampaignToken",
            PROVIDER_TOKEN = "ProviderToken", TRAY_TARGET_ASPECT_RATIO = "TrayTargetAspectRatio", TRAY_SCALER = "TrayScaler",
            AD_TEXT_LOCALIZATION_KEY = "AdTextLocalizationKey",
            AD_TEXT = "AdText", AD_TEXT_POSITION = "AdTextPosition", HIDE_TRAY_IF_NO_CONTENT = "HideTrayIfNoContent", TRAY_POP_UP_TIME = "TrayPopUpTime",
            DISABLE_APP_BUTTON_UNTIL_LOADED = "DisableAppButtonUntilLoaded", LOCATIONS = "Locations", APP_DETAILS = "AppDetails",
            FETCH_FROM_SERVER_INTERVAL = "FetchFromServerInterval",
            REPRIORITIZE_INSTALLED_APPS = "ReprioritizeInstalledApps", SHOW_INSTALLED_APPS = "ShowInstalledApps", MASK_IMAGE = "Mask",
            HIGHLIGHT_IMAGE = "Highlight", CYCLE_TYPE = "CycleType",
            SUPPRESS_EXIT_GATE = "SuppressExitGateOnSuccess", DESTROY_CROSS_PROMO_ON_DISABLE = "DestroyCrossPromoOnDisable",
            APP_POSITION_SAVE_KEY = "VorelNetworkDrawerAppPosition";
    }

    public static class Defaults
    {
        public const float AGE_GATE_MESSAGE_DISPLAY_DELAY = 1, AUTO_OPEN_TIME = 15, CROSS_PROMO_SCENE_FADE_IN_TIME = 1, TRAY_TARGET_ASPECT_RATIO = 1.333333f,
            TRAY_SCALER = 1, TRAY_POP_UP_TIME = 0.3f;
        public const int STANDARD_IMAGE_RESOLUTION = 128;
        public const string AD_TEXT_LOCALIZATION_KEY = "AD_WORD", AD_TEXT = "AD";
    }

    readonly OrderedDictionary<string, CrossPromoAppData> m_AppDetails = [];
    OrderedDictionary<string, CrossPromoLocation> m_Locations = [];
    VorelNetworkHubCycle.eType m_CycleType;
    int m_AppIndex;
    bool isFirstRead;

    public override string Key => CONFIG_FILENAME;
    public bool Enabled { get; private set; } = true;
    public bool SkipLandingPage { get; private set; }
    public bool ShowAgeGate { get; private set; }
    public bool ShowAgeGateImage { get; private set; } = true;
    public float AgeGateMessageDisplayDelay { get; private set; } = Defaults.AGE_GATE_MESSAGE_DISPLAY_DELAY;
    public float AutoOpenTime { get; private set; } = Defaults.AUTO_OPEN_TIME;
    public int StandardImageResolution { get; private set; } = Defaults.STANDARD_IMAGE_RESOLUTION;
    public float CrossPromoSceneFadeInTime { get; private set; } = Defaults.CROSS_PROMO_SCENE_FADE_IN_TIME;
    public string AppCampaignToken { get; private set; } = "";
    public string ProviderToken { get; private set; } = "";
    public float TrayTargetAspectRatio { get; private set; } = Defaults.TRAY_TARGET_ASPECT_RATIO;
    public float TrayScaler { get; private set; } = Defaults.TRAY_SCALER;
    public string AdTextLocalizationKey { get; private set; } = Defaults.AD_TEXT_LOCALIZATION_KEY;
    public string AdText { get; private set; } = Defaults.AD_TEXT;
    public eAdTextPosition AdTextPosition { get; private set; }
    public bool HideTrayIfNoContent { get; private set; }
    public float TrayPopUpTime { get; private set; } = Defaults.TRAY_POP_UP_TIME;
    public bool DisableAppButtonUntilLoaded { get; private set; }
    public bool ReprioritizeInstalledApps { get; private set; } = true;
    public bool ShowInstalledApps { get; private set; }
    public bool AutoScrollingEnabled { get; private set; } = true;

    /// <summary>Whether passing the age gate once is enough for the rest of a visit.</summary>
    public bool SuppressExitGate { get; private set; } = true;
    public bool DestroyCrossPromoOnDisable { get; private set; } = true;
    public string MaskImagePath { get; private set; } = "";
    public string HighlightImagePath { get; private set; } = "";
    public IReadOnlyDictionary<string, CrossPromoAppData> AppDetails => m_AppDetails;
    public IReadOnlyDictionary<string, CrossPromoLocation> Locations => m_Locations;
    public List<string> TextureUris => GetRemoteTextureUris();
    public CrossPromoAppData? this[string? code] => code == null ? null : m_AppDetails.GetValueOrDefault(code);

    /// <summary>A single load may read the file several times, but the order of games must advance only once.</summary>
    public override void Reload(JsonFile? file)
    {
        isFirstRead = true;
        base.Reload(file);
    }

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file == null) return;
        var values = file.Values;
        Enabled = values.GetValue(Keys.ENABLED, true);
        SkipLandingPage = values.GetValue(Keys.SKIP_LANDING_PAGE, false);
        ShowAgeGate = values.GetValue(Keys.SHOW_AGE_GATE, false);
        ShowAgeGateImage = values.GetValue(Keys.SHOW_AGE_GATE_IMAGE, true);
        AgeGateMessageDisplayDelay = values.GetValue(Keys.AGE_GATE_MESSAGE_DISPLAY_DELAY, Defaults.AGE_GATE_MESSAGE_DISPLAY_DELAY);
        AutoOpenTime = values.GetValue(Keys.AUTO_OPEN_TIME, Defaults.AUTO_OPEN_TIME);
        StandardImageResolution = values.GetValue(Keys.STANDARD_IMAGE_RESOLUTION, Defaults.STANDARD_IMAGE_RESOLUTION);
        CrossPromoSceneFadeInTime = values.GetValue(Keys.CROSS_PROMO_SCENE_FADE_IN_TIME, Defaults.CROSS_PROMO_SCENE_FADE_IN_TIME);
        AppCampaignToken = values.GetValue(Keys.APP_CAMPAIGN_TOKEN, "") ?? "";
        ProviderToken = values.GetValue(Keys.PROVIDER_TOKEN, "") ?? "";
        TrayTargetAspectRatio = values.GetValue(Keys.TRAY_TARGET_ASPECT_RATIO, Defaults.TRAY_TARGET_ASPECT_RATIO);
        TrayScaler = values.GetValue(Keys.TRAY_SCALER, Defaults.TRAY_SCALER);
        AdTextLocalizationKey = values.GetValue(Keys.AD_TEXT_LOCALIZATION_KEY, Defaults.AD_TEXT_LOCALIZATION_KEY) ?? "";
        AdText = values.GetValue(Keys.AD_TEXT, Defaults.AD_TEXT) ?? "";
        AdTextPosition = values.GetValue(Keys.AD_TEXT_POSITION, eAdTextPosition.LEFT);
        HideTrayIfNoContent = values.GetValue(Keys.HIDE_TRAY_IF_NO_CONTENT, false);
        TrayPopUpTime = values.GetValue(Keys.TRAY_POP_UP_TIME, Defaults.TRAY_POP_UP_TIME);
        DisableAppButtonUntilLoaded = values.GetValue(Keys.DISABLE_APP_BUTTON_UNTIL_LOADED, false);
        ReprioritizeInstalledApps = values.GetValue(Keys.REPRIORITIZE_INSTALLED_APPS, true);
        ShowInstalledApps = values.GetValue(Keys.SHOW_INSTALLED_APPS, false);
        AutoScrollingEnabled = values.GetValue(Keys.AUTO_SCROLLING_ENABLED, true);
        SuppressExitGate = values.GetValue(Keys.SUPPRESS_EXIT_GATE, true);
        DestroyCrossPromoOnDisable = values.GetValue(Keys.DESTROY_CROSS_PROMO_ON_DISABLE, true);
        MaskImagePath = values.GetValue(Keys.MASK_IMAGE, "") ?? "";
        HighlightImagePath = values.GetValue(Keys.HIGHLIGHT_IMAGE, "") ?? "";
        m_CycleType = VorelNetworkHubCycle.CycleType(values.GetValue(Keys.CYCLE_TYPE, ""));
        m_Locations = GetLocationEntries(m_Locations, values.GetValue<Hashtable>(Keys.LOCATIONS) ?? []);
        ReadApps((values[Keys.APP_DETAILS] as ArrayList ?? []).OfType<string>(), values.GetValue(Keys.MAX_NB_ICON_TO_SHOW, 0));
    }

    /// <summary>Keeps the counters of locations that already exist.</summary>
    public static OrderedDictionary<string, CrossPromoLocation> GetLocationEntries(IReadOnlyDictionary<string, CrossPromoLocation> locations,
        Hashtable hashtable)
    {
        ArgumentNullException.ThrowIfNull(hashtable);
        OrderedDictionary<string, CrossPromoLocation> result = [];
        foreach (DictionaryEntry it in hashtable)
        {
            if (it is not { Key: string name, Value: Hashtable table }) continue;
            var location = result[name] = new(table);
            if (locations.TryGetValue(name, out var old))
                (location.CurrentCountTrayStartedOpen, location.CurrentCountTrayWasAvailable) = (old.CurrentCountTrayStartedOpen, old.CurrentCountTrayWasAvailable);
        }
        return result;
    }

    void ReadApps(IEnumerable<string> codes, int max)
    {
        List<string> apps = [.. codes.Distinct().Where(it => (ShowInstalledApps || !AppFilter.IsAppInstalled(it))
            && VorelNetworkDistributionUtility.IsAppAvailable(it)
            && VorelNetworkCreativesConfiguration.GetAppMetadata(it) != null)];
        if (max != 0) apps = [.. apps.Take(max)];
        if (ReprioritizeInstalledApps) apps = [.. apps.OrderBy(AppFilter.IsAppInstalled)];
        m_AppDetails.Clear();
        foreach (string app in FilterAppsByCycleType(apps)) m_AppDetails[app] = new(app);
    }

    // Rotates the list, so that another game comes first.
    List<string> FilterAppsByCycleType(List<string> apps)
    {
        if (apps.Count == 0) return apps;
        m_AppIndex = m_CycleType switch
        {
            VorelNetworkHubCycle.eType.ResumeCycle => SaveManager.Instance.Load(Keys.APP_POSITION_SAVE_KEY, m_AppIndex),
            VorelNetworkHubCycle.eType.SessionCycle => (m_AppIndex + (isFirstRead ? 1 : 0)) % apps.Count,
            _ => 0,
        };
        isFirstRead = false;
        if (m_AppIndex < 0 || m_AppIndex >= apps.Count) m_AppIndex = 0;
        return [.. apps.Skip(m_AppIndex), .. apps.Take(m_AppIndex)];
    }

    public void SaveAppCycleSettings()
    {
        if (m_CycleType == VorelNetworkHubCycle.eType.ResumeCycle)
            m_AppIndex = m_AppDetails.Count == 0 ? m_AppIndex + 1 : (m_AppIndex + 1) % m_AppDetails.Count;
        SaveManager.Instance.Save(Keys.APP_POSITION_SAVE_KEY, m_AppIndex, true);
    }

    public List<string> GetRemoteTextureUris()
    {
        List<string> uris = [];
        foreach (var app in m_AppDetails.Values) VorelNetwork.UriExtensions.BuildAssetUri(app.AppMetadata?.IconURIInfo, uris);
        foreach (string path in (string[])[MaskImagePath, HighlightImagePath])
            if (path != "" && VorelNetwork.UriExtensions.BuildAssetUri(path) is { Length: > 0 } uri) uris.Add(uri);
        return uris;
    }
}
