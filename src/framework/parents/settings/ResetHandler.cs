using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.Settings;

/// <summary>Lets the game attach its own actions to buttons of the settings.</summary>
public class SettingsFunctionHandler(params Action[] actions)
{
    Action? handlers = (Action?)Delegate.Combine(actions);

    public event Action? Actions { add => handlers += value; remove => handlers -= value; }
    public void InvokeActions() => handlers?.Invoke();

    public static void TriggerFlowAction(string? action, FlowParameters? parameters)
    {
        if (!string.IsNullOrEmpty(action)) FlowManager.Current?.TriggerAction(action, parameters);
    }
}

/// <summary>Asks for confirmation before everything is reset.</summary>
public class ResetHandler(params Action[] actions) : SettingsFunctionHandler(actions)
{
    public void ShowConfirmationPrompt()
    {
        DialogBuilder dialog = new()
        {
            IsLocalized = true, MessageText = "RESET_ALL_CONFIRM_MSG", ConfirmButtonText = "CONFIRM_BUTTON_MSG", CancelButtonText = "CANCEL_BUTTON_MSG"
        };
        dialog.Cancelled += DialogPromptView.CloseView;
        dialog.Confirmed += () =>
        {
            DialogPromptView.CloseView();
            InvokeActions();
        };
        dialog.ShowDialog();
    }
}
