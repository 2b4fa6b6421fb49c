using Vorel.Analytics;
using Vorel.Debugging;
using Vorel.Networking;
using Vorel.UserData;
using Vorel.Utilities;

namespace Vorel.Saving.Cloud;

/// <summary>Syncs the declared values with the account server. Changes made offline are queued, also across restarts; nothing is lost.
/// This file: startup, state and timers. The others: the queue, the player's identity, reading.</summary>
public sealed partial class CloudSaving : ICloudSaving, IDisposable
{
    const string DebugTag = "CloudSaving", IsSentSuffix = "IsSent", KeysPath = "CloudSaving/CloudSaveKeys";
    const string ReadKey = "CloudSaveReadHasOccurred", ForceSyncKey = "CloudSavingForceSyncRequested", SendLocalKey = "SendLocalCloudDataOnLaunch";
    const string WildcardListKey = "com.vorel.saving.cloud.WildcardKeys", ActiveKey = "com.vorel.saving.cloud.CloudSavingActive";
    const float TimeBetweenRequestAttempts = 5, MaxRequestAttemptTime = 60;

    bool _initialized, _configurationFileReceived;
    CloudConfiguration? _configuration;
    CloudKeys? _cloudKeys;
    Func<KeyValue, string, string>? merge;
    Timer? _batchTimer;
    readonly List<TableKey> _keysToSend = [], _sentKeys = [];
    int _currentBatchCount;
    bool _isInternetReachable, _sendLocalDataOnLaunch, _validateUserOnInternetReturn, _readUserDataOnInternetReturn, _validationInProgress, _isUserValidated;
    Timer? _validationAttemptTimer, _readAttemptTimer;
    float _validationAttemptTime, _readAttemptTime;
    bool _readingData;
    Action? _readComplete, _onValidateSuccess, _onValidateFailure;
    CloudSavingLogger _logger = new();

    public CloudSaving() => UpdateRunner.UpdateCallback += UpdateTimers;

    public void Dispose()
    {
        UpdateRunner.UpdateCallback -= UpdateTimers;
        VorelInternetReachability.Current?.ReachabilityChanged -= OnReachabilityChanged;
        _configuration?.ServerResponseReceived -= OnConfigurationReceived;
    }

    static SaveManager Store => SaveManager.Instance;
    static string PublicId => CloudUserData.Instance.PublicId;
    static string PrivateId => VorelUserData.Instance.PrivateId;
    TableKey[] Tables => _cloudKeys?.Keys ?? [];

    public static bool IsReadComplete => Store.Load(ReadKey, false);
    public bool IsReading => _readingData;
    public bool IsUserValidated => _isUserValidated;

    /// <summary>A handler added after the installation's only read is called immediately.</summary>
    public event Action ReadComplete
    {
        add
        {
            if (value != null && IsReadComplete) value();
            else _readComplete += value;
        }
        remove => _readComplete -= value;
    }

    /// <summary>Sends all queued changes once their number reaches the limit.</summary>
    public int CurrentBatchCount
    {
        get => _currentBatchCount;
        set
        {
            _currentBatchCount = value;
            if (_configuration != null && value >= _configuration.BatchLimit) SendChangedValues();
        }
    }

    public void Initialize(Action? onInitialized, Action? initializationFailed)
    {
        if (_initialized)
        {
            onInitialized?.Invoke();
            return;
        }
        _logger = new(DebugTag);
        var keys = Resources.Load<CloudKeys>(KeysPath);
        if (keys == null)
        {
            Devorel.LogError(DebugTag, "Unable to locate the CloudKeys which should be in the resources folder: " + KeysPath);
            initializationFailed?.Invoke();
            return;
        }
        _isInternetReachable = VorelInternetReachability.Instance.IsInternetReachable;
        VorelInternetReachability.Instance.ReachabilityChanged += OnReachabilityChanged;
        _sendLocalDataOnLaunch = Store.Load(SendLocalKey, false);

        _configuration = Configurations.DynamicConfiguration.Create<CloudConfiguration>();
        _configuration.ServerResponseReceived += OnConfigurationReceived;
        _configuration.Load();
        CloudUserData.Instance.LoadData(OnUserDataLoaded);
        VorelUserData.Instance.LoadData(OnUserDataLoaded);

        merge = keys.Merge;
        _cloudKeys = EngineObject.Copy(keys);
        AddICloudKeys(_cloudKeys.ICloudKeys);
        AddKnownWildcardKeys();
        foreach (var table in Tables)
            foreach (var it in table.SaveKeys)
                if (!it.IsWildcard) LoadLocalValue(it);
        AllowSecondRead();
        RequeueUnsent();

        _batchTimer = new(_configuration.BatchTime);
        _batchTimer.OnDone = () =>
        {
            SendChangedValues();
            _batchTimer.Restart();
        };
        _batchTimer.Start();
        _initialized = true;
        onInitialized?.Invoke();
    }

    public static void AddICloudKeys(ICloudKey[] iCloudKeys)
    {
        foreach (var it in iCloudKeys) Store.AddCloudKey(it.KeyName, it.IsEncrypted);
    }

    static void LoadLocalValue(KeyValue it)
    {
        Store.AddCloudKey(it.KeyName, it.IsEncrypted);                                    // or a value in the secure file would read as missing
        it.Undeclared = !Store.ContainsKey(it.KeyName);
        it.Value = LoadAsText(it);
    }

    static string LoadAsText(KeyValue it) =>
        it.HasType(KeyValueType.Int) ? Store.Load(it.KeyName, 0).ToString(CultureInfo.CurrentCulture) :
        it.HasType(KeyValueType.Float) ? Store.Load(it.KeyName, 0f).ToString(CultureInfo.CurrentCulture) :
        Store.Load(it.KeyName, "");

    // Earlier builds skipped the installation's only read because of values that nobody had changed.
    void AllowSecondRead()
    {
        if (Store.Load(ForceSyncKey, false) && !Array.Exists(Tables, table => table.SaveKeys.Exists(it => it.CancelRead))) Store.Save(ReadKey, false);
    }

    void UpdateTimers()
    {
        _batchTimer?.Update();
        _validationAttemptTimer?.Update();
        _readAttemptTimer?.Update();
    }

    void OnUserDataLoaded()
    {
        if (CloudUserData.Instance.UserDataLoaded && VorelUserData.Instance.UserDataLoaded) ValidateUser(null, null);
    }

    void OnConfigurationReceived(Configurations.DynamicConfiguration configuration)
    {
        configuration.ServerResponseReceived -= OnConfigurationReceived;
        _configurationFileReceived = true;
        _logger.DisplayLogs = _configuration!.DebugLogging;
        ValidateUser(null, null);
    }

    void OnReachabilityChanged(bool isReachable)
    {
        _isInternetReachable = isReachable;
        if (!isReachable) return;
        if (_validateUserOnInternetReturn)
        {
            _validateUserOnInternetReturn = false;
            ValidateUser(null, null);
        }
        else if (_readUserDataOnInternetReturn)
        {
            _readUserDataOnInternetReturn = false;
            ReadCloudData();
        }
        else SendChangedValues();
    }

    static bool IsTooLarge(long code) => code is 413 or 414 or 431;

    static void LogHttpError(long code, string location) => VorelTelemetry.LogEvent("CloudSavingHttpError", new()
    {
        ["http_error_code"] = code.ToString(CultureInfo.InvariantCulture), ["location"] = location,
    });

    void SendLocalDataNextTime()
    {
        Store.Save(SendLocalKey, true);
        _sendLocalDataOnLaunch = true;
    }
}
