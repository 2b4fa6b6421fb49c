using Engine.Canvases;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Requests.Configurations;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>One game with a large creative. Base class of the image and the video version.</summary>
public abstract class MoreVorelPopupView : MoreVorelView
{
    [Stored] public UIIcon m_UIIcon = null!;
    [Stored] public UILogo? m_AppLogo;
    [Stored] public Node? m_DownloadButton;

    string wanted = "";

    protected abstract TappableHubAsset.eType Kind { get; }
    protected abstract Control? TapableButton { get; }
    protected abstract ConfigURIs? GetCreatives(VorelNetworkCreativesConfiguration.AppMetadata game);
    protected virtual void OnCreativeDownloaded(CachedDownloadRequest request) { }

    string CreativeURI => m_CachedAd?.App is { } game ? GetCreatives(game)?.WeightSelectedURI ?? "" : "";

    public override bool ShouldTurnOffVorelBranding() => m_CachedAd?.App?.HideVorelBranding ?? false;

    public override void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CachedAd(cachedAd);
        if (cachedAd.App is not { } game || CrossPromotionService.Media is not { } pictures)
        {
            OnDownloadFailed();
            return;
        }
        VorelNetworkCreativesConfiguration.AppMetadata.SetWeightSelectedURI(GetCreatives(game));
        wanted = CreativeURI == "" ? "" : UriExtensions.BuildAssetUri(CreativeURI);
        if (wanted == "")
        {
            OnDownloadFailed();
            return;
        }
        Fetch(pictures, wanted);
    }

    protected virtual void Fetch(ContentProvider pictures, string address)
    {
        pictures.DownloadCompleted += OnDownloadCompleted;
        pictures.DownloadFailed += OnDownloadFailed;
        pictures.Download(address);
    }

    // The event is raised for other downloads, too.
    bool IsOwn(CachedDownloadRequest request) => Uri.TryCreate(wanted, UriKind.Absolute, out var own) && request.RemoteUri == own;

    void OnDownloadCompleted(CachedDownloadRequest request)
    {
        if (!IsOwn(request) || m_CachedAd == null) return;
        StopListening();
        if (!request.LoadedFromCache) LastDownloadRequest = request;
        OnCreativeDownloaded(request);
        CacheSuccess();
    }

    void OnDownloadFailed(CachedDownloadRequest request)
    {
        if (!IsOwn(request)) return;
        StopListening();
        OnDownloadFailed();
    }

    // The next request gets the next game. Closes the page if it is already visible.
    protected void OnDownloadFailed()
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
        if (CrossPromotionService.Media is not { } pictures) return;
        pictures.DownloadCompleted -= OnDownloadCompleted;
        pictures.DownloadFailed -= OnDownloadFailed;
    }

    public override void Release()
    {
        base.Release();
        StopListening();
    }

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        if (cachedAd.App is not { } game) return;
        m_UIIcon.ButtonTapped += OnButtonClicked;
        var (uri, texture) = PickIcon(game);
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

    /// <summary>Resizes the panel and makes the logo tappable.</summary>
    protected void AdjustHeight(float height)
    {
        if (Node.Parent?.FindUp<UIContentContainer>() is { } panel)
        {
            panel.AdjustPanelHeight(height);
            panel.AdjustBlurbPosition(height);
        }
        m_AppLogo?.ButtonTapped += OnButtonClicked;
    }
}
