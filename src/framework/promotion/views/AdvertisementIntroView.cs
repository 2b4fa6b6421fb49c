using Vorel.Flow;
using Vorel.Utilities;

namespace Vorel.Advertising.Views;

/// <summary>Waits briefly for an ad on the way into the game, then continues in any case.</summary>
public class AdvertisementIntroView : View
{
    [Stored] public string m_ActionKey = "";
    readonly Timer m_TimeoutTimer = new();
    bool isLeaving;

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        const string location = AdvertisementLocationName.IntroVideo;
        if (!AdvertisementHelper.CanShowAdvertisement(location, false))
        {
            GoToNextScene();
            return;
        }
        AdvertisementStatusHandler.RegisterAdvertisementCallbacks(OnAdstatusReceived);
        AdvertisementHelper.OnPreloadResult += PreloadResult;
        m_TimeoutTimer.OnDone = GoToNextScene;
        m_TimeoutTimer.Start(AdvertisementHelper.IntroAdvertisementTimeOutTime());
        AdvertisementHelper.PreloadAdvertisement(location, false);
    }

    [Pausable] protected override void OnFrame() => m_TimeoutTimer.Update();

    public void PreloadResult(bool success, string location)
    {
        if (success) AdvertisementHelper.ShowAdvertisement(AdvertisementLocationName.IntroVideo, 0, "", false);
        else GoToNextSceneError(location);
    }

    public void GoToNextSceneError(string location)
    {
        if (location.Contains(AdvertisementLocationName.IntroVideo, StringComparison.Ordinal)) GoToNextScene();
    }

    public void OnAdstatusReceived(AdStatusListener listener)
    {
        if (listener.Status == AdvertisementServiceStatus.AdDisplayed) StopTimer();
        else if (listener.Status is AdvertisementServiceStatus.AdClosedByUser or AdvertisementServiceStatus.AdDismissed) GoToNextScene();
        else if (listener.Status == AdvertisementServiceStatus.AdDisplayFailed) GoToNextSceneError(AdvertisementHelper.LocationBeingShown);
        else if (listener.Status == AdvertisementServiceStatus.AdPaused) OnInterstitialClick();
    }

    public virtual void OnInterstitialClick() => StopTimer();
    public void StopTimer() => m_TimeoutTimer.Stop();
    public void GoToNextSceneClose() => GoToNextScene();

    public virtual void GoToNextScene()
    {
        StopTimer();
        AdvertisementHelper.OnPreloadResult -= PreloadResult;
        if (isLeaving) return;
        isLeaving = true;
        Run(CloseWhenIdle());
    }

    IEnumerator CloseWhenIdle()
    {
        while (FlowManager.Instance.IsBusy) yield return null;
        AdvertisementStatusHandler.UnRegisterAdvertisementCallbacks(OnAdstatusReceived);
        FlowManager.Instance.TriggerAction(m_ActionKey);
    }

    protected override void OnDestroyed()
    {
        AdvertisementHelper.OnPreloadResult -= PreloadResult;
        AdvertisementStatusHandler.UnRegisterAdvertisementCallbacks(OnAdstatusReceived);
        StopCoroutines();
        base.OnDestroyed();
    }
}
