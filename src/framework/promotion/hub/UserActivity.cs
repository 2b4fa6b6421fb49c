using Vorel.Analytics;
using Vorel.Downloads.Requests;

namespace Vorel.VorelNetwork;

/// <summary>Collects what happened during one visit to the hub and reports it in one event at the end.</summary>
public static class UserActivity
{
    public const string OpenReason = "open_reason", IconButtonTapped = "icon_button_tapped",
        EntryPoint = "entry_point", EntryPointDetails = "entry_point_details",
        NbIconsDisplayed = "nb_icons_displayed", HubType = "hub_type",
        CloseReason = "close_reason", TotalDuration = "total_duration", NBDownloadTapped = "nb_download_tapped",
        ListGamesDisplayed = "list_games_displayed", ListCreativesDisplayed = "list_creatives_displayed", ListDownloadTapped = "list_download_tapped",
        ListCreativeTapped = "list_creatives_tapped", NBIconsTappedOwned = "nb_icons_tapped_owned",
        ConnectionStatus = "connection_status", ConnectionType = "connection_type",
        AppName = "app_name", AppPosition = "app_postion", VideoSkippedTime = "video_skipped_after",
        StoreActionType = "cross_promo_type", ButtonAnimation = "button_animation",
        CampaignName = "campaign_name", CreativeFormat = "creative_format",
        POSITION_NUMBER_SESSION = "position_number_session", POSITION_GAME_TAPPED = "position_game_tapped",
        LoadedFromCache = "loaded_from_cache", ResponseTime = "response_time",
        DownloadTime = "download_time", KBTransferred = "KB_size", KBps = "KB_speed", ServingInfo = "serving_info";
    const string Unknown = "Unknown", NoTap = "NoTap";

    static readonly Dictionary<string, string> m_HubTelemetry = [];
    static readonly OrderedDictionary<string, string> m_CreativesDisplayed = [], m_CreativesTapped = [];
    static readonly List<string> m_CampaignTokens = [], m_HubButtonAppsTappedPosition = [];
    static int m_SessionInterstitialCount;

    static UserActivity() => Statics.OnReset(() =>
    {
        m_SessionInterstitialCount = 0;
        Clear();
    });

    static void Clear()
    {
        m_HubTelemetry.Clear();
        m_CreativesDisplayed.Clear();
        m_CreativesTapped.Clear();
        m_CampaignTokens.Clear();
        m_HubButtonAppsTappedPosition.Clear();
    }

    static string Text(IFormattable value) => value.ToString(null, CultureInfo.InvariantCulture);
    static string JoinOrDefault(IEnumerable<string> list, string otherwise) => string.Join(',', list) is { Length: > 0 } text ? text : otherwise;

    public static void AddToHubTelemery(string key, string value) => m_HubTelemetry[key] = value;
    public static string GetValueForKey(string key) => m_HubTelemetry.GetValueOrDefault(key, Unknown);
    public static void PromptStore(string campaignToken) => m_CampaignTokens.Add(campaignToken);
    public static void AddHubButtonAppTappedPosition(string appPosition) => m_HubButtonAppsTappedPosition.Add(appPosition);
    public static string GetCurrentSessionInterstitialCount() => Text(m_SessionInterstitialCount);
    public static string ListOfInstalledApps() => VorelNetworkService.User?.UserTelemetry.ListOfInstalledApps ?? "";

    public static void CreativesDisplayed(string creativeName, string assetName, bool clearCreativesList)
    {
        if (clearCreativesList) m_CreativesDisplayed.Clear();
        m_CreativesDisplayed[creativeName] = assetName;
    }

    public static void CreativesTapped(string iconName, string assetName)
    {
        m_CreativesTapped.Clear();
        m_CreativesTapped[iconName] = assetName;
    }

    public static void SetCDNAnalytics(CachedDownloadRequest? request)
    {
        m_HubTelemetry[KBTransferred] = request == null ? "0" : Text(request.KBsDownloaded);
        m_HubTelemetry[KBps] = request == null ? "0" : Text(request.DataTransferSpeed);
        m_HubTelemetry[DownloadTime] = request == null ? "0" : Text(request.DownloadTime);
        m_HubTelemetry[ServingInfo] = request == null ? "Local" : request.SeverInfo;
        m_HubTelemetry[ResponseTime] = request == null ? "0" : Text(request.ResponseTime);
        m_HubTelemetry[LoadedFromCache] = (request?.LoadedFromCache ?? true).ToString();
    }

    // File names consist of game, kind, format and extension; the first two identify the creative. Also records the format.
    static string RemoveCreativeFormat(IEnumerable<string> creatives)
    {
        List<string> names = [];
        foreach (string creative in creatives)
        {
            List<string> parts = [.. creative.Split('_', '.')];
            if (parts.Count < 4) continue;
            string extension = parts[^1], format = parts[^2];
            if (extension != "" && format != "")
            {
                parts.Remove(extension);
                parts.Remove(format);
            }
            names.Add(string.Join('_', parts));
            m_HubTelemetry[CreativeFormat] = $"{format}.{extension}";
        }
        return string.Join(',', names);
    }

    static void UpdateTotals(bool withoutFormat)
    {
        m_HubTelemetry[ListDownloadTapped] = JoinOrDefault(m_CreativesTapped.Keys, NoTap);
        m_HubTelemetry[NBIconsTappedOwned] = Text(ListOfInstalledApps().Split(',').Count(m_CreativesTapped.ContainsKey));
        m_HubTelemetry[NbIconsDisplayed] = Text(m_CreativesDisplayed.Count);
        m_HubTelemetry[ListGamesDisplayed] = JoinOrDefault(m_CreativesDisplayed.Keys, Unknown);
        m_HubTelemetry[ListCreativesDisplayed] = m_CreativesDisplayed.Count == 0
            ? Unknown : withoutFormat ? RemoveCreativeFormat(m_CreativesDisplayed.Values) : JoinOrDefault(m_CreativesDisplayed.Values, Unknown);
        m_HubTelemetry[ListCreativeTapped] = m_CreativesTapped.Count == 0
            ? NoTap : withoutFormat ? RemoveCreativeFormat(m_CreativesTapped.Values) : JoinOrDefault(m_CreativesTapped.Values, NoTap);
    }

    static void AddCloseParameters()
    {
        m_HubTelemetry[CampaignName] = JoinOrDefault(m_CampaignTokens, NoTap);
        m_HubTelemetry.TryAdd(CloseReason, "Play");
    }

    static void Send(string name, params string[] keys) => VorelTelemetry.LogEvent(name, keys.ToDictionary(key => key, GetValueForKey));

    public static void OpenHub()
    {
        m_HubTelemetry[NbIconsDisplayed] = Text(m_CreativesDisplayed.Count);
        Send("OpenHub", OpenReason, IconButtonTapped, ButtonAnimation, NbIconsDisplayed, EntryPoint, EntryPointDetails, HubType);
    }

    public static void OpenInterstitial()
    {
        m_SessionInterstitialCount++;
        m_HubTelemetry[NbIconsDisplayed] = Text(m_CreativesDisplayed.Count);
        Send("OpenInterstitial", OpenReason, IconButtonTapped, NbIconsDisplayed, EntryPoint, EntryPointDetails, HubType);
    }

    public static void CloseInterstitial()
    {
        UpdateTotals(withoutFormat: true);
        AddCloseParameters();
        m_HubTelemetry[POSITION_NUMBER_SESSION] = Text(m_SessionInterstitialCount);
        Send("CloseInterstitial", NBIconsTappedOwned, CreativeFormat, EntryPoint,
            EntryPointDetails, HubType, CloseReason, TotalDuration, NBDownloadTapped, ListGamesDisplayed,
            ListCreativesDisplayed, ListDownloadTapped, ListCreativeTapped, CampaignName, ConnectionStatus, ConnectionType, POSITION_NUMBER_SESSION,
            LoadedFromCache, ResponseTime, DownloadTime, KBTransferred, KBps, ServingInfo);
        Clear();
    }

    public static void CloseHub()
    {
        UpdateTotals(withoutFormat: false);
        AddCloseParameters();
        m_HubTelemetry[POSITION_GAME_TAPPED] = JoinOrDefault(m_HubButtonAppsTappedPosition, NoTap);
        Send("CloseHub", NBIconsTappedOwned, IconButtonTapped, ButtonAnimation,
            EntryPoint, EntryPointDetails, HubType, CloseReason, TotalDuration, NbIconsDisplayed, NBDownloadTapped,
            ListGamesDisplayed, ListCreativesDisplayed, ListDownloadTapped,
            ListCreativeTapped, CampaignName, POSITION_GAME_TAPPED, ConnectionStatus, ConnectionType);
        Clear();
    }

    public static void TapCTAVNHub()
    {
        UpdateTotals(withoutFormat: false);
        Send("TapCTAVNHub", OpenReason, IconButtonTapped, EntryPoint, HubType,
            AppName, AppPosition, ListDownloadTapped, ListCreativesDisplayed, ListCreativeTapped, ListGamesDisplayed,
            NbIconsDisplayed, NBIconsTappedOwned, ButtonAnimation);
    }
}
