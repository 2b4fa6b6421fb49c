using Vorel.Advertising;
using Vorel.VorelNetwork.Hub.Configurations;
using Vorel.VorelNetwork.Hub.Utilities;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>Creates a new hub for each visit and reports its progress.</summary>
public sealed class VorelNetworkHubMoreVorelAdService
{
    public const string LANDSCAPE_PLAYER_PATH = "Prefabs/Hub/Landscape/{0}/VorelNetworkHubMoreVorel",
        PORTRAIT_PLAYER_PATH = "Prefabs/Hub/Portrait/{0}/VorelNetworkHubMoreVorel";

    static VorelNetworkHubLayoutConfiguration? m_Configuration;
    static VorelNetworkHubMoreVorelAdService() => Statics.OnReset(() => m_Configuration = null);

    VorelNetworkHubMoreVorel? m_VorelNetworkHubMoreVorel;
    VorelNetworkHubLayoutConfiguration.Layout? m_CachedLayout;
    Action<AdvertisementServiceStatus>? m_Callback;

    public event Action<UIIcon.IconMetadata?>? ButtonTapped;
    public event Action? AdDismissed;

    public bool MoreVorelIsShowing { get; private set; }
    public static VorelNetworkHubLayoutConfiguration? LayoutConfiguration => m_Configuration;
    public VorelNetworkHubMoreVorel? MoreVorelHub => m_VorelNetworkHubMoreVorel;

    public VorelNetworkHubMoreVorelAdService()
    {
        m_Configuration ??= new();
        new LocalizedHeaderRequest().Init();
    }

    public VorelNetworkHubLayoutConfiguration.Layout GetRandomLayout(AdConfig.AdEntry adEntry, AdConfig.AdType adType) =>
        m_Configuration!.GetRandomLayout(adEntry, adType);

    public void Cache(Action<AdvertisementServiceStatus>? callback, VorelNetworkHubAdService.CachedAd cachedAd)
    {
        SetupHubPopup(cachedAd);
        m_Callback = callback;
        m_CachedLayout ??= cachedAd.Layout;
        MoreVorelHub?.Cache(cachedAd);
    }

    void SetupHubPopup(VorelNetworkHubAdService.CachedAd ad)
    {
        UnLoadPopup();
        bool isPortrait = VorelNetworkHardwareSettings.IsPortrait();
        string path = isPortrait ? PORTRAIT_PLAYER_PATH : LANDSCAPE_PLAYER_PATH;
        string templatePath = ad.AdEntry.AdType() == AdConfig.AdType.HubButton ? FormatPath(VorelNetworkHardwareSettings.PlayerAspect.ToString()) : path;
        var template = Resources.Load<VorelNetworkHubMoreVorel>(templatePath) ?? Resources.Load<VorelNetworkHubMoreVorel>(FormatPath(isPortrait ? "_3x4" : "_4x3"));
        if (template == null)
        {
            Log.Error("No template for the hub.");
            return;
        }
        var hub = m_VorelNetworkHubMoreVorel = EngineObject.Copy(template);
        hub.OnAdCacheSucceeded += OnAdCacheSucceeded;
        hub.OnAdCacheFailed += OnAdCacheFailed;
        hub.OnAdDismissed += OnAdDismissed;
        hub.OnAdDisplayed += OnAdDisplayed;
        hub.OnDownloadTapped += OnDownloadTapped;

        string FormatPath(string aspect) => string.Format(CultureInfo.InvariantCulture, path, aspect);
    }

    void UnLoadPopup()
    {
        if (m_VorelNetworkHubMoreVorel is { } hub)
        {
            hub.OnAdCacheSucceeded -= OnAdCacheSucceeded;
            hub.OnAdCacheFailed -= OnAdCacheFailed;
            hub.OnAdDismissed -= OnAdDismissed;
            hub.OnAdDisplayed -= OnAdDisplayed;
            hub.OnDownloadTapped -= OnDownloadTapped;
            hub.CleanUpViews();                                 // pages that were never shown get no OnDestroyed
            EngineObject.Destroy(hub.Node);
        }
        m_VorelNetworkHubMoreVorel = null;
    }

    public void Show(Action<AdvertisementServiceStatus>? callback, VorelNetworkHubAdService.CachedAd cachedAd)
    {
        m_Callback = callback;
        MoreVorelHub?.Show(cachedAd);
    }

    public bool IsCached(VorelNetworkHubAdService.CachedAd cachedAd) => m_CachedLayout != null && MoreVorelHub?.IsCached(cachedAd) == true;
    public void EnableTouches() => MoreVorelHub?.EnableTouches();
    public void DisableTouches() => MoreVorelHub?.DisableTouches();

    void OnAdCacheSucceeded() => m_Callback?.Invoke(AdvertisementServiceStatus.AdCacheSucess);

    // An incomplete page must not count as ready.
    void OnAdCacheFailed()
    {
        m_CachedLayout = null;
        UnLoadPopup();
        m_Callback?.Invoke(AdvertisementServiceStatus.AdCacheFailed);
    }

    void OnAdDisplayed()
    {
        MoreVorelIsShowing = true;
        m_Callback?.Invoke(AdvertisementServiceStatus.AdDisplayed);
    }

    void OnAdDismissed()
    {
        MoreVorelIsShowing = false;
        m_CachedLayout = null;
        AdDismissed?.Invoke();
        UnLoadPopup();
    }

    void OnDownloadTapped(UIIcon.IconMetadata? metadata)
    {
        DisableTouches();
        ButtonTapped?.Invoke(metadata);
    }
}
