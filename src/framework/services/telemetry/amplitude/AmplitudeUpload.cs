using System.Security.Cryptography;
using System.Text;
using Vorel.Json;
using Vorel.Utilities;
using Vorel.VorelNetwork;

namespace Vorel.Analytics.Amplitude;

/// <summary>Sends events in batches to the configured address. Without a key it neither stores nor sends anything.</summary>
sealed class AmplitudeUpload
{
    const double UploadInterval = 30;
    const int MaxQueued = 1000;                                                           // kept while offline

    // The device ID also protects the saved games, so only a hash of it is sent.
    static string HashedDeviceId => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes("analytics" + Host.DeviceId)))[..32];

    readonly List<Dictionary<string, object?>> queue = [];
    Dictionary<string, Dictionary<string, object>> propertyChanges = [];                  // user properties changed since the last event
    WebRequest? request;
    int sentCount;
    double nextUpload;
    bool isListening;

    public string Key = "", Address = "";
    public string? UserId;

    bool CanSend => Key.Length > 0 && HouseNetwork.IsSecure(Address);                     // each event identifies the player

    public void SetUserProperties(Dictionary<string, object> properties)
    {
        if (CanSend) propertyChanges["$set"] = new(properties);
    }

    public void ChangeUserProperty(string operation, string key, object value)
    {
        if (Key.Length == 0) return;
        if (!propertyChanges.TryGetValue(operation, out var changes)) propertyChanges[operation] = changes = [];
        changes[key] = value is Dictionary<string, object> table ? new Dictionary<string, object>(table) : value;  // copied: callers reuse their table
    }

    public void QueueEvent(string name, Dictionary<string, object>? properties)
    {
        if (!CanSend || queue.Count >= MaxQueued) return;
        queue.Add(new()
        {
            ["user_id"] = UserId,
            ["device_id"] = HashedDeviceId,
            ["event_type"] = name,
            ["time"] = new DateTimeOffset(Time.Utc).ToUnixTimeMilliseconds(),
            ["event_properties"] = new Dictionary<string, object>(properties ?? []),
            ["user_properties"] = propertyChanges,
        });
        propertyChanges = [];
        if (!isListening) UpdateRunner.UpdateCallback += Update;
        isListening = true;
    }

    public void Stop() => UpdateRunner.UpdateCallback -= Update;

    void Update()
    {
        if (request is { IsOver: true })
        {
            if (request.StatusCode is >= 200 and < 300 or 400) queue.RemoveRange(0, sentCount);  // 400: will never be accepted
            request = null;
        }
        if (request != null || queue.Count == 0 || Time.WallClock < nextUpload) return;
        nextUpload = Time.WallClock + UploadInterval;
        sentCount = queue.Count;
        Dictionary<string, object> batch = new() { ["api_key"] = Key, ["events"] = queue };
        request = new("POST", Address) { Body = Encoding.UTF8.GetBytes(JsonUtility.Write(batch)), ContentType = "application/json" };
        request.Send();
    }
}
