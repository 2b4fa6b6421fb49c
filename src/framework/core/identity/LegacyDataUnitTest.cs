using Vorel.Platforms.Android;
using Vorel.Saving;

namespace Vorel.UserData;

/// <summary>Plays an earlier version that kept the private id elsewhere, and tells whether the id arrives. It takes the place of the player's own.</summary>
public class LegacyDataUnitTest : Component
{
    public const string Placeholder = "XXXXXXXX-XXXX-XXXX-XXXX-XXXXXXXXXXXX";
    const string Key = VorelUserData.PrivateIdKey, NetworkKey = "VorelNetwork", NetworkTable = $"{{\"VorelID\":\"{Placeholder}\"}}";

    public bool ConvertEncryptedKey()
    {
        SaveManager.Instance.AddEncryptedKey(Key);
        SaveManager.Instance.Save(Key, Placeholder);
        return Tell(nameof(ConvertEncryptedKey), LegacyDataConverter.ConvertEncryptedKey());
    }

    public bool ConvertNetworkTable()
    {
        SaveManager.Instance.Save(NetworkKey, NetworkTable);
        return Tell(nameof(ConvertNetworkTable), LegacyDataConverter.ConvertVorelNetworkHashtable());
    }

    public bool ConvertNetworkTableOfSharedPreferences()
    {
        SaveManager.Instance.Remove(NetworkKey);
        GoogleBackupInterop.SaveVorelTelemetrySharedPreferencesValue(NetworkKey, NetworkTable);
        return Tell(nameof(ConvertNetworkTableOfSharedPreferences), LegacyDataConverter.ConvertVorelNetworkHashtable());
    }

    public bool ConvertSharedPreferences()
    {
        GoogleBackupInterop.SaveVorelTelemetrySharedPreferencesValue(Key, Placeholder);
        return Tell(nameof(ConvertSharedPreferences), LegacyDataConverter.ConvertSharedPreferences());
    }

    public void RemovePrivateId() => VorelUserData.Instance.RemovePrivateId();

    static bool Tell(string test, string id)
    {
        Log.Plain($"{test}: {(id == Placeholder ? "the id arrived" : "the id was lost")}");
        return id == Placeholder;
    }
}
