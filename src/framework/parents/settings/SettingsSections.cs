using System.Text;
using Engine.Canvases;
using Vorel.Audio.Voiceovers;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Settings.Configurations;
using Vorel.Settings.Languages;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

/// A row that opens; the settings decide whether it is there.
public class SettingsSection : VUIExpandableSection, IVUIStylable<VUIStyleResource>, ISettingsConfigurable
{
    [Stored] public VUIImage? Background;
    [Stored] public VUIText? Label;
    [Stored] public Node? SectionContainer;
    [Stored] public string SectionId = "";
    protected SettingsConfiguration? _configuration;

    public virtual SettingsConfiguration? Configuration { set => SetConfiguration(value); }

    public virtual VUIStyleResource? Style
    {
        set
        {
            if (value == null) return;
            if (Background != null) Background.Color = value.NeutralColor;
            if (Label != null) Label.Color = value.ButtonTextColors.Normal;
        }
    }

    public virtual void UpdateEnabledStatus() { if (SectionContainer != null) SectionContainer.Active = IsSectionEnabled(); }
    public virtual void Initialize(SettingsConfiguration configuration) { }
    protected virtual void RegisterDelegates() { }
    protected virtual void UnregisterDelegates() { }
    public virtual bool IsSectionEnabled() => _configuration != null && _configuration.IsSectionEnabled(SectionId);

    public virtual void SetConfiguration(SettingsConfiguration? configuration)
    {
        _configuration = configuration;
        if (configuration != null && IsSectionEnabled()) Initialize(configuration);
        else if (SectionContainer != null) SectionContainer.Active = false;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RegisterDelegates();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        UnregisterDelegates();
    }
}

public abstract class ToggleSwitchSection : SettingsSection
{
    [Stored] public VUIToggleSwitch? _toggleSwitch;

    public abstract bool LoadState();
    public abstract void SaveState(bool isOn);

    protected override void OnCreated()
    {
        base.OnCreated();
        if (_toggleSwitch != null) _toggleSwitch.IsOn = LoadState();
    }

    protected override void RegisterDelegates() { if (_toggleSwitch != null) _toggleSwitch.ValueChanged += SaveState; }
    protected override void UnregisterDelegates() { if (_toggleSwitch != null) _toggleSwitch.ValueChanged -= SaveState; }
}

public class MusicSection : ToggleSwitchSection
{
    public override bool LoadState() => UserPreferences.MusicEnabled;
    public override void SaveState(bool isOn) => UserPreferences.SetMusicEnabled(isOn, true);
}

public class SoundEffectsSection : ToggleSwitchSection
{
    public override bool LoadState() => UserPreferences.SoundEffectsEnabled;
    public override void SaveState(bool isOn) => UserPreferences.SetSoundEffectsEnabled(isOn, true);
}

public class VoiceoversSection : ToggleSwitchSection
{
    public override bool LoadState() => UserPreferences.VoiceoversEnabled;
    public override void SaveState(bool isOn) => UserPreferences.SetVoiceoversEnabled(isOn, true);
}

public class AdvertisementsSection : ToggleSwitchSection
{
    /// The advertisements' own module says whether a player may switch them.
    public static Func<bool> CanToggle { get; set; } = static () => false;

    public override bool LoadState() => UserPreferences.AreAdvertisementsEnabled();
    public override void SaveState(bool isOn) => UserPreferences.SetAdvertisementsEnabled(isOn);
    public override bool IsSectionEnabled() => base.IsSectionEnabled() && CanToggle();
}

public class AdvertisementsSectionViewComponent : ViewComponent
{
    [Stored] public Node? _sectionContainer;

    public override void OnFocusGain()
    {
        base.OnFocusGain();
        if (_sectionContainer != null) _sectionContainer.Active = true;
    }
}

/// One button for each language, in that language's own name.
public class LanguageSection : SettingsSection
{
    [Stored] public VUIToggleGroup? _toggleGroup;
    [Stored] public LanguageToggleButton? _buttonTemplate;
    readonly List<LanguageToggleButton> buttons = [];
    ILocalizationService? service;

    protected override void OnCreated()
    {
        base.OnCreated();
        service = CoreServices.Get<ILocalizationService>();
    }

    public override void Initialize(SettingsConfiguration configuration) => Build();

    protected override void RegisterDelegates()
    {
        Build();
        if (_toggleGroup != null) _toggleGroup.ActiveToggleChanged += OnActiveToggleChanged;
        if (service != null) service.LocaleUpdated += Choose;
    }

    protected override void UnregisterDelegates()
    {
        if (_toggleGroup != null) _toggleGroup.ActiveToggleChanged -= OnActiveToggleChanged;
        if (service != null) service.LocaleUpdated -= Choose;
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
        Locale[] all = [.. service.SupportedLocales.OfType<Locale>()];
        foreach (var locale in all)
        {
            var button = Copy(_buttonTemplate, _toggleGroup.Node);
            button.Node.Name = locale.ID;
            button.Node.Active = true;
            button.Text = LanguageData.GetEndonym(locale, all.Count(it => it.Language.Equals(locale.Language)) > 1) ?? "";
            button.Locale = locale;
            _toggleGroup.AddToggle(button);
            buttons.Add(button);
        }
        if (service.Locale is { } now) Choose(now);
    }

    void Choose(Locale locale)
    {
        if (buttons.Find(it => it.Locale is { } own && own.ID == locale.ID) is { } button) button.IsOn = true;
    }

    void OnActiveToggleChanged(Toggle? toggle)
    {
        if (toggle is LanguageToggleButton { Locale: { } locale }) SetLocale(locale);
        if (!VoiceoverManager.IsInstanceNull) VoiceoverManager.Instance.ClearCached();
    }

    void SetLocale(Locale locale)
    {
        if (service == null || service.Locale?.ID == locale.ID) return;
        service.Locale = locale;
        service.PreferredLocale = locale;
    }
}

/// A section with a long text, which it shows once it opens.
public abstract class TextSection : SettingsSection
{
    [Stored] public VUITextContent? _text;
    protected string? Waiting;
    bool isGrown;

    protected override void RegisterDelegates()
    {
        if (_expandable != null) _expandable.OpenStarted += OnOpenStarted;
        if (_text != null) _text.LayoutCompleted += OnLayoutCompleted;
    }

    protected override void UnregisterDelegates()
    {
        if (_expandable != null) _expandable.OpenStarted -= OnOpenStarted;
        if (_text != null) _text.LayoutCompleted -= OnLayoutCompleted;
    }

    void OnOpenStarted()
    {
        if (string.IsNullOrEmpty(Waiting) || _text == null) return;
        _text.Value = Waiting;
        Waiting = null;
    }

    void OnLayoutCompleted() => isGrown = true;

    protected override void OnFrame()
    {
        if (!isGrown) return;
        isGrown = false;
        if (_expandable != null) _expandable.UpdateConstraints();
    }
}

public class HowToPlaySection : TextSection
{
    public override void Initialize(SettingsConfiguration configuration) => Waiting = Build(configuration);

    static string Build(SettingsConfiguration configuration)
    {
        StringBuilder text = new();
        foreach (var (question, answer) in configuration.HowToPlay)
        {
            string told = VUIText.GetLocalizedText(answer, "") ?? "", asked = VUIText.GetLocalizedText(question, "") ?? "";
            if (told != "" && asked != "")
            {
                foreach (string line in asked.Split('\n')) text.Append("<b>").Append(line).Append("</b>\n");
                text.Append(told).Append('\n');
            }
            text.Append('\n');
        }
        return text.ToString().Trim('\n');
    }

    protected override void RegisterDelegates()
    {
        base.RegisterDelegates();
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated += OnLocaleUpdated;
    }

    protected override void UnregisterDelegates()
    {
        base.UnregisterDelegates();
        if (CoreServices.Get<ILocalizationService>() is { } service) service.LocaleUpdated -= OnLocaleUpdated;
    }

    void OnLocaleUpdated(Locale locale)
    {
        if (_configuration == null || _text == null) return;
        _text.Value = Build(_configuration);
        Waiting = null;
    }
}

public class CreditsSection : TextSection
{
    [Stored] public VUIScrollRect? _scroller;

    public override void Initialize(SettingsConfiguration configuration) => Waiting = configuration.Credits;
}

public class ResetSection : SettingsSection
{
    [Stored] public VUIButton? _button;

    public override bool IsSectionEnabled() => base.IsSectionEnabled() && SettingsConfiguration.ResetHandler != null;
    protected override void RegisterDelegates() { if (_button != null) _button.Released += OnReleased; }
    protected override void UnregisterDelegates() { if (_button != null) _button.Released -= OnReleased; }
    static void OnReleased(IVUIButton button) => SettingsConfiguration.ResetHandler?.ShowConfirmationPrompt();
}
