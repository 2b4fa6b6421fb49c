using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.VorelNetwork;

namespace Vorel.Advertising;

/// <summary>Callbacks of the ad network, and the end of a request.</summary>
public partial class AdHandler
{
    bool _mMusicPausedByAd, _mSfxPausedByAd, _mVoPausedByAd;

    bool IsReward => m_AdBeingProcessed.Type == nameof(AdConfig.AdType.Reward);

    protected virtual void CacheSuccess(string info)
    {
        if (IsReward && m_Service != null)
        {
            RewardAdsTelemetry.CacheRewardedAd(CACHE_REWARDED_AD_SUCCESS, m_Service.Advertisement.GetSDKType().ToString());
            RewardAdsTelemetry.UpdateTotalRewardedAdsCached();
        }
        if (!m_IsPreloadAction) return;
        m_PreloadSuccess = true;
        m_OnCacheSuccess?.Invoke(m_AdBeingProcessed);
        FinishAdCycle();
    }

    protected virtual void CacheFailed(string error)
    {
        m_PreloadFailed = true;
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdCacheFailed);
    }

    protected virtual void ThirdPartyCacheFailed(string error)
    {
        if (IsReward && m_Service != null) RewardAdsTelemetry.CacheRewardedAd(CACHE_REWARDED_AD_FAIL, m_Service.Advertisement.GetSDKType().ToString());
        CacheFailed(error);
    }

    protected virtual void AdShowSuccess(AdRewardInfo.RewardResult result)
    {
        HandleRewardResult(result);
        (m_AdSuccess, m_AdFailed) = (true, false);
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDismissed);
    }

    protected virtual void AdShowFailed(AdRewardInfo.RewardResult result)
    {
        HandleRewardResult(result);
        (m_AdSuccess, m_AdFailed) = (false, true);
        m_Listener.SendServiceStatus(AdvertisementServiceStatus.AdDisplayFailed);
    }

    protected virtual void HandleRewardResult(AdRewardInfo.RewardResult result)
    {
        if (!IsReward) return;
        if (result == AdRewardInfo.RewardResult.None) result = m_RewardGiven ? AdRewardInfo.RewardResult.RewardSucces : AdRewardInfo.RewardResult.RewardFailed;
        if (result == AdRewardInfo.RewardResult.RewardSucces) RewardAdsTelemetry.UpdateTotalRewardedAdsViewed();
        RewardAdsTelemetry.UpdateTotalCurrencyFromRewardedAds(m_AdBeingProcessed.CurrencyValue);
        RewardAdsTelemetry.CloseRewardedAd(result, GetAdDuration(), m_AdBeingProcessed.ShowCloseButton);
        AdvertisementHelper.AdRewardResult(result);
    }

    /// <summary>Stops after the first success, unless the whole cache is being refreshed.</summary>
    protected void FinishAdCycle()
    {
        if (m_Listener.RefreshRequested) AttemptNextAdEntry();
        else CleanUpHandler();
    }

    protected void AttemptNextAdEntry()
    {
        if (m_Listener.RefreshRequested)
            m_RefreshCacheCallback?.Invoke(m_AdBeingProcessed, m_PreloadFailed ? AdWrapper.eCacheStatus.FAILED : AdWrapper.eCacheStatus.SUCCESS);
        m_IsCurrentlyProcessingAd = m_AdFailed = m_PreloadSuccess = m_PreloadFailed = m_AdSuccess = false;
    }

    protected virtual void CleanUpHandler()
    {
        if (IsDestroyed || !Exists) return;
        Release();
        Destroy(Node);
    }

    void Release()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        AdvertisementStatusHandler.StopAdvertisementTimerForAllServices();
        m_Listener.OnAdStatusReceived -= OnCallbackReceived;
        m_Listener.RefreshRequested = false;
        m_AdHandlerTimer?.Stop();
        m_AdHandlerTimer = null;
    }

    /// <summary>Also runs when a closing screen destroys the handler: audio must resume and listeners must be removed.</summary>
    protected override void OnDestroyed()
    {
        Release();
        UnPauseAudio();
        var callback = m_Callback;
        (m_Callback, m_RefreshCacheCallback, m_RewardGiven) = (null, null, false);
        callback?.Invoke(m_IsPreloadAction ? m_PreloadSuccess : m_AdSuccess);
    }

    /// <summary>Still images and the hub pause only the voices, not the music and the sound effects.</summary>
    protected void PauseAudio()
    {
        if (AudioManager.Current is { } audio && m_AdBeingProcessed.AdType() is not (AdConfig.AdType.Interstitial or AdConfig.AdType.HubButton))
        {
            if (!audio.IsMusicMuted && !_mMusicPausedByAd)
            {
                audio.PauseUIMusic();
                audio.PauseMusic();
                _mMusicPausedByAd = true;
            }
            if (!audio.IsSFXMuted && !_mSfxPausedByAd && !audio.IsPausedLoopingSFX)
            {
                audio.PauseVOSFX();
                audio.PauseAllLoopingSFX();
                _mSfxPausedByAd = true;
            }
        }
        if (VoiceoverManager.Current is not { IsPaused: false } voices) return;
        voices.Pause();
        _mVoPausedByAd = true;
    }

    protected void UnPauseAudio()
    {
        var audio = AudioManager.Current;
        if (_mMusicPausedByAd)
        {
            audio?.PlayMusic();
            audio?.PlayUIMusic();
        }
        if (_mSfxPausedByAd)
        {
            audio?.ResumeVOSFX();
            audio?.ResumeAllLoopingSFX();
        }
        if (_mVoPausedByAd) VoiceoverManager.Current?.Resume();
        _mMusicPausedByAd = _mSfxPausedByAd = _mVoPausedByAd = false;
    }

    /// <summary>Counts the ad as watched if the network never reports its end.</summary>
    public void StartTimedCleanUp()
    {
        if (m_AdHandlerTimer != null) return;
        m_AdHandlerTimer = new(m_Service?.Advertisement.Configuration?.AdHandlerCleanupTimer ?? 30, useUnscaledTime: true);
        m_AdHandlerTimer.OnDone = () =>
        {
            m_RewardGiven = true;
            m_AdHandlerTimer = null;
            AdShowSuccess(AdRewardInfo.RewardResult.None);
            FinishAdCycle();
        };
        m_AdHandlerTimer.Start();
    }
}
