using System.Collections;
using System.Globalization;
using Vorel.Configurations;
using Vorel.Extensions;
using Vorel.Json;

namespace Velmora;

/// <summary>A power's figures come with the ride's data. They are read whenever they are needed, so a newer copy counts at once.</summary>
public abstract partial class PowerupContext
{
    const string FileKey = "SegmentSequencer", POWERUPS_KEY = "Powerups", PROPERTIES_KEY_FORMAT = "Powerup{0}Properties";

    readonly Dictionary<string, object?> m_Properties = [];
    readonly Dictionary<string, float> numbers = [];      // what of them was read as a number already: reading makes texts

    public virtual void LoadValuesFromConfigFiles() => Load(ServerCopy.Local(FileKey, DataServerCallback));

    void DataServerCallback(DataServerRequest request)
    {
        if (Exists && ServerCopy.Answer(request) is { } file) Load(file);
    }

    public virtual void Load(JsonFile file)
    {
        m_Properties.Clear();
        numbers.Clear();
        string key = string.Format(CultureInfo.InvariantCulture, PROPERTIES_KEY_FORMAT, m_PowerupId.EnumToAssetName());
        if (file.GetObjectValue(POWERUPS_KEY, null) is Hashtable powers && powers[key] is Hashtable own)
            foreach (DictionaryEntry entry in own) m_Properties[DataText.Of(entry.Key)] = entry.Value;
        Destroy(file);
    }

    /// <summary>What is there but is no number counts as 0.</summary>
    public float GetFloatProperty(string key, float defaultValue)
    {
        if (numbers.TryGetValue(key, out float known)) return known;
        if (!m_Properties.TryGetValue(key, out object? value)) return defaultValue;
        return numbers[key] = DataText.Float(value);
    }

    public int GetIntProperty(string key, int defaultValue) =>
        m_Properties.TryGetValue(key, out object? value) ? DataText.Int(value) : defaultValue;

    public bool GetBoolProperty(string key, bool defaultValue) =>
        m_Properties.TryGetValue(key, out object? value) ? bool.TryParse(DataText.Of(value), out bool flag) && flag : defaultValue;
    public string GetStringProperty(string key, string defaultValue) => m_Properties.TryGetValue(key, out object? value) ? DataText.Of(value) : defaultValue;
}
