using Vorel.Localization.Locales;

namespace Vorel.Localization.Processors;

/// <summary>Converts Hindi to the codes of a typewriter font, which needs its characters in typing order.</summary>
public class HindiProcessor : ITextProcessor
{
    const int Offset = 0xD000;
    const string Virama = "\u094D", ShortI = "\u093F", HalfRa = "\u0930\u094D";
    const string SyllableSigns = "\u093E\u093F\u0940\u0941\u0942\u0943\u0947\u0948\u094B\u094C\u0902:\u0901\u0945";

    static readonly string[] s_unicodeChars = [.. RemingtonKeyboard.KeyMap.Select(static it => it.text)];
    static readonly string[] s_remingtonChars = Shift([.. RemingtonKeyboard.KeyMap.Select(static it => it.keys)], Offset);
    static readonly string s_singleQuoteOpen = ToRemington("‘"), s_singleQuoteClose = ToRemington("’"), s_doubleQuoteOpen = ToRemington("“"),
        s_doubleQuoteClose = ToRemington("”");
    static readonly string s_lowercaseF = Shift("f", Offset), s_uppercaseZ = Shift("Z", Offset);
    static readonly Language[] s_supportedLanguages = [new(LanguageCodes.ISO6391.Alpha2.HI)];

    // Letters with a nukta (dot below): as one code point, or as letter and nukta.
    static readonly string[] s_utf8ByteNuktaVarnamala =
        ["\u0958", "\u0959", "\u095A", "\u095B", "\u095C", "\u095D", "\u0929", "\u095E", "\u095F", "\u0930\u093C"];
    static readonly string[] s_utf16ByteNuktaVarnamala =
        ["\u0915\u093C", "\u0916\u093C", "\u0917\u093C", "\u091C\u093C",
            "\u0921\u093C", "\u0922\u093C", "\u0928\u093C", "\u092B\u093C", "\u092F\u093C", "\u0931"];

    static string ToRemington(string text) => s_remingtonChars[Array.IndexOf(s_unicodeChars, text)];

    public bool IsSupported(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return Array.Exists(s_supportedLanguages, it => it.Equals(locale.Language));
    }

    public string Process(string value)
    {
        value = ReplaceFormatSpecifiers(value);
        value = ReplaceQuotationMarks(value, "'", s_singleQuoteOpen, s_singleQuoteClose);
        value = ReplaceQuotationMarks(value, "\"", s_doubleQuoteOpen, s_doubleQuoteClose);
        value = Replace(value, s_utf8ByteNuktaVarnamala, s_utf16ByteNuktaVarnamala);
        value = ReplaceChhotiEeKiMatra(value, s_lowercaseF);
        value = ReplaceHalfR(value + "  ", s_uppercaseZ)[..^2];
        return RestoreFormatSpecifiers(Replace(value, s_unicodeChars, s_remingtonChars));
    }

    /// <summary>Restores the letters, but leaves them in typing order.</summary>
    public string Revert(string value)
    {
        value = Replace(ReplaceFormatSpecifiers(value), s_remingtonChars, s_unicodeChars);
        value = value.Replace(s_doubleQuoteOpen, "\"").Replace(s_doubleQuoteClose, "\"").Replace(s_singleQuoteOpen, "'").Replace("  ", "");
        return RestoreFormatSpecifiers(value);
    }

    /// <summary>Protects placeholders such as "{0}" from the conversion.</summary>
    public static string ReplaceFormatSpecifiers(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        return value.Replace('{', '\0').Replace('}', '\a');
    }

    public static string RestoreFormatSpecifiers(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        return value.Replace('\0', '{').Replace('\a', '}');
    }

    public static string ReplaceQuotationMarks(string value, string mark, string open, string close)
    {
        ArgumentNullException.ThrowIfNull(value);
        while (value.Contains(mark)) value = ReplaceFirstOccurrence(ReplaceFirstOccurrence(value, mark, open), mark, close);
        return value;
    }

    /// <summary>Moves the short i in front of the consonants that it follows, as it is typed.</summary>
    public static string ReplaceChhotiEeKiMatra(string value, string sign)
    {
        ArgumentNullException.ThrowIfNull(value);
        ArgumentNullException.ThrowIfNull(sign);
        int index = value.IndexOf(ShortI, StringComparison.Ordinal);
        while (index >= 0)
        {
            if (index > 0)
            {
                char before = value[--index];
                value = value.Replace(before + ShortI, sign + before);
                while (index > 1 && value[index - 1] == Virama[0])
                {
                    char joined = value[index - 2];
                    value = value.Replace(joined + Virama + sign, sign + joined + Virama);
                    index -= 2;
                }
            }
            index = value.IndexOf(ShortI, index + 1, StringComparison.Ordinal);
        }
        return value;
    }

    /// <summary>Moves the half r behind its syllable, as it is typed. The caller must append two characters to the text.</summary>
    public static string ReplaceHalfR(string value, string sign)
    {
        ArgumentNullException.ThrowIfNull(value);
        ArgumentNullException.ThrowIfNull(sign);
        for (int index = value.IndexOf(HalfRa, StringComparison.Ordinal); index > 0; index = value.IndexOf(HalfRa, StringComparison.Ordinal))
        {
            int end = index + HalfRa.Length + 1;
            while (end < value.Length && SyllableSigns.Contains(value[end])) end++;
            string syllable = value[(index + HalfRa.Length)..end];
            value = value.Replace(HalfRa + syllable, syllable + sign);
        }
        return value;
    }

    public static char Shift(char value, int offset) => (char)(value + offset);

    public static string Shift(string value, int offset)
    {
        ArgumentNullException.ThrowIfNull(value);
        return string.Concat(value.Select(it => Shift(it, offset)));
    }

    public static string[] Shift(string[] values, int offset)
    {
        ArgumentNullException.ThrowIfNull(values);
        return Array.ConvertAll(values, it => Shift(it, offset));
    }

    public static string Replace(string value, string[] oldValues, string[] newValues)
    {
        ArgumentNullException.ThrowIfNull(value);
        ArgumentNullException.ThrowIfNull(oldValues);
        ArgumentNullException.ThrowIfNull(newValues);
        if (oldValues.Length != newValues.Length) throw new ArgumentException("oldValues and newValues must be equal in length.");
        for (int i = 0; i < oldValues.Length; i++) value = value.Replace(oldValues[i], newValues[i]);
        return value;
    }

    public static string ReplaceFirstOccurrence(string value, string oldValue, string newValue)
    {
        ArgumentNullException.ThrowIfNull(value);
        int index = value.IndexOf(oldValue, StringComparison.Ordinal);
        return index < 0 ? value : value[..index] + newValue + value[(index + oldValue.Length)..];
    }
}
