using System.Collections;
using System.Globalization;
using Vorel.Configurations;
using Vorel.Extensions;
using Vorel.Json;

namespace Velmora;

/// <summary>Reads a power's properties from the ride data.
/// They are looked up whenever they are needed, so a newer copy takes effect at once.</summary>
public abstract partial class PowerupContext
{
    const string FileKey = "SegmentSequencer", POWERUPS_KEY = "Powerups", PROPERTIES_KEY_FORMAT = "Powerup{0}Properties";

    readonly Dictionary<string, object?> m_Properties = [];
    readonly Dictionary<string, float> floatCache = [];   // values already parsed, as parsing allocates strings

    public virtual void LoadValuesFromConfigFiles() => Load(RemoteFile.LoadLocal(FileKey, DataServerCallback));

    void DataServerCallback(DataServerRequest request)
    {
        if (Exists && RemoteFile.ReadResponse(request) is { } file) Load(file);
    }

    public virtual void Load(JsonFile file)
    {
        m_Properties.Clear();
        floatCache.Clear();
        string key = string.Format(CultureInfo.InvariantCulture, PROPERTIES_KEY_FORMAT, m_PowerupId.EnumToAssetName());
        if (file.GetObjectValue(POWERUPS_KEY, null) is Hashtable powers && powers[key] is Hashtable properties)
            foreach (DictionaryEntry entry in properties) m_Properties[DataParser.ToInvariantString(entry.Key)] = entry.Value;
        Destroy(file);
    }

    /// <summary>Returns 0 for a value that is not a number.</summary>
    public float GetFloatProperty(string key, float defaultValue)
    {
        if (floatCache.TryGetValue(key, out float cached)) return cached;
        if (!m_Properties.TryGetValue(key, out object? value)) return defaultValue;
        return floatCache[key] = DataParser.ToFloat(value);
    }

    public int GetIntProperty(string key, int defaultValue) =>
        m_Properties.TryGetValue(key, out object? value) ? DataParser.ToInt(value) : defaultValue;

    public bool GetBoolProperty(string key, bool defaultValue) =>
        m_Properties.TryGetValue(key, out object? value) ? bool.TryParse(DataParser.ToInvariantString(value), out bool flag) && flag : defaultValue;
    public string GetStringProperty(string key, string defaultValue) =>
        m_Properties.TryGetValue(key, out object? value) ? DataParser.ToInvariantString(value) : defaultValue;
}
