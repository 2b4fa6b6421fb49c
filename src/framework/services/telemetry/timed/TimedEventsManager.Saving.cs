using System.Security.Cryptography;
using System.Text;
using Vorel.Json;
using Vorel.Saving;

namespace Vorel.Analytics.TimedEvents;

/// <summary>Saves running timers with a hash, so that an interrupted run still counts.</summary>
public sealed partial class TimedEventsManager
{
    static string TimerValidationHashSalt => Host.AppId;

    string TimerValidationHashKey => _saveManagerKey + "Validation";

    public void SaveTimers(string key, Dictionary<string, TelemetryTimer> eventTimers)
    {
        string json = SerializeEventTimers(eventTimers);
        if (json.Length > 0) SaveManager.Instance.Save(key, json, true);
        SaveManager.Instance.Save(TimerValidationHashKey, GetMd5HashString(TimerValidationHashSalt + json), true);
        DebugLogAll("Saved", eventTimers);
    }

    public Dictionary<string, TelemetryTimer> LoadTimers(string key)
    {
        var store = SaveManager.Instance;
        string json = store.Load(key, ""), hash = store.Load(TimerValidationHashKey, "");
        if (json.Length == 0 || string.Equals(hash, GetMd5HashString(TimerValidationHashSalt + json), StringComparison.OrdinalIgnoreCase))
        {
            var timers = DeserializeEventTimers(json);
            DebugLogAll("Loaded", timers);
            return timers;
        }
        DebugLog("Failed to load timed events.");
        VorelTelemetry.LogDebug("Failed to load timed events. Invalid hash.", null);
        OnLoadValidationFailed?.Invoke();
        return [];
    }

    void DebugLogAll(string operation, Dictionary<string, TelemetryTimer> eventTimers)
    {
        if (!IsDebugEnabled || eventTimers.Count == 0) return;
        foreach (var (name, timer) in eventTimers) DebugLog(operation + " timed event \"{0}\" ({1:N6}).", name, timer.AccumulatedTime);
        DebugLog(operation + " {0} timed events.", eventTimers.Count);
    }

    public void ClearTimers()
    {
        _eventTimers.Clear();
        SaveTimers(_saveManagerKey, _eventTimers);
    }

    public void FlushSavedTimers()
    {
        foreach (var (name, timer) in LoadTimers(_saveManagerKey)) _eventTimers.TryAdd(name, timer);
        if (_eventTimers.Count > 0) DebugLog("Flushing {0} timed events...", _eventTimers.Count);
        foreach (string name in _eventTimers.Keys.ToArray()) FlushTimedEvent(name);
        SaveTimers(_saveManagerKey, _eventTimers);
    }

    public static string SerializeEventTimers(Dictionary<string, TelemetryTimer> eventTimers)
    {
        var all = new JsonTable();
        foreach (var (name, timer) in eventTimers) all[name] = timer.ToHashtable();
        return all.ToJson();
    }

    public static Dictionary<string, TelemetryTimer> DeserializeEventTimers(string? json)
    {
        var timers = new Dictionary<string, TelemetryTimer>();
        foreach (DictionaryEntry entry in json.HashtableFromJson())
        {
            if (entry.Value is not Hashtable saved) continue;
            var timer = timers[(string)entry.Key] = new((string)entry.Key, "");
            timer.FromHashtable(saved);
        }
        return timers;
    }

    public string GetSessionId() => GetMd5HashString($"{Host.DeviceId}{_initializationTime.Ticks}");
    public string GetEventId(string sessionId) => $"{sessionId}_{_eventCount++}";

    public static string GetParametersString(Dictionary<string, string>? parameters) =>
        string.Join(", ", (parameters ?? []).Select(it => $"{it.Key}: {it.Value}"));

    /// <summary>Detects corrupt text. Not meant as protection against tampering.</summary>
    public static string GetMd5HashString(string input) => Convert.ToHexString(MD5.HashData(Encoding.UTF8.GetBytes(input)));
}
