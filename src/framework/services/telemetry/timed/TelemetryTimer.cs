using Vorel.Json;

namespace Vorel.Analytics.TimedEvents;

/// <summary>Measures the duration of one named activity in real time.</summary>
public class TelemetryTimer(string eventName, string parametersJson)
{
    public const string SerializedIdKey = "EVENT_ID";
    public const string SerializedNameKey = "EVENT_NAME";
    public const string SerializedTimeKey = "ACCUMULATED_TIME";
    public const string SerializedParametersKey = "PARAMETERS_JSON";
    public const string ParametersStringDelimiter = "; ";

    const double MaxFrameTime = 1;

    double lastUpdate;

    public bool IsHandlingPauseManager { get; set; }
    public bool IsStarted { get; private set; }
    public float AccumulatedTime { get; set; }
    public string? EventId { get; set; }
    public string EventName { get; set; } = eventName;
    public string ParametersJson { get; set; } = parametersJson;

    public void Reset() => (AccumulatedTime, IsStarted) = (0, false);
    public void Stop() => IsStarted = false;

    public void Start(bool reset)
    {
        if (reset) Reset();
        (IsStarted, lastUpdate) = (true, Time.WallClock);
    }

    /// <summary>Ignores frames longer than a second: the program was suspended, so nobody played.</summary>
    public void Update()
    {
        double elapsed = Time.WallClock - lastUpdate;
        lastUpdate = Time.WallClock;
        if (!IsStarted || (IsHandlingPauseManager && Time.IsPaused)) return;
        if (elapsed <= MaxFrameTime) AccumulatedTime += (float)elapsed;
        else
            VorelTelemetry.LogEvent("DEBUG.Timer.DeltaTime", new()
            {
                ["AccumulatedTime"] = AccumulatedTime.ToString(CultureInfo.CurrentCulture),
                ["UnscaledDeltaTime"] = ((float)elapsed).ToString(CultureInfo.CurrentCulture),
                ["EventName"] = EventName,
            });
    }

    public Dictionary<string, string> ParametersDictionary
    {
        get
        {
            var all = new Dictionary<string, string>();
            foreach (DictionaryEntry entry in ParametersJson.HashtableFromJson())
                if (entry.Value?.ToString() is { } value) all[(string)entry.Key] = value;
            return all;
        }
    }

    public string ParametersString => JsonToParametersString(ParametersJson);

    /// <summary>Sorted by name, without the event ID.</summary>
    public static string JsonToParametersString(string? json) => string.Join(ParametersStringDelimiter, json.HashtableFromJson()
        .Cast<DictionaryEntry>().Select(it => (key: (string)it.Key, value: it.Value))
        .Where(it => it.key != SerializedIdKey).OrderBy(it => it.key, StringComparer.Ordinal).Select(it => $"{it.key}: {it.value}"));

    public Hashtable ToHashtable() => new JsonTable
    {
        [SerializedNameKey] = EventName,
        [SerializedTimeKey] = AccumulatedTime,
        [SerializedParametersKey] = ParametersJson,
        [SerializedIdKey] = EventId,
    };

    public void FromHashtable(Hashtable? table)
    {
        if (table == null) return;
        if (table[SerializedNameKey] is string name) EventName = name;
        if (table[SerializedTimeKey] is { } time) AccumulatedTime = Convert.ToSingle(time, CultureInfo.InvariantCulture);
        if (table[SerializedParametersKey] is string json) ParametersJson = json;
        if (table[SerializedIdKey] is string id) EventId = id;
    }
}
