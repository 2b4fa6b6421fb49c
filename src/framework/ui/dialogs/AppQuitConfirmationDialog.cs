using Vorel.Flow;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Asks before the back key leaves the game. Yes ends the game: whoever starts it again must not find it "open already".</summary>
public sealed class AppQuitConfirmationDialog : IConfirmationDialog
{
    const float Delay = 0.5f;

    public void Show()
    {
        DialogBuilder dialog = new()
        {
            IsLocalized = true, MessageText = "QUIT_CONFIRMATION_MESSAGE", ConfirmButtonText = "CONFIRM_BUTTON_MSG", CancelButtonText = "CANCEL_BUTTON_MSG"
        };
        dialog.Confirmed += Leave;
        dialog.Cancelled += DialogPromptView.CloseView;
        dialog.ShowDialog();
    }

    // The question stays until the end: a game that comes back for half a second looks as if it had crashed.
    static void Leave() => FlowManager.Current?.Run(End());

    static IEnumerator End()
    {
        yield return Wait.Seconds(Delay);
        if (FlowManager.Current is { IsBusy: false, CurrentView: DialogPromptView }) Host.Quit();          // else somebody would rather stay
    }
}
