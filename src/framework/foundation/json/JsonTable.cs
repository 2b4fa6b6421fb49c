namespace Vorel.Json;

/// <summary>A hash table that enumerates in the order of insertion: files written from it are the same in every run.</summary>
public sealed class JsonTable : Hashtable, IDictionary
{
    readonly OrderedDictionary<object, object?> members = [];
    string? place;                                                                        // of a file that people edit: "AgeGate.json"
    HashSet<object>? named;

    public JsonTable() { }

    public JsonTable(IDictionary source)
    {
        foreach (DictionaryEntry member in source) members[member.Key] = member.Value;
    }

    /// <summary>From now on, whoever reads a value of the wrong kind leaves a line in the log.</summary>
    internal void ComesFrom(string file)
    {
        place = file;
        foreach (var (key, member) in members)
            foreach (var inner in (member as ArrayList ?? [member]).OfType<JsonTable>()) inner.ComesFrom($"{file}, {key}");
    }

    /// <summary>Else the reader goes on with its default, and nobody knows why.</summary>
    internal void NameUnreadable(object key)
    {
        if (place is null || !(named ??= []).Add(key)) return;
        Log.Warning($"{place}: {key} cannot be {VorelJson.JSONEncode(members[key])}. The default is taken.");
    }

    public override object? this[object key]
    {
        get => members.GetValueOrDefault(key);
        set => members[key] = value;
    }

    public override int Count => members.Count;
    public override ICollection Keys => members.Keys;
    public override ICollection Values => members.Values;
    public override void Add(object key, object? value) => members.Add(key, value);
    public override void Clear() => members.Clear();
    public override object Clone() => new JsonTable(this);
    public override bool Contains(object key) => members.ContainsKey(key);
    public override bool ContainsKey(object key) => members.ContainsKey(key);
    public override bool ContainsValue(object? value) => members.Values.Any(it => Equals(it, value));
    public override void Remove(object key) => members.Remove(key);

    public override void CopyTo(Array array, int arrayIndex)
    {
        foreach (DictionaryEntry member in this) array.SetValue(member, arrayIndex++);
    }

    public override IDictionaryEnumerator GetEnumerator() => ((IDictionary)members).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();                           // the base's own would walk its empty buckets
}
