using Vorel.Analytics;
using Vorel.Authentication.Services;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Extensions;
using Vorel.Initialization.Launch;
using Vorel.Json;
using Vorel.Localization.Services;
using Vorel.Platforms.Distribution;
using Vorel.Saving;

namespace Vorel.ABTesting;

/// <summary>The data by which the data server groups players, and the groups that it returned.</summary>
public class ABTestConfiguration : FilterableConfiguration
{
    public const string Filename = "ABTest";
    public const string IsUserNewSaveKey = "ABTestIsUserNew";
    public const string IsUserEligibleSaveKey = "ABTestIsUserEligible";
    public const string NotApplicableForReinstall = "N/A";

    public static class Keys
    {
        public const string StoreLocation = "StoreLocation";
        public const string Language = "Language";
        public const string IsUserNew = "IsUserNew";
        public const string IsUserEligible = "IsUserEligible";
        public const string IsUserReinstall = "IsUserReinstall";
        public const string IsInternal = "IsInternal";
        public const string UserGroups = "UserGroups";
    }

    public static class Defaults
    {
        public const string StoreLocation = "XX";
        public const string Language = "XX";
        public const bool IsUserNew = true;
        public const bool IsUserEligible = true;
        public const bool IsInternal = false;
        public const bool IsUserReinstall = false;
        public static ArrayList UserGroups => [];
    }

    public static class TelemetryUserPropertyKeys
    {
        public const string AbTestPrefix = "ABTEST_";
        public const string StoreLocation = AbTestPrefix + "STORE_LOCATION";
        public const string Language = AbTestPrefix + "LANGUAGE";
        public const string IsUserNew = AbTestPrefix + "IS_USER_NEW";
        public const string IsUserEligible = AbTestPrefix + "IS_USER_ELIGIBLE";
        public const string IsInternal = AbTestPrefix + "IS_INTERNAL";
        public const string IsUserReinstall = AbTestPrefix + "IS_USER_REINSTALL";
        public const string Name = AbTestPrefix + "NAME";
        public const string Variant = AbTestPrefix + "VARIANT";
        public const string AffectedConfigs = AbTestPrefix + "AFFECTED_CONFIGS";
        public const string DeviceLocation = AbTestPrefix + "DEVICE_LOCATION";
    }

    static readonly string[] _resetPropertiesOnReinstall =
    [
        TelemetryUserPropertyKeys.DeviceLocation, TelemetryUserPropertyKeys.IsInternal, TelemetryUserPropertyKeys.IsUserEligible,
        TelemetryUserPropertyKeys.IsUserNew, TelemetryUserPropertyKeys.IsUserReinstall, TelemetryUserPropertyKeys.Language,
        TelemetryUserPropertyKeys.Name, TelemetryUserPropertyKeys.StoreLocation, TelemetryUserPropertyKeys.Variant,
        TelemetryUserPropertyKeys.AffectedConfigs,
    ];

    string _storeLocation = Defaults.StoreLocation, _language = Defaults.Language, _existingGroupName = "";
    bool _isUserNew = Defaults.IsUserNew, _isUserEligible = Defaults.IsUserEligible;
    bool _isInternal = Defaults.IsInternal, _isUserReinstall = Defaults.IsUserReinstall;
    bool _isExistingGroup, _isLocalValuesSet, _isInternalSet, _isStoreLocationSet;
    readonly List<ABTestUserGroup> _userGroups = [];
    readonly Dictionary<string, Location> _affectedConfigsLocation = [];

    public override string Key => Filename;
    public override bool IsCacheEnabled => false;
    public IReadOnlyList<ABTestUserGroup> UserGroups => _userGroups;
    public bool InitialDataServerRequestReceived { get; set; }
    public bool LaunchTelemetryWasTriggered { get; set; }
    public bool DetailsUpdatedEventRequired { get; set; }

    public string StoreLocation { get => _storeLocation; set => ReportProperty(TelemetryUserPropertyKeys.StoreLocation, _storeLocation = value); }
    public string Language { get => _language; set => ReportProperty(TelemetryUserPropertyKeys.Language, _language = value); }
    public bool IsInternal { get => _isInternal; set => ReportProperty(TelemetryUserPropertyKeys.IsInternal, _isInternal = value); }
    public bool IsUserReinstall { get => _isUserReinstall; set => ReportProperty(TelemetryUserPropertyKeys.IsUserReinstall, _isUserReinstall = value); }

    public bool IsUserNew
    {
        get => _isUserNew;
        set
        {
            SaveManager.Instance.Save(IsUserNewSaveKey, value);
            ReportProperty(TelemetryUserPropertyKeys.IsUserNew, _isUserNew = value);
        }
    }

    public bool IsUserEligible
    {
        get => _isUserEligible;
        set
        {
            SaveManager.Instance.Save(IsUserEligibleSaveKey, value);
            ReportProperty(TelemetryUserPropertyKeys.IsUserEligible, _isUserEligible = value);
        }
    }

    static void ReportProperty(string key, string value) => VorelTelemetry.SetUserProperty(key, value);
    static void ReportProperty(string key, bool value) => ReportProperty(key, value.ToString());
    static void ReportGroup(ABTestUserGroup group)
    {
        ReportProperty(TelemetryUserPropertyKeys.Name, group.Name);
        ReportProperty(TelemetryUserPropertyKeys.Variant, group.Variant);
        ReportProperty(TelemetryUserPropertyKeys.AffectedConfigs, string.Join(',', group.ConfigsAffected));
    }

    public bool IsAbInformationAvailable() => _isLocalValuesSet && _isInternalSet && (_isStoreLocationSet || Host.IsEditor);

    /// <summary>Fills in what the device knows by itself.</summary>
    public void SetLocalValues()
    {
        StoreLocale.Changed += OnStoreLocaleChanged;
        StoreLocation = StoreLocale.Current.CurrencyCode;
        if (CoreServices.Get<ILocalizationService>()?.Locale is { } locale) Language = locale.Language.GetTag() ?? Defaults.Language;

        int installs = CoreServices.Get<INetworkUser>()?.TotalNbInstall ?? 0;
        IsUserReinstall = installs > 1;
        SaveManager.Instance.AddEncryptedKey(IsUserNewSaveKey);
        IsUserNew = SaveManager.Instance.Load(IsUserNewSaveKey, installs < 2);
        SaveManager.Instance.AddEncryptedKey(IsUserEligibleSaveKey);
        IsUserEligible = SaveManager.Instance.Load(IsUserEligibleSaveKey, true);

        if (CoreServices.Get<IAuthenticationService>() is { } service)
        {
            IsInternal |= service.IsAuthenticated;
            service.Updated += OnAuthenticationUpdated;
        }
        if (ABTestUserGroup.HasExistingData())
        {
            var group = new ABTestUserGroup();
            group.Load();
            _userGroups.Clear();
            _userGroups.Add(group);
            _existingGroupName = group.Name;
            ReportGroup(group);
        }
        _isLocalValuesSet = true;
    }

    void OnStoreLocaleChanged(StoreLocale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        StoreLocation = locale.CurrencyCode;
        _isStoreLocationSet = true;
    }

    void OnAuthenticationUpdated(IAuthenticationService service)
    {
        ArgumentNullException.ThrowIfNull(service);
        IsInternal |= service.IsAuthenticated;
        _isInternalSet = true;
    }

    protected override void OnDestroyed() => StoreLocale.Changed -= OnStoreLocaleChanged;

    public override void LoadFromJsonFile(JsonFile? configuration)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        Hashtable values = configuration.Values;
        if (values.Count == 0) return;
        ReportProperty(TelemetryUserPropertyKeys.DeviceLocation, DataServerClient.ClientCountryCode);

        try
        {
            if (ReadProperties(values) | ReadGroups(values) && !_isExistingGroup && _userGroups.Count > 0) ReportNewGroup();
        }
        catch (Exception error) when (error is FormatException or InvalidCastException)
        {
            Log.Error(error);
            return;
        }
        if (IsUserNew || _userGroups.Count > 0) return;
        foreach (string key in _resetPropertiesOnReinstall) ReportProperty(key, NotApplicableForReinstall);
    }

    // Returns true if something changed. The server can revoke a player's eligibility but never grant it.
    bool ReadProperties(Hashtable values)
    {
        bool isChanged = false;
        if (GetText(values, Keys.StoreLocation) is { } store && store != Defaults.StoreLocation)
        {
            isChanged |= store != StoreLocation;
            StoreLocation = store;
        }
        if (values.ContainsKey(Keys.Language))
        {
            string language = values.GetValue(Keys.Language, Defaults.Language) ?? Defaults.Language;
            isChanged |= language != Language;
            Language = language;
        }
        if (values.ContainsKey(Keys.IsUserNew))
        {
            bool isNew = values.GetValue(Keys.IsUserNew, Defaults.IsUserNew);
            isChanged |= isNew != IsUserNew;
            IsUserNew = isNew;
        }
        if (GetBool(values, Keys.IsUserEligible) == false)
        {
            isChanged |= IsUserEligible;
            IsUserEligible = false;
        }
        if (GetBool(values, Keys.IsInternal) == true)
        {
            isChanged |= !IsInternal;
            IsInternal = true;
        }
        return isChanged;
    }

    static string? GetText(Hashtable values, string key) => Convert.ToString(values[key], CultureInfo.InvariantCulture) is { Length: > 0 } text ? text : null;
    static bool? GetBool(Hashtable values, string key) => values[key] is { } value ? Convert.ToBoolean(value, CultureInfo.InvariantCulture) : null;

    // Returns true if these are the player's first groups.
    bool ReadGroups(Hashtable values)
    {
        if (values[Keys.UserGroups] is not ArrayList entries) return false;
        int previousCount = _userGroups.Count;
        _userGroups.Clear();
        foreach (Hashtable entry in entries.OfType<Hashtable>())
        {
            var configs = entry.GetValue<ArrayList>(ABTestUserGroup.Keys.Configs) ?? [];
            var group = new ABTestUserGroup(entry.GetValue(ABTestUserGroup.Keys.Name, "") ?? "", entry.GetValue(ABTestUserGroup.Keys.Variant, "") ?? "",
                [.. configs.Cast<object?>().Select(it => it?.ToString()).OfType<string>()]);
            if (!group.IsValid) continue;
            group.Save();
            _userGroups.Add(group);
            ReportGroup(group);
            foreach (string config in group.ConfigsAffected) MarkAffected(config);
        }
        if (_existingGroupName.Length > 0) _isExistingGroup |= _userGroups.Any(it => it.Name == _existingGroupName);

        if (previousCount > 0 || _userGroups.Count == 0) return false;
        if (!IsUserEligible) VorelTelemetry.LogEvent("ABTest_JoinedWhileNotEligible", null, true);
        return true;
    }

    void MarkAffected(string config)
    {
        string key = "CONFIG_" + config.ToUpperInvariant();
        if (_affectedConfigsLocation.TryAdd(key, Location.AbTest)) ReportProperty(key, LocationMap[Location.AbTest]);
    }

    void ReportNewGroup()
    {
        if (LaunchTelemetryWasTriggered) VorelTelemetry.LogEvent("ABTest_DetailsUpdated", null, true);
        else DetailsUpdatedEventRequired = true;
    }

    public override void OnServerResponseError(DataServerRequest request)
    {
        base.OnServerResponseError(request);
        if (!InitialDataServerRequestReceived) IsUserEligible = false;
    }

    public void ClearSavedData()
    {
        foreach (var group in _userGroups) group.ClearSavedData();
        _userGroups.Clear();
        SaveManager.Instance.Remove(IsUserNewSaveKey);
        SaveManager.Instance.Remove(IsUserEligibleSaveKey);
    }
}
