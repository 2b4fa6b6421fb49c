using Vorel.Advertising;
using Vorel.Configurations;
using Vorel.Downloads.Requests.Configurations;
using Vorel.VorelNetwork.Hub.Configurations;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>Core of the in-house ad network: preloads images and pages, shows them, and leads from a tap through the age gate to a page.</summary>
public sealed partial class VorelNetworkHubAdService
{
    public const string HUB_BUTTON_LOCATION_NAME = "HubButton";

    public enum eStoreLoading { PRELOAD_STORE, OPEN_PRELOADED_STORE, OPEN_STORE }

    public sealed record sVideo(string Path, Video Content, bool IsReady);
    public sealed record sImage(string Path, Texture Texture, bool IsReady);
    public sealed record sIcon(string Path, Texture Texture, bool IsReady);
    public sealed record sBanner(string Path, Texture Texture, bool IsReady);

    /// <summary>An ad that is being preloaded or shown.</summary>
    public sealed class CachedAd
    {
        public sVideo? Video;
        public sImage? Image;
        public sIcon? Icon;
        public AdConfig.AdEntry AdEntry = AdConfig.AdEntry.Empty;
        public VorelNetworkCreativesConfiguration.AppMetadata? App;
        public UIIcon.IconMetadata? TappedIcon;
        public VorelNetworkHubCampaignConfiguration.LocationEntry? CurrentServingRequest;
        public int NbDownloadTapped;
        public VorelNetworkHubLayoutConfiguration.Layout? Layout;
    }

    static readonly Dictionary<string, object> m_StoreParameters = [];
    static VorelNetworkHubCampaignConfiguration? m_Configuration;
    static CachedAd? m_CachedInterstitialAd, m_CachedHubButtonAd, m_CurrentCachedAd;
    static VorelNetworkHubAgeGate? m_AgeGate;
    static Action? m_OnAgeGateSuccess, m_OnAgeGateClosed;

    static VorelNetworkHubAdService() => Statics.OnReset(() =>
    {
        m_Configuration = null;
        MoreVorelAdService = null;
        m_CachedInterstitialAd = m_CachedHubButtonAd = m_CurrentCachedAd = null;
        m_AgeGate = null;
        OnIntialized = null;
        HubAdStatusUpdated = null;
        m_OnAgeGateSuccess = m_OnAgeGateClosed = null;
        SuppressExitGate = false;
        m_StoreParameters.Clear();
    });

    /// <summary>Raised each time an image has been downloaded.</summary>
    public static event Action? OnIntialized;
    public static event Action<AdvertisementServiceStatus>? HubAdStatusUpdated;
    public static event Action? OnAgeGateSuccess { add => m_OnAgeGateSuccess = m_OnAgeGateSuccess - value + value; remove => m_OnAgeGateSuccess -= value; }
    public static event Action? OnAgeGateClosed { add => m_OnAgeGateClosed = m_OnAgeGateClosed - value + value; remove => m_OnAgeGateClosed -= value; }

    public static VorelNetworkHubCampaignConfiguration? Configuration => m_Configuration;
    public static VorelNetworkHubMoreVorelAdService? MoreVorelAdService { get; private set; }
    public static bool SuppressExitGate { get; set; }

    /// <summary>Creates the hub's pages before the campaigns load, because cached images are reported during that call.</summary>
    public VorelNetworkHubAdService()
    {
        CrossPromotionService.Media?.RequiresCachedAssetCleanup();
        MoreVorelAdService = new();
        if (m_Configuration is { Exists: true }) return;
        m_Configuration = DynamicConfiguration.Create<VorelNetworkHubCampaignConfiguration>();
        m_Configuration.ServerResponseReceived += _ => InitiateCreativesDownload();
        m_Configuration.Load();
    }

    static void InitiateCreativesDownload()
    {
        if (CrossPromotionService.Media is not { } contentProvider || m_Configuration is not { Exists: true }) return;
        List<string> iconUris = [], neededUris = [];
        foreach (string app in m_Configuration.Locations.SelectMany(it => it.Apps).Distinct())
        {
            if (VorelNetworkCreativesConfiguration.GetAppMetadata(app) is not { } game) continue;
            UriExtensions.BuildAssetUri(game.IconURIInfo, iconUris);
            UriExtensions.BuildAssetUri(game.IconURIInfo, neededUris);
            UriExtensions.BuildAssetUri(game.VideoURIInfo, neededUris);
            UriExtensions.BuildAssetUri(game.ImageURIInfo, neededUris);
        }
        foreach (string uri in neededUris) contentProvider.QueueCachedAssetsCleanup(new(VorelNetworkService.Configuration?.BaseUri ?? "") { Uri = uri });
        foreach (string uri in iconUris) contentProvider.Download(uri, () => OnIntialized?.Invoke());
    }

    static void SetCurrentRequest(AdConfig.AdEntry ad, CachedAd cachedAd)
    {
        string location = ad.Location ?? "";
        string name = location.Contains(HUB_BUTTON_LOCATION_NAME, StringComparison.Ordinal) ? HUB_BUTTON_LOCATION_NAME : location;
        cachedAd.CurrentServingRequest = m_Configuration?.Locations.Find(it => it.Locations.Contains(name));
    }

    public static void CacheInterstitialAd(AdConfig.AdEntry adEntry)
    {
        Cache(adEntry, m_CachedInterstitialAd = new());
        if (VorelNetworkHubWrapper.HubTrigger != eHubTrigger.HUB_BUTTON_TAPPED) UserActivity.AddToHubTelemery(UserActivity.ButtonAnimation, "Automatic");
    }

    public static void CacheHubButtonAd(AdConfig.AdEntry adEntry) => Cache(adEntry, m_CachedHubButtonAd = new());

    static void Cache(AdConfig.AdEntry adEntry, CachedAd ad)
    {
        SetCurrentRequest(adEntry, ad);
        if (ad.CurrentServingRequest is not { } campaign || MoreVorelAdService == null) return;
        if (campaign.Apps.Count == 0)
        {
            HubAdStatusUpdated?.Invoke(AdvertisementServiceStatus.AdCacheFailed);
            return;
        }
        ad.App = VorelNetworkCreativesConfiguration.GetAppMetadata(campaign.GetApp());
        ad.AdEntry = adEntry;
        ad.Layout = MoreVorelAdService.GetRandomLayout(adEntry, adEntry.AdType());
        MoreVorelAdService.Cache(HubAdStatusUpdated, ad);
    }

    public static bool IsInterstitialAdCached(AdConfig.AdEntry adEntry) => IsCached(adEntry, ref m_CachedInterstitialAd);
    public static bool IsHubButtonAdCached(AdConfig.AdEntry adEntry) => IsCached(adEntry, ref m_CachedHubButtonAd);

    // Also stores the entry: the location that asked last is the one reported when the ad is shown.
    static bool IsCached(AdConfig.AdEntry adEntry, ref CachedAd? ad)
    {
        bool isReady = false;
        if (ad is { CurrentServingRequest: not null, Layout: { } layout })
        {
            isReady = MoreVorelAdService?.IsCached(ad) == true && VorelNetworkHubLayoutConfiguration.IsValidLayout(layout, adEntry.AdType());
            ad.AdEntry = adEntry;
        }
        if (!isReady) ad = null;
        return isReady;
    }

    public static void PlayInterstitialAd()
    {
        if (m_CachedInterstitialAd is not { } ad || MoreVorelAdService is not { } hub) return;
        RecordLayout(ad);
        hub.Cache(HubAdStatusUpdated, ad);
        hub.ButtonTapped += OnInterstitialAdTapped;
        hub.AdDismissed += OnInterstitialAdDismissed;
        hub.Show(HubAdStatusUpdated, ad);
    }

    public static void PlayHubButtonAd()
    {
        if (m_CachedHubButtonAd is not { } ad || MoreVorelAdService is not { } hub) return;
        RecordLayout(ad);
        hub.ButtonTapped += OnHubButtonAdTapped;
        hub.AdDismissed += OnHubButtonAdDismissed;
        hub.Show(HubAdStatusUpdated, ad);
    }

    static void RecordLayout(CachedAd ad)
    {
        string name = ad.Layout?.Name.ToString() ?? "";
        UserActivity.AddToHubTelemery(UserActivity.HubType, name);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.HubType, name);
    }

    public static bool MoreVorelHubIsShowing() => MoreVorelAdService?.MoreVorelIsShowing ?? false;
    public static void EnabledHubTouches() => MoreVorelAdService?.EnableTouches();
    public static void DisableTouches() => MoreVorelAdService?.DisableTouches();
    public static void OpenExternalURL(string url) => HouseNetwork.Open(url);
}
