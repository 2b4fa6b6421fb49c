using Vorel.Patterns.Singleton;

namespace Vorel.Networking;

/// <summary>Tells whether the program may try to use the internet now.</summary>
public class VorelInternetReachability : SingletonComponent<VorelInternetReachability>
{
    const string FailRateKey = "VorelInternetReachability:FailRate";
    const string NetworkStatusKey = "VorelInternetReachability:NetworkStatus";
    const int NotReachable = 0, CarrierNetwork = 1, LocalNetwork = 2;

    static bool s_isInternetReachable = true;
    static VorelInternetReachability() => Statics.OnReset(() => s_isInternetReachable = true);

    public event Action<bool>? ReachabilityChanged;

    /// <summary>Share of checks that report "unreachable", for testing bad connections.</summary>
    public float FailRate { get => Prefs.GetFloat(FailRateKey); set => Prefs.Set(FailRateKey, value); }
    public int NetworkReachability => Prefs.GetInt(NetworkStatusKey, Web.IsReachable ? LocalNetwork : NotReachable);

    public bool IsInternetReachable =>
        (s_isInternetReachable || NetworkReachability is CarrierNetwork or LocalNetwork) && (FailRate <= 0 || FailRate < Rng.Value);

    protected override void Initialize()
    {
        base.Initialize();
        s_isInternetReachable = false;
    }

    public override void Clear()
    {
        base.Clear();
        StopCoroutines();
        ReachabilityChanged = null;
    }

    protected override void OnFrame()
    {
        if (Web.IsReachable != s_isInternetReachable) InternetIsReachableCallback(Web.IsReachable ? "true" : "false");
    }

    public void InternetIsReachableCallback(string isReachable)
    {
        bool isOnline = isReachable == "true";
        if (isOnline == s_isInternetReachable) return;
        s_isInternetReachable = isOnline;
        ReachabilityChanged?.Invoke(isOnline);
    }
}
