using Engine;
using Vorel.Utilities;

namespace Vorel.Advertising;

/// What a rewarded film gives.
public sealed class AdRewardInfo
{
    public enum RewardResult { None, RewardSucces, RewardFailed }

    public string CurrencyType { get; init; } = "";
    public float Amount { get; set; }
    public string AdvertisementID { get; init; } = "";
}

/// The one front of all films. No network is joined yet: there is never one to show, and whoever asks for one is told so.
public static class AdvertisementHelper
{
    static Action? onAdFailure;
    static Action<AdRewardInfo.RewardResult, AdRewardInfo>? onAdRewardResult;

    static AdvertisementHelper() => Statics.OnReset(() => (onAdFailure, onAdRewardResult) = (null, null));

    /// A request ended without a film.
    public static event Action? OnAdFailure { add => onAdFailure = onAdFailure - value + value; remove => onAdFailure -= value; }

    public static event Action<AdRewardInfo.RewardResult, AdRewardInfo>? OnAdRewardResult
    {
        add => onAdRewardResult = onAdRewardResult - value + value;
        remove => onAdRewardResult -= value;
    }

    public static bool CanShowAdvertisement(string location, bool ignoreTimer) => false;
    public static void PreloadAdvertisement(string location, bool ignorePlaytimeTimer) { }
    public static void ShowAdvertisement(string location, float reward, string locationPrefix, bool ignoreTimers) => DelayCall.ByOneFrame(() => onAdFailure?.Invoke());

    public static void AdRewardResult(AdRewardInfo.RewardResult result, AdRewardInfo info) => onAdRewardResult?.Invoke(result, info);
}
