using Vorel.AgeGates;
using Vorel.Analytics;
using Vorel.Flow;
using Vorel.Legal.UI;
using Vorel.UI;
using Vorel.UI.Views.Dialogs;
using Vorel.WebViews;

/// What is counted about the notice.
public static class LegalPopupTelemetry
{
    public static class Events
    {
        public const string PopupShown = "LegalPopup.PopupShown", LinkPressed = "LegalPopup.LinkPressed", ConfirmPressed = "LegalPopup.ConfirmPressed";
    }

    public static void LogEvent(string name, Dictionary<string, string>? parameters) => VorelTelemetry.LogEvent(name, parameters);
}

namespace Vorel.Legal.Views
{
    /// The notice itself, with a row for each link.
    public class LegalPromptView : DialogPromptView
    {
        public const string ConfigKey = "LEGAL_CONFIG", CloseAction = "CLOSE_LEGAL_PROMPT";

        [Stored] public Node? _linkParent, _linkAnchor, _linkPrefab;
        [Stored] public VUIImage? _esrbLogo;
        bool _handleMultiTouchCachedValue;

        public override void OnViewLoaded(FlowParameters? parameters)
        {
            base.OnViewLoaded(parameters);
            if (GetParameter(ConfigKey) is LegalPopupConfiguration notice)
            {
                SetupElements<LegalLink>(notice.Links, _linkParent, _linkAnchor, _linkPrefab);
                if (_esrbLogo != null) _esrbLogo.Node.Active = notice.EsrbLogo.Show;
            }
            _handleMultiTouchCachedValue = Input.IsMultiTouch;
        }

        public static void SetupElements<T>(IReadOnlyCollection<LegalPopupConfiguration.PopupItem> items, Node? parent, Node? anchor, Node? template) where T : class, ILegalPopupUIElement
        {
            if (items.Count == 0 && parent != null) parent.Active = false;
            if (template == null) return;
            foreach (var item in items)
            {
                var row = EngineObject.Copy(template, anchor);
                row.Active = true;
                row.Get<T>()?.Setup(item);
            }
        }

        public override void CloseView(FlowParameters? parameters)
        {
            base.CloseView(parameters);
            Input.IsMultiTouch = _handleMultiTouchCachedValue;
        }

        public override void OnCloseButtonReleased(IVUIButton button) => FlowManager.Instance.TriggerAction(CloseAction);
    }
}

namespace Vorel.Legal.UI
{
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
            if (_text != null) _text.LocalizationKey = item.TextKey;
            if (_buttonEffect != null) (_buttonEffect.URL, _buttonEffect.UseAgeGate) = (item.UrlMap.Url, item.UseAgeGate);
        }
    }

    /// Opens a page, behind the gate when asked.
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
}
