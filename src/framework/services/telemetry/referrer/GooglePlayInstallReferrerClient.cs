using Vorel.Debugging;
using Vorel.Json;
using Vorel.Utilities;

namespace Vorel.Analytics.GooglePlay;

/// <summary>Where an installation came from, as reported by the store.</summary>
public class GooglePlayInstallReferrerDetails
{
    public bool GooglePlayInstant { get; set; }
    public long InstallBeginTimestampSeconds { get; set; }
    public string? InstallReferrer { get; set; }
    public long ReferrerClickTimestampSeconds { get; set; }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"\"{nameof(GooglePlayInstallReferrerDetails)}\" (GooglePlayInstant=\"{GooglePlayInstant}\" InstallBeginTimestampSeconds=\"{InstallBeginTimestampSeconds}\" " +
        $"InstallReferrer=\"{InstallReferrer}\" ReferrerClickTimestampSeconds=\"{ReferrerClickTimestampSeconds}\")");
}

/// <summary>The store's referrer service. Answers by calling the client's five `On...` methods, from any thread.</summary>
public interface IInstallReferrerService
{
    bool IsConnected { get; }
    void Connect(GooglePlayInstallReferrerClient client);
    void Disconnect();
    string? ReferrerDetailsJson { get; }
}

/// <summary>Queries the store once per installation, saves the answer, and reports it at every start.</summary>
public class GooglePlayInstallReferrerClient
{
    public static class PlayerPrefKeys
    {
        const string s_prefix = nameof(GooglePlayInstallReferrerClient);
        public const string ReferrerDetailsJson = s_prefix + "ReferrerDetailsJson";
    }

    readonly IInstallReferrerService service;
    readonly Queue<Action> _queuedActions = new();
    GooglePlayInstallReferrerDetails? _details;
    volatile bool _isConnecting;
    Action? _connected;
    bool isListening;

    public event Action<GooglePlayInstallReferrerDetails>? DetailsReceived;

    public GooglePlayInstallReferrerClient(IInstallReferrerService? service = null)
    {
        this.service = service ?? new NullReferrerService();
        _details = Read(ReferrerDetailsJson);
    }

    public GooglePlayInstallReferrerDetails? Details => _details;

    string? ReferrerDetailsJson
    {
        get => Prefs.GetString(PlayerPrefKeys.ReferrerDetailsJson) is { Length: > 0 } text ? text : null;
        set => Post(() => Prefs.Set(PlayerPrefKeys.ReferrerDetailsJson, value ?? ""));
    }

    public void RequestDetails()
    {
        if (_details != null)
        {
            OnDetailsReceived(_details);
            return;
        }
        if (IsConnected()) return;
        _connected = RefreshReferrerDetails;
        _connected += Disconnect;
        Connect();
    }

    public void Connect()
    {
        if (_isConnecting) return;
        _isConnecting = true;
        if (!isListening) UpdateRunner.UpdateCallback += RunQueuedActions;
        isListening = true;
        service.Connect(this);
    }

    public void Disconnect()
    {
        if (!_isConnecting && !IsConnected()) return;
        _isConnecting = false;
        service.Disconnect();
    }

    public bool IsConnected() => service.IsConnected;
    public string? GetReferrerDetailsJson() => IsConnected() ? service.ReferrerDetailsJson : null;

    public void RefreshReferrerDetails()
    {
        if (GetReferrerDetailsJson() is not { Length: > 0 } text || Read(text) is not { } details) return;
        ReferrerDetailsJson = text;
        _details = details;
        OnDetailsReceived(details);
    }

    public void OnDetailsReceived(GooglePlayInstallReferrerDetails details)
    {
        ArgumentNullException.ThrowIfNull(details);
        DetailsReceived?.Invoke(details);
    }

    public void OnServiceConnected() => HandleResponse("OK", Log.Info, () => _connected?.Invoke());
    public void OnServiceDisconnected() => HandleResponse("SERVICE_DISCONNECTED", Log.Info);
    public void OnServiceUnavailable() => HandleResponse("SERVICE_UNAVAILABLE", Log.Warning);
    public void OnFeatureUnsupported() => HandleResponse("FEATURE_NOT_SUPPORTED", Log.Debug);
    public void OnDeveloperError() => HandleResponse("DEVELOPER_ERROR", Log.Error);

    void HandleResponse(string code, Action<string> log, Action? onHandled = null)
    {
        _isConnecting = false;
        Post(() =>
        {
            log("InstallReferrerClient.InstallReferrerResponse." + code);
            onHandled?.Invoke();
        });
    }

    void Post(Action work)
    {
        lock (_queuedActions) _queuedActions.Enqueue(work);
    }

    void RunQueuedActions()
    {
        while (true)
        {
            Action? work;
            lock (_queuedActions)
                if (!_queuedActions.TryDequeue(out work)) return;
            work();
        }
    }

    // Treats corrupt text as missing, so that the store is queried again.
    static GooglePlayInstallReferrerDetails? Read(string? text)
    {
        if (string.IsNullOrEmpty(text)) return null;
        try
        {
            return JsonUtility.Read<GooglePlayInstallReferrerDetails>(text);
        }
        catch (System.Text.Json.JsonException error)
        {
            Devorel.LogWarning(nameof(GooglePlayInstallReferrerClient), error.Message);
            return null;
        }
    }

    /// <summary>Desktop programs have no store to query.</summary>
    sealed class NullReferrerService : IInstallReferrerService
    {
        public bool IsConnected => false;
        public string? ReferrerDetailsJson => null;
        public void Connect(GooglePlayInstallReferrerClient client) => client.OnFeatureUnsupported();
        public void Disconnect() { }
    }
}
