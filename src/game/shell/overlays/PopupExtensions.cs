using Velmora;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.Networking;
using Vorel.UI.Views.Dialogs;

namespace VelMora.Extensions;

/// <summary>Shows message boxes with a single call.</summary>
public static class PopupExtensions
{
    public static void ShowMessageBox(string? message, string? confirmText, string? cancelText, string? title, Action? confirmAction, Action? closeAction)
    {
        DialogBuilder dialog = new() { MessageText = message, TitleText = title, ConfirmButtonText = confirmText, CancelButtonText = cancelText };
        dialog.Confirmed += Close;
        dialog.Cancelled += Close;
        dialog.Closed += closeAction;
        dialog.Confirmed += confirmAction;
        dialog.ShowDialog();
    }

    static void Close() => FlowManager.Instance.TriggerAction(GameConstants.FLOW_CLOSE_ACTION_KEY);

    /// <summary>The action runs on confirm and again on close, so it must tolerate being called twice.</summary>
    public static void ShowNoWifiPopup(Action? action)
    {
        var dialog = DialogBuilder.CreateNotice(Text("NO_INTERNET_POPUP_MSG"));
        dialog.Closed += action;
        dialog.Confirmed += action;
        dialog.ShowDialog();
    }

    public static void ShowYesNoMessageBox(string? message) =>
        ShowMessageBox(message, Text("CONFIRM_BUTTON_MSG"), Text("CANCEL_BUTTON_MSG"), null, null, null);

    static string Text(string key) => CoreServices.Get<ILocalizationService>()?.GetText(key) ?? "";

    public static void TryTriggerAgeGate(string ageGateKey, FlowParameters? parameters = null, OnViewDisplayed? onViewDisplayed = null)
    {
        if (VorelInternetReachability.Instance.IsInternetReachable) FlowManager.Instance.TriggerAction(ageGateKey, parameters, onViewDisplayed);
        else ShowNoWifiPopup(null);
    }
}
