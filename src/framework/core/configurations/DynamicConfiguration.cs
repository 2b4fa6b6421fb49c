using Vorel.Authentication.Services;
using Vorel.Configurations.Analytics;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>A named set of tunable values. They come from a local copy at once and from the data server later.
/// Subscribe to `Updated` before calling `Load`, which raises it for the first time.</summary>
public abstract class DynamicConfiguration : DataAsset
{
    public enum Location { None = 0, Local = 1, DataServer = 2, AbTest = 8 }

    public const string DebugTag = "DynamicConfiguration";

    public static readonly IReadOnlyDictionary<Location, string> LocationMap = new Dictionary<Location, string>
    {
        [Location.Local] = "local",
        [Location.DataServer] = "dataServer",
        [Location.AbTest] = "abTest",
    };

    static IUserProperties? s_userProperties;
    static DynamicConfiguration() => Statics.OnReset(() => s_userProperties = null);

    /// <summary>Receives each configuration's location, that is, where its values come from.</summary>
    public static IUserProperties? UserProperties { set => s_userProperties = value; }

    public JsonFile? Configuration;
    public bool IsGdprComplianceRequired = true;

    readonly Metadata _metadata = new();
    Location _location = Location.Local, _previousLocation = Location.None;

    public event Action<DynamicConfiguration>? Updated;
    public event Action<DynamicConfiguration>? ServerResponseReceived;
    public event Action<DynamicConfiguration>? ErrorReceived;

    public bool DidReceiveDataServerCallback { get; private set; }
    public bool DidReceiveDataFromServer { get; private set; }

    public abstract string Key { get; }
    public virtual bool IsCacheEnabled => true;

    public static T Create<T>() where T : DynamicConfiguration, new() => Make<T>();

    protected override void OnEnabled()
    {
        DataServerClient.OnDataServerInitialized += OnDataServerClientInitialized;
        _metadata.VersionChanged += OnVersionChanged;
    }

    protected override void OnDisabled()
    {
        DataServerClient.OnDataServerInitialized -= OnDataServerClientInitialized;
        _metadata.VersionChanged -= OnVersionChanged;
    }

    public virtual void Load() => Load(Key);

    public virtual void Load(string key)
    {
        if (!IsCacheEnabled) DataServerClient.DeleteFromCache(key);
        string? path = DataServerClient.GetLocalFilePath(key);
        if (!DataServerClient.IsInstanceNull || string.IsNullOrEmpty(path) || !IsCacheEnabled)
        {
            OnDataServerClientInitialized();
            return;
        }
        // The server is asked as soon as the client exists.
        var file = Make<JsonFile>();
        file.Initialize(path);
        Reload(file);
    }

    public void LoadFromJsonString(string? json)
    {
        if (string.IsNullOrEmpty(json)) return;
        var file = Make<JsonFile>();
        file.FileKey = Key;
        file.ParseFromString(json);
        Reload(file);
    }

    public virtual void Reload(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        Preprocess(file!);
        UpdateUserProperties();
        if (file.IsEqualByValue(Configuration)) return;

        Configuration = file;
        _metadata.Load(file!.Values);
        Read(file);
        Devorel.Log(DebugTag, $"Updated configuration: \"{Key}\".");
        if (IsDeviceAuthenticated()) WriteDebugFile(file);
        InvokeUpdatedEvent(this);
    }

    // On a full disk, testers do without the copy.
    void WriteDebugFile(JsonFile file)
    {
        try { file.WriteFile(DataServerClient.GetDebugFilePath(Key) ?? ""); }
        catch (Exception error) when (FileErrors.Is(error)) { }
    }

    /// <summary>An error in one configuration must not reach the module that loads it: others wait for that module.</summary>
    protected void Read(JsonFile file)
    {
        try { LoadFromJsonFile(file); }
        catch (Exception error) { Log.Error($"{Key}.json could only be read in part: {error}"); }
    }

    /// <summary>Reads the subclass's own fields. May run more than once for a file.</summary>
    public abstract void LoadFromJsonFile(JsonFile file);

    protected virtual void Preprocess(JsonFile file) { }
    protected virtual void OnVersionChanged(Version previous, Version current) { }
    public virtual void OnFieldsModified() => InvokeUpdatedEvent(this);
    public void InvokeUpdatedEvent(DynamicConfiguration configuration) => Updated?.Invoke(configuration);
    public void SetLocation(Location location) => _location = location;

    public static bool ContainsContent(JsonFile? file) => file != null && file.Values.Count > 0;
    public static bool IsDeviceAuthenticated() => CoreServices.Get<IAuthenticationService>()?.IsAuthenticated ?? false;

    void UpdateUserProperties()
    {
        if (_location == _previousLocation) return;
        if (s_userProperties != null) s_userProperties["CONFIG_" + Key.ToUpperInvariant()] = LocationMap[_location];
        _previousLocation = _location;
    }

    void OnDataServerClientInitialized()
    {
        IsGdprComplianceRequired = DataServerClient.IsGdprComplianceRequired(Key);
        JsonFile file = DataServerClient.GetJsonFileForKey(Key, OnDataServerResponse);
        if (IsCacheEnabled) Reload(file);
    }

    void OnDataServerResponse(DataServerRequest? request)
    {
        if (request == null) return;
        DidReceiveDataServerCallback = true;
        IsGdprComplianceRequired = request.IsGdprComplianceRequired;
        if (request.DidError || string.IsNullOrEmpty(request.Data))
        {
            OnServerResponseError(request);
            return;
        }
        _location = Location.DataServer;
        LoadFromJsonString(request.Data);
        DidReceiveDataFromServer = true;
        ServerResponseReceived?.Invoke(this);
    }

    public virtual void OnServerResponseError(DataServerRequest request) => ErrorReceived?.Invoke(this);
}

/// <summary>For components that receive a configuration.</summary>
public interface IConfigurable<T>
{
    T Configuration { set; }
}

[AttributeUsage(AttributeTargets.All)]
public sealed class IgnoreJsonCreationAttribute : Attribute;
