using Vorel.Json;

namespace Vorel.Analytics;

/// <summary>Records the names of all events seen so far in a file, as a basis for allow lists.</summary>
public static partial class VorelTelemetry
{
    /// <summary>1 if the caller wanted the event to bypass allow lists, otherwise 0.</summary>
    public static Dictionary<string, int> TelemetryEventNames { get; } = [];

    public static string GetTelemetryEventsFilePath() => Path.Join(Host.DataFolder, "TelemetryEvents.json");
    public static int GetTotalEventCounts() => TelemetryEventNames.Count;

    static void Record(string name, bool ignoreWhitelist)
    {
        if (s_configuration.IfExists() is not { IsEventNameCollectionEnabled: true }) return;
        TelemetryEventNames[name] = ignoreWhitelist ? 1 : 0;
        File.WriteAllText(GetTelemetryEventsFilePath(), VorelJson.JSONEncode(new JsonTable(TelemetryEventNames), humanReadable: true));
    }

    static void LoadNames()
    {
        if (!File.Exists(GetTelemetryEventsFilePath())) return;
        if (VorelJson.JSONDecode(File.ReadAllText(GetTelemetryEventsFilePath())) is not Hashtable names) return;
        TelemetryEventNames.Clear();
        foreach (DictionaryEntry entry in names)
        {
            string name = (string)entry.Key;
            TelemetryEventNames[name] = entry.Value is double flag ? (int)flag : 0;
            foreach (var handler in s_savedEventHandlers) handler.OnEventLoaded(name, null, true);
        }
    }
}
