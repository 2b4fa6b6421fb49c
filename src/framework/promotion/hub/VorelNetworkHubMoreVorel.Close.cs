using Vorel.Advertising;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>Ends a visit: by the close button, the back key, an interruption or a lost connection.</summary>
public sealed partial class VorelNetworkHubMoreVorel
{
    bool isLeaving;

    /// <summary>Fades out before it closes.</summary>
    public void FadeOutAndClose()
    {
        if (isLeaving) return;
        isLeaving = true;
        m_CanvasGroup?.IsInteractable = false;
        Tween.KillAll(this);
        Fade(0).OnComplete(OnClosePressed);
    }

    public void OnClosePressed()
    {
        if (m_SkipTimeTracker.IsStarted)
            UserActivity.AddToHubTelemery(UserActivity.VideoSkippedTime, ((int)m_SkipTimeTracker.TimeSpent).ToString(CultureInfo.InvariantCulture));
        m_SkipTimeTracker.Stop();
        RestoreGame();
        ClearCache();
    }

    // Restores everything that the hub disabled in the game.
    void RestoreGame()
    {
        if (!isShown) return;
        isShown = false;
        Input.Debounce();
        TouchManager.Current?.RemoveFromAllowableTouches(touchBlocker);
        AudioManager.Current?.ShouldHandleFocusChange = m_AudioManagerFocusChange;
        VorelNetworkHubAdService.OnAgeGateSuccess -= OnAgeGateSuccess;
        VorelNetworkHubAdService.SuppressExitGate = false;
        foreach (var camera in m_DisabledCameras) camera.IfExists()?.Enabled = true;
        m_DisabledCameras.Clear();
        m_Camera?.ClearMode = ClearMode.Depth;
        FlowManager.Current?.RestoreBackButton(OnBackButtonPressed, _backButtonAction);
        _backButtonAction = null;
    }

    public void ClearCache()
    {
        RestoreGame();
        CleanUpViews();
        Node.Active = false;
        OnAdDismissed?.Invoke();
    }

    /// <summary>Does nothing while the close button is hidden.</summary>
    public void OnBackButtonPressed()
    {
        if (m_CloseButton?.ActiveInTree == true) FadeOutAndClose();
    }

    /// <summary>For taps beside the card. Videos continue: small children touch everywhere, which must not cost them a reward.</summary>
    public void OnBackdropPressed()
    {
        if (!isVideo) OnBackButtonPressed();
    }

    /// <summary>A rewarded video waits while the window is minimized: closing it would cost the child the reward.</summary>
    protected override void OnSuspended(bool on)
    {
        if (m_CachedAd?.AdEntry.AdType() == AdConfig.AdType.Reward) return;
        if (m_LayoutContainer.Children.Length == 0 || VorelNetworkService.Distributer?.StoreViewActive == true) return;
        UserActivity.AddToHubTelemery(UserActivity.CloseReason, "CloseApp");
        OnClosePressed();
    }

    void InternetStatusChange(bool isReachable)
    {
        if (!isReachable && !HouseNetwork.IsAvailable && Node.ActiveInTree) OnClosePressed();
    }

    void DownloadTapped(UIIcon.IconMetadata? metadata) => OnDownloadTapped?.Invoke(metadata);

    public void EnableTouches() => SetTouchInput(true);
    public void DisableTouches() => SetTouchInput(false);

    void SetTouchInput(bool isOn)
    {
        m_CanvasGroup?.IsHitTestable = isOn;
        m_EventSystem?.Enabled = isOn;
    }

    // The age gate has to be passed only once per visit.
    void OnAgeGateSuccess()
    {
        if (m_CachedAd?.CurrentServingRequest?.Type is { Length: > 0 } type)
            VorelNetworkHubAdService.SuppressExitGate = VorelNetworkHubAdService.Configuration?.GetLocationByType(type)?.SuppressExitGate ?? false;
    }
}
