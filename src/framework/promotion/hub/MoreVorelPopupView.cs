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

    string creativeAddress = "";

    protected abstract TappableHubAsset.eType Kind { get; }
    protected abstract Control? TapableButton { get; }
    protected abstract ConfigURIs? GetCreatives(VorelNetworkCreativesConfiguration.AppMetadata game);
    protected virtual void OnCreativeDownloaded(CachedDownloadRequest request) { }

    string CreativeURI => m_CachedAd?.App is { } game ? GetCreatives(game)?.WeightSelectedURI ?? "" : "";

    public override bool ShouldTurnOffVorelBranding() => m_CachedAd?.App?.HideVorelBranding ?? false;

    public override void CachedAd(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CachedAd(cachedAd);
        if (cachedAd.App is not { } game || CrossPromotionService.Media is not { } contentProvider)
        {
            OnDownloadFailed();
            return;
        }
        VorelNetworkCreativesConfiguration.AppMetadata.SetWeightSelectedURI(GetCreatives(game));
        creativeAddress = CreativeURI == "" ? "" : UriExtensions.BuildAssetUri(CreativeURI);
        if (creativeAddress == "")
        {
            OnDownloadFailed();
            return;
        }
        Fetch(contentProvider, creativeAddress);
    }

    protected virtual void Fetch(ContentProvider contentProvider, string address)
    {
        contentProvider.DownloadCompleted += OnDownloadCompleted;
        contentProvider.DownloadFailed += OnDownloadFailed;
        contentProvider.Download(address);
    }

    // The event is raised for other downloads, too.
    bool IsOwn(CachedDownloadRequest request) => Uri.TryCreate(creativeAddress, UriKind.Absolute, out var creativeUri) && request.RemoteUri == creativeUri;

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
        if (CrossPromotionService.Media is not { } contentProvider) return;
        contentProvider.DownloadCompleted -= OnDownloadCompleted;
        contentProvider.DownloadFailed -= OnDownloadFailed;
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
    protected void SetUpPortraitLayout(float heightChange)
    {
        if (Node.Parent?.FindUp<UIContentContainer>() is { } panel)
        {
            panel.AdjustPanelHeight(heightChange);
            panel.AdjustBlurbPosition(heightChange);
        }
        m_AppLogo?.ButtonTapped += OnButtonClicked;
    }
}
