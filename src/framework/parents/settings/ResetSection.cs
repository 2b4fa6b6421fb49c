using Vorel.Settings.Configurations;
using Vorel.UI;

namespace Vorel.Settings.Views.Sections;

public class ResetSection : SettingsSection
{
    [Stored] public VUIButton? _button;

    public override bool IsSectionEnabled() => base.IsSectionEnabled() && SettingsConfiguration.ResetHandler != null;
    protected override void RegisterDelegates() { if (_button != null) _button.Released += OnReleased; }
    protected override void UnregisterDelegates() { if (_button != null) _button.Released -= OnReleased; }
    static void OnReleased(IVUIButton button) => SettingsConfiguration.ResetHandler?.ShowConfirmationPrompt();
}
