using Vorel.Configurations;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Localization.Assets;
using Vorel.Localization.Configurations;
using Vorel.Localization.Interop;
using Vorel.Localization.IO;
using Vorel.Localization.Locales;
using Vorel.Localization.Processors;
using Vorel.Saving.Cloud;

namespace Vorel.Localization.Services;

/// <summary>The first language is usually selected in the constructor, before anyone can subscribe: listeners must also read "Locale" once.</summary>
public class LocalizationService : ILocalizationService
{
    public const string DebugTag = "Localization";
    const string DefaultJson = $$"""{"SupportedLocales": ["{{LocalizationConfiguration.Defaults.DefaultLocale}}"]}""";

    readonly LocalizationConfiguration _configuration;
    readonly Localized<LocalizedFont> _fonts;
    readonly IInterop? _platform = CreatePlatformInterop();
    readonly List<ITextProcessor> _processors = [new SegmentationProcessor()];
    readonly List<IContentProvider> _contentProviders = [new XmlContentProvider(), new JsonContentProvider()];
    readonly UserPreferences _userPreferences = new();
    Dictionary<string, string>? _content;
    Locale? _locale;

    public LocalizationService(IList<LocalizedFont>? fonts)
    {
        _configuration = DynamicConfiguration.Create<LocalizationConfiguration>();
        _configuration.Updated += OnConfigurationUpdated;
        _configuration.Load();
        if (_locale is null) _configuration.LoadFromJsonString(DefaultJson);               // or a damaged file would leave the game without texts and voices
        _fonts = LoadFonts(fonts);
        if (CoreServices.Get<ICloudSaving>() is { } cloud) cloud.ReadComplete += CloudSavingReadComplete;
    }

    public event Action<Locale>? LocaleUpdated;

    public Locale? Locale { get => _locale; set => SetLocale(value!); }
    public Locale? DefaultLocale => _configuration.DefaultLocale;
    public Locale? PreferredLocale { set => _userPreferences.PreferredLocale = value; }
    public IReadOnlyList<Locale?> SupportedLocales => _configuration.SupportedLocales;
    public Locale? SystemLocale => _platform?.CurrentLocale;

    public string? FormatCurrency(Locale locale, decimal value)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return _platform?.FormatCurrency(locale, value);
    }

    public List<Locale> GetFallbacks(Locale locale) => _configuration.GetFallbacks(locale);

    public LocalizedFont? GetFont(Locale locale, Font? font)
    {
        foreach (var fallback in GetFallbacks(locale))
        {
            if (_fonts[fallback] is not { } entry) continue;
            if (entry.ReplacedFonts is not { Count: > 0 } replaced || (font != null && replaced.Contains(font))) return entry;
        }
        return null;
    }

    public string? GetText(string key, string? defaultValue = null)
    {
        ArgumentNullException.ThrowIfNull(key);
        return _content?.GetValueOrDefault(key) is { } text ? ProcessText(text, _locale!, _processors) : defaultValue;
    }

    /// <summary>Reloads the texts even if the language stays the same.</summary>
    public void SetLocale(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        var supported = GetSupportedLocale(locale, _configuration);
        if (supported is null)
        {
            Devorel.LogError(DebugTag, $"Locale unsupported: \"{locale.ID}\". Fallback cannot be determined.");
            return;
        }
        if (supported != locale) Devorel.LogWarning(DebugTag, $"Locale unsupported: \"{locale.ID}\". Using fallback: \"{supported.ID}\".");
        // Load the texts first: if that fails, the old language stays intact.
        ApplyLocale(supported, LoadContent(supported, _configuration, _contentProviders));
    }

    void ApplyLocale(Locale locale, Dictionary<string, string> content)
    {
        var next = new Locale(locale);
        if (content.Count == 0) Log.Error($"There are no texts in \"{next.ID}\"");
        (_content, _locale) = (content, next);
        Devorel.Log(DebugTag, $"Locale set: \"{next.ID}\".");
        LocaleUpdated?.Invoke(next);
    }

    // Selects the first supported one of the player's choice, the system language and the default.
    void Refresh(bool setPreferredLocal)
    {
        var preferred = _userPreferences.PreferredLocale;
        Locale? withoutTexts = null;
        foreach (var candidate in new[] { preferred, SystemLocale, DefaultLocale })
        {
            if (candidate is null || GetSupportedLocale(candidate, _configuration) is not { } supported) continue;
            if (preferred is null && setPreferredLocal) _userPreferences.PreferredLocale = supported;
            try
            {
                SetLocale(supported);
                return;
            }
            catch (Exception) when (_content is null)
            {
                // These texts cannot be read and none are shown yet: try the next language.
                withoutTexts ??= supported;
            }
        }
        if (withoutTexts is not null) ApplyLocale(withoutTexts, []);                       // still playable for those who cannot read
    }

    void OnConfigurationUpdated(DynamicConfiguration configuration)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        Refresh(false);
    }

    void CloudSavingReadComplete() => Refresh(true);

    public static string ProcessText(string value, Locale locale, IList<ITextProcessor> processors)
    {
        ArgumentNullException.ThrowIfNull(locale);
        ArgumentNullException.ThrowIfNull(processors);
        ArgumentNullException.ThrowIfNull(value);
        foreach (var processor in processors)
            if (processor.IsSupported(locale)) value = processor.Process(value);
        return value;
    }

    public static Locale? GetSupportedLocale(Locale locale, LocalizationConfiguration configuration)
    {
        ArgumentNullException.ThrowIfNull(locale);
        ArgumentNullException.ThrowIfNull(configuration);
        return configuration.IsSupported(locale) ? locale : configuration.GetFallbacks(locale).Find(configuration.IsSupported);
    }

    /// <summary>Merges the texts from the most distant fallback to the locale itself. Later ones overwrite earlier ones.</summary>
    public static Dictionary<string, string> LoadContent(Locale locale, LocalizationConfiguration configuration, IList<IContentProvider> providers)
    {
        ArgumentNullException.ThrowIfNull(configuration);
        ArgumentNullException.ThrowIfNull(locale);
        ArgumentNullException.ThrowIfNull(providers);
        var content = new Dictionary<string, string>();
        foreach (var fallback in Enumerable.Reverse(configuration.GetFallbacks(locale)))
            foreach (var provider in providers)
            {
                Merge(provider.GetStrings(fallback, null));
                Merge(provider.GetStrings(fallback, "strings"));
                Merge(configuration.GetOverrides(fallback));
            }
        return content;

        void Merge(Dictionary<string, string>? strings)
        {
            foreach (var (key, text) in strings ?? []) content[key] = text;
        }
    }

    public static Localized<LocalizedFont> LoadFonts(IList<LocalizedFont>? fonts)
    {
        var table = new Localized<LocalizedFont>();
        foreach (var font in fonts ?? [])
            foreach (var locale in font?.Locales ?? [])
                if (locale is not null) table[locale] = font;
        return table;
    }

    public static IInterop? CreatePlatformInterop() => Host.IsEditor ? new EditorInterop() : new DesktopInterop();
}
