using Vorel.Advertising;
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
    public override bool LoadState() => UserPreferences.AreAdvertisementsEnabled();
    public override void SaveState(bool isOn) => UserPreferences.SetAdvertisementsEnabled(isOn);
    public override bool IsSectionEnabled() => base.IsSectionEnabled() && AdvertisementHelper.CanToggleAdvertisement();
}

public class AdvertisementsSectionViewComponent : ViewComponent
{
    [Stored] public Node? _sectionContainer;

    public override void OnFocusGain() => _sectionContainer?.Active = true;
}
