using Vorel.Advertising;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;

namespace Vorel.Settings.Configurations;

/// <summary>Setting a preference saves it and applies it at once.</summary>
public static partial class UserPreferences
{
    public static class LegacyKeys
    {
        public const string MobileDataEnabled = "isCellDataEnabled", MusicEnabled = "isMusicOn",
            SoundEffectsEnabled = "isSFXOn", VoiceoversEnabled = "isVOSFXOn";
    }

    public static bool MusicEnabled { get => Load(MusicEnabledKey, Defaults.MusicEnabled); set => SetMusicEnabled(value, true); }
    public static bool SoundEffectsEnabled { get => Load(SoundEffectsEnabledKey, Defaults.SoundEffectsEnabled); set => SetSoundEffectsEnabled(value, true); }
    public static bool VoiceoversEnabled { get => Load(VoiceoversEnabledKey, Defaults.VoiceoversEnabled); set => SetVoiceoversEnabled(value, true); }
    public static bool MobileDataEnabled { get => Load(MobileDataEnabledKey, Defaults.MobileDataEnabled); set => Save(MobileDataEnabledKey, value); }
    public static bool AdvertisementsEnabled { get => AreAdvertisementsEnabled(); set => SetAdvertisementsEnabled(value); }

    public static void SetMusicEnabled(bool isEnabled, bool saveState)
    {
        if (saveState) Save(MusicEnabledKey, isEnabled);
        AudioManager.Instance.MuteMusic(!isEnabled);
    }

    public static void SetSoundEffectsEnabled(bool isEnabled, bool saveState)
    {
        if (saveState) Save(SoundEffectsEnabledKey, isEnabled);
        AudioManager.Instance.MuteSFX(!isEnabled);
    }

    public static void SetVoiceoversEnabled(bool isEnabled, bool saveState)
    {
        if (saveState) Save(VoiceoversEnabledKey, isEnabled);
        AudioManager.Instance.EnableVO(isEnabled);
        VoiceoverManager.Instance.IsEnabled = isEnabled;
    }

    public static void SetAdvertisementsEnabled(bool isEnabled)
    {
        Save(AdvertisementsKey, isEnabled);
        AdvertisementHelper.AreAdvertisementsEnabled = isEnabled;
    }

    /// <summary>Call it at startup and after each read from the cloud.</summary>
    public static void Load()
    {
        TransferLegacySettings();
        SetAdvertisementsEnabled(AreAdvertisementsEnabled());
        SetMusicEnabled(MusicEnabled, false);
        SetSoundEffectsEnabled(SoundEffectsEnabled, false);
        SetVoiceoversEnabled(VoiceoversEnabled, false);
    }

    public static void TransferLegacySettings()
    {
        TransferValue(LegacyKeys.MobileDataEnabled, MobileDataEnabledKey, Defaults.MobileDataEnabled);
        TransferValue(LegacyKeys.MusicEnabled, MusicEnabledKey, Defaults.MusicEnabled);
        TransferValue(LegacyKeys.SoundEffectsEnabled, SoundEffectsEnabledKey, Defaults.SoundEffectsEnabled);
        TransferValue(LegacyKeys.VoiceoversEnabled, VoiceoversEnabledKey, Defaults.VoiceoversEnabled);
    }

    public static void TransferValue<T>(string fromKey, string toKey, T defaultValue)
    {
        if (!Prefs.Has(fromKey) || string.IsNullOrEmpty(toKey)) return;
        Save(toKey, Load(fromKey, defaultValue));
        Delete(fromKey);
    }
}
