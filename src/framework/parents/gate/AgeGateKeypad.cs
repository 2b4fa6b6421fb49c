using Engine.Canvases;
using Vorel.UI;

namespace Vorel.AgeGates.UI;

public interface IAgeGateKeypad
{
    Action<string, string>? ButtonReleased { get; set; }             // the value, and the label on the key
    Action? OkButtonReleased { get; set; }
    Action? ResetInputButtonReleased { get; set; }
    bool IsInteractable { get; set; }
    bool EnableOkButton { get; set; }
    bool EnableResetInputButton { get; set; }
}

public class AgeGateKeypad : Component, IAgeGateKeypad
{
    [Stored] public List<VUIButton> _buttons = [];
    [Stored] public List<VUIText> _buttonDigitTexts = [];
    [Stored] public VUIButton? _resetInputButton, _okButton;
    Action<string, string>? _buttonReleased;
    bool _isInteractable = true, _enableResetInputButton, _enableOkButton;

    public IReadOnlyList<VUIButton> Buttons => _buttons;
    public IReadOnlyList<VUIText> ButtonDigitTexts => _buttonDigitTexts;
    public Action<string, string>? ButtonReleased { get => _buttonReleased; set => _buttonReleased = value; }
    public Action? OkButtonReleased { get; set; }
    public Action? ResetInputButtonReleased { get; set; }
    public bool IsInteractable { get => _isInteractable; set => SetInteractable(value); }
    public bool EnableOkButton { get => _enableOkButton; set => Show(_okButton, _enableOkButton = value); }
    public bool EnableResetInputButton { get => _enableResetInputButton; set => Show(_resetInputButton, _enableResetInputButton = value); }

    static void Show(VUIButton? button, bool isShown) { if (button != null) button.Node.Active = isShown; }

    public void SetInteractable(bool flag)
    {
        _isInteractable = flag;
        foreach (var button in _buttons) if (button != null) button.Interactable = flag;
        _okButton?.Interactable = flag;
        _resetInputButton?.Interactable = flag;
    }

    protected override void OnEnabled()
    {
        foreach (var button in _buttons) if (button != null) button.Released += OnButtonReleased;
        _okButton?.Released += OnOkButtonReleased;
        _resetInputButton?.Released += OnResetInputButtonReleased;
    }

    protected override void OnDisabled()
    {
        foreach (var button in _buttons) if (button != null) button.Released -= OnButtonReleased;
        _okButton?.Released -= OnOkButtonReleased;
        _resetInputButton?.Released -= OnResetInputButtonReleased;
    }

    // Digits can also be typed on a keyboard.
    protected override void OnFrame()
    {
        if (!_isInteractable) return;
        foreach (var button in _buttons)
            if (button is AgeGateKeypadButton { ButtonNumber: >= 0 and <= 9, IsLive: true } key && Input.JustPressed(Keys.Digit0 + key.ButtonNumber))
                OnButtonReleased(key);
    }

    public void OnButtonReleased(IVUIButton button)
    {
        string label = (button as VUIButton)?.Text?.Value ?? "";
        if (button is AgeGateKeypadButton key) _buttonReleased?.Invoke(key.ButtonNumber.ToString(CultureInfo.InvariantCulture), label);
        else _buttonReleased?.Invoke(label, "");
    }

    public void OnOkButtonReleased(IVUIButton button) => OkButtonReleased?.Invoke();
    public void OnResetInputButtonReleased(IVUIButton button) => ResetInputButtonReleased?.Invoke();

    /// <summary>Acts as if the button had been tapped.</summary>
    public void PressButton(int buttonId)
    {
        if ((uint)buttonId < (uint)_buttons.Count && _buttons[buttonId] is { Exists: true } button) InputDispatcher.Current?.Press(button);
    }
}

/// <summary>A key for one digit.</summary>
public class AgeGateKeypadButton : VUIButton
{
    [Stored] public int _buttonNumber;
    public int ButtonNumber => _buttonNumber;
}
