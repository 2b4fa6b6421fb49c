using Vorel.Ntp;
using Vorel.Saving;
using Vorel.Saving.Analytics;

namespace Vorel.Analytics.Services;

/// <summary>What a service reports when it starts: queued events, and whether the player is new.</summary>
public abstract partial class TelemetryService
{
    const string NewInstallKey = "VorelNewInstall", FirstLaunchKey = "FirstLaunch";

    static string Today => ValidatedTime.UtcTime.Date.ToString(DateFormat, CultureInfo.InvariantCulture);

    public virtual void LogInitEvents()
    {
        SaveManagerTelemetry.EventQueued -= OnSaveManagerEventQueued;
        SaveManagerTelemetry.EventQueued += OnSaveManagerEventQueued;
        LogPendingEventAndFlush();
        LogNewInstall();
        Flush(SaveManagerTelemetry.QueuedEvents);
    }

    public static void Flush(Queue<Saving.Analytics.TelemetryEvent> events)
    {
        ArgumentNullException.ThrowIfNull(events);
        while (events.TryDequeue(out var queuedEvent))
            VorelTelemetry.LogEvent(queuedEvent.Name, queuedEvent.Parameters, queuedEvent.IsWhitelistIgnored);
    }

    public static void OnSaveManagerEventQueued() => Flush(SaveManagerTelemetry.QueuedEvents);

    public static void LogNewInstall()
    {
        var store = SaveManager.Instance;
        if (store.ContainsKey(NewInstallKey)) return;
        store.AddCloudKey(NewInstallKey, false);
        if (!store.Load(NewInstallKey, true))
        {
            VorelTelemetry.LogEvent("ReInstall", new() { ["REINSTALL_DATE"] = Today }, true);
            return;
        }
        store.Save(NewInstallKey, false);
        store.SyncCloudService();
        VorelTelemetry.LogEvent("NewInstall", new() { ["NEW_INSTALL_DATE"] = Today }, true);
    }

    /// <summary>Reports the first launch. The second launch clears the flag, and later ones do nothing.</summary>
    public void LogFirstLaunchEvent()
    {
        if (SaveManager.Current is not { IsFirstLaunch: true }) return;
        bool isFirst = !SaveManager.Instance.ContainsKey(FirstLaunchKey);
        if (isFirst) VorelTelemetry.LogEvent("FirstLaunch", new() { ["FIRST_LAUNCH_DATE"] = Today }, true);
        SaveManager.Instance.Save(FirstLaunchKey, isFirst);
    }
}
