namespace Vorel.Advertising;

/// <summary>What is asked for.</summary>
public sealed class Advertisement(string location, float reward, string locationPrefix)
{
    public string Location { get; } = location;
    public string LocationPrefix { get; } = locationPrefix;
    public float RewardValue { get; } = reward;
    public bool IgnoreTimersValue { get; set; }
}

public sealed class AdRequest(Advertisement? ad, AdRequest.eType type)
{
    public enum eType { NONE, PRELOAD_AD, PRELOAD_REWARD_AD, SHOW_AD, SHOW_REWARD_AD }

    public Advertisement? Ad { get; } = ad;
    public eType Type { get; } = type;

    /// <summary>The screen that asked. On any other one the request has missed its moment.</summary>
    public string ViewLocation { get; set; } = "";
}

/// <summary>Requests are served one after the other.</summary>
public static class AdRequestQueue
{
    static readonly Queue<AdRequest> s_requests = new();
    static AdRequestQueue() => Statics.OnReset(s_requests.Clear);

    public static void Add(AdRequest request) => s_requests.Enqueue(request);
    public static AdRequest? Get() => s_requests.TryDequeue(out var request) ? request : null;
}

/// <summary>What a rewarded advertisement gives.</summary>
public sealed class AdRewardInfo
{
    public enum RewardResult { None, RewardSucces, RewardFailed }

    public const float DEFAULT_REWARD_VALUE = 0;

    public AdRewardInfo() { }
    public AdRewardInfo(string currencyType, float amount, string advertisementID) =>
        (CurrencyType, Amount, AdvertisementID) = (currencyType, amount, advertisementID);

    public string CurrencyType { get; } = "";
    public float Amount { get; set; } = DEFAULT_REWARD_VALUE;
    public string AdvertisementID { get; } = "";
}

public static class AdvertisementLocationName
{
    public const string IntroVideo = "IntroVideo", Launch = "Launch", MainMenu = "MainMenu", HomeButton = "HomeButton", InGame = "InGame", Parent = "Parent",
        Payoff = "Payoff", Activity = "Activity", MoreApps = "MoreApps", Reward = "Reward", Default = "Default", TimedAd = "TimedAd";
}
