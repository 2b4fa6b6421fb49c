using Vorel.Configurations;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Saving;

namespace Vorel.Legal;

/// <summary>Decides when the legal notice is shown, and stores what was confirmed.</summary>
public static class LegalRequirementsManager
{
    public static class SaveKeys
    {
        public const string LastShownAppVersion = "LastShownAppVersion", LastShownConfigKey = "LastShownConfigKey";
    }

    static LegalPopupConfiguration? s_configuration;
    static LegalRequirementsManager() => Statics.OnReset(() => s_configuration = null);

    public static LegalPopupConfiguration? Configuration => s_configuration;

    public static void Initialize()
    {
        s_configuration = DynamicConfiguration.Create<LegalPopupConfiguration>();
        s_configuration.Load();
    }

    public static bool ShouldShowPopup() => s_configuration is { Enabled: true } it && HasLocalizedString(it.MessageKey) && ShouldShowCurrentPopup();

    /// <summary>A missing translation is returned as its key.</summary>
    public static bool HasLocalizedString(string key) => !string.IsNullOrEmpty(key) && GetLocalizedText(key, "") is { Length: > 0 } text && text != key;

    public static bool ShouldShowCurrentPopup() =>
        SaveManager.Instance.Load(SaveKeys.LastShownAppVersion, "") != Host.Version
            || SaveManager.Instance.Load(SaveKeys.LastShownConfigKey, "") != s_configuration?.MessageKey;

    public static string? GetLocalizedText(string key, string? @default) =>
        CoreServices.Get<ILocalizationService>() is { } service ? service.GetText(key, @default) : @default;

    public static void SaveLastShown()
    {
        SaveManager.Instance.Save(SaveKeys.LastShownAppVersion, Host.Version, true);
        SaveManager.Instance.Save(SaveKeys.LastShownConfigKey, s_configuration?.MessageKey ?? "", true);
    }
}
