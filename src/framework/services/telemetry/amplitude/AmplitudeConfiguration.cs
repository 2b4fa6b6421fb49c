using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Analytics.Amplitude;

/// <summary>Whether the analytics service runs, which events it accepts, and where it may send them.</summary>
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

        /// <summary>Disables everything that could reveal a child's location or identity.</summary>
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
        if (file?.Values is not { Count: > 0 } values) return;
        Enabled = values.GetValue(Keys.Enabled, false);
        ApiKey = values.GetValue(Keys.ApiKey, "") ?? "";
        InternalDevApiKey = values.GetValue(Keys.InternalDevApiKey, "") ?? "";
        DebugLogging = values.GetValue(Keys.DebugLogging, false);
        TrackSessionEvents = values.GetValue(Keys.TrackSessionEvents, false);
        TelemetryEnabled = values.GetValue(Keys.TelemetryEnabled, false);
        UseId = values.GetValue(Keys.UseId, true);
        TelemetryWhitelist = ReadStrings(values, Keys.TelemetryWhitelist);
        TelemetryBlacklist = ReadStrings(values, Keys.TelemetryBlacklist);
        TrackingOptions = Defaults.TrackingOptions;
        if (values.GetValue<Hashtable>(Keys.TrackingOptions) is { } options)
            foreach (string name in options.Keys)
                if (name.Length > 0) TrackingOptions[name] = options.GetValue(name, true);
        ServerUrlOverride = values.GetValue(Keys.ServerUrlOverride, Defaults.ServerUrlOverride) ?? "";
    }

    static List<string> ReadStrings(Hashtable values, string key) => [.. (values.GetValue<ArrayList>(key) ?? []).OfType<string>()];
}
