using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>Compares, copies and writes data files. A file's hash does not count as content.</summary>
public static class JsonFileExtensions
{
    public static bool IsEqualByValue(this JsonFile? a, JsonFile? b)
    {
        if (a == null || b == null) return a == b;
        return ReferenceEquals(a, b) || IsEqualByValue(a.Values, b.Values);
    }

    public static bool IsEqualByValue(this Hashtable? a, Hashtable? b)
    {
        if (a == null || b == null) return a == b;
        if (ReferenceEquals(a, b)) return true;
        return Names(a).All(b.ContainsKey) && Names(b).All(a.ContainsKey) && Names(a).All(name => AreEqual(a[name], b[name]));
    }

    public static bool IsEqualByValue(this ArrayList? a, ArrayList? b)
    {
        if (a == null || b == null) return a == b;
        if (ReferenceEquals(a, b)) return true;
        if (a.Count != b.Count) return false;
        for (int i = 0; i < a.Count; i++)
            if (!AreEqual(a[i], b[i])) return false;
        return true;
    }

    static bool AreEqual(object? a, object? b) => a switch
    {
        Hashtable table => IsEqualByValue(table, b as Hashtable),
        ArrayList list => IsEqualByValue(list, b as ArrayList),
        _ => Equals(a, b),
    };

    static IEnumerable<string> Names(Hashtable table) => table.Keys.Cast<string>().Where(name => name != JsonFile.HashKey);

    public static JsonFile Clone(this JsonFile file)
    {
        ArgumentNullException.ThrowIfNull(file);
        var copy = DataAsset.Make<JsonFile>();
        copy.FileKey = file.FileKey;
        copy.Values = Clone(file.Values)!;
        return copy;
    }

    public static Hashtable? Clone(Hashtable? table)
    {
        if (table == null) return null;
        var copy = new JsonTable();
        foreach (DictionaryEntry member in table) copy[member.Key] = CloneValue(member.Value);
        return copy;
    }

    public static ArrayList? Clone(ArrayList? list) =>
        list == null ? null : new ArrayList(list.Cast<object?>().Select(CloneValue).ToArray());

    static object? CloneValue(object? value) => value switch
    {
        Hashtable table => Clone(table),
        ArrayList list => Clone(list),
        _ => value,
    };

    public static void WriteFile(this JsonFile file, string path)
    {
        ArgumentNullException.ThrowIfNull(file);
        ArgumentNullException.ThrowIfNull(path);
        if (path.Length == 0 || file.Values.Count == 0) return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, VorelJson.JSONEncode(file.Values, true, false));
    }
}
