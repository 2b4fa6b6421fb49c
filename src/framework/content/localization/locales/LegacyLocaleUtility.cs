namespace Vorel.Localization.Locales;

/// <summary>Converts identifiers as stored by older releases: "ES_LA", "pt_br".</summary>
public static class LegacyLocaleUtility
{
    public static string? GetProperLanguageString(string? oldLanguageId)
    {
        if (string.IsNullOrWhiteSpace(oldLanguageId)) return null;
        string id = oldLanguageId.ToLowerInvariant();
        if (id.Contains("es") && id.Contains("la")) return "es-419";
        if (id.Contains("zh")) return id.Contains("hans") ? "zh-Hans" : id.Contains("hant") ? "zh-Hant" : "zh";
        string[] parts = id.Split('_');
        return parts.Length == 1 ? id : parts[0] + "-" + parts[1].ToUpperInvariant();
    }

    public static bool IsLegacyLanguageCode(string? language) =>
        language is not null && Enum.GetNames<LanguageCodes.ISO6391.Alpha2>().Skip(1).Contains(language.Split('_')[0]);
}
