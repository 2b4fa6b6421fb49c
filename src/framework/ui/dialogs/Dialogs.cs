using System.Collections;
using Vorel.Flow;
using Vorel.Networking;

namespace Vorel.UI.Views.Dialogs
{
    /// Goes on when the internet can be reached, else says that it can't.
    public static class NetworkReachabilityDialog
    {
        public static bool EvaluateConnectivity(Action? onNetworkReachable, Action? onNetworkUnreachable)
        {
            if (IsNetworkReachable())
            {
                onNetworkReachable?.Invoke();
                return true;
            }
            ShowNetworkUnreachable(onNetworkUnreachable);
            return false;
        }

        public static bool IsNetworkReachable() => VorelInternetReachability.Instance.IsInternetReachable;

        public static void ShowNetworkUnreachable(Action? onClosed)
        {
            DialogBuilder dialog = new()
            {
                IsLocalized = true, TitleText = "NO_INTERNET2_POPUP_MSG", MessageText = "NO_INTERNET2_POPUP_MSG_2", ConfirmButtonText = "CONFIRM_BUTTON_MSG"
            };
            dialog.Confirmed += DialogPromptView.CloseView;
            dialog.Closed += onClosed;
            dialog.ShowDialog();
        }
    }

    /// Asks before the back key leaves the game. Yes puts the window away: the game waits where it was.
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
}

namespace Vorel.UI.Interop
{
    using Vorel.UI.Views.Dialogs;

    /// Lets messages from outside the game open a prompt: they are sent to the node that bears the listener's type name.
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
}
