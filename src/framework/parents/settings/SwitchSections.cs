using Vorel.Flow;
using Vorel.Settings.Configurations;

namespace Vorel.Settings.Views.Sections;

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
