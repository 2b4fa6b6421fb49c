using Vorel.Core;
using Vorel.Flow;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Networking;

namespace Vorel.UI.Views.Dialogs;

/// <summary>The view behind every question and notice: a title, a message and a row of buttons. Its content comes from the parameters of the action
/// that opened it. Its buttons do not close it: the caller decides.</summary>
public class DialogPromptView : VUIView
{
    public static new class FlowParameterKeys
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
    public const int PhoneTextSize = 50;
    const float MaxPhoneInches = 6, OfflineImageScale = 1.25f;

    [Stored] public VUIButton? _backgroundButton, _cancelButton, _closeButton, _confirmButton;
    [Stored] public VUIText? _message, _title;
    [Stored] public VUITextContent? _scrollableMessage;
    [Stored] public Node? _buttonsContainer, _messageContainer, _scrollableMessageContainer, _titleContainer, _overlay;

    /// <summary>Closes the dialog when the player returns from another view that was opened from here: the question is out of date.</summary>
    [Stored] public bool _shouldCloseOnFocusGain = true;

    Action? _cancelled, _closed, _confirmed, _opened;

    protected override void OnCreated()
    {
        SetEventSystemActive(_eventSystem, false);
        base.OnCreated();
        ClearAllText();
    }

    void ClearAllText()
    {
        SetText(_cancelButton, "", false);
        SetText(_confirmButton, "", false);
        SetText(_message, "", false);
        SetText(_title, "", false);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        bool isLocalized = IsLocalized(parameters);
        _cancelled += GetParameter(FlowParameterKeys.CancelledAction) as Action;
        _closed += GetParameter(FlowParameterKeys.ClosedAction) as Action;
        _confirmed = GetParameter(FlowParameterKeys.ConfirmedAction) as Action;
        _opened = GetParameter(FlowParameterKeys.OpenedAction) as Action;

        int textSize = GetParameterValue<int>(FlowParameterKeys.TextSizeOverride);
        if (textSize < 0) textSize = PhoneTextSize;
        LoadButtons(isLocalized, textSize);
        LoadContent(isLocalized, textSize);
        if (IsSet(FlowParameterKeys.IsInternetEnabled)) VorelInternetReachability.Instance.ReachabilityChanged += OnNetworkReachabilityChanged;
    }

    bool IsSet(string key) => GetParameter(key) is true;

    void LoadButtons(bool isLocalized, int textSize)
    {
        _backgroundButton?.Enabled = IsSet(FlowParameterKeys.IsBackgroundButtonEnabled);
        bool hasCancelButton = IsSet(FlowParameterKeys.IsCancelButtonEnabled), hasConfirmButton = IsSet(FlowParameterKeys.IsConfirmButtonEnabled);
        var dynamicButtons = GetParameter(FlowParameterKeys.DynamicButtons) as IReadOnlyCollection<KeyValuePair<string, Action>>;
        if (!hasCancelButton && !hasConfirmButton && dynamicButtons is not { Count: > 0 })
        {
            _buttonsContainer?.Active = false;
        }
        else
        {
            // cloned before the confirm button gets its own text
            foreach (var (text, action) in dynamicButtons ?? []) CreateButton(text, action, isLocalized);
            SetUpButton(_cancelButton, hasCancelButton, FlowParameterKeys.CancelText, OnCancelButtonReleased, isLocalized, textSize);
            SetUpButton(_confirmButton, hasConfirmButton, FlowParameterKeys.ConfirmText, OnConfirmButtonReleased, isLocalized, textSize);
        }
        SetButtonActive(_closeButton, IsSet(FlowParameterKeys.IsCloseButtonActive));
        Bind(_closeButton, OnCloseButtonReleased);
    }

    void SetUpButton(VUIButton? button, bool isShown, string textKey, Action<IVUIButton> onReleased, bool isLocalized, int textSize)
    {
        SetButtonActive(button, isShown);
        if (!isShown || button == null) return;
        string text = GetFlowParameterText(Parameters, textKey);
        if (text != "") SetText(button, text, isLocalized);
        LimitFontSize(button.Text, textSize);
        Bind(button, onReleased);
    }

    static void LimitFontSize(VUIText? text, int textSize) { if (text != null && !IsTablet()) text.MaxFontSize = textSize; }

    static void Bind(VUIButton? button, Action<IVUIButton> onReleased)
    {
        if (button == null) return;
        button.Released -= onReleased;
        button.Released += onReleased;
    }

    void CreateButton(string text, Action? action, bool isLocalized)
    {
        if (string.IsNullOrEmpty(text) || action == null || _confirmButton == null) return;
        var button = Copy(_confirmButton, _confirmButton.Node.Parent);
        button.Node.Name = $"{text}Button";
        button.Released += _ => action();
        SetText(button, text, isLocalized);
    }

    void LoadContent(bool isLocalized, int textSize)
    {
        SetUpText(_message, _messageContainer, FlowParameterKeys.Message, isLocalized, textSize);
        string scrollableMessage = GetFlowParameterText(Parameters, FlowParameterKeys.ScrollableMessage);
        _scrollableMessageContainer?.Active = scrollableMessage != "";
        _scrollableMessage?.Value = scrollableMessage != "" && isLocalized ? GetLocalizedText(scrollableMessage, null) : scrollableMessage;
        SetUpText(_title, _titleContainer, FlowParameterKeys.Title, isLocalized, textSize);

        if (_messageContainer != null && GetParameter(FlowParameterKeys.DynamicContent) is IEnumerable<Node> content)
            foreach (var node in content)
            {
                if (node == null) continue;
                _messageContainer.Active = true;
                node.SetParent(_messageContainer, keepWorld: false);
                node.SetLayer(_messageContainer.Layer, includeChildren: true);
                ApplyStyle(Style, node.FindAll<IVUIStylable<VUIStyleResource>>());
            }
        _overlay?.Active = IsSet(FlowParameterKeys.IsOverlayEnabled);
    }

    void SetUpText(VUIText? label, Node? container, string key, bool isLocalized, int textSize)
    {
        string text = GetFlowParameterText(Parameters, key);
        container?.Active = text != "";
        SetText(label, text, isLocalized && text != "");
        if (text != "") LimitFontSize(label, textSize);
    }

    void OnNetworkReachabilityChanged(bool isInternetReachable)
    {
        string text = GetFlowParameterText(Parameters, FlowParameterKeys.Message);
        if (text != "" && IsLocalized(Parameters)) text = GetLocalizedText(text, "") ?? "";
        if (!isInternetReachable) text = $"{GetLocalizedText(NoInternetPopupMsgKey, "")}\n\n{text}";
        if (_messageContainer != null && text != "") _messageContainer.Active = true;
        SetText(_message, text, false);
        if (_confirmButton != null && GetFlowParameterText(Parameters, FlowParameterKeys.ConfirmText) != "")
            _confirmButton.SetInteractable(isInternetReachable);
        if (_closeButton != null && IsSet(FlowParameterKeys.IsCloseButtonActive) && _closeButton.StateGraphic is { } graphic)
            graphic.Node.LocalScale = isInternetReachable ? new(1) : new(OfflineImageScale, OfflineImageScale, 1);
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
        // cleaned up first, because base.OnViewClosed may start the next transition
        var closed = _closed;
        _closed = null;
        VorelInternetReachability.Current?.ReachabilityChanged -= OnNetworkReachabilityChanged;
        base.OnViewClosed();
        closed?.Invoke();
    }

    void OnCancelButtonReleased(IVUIButton button) => _cancelled?.Invoke();
    void OnConfirmButtonReleased(IVUIButton button) => _confirmed?.Invoke();
    public virtual void OnCloseButtonReleased(IVUIButton button) => FlowManager.Instance.TriggerAction(FlowActions.Close);

    public static void CloseView() => FlowManager.Current?.TriggerAction(FlowActions.Close);

    public static bool IsTablet() => CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { PhysicalSize: > MaxPhoneInches };

    /// <summary>Texts in data files contain line breaks as "\n" in two characters.</summary>
    public static string GetFlowParameterText(FlowParameters? parameters, string key) =>
        parameters?.GetValueOrDefault(key) is string text ? text.Replace("\\n", "\n") : "";

    public static string? GetLocalizedText(string key, string? defaultValue) => VUIText.GetLocalizedText(key, defaultValue);
    public static bool IsLocalized(FlowParameters? parameters) => parameters?.GetValueOrDefault(FlowParameterKeys.IsLocalized) is true;

    public static void SetText(VUIButton? button, string? value, bool isLocalizationKey) =>
        SetText(button?.Text, value, isLocalizationKey);

    public static void SetText(VUIText? text, string? value, bool isLocalizationKey)
    {
        if (text == null || value == null) return;
        if (isLocalizationKey) text.SetLocalizationKey(value);
        else text.SetValue(value);
    }

    public static void SetButtonActive(VUIButton? button, bool isActive) { if (button != null) button.Node.Active = isActive; }

    public static void ApplyStyle(VUIStyleResource? style, IEnumerable<IVUIStylable<VUIStyleResource>> stylables)
    {
        foreach (var it in stylables) it.Style = style;
    }
}
