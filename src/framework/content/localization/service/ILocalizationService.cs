using Vorel.Localization.Assets;
using Vorel.Localization.Locales;

namespace Vorel.Localization.Services;

/// <summary>The one source of texts and of everything that depends on the language.</summary>
public interface ILocalizationService
{
    event Action<Locale>? LocaleUpdated;
    Locale? Locale { get; set; }                                                          // none until a supported one was found
    Locale? DefaultLocale { get; }
    Locale? PreferredLocale { set; }                                                      // stored as the player's choice
    IReadOnlyList<Locale?> SupportedLocales { get; }
    Locale? SystemLocale { get; }
    string? FormatCurrency(Locale locale, decimal value);
    List<Locale> GetFallbacks(Locale locale);
    LocalizedFont? GetFont(Locale locale, Font? font);
    string? GetText(string key, string? defaultValue = null);
}
