// Sources of the texts of a language.
using System.Xml.Linq;
using Vorel.Json;
using Vorel.Localization.Locales;

namespace Vorel.Localization.IO;

public interface IContentProvider
{
    // Without a file name: everything in the folder of the language.
    Dictionary<string, string> GetStrings(Locale locale, string? fileName);
}

public class XmlContentProvider : IContentProvider
{
    public const string DebugTag = "Localization";

    public static class Tags
    {
        public const string LocalizedString = "LocalizedString";
        public const string Key = "Key";
        public const string Value = "Value";
    }

    public Dictionary<string, string> GetStrings(Locale locale, string? fileName)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return StringTables.Load($"XML/LocalizedStrings/{GetVorelLocaleID(locale)}/{fileName}", Read);
    }

    /// <summary>Returns the folder name, such as "EN_US". Two locales keep older names.</summary>
    public static string GetVorelLocaleID(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        if (locale.Language.Alpha2 == LanguageCodes.ISO6391.Alpha2.ZH && locale.Script.Alpha4 == ScriptCodes.ISO15924.Alpha4.HANS) return "ZH";
        if (locale.Language.Alpha2 == LanguageCodes.ISO6391.Alpha2.ES && locale.Region.Numeric == RegionCodes.Unm49.Numeric._419) return "ES_LA";
        return locale.ID.Replace('-', '_').ToUpperInvariant();
    }

    public static Dictionary<string, string> Read(string content)
    {
        ArgumentNullException.ThrowIfNull(content);
        var strings = new Dictionary<string, string>();
        foreach (var entry in XDocument.Parse(content).Descendants(Tags.LocalizedString))
            if (entry.Element(Tags.Key)?.Value is { Length: > 0 } key && entry.Element(Tags.Value)?.Value is { } value)
                strings[key] = value.Replace("\\n", "\n");
        return strings;
    }
}

public class JsonContentProvider : IContentProvider
{
    public Dictionary<string, string> GetStrings(Locale locale, string? fileName)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return StringTables.Load($"Configs/Localization/{locale.ID}/{fileName}", Read);
    }

    public static Dictionary<string, string> Read(string content)
    {
        ArgumentNullException.ThrowIfNull(content);
        return JsonUtility.Read<Dictionary<string, string>>(content) ?? [];
    }
}

static class StringTables
{
    internal static Dictionary<string, string> Load(string path, Func<string, Dictionary<string, string>> read)
    {
        var strings = new Dictionary<string, string>();
        foreach (var asset in Resources.LoadAll<TextAsset>(path))
        {
            if (asset.Text.Length == 0) continue;
            try
            {
                foreach (var (key, value) in read(asset.Text)) strings[key] = value;
            }
            catch (Exception error)
            {
                Log.Error($"Cannot read the texts in \"{path}\" ({asset.Name}): {error.Message}");
                throw;
            }
        }
        return strings;
    }
}
