// Containers for stored fields.
using System.Diagnostics.CodeAnalysis;

namespace Vorel.Types;

/// <summary>A dictionary stored as two lists of equal length. Storing rebuilds it from the lists: entries missing there are lost.</summary>
[Record]
public class SerializableDictionary<TKey, TValue> : IDictionary<TKey, TValue>, IStored where TKey : notnull
{
    Dictionary<TKey, TValue> _dictionary = [];
    [Stored] public List<TKey>? _keys = [];
    [Stored] public List<TValue>? _values = [];

    public virtual TValue this[TKey key] { get => _dictionary[key]; set => _dictionary[key] = value; }
    public virtual ICollection<TKey> Keys => _dictionary.Keys;
    public virtual ICollection<TValue> Values => _dictionary.Values;
    public virtual int Count => _dictionary.Count;
    public virtual bool IsReadOnly => false;
    public virtual bool ContainsKey(TKey key) => _dictionary.ContainsKey(key);
    public virtual void Add(TKey key, TValue value) => _dictionary.Add(key, value);
    public virtual void Add(KeyValuePair<TKey, TValue> item) => _dictionary.Add(item.Key, item.Value);
    public virtual bool Remove(TKey key) => _dictionary.Remove(key);
    public virtual bool Remove(KeyValuePair<TKey, TValue> item) => _dictionary.Remove(item.Key);
    public virtual bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _dictionary.TryGetValue(key, out value);
    public virtual void Clear() => _dictionary.Clear();
    public virtual bool Contains(KeyValuePair<TKey, TValue> item) => ((ICollection<KeyValuePair<TKey, TValue>>)_dictionary).Contains(item);
    public virtual void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) =>
        ((ICollection<KeyValuePair<TKey, TValue>>)_dictionary).CopyTo(array, arrayIndex);
    public virtual IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => _dictionary.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public virtual void OnBeforeSerialize() => Rebuild();
    public virtual void OnAfterDeserialize() => Rebuild();
    void IStored.BeforeStore() => OnBeforeSerialize();
    void IStored.AfterLoad() => OnAfterDeserialize();

    void Rebuild()
    {
        if (_keys is null || _values is null) return;
        _dictionary = [];
        for (int i = 0; i < _keys.Count; i++)
            if (_keys[i] is not null) _dictionary.Add(_keys[i], _values[i]);
    }
}

/// <summary>A list that is stored through a field.</summary>
[Record]
public class SerializableList<T> : List<T>, IStored
{
    [Stored] public List<T> _elements = [];

    public virtual void OnBeforeSerialize()
    {
        _elements.Clear();
        _elements.AddRange(this);
    }

    public virtual void OnAfterDeserialize()
    {
        Clear();
        AddRange(_elements);
    }

    void IStored.BeforeStore() => OnBeforeSerialize();
    void IStored.AfterLoad() => OnAfterDeserialize();
}
