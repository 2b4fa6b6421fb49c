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

/// <summary>One request for a rewarded film: a grown-up opens the way, then exactly one answer comes back.
/// The front's notices say nothing of who asked, and a failure comes twice.</summary>
sealed class RewardedFilm(string location)
{
    int embers;
    Action<float>? onGiven;
    Action? onRefused, onFailed;

    public bool IsWaiting { get; private set; }

    static string CameFrom => FlowManager.Current?.LastActiveViewKey ?? "";

    /// <summary>The way to the film is in sight, and so are the embers that it brings.</summary>
    public void Offer(int embers)
    {
        this.embers = embers;
        RewardAdsTelemetry.ShowRewardedAdButton(location, CameFrom, embers);
    }

    /// <summary>Also while it is being fetched, which only happens when it may be shown.</summary>
    public static bool IsThere(string location) =>
        AdvertisementHelper.CanShowAdvertisement(location, false) || AdvertisementHelper.IsBeingFetched(location);

    /// <summary>onAllowed runs when the film is asked for; onRefused when the grown-up's question was not answered, or
    /// when the film was closed before its end.</summary>
    public void Ask(float reward, Action? onAllowed, Action onRefused, Action<float> onGiven, Action onFailed)
    {
        if (IsWaiting) return;
        IsWaiting = true;
        VoiceoverManager.Current?.Stop();                                                   // or what was just answered is asked on after the film
        (this.onGiven, this.onRefused, this.onFailed) = (onGiven, onRefused, onFailed);
        RewardAdsTelemetry.TapRewardedAdButton(location, CameFrom, embers);
        if (!GenericFunctions.UsingShapeGateForIncentivizedAds())
        {
            Start();
            return;
        }
        AgeGateBuilder gate = new() { ChallengeType = AgeGateChallengeType.Shape, ShowLeavingAgeGate = false };
        gate.Succeeded += Start;
        gate.Failed += Refuse;
        gate.Cancelled += Refuse;
        gate.ShowAgeGate();

        void Start()
        {
            if (!IsWaiting) return;
            RewardAdsTelemetry.TapRewardedAdCTA(location, CameFrom, embers);
            onAllowed?.Invoke();
            AdvertisementHelper.OnAdRewardResult += OnResult;
            AdvertisementHelper.OnAdFailure += OnFailure;
            GenericFunctions.ShowRewardAd(location, reward, "");
        }

        void Refuse()
        {
            if (!IsWaiting) return;
            Forget();
            onRefused();
        }
    }

    void OnResult(AdRewardInfo.RewardResult result, AdRewardInfo info)
    {
        if (result == AdRewardInfo.RewardResult.RewardFailed) End(onRefused);
        if (result != AdRewardInfo.RewardResult.RewardSucces || !IsWaiting) return;
        var given = onGiven;
        Forget();
        given?.Invoke(info.Amount);
    }

    void OnFailure() => End(onFailed);

    void End(Action? answer)
    {
        if (!IsWaiting) return;
        Forget();
        answer?.Invoke();
    }

    /// <summary>The popup is gone: whatever still comes means nothing.</summary>
    public void Forget()
    {
        IsWaiting = false;
        (onGiven, onRefused, onFailed) = (null, null, null);
        AdvertisementHelper.OnAdRewardResult -= OnResult;
        AdvertisementHelper.OnAdFailure -= OnFailure;
    }
}
