using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Saving;

namespace Vorel.UpdatingUtility;

/// <summary>Earlier versions saved the chosen language as a number. Converts it once to the player's locale.</summary>
public static class LocaleUpdateInitializer
{
    const string LegacyKey = "LOCALIZATION_LANGUAGE";
    const int NoLanguage = -1;

    // Indexed by that number; 43 to 60 were never assigned.
    static readonly string[] s_locales =
    [
        "af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id", "it",
        "ja", "ko", "lv", "lt", "nn", "pl", "pt", "ro", "ru", "hr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi", "zh-Hans", "zh-Hant", "xx",
    ];

    static string? LocaleOf(int number) => number switch
    {
        61 => "ms",
        62 => "hi",
        >= 0 when number < s_locales.Length => s_locales[number],
        _ => null,
    };

    public static bool SetLocaleUponVersionUpdate()
    {
        if (SaveManager.Current is not { } store || !store.ContainsKey(LegacyKey)) return false;
        if (LocaleOf(store.Load(LegacyKey, NoLanguage)) is not { } id || Locale.Parse(id) is not { } locale) return false;
        if (CoreServices.Get<ILocalizationService>() is not { } service) return false;

        service.Locale = locale;
        service.PreferredLocale = locale;
        store.Save(LegacyKey, NoLanguage, true);
        store.Remove(LegacyKey);
        return true;
    }
}
