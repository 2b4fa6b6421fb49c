using static Vorel.Localization.Locales.LanguageCodes;
using static Vorel.Localization.Locales.RegionCodes;
using static Vorel.Localization.Locales.ScriptCodes;

namespace Vorel.Localization.Locales;

/// <summary>A language with an optional script and region, such as "zh-Hant-TW". To test two locales for equality, compare their IDs.</summary>
[Record]
public sealed class Locale : IStored
{
    const string NumericPrefix = "_";
    static readonly ReferenceData s_referenceData = new();                                // standard tables, the same in every run

    [Stored] public string _id;
    [Stored] public Language _language;
    [Stored] public Region _region;
    [Stored] public Script _script;

    public Locale(Language language, Region region, Script script)
    {
        if (!s_referenceData.IsLoaded) s_referenceData.Load();
        _language = s_referenceData.GetLanguage(language);
        _region = s_referenceData.GetRegion(region);
        _script = s_referenceData.GetScript(script);
        _id = FormatLanguageTag(_language, _region, _script);
    }

    public Locale(Locale locale) : this(NotNull(locale)._language, locale._region, locale._script) { }

    static Locale NotNull(Locale locale) => locale ?? throw new ArgumentNullException(nameof(locale));

    public string ID => _id;
    public Language Language => _language;
    public Region Region => _region;
    public Script Script => _script;

    void IStored.BeforeStore() => UpdateId();
    void IStored.AfterLoad() { }
    internal void UpdateId() => _id = FormatLanguageTag(_language, _region, _script);

    public static string FormatLanguageTag(Language language, Region region, Script script)
    {
        string tag = language.GetTag() ?? "";
        if (script.GetTag() is { Length: > 0 } scriptTag) tag += "-" + scriptTag;
        if (region.GetTag() is { Length: > 0 } regionTag) tag += "-" + regionTag;
        return tag;
    }

    /// <summary>Returns null for an unknown language. Takes the first script and the first region, in any order, and ignores the rest.</summary>
    public static Locale? Parse(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        string[] parts = value.Split('-');
        if (!TryParseCode(parts[0], out ISO6391.Alpha2 language)) return null;

        ISO15924.Alpha4 script = 0;
        ISO31662.Alpha2 region = 0;
        Unm49.Numeric area = 0;
        foreach (string part in parts.Skip(1))
        {
            if (part.Length == 0) continue;
            string name = char.IsAsciiDigit(part[0]) ? NumericPrefix + part : part;
            if (script == 0 && TryParseCode(name, out script)) continue;
            if (region == 0 && area == 0 && !TryParseCode(name, out region)) TryParseCode(name, out area);
        }
        return new Locale(new Language(language), new Region(region, 0, area), new Script(script));
    }

    // Accepts the name of a code, not its number.
    static bool TryParseCode<T>(string name, out T code) where T : struct, Enum
    {
        code = default;
        return name.Length > 0 && (char.IsAsciiLetter(name[0]) || name[0] == '_')
            && !name.Contains(',') && Enum.TryParse(name, true, out code) && !code.Equals(default(T));
    }

    public override string ToString() => $"{nameof(Locale)} (ID=\"{_id}\", Language={_language}, Region={_region}, Script={_script})";
}
