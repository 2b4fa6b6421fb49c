using Vorel.Flow;
using Vorel.UI.Views.Dialogs;

namespace Vorel.UI.Interop;

/// <summary>Lets messages from outside the game open a dialog. They are sent to the node named after the listener's type.</summary>
public class NativeListener : Component
{
    public static class FlowActions
    {
        public const string Close = "CLOSE";
    }

    public static T RegisterListener<T>() where T : NativeListener, new() => new Node(typeof(T).Name).Add<T>();

    public void BuildDialogBox(string confirmationButtonText, string message)
    {
        DialogBuilder dialog = new() { IsLocalized = true, MessageText = message, ConfirmButtonText = confirmationButtonText };
        dialog.Confirmed += () => TriggerFlowAction(FlowActions.Close, null);
        dialog.ShowDialog();
    }

    public static void TriggerFlowAction(string action, FlowParameters? parameters) => FlowManager.Instance.TriggerAction(action, parameters);
}
