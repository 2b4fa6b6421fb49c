using Engine;
using Vorel.Analytics.TimedEvents;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Services;

public sealed class TimedEventsTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = [new BuiltIn()]);
    readonly List<string> events = [];
    public void Dispose() => game.Dispose();

    sealed class BuiltIn : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset("Configs/Telemetry", () => new TextAsset("""{"TimerCutoff":100}"""));
    }

    TimedEventsManager CreateManager()
    {
        var manager = new TimedEventsManager();
        manager.OnEventEnded += timer => events.Add($"{timer.EventName} {timer.AccumulatedTime:F0} {timer.EventId![^2..]}");
        return manager;
    }

    [Fact]
    public void A_timed_event_is_reported_when_it_ends_or_restarts()
    {
        using var manager = CreateManager();
        manager.StartTimedEvent("A");
        game.Seconds(2);
        manager.StartTimedEvent("A");
        game.Seconds(3);
        manager.EndTimedEvent("A");
        manager.EndTimedEvent("A");
        Assert.Equal(["A 2 _0", "A 3 _1"], events);

        manager.FlushThreshold = 10;
        manager.StartTimedEvent("B");
        game.Seconds(4);
        manager.EndTimedEvent("B");                                                       // too short, so it continues later
        game.Seconds(4);
        manager.StartTimedEvent("B");
        game.Seconds(5);
        Assert.Equal(2, events.Count);
        game.Seconds(2);
        Assert.Equal("B 10 _2", events[2]);

        manager.FlushThreshold = 0;
        manager.StartTimedEvent("C");
        game.Seconds(101);
        manager.EndTimedEvent("C");
        Assert.Contains("over cutoff", Assert.Single(game.Errors));
        Assert.Equal(3, events.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Unsent_events_are_sent_by_the_next_run_unless_the_saved_data_is_corrupt(bool isChanged)
    {
        using (var first = CreateManager())
        {
            first.StartTimedEvent("Say \"hello\"", new() { ["b"] = "2", ["a"] = "1" });
            game.Seconds(6);                                                              // saved after five seconds
        }
        const string key = TimedEventsManager.DefaultSaveManagerKey;
        if (isChanged) SaveManager.Instance.Save(key, SaveManager.Instance.Load(key, "").Replace("hello", "bye"));
        using var second = CreateManager();
        string file = second.Logger.LogFilePath;
        Assert.Equal(!isChanged, File.Exists(file));
        if (isChanged) return;
        Assert.Contains("\"Say \"\"hello\"\"\",\"", File.ReadAllText(file));
        Assert.EndsWith("\"a: 1; b: 2\"", File.ReadAllText(file).TrimEnd());
    }
}
