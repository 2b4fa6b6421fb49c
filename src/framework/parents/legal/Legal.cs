using System.Collections;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Initialization;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Localization.Services;
using Vorel.Saving;
using Vorel.Settings.Configurations;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Legal
{
    /// A notice for parents that is to be confirmed once.
    public class LegalPopupConfiguration : FilterableConfiguration
    {
        public readonly record struct PopupItem(string TextKey, LocalizedUrl UrlMap, bool UseAgeGate);

        static readonly SettingsConfiguration.ExternalLogo usualLogo = new(true, true, "https://ratings.invalid/velmora", true);

        public override string Key => "LegalPopup";
        public bool Enabled { get; private set; }
        public string TitleKey { get; private set; } = "";
        public string MessageKey { get; private set; } = "";
        public List<PopupItem> Links { get; private set; } = [];
        public bool ShowESRB { get; private set; } = true;
        public SettingsConfiguration.ExternalLogo EsrbLogo { get; private set; } = usualLogo;
        public bool ShowCloseButton { get; private set; }
        public bool DidUpdateFromServer => true;

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            if (jsonFile?.Values is not { Count: > 0 } values) return;
            Enabled = values.GetValue("Enabled", false);
            (TitleKey, MessageKey) = (values.GetValue("TitleKey", "") ?? "", values.GetValue("MessageKey", "") ?? "");
            (ShowESRB, ShowCloseButton) = (values.GetValue("ShowESRB", true), values.GetValue("ShowCloseButton", false));
            EsrbLogo = SettingsConfiguration.ReadLogo(values["ESRB"] as string, usualLogo, EsrbLogo);
            Links = LoadItems(values["Links"] as ArrayList);
        }

        public static List<PopupItem> LoadItems(ArrayList? list) =>
            [.. (list ?? []).OfType<Hashtable>().Select(it => new PopupItem(it.GetValue("Text", "") ?? "", new(it["URL"] as Hashtable), it.GetValue("UseAgeGate", true)))];
    }

    /// When the notice is shown, and what was confirmed.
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

        /// A missing translation comes back as its key.
        public static bool HasLocalizedString(string key) => !string.IsNullOrEmpty(key) && GetLocalizedText(key, "") is { Length: > 0 } text && text != key;

        public static bool ShouldShowCurrentPopup() =>
            SaveManager.Instance.Load(SaveKeys.LastShownAppVersion, "") != Host.Version || SaveManager.Instance.Load(SaveKeys.LastShownConfigKey, "") != s_configuration?.MessageKey;

        public static string? GetLocalizedText(string key, string? @default) => CoreServices.Get<ILocalizationService>() is { } service ? service.GetText(key, @default) : @default;

        public static void SaveLastShown()
        {
            SaveManager.Instance.Save(SaveKeys.LastShownAppVersion, Host.Version, true);
            SaveManager.Instance.Save(SaveKeys.LastShownConfigKey, s_configuration?.MessageKey ?? "", true);
        }
    }
}

namespace Vorel.Legal.Initialization
{
    public class LegalInitializer : ModuleInitializer
    {
        public override bool IsModuleInitialized() => true;

        public override void InitializeModule()
        {
            LegalRequirementsManager.Initialize();
            OnSuccess();
        }
    }
}

namespace Vorel.Legal.Views
{
    /// A step of the launch: shows the notice when it is due and goes on, once.
    public class LegalView : View
    {
        public const string NextActionKey = "NEXT_ACTION", ActionKey = "GO_TO_LEGAL_PROMPT";
        string? _actionKey;
        bool isOver;

        protected override void OnViewOpened()
        {
            base.OnViewOpened();
            isOver = false;
            if (LegalRequirementsManager.Configuration is { } settings) settings.Load();
            _actionKey = GetParameter(NextActionKey) as string;
            if (!LegalRequirementsManager.ShouldShowPopup())
            {
                OnClose();
                return;
            }
            var notice = LegalRequirementsManager.Configuration!;
            DialogBuilder dialog = new()
            {
                FlowAction = ActionKey, IsLocalized = true, TitleText = notice.TitleKey, MessageText = notice.MessageKey, IsCloseButtonActive = notice.ShowCloseButton,
                IsBackgroundButtonEnabled = false, ConfirmButtonText = "OK"
            };
            dialog.FlowParameters[LegalPromptView.ConfigKey] = notice;
            dialog.Closed += OnClose;
            dialog.Confirmed += OnConfirmed;
            LegalPopupTelemetry.LogEvent(LegalPopupTelemetry.Events.PopupShown, null);
            dialog.ShowDialog();
        }

        /// Confirming also closes the prompt, which would lead on a second time.
        public void OnClose()
        {
            if (isOver || string.IsNullOrEmpty(_actionKey)) return;
            isOver = true;
            FlowManager.Instance.TriggerAction(_actionKey);
        }

        public void OnConfirmed()
        {
            LegalRequirementsManager.SaveLastShown();
            OnClose();
        }
    }
}
