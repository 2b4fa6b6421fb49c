// The trusted clock: the time server's answer if there is one, otherwise the device clock.
using Vorel.Configurations;
using Vorel.Debugging;
using Vorel.Networking;
using Vorel.Patterns.Singleton;
using Vorel.Saving;

namespace Vorel.Ntp;

public class ValidatedTime : SingletonComponent<ValidatedTime>
{
    const string s_debugTag = nameof(ValidatedTime);
    const string SecondsKey = "SecondsSinceServerResponse";
    const string ServerTimeKey = "UtcServerTime";
    const string TimeFormat = "G";

    static readonly NtpClient s_ntpClient = new();
    static ValidatedTimeConfiguration? s_configuration;
    static bool s_hasReceivedServerResponse;
    static DateTime? s_referenceTime;
    static double s_referenceTimestamp;
    static SaveManager? securedStore;

    long lastCheck = -1;

    static ValidatedTime() => Statics.OnReset(() =>
    {
        ResponseReceived = null;
        TrustChanged = null;
        s_configuration = null;
        s_referenceTime = null;
        securedStore = null;
        s_hasReceivedServerResponse = false;
    });

    public static event Action<ValidatedTime>? ResponseReceived;
    public static event Action<bool>? TrustChanged;

    public static DateTime UtcTime
    {
        get
        {
            if (s_referenceTime is null) UtcTime = Time.Utc;
            return s_referenceTime!.Value.AddSeconds(Time.WallClock - s_referenceTimestamp);
        }
        set => (s_referenceTime, s_referenceTimestamp) = (value, Time.WallClock);
    }

    public static DateTime LocalTime => UtcTime.ToLocalTime();

    /// <summary>Both values are kept in the signed save file. New ones are queued: until a later frame, the old one is returned.</summary>
    public static DateTime UtcServerTime
    {
        get => DateTime.TryParseExact(LoadValue(ServerTimeKey), TimeFormat, CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var time) ? time : DateTime.MinValue;
        set => Store(ServerTimeKey, value.ToString(TimeFormat, CultureInfo.InvariantCulture));
    }

    public static int SecondsSinceServerResponse
    {
        get => int.TryParse(LoadValue(SecondsKey), NumberStyles.Integer, CultureInfo.InvariantCulture, out int seconds) ? seconds : 0;
        set => Store(SecondsKey, value.ToString(CultureInfo.InvariantCulture));
    }

    public static bool IsTrusted => !NtpClient.UsesDeviceClock && IsClientTimeTrusted(UtcTime, UtcServerTime, SecondsSinceServerResponse, s_configuration);

    public static bool IsClientTimeTrusted(DateTime clientTime, DateTime serverTime, int secondsSinceResponse, ValidatedTimeConfiguration? configuration) =>
        configuration != null && configuration.ErrorMargin.TotalSeconds > secondsSinceResponse
        && ApproximatelyEquals(clientTime, serverTime, configuration.ErrorMargin);

    public static bool ApproximatelyEquals(DateTime a, DateTime b, TimeSpan margin) => (a - b).Duration() <= margin || a == b;

    [Startup(StartupPhase.AfterFirstScene)]
    public static void Create() => PrewarmInstance();

    protected override void Initialize()
    {
        base.Initialize();
        s_configuration = DynamicConfiguration.Create<ValidatedTimeConfiguration>();
        s_configuration.Load();
        Refresh();
    }

    protected override void OnEnabled() => VorelInternetReachability.Current?.ReachabilityChanged += OnReachabilityChanged;
    protected override void OnDisabled() => VorelInternetReachability.Current?.ReachabilityChanged -= OnReachabilityChanged;

    protected override void OnSuspended(bool on)
    {
        if (!on) Refresh();
    }

    static void OnReachabilityChanged(bool isReachable)
    {
        if (isReachable) Refresh();
    }

    /// <summary>Runs once in each second that is a multiple of the interval.</summary>
    protected override void OnFrame()
    {
        if (s_configuration is not { Exists: true }) return;
        int interval = s_configuration.RefreshInterval;
        long second = (long)Time.WallClock;
        if (interval != 0 && (second % interval != 0 || second == lastCheck)) return;
        lastCheck = second;
        SecondsSinceServerResponse += interval;
        if (!IsTrusted) Refresh();
    }

    public static void Refresh()
    {
        if (!s_hasReceivedServerResponse) UtcTime = Time.Utc;
        if (NtpClient.UsesDeviceClock || VorelInternetReachability.Instance.IsInternetReachable) s_ntpClient.RequestInternetTime(OnServerTime, null, 1);
    }

    static void OnServerTime(DateTime time)
    {
        Devorel.Log(s_debugTag, string.Create(CultureInfo.InvariantCulture, $"NTP Time Received: {time}"));
        if (time <= UtcServerTime && !NtpClient.UsesDeviceClock) return;                  // outdated response; a device clock may be set back
        bool wasTrusted = IsTrusted;
        s_hasReceivedServerResponse = true;
        SecondsSinceServerResponse = 0;
        UtcServerTime = time;
        UtcTime = time;
        ResponseReceived?.Invoke(Instance);
        if (TrustChanged is { } changed && IsTrusted != wasTrusted) changed(!wasTrusted);
    }

    static string LoadValue(string key) => GetSecuredStore() is { } store ? store.Load(key, "") : "";
    static void Store(string key, string value) => GetSecuredStore()?.SaveThreadSafe(key, value);

    // The save manager may be created after this clock, so the clock's keys are made secure on first access.
    static SaveManager? GetSecuredStore()
    {
        var store = SaveManager.Current;
        if (store is null || store == securedStore) return store;
        store.AddEncryptedKey(SecondsKey);
        store.AddEncryptedKey(ServerTimeKey);
        return securedStore = store;
    }

    public override string ToString() => $"IsTrusted=\"{IsTrusted}\", LocalTime=\"{LocalTime}\", UtcTime=\"{UtcTime}\"";
}

/// <summary>Displays the time on screen, in green while it is trusted.</summary>
public class ValidatedTimeDebugGUI : Component
{
    protected override void OnFrame() =>
        DebugGui.Label(ValidatedTime.Instance.ToString(), ValidatedTime.IsTrusted ? new Color(0, 1, 0) : new Color(1, 0, 0));
}
