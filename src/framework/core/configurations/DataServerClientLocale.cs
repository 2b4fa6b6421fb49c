using Vorel.Configurations.Filtering;
using Vorel.Saving;

namespace Vorel.Configurations;

/// <summary>The player's country and region as the data server last reported them.</summary>
public class DataServerClientLocale
{
    public static class SaveManagerKeys
    {
        public const string LastKnownCountryCode = "LastKnownCountryCode";
        public const string LastKnownRegionCode = "LastKnownRegionCode";
    }

    string _countryCode = "", _regionCode = "";

    public string CountryCode => GetCountryCode();
    public string RegionCode => GetRegionCode();

    public string GetCountryCode() => _countryCode = GetOrLoadCode(_countryCode, SaveManagerKeys.LastKnownCountryCode);
    public string GetRegionCode() => _regionCode = GetOrLoadCode(_regionCode, SaveManagerKeys.LastKnownRegionCode);
    public void SetCountryCode(string? value) => Set(ref _countryCode, value, SaveManagerKeys.LastKnownCountryCode);
    public void SetRegionCode(string? value) => Set(ref _regionCode, value, SaveManagerKeys.LastKnownRegionCode);

    static string GetOrLoadCode(string code, string key) => code.Length > 0 && !IsUnknownCountryCode(code) ? code
        : SaveManager.Current?.Load(key, CountryCodes.Unknown) ?? CountryCodes.Unknown;

    static void Set(ref string code, string? value, string key)
    {
        if (string.IsNullOrEmpty(value)) value = CountryCodes.Unknown;
        if (value != code) SaveManager.Current?.Save(key, value, true);
        code = value;
    }

    public static bool IsUnknownCountryCode(string code) => code == CountryCodes.Unknown;
    public static bool IsGDPRComplianceRequired(string? code) => !string.IsNullOrEmpty(code) && CountryCodes.GDPR.Contains(code);
    public static bool IsGdprComplianceRequired(IEnumerable<string>? codes) => codes != null && codes.Any(IsGDPRComplianceRequired);
}
