namespace Vorel.Json;

/// <summary>A hashtable that enumerates in insertion order, so that files written from it are the same in every run.</summary>
public sealed class JsonTable : Hashtable, IDictionary
{
    readonly OrderedDictionary<object, object?> members = [];
    string? sourceName;                                                                   // of a file that is edited by hand: "AgeGate.json"
    HashSet<object>? warned;

    public JsonTable() { }

    public JsonTable(IDictionary source)
    {
        foreach (DictionaryEntry member in source) members[member.Key] = member.Value;
    }

    /// <summary>From now on, reading a value of the wrong type logs a warning.</summary>
    internal void SetSource(string file)
    {
        sourceName = file;
        foreach (var (key, member) in members)
            foreach (var inner in (member as ArrayList ?? [member]).OfType<JsonTable>()) inner.SetSource($"{file}, {key}");
    }

    /// <summary>Without this the reader would silently use its default.</summary>
    internal void WarnUnreadable(object key)
    {
        if (sourceName is null || !(warned ??= []).Add(key)) return;
        Log.Warning($"{sourceName}: {key} has an invalid value: {VorelJson.JSONEncode(members[key])}. Using the default.");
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
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();                           // the base class would walk its empty buckets
}
