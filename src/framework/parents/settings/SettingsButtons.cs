using Engine.Canvases;
using Vorel.Advertising;
using Vorel.AgeGates;
using Vorel.Authentication.Services;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Settings.Initialization;
using Vorel.UI;
using Vorel.UI.Components;
using Vorel.VorelNetwork.Hub.Services;

namespace Vorel.Settings.UI;

/// <summary>Shared by both settings buttons: shows the age gate first, unless the configuration disables it.</summary>
static class SettingsNavigator
{
    public static void Navigate(string? action, AgeGateChallengeType type, bool showLeavingAgeGate)
    {
        if (SettingsInitializer.Configuration is { ShouldUseAgeGate: false })
        {
            SettingsFunctionHandler.TriggerFlowAction(action, null);
            return;
        }
        if (action != null) FlowManager.Current?.PreloadAction(action);
        AgeGateBuilder gate = new() { ChallengeType = type, ShowLeavingAgeGate = showLeavingAgeGate };
        gate.Closed += result => { if (result == AgeGateChallengeResult.Success) SettingsFunctionHandler.TriggerFlowAction(action, null); };
        gate.ShowAgeGate();
    }

    public static bool IsCovered => AdvertisementHelper.IsAdBeingDisplayed() || VorelNetworkHubAdService.MoreVorelHubIsShowing();
}

public class VUISettingsButton : VUIButton
{
    public const string ActionKey = "GO_TO_SETTINGS";

    [Stored] public AgeGateChallengeType _ageGateChallengeType;
    [Stored] public bool _showLeavingAgeGate = true;
    bool _isMoreAppsNotOpened = true;

    public override void OnUp(Pointer pointer)
    {
        base.OnUp(pointer);
        if (!SettingsNavigator.IsCovered && _isMoreAppsNotOpened) ButtonPressed();
    }

    public void ButtonPressed() => SettingsNavigator.Navigate(ActionKey, _ageGateChallengeType, _showLeavingAgeGate);
    public void OnMoreAppsTapped() => _isMoreAppsNotOpened = false;
    public void OnMoreAppsClosed() => _isMoreAppsNotOpened = true;
}

/// <summary>The settings button for the game's own screens.</summary>
public class InfoMenuButton : UIButton
{
    public const string GateTypeName = "Settings";

    [Stored] public AgeGateChallengeType _ageGateChallengeType;
    [Stored] public bool _showLeavingAgeGate = true;
    bool _isMoreAppsNotOpened = true;

    public override void OnButtonFire()
    {
        base.OnButtonFire();
        if (SettingsNavigator.IsCovered || !_isMoreAppsNotOpened) return;
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.EntryPoint, GateTypeName);
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.AppName, GateTypeName);
        SettingsNavigator.Navigate(ActionKey, _ageGateChallengeType, _showLeavingAgeGate);
    }

    public void OnMoreAppsTapped() => _isMoreAppsNotOpened = false;
    public void OnMoreAppsClosed() => _isMoreAppsNotOpened = true;
}

public class ESRBTag : Component
{
    [Stored] public Node? _tag;

    protected override void OnCreated()
    {
        if (SettingsInitializer.Configuration is not { } settings) return;
        settings.Updated += Show;
        Show(settings);
    }

    protected override void OnDestroyed() { if (SettingsInitializer.Configuration is { } settings) settings.Updated -= Show; }
    void Show(Vorel.Configurations.DynamicConfiguration _) { if (_tag != null) _tag.Active = SettingsInitializer.Configuration is { ShowESRB: true }; }
}

public class InternalDeviceText : Component
{
    [Stored] public VUIText? _text;

    protected override void OnCreated()
    {
        string text = CoreServices.Get<IAuthenticationService>() is { IsAuthenticated: true } ? "This is an internal device" : "";
        _text?.SetValue(text);
        if (text == "") Node.Active = false;
    }
}
