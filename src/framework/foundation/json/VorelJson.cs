// Reads and writes JSON. Save files are signed over the text written here: separators, escapes and number formats must not change.
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Vorel.Json;

public static class VorelJson
{
    public const int TokenNone = 0;
    public const int TokenCurlyOpen = 1;
    public const int TokenCurlyClose = 2;
    public const int TokenSquaredOpen = 3;
    public const int TokenSquaredClose = 4;
    public const int TokenColon = 5;
    public const int TokenComma = 6;
    public const int TokenString = 7;
    public const int TokenNumber = 8;
    public const int TokenTrue = 9;
    public const int TokenFalse = 10;
    public const int TokenNull = 11;
    public const int BuilderCapacity = 2000;

    public static int LastErrorIndex { get; set; } = -1;
    public static string? LastDecode { get; set; } = "";

    static VorelJson() => Statics.OnReset(() => (LastErrorIndex, LastDecode) = (-1, ""));

    /// <summary>Objects become tables, arrays become lists, and numbers are always double. Returns null on error.</summary>
    public static object? JSONDecode(string? json)
    {
        LastDecode = json;
        if (json is null) return null;
        var reader = new JsonReader(json);
        bool success = reader.TryReadValue(out object? value);
        LastErrorIndex = success ? -1 : reader.Index;
        return success ? value : null;
    }

    /// <summary>Returns null if any value in the tree has a type that JSON cannot hold.</summary>
    public static string? JSONEncode(object? json, bool humanReadable = false, bool sortKeysAlphabetically = false)
    {
        var builder = new StringBuilder(BuilderCapacity);
        if (!JsonWriter.WriteValue(json, builder, sortKeysAlphabetically)) return null;
        return humanReadable ? JSONFormat(builder.ToString()) : builder.ToString();
    }

    public static bool SerializeObjectOrArray(object? objectOrArray, StringBuilder builder, bool sortKeysAlphabetically = false) =>
        objectOrArray is Hashtable or ArrayList && JsonWriter.WriteValue(objectOrArray, builder, sortKeysAlphabetically);

    public static bool LastDecodeSuccessful() => LastErrorIndex == -1;
    public static int GetLastErrorIndex() => LastErrorIndex;

    public static string GetLastErrorSnippet()
    {
        if (LastErrorIndex == -1 || string.IsNullOrEmpty(LastDecode)) return "";
        int first = Math.Max(LastErrorIndex - 5, 0);
        int last = Math.Min(LastErrorIndex + 15, LastDecode.Length - 1);
        return LastDecode[first..(last + 1)];
    }

    [return: NotNullIfNotNull(nameof(json))]
    public static string? JSONFormat(string? json)
    {
        if (json is null) return null;
        var text = new StringBuilder(json.Length * 2);
        bool inString = false;
        int depth = 0, backslashes = 0;
        foreach (char c in json)
        {
            if (c == '"' && backslashes % 2 == 0) inString = !inString;
            backslashes = c == '\\' ? backslashes + 1 : 0;
            if (inString || c == '"')
            {
                text.Append(c);
                continue;
            }
            switch (c)
            {
                case ' ': break;
                case '{' or '[': text.Append(c); NewLine(text, ++depth); break;
                case '}' or ']': NewLine(text, --depth); text.Append(c); break;
                case ',': text.Append(c); NewLine(text, depth); break;
                case ':': text.Append(": "); break;
                default: text.Append(c); break;
            }
        }
        return text.ToString();
    }

    // Uses the same line break on every system, because the text may be signed or compared.
    static void NewLine(StringBuilder text, int depth) => text.Append('\n').Append(' ', 4 * Math.Max(depth, 0));
}

public static class VorelJsonExtensions
{
    /// <summary>Never returns null: anything but an object gives an empty table.</summary>
    public static Hashtable HashtableFromJson(this string? json) => json.TableFromJson() ?? new JsonTable();

    /// <summary>Returns null for anything but an object, or if it cannot be read.</summary>
    public static Hashtable? TableFromJson(this string? json)
    {
        try { return VorelJson.JSONDecode(json) as Hashtable; }
        catch (FormatException) { return null; }
    }

    public static string ToJson(this Hashtable table, bool sortKeysAlphabetically = false) =>
        VorelJson.JSONEncode(table, false, sortKeysAlphabetically)!;

    public static string ToJson(this Dictionary<string, string> dictionary) => VorelJson.JSONEncode(dictionary)!;
}
