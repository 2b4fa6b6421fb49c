using System.Text.RegularExpressions;
using Vorel.Authentication.Services;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Saving;

namespace Vorel.Configurations.Filtering;

/// <summary>Matches between two points in time. A missing or invalid one counts as now.</summary>
public class DateTimeFilter : ConfigurationFilter
{
    const string Format = "MM/dd/yyyy HH:mm:ss";

    public override bool AreRequirementsMet(Hashtable entry)
    {
        DateTime now = Time.Utc;
        return ParseDate(entry["StartTime"], now) <= now && ParseDate(entry["EndTime"], now) >= now;
    }

    static DateTime ParseDate(object? value, DateTime now)
    {
        if (value is not string text) return now;
        var style = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        if (DateTime.TryParseExact(text, Format, CultureInfo.InvariantCulture, style, out var moment)) return moment;
        Devorel.LogWarningFormat(nameof(DateTimeFilter),
            "Unable to parse a date time to the format '{0}'. The parse was attempted on '{1}'. Returning UTC Time instead of config filter value.",
            Format, text);
        return now;
    }
}

/// <summary>Matches a range of operating system versions.</summary>
public class OSVersionFilter : ConfigurationFilter
{
    public override bool AreRequirementsMet(Hashtable entry) =>
        (!entry.ContainsKey("AnyOSVersion") || (entry["AnyOSVersion"] as ArrayList ?? []).Cast<object?>().Any(it => it?.ToString() == DeviceVersionText)) &&
        Compare(entry, "GreaterThan", order => order > 0) &&
        Compare(entry, "GreaterThanOrEqual", order => order >= 0) &&
        Compare(entry, "LessThan", order => order < 0) &&
        Compare(entry, "LessThanOrEqual", order => order <= 0);

    static bool Compare(Hashtable entry, string key, Func<int, bool> isMet)
    {
        if (!entry.ContainsKey(key)) return true;
        if (entry[key]?.ToString() is not { Length: > 0 } target) return false;
        var device = Parse(DeviceVersionText, "Unable to parse Hardware Manager OS version: ");
        return isMet(Comparer<Version?>.Default.Compare(device, Parse(target, "Unable to parse target OS version: ")));
    }

    // The OS description has the name before the version, and sometimes more text after it.
    static string DeviceVersionText => Regex.Match(Host.OsVersion, @"\d+(\.\d+)*") is { Success: true } version ? version.Value : Host.OsVersion;

    static Version? Parse(string text, string message)
    {
        if (Version.TryParse(text.Contains('.') ? text : text + ".0", out var version)) return version;
        Devorel.LogError(nameof(OSVersionFilter), message + text);
        return null;
    }
}

/// <summary>Matches the player's country and region as seen by the data server.</summary>
public class RegionFilter : ConfigurationFilter
{
    public override bool AreRequirementsMet(Hashtable entry)
    {
        if (entry["Countries"] is not ArrayList countries) return false;
        if (countries.Contains(CountryCodes.Wildcard)) return true;
        string country = DataServerClient.ClientCountryCode;
        if (country == CountryCodes.Unknown || !countries.Contains(country)) return false;
        return entry["Regions"] is not ArrayList { Count: > 0 } regions ||
               regions.Contains(DataServerClient.ClientRegionCode) || regions.Contains(CountryCodes.Wildcard);
    }
}

/// <summary>Matches values in the save store.</summary>
public class SaveManagerFilter : AnyAllFilter
{
    public enum EValueTypes { Int, Float, Bool, String }

    public class SaveManagerFilterKeys : AnyAllKeys
    {
        public override string AnyKey => "AnyKeyValuePairs";
        public override string AllKey => "AllKeyValuePairs";
        public string Key => "Key";
        public string ValueType => "ValueType";
        public string ExpectedValue => "ExpectedValue";
    }

    readonly SaveManagerFilterKeys _keys = new();
    public override AnyAllKeys AnyAllFilterKeys => _keys;

    public override bool IsAnyValid(ArrayList list) => list.Cast<object?>().Any(pair => pair != null && Matches(pair));
    public override bool IsAllValid(ArrayList list) => list.Cast<object?>().All(pair => pair == null || Matches(pair));

    bool Matches(object value)
    {
        var store = SaveManager.Instance;
        if (value is not Hashtable pair || pair[_keys.Key] is not string key || !store.ContainsKey(key)) return false;
        return pair.GetValue(_keys.ValueType, EValueTypes.Int) switch
        {
            EValueTypes.Float => store.Load(key, 0f) == pair.GetValue(_keys.ExpectedValue, 0f),
            EValueTypes.Bool => store.Load(key, false) == pair.GetValue(_keys.ExpectedValue, false),
            EValueTypes.String => store.Load(key, "") == pair.GetValue<string?>(_keys.ExpectedValue, null),
            _ => store.Load(key, 0) == pair.GetValue(_keys.ExpectedValue, 0),
        };
    }
}

/// <summary>Matches internal devices. If a device turns out to be one, the configuration is loaded again.</summary>
public class InternalDeviceFilter : ConfigurationFilter
{
    readonly IAuthenticationService? service = CoreServices.Get<IAuthenticationService>();
    readonly bool _previousInternalDeviceState;
    FilterableConfiguration? _configuration;

    public InternalDeviceFilter()
    {
        if (service == null) return;
        _previousInternalDeviceState = service.IsAuthenticated;
        service.Updated += OnUpdated;
    }

    public override void Process(FilterableConfiguration? configuration, object? data)
    {
        _configuration = configuration;
        base.Process(configuration, data);
    }

    public override bool AreRequirementsMet(Hashtable entry) => service?.IsAuthenticated ?? _previousInternalDeviceState;

    void OnUpdated(IAuthenticationService service)
    {
        service.Updated -= OnUpdated;
        if (_configuration == null || service.IsAuthenticated == _previousInternalDeviceState) return;
        _configuration.Load();
        _configuration = null;
    }
}
