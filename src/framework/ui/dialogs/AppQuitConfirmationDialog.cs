using Vorel.Flow;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Asks for confirmation before the back key quits. "Yes" ends the process: a restart must not find the game still running.</summary>
public sealed class AppQuitConfirmationDialog : IConfirmationDialog
{
    const float Delay = 0.5f;

    public void Show()
    {
        DialogBuilder dialog = new()
        {
            IsLocalized = true, MessageText = "QUIT_CONFIRMATION_MESSAGE", ConfirmButtonText = "CONFIRM_BUTTON_MSG", CancelButtonText = "CANCEL_BUTTON_MSG"
        };
        dialog.Confirmed += Quit;
        dialog.Cancelled += DialogPromptView.CloseView;
        dialog.ShowDialog();
    }

    // Keeps the dialog open until the program quits: if the game reappeared for half a second, it would look like a crash.
    static void Quit() => FlowManager.Current?.Run(QuitAfterDelay());

    static IEnumerator QuitAfterDelay()
    {
        yield return Wait.Seconds(Delay);
        if (FlowManager.Current is { IsBusy: false, CurrentView: DialogPromptView }) Host.Quit();          // unless canceled during the delay
    }
}
