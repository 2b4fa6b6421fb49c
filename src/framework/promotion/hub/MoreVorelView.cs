using Vorel.Downloads.Requests;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Patterns.Observer;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>One section of a hub page: loads its creative, builds its layout and forwards taps.</summary>
public abstract class MoreVorelView : SubjectObserver
{
    public const int INITIAL_APP_INDEX = 0;

    protected static readonly List<string> m_BannerItems = [];
    static MoreVorelView() => Statics.OnReset(() =>
    {
        m_BannerItems.Clear();
        LastDownloadRequest = null;
    });

    protected VorelNetworkHubAdService.CachedAd? m_CachedAd;

    public event Action<UIIcon.IconMetadata?>? ButtonTapped;
    public event Action? OnCachedAdSuccess, OnCachedAdFailed, ClearCache;

    /// <summary>The last image that was really downloaded, not taken from the cache.</summary>
    public static CachedDownloadRequest? LastDownloadRequest { get; protected set; }
    public VorelNetworkHubAdService.CachedAd? CachedAdvertisement => m_CachedAd;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_BannerItems.Clear();
        Release();
    }

    /// <summary>Also called for pages that were never shown, because their OnDestroyed never runs.</summary>
    public virtual void Release()
    {
        ButtonTapped = null;
        OnCachedAdSuccess = OnCachedAdFailed = ClearCache = null;
    }

    public virtual void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd) { }
    public virtual void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd) => m_CachedAd = cachedAd;
    public virtual float CloseButtonTimer() => 0;
    public virtual bool ShouldTurnOffInGameCameras() => false;
    public virtual bool ShouldTurnOffVorelBranding() => false;
    public virtual bool ShouldCheckForAspect() => true;
    protected virtual void OnButtonClicked(UIIcon.IconMetadata? metadata) => ButtonTapped?.Invoke(metadata);

    protected virtual void SetDownloadButtonStatus(Node downloadButton)
    {
        if (string.IsNullOrEmpty(m_CachedAd?.App?.StoreKey)) downloadButton.Active = false;
    }

    protected void CacheSuccess() => OnCachedAdSuccess?.Invoke();
    protected void CacheFailed() => OnCachedAdFailed?.Invoke();
    protected void NoMoreAppsToCache() => ClearCache?.Invoke();

    /// <summary>Picks one of the game's icons at random and loads it from the cache.</summary>
    protected static (string uri, Texture? texture) PickIcon(VorelNetworkCreativesConfiguration.AppMetadata game)
    {
        VorelNetworkCreativesConfiguration.AppMetadata.SetWeightSelectedURI(game.IconURIInfo);
        string address = UriExtensions.BuildAssetUri(game.IconURI);
        return (game.IconURI, address == "" ? null : CrossPromotionService.Media?.GetTextureForUri(address));
    }
}
