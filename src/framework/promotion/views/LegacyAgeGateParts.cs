using Vorel.AgeGates.UI;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Vorel.AgeGates.Legacy.UI;

/// <summary>Keypad of the age gate built from the game's own buttons. A button's UIButtonID is the digit it types, and also its index in the list.</summary>
public sealed class LegacyAgeGateKeypad : SubjectObserver, IAgeGateKeypad
{
    List<UIButton?> buttons = [];
    bool isInteractable = true;

    public IReadOnlyList<UIButton?> Buttons { get => buttons; set => SetButtons(value); }
    public Action<string, string>? ButtonReleased { get; set; }
    public Action? OkButtonReleased { get; set; }
    public Action? ResetInputButtonReleased { get; set; }
    public bool EnableOkButton { get; set; }
    public bool EnableResetInputButton { get; set; }
    public bool IsInteractable { get => isInteractable; set => SetInteractable(value); }

    public void SetButtons(IReadOnlyList<UIButton?> value)
    {
        ObserveButtons(false);
        buttons = [.. value];
        ObserveButtons(true);
    }

    void ObserveButtons(bool isOn)
    {
        foreach (var it in buttons)
        {
            it?.UnregisterObserver(this);
            if (isOn) it?.RegisterObserver(this);
        }
    }

    protected override void OnEnabled() => ObserveButtons(true);
    protected override void OnDisabled() => ObserveButtons(false);

    public void SetInteractable(bool flag)
    {
        isInteractable = flag;
        foreach (var it in buttons) it?.SetEnabled(flag);
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is UIButton button && button.IsFired(subject, args)) ButtonReleased?.Invoke(button.UIButtonID.ToString(CultureInfo.InvariantCulture), "");
    }

    /// <summary>Simulates a complete tap.</summary>
    public void PressButton(int buttonId)
    {
        if (buttonId < 0 || buttonId >= buttons.Count || buttons[buttonId] is not { } button) return;
        button.OnButtonDown();
        button.OnButtonUp();
        button.OnButtonFire();
    }
}

public sealed class LegacyAgeGateLabels : Component, IAgeGateLabels
{
    public WorldText? ChallengePromptText { get; set; }
    public WorldText? TitleText { get; set; }
    public WorldText? UserInputText { get; set; }

    public string ChallengePrompt { get => Read(ChallengePromptText); set => Write(ChallengePromptText, value); }
    public string Title { get => Read(TitleText); set => Write(TitleText, value); }
    public string UserInput { get => Read(UserInputText); set => Write(UserInputText, value); }
    public string TopTitle { get => ""; set { } }                                       // not shown in this version
    public string MiddleTitle { get => ""; set { } }
    public string BottomTitle { get => ""; set { } }

    static string Read(WorldText? text) => text?.Text ?? "";

    static void Write(WorldText? text, string value)
    {
        if (text == null) return;
        text.Text = value;
        text.Node.Active = !string.IsNullOrEmpty(value);
    }
}

public sealed class LegacyAgeGateViewUi : Observer, IAgeGateViewUi
{
    bool showChallengeMessage = true, showCloseButton = true, showTitle = true, showLeaving = true, fullScreenClose = true;
    UIButton? closeButton, fullScreenCloseButton;

    public UIButton? CloseButton { get => closeButton; set => ReplaceButton(ref closeButton, value); }
    public UIButton? FullScreenCloseButton { get => fullScreenCloseButton; set => ReplaceButton(ref fullScreenCloseButton, value); }
    public Node? LeavingAppTextObject { get; set; }
    public Node? TitleTextObject { get; set; }
    public Node? ChallengeMessageObject { get; set; }
    public Action? CloseButtonAction { get; set; }

    public bool ShowChallengeMessage { get => showChallengeMessage; set => SetActive(ChallengeMessageObject, showChallengeMessage = value); }
    public bool ShowCloseButton { get => showCloseButton; set => SetActive(closeButton?.Node, showCloseButton = value); }
    public bool ShowTitle { get => showTitle; set => SetActive(TitleTextObject, showTitle = value); }
    public bool ShowLeavingAppDisclaimer { get => showLeaving; set => SetActive(LeavingAppTextObject, showLeaving = value); }
    public bool FullScreenCloseButtonEnabled { get => fullScreenClose; set => fullScreenCloseButton?.SetEnabled(fullScreenClose = value); }

    static void SetActive(Node? node, bool isOn) => node?.Active = isOn;

    void ReplaceButton(ref UIButton? button, UIButton? value)
    {
        button?.UnregisterObserver(this);
        button = value;
        if (IsLive) value?.RegisterObserver(this);
    }

    protected override void OnEnabled() => ObserveButtons(true);
    protected override void OnDisabled() => ObserveButtons(false);

    void ObserveButtons(bool isOn)
    {
        foreach (var it in (UIButton?[])[closeButton, fullScreenCloseButton])
        {
            it?.UnregisterObserver(this);
            if (isOn) it?.RegisterObserver(this);
        }
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is UIButton button && button.IsFired(subject, args)) OnCloseButtonReleased();
    }

    public void OnCloseButtonReleased() => CloseButtonAction?.Invoke();
}
