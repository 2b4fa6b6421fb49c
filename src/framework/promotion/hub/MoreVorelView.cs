using System.Numerics;
using Engine.Canvases;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Patterns.Observer;

namespace Vorel.VorelNetwork.Hub.Services;

/// One part of a hub's page: gets its creative ready, lays itself out, passes on taps.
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

    /// The last picture that really came over the net.
    public static CachedDownloadRequest? LastDownloadRequest { get; protected set; }
    public VorelNetworkHubAdService.CachedAd? CachedAdvertisement => m_CachedAd;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_BannerItems.Clear();
        LetGo();
    }

    /// Also for pages that were never seen: nobody tells those of their end.
    public virtual void LetGo() => (ButtonTapped, OnCachedAdSuccess, OnCachedAdFailed, ClearCache) = (null, null, null, null);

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

    /// Draws an icon anew and takes it from the cache.
    protected static (string uri, Texture? texture) DrawIcon(VorelNetworkCreativesConfiguration.AppMetadata game)
    {
        VorelNetworkCreativesConfiguration.AppMetadata.SetWeightSelectedURI(game.IconURIInfo);
        string address = UriExtensions.BuildAssetUri(game.IconURI);
        return (game.IconURI, address == "" ? null : CrossPromotionService.Pictures?.GetTextureForUri(address));
    }
}

/// A shelf with the icons of all games.
public sealed class MoreVorelHubIcons : MoreVorelView
{
    public enum eIconSize { SMALL, LARGE }

    [Stored] public UIIcon m_Template = null!;
    [Stored] public Node m_IconsContainer = null!;
    [Stored] public eIconSize m_IconSize;
    public eIconSize IconSize => m_IconSize;

    public override void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CachedAd(cachedAd);
        CacheSuccess();
    }

    /// A game without a picture leaves its number free.
    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        int position = m_BannerItems.Count;
        foreach (string app in cachedAd.CurrentServingRequest?.Apps ?? [])
        {
            if (m_BannerItems.Contains(app) || VorelNetworkCreativesConfiguration.GetAppMetadata(app) is not { IconURIInfo.Creatives.Length: > 0 } game) continue;
            position++;
            var (uri, texture) = DrawIcon(game);
            if (texture == null) continue;
            var icon = Copy(m_Template, m_IconsContainer);
            icon.Node.Active = true;
            icon.ButtonTapped += OnButtonClicked;
            icon.SetupIcon(texture, game.StoreKey, game.AppNameLine1, game.AppNameLine2, game.Name, uri, position);
            UserActivity.CreativesDisplayed(game.Name, uri, false);
            icon.Node.LocalScale = Vector3.One;
        }
    }
}

/// One game, with a large creative: what picture and film have in common.
public abstract class MoreVorelPopupView : MoreVorelView
{
    [Stored] public UIIcon m_UIIcon = null!;
    [Stored] public UILogo? m_AppLogo;
    [Stored] public Node? m_DownloadButton;

    string wanted = "";

    protected abstract TappableHubAsset.eType Kind { get; }
    protected abstract Choice? TapableButton { get; }
    protected abstract ConfigURIs? CreativesOf(VorelNetworkCreativesConfiguration.AppMetadata game);
    protected abstract void TakeCreative(CachedDownloadRequest request, string address);

    string CreativeURI => m_CachedAd?.App is { } game ? CreativesOf(game)?.WeightSelectedURI ?? "" : "";

    public override bool ShouldTurnOffVorelBranding() => m_CachedAd?.App?.HideVorelBranding ?? false;

    public override void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CachedAd(cachedAd);
        if (cachedAd.App is not { } game || CrossPromotionService.Pictures is not { } pictures)
        {
            OnDownloadFailed();
            return;
        }
        VorelNetworkCreativesConfiguration.AppMetadata.SetWeightSelectedURI(CreativesOf(game));
        wanted = CreativeURI == "" ? "" : UriExtensions.BuildAssetUri(CreativeURI);
        if (wanted == "")
        {
            OnDownloadFailed();
            return;
        }
        pictures.DownloadCompleted += OnDownloadCompleted;
        pictures.DownloadFailed += OnDownloadFailed;
        pictures.Download(wanted);
    }

    /// Other pictures come the same way and mean nothing here.
    bool IsOwn(CachedDownloadRequest request) => Uri.TryCreate(wanted, UriKind.Absolute, out var own) && request.RemoteUri == own;

    void OnDownloadCompleted(CachedDownloadRequest request)
    {
        if (!IsOwn(request) || m_CachedAd == null) return;
        StopListening();
        if (!request.LoadedFromCache) LastDownloadRequest = request;
        TakeCreative(request, wanted);
        CacheSuccess();
    }

    void OnDownloadFailed(CachedDownloadRequest request)
    {
        if (!IsOwn(request)) return;
        StopListening();
        OnDownloadFailed();
    }

    /// The next game has its turn another time. A page that is seen already goes.
    void OnDownloadFailed()
    {
        if (m_CachedAd?.CurrentServingRequest is not { } campaign)
        {
            CacheFailed();
            return;
        }
        campaign.SaveAppCyclePosition();
        if (Node.ActiveInTree) NoMoreAppsToCache();
        else CacheFailed();
    }

    void StopListening()
    {
        if (CrossPromotionService.Pictures is not { } pictures) return;
        pictures.DownloadCompleted -= OnDownloadCompleted;
        pictures.DownloadFailed -= OnDownloadFailed;
    }

    public override void LetGo()
    {
        base.LetGo();
        StopListening();
    }

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        if (cachedAd.App is not { } game) return;
        m_UIIcon.ButtonTapped += OnButtonClicked;
        var (uri, texture) = DrawIcon(game);
        m_UIIcon.SetupIcon(texture, game.StoreKey, game.AppNameLine1, game.AppNameLine2, game.Name, uri, 1);
        if (game.Url != "") m_UIIcon.DisableUI();
        cachedAd.CurrentServingRequest?.SaveAppCyclePosition();
        if (TapableButton is { } tapable && m_DownloadButton != null)
        {
            SetDownloadButtonStatus(m_DownloadButton);
            tapable.Enabled = m_DownloadButton.Active || game.Url != "";
            m_UIIcon.ToggleTouch(game.Url != "");
        }
        UserActivity.CreativesDisplayed(game.Name, CreativeURI, Kind == TappableHubAsset.eType.Vid);
    }

    protected override void OnButtonClicked(UIIcon.IconMetadata? metadata)
    {
        if (m_CachedAd?.App is { } game)
        {
            UserActivity.CreativesTapped(game.Name, CreativeURI);
            UserActivity.AddToHubTelemery(UserActivity.StoreActionType, Kind.ToString());
            UserActivity.AddToHubTelemery(UserActivity.AppName, game.Name);
            AgeGateTelemetry.AddProperty(AgeGateTelemetry.CreativeName, CreativeURI);
        }
        base.OnButtonClicked(metadata);
    }

    /// For tall windows.
    protected void Shrink(float height)
    {
        if (Node.Parent?.FindUp<UIContentContainer>() is { } panel)
        {
            panel.AdjustPanelHeight(height);
            panel.AdjustBlurbPosition(height);
        }
        if (m_AppLogo != null) m_AppLogo.ButtonTapped += OnButtonClicked;
    }
}
