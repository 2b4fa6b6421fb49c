// Changes a value deep inside a parsed table, found by a path such as "Levels[2].Speed".
using System.Text.RegularExpressions;
using Vorel.Debugging;

namespace Vorel.Json;

public partial class JsonFile
{
    static readonly Regex s_numberRegex = new(@"(\d+)");
    static readonly Regex s_arrayListEntryRegex = new(@"ArrayList[\[](\d+)[\]]");
    static readonly Regex s_arrayListSuffixRegex = new(@"[\[](\d+)[\]]");

    /// <summary>Changes only members that exist. The new value is converted to the type of the old one.</summary>
    public static void SetNestedValue(string? keyPath, IDictionary dictionary, object? value)
    {
        if (!string.IsNullOrEmpty(keyPath)) SetNestedValue(keyPath.Split('.'), dictionary, value);
    }

    static void SetNestedValue(ReadOnlySpan<string> keys, IDictionary dictionary, object? value)
    {
        string key = keys[0];
        object? current = null;
        ArrayList? list = null;
        int index = 0;
        if (dictionary.Contains(key)) current = dictionary[key];
        else if (s_arrayListSuffixRegex.IsMatch(key))
        {
            list = dictionary[s_arrayListSuffixRegex.Replace(key, "")] as ArrayList;
            if (list is null || !int.TryParse(s_numberRegex.Match(key).Value, out index) || index >= list.Count) return;
            current = list[index];
        }
        if (current is null) return;

        if (keys.Length == 1) SetMember(dictionary, key, list, index, current, value);
        else if (current is Hashtable table) SetNestedValue(keys[1..], table, value);
        else if (current is ArrayList elements)
            foreach (object? element in elements)
                if (element is IDictionary child) SetNestedValue(keys[1..], child, value);
    }

    static void SetMember(IDictionary dictionary, string key, ArrayList? list, int index, object current, object? value)
    {
        if (current is ValueType or string)
        {
            var type = current.GetType();
            if (list is not null)
            {
                list[index] = Convert.ChangeType(value, type, CultureInfo.CurrentCulture);
                return;
            }
            try
            {
                dictionary[key] = Convert.ChangeType(value, type, CultureInfo.CurrentCulture);
            }
            catch (SystemException error)
            {
                Devorel.LogWarningFormat(DevorelTag, "Unable to convert \"{0}\" to \"{1}\". {2}", value, type, error);
            }
        }
        else if (current is ArrayList)
        {
            if (value is not string text || s_arrayListEntryRegex.IsMatch(text)) return;
            var parts = new ArrayList(text.Split(','));
            if (list is not null) list[index] = parts;
            else dictionary[key] = parts;
        }
        else
        {
            Devorel.LogWarningFormat(DevorelTag, "Type \"{0}\" is unsupported. Supported types: ArrayList, String, ValueType.", current.GetType().Name);
        }
    }
}
