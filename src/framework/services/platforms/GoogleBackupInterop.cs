namespace Vorel.Platforms.Android;

/// <summary>The platform's own backup of small values. Desktops have none, so nothing is stored or reported.</summary>
public static class GoogleBackupInterop
{
    public static void BackupDataChanged() { }
    public static string LoadVorelTelemetrySharedPreferencesValue(string key) => "";
    public static void RemoveVorelTelemetrySharedPreferencesKey(string key) { }
    public static void SaveVorelTelemetrySharedPreferencesValue(string key, string value) { }
}
