using Vorel.Platforms.Android;
using Vorel.Saving;

namespace Vorel.UserData;

/// <summary>Simulates an earlier version that stored the private id elsewhere,
/// and reports whether it is migrated. Overwrites the player's own id.</summary>
public class LegacyDataUnitTest : Component
{
    public const string Placeholder = "XXXXXXXX-XXXX-XXXX-XXXX-XXXXXXXXXXXX";
    const string Key = VorelUserData.PrivateIdKey, NetworkKey = "VorelNetwork", NetworkTable = $"{{\"VorelID\":\"{Placeholder}\"}}";

    public bool ConvertEncryptedKey()
    {
        SaveManager.Instance.AddEncryptedKey(Key);
        SaveManager.Instance.Save(Key, Placeholder);
        return Report(nameof(ConvertEncryptedKey), LegacyDataConverter.ConvertEncryptedKey());
    }

    public bool ConvertNetworkTable()
    {
        SaveManager.Instance.Save(NetworkKey, NetworkTable);
        return Report(nameof(ConvertNetworkTable), LegacyDataConverter.ConvertVorelNetworkHashtable());
    }

    public bool ConvertNetworkTableOfSharedPreferences()
    {
        SaveManager.Instance.Remove(NetworkKey);
        GoogleBackupInterop.SaveVorelTelemetrySharedPreferencesValue(NetworkKey, NetworkTable);
        return Report(nameof(ConvertNetworkTableOfSharedPreferences), LegacyDataConverter.ConvertVorelNetworkHashtable());
    }

    public bool ConvertSharedPreferences()
    {
        GoogleBackupInterop.SaveVorelTelemetrySharedPreferencesValue(Key, Placeholder);
        return Report(nameof(ConvertSharedPreferences), LegacyDataConverter.ConvertSharedPreferences());
    }

    public void RemovePrivateId() => VorelUserData.Instance.RemovePrivateId();

    static bool Report(string test, string id)
    {
        Log.Info($"{test}: {(id == Placeholder ? "the id arrived" : "the id was lost")}");
        return id == Placeholder;
    }
}
