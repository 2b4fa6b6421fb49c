using Vorel.Advertising;
using Vorel.AgeGates;
using Vorel.Analytics;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.VorelNetwork;

namespace Velmora;

public static partial class GenericFunctions
{
    public static void ShowRewardAd(string location, float reward, string locationPrefix)
    {
        VorelTelemetry.LogEvent($"ADIMPRESSION.REWARD.{location}.CLICKED",
            new() { ["view"] = FlowManager.Current?.CurrentView?.Node.Name ?? "", ["custom"] = "True" }, true);
        AdvertisementHelper.ShowAdvertisement(location, reward, locationPrefix, false);
    }
}

/// <summary>One request for a rewarded ad, behind the age gate if that is enabled. Calls onRewarded, onDeclined or onFailed once, unless canceled.
/// AdvertisementHelper's events do not say who asked, and report a failure twice.</summary>
sealed class RewardedAd(string location)
{
    int embers;
    Action<float>? onRewarded;
    Action? onDeclined, onFailed;

    public bool IsWaiting { get; private set; }

    static string PreviousView => FlowManager.Current?.LastActiveViewKey ?? "";

    /// <summary>Reports that the ad is offered, and for how many embers.</summary>
    public void ReportOffer(int embers)
    {
        this.embers = embers;
        RewardAdsTelemetry.ShowRewardedAdButton(location, PreviousView, embers);
    }

    /// <summary>True also while the ad is being fetched, which only happens if it may be shown.</summary>
    public static bool IsAvailable(string location) =>
        AdvertisementHelper.CanShowAdvertisement(location, false) || AdvertisementHelper.IsBeingFetched(location);

    /// <summary>onAllowed runs when the ad is requested; onDeclined if the age gate was not passed or
    /// the ad was closed before its end.</summary>
    public void Request(float reward, Action? onAllowed, Action onDeclined, Action<float> onRewarded, Action onFailed)
    {
        if (IsWaiting) return;
        IsWaiting = true;
        VoiceoverManager.Current?.Stop();                                                   // else the answered question continues after the ad
        (this.onRewarded, this.onDeclined, this.onFailed) = (onRewarded, onDeclined, onFailed);
        RewardAdsTelemetry.TapRewardedAdButton(location, PreviousView, embers);
        if (!GenericFunctions.UsingShapeGateForIncentivizedAds())
        {
            Start();
            return;
        }
        AgeGateBuilder gate = new() { ChallengeType = AgeGateChallengeType.Shape, ShowLeavingAgeGate = false };
        gate.Succeeded += Start;
        gate.Failed += Decline;
        gate.Cancelled += Decline;
        gate.ShowAgeGate();

        void Start()
        {
            if (!IsWaiting) return;
            RewardAdsTelemetry.TapRewardedAdCTA(location, PreviousView, embers);
            onAllowed?.Invoke();
            AdvertisementHelper.OnAdRewardResult += OnResult;
            AdvertisementHelper.OnAdFailure += OnFailure;
            GenericFunctions.ShowRewardAd(location, reward, "");
        }

        void Decline()
        {
            if (!IsWaiting) return;
            Cancel();
            onDeclined();
        }
    }

    void OnResult(AdRewardInfo.RewardResult result, AdRewardInfo info)
    {
        if (result == AdRewardInfo.RewardResult.RewardFailed) End(onDeclined);
        if (result != AdRewardInfo.RewardResult.RewardSucces || !IsWaiting) return;
        var callback = onRewarded;
        Cancel();
        callback?.Invoke(info.Amount);
    }

    void OnFailure() => End(onFailed);

    void End(Action? callback)
    {
        if (!IsWaiting) return;
        Cancel();
        callback?.Invoke();
    }

    /// <summary>Called when the popup is gone: any answer that still arrives is ignored.</summary>
    public void Cancel()
    {
        IsWaiting = false;
        (onRewarded, onDeclined, onFailed) = (null, null, null);
        AdvertisementHelper.OnAdRewardResult -= OnResult;
        AdvertisementHelper.OnAdFailure -= OnFailure;
    }
}
