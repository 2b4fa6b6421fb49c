using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Initialization;
using Vorel.Saving.Cloud;
using Vorel.Settings.Configurations;
using Vorel.UI.Initialization;
using Vorel.WebViews;

namespace Vorel.Settings.Initialization;

/// <summary>Loads the settings and applies what the player has chosen.</summary>
public class SettingsInitializer : ModuleInitializer
{
    public const string OverrideConfigPath = "DynamicConfigs/Settings";

    static SettingsInitializer() => Statics.OnReset(() => (Configuration, ConfigurationUpdated) = (null, null));

    public static SettingsConfiguration? Configuration { get; private set; }
    public static event Action<SettingsConfiguration>? ConfigurationUpdated;

    public override bool IsModuleInitialized() => true;

    public override void InitializeModule()
    {
        Configuration = Load<SettingsConfiguration>(OverrideConfigPath);
        NativeWebViewTelemetry.PrivacyPolicyUrl = Configuration.GetUrl(SettingsUrlType.PrivacyPolicy);
        Configuration.Updated += OnConfigurationUpdated;
        UserPreferences.Load();
        if (CoreServices.Get<ICloudSaving>() is { } cloud) cloud.ReadComplete += UserPreferences.Load;
        if (AudioManager.Current is { } audio)
        {
            audio.IsMusicMuted = !UserPreferences.MusicEnabled;
            audio.IsSFXMuted = !UserPreferences.SoundEffectsEnabled;
            audio.IsVOEnabled = UserPreferences.VoiceoversEnabled;
        }
        VoiceoverManager.Current?.IsEnabled = UserPreferences.VoiceoversEnabled;
        OnSuccess();
    }

    public static T Load<T>(string overrideResourcePath) where T : DynamicConfiguration, new() => VUIInitializer.Load<T>(overrideResourcePath);

    static void OnConfigurationUpdated(DynamicConfiguration configuration)
    {
        if (ConfigurationUpdated == null || configuration is not SettingsConfiguration settings) return;
        Configuration = settings;
        ConfigurationUpdated(settings);
    }
}
