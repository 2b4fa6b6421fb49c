using Vorel.Analytics;
using Vorel.VorelNetwork;

namespace Vorel.CrossPromo;

/// <summary>Collects what happened on the landing page and in its tray, and reports it in three events.</summary>
public static class DrawerUserActivity
{
    public const string EntryPoint = "entry_point", NbIconsTapped = "nb_icons_tapped",
        ListIconsTapped = "list_icons_tapped", ListIconsTappedDetails = "list_icons_tapped_details",
        CampaignName = "campaign_name", NbIconsTappedOwned = "nb_icons_tapped_owned",
        Duration = "duration", CloseReason = "close_reason", DrawerDisplayed = "drawer_displayed",
        ConnectionStatus = "connection_status", ConnectionType = "connection_type", AppName = "app_name", WIFI = "wifi", ONLINE = "online", UNKNOWN = "Unknown",
        AppNameDetails = "app_name_details", NbIconsDisplayed = "nb_icons_displayed", ListIconsDisplayed = "list_icons_displayed", AppPosition = "app_position",
        AppCurrentlyInstalled = "app_currently_installed", ListAppsOwned = "list_apps_owned",
        NbAppsOwned = "nb_apps_owned", EarlyConceptResponse = "early_concept_response",
        POSITION_GAME_TAPPED = "position_game_tapped", NO_TAP = "NoTap",
        NO_APPS = "NoApps", NO_CONNECTION = "No Connection", CELLULAR = "cellular", OFFLINE = "offline";

    static readonly Dictionary<string, string> m_DrawerTelemetry = [], m_EventProperties = [];
    static readonly OrderedDictionary<string, string> m_IconsTapped = [];
    static readonly List<string> m_CampaignTokens = [], m_DrawerAppsTappedPosition = [];

    static DrawerUserActivity() => Statics.OnReset(Clear);

    static void Clear()
    {
        m_DrawerTelemetry.Clear();
        m_EventProperties.Clear();
        m_IconsTapped.Clear();
        m_CampaignTokens.Clear();
        m_DrawerAppsTappedPosition.Clear();
    }

    public static void AddTelemetry(string key, string value) => m_DrawerTelemetry[key] = value;

    public static void AddProperty(string key)
    {
        if (m_DrawerTelemetry.TryGetValue(key, out string? value)) m_EventProperties[key] = value;
    }

    public static void IconTapped(string icon, string filename)
    {
        m_IconsTapped.Clear();
        m_IconsTapped[icon] = filename;
    }

    public static void PromptStore(string campaignToken) => m_CampaignTokens.Add(campaignToken);
    public static void AddDrawerAppTappedPosition(string appPosition) => m_DrawerAppsTappedPosition.Add(appPosition);
    public static string ListOfInstalledApps() => VorelNetworkService.User?.UserTelemetry.ListOfInstalledApps ?? "";
    public static List<string> ListOfAppsOwned(string appsInstalled) => appsInstalled == "" ? [] : [.. appsInstalled.Split(',')];

    static string Text(int value) => value.ToString(CultureInfo.InvariantCulture);
    static string JoinOrDefault(IEnumerable<string> list, string defaultText) => string.Join(',', list) is { Length: > 0 } text ? text : defaultText;

    static void Send(string name, params string[] keys)
    {
        m_EventProperties.Clear();
        foreach (string key in keys) AddProperty(key);
        VorelTelemetry.LogEvent(name, new(m_EventProperties));
        m_EventProperties.Clear();
    }

    static void RecordOwnedApps()
    {
        var owned = ListOfAppsOwned(ListOfInstalledApps());
        AddTelemetry(ListAppsOwned, JoinOrDefault(owned, NO_APPS));
        AddTelemetry(NbAppsOwned, Text(owned.Count));
    }

    static void RecordNoneShown()
    {
        AddTelemetry(ListIconsDisplayed, NO_APPS);
        AddTelemetry(NbIconsDisplayed, "0");
    }

    public static void OpenVNDrawer()
    {
        if (!m_DrawerTelemetry.ContainsKey(ListIconsDisplayed)) RecordNoneShown();
        RecordOwnedApps();
        Send("OpenVNDrawer", EntryPoint, ListIconsDisplayed, NbIconsDisplayed, ListAppsOwned, NbAppsOwned);
    }

    public static void OpenVNPromptDrawer()
    {
        string installed = ListOfInstalledApps();
        AddTelemetry(AppCurrentlyInstalled,
            installed != "" && installed.Contains(m_DrawerTelemetry.GetValueOrDefault(AppName, "?"), StringComparison.Ordinal) ? "true" : "false");
        Send("OpenVNPromptDrawer", EntryPoint, AppName, AppNameDetails, AppPosition, ListIconsDisplayed, NbIconsDisplayed, AppCurrentlyInstalled);
    }

    public static void SetDrawerAppsTappedPosition() => AddTelemetry(POSITION_GAME_TAPPED, JoinOrDefault(m_DrawerAppsTappedPosition, NO_TAP));

    public static void AddConnectionInfo()
    {
        var (status, type) = VorelNetworkTelemetry.Connection();
        AddTelemetry(ConnectionStatus, status);
        AddTelemetry(ConnectionType, type);
    }

    public static void CloseVNLandingPage()
    {
        SetDrawerAppsTappedPosition();
        AddTelemetry(NbIconsTapped, Text(m_IconsTapped.Count));
        AddTelemetry(ListIconsTapped, JoinOrDefault(m_IconsTapped.Keys, NO_TAP));
        AddTelemetry(ListIconsTappedDetails, JoinOrDefault(m_IconsTapped.Values, NO_TAP));
        AddTelemetry(CampaignName, JoinOrDefault(m_CampaignTokens, NO_TAP));
        RecordOwnedApps();
        AddTelemetry(NbIconsTappedOwned, Text(ListOfAppsOwned(ListOfInstalledApps()).Count(m_IconsTapped.ContainsKey)));
        foreach (var (key, value) in ((string, string)[])[(CloseReason, "Play"), (EarlyConceptResponse, "N/A"), (Duration, "0"), (DrawerDisplayed, "false")])
            m_DrawerTelemetry.TryAdd(key, value);
        if (!m_DrawerTelemetry.ContainsKey(ListIconsDisplayed) || m_DrawerTelemetry[DrawerDisplayed] == "false") RecordNoneShown();
        AddConnectionInfo();
        Send("CloseLandingPage", EntryPoint, NbIconsTapped, ListIconsDisplayed,
            NbIconsDisplayed, ListAppsOwned, NbAppsOwned, ListIconsTapped, ListIconsTappedDetails, CampaignName,
            NbIconsTappedOwned, Duration, DrawerDisplayed, CloseReason, EarlyConceptResponse, POSITION_GAME_TAPPED, ConnectionStatus, ConnectionType);
        Clear();
    }
}
