// A JSON data file in memory, read through typed getters.
using Vorel.Debugging;
using Vorel.Projects;

namespace Vorel.Json;

public partial class JsonFile : DataAsset
{
    public const string HashKey = ":hash";
    public const string DevorelTag = "JsonFile";
    public const string ResourcesFilePath = "Configs/";

    public string _dataFilePath = "";
    Hashtable? _values;

    public string FileKey { get; set; } = "";                                             // "Trophies" for ".../Trophies_GooglePlay"
    public Hashtable Values { get => _values ??= new JsonTable(); set => _values = value; }
    public string LastJsonDataBeforeParse { get; private set; } = "";
    public string LastJsonDataAfterParse { get; private set; } = "";

    /// <summary>Returns the path of the built-in file for a key. A file for the store platform and the project takes precedence.</summary>
    public static string? DefaultPathWithKey(string key, bool appendPlatform = true)
    {
        string path = ResourcesFilePath + key;
        if (appendPlatform)
        {
            string project = UniqueProjectIdentifier.GlobalIdentifier;
            string platformPath = path + "_GooglePlay" + (project.Length > 0 ? "_" + project : "");
            if (Resources.Load<TextAsset>(platformPath) != null) return platformPath;
        }
        if (Resources.Load<TextAsset>(path) != null) return path;
        Log.Warning($"There is no {path}.json");
        return null;
    }

    public void Initialize(string? filePath)
    {
        if (string.IsNullOrEmpty(filePath)) return;
        _dataFilePath = filePath;
        FileKey = Path.GetFileNameWithoutExtension(filePath).Split('_')[0];
        if (filePath.StartsWith(ResourcesFilePath, StringComparison.Ordinal))
        {
            var asset = Resources.Load<TextAsset>(filePath);
            if (asset != null) SetContent(asset.Text, JsonUtility.ReadTable(filePath, asset.Text));
            else Devorel.Log(DevorelTag, "Could not Load json Data File From Resources: " + filePath);
        }
        else if (File.Exists(filePath)) Parse(File.ReadAllText(filePath));
        else Log.Info("Could not Load json Data File: " + filePath);
    }

    public void ParseFromString(string? jsonString)
    {
        if (!string.IsNullOrEmpty(jsonString)) Parse(jsonString);
    }

    void Parse(string text) => SetContent(text, text.HashtableFromJson());

    void SetContent(string text, Hashtable table)
    {
        LastJsonDataBeforeParse = text;
        LastJsonDataAfterParse = DecodeChars(text);
        // References are decoded after parsing: one that stands for a quote must not end its string early.
        _values = text.Contains("&#") ? (Hashtable)DecodeTexts(table)! : table;
        if (FileKey.Length > 0) (_values as JsonTable)?.SetSource(FileKey + ".json");
    }

    public string? GetStringValue(string key, string? defaultValue = "") => Has(key) ? (string?)_values![key] : defaultValue;
    public int GetIntValue(string key, int defaultValue = 0) => Has(key) ? (int)(double)_values![key]! : defaultValue;
    public float GetFloatValue(string key, float defaultValue = 0) => Has(key) ? (float)(double)_values![key]! : defaultValue;
    public double GetDoubleValue(string key, double defaultValue = 0) => Has(key) ? (double)_values![key]! : defaultValue;
    public bool GetBoolValue(string key, bool defaultValue = false) => Has(key) ? (bool)_values![key]! : defaultValue;
    public object? GetObjectValue(string key, object? defaultValue = null) => Has(key) ? _values![key] : defaultValue;

    public List<string> GetAllKeys() => _values is null ? [] : [.. _values.Keys.Cast<string>()];
    public bool ContainsKey(string key) => Has(key);
    public string ToJson(bool sortKeysAlphabetically = false) => _values is null ? "" : _values.ToJson(sortKeysAlphabetically);
    public string GetHash() => GetStringValue(HashKey) ?? "";

    protected override void OnDestroyed()
    {
        _values?.Clear();
        _values = null;
    }

    bool Has(string key) => _values is not null && _values.ContainsKey(key);
}
