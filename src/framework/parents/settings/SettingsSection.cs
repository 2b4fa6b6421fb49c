using Vorel.Settings.Configurations;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

/// <summary>An expandable row. The configuration decides whether it is shown.</summary>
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
            Background?.Color = value.NeutralColor;
            Label?.Color = value.ButtonTextColors.Normal;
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
        else SectionContainer?.Active = false;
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

    protected override void OnCreated() => _toggleSwitch?.IsOn = LoadState();

    protected override void RegisterDelegates() { if (_toggleSwitch != null) _toggleSwitch.ValueChanged += SaveState; }
    protected override void UnregisterDelegates() { if (_toggleSwitch != null) _toggleSwitch.ValueChanged -= SaveState; }
}
