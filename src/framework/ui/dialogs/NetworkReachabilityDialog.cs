using Vorel.Networking;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Continues if the internet is reachable, otherwise shows a notice.</summary>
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
            IsLocalized = true, TitleText = "NO_INTERNET2_POPUP_MSG", MessageText = "NO_INTERNET2_POPUP_MSG_2", ConfirmButtonText = "OK"
        };
        dialog.Confirmed += DialogPromptView.CloseView;
        dialog.Closed += onClosed;
        dialog.ShowDialog();
    }
}
