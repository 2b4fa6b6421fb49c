using System.Security.Cryptography;
using System.Text;
using Vorel.Json;
using Vorel.Utilities;
using Vorel.VorelNetwork;

namespace Vorel.Analytics.Amplitude;

/// <summary>Sends events in batches to the address in the settings. Without a key it keeps and sends nothing.</summary>
sealed class AmplitudeUpload
{
    const double Pause = 30;
    const int Most = 1000;                                                                // kept while there is no connection

    // The machine's own id also locks its saved games, so only this trace of it leaves the house.
    static string Device => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes("analytics" + Host.Id)))[..32];

    readonly List<Dictionary<string, object?>> waiting = [];
    Dictionary<string, Dictionary<string, object>> changes = [];                          // of the user's properties, since the last event
    WebRequest? request;
    int sent;
    double next;
    bool isListening;

    public string Key = "", Address = "";
    public string? UserId;

    bool CanSend => Key.Length > 0 && HouseNetwork.MayTellSecrets(Address);               // each event names the player

    public void Properties(Dictionary<string, object> properties)
    {
        if (CanSend) changes["$set"] = new(properties);
    }

    public void Change(string operation, string key, object value)
    {
        if (Key.Length == 0) return;
        if (!changes.TryGetValue(operation, out var all)) changes[operation] = all = [];
        all[key] = value is Dictionary<string, object> table ? new Dictionary<string, object>(table) : value;    // the caller uses its table again
    }

    public void Event(string name, Dictionary<string, object>? properties)
    {
        if (!CanSend || waiting.Count >= Most) return;
        waiting.Add(new()
        {
            ["user_id"] = UserId,
            ["device_id"] = Device,
            ["event_type"] = name,
            ["time"] = new DateTimeOffset(Time.Utc).ToUnixTimeMilliseconds(),
            ["event_properties"] = new Dictionary<string, object>(properties ?? []),
            ["user_properties"] = changes,
        });
        changes = [];
        if (!isListening) UpdateRunner.UpdateCallback += Update;
        isListening = true;
    }

    public void Stop() => UpdateRunner.UpdateCallback -= Update;

    void Update()
    {
        if (request is { IsOver: true })
        {
            if (request.Code is >= 200 and < 300 or 400) waiting.RemoveRange(0, sent);    // 400: it will never be taken
            request = null;
        }
        if (request != null || waiting.Count == 0 || Time.WallClock < next) return;
        next = Time.WallClock + Pause;
        sent = waiting.Count;
        Dictionary<string, object> batch = new() { ["api_key"] = Key, ["events"] = waiting };
        request = new("POST", Address) { Body = Encoding.UTF8.GetBytes(JsonUtility.Write(batch)), BodyKind = "application/json" };
        request.Send();
    }
}
