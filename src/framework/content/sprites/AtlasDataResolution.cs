namespace Vorel.Sprites;

/// <summary>The sprites of an atlas for screens of a minimum density.</summary>
[Record]
public sealed class AtlasDataResolution
{
    [Stored] public float _scale = 1;
    [Stored] public DictionaryStringSpriteData _spriteDataList = new();

    public AtlasDataResolution() { }
    public AtlasDataResolution(float scale) => _scale = scale;

    public float Scale { get => _scale; set => _scale = value; }
    public DictionaryStringSpriteData SpriteDataList => _spriteDataList;
    public void ClearData() => _spriteDataList.Clear();
    public override string ToString() => $"@{_scale}x";
}

[Record]
public sealed class DictionaryStringSpriteData : VorelSpriteDictionary<string, SpriteData>;

/// <summary>A serializable dictionary. Keys and Values are the stored lists: they match the dictionary only after storing and loading.</summary>
[Record]
public class VorelSpriteDictionary<TKey, TValue> : IStored where TKey : notnull
{
    [Stored] public List<TKey> _keys = [];
    [Stored] public List<TValue> _values = [];
    readonly OrderedDictionary<TKey, TValue> _dictionary = [];

    public List<TKey> Keys => _keys;
    public List<TValue> Values => _values;
    public OrderedDictionary<TKey, TValue> VorelSpriteDictionaryData => _dictionary;

    public TValue this[TKey key] { get => _dictionary[key]; set => _dictionary[key] = value; }
    public void Add(TKey key, TValue value) => _dictionary.Add(key, value);
    public void Clear() => _dictionary.Clear();

    public virtual void BeforeStore()
    {
        _keys.Clear();
        _values.Clear();
        foreach (var (key, value) in _dictionary)
        {
            _keys.Add(key);
            _values.Add(value);
        }
    }

    public virtual void AfterLoad()
    {
        _dictionary.Clear();
        if (_keys.Count != _values.Count)
            throw new InvalidOperationException($"There are {_keys.Count} keys and {_values.Count} values after deserialization. " +
                "Make sure that both key and value types are serializable.");
        for (int i = 0; i < _keys.Count; i++) _dictionary.Add(_keys[i], _values[i]);
    }
}
