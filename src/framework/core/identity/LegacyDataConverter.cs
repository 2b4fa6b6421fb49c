using Vorel.Debugging;
using Vorel.Json;
using Vorel.Platforms.Android;
using Vorel.Saving;

namespace Vorel.UserData;

/// <summary>Moves a private id left by earlier versions to its current place. Each step returns the id that it moved, or "".</summary>
public static class LegacyDataConverter
{
    const string DebugTag = "UserData";
    const string NetworkKey = "VorelNetwork";
    const string NetworkIdMember = "VorelID";
    const string Key = VorelUserData.PrivateIdKey;

    public static void ConvertOldUserIdToNewFormat()
    {
        ConvertEncryptedKey();
        ConvertVorelNetworkHashtable();
        ConvertSharedPreferences();
    }

    public static string ConvertEncryptedKey()
    {
        var store = SaveManager.Instance;
        if (!store.ContainsEncryptedKey(Key)) return "";
        store.AddEncryptedKey(Key);
        string id = store.Load(Key, "");
        store.Remove(Key);
        if (id.Length > 0) Move(id, "Loaded Private ID from old source (encrypted save file): ");
        return id;
    }

    public static string ConvertVorelNetworkHashtable()
    {
        var store = SaveManager.Instance;
        string json = store.Load(NetworkKey, "");
        if (json.Length == 0) json = TakeAndRemovePreference(NetworkKey);
        if (json.TableFromJson() is not { } table || !table.ContainsKey(NetworkIdMember)) return "";

        string id = table[NetworkIdMember]?.ToString() ?? "";
        if (id.Length > 0)
            Move(id, "Detected Vorel Network persistent data hashtable. Moving the private ID to current saved location as part of an update. The ID is: ");
        table.Remove(NetworkIdMember);
        store.Save(NetworkKey, table.ToJson(), true);
        return id;
    }

    public static string ConvertSharedPreferences()
    {
        string id = TakeAndRemovePreference(Key);
        if (id.Length > 0)
            Move(id,
                "Detected SharedPreferences private ID under the VOREL_UNIQUE_USER_ID key. Moving the private ID to current saved location as part of an update. The ID is: ");
        return id;
    }

    static string TakeAndRemovePreference(string key)
    {
        string value = GoogleBackupInterop.LoadVorelTelemetrySharedPreferencesValue(key);
        if (value is "" or "{}") return "";
        GoogleBackupInterop.RemoveVorelTelemetrySharedPreferencesKey(key);
        return value;
    }

    static void Move(string id, string message)
    {
        Devorel.Log(DebugTag, message + id);
        UserDataManager.SaveString(Key, id);
    }
}
