using Engine.Canvases;
using Vorel.Advertising;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Flow;
using Vorel.Patterns.Observer;

namespace Vorel.VorelNetwork.Hub.Services;

public class MoreVorelImagePopupView : MoreVorelPopupView
{
    [Stored] public Image? m_StaticImage;
    [Stored] public Control? m_ImageTapableButton;

    protected override TappableHubAsset.eType Kind => TappableHubAsset.eType.Img;
    protected override Control? TapableButton => m_ImageTapableButton;
    protected override ConfigURIs? GetCreatives(VorelNetworkCreativesConfiguration.AppMetadata game) => game.ImageURIInfo;

    /// <summary>Reuses a texture that is already loaded when the page is built a second time.</summary>
    protected override void OnCreativeDownloaded(CachedDownloadRequest request)
    {
        string path = request.LocalUri.LocalPath;
        if (m_CachedAd!.Image is { } old && old.Path == path && old.Texture.Exists) return;
        m_CachedAd.Image = new(path, CrossPromotionService.Media!.LoadTexture(path), true);
    }

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        base.CreateLayout(cachedAd);
        if (cachedAd.Image is { } image) m_StaticImage?.Sprite = GraphicExtensions.SpriteFromTexture(image.Texture);
    }
}

public sealed class MoreVorelPortraitImagePopupView : MoreVorelImagePopupView
{
    public const float CONTENT_SCREEN_OFF_POSITION = -308;
    [Stored] public UIContentContainer? m_UIContentContainer;

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        SetUpPortraitLayout(CONTENT_SCREEN_OFF_POSITION);
        base.CreateLayout(cachedAd);
    }
}

/// <summary>Pauses the video while something covers it.</summary>
public class MoreVorelVideoPopupView : MoreVorelPopupView
{
    [Stored] public VorelNetworkVideoPlayer m_VideoPlayer = null!;
    [Stored] public Control? m_VideoTapableButton;
    View? observedView;

    protected override TappableHubAsset.eType Kind => TappableHubAsset.eType.Vid;
    protected override Control? TapableButton => m_VideoTapableButton;
    protected override ConfigURIs? GetCreatives(VorelNetworkCreativesConfiguration.AppMetadata game) => game.VideoURIInfo;
    public override bool ShouldTurnOffInGameCameras() => true;
    public override bool ShouldTurnOffVorelBranding() => true;          // the video covers the whole card, also the header's place

    bool IsReward => m_CachedAd?.AdEntry.AdType() == AdConfig.AdType.Reward;

    /// <summary>Only the game's own videos can be played: the engine animates them itself. Better no page than an empty one.</summary>
    protected override void Fetch(ContentProvider contentProvider, string address)
    {
        if (HouseNetwork.GetBuiltInVideo(address) is not { } video)
        {
            OnDownloadFailed();
            return;
        }
        m_CachedAd!.Video = new(address, video, true);
        CacheSuccess();
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        observedView = FlowManager.Current?.CurrentView;
        observedView?.RegisterObserver(this);
        if (VorelNetworkService.Distributer is { } distributor) distributor.StoreViewOpened += OnStoreViewOpened;
    }

    public override void Release()
    {
        base.Release();
        observedView?.UnregisterObserver(this);
        if (VorelNetworkService.Distributer is { } distributor) distributor.StoreViewOpened -= OnStoreViewOpened;
        VorelNetworkHubAdService.OnAgeGateSuccess -= Resume;
        VorelNetworkHubAdService.OnAgeGateClosed -= Resume;
    }

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        VorelNetworkHubAdService.OnAgeGateSuccess += Resume;               // while the browser has the focus, the whole game waits anyway
        VorelNetworkHubAdService.OnAgeGateClosed += Resume;
        if (cachedAd.App == null || cachedAd.CurrentServingRequest == null) return;
        base.CreateLayout(cachedAd);
        m_VideoPlayer.Ended += NoMoreAppsToCache;
        m_VideoPlayer.ShowVideoAd(cachedAd, loops: !IsReward);
        if (!IsReward) return;
        m_DownloadButton?.Active = false;
        TapableButton?.Enabled = false;
    }

    /// <summary>Ignores taps during a rewarded video: a child who touches the horse in it would lose the reward.</summary>
    protected override void OnButtonClicked(UIIcon.IconMetadata? metadata)
    {
        if (!IsReward) base.OnButtonClicked(metadata);
    }

    void Pause() => m_VideoPlayer.Player.Pause();

    void Resume()
    {
        if (m_VideoPlayer.Player.IsPaused) m_VideoPlayer.Player.Play();
    }

    void OnStoreViewOpened(bool isOpening)
    {
        if (isOpening) Pause();
        else Resume();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is View { State: ViewStateId.FocusLost }) Pause();
    }
}

public sealed class MoreVorelVideoTriggerView : MoreVorelVideoPopupView
{
    public override float CloseButtonTimer() => m_CachedAd?.AdEntry.CloseButtonTimer ?? 0;
}

public sealed class MoreVorelPortraitVideoView : MoreVorelVideoPopupView
{
    public const float CONTENT_SCREEN_OFF_POSITION = -268;
    [Stored] public UIContentContainer? m_UIContentContainer;

    public override float CloseButtonTimer() => m_CachedAd?.AdEntry.CloseButtonTimer ?? 0;

    public override void CreateLayout(VorelNetworkHubAdService.CachedAd cachedAd)
    {
        SetUpPortraitLayout(CONTENT_SCREEN_OFF_POSITION);
        base.CreateLayout(cachedAd);
    }
}
