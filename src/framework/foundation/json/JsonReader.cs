using System.Text;

namespace Vorel.Json;

/// <summary>Lenient on purpose: commas may be missing or repeated, anything after the value is ignored, and a broken array reads as null.</summary>
struct JsonReader(string json)
{
    const int MaxDepth = 200;                                             // real data is never this deep, and recursive code needs the stack

    int depth;
    public int Index { get; private set; }
    public readonly bool IsAtEnd => json.AsSpan(Index).IsWhiteSpace();

    public bool TryReadValue(out object? value)
    {
        if (++depth > MaxDepth) throw new FormatException("The JSON is nested too deeply.");
        bool success = TryReadToken(out value);
        depth--;
        return success;
    }

    bool TryReadToken(out object? value)
    {
        value = null;
        switch (LookAhead())
        {
            case VorelJson.TokenString: value = ReadString(); return true;
            case VorelJson.TokenNumber: value = ReadNumber(); return true;
            case VorelJson.TokenCurlyOpen: return TryReadObject(out value);
            case VorelJson.TokenSquaredOpen: value = ReadArray(); return true;
            case VorelJson.TokenTrue: NextToken(); value = true; return true;
            case VorelJson.TokenFalse: NextToken(); value = false; return true;
            case VorelJson.TokenNull: NextToken(); return true;
            default: return false;
        }
    }

    bool TryReadObject(out object? value)
    {
        value = null;
        var table = new JsonTable();
        NextToken();
        while (true)
        {
            switch (LookAhead())
            {
                case VorelJson.TokenNone: return false;
                case VorelJson.TokenComma: NextToken(); continue;
                case VorelJson.TokenCurlyClose:
                    NextToken();
                    value = table;
                    return true;
            }
            if (ReadString() is not { } name || NextToken() != VorelJson.TokenColon || !TryReadValue(out object? member)) return false;
            table[name] = member;
        }
    }

    ArrayList? ReadArray()
    {
        var list = new ArrayList();
        NextToken();
        while (true)
        {
            switch (LookAhead())
            {
                case VorelJson.TokenNone: return null;
                case VorelJson.TokenComma: NextToken(); continue;
                case VorelJson.TokenSquaredClose: NextToken(); return list;
            }
            if (!TryReadValue(out object? element)) return null;
            list.Add(element);
        }
    }

    // Returns null if the string does not end.
    string? ReadString()
    {
        SkipWhitespace();
        Index++;                                                                          // the opening quote
        var text = new StringBuilder();
        while (Index < json.Length)
        {
            char c = json[Index++];
            if (c == '"') return text.ToString();
            if (c != '\\')
            {
                text.Append(c);
                continue;
            }
            if (Index == json.Length) return null;
            switch (json[Index++])
            {
                case '"': text.Append('"'); break;
                case '\\': text.Append('\\'); break;
                case '/': text.Append('/'); break;
                case 'b': text.Append('\b'); break;
                case 'f': text.Append('\f'); break;
                case 'n': text.Append('\n'); break;
                case 'r': text.Append('\r'); break;
                case 't': text.Append('\t'); break;
                case 'u':
                    if (json.Length - Index < 4) return null;
                    text.Append((char)ushort.Parse(json.AsSpan(Index, 4), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture));
                    Index += 4;
                    break;
            }
        }
        return null;
    }

    double ReadNumber()
    {
        SkipWhitespace();
        int start = Index;
        while (Index < json.Length && "0123456789+-.eE".Contains(json[Index])) Index++;
        var digits = json.AsSpan(start, Index - start);
        return double.TryParse(digits, NumberStyles.Any, CultureInfo.InvariantCulture, out double number)
            ? number
            : double.Parse(digits, NumberStyles.Any, CultureInfo.CurrentCulture);
    }

    void SkipWhitespace()
    {
        while (Index < json.Length && json[Index] is ' ' or '\t' or '\n' or '\r') Index++;
    }

    readonly int LookAhead()
    {
        var copy = this;
        return copy.NextToken();
    }

    int NextToken()
    {
        SkipWhitespace();
        if (Index >= json.Length) return VorelJson.TokenNone;
        int token = json[Index] switch
        {
            '{' => VorelJson.TokenCurlyOpen,
            '}' => VorelJson.TokenCurlyClose,
            '[' => VorelJson.TokenSquaredOpen,
            ']' => VorelJson.TokenSquaredClose,
            ',' => VorelJson.TokenComma,
            ':' => VorelJson.TokenColon,
            '"' => VorelJson.TokenString,
            '-' or (>= '0' and <= '9') => VorelJson.TokenNumber,
            't' when StartsWith("true") => VorelJson.TokenTrue,
            'f' when StartsWith("false") => VorelJson.TokenFalse,
            'n' when StartsWith("null") => VorelJson.TokenNull,
            _ => VorelJson.TokenNone,
        };
        Index += token switch
        {
            VorelJson.TokenNone => 0,
            VorelJson.TokenFalse => 5,
            VorelJson.TokenTrue or VorelJson.TokenNull => 4,
            _ => 1,
        };
        return token;
    }

    readonly bool StartsWith(string word) => json.AsSpan(Index).StartsWith(word, StringComparison.Ordinal);
}
