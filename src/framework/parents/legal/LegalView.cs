using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Legal.Views;

/// <summary>Launch step that shows the legal notice if it is due, then continues exactly once.</summary>
public class LegalView : View
{
    public const string NextActionKey = "NEXT_ACTION", ActionKey = "GO_TO_LEGAL_PROMPT";
    string? _actionKey;
    bool hasContinued;

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        hasContinued = false;
        if (LegalRequirementsManager.Configuration is { } settings) settings.Load();
        _actionKey = GetParameter(NextActionKey) as string;
        if (!LegalRequirementsManager.ShouldShowPopup())
        {
            OnClose();
            return;
        }
        var notice = LegalRequirementsManager.Configuration!;
        DialogBuilder dialog = new()
        {
            FlowAction = ActionKey, IsLocalized = true, TitleText = notice.TitleKey,
            MessageText = notice.MessageKey, IsCloseButtonActive = notice.ShowCloseButton,
            IsBackgroundButtonEnabled = false, ConfirmButtonText = "OK"
        };
        dialog.FlowParameters[LegalPromptView.ConfigKey] = notice;
        dialog.Closed += OnClose;
        dialog.Confirmed += OnConfirmed;
        LegalPopupTelemetry.LogEvent(LegalPopupTelemetry.Events.PopupShown, null);
        dialog.ShowDialog();
    }

    /// <summary>Confirming also closes the prompt, which would trigger the next action a second time.</summary>
    public void OnClose()
    {
        if (hasContinued || string.IsNullOrEmpty(_actionKey)) return;
        hasContinued = true;
        FlowManager.Instance.TriggerAction(_actionKey);
    }

    public void OnConfirmed()
    {
        LegalRequirementsManager.SaveLastShown();
        OnClose();
    }
}
