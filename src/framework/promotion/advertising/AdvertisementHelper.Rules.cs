using Vorel.AgeGates;
using Vorel.AgeGates.Initialization;
using Vorel.Configurations;
using Vorel.Saving;
using static Vorel.Advertising.Configurations.AdvertisementAdConfig;

namespace Vorel.Advertising;

/// <summary>Rules that depend on age and country.</summary>
public static partial class AdvertisementHelper
{
    public const string PromoToggleKey = "AdvertisementPromoKey", MODULE_KEY = "AdvertisementHelper", MIXED_AUDIENCE_AGE_FLOW = "GO_TO_MIXED_AUDIENCE_AGE_GATE",
        AGE_GATE_FLOW = "GO_TO_AGE_GATE", STORE_COUNTRY_CODE = "STORE_COUNTRY_CODE", WARNING_FREQUENCY = "AdvertisementWarningFrequency",
        LAST_COUNTRY_INITIALIZED = "_LastCountryInitialized", UNDERAGE_SAVE_KEY = "UNDERAGE", BIRTHYEAR_SAVE_KEY = "BIRTHYEAR", UNKNOWN_COUNTRY = "XX";

    public static class FilterActionKeys
    {
        public const string DISABLED_COUNTRIES_ACTION = "DisabledMixedAudienceAgeGate", ENABLED_COUNTRIES_ACTION = "EnabledMixedAudienceAgeGate";
    }

    public static class FilterActionValues
    {
        public const string COUNTRIES = "Countries";
    }

    public static bool IsUnderage() => Time.Local.Year - SaveManager.Instance.Load(BIRTHYEAR_SAVE_KEY, Time.Local.Year) < AdulthoodAge();
    public static void UpdateUnderageStatus() => SaveManager.Instance.Save(UNDERAGE_SAVE_KEY, IsUnderage());
    public static int AdulthoodAge() => Configuration.AdulthoodAge;
    public static bool IsUnknownCountryCode(string? country) => string.IsNullOrEmpty(country) || country == UNKNOWN_COUNTRY;

    /// <summary>Age answers are valid for one country only.</summary>
    public static void CheckCountryChange(string newCountry)
    {
        if (IsUnknownCountryCode(newCountry)) return;
        bool hasCountryChanged = !IsUnknownCountryCode(m_LastCountryInitialized) && m_LastCountryInitialized != newCountry;
        if (SaveManager.Current is not { } store)
        {
            if (hasCountryChanged) m_LocationAttemptCount.Clear();
            return;
        }
        if (hasCountryChanged)
        {
            ResetAttemptCount();
            foreach (string key in (string[])[BIRTHYEAR_SAVE_KEY, UNDERAGE_SAVE_KEY, WARNING_FREQUENCY]) store.Remove(key);
        }
        store.Save(LAST_COUNTRY_INITIALIZED, newCountry, true);
    }

    public static List<string> CountriesFilteredByAction(string action) =>
        Configuration.FilterActions[action] is Hashtable table && table[FilterActionValues.COUNTRIES] is ArrayList list ? [.. list.OfType<string>()] : [];

    public static bool IsAdvertisementMixedAudienceGateEnabledByCountry()
    {
        string country = DataServerClient.ClientCountryCode;
        var enabled = CountriesFilteredByAction(FilterActionKeys.ENABLED_COUNTRIES_ACTION);
        return enabled.Count > 0 ? enabled.Contains(country) : !CountriesFilteredByAction(FilterActionKeys.DISABLED_COUNTRIES_ACTION).Contains(country);
    }

    /// <summary>Each call counts as an attempt.</summary>
    public static bool ShouldShowAdvertisementWarning()
    {
        int attempts = IncreaseAttempt();
        if (!Configuration.AdvertisementWarningEnabled) return false;
        if (Configuration.AdvertisementWarningShowOnce) return attempts == 1;
        return Configuration.AdvertisementWarningFrequency > 0 && attempts % Configuration.AdvertisementWarningFrequency == 0;
    }

    public static eWarningViewAction GetWarningViewAction() => Configuration.WarningViewAction;
    public static bool ShouldShowMessageBox() => GetWarningViewAction() == eWarningViewAction.MESSAGE_BOX;
    public static bool ShouldShowAgeGateAfterMessageBox() => GetWarningViewAction() == eWarningViewAction.MESSAGE_BOX_AGE_GATE;
    public static bool ShouldShowMessageBoxAfterAgeGate() => GetWarningViewAction() == eWarningViewAction.AGE_GATE_MESSAGE_BOX;
    public static AgeGateChallengeType GetChallengeType() => Configuration.ChallengeType;
    public static string GetFlowAction() => GetChallengeType() == AgeGateChallengeType.CustomMixedAudienceGate ? MIXED_AUDIENCE_AGE_FLOW : AGE_GATE_FLOW;
    public static bool FullScreenCloseButtonEnabled() => AgeGateInitializer.Configuration?.FullScreenCloseButtonEnabled ?? true;
    public static bool ShouldExitOnAgeGateFailure() => Configuration.ExitOnAdvertisementAgeGateFail;
    public static bool ShouldRemoveAdvertisementOnAgeGateFail() => Configuration.RemoveAdvertisementOnAgeGateFail;
    public static int IntroAdvertisementTimeOutTime() => Configuration.IntroAdvertisementTimeOutTime;
    public static bool ShouldShowStoreBanner() => Configuration.RemoveStoreAdvertisementText;
    public static string RemoveAdsBannerOverrideKey() => Configuration.RemoveAdsBannerOverrideKey;

    public static bool CanToggleAdvertisement() => Configuration.CanToggleAdvertisement && HasAdServicesInRegistry() && !IsUsing3rdPartySDK()
        && (GetChallengeType() != AgeGateChallengeType.Age || !IsUnderage());
}
