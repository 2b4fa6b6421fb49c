using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.Videos;

public static class LocalizationUtility
{
    /// <summary>Returns codes such as "FRE" and "FRA", followed by those of the fallback languages.</summary>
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
