using Vorel.Advertising;
using Vorel.AgeGates;
using Vorel.Cameras;
using Vorel.Downloads.Requests;
using Vorel.Flow;
using Vorel.Networking;
using Vorel.VorelNetwork.Hub.Button;
using Vorel.VorelNetwork.Hub.Services;
using Vorel.VorelNetwork.Hub.Utilities;

namespace Vorel.VorelNetwork.Hub;

/// <summary>Passes a request to the hub and reports its status back.</summary>
public sealed class VorelNetworkHubAdHandler : AdHandler
{
    /// <summary>Watching a rewarded creative for this long earns the reward.</summary>
    public const float RewardSeconds = 5;

    double displayedAt = double.MaxValue;

    protected override void OnEnabled() => VorelNetworkHubAdService.HubAdStatusUpdated += OnAdStatusReceived;
    protected override void OnDisabled() => VorelNetworkHubAdService.HubAdStatusUpdated -= OnAdStatusReceived;
    protected override void LoadInterstitialAd(string id) => VorelNetworkHubAdService.CacheInterstitialAd(m_AdBeingProcessed);
    protected override void LoadVideoAd(string id) => VorelNetworkHubAdService.CacheInterstitialAd(m_AdBeingProcessed);
    protected override void LoadRewardedAd(string id) => VorelNetworkHubAdService.CacheInterstitialAd(m_AdBeingProcessed);
    protected override void LoadHubButtonAd(string id) => VorelNetworkHubAdService.CacheHubButtonAd(m_AdBeingProcessed);

    protected override void CallService()
    {
        base.CallService();
        if (m_AdType == AdConfig.AdType.HubButton)
        {
            if (VorelNetworkHubButtonManager.Current is { IsHubStillWanted: false })
            {
                AdShowFailed(AdRewardInfo.RewardResult.None);
                return;
            }
            UserActivity.AddToHubTelemery(UserActivity.OpenReason, "Player");
            VorelNetworkHubAdService.PlayHubButtonAd();
            return;
        }
        VorelNetworkHubWrapper.HubTrigger = eHubTrigger.AUTOMATIC;
        UserActivity.AddToHubTelemery(UserActivity.OpenReason, "Automatic");
        UserActivity.AddToHubTelemery(UserActivity.IconButtonTapped, "Automatic");
        VorelNetworkHubAdService.PlayInterstitialAd();
    }

    protected override void OnCallbackReceived(AdStatusListener? listener)
    {
        base.OnCallbackReceived(listener);
        if (listener?.Status != AdvertisementServiceStatus.AdCacheTimedOut) return;
        if (m_AdType == AdConfig.AdType.HubButton) VorelNetworkHubAdService.ClearHubButtonAdCache();
        else VorelNetworkHubAdService.ClearInterstitialAdCache();
    }

    bool IsHubButton => m_AdBeingProcessed.AdType() == AdConfig.AdType.HubButton;

    void OnAdStatusReceived(AdvertisementServiceStatus status)
    {
        if (status == AdvertisementServiceStatus.AdDisplayed) OnDisplayed();
        else if (status == AdvertisementServiceStatus.AdDismissed) OnDismissed();
        else if (status == AdvertisementServiceStatus.AdCacheSucess) CacheSuccess("");
        else if (status == AdvertisementServiceStatus.AdCacheFailed) CacheFailed("");
        else if (status == AdvertisementServiceStatus.AdClickedByUser) m_Listener.SendServiceStatus(status);
    }

    void OnDisplayed()
    {
        displayedAt = Time.WallClock;
        RecordEntryPoint(m_AdBeingProcessed);
        PauseAudio();
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayed);
        if (IsHubButton) UserActivity.OpenHub();
        else
        {
            UserActivity.OpenInterstitial();
            AgeGateTelemetry.AddProperty(AgeGateTelemetry.ParentPositionNumber, UserActivity.GetCurrentSessionInterstitialCount());
        }
    }

    static void RecordEntryPoint(AdConfig.AdEntry entry)
    {
        var (point, details) = GetEntryPoint(entry);
        UserActivity.AddToHubTelemery(UserActivity.EntryPoint, point);
        UserActivity.AddToHubTelemery(UserActivity.EntryPointDetails, details);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPoint, point);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPointDetails, details);
    }

    internal static (string point, string details) GetEntryPoint(AdConfig.AdEntry entry) =>
        (entry.EntryPoint ?? "", (entry.Location ?? "").Replace(AdWrapper.HubButtonLocation, "", StringComparison.Ordinal));

    void OnDismissed()
    {
        UnPauseAudio();
        var reachability = VorelInternetReachability.Instance;
        UserActivity.AddToHubTelemery(UserActivity.ConnectionStatus, reachability.IsInternetReachable ? "online" : "offline");
        UserActivity.AddToHubTelemery(UserActivity.ConnectionType, reachability.NetworkReachability == 2 ? "wifi" : "cellular");
        UserActivity.AddToHubTelemery(UserActivity.TotalDuration, GetAdDuration().ToString(CultureInfo.InvariantCulture));
        if (IsHubButton) UserActivity.CloseHub();
        else UserActivity.CloseInterstitial();
        AgeGateTelemetry.ClearAgeGateTelemetry();

        if (m_AdBeingProcessed.AdType() != AdConfig.AdType.Reward) AdShowSuccess(AdRewardInfo.RewardResult.None);
        else if (Time.WallClock - displayedAt >= RewardSeconds) AdShowSuccess(AdRewardInfo.RewardResult.RewardSucces);
        else AdShowFailed(AdRewardInfo.RewardResult.RewardFailed);
    }
}

/// <summary>The age gate between a tap on another game and its store page.</summary>
public sealed class VorelNetworkHubAgeGate
{
    public const string VorelNetworkHubLayer = VorelNetworkHubInitializer.HUB_LAYER_NAME;

    readonly DurationTracker m_DurationTracker = new();
    Action? _backButtonAction;
    bool isOpen;

    public void Show(VorelNetworkHubAdService.CachedAd cachedAd, Action<AgeGateChallengeResult> onClosed, Texture icon, string appTitle)
    {
        isOpen = true;
        var (point, details) = VorelNetworkHubAdHandler.GetEntryPoint(cachedAd.AdEntry);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPoint, point);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPointDetails, details);
        var gate = new AgeGateBuilder { ChallengeType = AgeGateChallengeType.ExitShapeImage };
        gate.ChallengeParameters["IMAGE_SHAPE_GATE"] = icon;
        gate.ChallengeParameters["APP_NAME"] = appTitle;
        if (cachedAd.App?.Url is { Length: > 0 }) gate.ChallengeParameters["EXTERNAL_URL"] = true;
        if (!VorelNetworkHardwareSettings.IsPortrait()) gate.ChallengeParameters["ChangeToLayer"] = VorelNetworkHubLayer;
        gate.Opened += OnOpened;
        gate.Closed += onClosed;
        gate.Closed += OnClosed;
        AgeGateTelemetry.OpenExitGate();
        m_DurationTracker.Begin();
        gate.ShowAgeGate();
        _backButtonAction = FlowManager.Current?.OverrideBackButton(Close);
    }

    void OnOpened() => SetHubCameraEnabled(false);

    // For the back key. The gate then reports its result to OnClosed.
    void Close() => FlowManager.Current?.TriggerAction(AgeGateView.FlowActionKeys.Close);

    // In portrait windows the gate is not on the hub's layer, so the hub's camera must not draw over it. The window may change before the gate closes.
    static void SetHubCameraEnabled(bool isEnabled)
    {
        if ((!isEnabled && !VorelNetworkHardwareSettings.IsPortrait()) || CameraManager.Current is not { } cameras) return;
        if (!cameras.RegisteredKeys.Contains(VorelNetworkHubMoreVorel.HUB_CAMERA_NAME)
            && VorelNetworkHubAdService.MoreVorelAdService?.MoreVorelHub?.HubCamera is { } hubCamera)
            cameras.RegisterCamera(VorelNetworkHubMoreVorel.HUB_CAMERA_NAME, hubCamera, false);
        if (cameras.RegisteredKeys.Contains(VorelNetworkHubMoreVorel.HUB_CAMERA_NAME) && cameras[VorelNetworkHubMoreVorel.HUB_CAMERA_NAME] is { } camera)
            camera.Enabled = isEnabled;
    }

    void OnClosed(AgeGateChallengeResult result)
    {
        if (!isOpen) return;
        isOpen = false;
        // a hub that closed first has already restored what the back key did before it
        FlowManager.Current?.RestoreBackButton(Close, VorelNetworkHubAdService.MoreVorelHubIsShowing() ? _backButtonAction : null);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.Duration, m_DurationTracker.End().ToString(CultureInfo.InvariantCulture));
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.CloseReason, result.ToString().ToUpperInvariant());
        AgeGateTelemetry.CloseExitGate();
        SetHubCameraEnabled(true);
    }
}
