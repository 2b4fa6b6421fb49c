// Decodes numeric character references in data files: "&#233;" and "&#xE9;".
using System.Text;

namespace Vorel.Json;

public partial class JsonFile
{
    public static string DecodeChars(string source) => DecodeHtmlChars(DecodeHtmlChars(source, false), true);

    public static string DecodeHtmlChars(string source, bool hexadecimal)
    {
        string marker = hexadecimal ? "&#x" : "&#";
        int markerIndex = string.IsNullOrEmpty(source) ? -1 : source.IndexOf(marker, StringComparison.Ordinal);
        if (markerIndex < 0) return source;

        var text = new StringBuilder(source.Length);
        int copiedEnd = 0;
        while (markerIndex >= 0)
        {
            text.Append(source, copiedEnd, markerIndex - copiedEnd);
            int start = markerIndex + marker.Length;
            int end = source.IndexOf(';', start);
            if (end >= 0 && TryParseCharCode(source.AsSpan(start, end - start), hexadecimal, out char c))
            {
                text.Append(c);
                copiedEnd = end + 1;
            }
            else
            {
                text.Append(marker);                                                      // not a reference after all
                copiedEnd = start;
            }
            markerIndex = source.IndexOf(marker, copiedEnd, StringComparison.Ordinal);
        }
        return text.Append(source, copiedEnd, source.Length - copiedEnd).ToString();
    }

    static bool TryParseCharCode(ReadOnlySpan<char> digits, bool hexadecimal, out char c)
    {
        var style = hexadecimal ? NumberStyles.AllowHexSpecifier : NumberStyles.None;
        bool ok = uint.TryParse(digits, style, CultureInfo.InvariantCulture, out uint code);
        c = (char)code;
        return ok;
    }

    static object? DecodeTexts(object? value)
    {
        switch (value)
        {
            case string text:
                return DecodeChars(text);
            case ArrayList list:
                for (int i = 0; i < list.Count; i++) list[i] = DecodeTexts(list[i]);
                return list;
            case Hashtable table:
                var decoded = new JsonTable();
                foreach (DictionaryEntry member in table) decoded[DecodeChars((string)member.Key)] = DecodeTexts(member.Value);
                return decoded;
            default:
                return value;
        }
    }
}
