using Vorel.AgeGates;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.VorelNetwork;
using Defined = Vorel.Advertising.Configurations.AdvertisementAdConfig;

namespace Vorel.Advertising.Configurations;

public enum PriorityType { NONE, CYCLE, WATERFALL }

public sealed class AdvertisementHelperConfiguration : FilterableConfiguration
{
    public const string CONFIG_FILENAME = "AdvertisementHelper";

    public static class Keys
    {
        public const string Enabled = "Enabled", BaseTimedAdCooldown = "BaseTimedAdCooldown", CooldownIntervals = "CooldownIntervals",
            AdvertisementWarningEnabled = "AdvertisementWarningEnabled",
            ChallengeType = "ChallengeType", ExitOnAdvertisementAgeGateFail = "ExitOnAdvertisementAgeGateFail",
            RemoveAdvertisementOnAgeGateFail = "RemoveAdvertisementOnAgeGateFail", AdvertisementWarningShowOnce = "AdvertisementWarningShowOnce",
            AdvertisementWarningFrequency = "AdvertisementWarningFrequency",
            ListOfAdServices = "ListOfAdServices", ListOfDisabledLocations = "ListOfDisabledLocations",
            ListOfEnabledTelemetryLocations = "ListOfEnabledTelemetryLocations",
            FilterActions = "FilterActions", RemoveStoreAdvertisementText = "RemoveStoreAdvertisementText",
            CheckCacheStatusEverySession = "CheckCacheStatusEverySession",
            PriorityType = "PriorityType", HourlyIntervalToCheckCacheStatus = "HourlyIntervalToCheckCacheStatus",
            AdulthoodAge = "AdulthoodAge", RemoveAdsBannerOverrideKey = "RemoveAdsBannerOverrideKey",
            IntroAdvertisementTimeOutTime = "IntroAdvertisementTimeOutTime",
            ConditionalLocations = "ConditionalLocations", WarningViewAction = "WarningViewAction", CanToggleAdvertisement = "CanToggleAdvertisement";
    }

    public static class Defaults
    {
        public const int BaseTimedAdCooldown = 60, AdulthoodAge = 14, IntroAdvertisementTimeOutTime = 5, AdvertisementWarningFrequency = 1;
        public const string PriorityType = "WATERFALL";
        public static readonly IReadOnlyList<string> ListOfAdServices = ["DefaultService"];
        public static readonly IReadOnlyList<string> ListOfDisabledLocations =
            ["Parent", "Generic_AllTabs", "Generic_Settings", "Generic_StoreBanner", "Generic_Store", "Generic_FAQ"];
    }

    string m_PriorityType = Defaults.PriorityType;

    public override string Key => CONFIG_FILENAME;
    public override bool IsCacheEnabled => false;

    public bool Enabled { get; private set; }
    public int TimedAdInterval { get; private set; } = Defaults.BaseTimedAdCooldown;
    public int SecondsBetweenInterstitials { get; private set; }
    public bool AdvertisementWarningEnabled { get; private set; }
    public AgeGateChallengeType ChallengeType { get; private set; }
    public bool ExitOnAdvertisementAgeGateFail { get; private set; }
    public bool RemoveAdvertisementOnAgeGateFail { get; private set; }
    public bool AdvertisementWarningShowOnce { get; private set; }
    public int AdvertisementWarningFrequency { get; private set; } = Defaults.AdvertisementWarningFrequency;
    public List<string> AdServices { get; private set; } = [.. Defaults.ListOfAdServices];
    public List<string> ListOfDisabledLocations { get; private set; } = [.. Defaults.ListOfDisabledLocations];
    public List<string> ListOfEnabledTelemetryLocations { get; private set; } = [];
    public Hashtable FilterActions { get; private set; } = new JsonTable();
    public bool RemoveStoreAdvertisementText { get; private set; } = true;
    public bool CheckCacheStatusEverySession { get; private set; }
    public double HourlyIntervalToCheckCacheStatus { get; private set; }
    public int AdulthoodAge { get; private set; } = Defaults.AdulthoodAge;
    public string RemoveAdsBannerOverrideKey { get; private set; } = "";
    public int IntroAdvertisementTimeOutTime { get; private set; } = Defaults.IntroAdvertisementTimeOutTime;
    public Defined.ConditionalRule[] ConditionalLocations { get; private set; } = [];
    public Defined.eWarningViewAction WarningViewAction { get; private set; }
    public bool CanToggleAdvertisement { get; private set; }
    public PriorityType AdPriorityType => Enum.TryParse(m_PriorityType, out PriorityType type) && type.ToString() == m_PriorityType ? type : PriorityType.WATERFALL;

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (!ContainsContent(file)) return;
        var values = file!.Values;
        Enabled = values.GetValue(Keys.Enabled, false);
        ReadCooldown(values.GetValue<Hashtable>(Keys.CooldownIntervals) ?? new JsonTable { ["1"] = 60 });
        TimedAdInterval = values.GetValue(Keys.BaseTimedAdCooldown, Defaults.BaseTimedAdCooldown) + SecondsBetweenInterstitials;

        AdvertisementWarningEnabled = values.GetValue(Keys.AdvertisementWarningEnabled, false);
        ChallengeType = values.GetValue(Keys.ChallengeType, AgeGateChallengeType.Default);
        ExitOnAdvertisementAgeGateFail = values.GetValue(Keys.ExitOnAdvertisementAgeGateFail, false);
        RemoveAdvertisementOnAgeGateFail = values.GetValue(Keys.RemoveAdvertisementOnAgeGateFail, false);
        AdvertisementWarningShowOnce = values.GetValue(Keys.AdvertisementWarningShowOnce, false);
        AdvertisementWarningFrequency = values.GetValue(Keys.AdvertisementWarningFrequency, Defaults.AdvertisementWarningFrequency);
        ReadServices(values);

        ListOfDisabledLocations = AdWrapperConfiguration.ReadStrings(values, Keys.ListOfDisabledLocations) ?? [.. Defaults.ListOfDisabledLocations];
        ListOfEnabledTelemetryLocations = AdWrapperConfiguration.ReadStrings(values, Keys.ListOfEnabledTelemetryLocations) ?? [];
        FilterActions = values.GetValue<Hashtable>(Keys.FilterActions) ?? new JsonTable();
        RemoveStoreAdvertisementText = values.GetValue(Keys.RemoveStoreAdvertisementText, true);
        CheckCacheStatusEverySession = values.GetValue(Keys.CheckCacheStatusEverySession, false);
        m_PriorityType = (values.GetValue(Keys.PriorityType, Defaults.PriorityType) ?? "").ToUpperInvariant();
        HourlyIntervalToCheckCacheStatus = values.GetValue(Keys.HourlyIntervalToCheckCacheStatus, 0d);
        AdulthoodAge = values.GetValue(Keys.AdulthoodAge, Defaults.AdulthoodAge);
        RemoveAdsBannerOverrideKey = values.GetValue(Keys.RemoveAdsBannerOverrideKey, "") ?? "";
        IntroAdvertisementTimeOutTime = values.GetValue(Keys.IntroAdvertisementTimeOutTime, Defaults.IntroAdvertisementTimeOutTime);
        ConditionalLocations = values[Keys.ConditionalLocations] is ArrayList rules
            ? [.. rules.Cast<object?>().Select(it => Defined.ConditionalRule.FromHashtable(it as Hashtable))] : [];
        WarningViewAction = values.GetValue(Keys.WarningViewAction, Defined.eWarningViewAction.NONE);
        CanToggleAdvertisement = values.GetValue(Keys.CanToggleAdvertisement, false);
    }

    // Uses the highest launch count that does not exceed the current one.
    void ReadCooldown(Hashtable intervals)
    {
        var sorted = new SortedDictionary<int, int>();
        foreach (DictionaryEntry it in intervals) sorted[ParseInt(it.Key)] = ParseInt(it.Value);
        int launches = VorelNetworkService.User?.UserTelemetry.TotalNbLaunch ?? 0;
        foreach (var (count, seconds) in sorted)
        {
            if (count > launches) break;
            SecondsBetweenInterstitials = seconds;
        }
    }

    static int ParseInt(object? value) =>
        int.TryParse(Convert.ToString(value, CultureInfo.InvariantCulture), NumberStyles.Any, CultureInfo.InvariantCulture, out int number) ? number : 0;

    void ReadServices(Hashtable values)
    {
        AdServices = (AdWrapperConfiguration.ReadStrings(values, Keys.ListOfAdServices) ?? [.. Defaults.ListOfAdServices]).ConvertAll(it => it.ToUpperInvariant());
        int oldKeyIndex = AdServices.IndexOf(VorelNetwork.Hub.VorelNetworkHubWrapper.OLD_MODULE_KEY);
        if (oldKeyIndex < 0) return;
        Log.Error("Please check ListOfAdServices and change VorelNetworkHub to CrossPromo inside AdvertisementHelper.json");
        AdServices = AdServices.ConvertAll(it => it == VorelNetwork.Hub.VorelNetworkHubWrapper.OLD_MODULE_KEY
            ? VorelNetwork.Hub.VorelNetworkHubWrapper.MODULE_KEY : it);
    }
}
