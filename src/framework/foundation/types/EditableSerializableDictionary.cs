// A dictionary that is stored as a list of records, so that templates can contain it.
using System.Diagnostics.CodeAnalysis;

namespace Vorel.Types;

[Record]
public class SerializableKeyValuePair<TKey, TValue>
{
    [Stored] public TKey _key = default!;
    [Stored] public TValue _value = default!;

    public TKey Key { get => _key; set => _key = value; }
    public TValue Value { get => _value; set => _value = value; }
}

[Record]
public class EditableSerializableDictionary<TKey, TValue, TPair> : IDictionary<TKey, TValue>, IStored
    where TKey : notnull
    where TPair : SerializableKeyValuePair<TKey, TValue>, new()
{
    protected readonly Dictionary<TKey, TValue> _dictionary = [];
    [Stored] public List<TPair> KeyValuePairList = [];

    public virtual TValue this[TKey key] { get => _dictionary[key]; set => _dictionary[key] = value; }
    public virtual ICollection<TKey> Keys => _dictionary.Keys;
    public virtual ICollection<TValue> Values => _dictionary.Values;
    public virtual bool ContainsKey(TKey key) => _dictionary.ContainsKey(key);
    public virtual void Add(TKey key, TValue value) => _dictionary.Add(key, value);
    public virtual bool Remove(TKey key) => _dictionary.Remove(key);
    public virtual bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _dictionary.TryGetValue(key, out value);
    public virtual int Count => _dictionary.Count;
    public virtual bool IsReadOnly => false;
    public virtual void Add(KeyValuePair<TKey, TValue> item) => _dictionary.Add(item.Key, item.Value);
    public virtual void Clear() => _dictionary.Clear();
    public virtual bool Contains(KeyValuePair<TKey, TValue> item) => ((ICollection<KeyValuePair<TKey, TValue>>)_dictionary).Contains(item);
    public virtual void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) =>
        ((ICollection<KeyValuePair<TKey, TValue>>)_dictionary).CopyTo(array, arrayIndex);
    public virtual bool Remove(KeyValuePair<TKey, TValue> item) => _dictionary.Remove(item.Key);
    public virtual IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => _dictionary.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Fills the stored records and loads them, so that a subclass's rule for duplicate keys applies.</summary>
    public void Fill(params (TKey key, TValue value)[] entries)
    {
        KeyValuePairList.Clear();
        foreach (var (key, value) in entries) KeyValuePairList.Add(new TPair { Key = key, Value = value });
        OnAfterDeserialize();
    }

    /// <summary>Runs for every copy made of a template, so it reuses the existing records.</summary>
    public virtual void OnBeforeSerialize()
    {
        int count = 0;
        foreach (var (key, value) in _dictionary)
        {
            if (count == KeyValuePairList.Count) KeyValuePairList.Add(new TPair());
            KeyValuePairList[count].Key = key;
            KeyValuePairList[count].Value = value;
            count++;
        }
        KeyValuePairList.RemoveRange(count, KeyValuePairList.Count - count);
    }

    /// <summary>For duplicate keys the first record wins.</summary>
    public virtual void OnAfterDeserialize()
    {
        _dictionary.Clear();
        _dictionary.EnsureCapacity(KeyValuePairList.Count);
        foreach (var pair in KeyValuePairList) _dictionary.TryAdd(pair.Key, pair.Value);
    }

    void IStored.BeforeStore() => OnBeforeSerialize();

    void IStored.AfterLoad()
    {
        // Filled in code while its template was built: there are no records yet.
        if (KeyValuePairList.Count == 0) OnBeforeSerialize();
        OnAfterDeserialize();
    }
}

/// <summary>Keeps every record: an empty or duplicate key gets a number appended.</summary>
public abstract class TextKeyedDictionary<TValue, TPair> : EditableSerializableDictionary<string, TValue, TPair>
    where TPair : SerializableKeyValuePair<string, TValue>, new()
{
    public override void OnAfterDeserialize()
    {
        _dictionary.Clear();
        _dictionary.EnsureCapacity(KeyValuePairList.Count);
        for (int i = 0; i < KeyValuePairList.Count; i++)
        {
            string key = KeyValuePairList[i].Key ?? "";
            string uniqueKey = key;
            for (int n = i; uniqueKey.Length == 0 || _dictionary.ContainsKey(uniqueKey); n++) uniqueKey = key + n;
            _dictionary.Add(uniqueKey, KeyValuePairList[i].Value);
        }
    }
}

public class StringGameObjectPair : SerializableKeyValuePair<string, Node>;
public class StringGameObjectDictionary : TextKeyedDictionary<Node, StringGameObjectPair>;
public class StringColorDictionary : TextKeyedDictionary<Color, SerializableKeyValuePair<string, Color>>;
