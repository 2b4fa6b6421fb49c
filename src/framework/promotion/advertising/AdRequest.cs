namespace Vorel.Advertising;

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

    /// <summary>The screen that made the request. On any other screen the request has expired.</summary>
    public string ViewLocation { get; set; } = "";
}

/// <summary>Requests are handled one at a time.</summary>
public static class AdRequestQueue
{
    static readonly Queue<AdRequest> s_requests = new();
    static AdRequestQueue() => Statics.OnReset(s_requests.Clear);

    public static void Add(AdRequest request) => s_requests.Enqueue(request);
    public static AdRequest? Get() => s_requests.TryDequeue(out var request) ? request : null;
}

/// <summary>The reward for watching an ad.</summary>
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
