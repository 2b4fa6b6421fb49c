using Engine.Canvases;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Platforms.Applications;
using Vorel.Settings.Configurations;
using Vorel.UI;
using Vorel.UI.ButtonEffects;

namespace Vorel.Settings.Views;

public class SettingsHeader : Component, IVUIStylable<VUIStyleResource>, ISettingsConfigurable
{
    [Stored] public VUIImage? _background;
    [Stored] public VUIText? _title;
    [Stored] public string _landscapeKey = "SETTINGS_TITLE_LABEL", _portraitKey = "SETTINGS_TITLE_LABEL_PORTRAIT";
    [Stored] public FlowButtonEffect? _homeButton;

    public VUIStyleResource? Style
    {
        set
        {
            if (value == null) return;
            _background?.Color = value.NeutralColor;
            _title?.Color = value.PrimaryColor;
        }
    }

    public SettingsConfiguration? Configuration { set { if (value != null && _homeButton != null) _homeButton.Action = value.HomeButtonFlowAction; } }

    protected override void OnCreated()
    {
        bool isPortrait = CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { } display && display.Resolution.width < display.Resolution.height;
        string key = isPortrait ? _portraitKey : _landscapeKey;
        if (_title != null && key != "") _title.LocalizationKey = key;
    }
}

public class SettingsVersionText : Component
{
    [Stored] public VUIText? _text;

    protected override void OnCreated()
    {
        if (_text == null) return;
        var game = CoreServices.Get<IApplicationService>();
        bool isKnown = !string.IsNullOrWhiteSpace(game?.Version) && !string.IsNullOrWhiteSpace(game.Revision);
        _text.SetValue(!isKnown ? "dev" : game!.Revision == "0" ? game.Version : $"{game.Version} {game.Revision}");
    }
}

/// <summary>Makes room for a notch. Desktops have none, so it removes itself.</summary>
public class SettingsNotchDodger : Component
{
    [Stored] public StackLayout? _layout;

    protected override void OnCreated() => Destroy(this);
}
