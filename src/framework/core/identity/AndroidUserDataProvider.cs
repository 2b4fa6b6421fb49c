using Vorel.Debugging;
using Vorel.Platforms.Android;
using Vorel.Saving;

namespace Vorel.UserData;

/// <summary>Keeps the strings in the save store and lists their keys for the platform's backup.</summary>
public class AndroidUserDataProvider : IUserDataProvider
{
    const string DebugTag = "UserData";
    const string BackupKeys = "PersistentDataAndroidBackupKeys";
    const string RemovedKeys = "PersistentDataAndroidBackupRemovedKeys";
    const string LastEditTime = "PersistentDataAndroidBackupLastEditTime";

    public void SaveString(string key, string? value)
    {
        value ??= "";
        if (SaveManager.Instance.Load(key, "") == value) return;
        SaveManager.Instance.Save(key, value, true);
        RemoveGoogleBackupKey(key, RemovedKeys);
        AddGoogleBackupKey(key, BackupKeys);
        GoogleBackupInterop.BackupDataChanged();
    }

    public void LoadString(string key, Action<string>? loadComplete) => loadComplete?.Invoke(SaveManager.Instance.Load(key, ""));

    public void Remove(string key)
    {
        if (string.IsNullOrEmpty(key)) return;
        SaveManager.Instance.Remove(key);
        RemoveGoogleBackupKey(key, BackupKeys);
        AddGoogleBackupKey(key, RemovedKeys);
        GoogleBackupInterop.BackupDataChanged();
    }

    public static void AddGoogleBackupKey(string keyToAdd, string saveManagerKey)
    {
        var keys = LoadList(saveManagerKey);
        if (!keys.Contains(keyToAdd))
        {
            keys.Add(keyToAdd);
            SaveList(keys, saveManagerKey, $"Added \"{keyToAdd}\" to");
        }
        StoreEditTime();
    }

    public static void RemoveGoogleBackupKey(string keyToRemove, string saveManagerKey)
    {
        var keys = LoadList(saveManagerKey);
        if (!keys.Remove(keyToRemove)) return;
        SaveList(keys, saveManagerKey, $"Removed \"{keyToRemove}\" from");
        StoreEditTime();
    }

    static List<string> LoadList(string saveManagerKey)
    {
        string text = SaveManager.Instance.Load(saveManagerKey, "");
        return text.Length == 0 ? [] : [.. text.Split(',')];
    }

    static void SaveList(List<string> keys, string saveManagerKey, string change)
    {
        string text = string.Join(',', keys);
        SaveManager.Instance.Save(saveManagerKey, text, true);
        Devorel.Log(DebugTag, $"{change} SaveManager key: \"{saveManagerKey}\". Final result is: \"{text}\"");
    }

    static void StoreEditTime()
    {
        long seconds = (long)(Time.Utc - DateTime.UnixEpoch).TotalSeconds;
        SaveManager.Instance.Save(LastEditTime, seconds.ToString(CultureInfo.InvariantCulture), true);
    }
}
