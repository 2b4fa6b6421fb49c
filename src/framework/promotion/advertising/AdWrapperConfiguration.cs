using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Advertising.Configurations;

/// <summary>Switches and locations of one ad network.</summary>
public abstract class AdWrapperConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string ENABLED = "Enabled", SDK_PRIMARY_ID = "SDKPrimaryID", SDK_SECONDARY_ID = "SDKSecondaryID", TEST_MODE_ENABLED = "TestModeEnabled",
            PRELOAD_REQUIRED = "PreloadRequired", PRELOAD_ON_INITIALIZE = "PreloadOnInitialize", MINUTES_BEFORE_FIRST_AD = "MinutesBeforeFirstAd",
            SECONDS_BEFORE_FIRST_AD_FOR_SESSION = "SecondsBeforeFirstAdForSession",
            USE_ADVERTISEMENT_BUTTON = "UseAdvertisementButton", SHOW_EXIT_GATE = "ShowExitGate",
            INTERSTITIALS_FIRST_RUN = "InterstitialsFirstRun", INTERSITIALS_FIRST_RUN = "IntersitialsFirstRun", AD_HANDLER_WAIT_TIME = "AdHandlerWaitTime",
            AD_HANDLER_CLEANUP_TIMER = "AdHandlerCleanupTimer", SHOW_STATIC_INTERSTITIALS_ONLY = "ShowStaticInterstitialsOnly", LOCATIONS = "Locations",
            IGNORE_TIME_LOCATIONS = "IgnoreTimeLocations", IGNORE_FREQUENCIES = "IgnoreFrequencies", PARAMETERS = "Parameters";
    }

    public static class Defaults
    {
        public const bool PRELOAD_REQUIRED = true, SHOW_EXIT_GATE = true;
        public const int AD_HANDLER_WAIT_TIME = 10, AD_HANDLER_CLEANUP_TIMER = 30;
        public static List<AdConfig.AdEntry> LOCATIONS => [AdConfig.AdEntry.Empty];
    }

    List<string> staticOnlyCountries = [];

    public override bool IsCacheEnabled => false;

    public bool Enabled { get; private set; }
    public string SDKPrimaryID { get; private set; } = "";
    public string SDKSecondaryID { get; private set; } = "";
    public bool TestModeEnabled { get; private set; }
    public bool PreloadRequired { get; private set; } = Defaults.PRELOAD_REQUIRED;
    public bool PreloadOnInitialize { get; private set; }
    public int MinutesBeforeFirstAd { get; private set; }
    public int SecondsBeforeFirstAdForSession { get; private set; }
    public bool UseAdvertisementButton { get; private set; }
    public bool ShowExitGate { get; private set; } = Defaults.SHOW_EXIT_GATE;
    public bool InterstitialsFirstRun { get; private set; }
    public int AdHandlerWaitTime { get; private set; } = Defaults.AD_HANDLER_WAIT_TIME;
    public int AdHandlerCleanupTimer { get; private set; } = Defaults.AD_HANDLER_CLEANUP_TIMER;
    public List<AdConfig.AdEntry> Locations { get; private set; } = Defaults.LOCATIONS;
    public List<string> IgnoreTimeLocations { get; private set; } = [];
    public List<string> IgnoreFrequencies { get; private set; } = [];
    public List<string> Parameters { get; private set; } = [];

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        Enabled = values.GetValue(Keys.ENABLED, false);
        SDKPrimaryID = values.GetValue(Keys.SDK_PRIMARY_ID, "") ?? "";
        SDKSecondaryID = values.GetValue(Keys.SDK_SECONDARY_ID, "") ?? "";
        TestModeEnabled = values.GetValue(Keys.TEST_MODE_ENABLED, false);
        PreloadRequired = values.GetValue(Keys.PRELOAD_REQUIRED, Defaults.PRELOAD_REQUIRED);
        PreloadOnInitialize = values.GetValue(Keys.PRELOAD_ON_INITIALIZE, false);
        MinutesBeforeFirstAd = values.GetValue(Keys.MINUTES_BEFORE_FIRST_AD, 0);
        SecondsBeforeFirstAdForSession = values.GetValue(Keys.SECONDS_BEFORE_FIRST_AD_FOR_SESSION, 0);
        UseAdvertisementButton = values.GetValue(Keys.USE_ADVERTISEMENT_BUTTON, false);
        ShowExitGate = values.GetValue(Keys.SHOW_EXIT_GATE, Defaults.SHOW_EXIT_GATE);
        AdHandlerWaitTime = values.GetValue(Keys.AD_HANDLER_WAIT_TIME, Defaults.AD_HANDLER_WAIT_TIME);
        AdHandlerCleanupTimer = values.GetValue(Keys.AD_HANDLER_CLEANUP_TIMER, Defaults.AD_HANDLER_CLEANUP_TIMER);

        bool isSpelledCorrectly = values.ContainsKey(Keys.INTERSTITIALS_FIRST_RUN);
        InterstitialsFirstRun = values.GetValue(isSpelledCorrectly ? Keys.INTERSTITIALS_FIRST_RUN : Keys.INTERSITIALS_FIRST_RUN, false);
        if (!isSpelledCorrectly)
            Log.Warning("One of your AdWrapper configs (AppLovin, Chartboost, MoPub, Vungle) is using the old, incorrect spelling of 'IntersitialsFirstRun'. Please correct it to 'InterstitialsFirstRun'.");

        if (ReadStrings(values, Keys.SHOW_STATIC_INTERSTITIALS_ONLY) is { } countries) staticOnlyCountries = countries.ConvertAll(it => it.ToUpperInvariant());
        if (values.ContainsKey(Keys.LOCATIONS)) ReadLocations(values[Keys.LOCATIONS]);
        IgnoreTimeLocations = ReadStrings(values, Keys.IGNORE_TIME_LOCATIONS) ?? IgnoreTimeLocations;
        IgnoreFrequencies = ReadStrings(values, Keys.IGNORE_FREQUENCIES) ?? IgnoreFrequencies;
        Parameters = ReadStrings(values, Keys.PARAMETERS) ?? Parameters;
    }

    void ReadLocations(object? value)
    {
        if (value is null) Locations = Defaults.LOCATIONS;
        if (value is not ArrayList list) return;
        bool isStaticOnly = staticOnlyCountries.Contains(DataServerClient.ClientCountryCode);
        Locations = [];
        foreach (object? element in list)
        {
            var entry = AdConfig.AdEntry.FromHashtable(element as Hashtable);
            entry.ShowExitGate = ShowExitGate;
            entry.EntryPoint = nameof(AdConfig.AdType.Interstitial);
            if (isStaticOnly) entry.Type = nameof(AdConfig.AdType.Interstitial);
            Locations.Add(entry);
        }
    }

    internal static List<string>? ReadStrings(Hashtable values, string key) =>
        values[key] is ArrayList list ? [.. list.Cast<object?>().Select(it => it?.ToString() ?? "")] : null;

    /// <summary>Keeps the existing entry of a location that is already listed.</summary>
    public void AddLocation(AdConfig.AdEntry newLocation)
    {
        if (!Locations.Exists(it => it.Location == newLocation.Location)) Locations.Add(newLocation);
    }
}
