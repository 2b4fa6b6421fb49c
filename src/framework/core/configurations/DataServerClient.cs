using Vorel.Json;
using Vorel.Networking;
using Vorel.Patterns.Singleton;
using Vorel.Projects;
using Vorel.VorelNetwork;

namespace Vorel.Configurations;

public enum DataServerCallbackMode { Single, Additive }

/// <summary>An extra parameter for every request. The value goes into the URL as it is.</summary>
public interface IParameterProvider
{
    string Key { get; }
    string Value { get; }
}

/// <summary>Remote configuration: requests the current content of keys from the server. Callers get the best local copy
/// at once and the server's response through a callback.</summary>
public partial class DataServerClient : SingletonComponent<DataServerClient>
{
    public const string HashKey = ":hash";
    public const string HashSameKey = "same";
    public const string ErrorKey = "error";
    public const string QueryKey = "query";
    public const string ClientCountryCodeKey = "ClientCountryCode";
    public const string HashAlgorithm = "SHA256";
    public const float BatchTime = 1;
    public const int BatchRequestSize = 200;
    public const int RequestTimeout = 10;
    public const string GooglePlayPlatformName = "GooglePlay";

    /// <summary>Part of the protocol, but unused in this program.</summary>
    public const string ClientRegionCodeKey = "ClientRegionCode";
    public const string DataServerObjectNameKey = "DataServerClient";
    public const string AmazonPlatformName = "Amazon";
    public const string iOSPlatformName = "iOS";
    public const string ModuleVersion = "dev";
    public const string AndroidDefaultsDirectory = "Defaults";

    const string ConfigVersionKey = "CONFIG_VERSION";

    public static class ParameterKeys
    {
        public const string VersionKey = "v";
        public const string BrandKey = "b";
        public const string AppNameKey = "a";
        public const string PlatformKey = "p";
        public const string QueryParameterKey = "s";
        public const string RequestIDKey = "rid";
        public const string UuidKey = "uuid";
    }

    DataServerCallbackMode _callbackMode;
    bool _isInternetReachable = true, _isProcessingQueue, _isInitialized, _isRequestListLocked;
    string _serverUrl = "";
    readonly OrderedDictionary<string, string> _parameters = [];
    readonly OrderedDictionary<string, DataServerRequest> _requests = [];
    readonly List<IParameterProvider> _parameterProviders = [];
    readonly List<Action> _onRequestListUnlocked = [];
    int _waitingForRequests;
    float _timeoutTime;
    DataServerClientConfiguration? _configuration;
    Coroutine? _batchTimer;

    public void Initialize(ConfigurationsSettings settings, string url, DataServerCallbackMode callbackMode)
    {
        if (_configuration == null)
        {
            _configuration = DynamicConfiguration.Create<DataServerClientConfiguration>();
            _configuration.Updated += _ => _serverUrl = _configuration.ProductionURL;
            var builtIn = DataAsset.Make<JsonFile>();                   // names the server: this configuration is never cached, so there is no newer copy yet
            builtIn.Initialize(GetResourcesFilePath(_configuration.Key));
            _configuration.Reload(builtIn);
            _configuration.Load();
            _serverUrl = _configuration.ProductionURL;
        }
        if (!string.IsNullOrEmpty(url)) _serverUrl = url;

        _parameters[ParameterKeys.VersionKey] = Host.Version;
        _parameters[ParameterKeys.BrandKey] = settings.BrandName;
        _parameters[ParameterKeys.AppNameKey] = settings.AppName;
        _parameters[ParameterKeys.PlatformKey] = GooglePlayPlatformName + UniqueProjectIdentifier.GlobalIdentifier;

        if (VorelInternetReachability.Current is { } internet)
        {
            internet.ReachabilityChanged -= OnReachabilityChanged;
            internet.ReachabilityChanged += OnReachabilityChanged;
        }
        DeleteOutdatedCache(Host.Version);

        _isInitialized = true;
        _callbackMode = callbackMode;
        s_onDataServerInitialized?.Invoke();
    }

    static void DeleteOutdatedCache(string version)
    {
        if (version.Length > 0 && Prefs.GetString(ConfigVersionKey) != version) Cache.Delete();
        Prefs.Set(ConfigVersionKey, version);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopCoroutines();
        _requests.Clear();
        VorelInternetReachability.Current?.ReachabilityChanged -= OnReachabilityChanged;
        s_onDataServerInitialized = null;
    }

    public void Add(IParameterProvider provider)
    {
        ArgumentNullException.ThrowIfNull(provider);
        if (!_parameterProviders.Contains(provider)) _parameterProviders.Add(provider);
    }

    public void Remove(IParameterProvider provider)
    {
        ArgumentNullException.ThrowIfNull(provider);
        _parameterProviders.Remove(provider);
    }

    public void Request(DataServerRequest request) => QueueRequest(request);

    public void QueueRequest(DataServerRequest request)
    {
        if (!_requests.TryGetValue(request.Key, out var queued)) _requests.Add(request.Key, request);
        else if (_callbackMode == DataServerCallbackMode.Additive) queued.RequestCallback += request.RequestCallback;
        else
        {
            request.SetError(DataServerRequestError.Duplicate, "DataServerClient: Duplicate Request Already in Queue: " + request.Key);
            request.RequestComplete();
        }
        if (_isInitialized && HasUnsentRequests) StartBatchTimer();
    }

    bool HasUnsentRequests => _requests.Values.Any(it => !it.IsSent);

    void StartBatchTimer()
    {
        _batchTimer?.Stop();
        _batchTimer = Run(BatchTimer());
    }

    IEnumerator BatchTimer()
    {
        do
        {
            yield return Wait.Seconds(BatchTime);
            DispatchQueuedRequests();
        }
        while (HasUnsentRequests);
    }

    void DispatchQueuedRequests()
    {
        // The first batch waits for the test groups, which are part of its URL.
        if (IsOffline || !s_abTestingInitialized || !HasUnsentRequests) return;
        if (!_isInternetReachable)
        {
            HandleSendingError(DataServerRequestError.NoInternet, "DataServerClient: No Internet");
            StopCoroutines();
            return;
        }
        if (_isProcessingQueue) return;

        RemoveCanceledRequests();
        var batch = _requests.Values.Where(it => !it.IsSent).Take(BatchRequestSize).ToList();
        if (batch.Count == 0) return;
        foreach (var request in batch) request.IsSent = true;
        Run(SendBatch(BuildUrl([.. batch.Select(it => it.Hash.Length > 0 ? $"{it.Key}:{it.Hash}" : it.Key)])));
    }

    string BuildUrl(List<string> keys)
    {
        string url = _serverUrl;
        if (_parameters.Count > 0) url += "query?" + string.Join('&', _parameters.Select(it => $"{it.Key}={Uri.EscapeDataString(it.Value)}"));
        url += $"&{ParameterKeys.QueryParameterKey}=" + Uri.EscapeDataString(VorelJson.JSONEncode(keys, false, false)!.Replace(" ", ""));
        if (!HouseNetwork.IsSecure(url)) return url;                                      // the extra parameters identify the player
        foreach (var provider in _parameterProviders)
            if (!string.IsNullOrEmpty(provider.Key) && provider.Value is { } value) url += $"&{provider.Key}={value}";
        return url;
    }

    IEnumerator SendBatch(string url)
    {
        _waitingForRequests++;
        _timeoutTime = Time.Now + RequestTimeout;
        var web = new WebRequest("GET", url);
        yield return web.Send();
        _waitingForRequests = Math.Max(0, _waitingForRequests - 1);

        if (web.Error.Length > 0)
        {
            HandleSendingError(DataServerRequestError.ServerError, "DataServerClient: Received error response from Data Server: " + web.Error);
            yield break;
        }
        try
        {
            ParseData(System.Text.Encoding.UTF8.GetString(web.Data));
        }
        catch (Exception error)
        {
            Log.Error($"Exception encountered whilst parsing DataServerClient Parsing\nException: {error}");
        }
    }

    protected override void OnFrame()
    {
        if (_waitingForRequests >= 1 && Time.Now > _timeoutTime)
            HandleSendingError(DataServerRequestError.Unknown, "DataServerClient: Request timeout:" + RequestTimeout);
    }

    void OnReachabilityChanged(bool isReachable)
    {
        _isInternetReachable = isReachable;
        if (isReachable && HasUnsentRequests) DispatchQueuedRequests();
    }

    // Notifies all waiting requests. Those with a callback stay queued and are sent again later.
    void HandleSendingError(DataServerRequestError type, string message)
    {
        _isRequestListLocked = true;
        try
        {
            foreach (var request in _requests.Values.ToArray())
            {
                request.Reset();
                request.SetError(type, message);
                request.RequestComplete();
            }
        }
        finally
        {
            _isRequestListLocked = false;
            foreach (Action action in _onRequestListUnlocked.ToArray()) action();
            _onRequestListUnlocked.Clear();
            _waitingForRequests = 0;
            RemoveCanceledRequests();
        }
    }

    void RemoveCanceledRequests()
    {
        foreach (var request in _requests.Values.Where(it => it.IsCanceled).ToArray()) _requests.Remove(request.Key);
    }

    void CompleteRequest(DataServerRequest request)
    {
        if (_isRequestListLocked)
        {
            _onRequestListUnlocked.Add(() => CompleteRequest(request));
            return;
        }
        _requests.Remove(request.Key);
        request.RequestComplete();
    }
}
