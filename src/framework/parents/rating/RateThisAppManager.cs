using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Networking;
using Vorel.Patterns.Singleton;
using Vorel.Platforms;
using Vorel.Ratings.Configurations;
using Vorel.Ratings.Distribution;
using Vorel.Saving;

namespace Vorel.Ratings;

/// <summary>Asks for a rating after enough rides, up to a limit per session.</summary>
public class RateThisAppManager : SingletonComponent<RateThisAppManager>
{
    const string EventName = "RateThisApp", LoopsKey = "RateThisAppLoopsComplete", RatedKey = "IsAppRated";

    static RateThisAppManager() => Statics.OnReset(() => HasCompletedInitialCondition = static () => true);

    RateThisAppConfiguration _config = null!;
    internal AppDistributionPlatform _platform = null!;
    int _gameLoopsThisSession, _triggersThisSession;

    public static Func<bool> HasCompletedInitialCondition { get; set; } = static () => true;

    public bool IsAppRated { get => SaveManager.Instance.Load(RatedKey, false); set => SaveManager.Instance.Save(RatedKey, value); }
    public int GameLoopsCompletedLifetime { get => SaveManager.Instance.Load(LoopsKey, 0); set => SaveManager.Instance.Save(LoopsKey, value, true); }
    public int GameLoopsCompletedThisSession => _gameLoopsThisSession;
    public bool HasProductPage => _platform.BaseProductPageUri != "";
    public int TriggersThisSession { get => _triggersThisSession; set => _triggersThisSession = value; }

    protected override void Initialize()
    {
        base.Initialize();
        _config = DynamicConfiguration.Create<RateThisAppConfiguration>();
        _platform = AppDistributionPlatform.Create(_config);
    }

    public bool TriggerPopup()
    {
        _gameLoopsThisSession++;
        GameLoopsCompletedLifetime++;
        if (!ShouldShowRateThisApp()) return false;
        TriggerRateThisApp();
        return true;
    }

    public bool ShouldShowRateThisApp() => VorelInternetReachability.Instance.IsInternetReachable && HasCompletedInitialCondition()
        && HasUserCompletedMinLoopsInLifetime() && HasUserCompletedMinLoopsThisSession() && CanBeTriggeredForUserThisSession() && !IsAppRated;

    public bool HasUserCompletedMinLoopsInLifetime() => GameLoopsCompletedLifetime >= _config.MinLoopsLifetime;
    public bool HasUserCompletedMinLoopsThisSession() => _gameLoopsThisSession >= _config.MinLoopsSession;
    public bool CanBeTriggeredForUserThisSession() => _triggersThisSession < _config.MaxPerSession;

    public void TriggerRateThisApp()
    {
        _platform.TriggerRating();
        _triggersThisSession++;
    }

    public void HandleRateItPressed()
    {
        LogRating();
        _platform.OpenProductPage(Host.AppId, null);
        IsAppRated = true;
    }

    internal static void LogRating()
    {
        string? view = FlowManager.Current?.CurrentView?.Key;
        VorelTelemetry.LogEvent(EventName, new() { ["Location"] = string.IsNullOrEmpty(view) ? "Unknown" : view });
    }

    public static bool IsInstalled(string id)
    {
        ArgumentNullException.ThrowIfNull(id);
        return CoreServices.Get<IPlatformService>()?.IsInstalled(id) ?? false;
    }

    public override string ToString() =>
        $"[RateThisAppManager:\nGameLoopsCompletedLifetime={GameLoopsCompletedLifetime}\nGameLoopsCompletedThisSession={_gameLoopsThisSession}\nTriggersThisSession={_triggersThisSession}]";
}
