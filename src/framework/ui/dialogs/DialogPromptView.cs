using System.Numerics;
using Vorel.Flow;
using Vorel.Networking;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Vorel.UI.Views.Dialogs;

/// The prompt behind every question and notice: title, message, a row of buttons. What it shows comes with the action that opened it.
public class DialogPromptView : View
{
    public static class FlowParameterKeys
    {
        public const string Style = "STYLE", DynamicButtons = "DYNAMIC_BUTTONS", DynamicContent = "DYNAMIC_CONTENT",
            IsBackgroundButtonEnabled = "IS_BACKGROUND_BUTTON_ENABLED", IsOverlayEnabled = "IS_OVERLAY_ENABLED", IsLocalized = "IS_LOCALIZED",
            IsCloseButtonActive = "IS_CLOSE_BUTTON_ACTIVE", IsInternetEnabled = "IS_INTERNET_ENABLED",
            IsConfirmButtonEnabled = "IS_CONFIRM_BUTTON_ENABLED", IsCancelButtonEnabled = "IS_CANCEL_BUTTON_ENABLED",
            CancelledAction = "CANCELLED_ACTION", ClosedAction = "CLOSED_ACTION", ConfirmedAction = "CONFIRMED_ACTION", OpenedAction = "OPENED_ACTION",
            CancelText = "NO_BUTTON", ConfirmText = "YES_BUTTON", Message = "MESSAGE", ScrollableMessage = "SCROLLABLE_MESSAGE", Title = "TITLE",
            TextSizeOverride = "TEXT_SIZE_OVERRIDE";
    }

    public static class FlowActions
    {
        public const string Close = "CLOSE";
    }

    public const string NoInternetPopupMsgKey = "NO_INTERNET_POPUP_MSG";

    [Stored] public UIButton? _backgroundButton, _cancelButton, _closeButton, _confirmButton;
    [Stored] public BoundedText? _message, _title;
    [Stored] public Node? _buttonsContainer, _messageContainer, _titleContainer, _overlay;

    /// Another screen was opened from here, and the player is back: the question is out of date.
    [Stored] public bool _shouldCloseOnFocusGain = true;

    /// From the middle of one button to that of the next.
    [Stored] public float ButtonDistance = 280;

    /// Of the whole row: more buttons become smaller.
    [Stored] public float RowWidth = 580;

    Action? _cancelled, _closed, _confirmed, _opened;
    bool isLocalized;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        isLocalized = Is(FlowParameterKeys.IsLocalized);
        _cancelled += GetParameter(FlowParameterKeys.CancelledAction) as Action;
        _closed += GetParameter(FlowParameterKeys.ClosedAction) as Action;
        _confirmed = GetParameter(FlowParameterKeys.ConfirmedAction) as Action;
        _opened = GetParameter(FlowParameterKeys.OpenedAction) as Action;

        LoadButtons();
        string message = Text(FlowParameterKeys.Message), more = Text(FlowParameterKeys.ScrollableMessage);
        Write(_message, _messageContainer, message == "" || more == "" ? message + more : $"{message}\n{more}");
        string title = Text(FlowParameterKeys.Title);
        Write(_title, _titleContainer, title);
        // without a title the message takes the middle of both places
        if (title == "" && _title != null && _message != null)
            _message.Node.LocalPosition = Vector3.Lerp(_message.Node.LocalPosition, _title.Node.LocalPosition, 0.5f);
        TakeContent();
        if (_overlay != null) _overlay.Active = Is(FlowParameterKeys.IsOverlayEnabled);
        if (Is(FlowParameterKeys.IsInternetEnabled)) VorelInternetReachability.Instance.ReachabilityChanged += OnNetworkReachabilityChanged;
    }

    bool Is(string key) => GetParameter(key) is true;

    /// Texts of the data write a line break as backslash and n.
    string Text(string key)
    {
        string text = GetParameter(key) is string given ? given.Replace("\\n", "\n") : "";
        return isLocalized && text != "" ? LocalizedTextUtility.GetLocalizedText(text, text) : text;
    }

    static void Write(BoundedText? label, Node? container, string text)
    {
        if (container != null) container.Active = text != "";
        if (label != null) label.UpdateText(text);
    }

    void LoadButtons()
    {
        if (_backgroundButton != null)
        {
            _backgroundButton.SetEnabled(Is(FlowParameterKeys.IsBackgroundButtonEnabled));
            _backgroundButton.ButtonFiredResponse += OnCloseButtonReleased;
        }
        // copied before the confirm button gets its own words
        List<UIButton> row = [];
        var more = GetParameter(FlowParameterKeys.DynamicButtons) as IEnumerable<KeyValuePair<string, Action>> ?? [];
        foreach (var (text, action) in more)
            if (CreateButton(text, action) is { } button) row.Add(button);
        if (Prepare(_confirmButton, FlowParameterKeys.IsConfirmButtonEnabled, FlowParameterKeys.ConfirmText)) row.Insert(0, _confirmButton!);
        if (Prepare(_cancelButton, FlowParameterKeys.IsCancelButtonEnabled, FlowParameterKeys.CancelText)) row.Insert(0, _cancelButton!);

        if (_cancelButton != null) _cancelButton.ButtonFiredResponse += OnCancelButtonReleased;
        if (_confirmButton != null) _confirmButton.ButtonFiredResponse += OnConfirmButtonReleased;
        if (_buttonsContainer != null)
        {
            _buttonsContainer.Active = row.Count > 0;
            _buttonsContainer.LocalScale = new(Math.Min(1, RowWidth / (row.Count * ButtonDistance)));
        }
        for (int i = 0; i < row.Count; i++)
            row[i].Node.LocalPosition = row[i].Node.LocalPosition with { X = (i - (row.Count - 1) / 2f) * ButtonDistance };

        if (_closeButton == null) return;
        _closeButton.Node.Active = Is(FlowParameterKeys.IsCloseButtonActive);
        _closeButton.ButtonFiredResponse += OnCloseButtonReleased;
    }

    bool Prepare(UIButton? button, string flagKey, string textKey)
    {
        if (button == null) return false;
        button.Node.Active = Is(flagKey);
        SetLabel(button, Text(textKey));
        return Is(flagKey);
    }

    UIButton? CreateButton(string text, Action? action)
    {
        if (text == "" || action == null || _confirmButton == null) return null;
        var button = EngineObject.Copy(_confirmButton, _confirmButton.Node.Parent);
        button.Node.Name = $"{text}Button";
        button.Node.Active = true;
        button.ButtonFiredResponse += () => action();
        SetLabel(button, isLocalized ? LocalizedTextUtility.GetLocalizedText(text, text) : text);
        return button;
    }

    static void SetLabel(UIButton button, string text) => button.Node.Find<BoundedText>(inactive: true)?.UpdateText(text);

    void TakeContent()
    {
        if (_messageContainer == null || GetParameter(FlowParameterKeys.DynamicContent) is not IEnumerable<Node> content) return;
        foreach (var it in content)
        {
            if (it == null) continue;
            _messageContainer.Active = true;
            it.SetParent(_messageContainer, keepWorld: false);
        }
    }

    void OnNetworkReachabilityChanged(bool isInternetReachable)
    {
        string text = Text(FlowParameterKeys.Message);
        if (!isInternetReachable) text = $"{LocalizedTextUtility.GetLocalizedText(NoInternetPopupMsgKey, "")}\n\n{text}";
        Write(_message, _messageContainer, text);
        if (_confirmButton != null && Text(FlowParameterKeys.ConfirmText) != "") _confirmButton.SetEnabled(isInternetReachable);
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        _opened?.Invoke();
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (_shouldCloseOnFocusGain && FlowManager.Instance.LastActiveViewKey != FromViewKey) CloseView();
    }

    protected override void OnViewClosed()
    {
        // before the next change begins: the callbacks may belong to what is closed with it
        var closed = _closed;
        _closed = null;
        if (!VorelInternetReachability.IsInstanceNull) VorelInternetReachability.Instance.ReachabilityChanged -= OnNetworkReachabilityChanged;
        base.OnViewClosed();
        closed?.Invoke();
    }

    void OnCancelButtonReleased() => _cancelled?.Invoke();
    void OnConfirmButtonReleased() => _confirmed?.Invoke();
    protected virtual void OnCloseButtonReleased() => CloseView();

    public static void CloseView()
    {
        if (!FlowManager.IsInstanceNull) FlowManager.Instance.TriggerAction(FlowActions.Close);
    }
}
