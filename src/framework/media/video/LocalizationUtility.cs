using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Videos;

public static class LocalizationUtility
{
    /// <summary>"FRE", "FRA", then those of the languages that stand in.</summary>
    public static List<string> GetFallbackLanguageIdentifiers()
    {
        List<string> identifiers = [];
        if (CoreServices.Get<ILocalizationService>() is not { Locale: { } current } service) return identifiers;
        foreach (var locale in service.GetFallbacks(current))
        {
            identifiers.Add(locale.Language.Alpha3B.ToString());
            identifiers.Add(locale.Language.Alpha3T.ToString());
        }
        return identifiers;
    }
}
