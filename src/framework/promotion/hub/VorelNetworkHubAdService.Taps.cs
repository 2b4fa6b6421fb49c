using Vorel.Advertising;
using Vorel.AgeGates;
using Vorel.Audio.Voiceovers;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Flow;
using Vorel.VorelNetwork.Hub.Button;
using Vorel.VorelNetwork.Hub.Configurations;

namespace Vorel.VorelNetwork.Hub.Services;

/// <summary>From a tap on a game through the age gate to its page, and the end of a visit.</summary>
public sealed partial class VorelNetworkHubAdService
{
    static string Text(int value) => value.ToString(CultureInfo.InvariantCulture);

    static void OnInterstitialAdTapped(UIIcon.IconMetadata? icon)
    {
        if (m_CachedInterstitialAd is not { } ad) return;
        ad.TappedIcon = icon;
        if (icon != null) UserActivity.AddToHubTelemery(UserActivity.AppPosition, Text(icon.AppPosition));
        OnDownloadButtonFired(ad);
    }

    static void OnHubButtonAdTapped(UIIcon.IconMetadata? icon)
    {
        if (m_CachedHubButtonAd is not { } ad) return;
        ad.TappedIcon = icon;
        if (icon != null)
        {
            UserActivity.AddToHubTelemery(UserActivity.AppPosition, Text(icon.AppPosition));
            UserActivity.AddHubButtonAppTappedPosition(Text(icon.AppPosition));
            AgeGateTelemetry.AddProperty(AgeGateTelemetry.ParentPositionNumber, Text(icon.AppPosition));
        }
        OnDownloadButtonFired(ad);
    }

    static string UrlOf(CachedAd ad) => (VorelNetworkCreativesConfiguration.GetAppMetadata(ad.TappedIcon?.AppAcronym) ?? ad.App)?.Url ?? "";

    static void OnDownloadButtonFired(CachedAd ad)
    {
        ad.NbDownloadTapped++;
        UserActivity.TapCTAVNHub();
        if (!ad.AdEntry.ShowExitGate || SuppressExitGate || HouseNetwork.IsDeepLink(UrlOf(ad)))
        {
            EnabledHubTouches();
            OpenProductStorePage(ad, eStoreLoading.OPEN_STORE);
            return;
        }
        if (m_AgeGate != null) return;
        if (ad.TappedIcon is not { IconTexture: { Exists: true } texture } icon)
        {
            EnabledHubTouches();
            return;
        }
        m_AgeGate = new();
        m_CurrentCachedAd = ad;
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.AppName, icon.AppAcronym);
        string title = VorelNetworkCreativesConfiguration.GetAppMetadata(icon.AppAcronym)?.EndCardText ?? "";
        m_AgeGate.Show(ad, AgeGateClosed, texture, title);
    }

    static void AgeGateClosed(AgeGateChallengeResult result)
    {
        EnabledHubTouches();
        if (result == AgeGateChallengeResult.Success)
        {
            if ((m_CurrentCachedAd ?? m_CachedInterstitialAd ?? m_CachedHubButtonAd) is { } ad) OpenProductStorePage(ad, eStoreLoading.OPEN_STORE);
            m_OnAgeGateSuccess?.Invoke();
        }
        else m_OnAgeGateClosed?.Invoke();
        m_AgeGate = null;
    }

    public static void OpenProductStorePage(CachedAd cachedAd, eStoreLoading loadType)
    {
        string promotionType = UserActivity.GetValueForKey(UserActivity.StoreActionType), prefix = VorelNetworkConfiguration.CampaignTokenPrefix;
        string url = UrlOf(cachedAd);
        if (url != "") prefix = prefix.Replace("VN", "DD", StringComparison.Ordinal);
        bool hasIconLayout = cachedAd.Layout?.Name == VorelNetworkHubLayoutConfiguration.eLayout.LargeIcons;
        var user = VorelNetworkService.User;
        string campaignToken = string.Join('_', prefix, user?.PlayerTierByLocale, user?.PlayerSpendingTier, promotionType, hasIconLayout ? "But" : "Int",
            cachedAd.AdEntry.EntryPoint);
        m_StoreParameters.Clear();
        m_StoreParameters["utm_campaign"] = campaignToken;
        m_StoreParameters["utm_medium"] = promotionType;
        m_StoreParameters["utm_source"] = hasIconLayout ? "Hub" : "HubInterstitial";
        if (loadType != eStoreLoading.PRELOAD_STORE) UserActivity.PromptStore(campaignToken);
        if (url != "")
        {
            if (HouseNetwork.IsDeepLink(url))
            {
                VoiceoverManager.Current?.Stop();                       // a sentence that this page interrupted must not go on at the next one
                MoreVorelAdService?.MoreVorelHub?.OnClosePressed();     // the link opens behind this page
            }
            OpenExternalURL(url);
            return;
        }
        if (VorelNetworkService.Distributer is not { } distributor || cachedAd.TappedIcon?.StoreKey is not { Length: > 0 } key) return;
        if (loadType == eStoreLoading.PRELOAD_STORE)
        {
            distributor.PreloadProductPage(key, m_StoreParameters);
            return;
        }
        if (loadType == eStoreLoading.OPEN_STORE) distributor.OpenProductPage(key, m_StoreParameters);
        else distributor.OpenPreloadedProductPage(key, m_StoreParameters);
        m_CurrentCachedAd = null;
    }

    static void OnInterstitialAdDismissed()
    {
        End(m_CachedInterstitialAd, OnInterstitialAdTapped, OnInterstitialAdDismissed);
        UserActivity.SetCDNAnalytics(MoreVorelView.LastDownloadRequest);
        HubAdStatusUpdated?.Invoke(AdvertisementServiceStatus.AdDismissed);
        ClearInterstitialAdCache();
        Resources.UnloadUnused();
    }

    static void OnHubButtonAdDismissed()
    {
        End(m_CachedHubButtonAd, OnHubButtonAdTapped, OnHubButtonAdDismissed);
        HubAdStatusUpdated?.Invoke(AdvertisementServiceStatus.AdDismissed);
        if (VorelNetworkHubWrapper.HubTrigger == eHubTrigger.HUB_BUTTON_TAPPED)
        {
            VorelNetworkHubWrapper.HubTrigger = eHubTrigger.NONE;
            VorelNetworkHubButtonManager.Current?.VorelNetworkHubButtonFinishedCallback();
        }
        ClearHubButtonAdCache();
        Resources.UnloadUnused();
    }

    static void End(CachedAd? ad, Action<UIIcon.IconMetadata?> onTapped, Action onDismissed)
    {
        SuppressExitGate = false;
        if (ad != null) UserActivity.AddToHubTelemery(UserActivity.NBDownloadTapped, Text(ad.NbDownloadTapped));
        if (MoreVorelAdService is { } hub)
        {
            hub.ButtonTapped -= onTapped;
            hub.AdDismissed -= onDismissed;
        }
        if (m_AgeGate != null) FlowManager.Current?.TriggerAction("CLOSE");
    }

    public static void ClearInterstitialAdCache() => Clear(ref m_CachedInterstitialAd);
    public static void ClearHubButtonAdCache() => Clear(ref m_CachedHubButtonAd);

    // Drops all listeners, because each request registers its own.
    static void Clear(ref CachedAd? ad)
    {
        EngineObject.Destroy(ad?.Image?.Texture);
        EngineObject.Destroy(ad?.Icon?.Texture);
        ad = null;
        HubAdStatusUpdated = null;
    }
}
