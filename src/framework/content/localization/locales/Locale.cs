using static Vorel.Localization.Locales.LanguageCodes;
using static Vorel.Localization.Locales.RegionCodes;
using static Vorel.Localization.Locales.ScriptCodes;

namespace Vorel.Localization.Locales;

/// <summary>A language with an optional script and region, "zh-Hant-TW". To see whether two are the same, compare their IDs.</summary>
[Record]
public sealed class Locale : IStored
{
    const string NumericPrefix = "_";
    static readonly ReferenceData s_referenceData = new();                                // the standards' tables: the same in every run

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

    public Locale(Locale locale) : this(Given(locale)._language, locale._region, locale._script) { }

    static Locale Given(Locale locale) => locale ?? throw new ArgumentNullException(nameof(locale));

    public string ID => _id;
    public Language Language => _language;
    public Region Region => _region;
    public Script Script => _script;

    void IStored.BeforeStore() => Identify();
    void IStored.AfterLoad() { }
    internal void Identify() => _id = FormatLanguageTag(_language, _region, _script);

    public static string FormatLanguageTag(Language language, Region region, Script script)
    {
        string tag = language.GetTag() ?? "";
        if (script.GetTag() is { Length: > 0 } scriptTag) tag += "-" + scriptTag;
        if (region.GetTag() is { Length: > 0 } regionTag) tag += "-" + regionTag;
        return tag;
    }

    /// <summary>Null for an unknown language. The first script and the first region count, in any order; the rest is ignored.</summary>
    public static Locale? Parse(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        string[] parts = value.Split('-');
        if (!TryCode(parts[0], out ISO6391.Alpha2 language)) return null;

        ISO15924.Alpha4 script = 0;
        ISO31662.Alpha2 region = 0;
        Unm49.Numeric area = 0;
        foreach (string part in parts.Skip(1))
        {
            if (part.Length == 0) continue;
            string name = char.IsAsciiDigit(part[0]) ? NumericPrefix + part : part;
            if (script == 0 && TryCode(name, out script)) continue;
            if (region == 0 && area == 0 && !TryCode(name, out region)) TryCode(name, out area);
        }
        return new Locale(new Language(language), new Region(region, 0, area), new Script(script));
    }

    // A code's name, not its number.
    static bool TryCode<T>(string name, out T code) where T : struct, Enum
    {
        code = default;
        return name.Length > 0 && (char.IsAsciiLetter(name[0]) || name[0] == '_')
            && !name.Contains(',') && Enum.TryParse(name, true, out code) && !code.Equals(default(T));
    }

    public override string ToString() => $"{nameof(Locale)} (ID=\"{_id}\", Language={_language}, Region={_region}, Script={_script})";
}
