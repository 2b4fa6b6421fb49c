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

/// The one front of all advertisements. No network is joined yet: there is never one to show, and whoever asks for one is told so.
public static class AdvertisementHelper
{
    static Action? onAdSuccess, onAdFailure, onAdResult, ready;
    static Action<AdRewardInfo.RewardResult, AdRewardInfo>? onAdRewardResult;
    static Action<bool, string>? onPreloadResult, onRewardPreloadResult;

    static AdvertisementHelper() => Statics.OnReset(() =>
    {
        (onAdSuccess, onAdFailure, onAdResult, ready) = (null, null, null, null);
        (onAdRewardResult, onPreloadResult, onRewardPreloadResult) = (null, null, null);
    });

    public static event Action? OnAdSuccess { add => onAdSuccess = onAdSuccess - value + value; remove => onAdSuccess -= value; }
    public static event Action? OnAdFailure { add => onAdFailure = onAdFailure - value + value; remove => onAdFailure -= value; }
    public static event Action? OnAdResult { add => onAdResult = onAdResult - value + value; remove => onAdResult -= value; }
    public static event Action? AdvertisementsReady { add => ready = ready - value + value; remove => ready -= value; }
    public static event Action<bool, string>? OnPreloadResult { add => onPreloadResult = onPreloadResult - value + value; remove => onPreloadResult -= value; }
    public static event Action<bool, string>? OnRewardPreloadResult { add => onRewardPreloadResult = onRewardPreloadResult - value + value; remove => onRewardPreloadResult -= value; }

    public static event Action<AdRewardInfo.RewardResult, AdRewardInfo>? OnAdRewardResult
    {
        add => onAdRewardResult = onAdRewardResult - value + value;
        remove => onAdRewardResult -= value;
    }

    public static bool IsAttemptingToShowAd => false;
    public static bool CanToggleAdvertisement() => false;
    public static bool CanShowAdvertisement(string location, bool ignoreTimer) => false;
    public static void PreloadAdvertisement(string location, bool ignorePlaytimeTimer) { }
    public static void PreloadRewardAdvertisement(string location, bool ignorePlaytimeTimer) { }
    public static void ShowRewardAdvertisement(string location, bool ignoreTimers) => ShowAdvertisement(location, 0, "", ignoreTimers);

    public static void ShowAdvertisement(string location, float reward, string locationPrefix, bool ignoreTimers) => DelayCall.ByOneFrame(() =>
    {
        onAdFailure?.Invoke();
        onAdResult?.Invoke();
    });

    public static void AdRewardResult(AdRewardInfo.RewardResult result, AdRewardInfo info) => onAdRewardResult?.Invoke(result, info);
}
