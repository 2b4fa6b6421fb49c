using Vorel.ABTesting.Configurations;
using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Json;

namespace Vorel.ABTesting;

/// <summary>A/B tests: assigns players to the test groups that the data server decides on.</summary>
public static class ABTest
{
    public const string DetailsSentTelemetry = "ABTest_DetailsSent";

    static ABTestConfiguration? s_configuration;
    static bool s_initialized;

    static ABTest() => Statics.OnReset(() => (s_configuration, s_initialized) = (null, false));

    public static ABTestConfiguration? Configuration => s_configuration;
    public static bool IsInitialized => s_initialized;

    public static void Initialize()
    {
        if (s_initialized) return;
        s_configuration = DynamicConfiguration.Create<ABTestConfiguration>();
        s_configuration.Name = nameof(ABTestConfiguration);
        s_configuration.ServerResponseReceived += OnServerResponse;
        s_configuration.SetLocalValues();
        s_configuration.Load();
        s_initialized = true;

        DataServerClient.Current?.Add(new ABTestParameterProvider());
        DataServerClient.ABTestingInitialized = true;
    }

    static void OnServerResponse(DynamicConfiguration configuration)
    {
        configuration.ServerResponseReceived -= OnServerResponse;
        ((ABTestConfiguration)configuration).InitialDataServerRequestReceived = true;
    }

    public static bool IsAbInformationAvailable() => s_configuration?.IsAbInformationAvailable() ?? false;

    public static void SetIsUserEligible(bool value)
    {
        if (s_configuration is { Exists: true }) s_configuration.IsUserEligible = value;
    }

    public static string ParameterUriContent(bool humanReadable, bool keysAlphabetical) =>
        Uri.EscapeDataString(ParameterJsonContent(humanReadable, keysAlphabetical));

    /// <summary>Returns what the data server learns about this player. Each call logs a telemetry event.</summary>
    public static string ParameterJsonContent(bool humanReadable, bool keysAlphabetical)
    {
        if (s_configuration is not { Exists: true }) return "";
        var configuration = s_configuration;
        var group = configuration.UserGroups.Count > 0 ? configuration.UserGroups[0] : new();
        var groups = new List<JsonTable>();
        if (group.IsValid) groups.Add(new()
        {
            [ABTestUserGroup.Keys.Name] = group.Name,
            [ABTestUserGroup.Keys.Variant] = group.Variant,
            [ABTestUserGroup.Keys.Configs] = group.ConfigsAffected,
        });
        var content = new JsonTable
        {
            [ABTestConfiguration.Keys.StoreLocation] = configuration.StoreLocation,
            [ABTestConfiguration.Keys.Language] = configuration.Language,
            [ABTestConfiguration.Keys.IsUserNew] = configuration.IsUserNew,
            [ABTestConfiguration.Keys.IsUserEligible] = configuration.IsUserEligible,
            [ABTestConfiguration.Keys.IsInternal] = configuration.IsInternal,
            [ABTestConfiguration.Keys.IsUserReinstall] = configuration.IsUserReinstall,
            [ABTestConfiguration.Keys.UserGroups] = groups,
        };
        VorelTelemetry.LogEvent(DetailsSentTelemetry, new()
        {
            ["StoreLocation"] = configuration.StoreLocation,
            ["Language"] = configuration.Language,
            ["IsUserNew"] = configuration.IsUserNew.ToString(),
            ["IsUserEligible"] = configuration.IsUserEligible.ToString(),
            ["IsInternal"] = configuration.IsInternal.ToString(),
            ["IsUserReinstall"] = configuration.IsUserReinstall.ToString(),
            ["UserGroupName"] = group.Name,
            ["UserGroupVariant"] = group.Variant,
            ["ConfigsAffected"] = string.Join(',', group.ConfigsAffected),
        }, true);
        return VorelJson.JSONEncode(content, humanReadable, keysAlphabetical)!;
    }
}
