using Engine.Canvases;
using Vorel.Audio.Voiceovers;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Settings.Configurations;
using Vorel.Settings.Languages;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

/// <summary>One button per language, labeled in that language.</summary>
public class LanguageSection : SettingsSection
{
    [Stored] public VUIToggleGroup? _toggleGroup;
    [Stored] public LanguageToggleButton? _buttonTemplate;
    readonly List<LanguageToggleButton> buttons = [];
    ILocalizationService? service;

    protected override void OnCreated() => service = CoreServices.Get<ILocalizationService>();

    public override void Initialize(SettingsConfiguration configuration) => Build();

    protected override void RegisterDelegates()
    {
        Build();
        _toggleGroup?.ActiveToggleChanged += OnActiveToggleChanged;
        service?.LocaleUpdated += SelectButton;
    }

    protected override void UnregisterDelegates()
    {
        _toggleGroup?.ActiveToggleChanged -= OnActiveToggleChanged;
        service?.LocaleUpdated -= SelectButton;
    }

    void Build()
    {
        service ??= CoreServices.Get<ILocalizationService>();
        if (_toggleGroup == null || _buttonTemplate == null || service is null) return;
        foreach (var button in buttons)
        {
            _toggleGroup.RemoveToggle(button);
            button.Node.Active = false;
            Destroy(button.Node);
        }
        buttons.Clear();
        Locale[] locales = [.. service.SupportedLocales.OfType<Locale>()];
        foreach (var locale in locales)
        {
            var button = Copy(_buttonTemplate, _toggleGroup.Node);
            button.Node.Name = locale.ID;
            button.Node.Active = true;
            button.Text = LanguageData.GetEndonym(locale, locales.Count(it => it.Language.Equals(locale.Language)) > 1) ?? "";
            button.Locale = locale;
            _toggleGroup.AddToggle(button);
            buttons.Add(button);
        }
        if (service.Locale is { } current) SelectButton(current);
    }

    void SelectButton(Locale locale)
    {
        if (buttons.Find(it => it.Locale is { } own && own.ID == locale.ID) is { } button) button.IsOn = true;
    }

    void OnActiveToggleChanged(Toggle? toggle)
    {
        if (toggle is LanguageToggleButton { Locale: { } locale }) SetLocale(locale);
        VoiceoverManager.Current?.ClearCached();
    }

    void SetLocale(Locale locale)
    {
        if (service == null || service.Locale?.ID == locale.ID) return;
        service.Locale = locale;
        service.PreferredLocale = locale;
    }
}
