using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.UI;
using Vorel.UI.ButtonEffects;

namespace Vorel.Settings.Languages;

public class LanguageToggleButton : VUIToggleButton
{
    public const string TelemetryParameterKey = "Localization";
    Locale? _locale;

    public Locale? Locale { get => _locale; set => SetLocale(value!); }

    public void SetLocale(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        _locale = locale;
        if (CoreServices.Get<ILocalizationService>()?.GetFont(locale, Font)?.Font is { } font) Font = font;
        if (Node.Get<TelemetryButtonEffect>() is { } telemetry) telemetry.Parameters[TelemetryParameterKey] = Text;
    }
}

/// <summary>The languages' own names.</summary>
public static class LanguageData
{
    static readonly string[] languageTags =
    [
        "af", "ar", "be", "bg", "ca", "cs", "da", "de", "el", "en", "es",
        "et", "eu", "fi", "fo", "fr", "he", "hi", "hr", "hu", "id", "is", "it", "ja", "ko", "lt", "lv", "ms",
        "nb", "nl", "pl", "pt", "ro", "ru", "sk", "sl", "sv", "th", "tr", "uk", "vi", "zh"
    ];

    static readonly Dictionary<string, string> s_endonyms = new(languageTags.Select(tag => KeyValuePair.Create(tag, "LANGUAGE_NAME_" + tag.ToUpperInvariant())))
    {
        ["en-GB"] = "LANGUAGE_EN_GB", ["en-US"] = "LANGUAGE_EN_US", ["es-419"] = "LANGUAGE_ES_LA", ["fr-FR"] = "LANGUAGE_FR_EU", ["fr-CA"] = "LANGUAGE_FR_CA",
        ["pt-BR"] = "LANGUAGE_NAME_PT", ["zh-Hans"] = "LANGUAGE_NAME_ZH", ["zh-Hant"] = "LANGUAGE_NAME_ZH_HANT"
    };

    public static string? GetEndonym(Locale locale, bool isQualified)
    {
        string? tag = isQualified ? locale.ID : locale.Language.GetTag();
        return !string.IsNullOrEmpty(tag) && s_endonyms.TryGetValue(tag, out string? key) ? CoreServices.Get<ILocalizationService>()?.GetText(key) : null;
    }
}
