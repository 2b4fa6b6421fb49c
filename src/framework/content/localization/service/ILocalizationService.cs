using Vorel.Localization.Assets;
using Vorel.Localization.Locales;

namespace Vorel.Localization.Services;

/// <summary>The single source of texts and everything else that depends on the language.</summary>
public interface ILocalizationService
{
    event Action<Locale>? LocaleUpdated;
    Locale? Locale { get; set; }                                                          // null until a supported one is found
    Locale? DefaultLocale { get; }
    Locale? PreferredLocale { set; }                                                      // saved as the player's choice
    IReadOnlyList<Locale?> SupportedLocales { get; }
    Locale? SystemLocale { get; }
    string? FormatCurrency(Locale locale, decimal value);
    List<Locale> GetFallbacks(Locale locale);
    LocalizedFont? GetFont(Locale locale, Font? font);
    string? GetText(string key, string? defaultValue = null);
}
