using Vorel.Flow;
using Vorel.Legal.UI;
using Vorel.UI;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Legal.Views;

/// <summary>The legal notice, with one row per link.</summary>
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
            _esrbLogo?.Node.Active = notice.EsrbLogo.Show;
        }
        _handleMultiTouchCachedValue = Input.IsMultiTouch;
    }

    public static void SetupElements<T>(IReadOnlyCollection<LegalPopupConfiguration.PopupItem> items,
        Node? parent, Node? anchor, Node? template) where T : class, ILegalPopupUIElement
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
