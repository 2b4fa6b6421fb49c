using Vorel.Flow;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Sets the content and the callbacks of a dialog. Fill it in, then call ShowDialog.</summary>
public class DialogBuilder
{
    public static class FlowActionKeys
    {
        public const string Close = "CLOSE";
    }

    readonly FlowParameters _flowParameters = [];
    readonly OrderedDictionary<string, Action> _dynamicButtons = [];
    readonly List<Node> _dynamicContent = [];

    public VUIStyleResource? Style { get; set; }
    public bool IsBackgroundButtonEnabled { get; set; } = true;
    public bool IsOverlayEnabled { get; set; } = true;

    /// <summary>Treats all texts as string table keys.</summary>
    public bool IsLocalized { get; set; }
    public string? CancelButtonText { get; set; }
    public string? ConfirmButtonText { get; set; }
    public string? FlowAction { get; set; } = "GO_TO_DIALOG_PROMPT";
    public string? MessageText { get; set; }
    public string? ScrollMessageText { get; set; }
    public string? TitleText { get; set; }
    public int TextSizeOverride { get; set; } = -1;
    public bool IsCloseButtonActive { get; set; } = true;
    public bool IsInternetEnabled { get; set; }

    /// <summary>Parameters set by the caller, which override those of the builder.</summary>
    public FlowParameters FlowParameters => _flowParameters;

    /// <summary>The dialog stays open until someone triggers "CLOSE", usually the handlers of Confirmed and Cancelled.</summary>
    public event Action? Cancelled, Closed, Confirmed, Opened;

    /// <summary>A message with a single button, which closes it.</summary>
    public static DialogBuilder CreateNotice(string? message)
    {
        DialogBuilder dialog = new() { MessageText = message, ConfirmButtonText = "OK" };
        dialog.Confirmed += DialogPromptView.CloseView;
        return dialog;
    }

    public void AddButton(string? text, Action? action)
    {
        if (!string.IsNullOrEmpty(text) && action != null) _dynamicButtons.TryAdd(text, action);
    }

    public void AddContent(Node? content)
    {
        if (content != null) _dynamicContent.Add(content);
    }

    public void ShowDialog()
    {
        if (!string.IsNullOrEmpty(FlowAction)) FlowManager.Current?.TriggerAction(FlowAction, CreateFlowParameters());
    }

    public FlowParameters CreateFlowParameters()
    {
        FlowParameters parameters = new()
        {
            [DialogPromptView.FlowParameterKeys.Style] = Style,
            [DialogPromptView.FlowParameterKeys.DynamicButtons] = _dynamicButtons,
            [DialogPromptView.FlowParameterKeys.DynamicContent] = _dynamicContent,
            [DialogPromptView.FlowParameterKeys.IsBackgroundButtonEnabled] = IsBackgroundButtonEnabled,
            [DialogPromptView.FlowParameterKeys.IsOverlayEnabled] = IsOverlayEnabled,
            [DialogPromptView.FlowParameterKeys.IsLocalized] = IsLocalized,
            [DialogPromptView.FlowParameterKeys.IsCloseButtonActive] = IsCloseButtonActive,
            [DialogPromptView.FlowParameterKeys.IsInternetEnabled] = IsInternetEnabled,
            [DialogPromptView.FlowParameterKeys.IsConfirmButtonEnabled] = Confirmed != null || !string.IsNullOrEmpty(ConfirmButtonText),
            [DialogPromptView.FlowParameterKeys.IsCancelButtonEnabled] = Cancelled != null || !string.IsNullOrEmpty(CancelButtonText),
            // methods, so that handlers added later are called, too
            [DialogPromptView.FlowParameterKeys.CancelledAction] = (Action)OnDialogCancelled,
            [DialogPromptView.FlowParameterKeys.ClosedAction] = (Action)OnDialogClosed,
            [DialogPromptView.FlowParameterKeys.ConfirmedAction] = (Action)OnDialogConfirmed,
            [DialogPromptView.FlowParameterKeys.OpenedAction] = (Action)OnDialogOpened,
            [DialogPromptView.FlowParameterKeys.CancelText] = CancelButtonText,
            [DialogPromptView.FlowParameterKeys.ConfirmText] = ConfirmButtonText,
            [DialogPromptView.FlowParameterKeys.Message] = MessageText,
            [DialogPromptView.FlowParameterKeys.ScrollableMessage] = ScrollMessageText,
            [DialogPromptView.FlowParameterKeys.Title] = TitleText,
            [DialogPromptView.FlowParameterKeys.TextSizeOverride] = TextSizeOverride
        };
        foreach (var (key, value) in _flowParameters) parameters[key] = value;
        return parameters;
    }

    void OnDialogCancelled() => Cancelled?.Invoke();
    void OnDialogClosed() => Closed?.Invoke();
    void OnDialogConfirmed() => Confirmed?.Invoke();
    void OnDialogOpened() => Opened?.Invoke();
}
