// Lists the supported languages and the fallbacks for missing texts or images.
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Json;
using Vorel.Localization.Locales;

namespace Vorel.Localization.Configurations;

public class LocalizationConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string DefaultLocale = "DefaultLocale";
        public const string SupportedLocales = "SupportedLocales";
        public const string LocaleFallbacks = "LocaleFallbacks";
        public const string CustomFallbacks = "CustomFallbacks";
    }

    public static class Defaults
    {
        public const string DefaultLocale = "en";
        public static readonly IReadOnlyList<string> SupportedLocales = [DefaultLocale];
        public static readonly IReadOnlyDictionary<string, string> LocaleFallbacks = new Dictionary<string, string>();
        public static readonly IReadOnlyDictionary<string, string> CustomFallbacks = new Dictionary<string, string>();
    }

    public struct Content
    {
        public string? DefaultLocale { get; set; }
        public string?[]? SupportedLocales { get; set; }
        public Dictionary<string, string?>? LocaleFallbacks { get; set; }
        public Dictionary<string, string?>? CustomFallbacks { get; set; }
    }

    Locale? _defaultLocale;
    Locale?[] _supportedLocales = [];
    Dictionary<string, string?>? _localeFallbacks, _customFallbacks;
    OverridesConfiguration? _overrides;

    public override string Key => "Localization";
    public Locale? DefaultLocale => _defaultLocale;
    public IReadOnlyList<Locale?> SupportedLocales => _supportedLocales;

    protected override void OnCreated()
    {
        _overrides = Create<OverridesConfiguration>();
        _overrides.Updated += OnOverridesUpdated;
        _overrides.Load();
    }

    protected override void OnDestroyed()
    {
        _overrides?.Updated -= OnOverridesUpdated;
        Destroy(_overrides);
    }

    void OnOverridesUpdated(DynamicConfiguration overrides) => InvokeUpdatedEvent(this);

    public override void LoadFromJsonFile(JsonFile configuration)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        string json = configuration.ToJson();
        if (json.Length == 0) return;
        var content = JsonUtility.Read<Content?>(Key, json) ?? default;
        _defaultLocale = Locale.Parse(content.DefaultLocale ?? Defaults.DefaultLocale);
        _localeFallbacks = content.LocaleFallbacks;
        _customFallbacks = content.CustomFallbacks;
        _supportedLocales = Array.ConvertAll(content.SupportedLocales ?? [], ParseOrNull);
    }

    public bool IsSupported(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return Array.Exists(_supportedLocales, it => it is not null && it.ID.Equals(locale.ID, StringComparison.OrdinalIgnoreCase));
    }

    public Dictionary<string, string>? GetOverrides(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return _overrides?.Get(locale.ID);
    }

    /// <summary>Returns the locale, its configured fallbacks, its less specific forms, then custom fallbacks of all these.</summary>
    public List<Locale> GetFallbacks(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        List<Locale> chain = [locale];
        HashSet<string> addedIds = [locale.ID];
        AddConfigured(locale.ID, chain, addedIds);
        AddLessSpecific(locale, chain, addedIds);
        AddCustom(chain);
        return chain;
    }

    void AddConfigured(string key, List<Locale> chain, HashSet<string> addedIds)
    {
        var visited = new HashSet<string>();
        while (_localeFallbacks is not null && visited.Add(key) && _localeFallbacks.TryGetValue(key, out string? next))
        {
            key = next ?? "";
            if (ParseOrNull(next) is { } fallback && addedIds.Add(fallback.ID)) chain.Add(fallback);
        }
    }

    static void AddLessSpecific(Locale locale, List<Locale> chain, HashSet<string> addedIds)
    {
        bool hasScript = locale.Script.Alpha4 != 0, hasRegion = !locale.Region.IsNone;
        if (!hasScript && !hasRegion) return;
        if (hasScript) Add(new Locale(locale.Language, default, locale.Script));
        if (hasRegion) Add(new Locale(locale.Language, locale.Region, default));
        Add(new Locale(locale.Language, default, default));

        void Add(Locale fallback)
        {
            // Dropping a region that "zh-Hant" does not have yields "zh-Hant" again: skip duplicates.
            if (!addedIds.Contains(fallback.ID) && !chain.Exists(it => it.ID == fallback.ID)) chain.Add(fallback);
        }
    }

    void AddCustom(List<Locale> chain)
    {
        if (_customFallbacks is null) return;
        for (int i = 0; i < chain.Count; i++)
            if (_customFallbacks.TryGetValue(chain[i].ID, out string? next) && ParseOrNull(next) is { } fallback && !chain.Exists(it => it.ID == fallback.ID))
                chain.Add(fallback);
    }

    static Locale? ParseOrNull(string? id) => string.IsNullOrEmpty(id) ? null : Locale.Parse(id);
}
