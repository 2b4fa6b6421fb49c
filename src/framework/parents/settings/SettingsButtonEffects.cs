using System.Text.Encodings.Web;
using Vorel.AgeGates;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Hardware.Services;
using Vorel.Localization.Services;
using Vorel.Platforms;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.UI;
using Vorel.UI.Configurations;
using Vorel.UI.Views.Dialogs;
using Vorel.WebViews;

namespace Vorel.Settings.ButtonEffects;

/// <summary>Acts once an adult has passed the age gate.</summary>
public class AgeGateButtonEffect : VUIButtonEffect, ISettingsConfigurable
{
    [Stored] public string _ageGateFlowAction = "GO_TO_AGE_GATE";
    [Stored] public AgeGateChallengeType _challengeType;
    [Stored] public bool _showLeavingAgeGate = true, _useAgeGate = true;
    protected SettingsConfiguration? _configuration;

    public override void OnButtonReleased(IVUIButton button)
    {
        if (!ArePreconditionsSatisfied()) return;
        if (!_useAgeGate)
        {
            OnAgeGateSuccess();
            return;
        }
        AgeGateBuilder gate = new() { ChallengeType = _challengeType, ShowLeavingAgeGate = _showLeavingAgeGate };
        gate.Cancelled += OnAgeGateCancellation;
        gate.Failed += OnAgeGateFailure;
        gate.Succeeded += OnAgeGateSuccess;
        gate.ShowAgeGate();
    }

    public override void OnConfigurationUpdated(VorelUIConfiguration? config)
    {
        if (config == null || !config.ButtonEffectsSettings.TryGetValue(ConfigID, out var settings)) return;
        if (!string.IsNullOrEmpty(settings.FlowAction)) _ageGateFlowAction = settings.FlowAction;
        settings.UseAgeGate(ref _useAgeGate);
    }

    public virtual SettingsConfiguration? Configuration
    {
        set
        {
            if (value == null) return;
            _configuration = value;
            _ageGateFlowAction = value.AgeGateFlowAction;
        }
    }

    protected virtual bool ArePreconditionsSatisfied() => true;
    protected virtual void OnAgeGateCancellation() { }
    protected virtual void OnAgeGateFailure() { }
    protected virtual void OnAgeGateSuccess() { }
}

public class OpenUrlButtonEffect : AgeGateButtonEffect
{
    [Stored] public SettingsUrlType _urlType;
    [Stored] public bool _useNativeWebView;
    [Stored] public TextAsset? _javascriptSource;

    protected override bool ArePreconditionsSatisfied() => NetworkReachabilityDialog.EvaluateConnectivity(null, null);
    protected override void OnAgeGateSuccess() => OpenUrl();
    public void OpenUrl() => OpenUrl(_configuration?.GetUrl(_urlType) ?? "", _useNativeWebView);

    public virtual void OpenUrl(string url, bool useNativeView)
    {
        if (string.IsNullOrEmpty(url)) return;
        if (useNativeView)
        {
            string script = _javascriptSource == null ? "" : _javascriptSource.Text;
            if (script == "") NativeWebViewManager.Instance.OpenNativeWebView(url);
            else NativeWebViewManager.Instance.OpenNativeWebView(url, NativeWebViewOption.Javascript(ProcessJavascript(script)));
        }
        // other URI schemes could start programs
        else if (Uri.TryCreate(url, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https")
            CoreServices.Get<IPlatformService>()?.UriHandler?.Open(uri);
        else Log.Warning($"\"{url}\" is not a valid URL, so it was not opened");
    }

    protected virtual string ProcessJavascript(string source) => source;
    public static void TriggerFlowAction(string? action, FlowParameters? parameters) => SettingsFunctionHandler.TriggerFlowAction(action, parameters);
}

/// <summary>Shows its text in a dialog if there is no URL.</summary>
public class UrlAltPopupButtonEffect : OpenUrlButtonEffect
{
    [Stored] public bool IsMessageTextScrollable = true;
    public virtual string Title => "";
    public virtual string Text => "";

    /// <summary>The settings are already behind the age gate: text shown in the game needs neither a second gate nor the internet.</summary>
    public override void OnButtonReleased(IVUIButton button)
    {
        if (string.IsNullOrEmpty(_configuration?.GetUrl(_urlType)) && Text != "") OpenUrl("", false);
        else base.OnButtonReleased(button);
    }

    public override void OpenUrl(string url, bool useNativeView)
    {
        if (!string.IsNullOrEmpty(url) || Text == "")
        {
            base.OpenUrl(url, useNativeView);
            return;
        }
        var dialog = new DialogBuilder
            { TitleText = Title, MessageText = IsMessageTextScrollable ? null : Text, ScrollMessageText = IsMessageTextScrollable ? Text : null };
        AddButtons(dialog);
        dialog.ShowDialog();
    }

    protected virtual void AddButtons(DialogBuilder dialog) { }
}

public class PrivacyPolicyButtonEffect : UrlAltPopupButtonEffect
{
    public override string Title => _configuration?.PrivacyPolicyTitle ?? "";
    public override string Text => _configuration?.PrivacyPolicy ?? "";

    // the policy names the data folder, which is hidden on every system
    protected override void AddButtons(DialogBuilder dialog) =>
        dialog.AddButton(CoreServices.Get<ILocalizationService>()?.GetText("SETTINGS_FOLDER_BUTTON", ""), Web.OpenFolder);
}

public class UserAgreementButtonEffect : UrlAltPopupButtonEffect
{
    public override string Title => _configuration?.UserAgreementTitle ?? "";
    public override string Text => _configuration?.UserAgreement ?? "";
}

public class HelpAndFaqOpenUrlButtonEffect : UrlAltPopupButtonEffect
{
    public override string Title => _configuration?.HelpAndFaqTitle ?? "";
    public override string Text => _configuration?.HelpAndFaq ?? "";

    /// <summary>Passes the device model, never the device name. Encoded, so that quotes cannot end the JavaScript string.</summary>
    protected override string ProcessJavascript(string source) =>
        $"var vorelFormData='{JavaScriptEncoder.Default.Encode($"{Host.OsVersion}\n{CoreServices.Get<IHardwareService>()?.DeviceModel}")}';\n{source}";
}

public class ESRBButtonEffect : UrlAltPopupButtonEffect
{
    static SettingsConfiguration.ExternalLogo Logo => SettingsInitializer.Configuration?.ESRBLogo ?? default;

    protected override void OnCreated()
    {
        base.OnCreated();
        Node.Active = Logo.Show;
    }

    public override void OnButtonReleased(IVUIButton button)
    {
        if (!Logo.CanTap) return;
        _useAgeGate = Logo.UseAgeGate;
        base.OnButtonReleased(button);
    }

    public override void OpenUrl(string url, bool useNativeView) => base.OpenUrl(Logo.Url ?? "", useNativeView);
}

public class MoreAppsButtonEffect : AgeGateButtonEffect
{
    protected override bool ArePreconditionsSatisfied() => NetworkReachabilityDialog.EvaluateConnectivity(null, null);
    protected override void OnAgeGateSuccess() =>
        Log.Error(new NotImplementedException("MoreApps is no longer supported. Vorel Network code should be invoked here!"));
}

public class RateThisAppButtonEffect : AgeGateButtonEffect
{
    protected override bool ArePreconditionsSatisfied() => NetworkReachabilityDialog.EvaluateConnectivity(null, null);
    protected override void OnAgeGateSuccess() => Ratings.RateThisAppManager.Instance.HandleRateItPressed();
}
