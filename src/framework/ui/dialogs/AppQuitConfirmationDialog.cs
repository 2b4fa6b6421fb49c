using System.Collections;
using Vorel.Flow;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Asks before the back key leaves the game. Yes puts the window away: the game waits where it was.</summary>
public sealed class AppQuitConfirmationDialog : IConfirmationDialog
{
    const float Delay = 0.5f;

    public void Show()
    {
        DialogBuilder dialog = new()
        {
            IsLocalized = true, MessageText = "QUIT_CONFIRMATION_MESSAGE", ConfirmButtonText = "CONFIRM_BUTTON_MSG", CancelButtonText = "CANCEL_BUTTON_MSG"
        };
        dialog.Confirmed += Suspend;
        dialog.Cancelled += DialogPromptView.CloseView;
        dialog.ShowDialog();
    }

    static void Suspend()
    {
        if (FlowManager.IsInstanceNull) return;
        DialogPromptView.CloseView();
        FlowManager.Instance.Run(Minimise());
    }

    static IEnumerator Minimise()
    {
        yield return Wait.Seconds(Delay);
        Host.Minimise();
    }
}
