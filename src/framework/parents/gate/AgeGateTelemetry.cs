using Vorel.Analytics;
using Vorel.Saving;

/// <summary>The properties of the current gate and the events sent with them.
/// The properties are kept after a gate closes, until they are cleared.</summary>
public static class AgeGateTelemetry
{
    public const string EntryPoint = "entry_point", EntryPointDetails = "entry_point_details",
        AppName = "app_name", HubType = "hub_type", CreativeName = "creative_name",
        AppCurrentlyInstalled = "app_currently_installed", CloseReason = "close_reason", Duration = "duration", Attempts = "attempts",
        FirstAttemptCorrectAnswer = "attempt1_correct_answer", SecondAttemptCorrectAnswer = "attempt2_correct_answer",
        FirstAttemptImagesShown = "attempt1_images", SecondAttemptImagesShown = "attempt2_images",
        ImageAttempts = "attempt_images", CorrectImage = "attempt_correct_answer",
        GateType = "gate_type", AttemptResult = "attempt_result", ParentPositionNumber = "parent_position_number";
    public const string NotCrossPromo = "NotCrossPromo", NotApplicable = "N/A", Unknown = "Unknown", SettingsName = "Settings", StoreName = "Store";
    public const string OpenExitGateEvent = "OpenExitGate", CloseExitGateEvent = "CloseExitGate", AttemptGateEvent = "AttemptGate";

    static readonly Dictionary<string, string> s_ageGateTelemetry = [], s_eventProperties = [];
    static string s_listOfInstalledApps = "";
    static Action<string>? _onAttemptGateEvent;

    static AgeGateTelemetry() => Statics.OnReset(() =>
    {
        s_ageGateTelemetry.Clear();
        (s_listOfInstalledApps, _onAttemptGateEvent) = ("", null);
    });

    public static event Action<string>? OnAttemptGateEvent
    {
        add => _onAttemptGateEvent = _onAttemptGateEvent - value + value;
        remove => _onAttemptGateEvent -= value;
    }

    public static void AddProperty(string key, string value) => s_ageGateTelemetry[key] = value;
    public static void ClearAgeGateTelemetry() => s_ageGateTelemetry.Clear();
    public static void SetListOfInstalledApps(string list) => s_listOfInstalledApps = list;

    public static string IsAppInstalled(string? app) =>
        !string.IsNullOrEmpty(app) && !string.IsNullOrEmpty(s_listOfInstalledApps) && s_listOfInstalledApps.Split(',').Contains(app) ? "true" : "false";

    static void SetDefault(string key, string value) => s_ageGateTelemetry.TryAdd(key, value);

    static void CopyToEvent(params string[] keys)
    {
        foreach (string key in keys) s_eventProperties[key] = s_ageGateTelemetry.GetValueOrDefault(key, Unknown);
    }

    // Each event gets its own dictionary, because services may keep it.
    static void Send(string name) => VorelTelemetry.LogEvent(name, new(s_eventProperties));

    static void SetInstalled() => AddProperty(AppCurrentlyInstalled, IsAppInstalled(s_ageGateTelemetry.GetValueOrDefault(AppName)));

    public static void OpenExitGate()
    {
        s_eventProperties.Clear();
        CopyToEvent(EntryPoint, EntryPointDetails, AppName, HubType, CreativeName);
        SetInstalled();
        CopyToEvent(AppCurrentlyInstalled);
        Send(OpenExitGateEvent);
    }

    public static void CloseExitGate()
    {
        s_eventProperties.Clear();
        SetDefault(ParentPositionNumber, "0");
        SetDefault(Attempts, "0");
        SetInstalled();
        CopyToEvent(EntryPoint, EntryPointDetails, AppName, HubType, CreativeName, Attempts, FirstAttemptCorrectAnswer, FirstAttemptImagesShown,
            SecondAttemptCorrectAnswer, SecondAttemptImagesShown, ParentPositionNumber, AppCurrentlyInstalled, Duration, CloseReason);
        Send(CloseExitGateEvent);
    }

    public static void AttemptAgeGate(Dictionary<string, string>? parameters)
    {
        s_eventProperties.Clear();
        SetDefault(Attempts, "0");
        SetDefault(EntryPointDetails, NotApplicable);
        foreach (string key in (string[])[ImageAttempts, CorrectImage, HubType, CreativeName, AppName]) SetDefault(key, NotCrossPromo);
        if (s_ageGateTelemetry[AppName] is SettingsName or StoreName) AddProperty(AppCurrentlyInstalled, NotApplicable);
        else SetInstalled();
        CopyToEvent(EntryPoint, EntryPointDetails, GateType, AppName, Attempts,
            ImageAttempts, CorrectImage, HubType, CreativeName, AppCurrentlyInstalled, Duration, AttemptResult);
        Send(AttemptGateEvent);
        _onAttemptGateEvent?.Invoke(s_ageGateTelemetry[Attempts]);
    }
}

namespace Vorel.AgeGates.Telemetry
{
    public static class TelemetryEvents
    {
        public const string MixedGateTelemetrySent = "MixedGateTelemetrySent", ContextName = "AgeGate";

        public static class ResultNames
        {
            public const string Canceled = "Closed", Failed = "Failed", Success = "Success", Underage = "UnderAge", Overage = "OverAge";
        }

        public static class EventParameterKeys
        {
            public const string Location = "Location", Result = "Age Gate Result", Challenge = "Challenge Type", FailedAttempts = "Failed Attempts",
                MixedGate = "MixedGate", IsUnderage = "IsUnderage";
        }

        public static void LogResult(string contextName, string location,
            AgeGateChallengeType challengeType, AgeGateChallengeResult result, int failedAttempts, string telemetryLocation)
        {
            string? name = result switch
            {
                AgeGateChallengeResult.Success => ResultNames.Success,
                AgeGateChallengeResult.Failed => ResultNames.Failed,
                AgeGateChallengeResult.Cancelled => ResultNames.Canceled,
                _ => null
            };
            if (name != null) LogResultEvent(contextName, location, challengeType, name, failedAttempts, telemetryLocation);
            if (challengeType != AgeGateChallengeType.Age || SaveManager.Instance.ContainsKey(MixedGateTelemetrySent)) return;
            SaveManager.Instance.Save(MixedGateTelemetrySent, true);
            LogMixedGateEvents();
        }

        public static void LogResultEvent(string contextName, string location,
            AgeGateChallengeType challengeType, string result, int failedAttempts, string telemetryLocation)
        {
            Analytics.TelemetryEvent telemetryEvent = new(contextName.Contains(ContextName) ? ContextName : contextName);
            if (!string.IsNullOrEmpty(location)) telemetryEvent.AddParameter(EventParameterKeys.Location, location);
            if (!string.IsNullOrEmpty(result)) telemetryEvent.AddParameter(EventParameterKeys.Result, result);
            telemetryEvent.AddParameter(EventParameterKeys.FailedAttempts, failedAttempts.ToString(CultureInfo.InvariantCulture));
            telemetryEvent.AddParameter(EventParameterKeys.Challenge, challengeType.ToString());
            string prefix = string.IsNullOrEmpty(telemetryLocation) ? "" : telemetryLocation + ".";
            VorelTelemetry.LogEvent($"{prefix}AgeGate.{challengeType}.{result}", telemetryEvent.GetParameters, true);
            VorelTelemetry.LogEvent(telemetryEvent, true);
        }

        public static void LogMixedGateEvents()
        {
            bool isUnderage = AgeGate.UserInfo?.IsUnderage ?? true;
            Analytics.TelemetryEvent telemetryEvent = new(EventParameterKeys.MixedGate);
            telemetryEvent.AddParameter(EventParameterKeys.IsUnderage, isUnderage.ToString());
            VorelTelemetry.LogEvent($"{EventParameterKeys.MixedGate}.{(isUnderage ? ResultNames.Underage : ResultNames.Overage)}", null, true);
            VorelTelemetry.LogEvent(telemetryEvent, true);
        }
    }
}
