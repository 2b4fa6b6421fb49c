using Vorel.AgeGates;
using Vorel.Analytics;
using Vorel.UI;
using Vorel.UI.Views.Dialogs;
using Vorel.WebViews;

namespace Vorel.Legal.UI;

public interface ILegalPopupUIElement
{
    void Setup(LegalPopupConfiguration.PopupItem item);
}

public class LegalLink : Component, ILegalPopupUIElement
{
    [Stored] public VUIText? _text;
    [Stored] public OpenLinkButtonEffect? _buttonEffect;

    public void Setup(LegalPopupConfiguration.PopupItem item)
    {
        _text?.LocalizationKey = item.TextKey;
        if (_buttonEffect != null)
        {
            _buttonEffect.URL = item.UrlMap.Url;
            _buttonEffect.UseAgeGate = item.UseAgeGate;
        }
    }
}

/// <summary>Opens a web page, behind the age gate if required.</summary>
public class OpenLinkButtonEffect : VUIButtonEffect
{
    [Stored] public VUIText? _text;
    [Stored] public string _url = "";
    [Stored] public bool _useAgeGate = true;

    public string URL { get => _url; set => _url = value; }
    public bool UseAgeGate { get => _useAgeGate; set => _useAgeGate = value; }
    public Dictionary<string, string> TelemetryParameters { get; } = [];

    public override void OnButtonPressed(IVUIButton button)
    {
        if (!NetworkReachabilityDialog.EvaluateConnectivity(null, null)) return;
        if (!_useAgeGate)
        {
            OpenURL();
            return;
        }
        AgeGateBuilder gate = new();
        gate.Closed += result => { if (result == AgeGateChallengeResult.Success) OpenURL(); };
        gate.ShowAgeGate();
    }

    public virtual void OpenURL()
    {
        LogTelemetry();
        NativeWebViewManager.Instance.OpenNativeWebView(_url);
    }

    public virtual void LogTelemetry()
    {
        TelemetryParameters["Link"] = _text == null ? "" : _text.Value;
        VorelTelemetry.LogEvent("Link", TelemetryParameters);
    }
}

public class ESRBButtonEffect : OpenLinkButtonEffect
{
    public override void OnButtonPressed(IVUIButton button)
    {
        if (LegalRequirementsManager.Configuration is not { EsrbLogo: { CanTap: true } logo }) return;
        (UseAgeGate, URL) = (logo.UseAgeGate, logo.Url ?? "");
        base.OnButtonPressed(button);
    }

    public override void LogTelemetry()
    {
        TelemetryParameters["Logo"] = "ESRB";
        VorelTelemetry.LogEvent("Logo", TelemetryParameters);
    }
}

public class TelemetryEventButtonEffect : VUIButtonEffect
{
    public override void OnButtonReleased(IVUIButton button) => LegalPopupTelemetry.LogEvent(LegalPopupTelemetry.Events.ConfirmPressed, null);
}
