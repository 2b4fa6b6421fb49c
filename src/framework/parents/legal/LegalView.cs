using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Legal.Views;

/// <summary>A step of the launch: shows the notice when it is due and goes on, once.</summary>
public class LegalView : View
{
    public const string NextActionKey = "NEXT_ACTION", ActionKey = "GO_TO_LEGAL_PROMPT";
    string? _actionKey;
    bool isOver;

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        isOver = false;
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

    /// <summary>Confirming also closes the prompt, which would lead on a second time.</summary>
    public void OnClose()
    {
        if (isOver || string.IsNullOrEmpty(_actionKey)) return;
        isOver = true;
        FlowManager.Instance.TriggerAction(_actionKey);
    }

    public void OnConfirmed()
    {
        LegalRequirementsManager.SaveLastShown();
        OnClose();
    }
}
