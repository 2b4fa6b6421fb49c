using System.Text;

namespace Vorel.Json;

/// <summary>Each method returns whether the value and everything below it could be written.</summary>
static class JsonWriter
{
    internal static bool WriteValue(object? value, StringBuilder text, bool sorted)
    {
        switch (value)
        {
            case null: text.Append("null"); return true;
            case Array array: return WriteArray(array, text, sorted);
            case string it: WriteString(it, text); return true;
            case char it: WriteString(it.ToString(), text); return true;
            case decimal it: WriteString(it.ToString(CultureInfo.CurrentCulture), text); return true;
            case Hashtable table: return WriteObject(Members(table), text, sorted);
            case Enum it: return WriteNumber(Convert.ToInt32(it, CultureInfo.InvariantCulture), text);
            case IDictionary<string, string> texts: return WriteObject(texts.Select(it => new KeyValuePair<string, object?>(it.Key, it.Value)), text, sorted);
            case IDictionary<string, object?> values: return WriteObject(values, text, sorted);
            case IDictionary other when other.Keys.Cast<object>().All(key => key is string): return WriteObject(Members(other), text, sorted);
            case List<KeyValuePair<string, object?>> pairs:
                if (sorted) pairs.Sort(static (a, b) => string.Compare(a.Key, b.Key, StringComparison.CurrentCulture));
                return WriteObject(pairs, text, false, sorted);
            case ISet<string> set: return WriteArray(set, text, sorted);
            case IList list: return WriteArray(list, text, sorted);
            case bool it: text.Append(it ? "true" : "false"); return true;
            case IConvertible number when value.GetType().IsPrimitive: return WriteNumber(number.ToDouble(CultureInfo.InvariantCulture), text);
            default: return false;
        }
    }

    static IEnumerable<KeyValuePair<string, object?>> Members(IDictionary table)
    {
        foreach (DictionaryEntry member in table) yield return new((string)member.Key, member.Value);
    }

    static bool WriteObject(IEnumerable<KeyValuePair<string, object?>> members, StringBuilder text, bool sorted) => WriteObject(members, text, sorted, sorted);

    static bool WriteObject(IEnumerable<KeyValuePair<string, object?>> members, StringBuilder text, bool sortHere, bool sortBelow)
    {
        if (sortHere) members = members.OrderBy(static it => it.Key, StringComparer.CurrentCulture);
        bool first = true;
        text.Append('{');
        foreach (var (name, value) in members)
        {
            if (!first) text.Append(", ");
            first = false;
            WriteString(name, text);
            text.Append(':');
            if (!WriteValue(value, text, sortBelow)) return false;
        }
        text.Append('}');
        return true;
    }

    static bool WriteArray(IEnumerable elements, StringBuilder text, bool sorted)
    {
        bool first = true;
        text.Append('[');
        foreach (object? element in elements)
        {
            if (!first) text.Append(", ");
            first = false;
            if (!WriteValue(element, text, sorted)) return false;
        }
        text.Append(']');
        return true;
    }

    static void WriteString(string value, StringBuilder text)
    {
        text.Append('"');
        foreach (char c in value)
        {
            switch (c)
            {
                case '"': text.Append("\\\""); break;
                case '\\': text.Append("\\\\"); break;
                case '\b': text.Append("\\b"); break;
                case '\f': text.Append("\\f"); break;
                case '\n': text.Append("\\n"); break;
                case '\r': text.Append("\\r"); break;
                case '\t': text.Append("\\t"); break;
                case >= ' ' and <= '~': text.Append(c); break;
                default: text.Append("\\u").Append(((int)c).ToString("x4", CultureInfo.InvariantCulture)); break;
            }
        }
        text.Append('"');
    }

    static bool WriteNumber(double value, StringBuilder text)
    {
        text.Append(value.ToString("R", CultureInfo.InvariantCulture));
        return true;
    }
}
