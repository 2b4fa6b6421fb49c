using Vorel.Core;
using Vorel.Debugging;
using Vorel.Saving.Cloud;

namespace Vorel.Saving;

/// <summary>Single values: which keys are secure, and reading and writing by key.</summary>
public partial class SaveManager
{
    /// <summary>Makes the key secure. Moves an existing preference, plain or encrypted, to the signed file.</summary>
    public void AddEncryptedKey(string key)
    {
        secureKeys.Add(key);
        if (secureFile == null) return;
        if (!Prefs.Has(key))
        {
            if (secureFile.ContainsKey(key) || EncryptedPlayerPrefs.GetValue(key) is not { } text) return;
            secureFile.Save(key, text);                                                   // stays text until it is read: only the reader knows its type
            EncryptedPlayerPrefs.RemoveKey(key);
            isChanged = true;
            return;
        }

        // Finds the type: a preference read as the wrong type returns the default, whatever that is.
        object value =
            Prefs.GetInt(key, 0) == Prefs.GetInt(key, DefaultCompareIntValue) ? Prefs.GetInt(key) :
            Prefs.GetFloat(key, 0) == Prefs.GetFloat(key, DefaultCompareFloatValue) ? Prefs.GetFloat(key) :
            Prefs.GetString(key);
        secureFile.Save(key, value);
        Prefs.Remove(key);
        isChanged = true;
    }

    /// <summary>The cloud service sees every save and decides by itself which keys it syncs.</summary>
    public void AddCloudKey(string key, bool useEncryption)
    {
        if (useEncryption) AddEncryptedKey(key);
    }

    public string[] EncryptedKeys => secureFile?.Keys ?? [];
    public bool ContainsEncryptedKey(string key) => secureFile?.ContainsKey(key) ?? false;
    public bool ContainsKey(string keyName) => secureKeys.Contains(keyName) || Prefs.Has(keyName);

    /// <summary>Removes the value. A secure key becomes a plain one again.</summary>
    public void Remove(string key)
    {
        if (!secureKeys.Remove(key)) Prefs.Remove(key);
        else if (secureFile != null) secureFile.Remove(key);
        else EncryptedPlayerPrefs.RemoveKey(key);
        isChanged = true;
    }

    public void Save(string key, bool val) => Save(key, val ? 1 : 0, true);

    public void Save(string key, int val, bool allowICloud = true)
    {
        bool isSecure = secureKeys.Contains(key);
        if (!isSecure) Prefs.Set(key, val);
        else SaveSecure(key, val);
        CoreServices.Get<ICloudSaving>()?.Save(key, val, isSecure);
    }

    public void Save(string key, float val, bool allowICloud = true)
    {
        bool isSecure = secureKeys.Contains(key);
        if (!isSecure) Prefs.Set(key, val);
        else SaveSecure(key, val);
        CoreServices.Get<ICloudSaving>()?.Save(key, val, isSecure);
    }

    public void Save(string key, string val, bool allowICloud = true)
    {
        bool isSecure = secureKeys.Contains(key);
        if (!isSecure) Prefs.Set(key, val);
        else SaveSecure(key, val);
        CoreServices.Get<ICloudSaving>()?.Save(key, val, isSecure);
    }

    void SaveSecure(string key, object value)
    {
        if (secureFile != null) secureFile.Save(key, value);
        else EncryptedPlayerPrefs.SetValue(key, Convert.ToString(value, CultureInfo.CurrentCulture) ?? "");
        isChanged = true;
    }

    public bool Load(string key, bool defaultValue) => Load(key, defaultValue ? 1 : 0) > 0;
    public int Load(string key, int defaultValue) => TryLoadOverride(key, out int value) ? value : LoadLocal(key, defaultValue);
    public float Load(string key, float defaultValue) => TryLoadOverride(key, out float value) ? value : LoadLocal(key, defaultValue);
    public string Load(string key, string defaultValue) => TryLoadOverride(key, out string value) ? value : LoadLocal(key, defaultValue);

    public int LoadLocal(string key, int defaultValue) =>
        !secureKeys.Contains(key) ? Prefs.GetInt(key, defaultValue) :
        secureFile != null ? secureFile.Load(key, defaultValue) :
        int.TryParse(EncryptedPlayerPrefs.GetValue(key), out int value) ? value : defaultValue;

    public float LoadLocal(string key, float defaultValue) =>
        !secureKeys.Contains(key) ? Prefs.GetFloat(key, defaultValue) :
        secureFile != null ? secureFile.Load(key, defaultValue) :
        float.TryParse(EncryptedPlayerPrefs.GetValue(key), out float value) ? value : defaultValue;

    public string LoadLocal(string key, string defaultValue) =>
        !secureKeys.Contains(key) ? Prefs.GetString(key, defaultValue) :
        secureFile != null ? secureFile.Load(key, defaultValue) :
        EncryptedPlayerPrefs.GetValue(key) ?? defaultValue;

    public bool TryLoadOverride<T>(string key, out T value)
    {
        value = default!;
        if (string.IsNullOrEmpty(key) || !Overrides.TryGetValue(key, out object? overrideValue)) return false;
        try
        {
            value = typeof(T) == typeof(string) ? (T)(object?)overrideValue?.ToString()! : (T)Convert.ChangeType(overrideValue, typeof(T))!;
            return true;
        }
        catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException)
        {
            Devorel.LogWarningFormat(nameof(SaveManager), "Override {0} is invalid!", key);
            return false;
        }
    }
}
