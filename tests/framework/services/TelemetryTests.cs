using Engine;
using Vorel.Analytics;
using Vorel.Analytics.Amplitude;
using Vorel.Analytics.Configurations;
using Vorel.Analytics.Services;
using Vorel.Configurations;
using Vorel.Ntp;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Services;

public sealed class TelemetryTests : IDisposable
{
    const string Settings = """
        {"Enabled":true,"TelemetryEnabled":true,"ApiKey":"secret","ServerUrlOverride":"","TelemetryWhitelist":["Run.Started","Run.Lost"],"TelemetryBlacklist":["Run.Lost"]}
        """;

    sealed class BuiltIn : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset("Configs/Amplitude", () => new TextAsset(Settings));
    }

    readonly Headless game = Headless.Start(options => options.Stage = [new BuiltIn()]);
    public void Dispose() => game.Dispose();

    sealed class EventLog : IEventHandler, IUserPropertyHandler
    {
        public readonly List<string> Events = [];
        public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted) =>
            Events.Add(parameters is { Count: > 0 } ? $"{name} {string.Join(",", parameters)}" : name);
        public void OnUserPropertyUpdated(string name, string value) => Events.Add($"{name}={value}");
        public void OnUserPropertyUpdated(string name, Dictionary<string, string> parameters) => Events.Add(name);
    }

    sealed class FakeTelemetryService : TelemetryService
    {
        public readonly List<string> Sent = [], Properties = [];
        public bool HasQueue = true;
        public override string Name => "Post";
        public override bool CanQueueEvents() => HasQueue;
        public override bool CanLogEvent(string eventName) => eventName != "No";
        public override void LogEvent(string eventName, Dictionary<string, string>? parameters) => Sent.Add(eventName);
        public override void SetUserProperty(string key, string value) => Properties.Add($"{key}={value}");
        public override void StartTimedEvent(string eventName, Dictionary<string, string>? parameters) => Sent.Add("start " + eventName);
        public override void EndTimedEvent(string eventName, Dictionary<string, string>? parameters) => Sent.Add("end " + eventName);
        public override void RemoveUserProperty(string key) { }
        public override void AddUserProperty(string key, Dictionary<string, string> parameters) { }
        public override void AppendUserProperty(string key, Dictionary<string, string> parameters) { }
        public override void UpdateUserProperties() { }
    }

    [Fact]
    public void Events_are_queued_until_a_service_accepts_them()
    {
        var service = new FakeTelemetryService();
        TelemetryServiceManager.SetUserProperty("level", "3");
        TelemetryServiceManager.Add(service);
        Assert.Contains("LEVEL=3", service.Properties);

        service.IsEnabled = false;
        for (int i = 0; i < 25; i++) VorelTelemetry.LogEvent(i == 0 ? "No" : $"E{i}");
        service.IsEnabled = true;
        service.LogPendingEventAndFlush();
        Assert.Equal(20, service.Sent.Count);                                             // 21 were queued, and the service rejects one
        Assert.Equal(("E1", "E20"), (service.Sent[0], service.Sent[^1]));

        service.Sent.Clear();
        VorelTelemetry.LogEvent("Online");                                                // would be queued, but the service no longer has a queue
        Web.IsReachable = false;
        game.Frame();
        VorelTelemetry.LogEvent("Offline");
        service.HasQueue = false;
        Web.IsReachable = true;
        game.Frame();
        VorelTelemetry.LogEvent("Run..Lost.");
        Assert.Equal(["Offline", "Run.UNKNOWN.Lost.UNKNOWN"], service.Sent);
    }

    [Fact]
    public void Handlers_receive_all_events_even_without_a_service()
    {
        var log = new EventLog();
        VorelTelemetry.AddEventHandler(log);
        VorelTelemetry.AddEventHandler(log);
        VorelTelemetry.AddUserPropertyHandler(log);
        VorelTelemetry.LogEvent(".A");
        VorelTelemetry.LogDebug("X");
        VorelTelemetry.LogDebug("X", new() { ["TYPE"] = "Y" });
        VorelTelemetry.SetUserProperty("country", "CA");
        Assert.Equal([".A", "DEBUG [TYPE, X]", "DEBUG [TYPE, Y]", "country=CA"], log.Events);
        Assert.Equal("CA", TelemetryServiceManager.GetUserProperty("Country"));
        Assert.Throws<ArgumentNullException>(() => VorelTelemetry.AddEventHandler(null!));
    }

    [Theory]
    [InlineData("""{"ShowConsoleWindow":true}""", true)]
    [InlineData("""{"ListOfServices":[]}""", false)]
    [InlineData("""{"ListOfServices":["Other"]}""", false)]
    [InlineData("""{"ListOfServices":["Tests+PostTelemetryService"]}""", true)]
    public void The_settings_choose_the_services(string json, bool isActive)
    {
        var first = new PostTelemetryService();
        TelemetryServiceManager.Add(first);
        var settings = DynamicConfiguration.Create<VorelTelemetryWrapperConfiguration>();
        settings.LoadFromJsonString(json);
        Assert.Equal(isActive, TelemetryServiceManager.ListOfServices.Contains(first));
        Assert.Equal((5184000, "APP_TITLE", 9), (settings.TimerCutoff, settings.AppNameLocalizationKey, settings.PackagesUserProperties.Count));

        var late = new PostTelemetryService();                                            // replaces the first one
        TelemetryServiceManager.Add(late);
        Assert.Equal(isActive, TelemetryServiceManager.ListOfServices.Contains(late));
    }

    sealed class PostTelemetryService : AmplitudeTelemetryService;

    /// Writes one line per call. The key is not written to the file, and without an address nothing is sent.
    [Fact]
    public void The_analytics_service_writes_its_events()
    {
        int requestCount = 0;
        Web.LocalHandler = _ => { requestCount++; return []; };
        SaveManager.PrewarmInstance();
        Web.IsReachable = false;                                                          // otherwise it would wait for the server's configuration
        game.Frame(2);
        AmplitudeWrapper.Load();
        Assert.True(AmplitudeWrapper.Initialized);
        VorelTelemetry.SetUserProperty("LEVEL", "3");
        VorelTelemetry.LogEvent("Run.Started", new() { ["custom"] = "True" });
        VorelTelemetry.LogEvent("Run.Lost");                                              // on both lists
        VorelTelemetry.LogEvent("Run.Won");
        game.Seconds(40);

        string[] lines = ReadShared(Amplitude.FilePath);
        Assert.DoesNotContain(lines, line => line.Contains("secret"));
        Assert.EndsWith("\"call\":\"logEvent\",\"name\":\"Run.Started\",\"value\":{\"custom\":\"True\"}}", lines[^1]);
        Assert.Single(lines, line => line.Contains("\"LEVEL\":\"3\""));                    // sent once, not before every event
        Assert.Single(lines, line => line.Contains("logEvent"));
        Assert.Equal(0, requestCount);
    }

    [Fact]
    public void With_a_key_and_an_address_events_are_sent_in_one_batch()
    {
        var sent = new List<string>();
        Web.LocalHandler = it => { sent.Add($"{it.Address} {System.Text.Encoding.UTF8.GetString(it.Body!)}"); return []; };
        Amplitude.Instance.init("secret", "me");
        Amplitude.Instance.setServerUrl("https://analytics.invalid/events");
        Amplitude.Instance.setUserProperties(new() { ["LEVEL"] = "3" });
        Amplitude.Instance.logEvent("A", new() { ["x"] = "1" });
        Amplitude.Instance.logEvent("B");
        game.Seconds(70);
        string batch = Assert.Single(sent);
        Assert.StartsWith("https://analytics.invalid/events {\"api_key\":\"secret\",\"events\":[{\"user_id\":\"me\"", batch);
        Assert.Contains("\"event_properties\":{\"x\":\"1\"},\"user_properties\":{\"$set\":{\"LEVEL\":\"3\"}}", batch);
        Assert.Contains("\"event_type\":\"B\"", batch);
        Assert.DoesNotContain(Host.DeviceId, batch, StringComparison.OrdinalIgnoreCase);
        Amplitude.Instance.setServerUrl("http://analytics.invalid/events");
        Amplitude.Instance.logEvent("heard by everybody on the way");
        game.Seconds(70);
        Assert.Single(sent);
    }

    static string[] ReadShared(string path)
    {
        using var reader = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        return reader.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    [Fact]
    public void The_first_launch_and_a_new_install_are_reported_once()
    {
        var log = new EventLog();
        VorelTelemetry.AddEventHandler(log);
        SaveManager.PrewarmInstance();
        ValidatedTime.UtcTime = new DateTime(2026, 3, 4, 5, 6, 7, DateTimeKind.Utc);
        var service = new FakeTelemetryService();
        service.LogFirstLaunchEvent();
        Assert.Equal(["FirstLaunch [FIRST_LAUNCH_DATE, 04/03/2026]"], log.Events);
        Assert.True(SaveManager.Instance.IsFirstLaunch);
        service.LogFirstLaunchEvent();
        Assert.False(SaveManager.Instance.IsFirstLaunch);
        service.LogFirstLaunchEvent();
        TelemetryService.LogNewInstall();
        TelemetryService.LogNewInstall();
        Assert.Equal("NewInstall [NEW_INSTALL_DATE, 04/03/2026]", Assert.Single(log.Events.Skip(1)));
    }
}
