using System.Collections;
using System.Text.RegularExpressions;
using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Configurations.Json;
using Vorel.Core;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Initialization;
using Vorel.Json;
using Vorel.Networking;
using Vorel.Patterns.Singleton;
using Vorel.Platforms;
using Vorel.Ratings.Configurations;
using Vorel.Ratings.Distribution;
using Vorel.Saving;

namespace Vorel.Ratings
{
    /// Asks for a rating after enough rides, not too often.
    public class RateThisAppManager : SingletonComponent<RateThisAppManager>
    {
        const string EventName = "RateThisApp", LoopsKey = "RateThisAppLoopsComplete", RatedKey = "IsAppRated";

        static RateThisAppManager() => Statics.OnReset(() => HasCompletedInitialCondition = static () => true);

        RateThisAppConfiguration _config = null!;
        AppDistributionPlatform _platform = null!;
        int _gameLoopsThisSession, _triggersThisSession;

        public static Func<bool> HasCompletedInitialCondition { get; set; } = static () => true;

        public bool IsAppRated { get => SaveManager.Instance.Load(RatedKey, false); set => SaveManager.Instance.Save(RatedKey, value); }
        public int GameLoopsCompletedLifetime { get => SaveManager.Instance.Load(LoopsKey, 0); set => SaveManager.Instance.Save(LoopsKey, value, true); }
        public int GameLoopsCompletedThisSession => _gameLoopsThisSession;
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
            _platform.OpenProductPage(Host.Id, null);
            IsAppRated = true;
        }

        internal static void LogRating()
        {
            string? view = FlowManager.IsInstanceNull ? null : FlowManager.Instance.CurrentView?.Key;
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
}

namespace Vorel.Ratings.Initialization
{
    public class RatingsInitializer : ModuleInitializer
    {
        public override bool IsModuleInitialized() => !RateThisAppManager.IsInstanceNull;

        public override void InitializeModule()
        {
            RateThisAppManager.PrewarmInstance();
            OnSuccess();
        }
    }
}

namespace Vorel.Ratings.Configurations
{
    public class RateThisAppConfiguration : FilterableConfiguration
    {
        readonly PlatformSpecificUrl url = new();

        public override string Key => "RateThisApp";
        public bool UseAgeGate { get; private set; }
        public int MinLoopsSession { get; private set; } = 2;
        public int MinLoopsLifetime { get; private set; } = 6;
        public int MaxPerSession { get; private set; } = 1;

        /// Without a query or a place for one.
        public string Url
        {
            get
            {
                string text = url.Url;
                foreach (char end in "?{") if (text.IndexOf(end) is > 0 and var at) text = text[..at];
                return text;
            }
        }

        protected override void OnCreated()
        {
            base.OnCreated();
            Load();
        }

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            if (jsonFile?.Values is not { } values) return;
            if (values["Url"] is Hashtable map) url.Load(map);
            UseAgeGate = values.GetValue("UseAgeGate", false);
            MinLoopsSession = values.GetValue("MinLoopsSession", 2);
            MinLoopsLifetime = values.GetValue("MinLoopsLifetime", 6);
            MaxPerSession = values.GetValue("MaxPerSession", 1);
        }
    }
}

namespace Vorel.Ratings.Distribution
{
    /// A store: its page of the game, and its way to ask for a rating.
    public abstract class AppDistributionPlatform
    {
        static RateThisAppConfiguration? kept;
        static AppDistributionPlatform() => Statics.OnReset(() => kept = null);

        public string BaseProductPageUri { get; init; } = "";

        public static AppDistributionPlatform Create(RateThisAppConfiguration configuration)
        {
            ArgumentNullException.ThrowIfNull(configuration);
            kept = configuration;
            return new GooglePlay { BaseProductPageUri = configuration.Url };
        }

        public abstract void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters);
        public abstract void TriggerRating();

        public static string? ToQueryString(IReadOnlyDictionary<string, string>? parameters) => parameters == null ? null
            : parameters.Count == 0 ? "" : "?" + string.Join('&', parameters.Select(it => $"{it.Key}={it.Value}"));

        public static void ShowPrompt() => new RateThisAppDialogBuilder { UseAgeGate = kept?.UseAgeGate ?? true }.Show();

        private protected void Open(string key, string appIdentifier, Dictionary<string, string>? parameters)
        {
            ArgumentNullException.ThrowIfNull(appIdentifier);
            parameters ??= [];
            parameters[key] = appIdentifier;
            if (BaseProductPageUri == "") Log.Warning("No address of a store is configured: nothing is opened");
            else Web.Open(BaseProductPageUri + ToQueryString(parameters));
        }
    }

    /// The one used here. A desktop has no review inside the store: our own question stands in.
    public class GooglePlay : AppDistributionPlatform
    {
        public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters) => Open("id", appIdentifier, parameters);

        public override void TriggerRating()
        {
            RateThisAppManager.LogRating();
            ShowPrompt();
        }
    }

    public class AmazonAppStore : AppDistributionPlatform
    {
        public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters) => Open("p", appIdentifier, parameters);
        public override void TriggerRating() => ShowPrompt();
    }

    /// Looks up the page's number first.
    public partial class AppleAppStore : AppDistributionPlatform
    {
        const float Rest = 0.5f;
        readonly HashSet<string> opening = [];

        [GeneratedRegex("\"trackId\":(?<TrackID>\\d+)")]
        private static partial Regex TrackId { get; }

        public string LookupUri { get; init; } = "https://lookup.invalid/lookup";
        public override void TriggerRating() => ShowPrompt();

        public override void OpenProductPage(string appIdentifier, Dictionary<string, string>? parameters)
        {
            ArgumentNullException.ThrowIfNull(appIdentifier);
            if (!opening.Add(appIdentifier)) Log.Warning("Cannot open " + appIdentifier + " product page due to it already opening or being open.");
            else if (RateThisAppManager.IsInstanceNull) opening.Remove(appIdentifier);
            else RateThisAppManager.Instance.Run(LookUp(appIdentifier, parameters ?? []));
        }

        IEnumerator LookUp(string appIdentifier, Dictionary<string, string> parameters)
        {
            parameters["bundleId"] = appIdentifier;
            string query = ToQueryString(parameters)!;
            WebRequest request = new("GET", LookupUri + query);
            request.Send();
            yield return request;
            if (request.Result == WebResult.Done && TrackId.Match(System.Text.Encoding.UTF8.GetString(request.Data)) is { Success: true } found)
            {
                Web.Open(BaseProductPageUri + found.Groups["TrackID"].Value + query);
                yield return Wait.Seconds(Rest);
            }
            opening.Remove(appIdentifier);
        }
    }
}
