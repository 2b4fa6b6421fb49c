using Vorel.Debugging;
using Vorel.Saving;

namespace Vorel.Settings.Configurations;

/// <summary>The preferences set by a parent, as they are stored.</summary>
public static partial class UserPreferences
{
    const string DebugTag = "VorelSettings";
    const string AdvertisementsKey = "AdvertisementPromoKey";

    public static class Defaults
    {
        public const bool AdvertisementsEnabled = true;
        public const bool MobileDataEnabled = false;
        public const bool MusicEnabled = true;
        public const bool SoundEffectsEnabled = true;
        public const bool VoiceoversEnabled = true;
    }

    public static event Action<string, object?>? PreferenceLoaded;
    public static event Action<string, object?>? PreferenceSaved;
    public static event Action<string>? PreferenceDeleted;

    static UserPreferences() => Statics.OnReset(() => (PreferenceLoaded, PreferenceSaved, PreferenceDeleted) = (null, null, null));

    /// <summary>The configuration of the settings can set other keys.</summary>
    public static string MobileDataEnabledKey { get; set; } = "MobileDataEnabled";
    public static string MusicEnabledKey { get; set; } = "MusicEnabled";
    public static string SoundEffectsEnabledKey { get; set; } = "SoundEffectsEnabled";
    public static string VoiceoversEnabledKey { get; set; } = "VoiceoversEnabled";

    public static bool AreAdvertisementsEnabled() => Load(AdvertisementsKey, Defaults.AdvertisementsEnabled);

    public static T Load<T>(string key, T defaultValue)
    {
        var store = SaveManager.Instance;
        object? value = defaultValue switch
        {
            bool flag => store.Load(key, flag),
            int number => store.Load(key, number),
            float number => store.Load(key, number),
            string text => store.Load(key, text),
            _ => null,
        };
        if (value == null) Devorel.LogError(DebugTag, $"Unable to load object of type \"{typeof(T).Name}\".");
        T result = value == null ? defaultValue : (T)value;
        PreferenceLoaded?.Invoke(key, result);
        return result;
    }

    public static void Save(string? key, object? value)
    {
        if (string.IsNullOrEmpty(key))
        {
            Devorel.LogError(DebugTag, "Key is null or empty.");
            return;
        }
        var store = SaveManager.Instance;
        switch (value)
        {
            case null: Devorel.LogError(DebugTag, $"Value for key \"{key}\" is null."); return;
            case bool flag: store.Save(key, flag); break;
            case int number: store.Save(key, number, true); break;
            case float number: store.Save(key, number, true); break;
            case string text: store.Save(key, text, true); break;
            default: Devorel.LogError(DebugTag, $"Unable to save object of type \"{value.GetType().Name}\"."); break;
        }
        PreferenceSaved?.Invoke(key, value);
    }

    public static void Delete(string key)
    {
        SaveManager.Instance.Remove(key);
        PreferenceDeleted?.Invoke(key);
    }
}
