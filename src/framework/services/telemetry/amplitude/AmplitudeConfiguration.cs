using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Analytics.Amplitude;

/// <summary>Whether the analytics service runs, which events it takes, and where it may send them.</summary>
public class AmplitudeConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string Enabled = "Enabled";
        public const string ApiKey = "ApiKey";
        public const string InternalDevApiKey = "InternalDevApiKey";
        public const string DebugLogging = "DebugLogging";
        public const string TrackSessionEvents = "TrackSession";
        public const string TelemetryEnabled = "TelemetryEnabled";
        public const string UseId = "UseID";
        public const string TelemetryWhitelist = "TelemetryWhitelist";
        public const string TelemetryBlacklist = "TelemetryBlacklist";
        public const string TrackingOptions = "TrackingOptions";
        public const string ServerUrlOverride = "ServerUrlOverride";
    }

    public static class Defaults
    {
        public const string ServerUrlOverride = "https://analytics.velmora.invalid/2/httpapi";

        /// <summary>Nothing that tells where or who a child is.</summary>
        public static Dictionary<string, bool> TrackingOptions => new()
        {
            ["disableRegion"] = true, ["disableCity"] = true, ["disableLatLng"] = true, ["disableIDFA"] = true,
            ["disableIPAddress"] = true, ["disableDMA"] = true, ["disableADID"] = true, ["disableCarrier"] = true,
        };
    }

    public override string Key => "Amplitude";
    public override bool IsCacheEnabled => true;

    public bool Enabled { get; private set; }
    public string ApiKey { get; private set; } = "";
    public string InternalDevApiKey { get; private set; } = "";
    public bool DebugLogging { get; private set; }
    public bool TrackSessionEvents { get; private set; }
    public bool TelemetryEnabled { get; private set; }
    public bool UseId { get; private set; } = true;
    public List<string> TelemetryWhitelist { get; private set; } = [];
    public List<string> TelemetryBlacklist { get; private set; } = [];
    public Dictionary<string, bool> TrackingOptions { get; private set; } = Defaults.TrackingOptions;
    public string ServerUrlOverride { get; private set; } = Defaults.ServerUrlOverride;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file == null || file.Values.Count == 0) return;
        Enabled = file.GetBoolValue(Keys.Enabled);
        ApiKey = file.GetStringValue(Keys.ApiKey) ?? "";
        InternalDevApiKey = file.GetStringValue(Keys.InternalDevApiKey) ?? "";
        DebugLogging = file.GetBoolValue(Keys.DebugLogging);
        TrackSessionEvents = file.GetBoolValue(Keys.TrackSessionEvents);
        TelemetryEnabled = file.GetBoolValue(Keys.TelemetryEnabled);
        UseId = file.GetBoolValue(Keys.UseId, true);
        TelemetryWhitelist = Names(file, Keys.TelemetryWhitelist);
        TelemetryBlacklist = Names(file, Keys.TelemetryBlacklist);
        TrackingOptions = Defaults.TrackingOptions;
        foreach (DictionaryEntry option in file.Values.GetValue<Hashtable>(Keys.TrackingOptions) ?? [])
            if (option.Key is string { Length: > 0 } name) TrackingOptions[name] = Convert.ToBoolean(option.Value, null);
        ServerUrlOverride = file.GetStringValue(Keys.ServerUrlOverride, Defaults.ServerUrlOverride) ?? "";
    }

    static List<string> Names(JsonFile file, string key) => [.. (file.Values.GetValue<ArrayList>(key) ?? []).OfType<string>()];
}
