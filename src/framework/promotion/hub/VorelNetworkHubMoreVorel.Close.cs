using Vorel.Advertising;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>The end of a visit: by its button, the back key, a break or a lost connection.</summary>
public sealed partial class VorelNetworkHubMoreVorel
{
    bool isLeaving;

    /// <summary>Fades away before it closes.</summary>
    public void Leave()
    {
        if (isLeaving) return;
        isLeaving = true;
        m_CanvasGroup?.IsInteractable = false;
        Tween.KillAll(this);
        Fade(0).OnDone(OnClosePressed);
    }

    public void OnClosePressed()
    {
        if (m_SkipTimeTracker.IsStarted)
            UserActivity.AddToHubTelemery(UserActivity.VideoSkippedTime, ((int)m_SkipTimeTracker.TimeSpent).ToString(CultureInfo.InvariantCulture));
        m_SkipTimeTracker.Stop();
        GiveBack();
        ClearCache();
    }

    // Whatever the hub took from the game.
    void GiveBack()
    {
        if (!isShown) return;
        isShown = false;
        Input.Answered();
        TouchManager.Current?.RemoveFromAllowableTouches(nobody);
        AudioManager.Current?.ShouldHandleFocusChange = m_AudioManagerFocusChange;
        VorelNetworkHubAdService.OnAgeGateSuccess -= OnAgeGateSuccess;
        VorelNetworkHubAdService.SuppressExitGate = false;
        foreach (var camera in m_DisabledCameras) camera.IfExists()?.Enabled = true;
        m_DisabledCameras.Clear();
        m_Camera?.Backdrop = Backdrop.Depth;
        FlowManager.Current?.ReturnBackButton(OnBackButtonPressed, _backButtonAction);
        _backButtonAction = null;
    }

    public void ClearCache()
    {
        GiveBack();
        CleanUpViews();
        Node.Active = false;
        OnAdDismissed?.Invoke();
    }

    /// <summary>Without its button the page stays.</summary>
    public void OnBackButtonPressed()
    {
        if (m_CloseButton?.ActiveInTree == true) Leave();
    }

    /// <summary>Beside the card. A film goes on: small hands touch everywhere, and nobody is to lose its reward by that.</summary>
    public void OnBesidePressed()
    {
        if (!isFilm) OnBackButtonPressed();
    }

    /// <summary>A film that pays waits for whoever put the window away: closed, it would cost a child its ride.</summary>
    protected override void OnSuspended(bool on)
    {
        if (m_CachedAd?.AdEntry.AdType() == AdConfig.AdType.Reward) return;
        if (m_LayoutContainer.Children.Length == 0 || VorelNetworkService.Distributer?.StoreViewActive == true) return;
        UserActivity.AddToHubTelemery(UserActivity.CloseReason, "CloseApp");
        OnClosePressed();
    }

    void InternetStatusChange(bool isReachable)
    {
        if (!isReachable && !HouseNetwork.IsWithinReach && Node.ActiveInTree) OnClosePressed();
    }

    void DownloadTapped(UIIcon.IconMetadata? metadata) => OnDownloadTapped?.Invoke(metadata);

    public void EnableTouches() => SetTouches(true);
    public void DisableTouches() => SetTouches(false);

    void SetTouches(bool isOn)
    {
        m_CanvasGroup?.TakesTaps = isOn;
        m_EventSystem?.Enabled = isOn;
    }

    // Whoever passed once need not prove it again in this visit.
    void OnAgeGateSuccess()
    {
        if (m_CachedAd?.CurrentServingRequest?.Type is { Length: > 0 } type)
            VorelNetworkHubAdService.SuppressExitGate = VorelNetworkHubAdService.Configuration?.GetLocationByType(type)?.SuppressExitGate ?? false;
    }
}
