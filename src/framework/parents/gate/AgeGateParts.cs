using System.Globalization;
using Engine.Canvases;
using Vorel.AgeGates.Challenges;
using Vorel.UI;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;

namespace Vorel.AgeGates.UI;

public interface IAgeGateKeypad
{
    Action<string, string>? ButtonReleased { get; set; }             // the value, and how it was written on the key
    Action? OkButtonReleased { get; set; }
    Action? ResetInputButtonReleased { get; set; }
    bool IsInteractable { get; set; }
    bool EnableOkButton { get; set; }
    bool EnableResetInputButton { get; set; }
}

public interface IAgeGateLabels
{
    string ChallengePrompt { get; set; }
    string Title { get; set; }
    string TopTitle { get; set; }
    string MiddleTitle { get; set; }
    string BottomTitle { get; set; }
    string UserInput { get; set; }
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
        if (_okButton != null) _okButton.Interactable = flag;
        if (_resetInputButton != null) _resetInputButton.Interactable = flag;
    }

    protected override void OnEnabled()
    {
        foreach (var button in _buttons) if (button != null) button.Released += OnButtonReleased;
        if (_okButton != null) _okButton.Released += OnOkButtonReleased;
        if (_resetInputButton != null) _resetInputButton.Released += OnResetInputButtonReleased;
    }

    protected override void OnDisabled()
    {
        foreach (var button in _buttons) if (button != null) button.Released -= OnButtonReleased;
        if (_okButton != null) _okButton.Released -= OnOkButtonReleased;
        if (_resetInputButton != null) _resetInputButton.Released -= OnResetInputButtonReleased;
    }

    public void OnButtonReleased(IVUIButton button)
    {
        string label = (button as VUIButton)?.Text?.Value ?? "";
        if (button is AgeGateKeypadButton key) _buttonReleased?.Invoke(key.ButtonNumber.ToString(CultureInfo.InvariantCulture), label);
        else _buttonReleased?.Invoke(label, "");
    }

    public void OnOkButtonReleased(IVUIButton button) => OkButtonReleased?.Invoke();
    public void OnResetInputButtonReleased(IVUIButton button) => ResetInputButtonReleased?.Invoke();

    /// As if it was tapped.
    public void PressButton(int buttonId)
    {
        if ((uint)buttonId < (uint)_buttons.Count && _buttons[buttonId] is { Exists: true } button) TapSystem.Current?.Press(button);
    }
}

/// A digit.
public class AgeGateKeypadButton : VUIButton
{
    [Stored] public int _buttonNumber;
    public int ButtonNumber => _buttonNumber;
}

/// The panel's texts: an empty one is hidden.
public class AgeGateLabels : Component, IAgeGateLabels
{
    [Stored] public VUIText? _challengePromptText, _titleText, _topTitleText, _middleTitleText, _bottomTitleText, _userInputText;

    public VUIText? TitleText => _titleText;
    public VUIText? TopTitleText => _topTitleText;
    public string ChallengePrompt { get => Read(_challengePromptText); set => Write(_challengePromptText, value); }
    public string Title { get => Read(_titleText); set => Write(_titleText, value); }
    public string TopTitle { get => Read(_topTitleText); set => Write(_topTitleText, value); }
    public string MiddleTitle { get => Read(_middleTitleText); set => Write(_middleTitleText, value); }
    public string BottomTitle { get => Read(_bottomTitleText); set => Write(_bottomTitleText, value); }
    public string UserInput { get => Read(_userInputText); set => Write(_userInputText, value); }

    static string Read(VUIText? text) => text == null ? "" : text.Value;

    static void Write(VUIText? text, string value)
    {
        if (text == null) return;
        text.Node.Active = !string.IsNullOrEmpty(value);
        text.SetValue(value);
    }
}

public class ExitGateTitleText : Component
{
    [Stored] public Words? _firstPartText, _appName, _middlePart, _endPart;

    public void SetText(string firstPart, string appName, string middlePart, string endPart)
    {
        foreach (var (words, text) in ((Words?, string)[])[(_firstPartText, firstPart.Replace("[APP_NAME]", appName)), (_appName, appName), (_middlePart, middlePart), (_endPart, endPart)])
            if (words != null) words.Text = text;
    }
}

public class ExitGateShirtGraphic : Component
{
    public const float DefaultAlpha = 1;

    [Stored] public VUIImage? _targetImage;

    public void SetSprite(Texture? texture)
    {
        if (_targetImage != null) _targetImage.SetTexture(texture);
        SetAlpha(DefaultAlpha);
    }

    public void SetAlpha(float alpha) { if (_targetImage != null) _targetImage.Color = _targetImage.Color with { A = alpha }; }
}

/// A black key turns grey while it is pressed.
public class PressedButtonEffect : VUIButtonEffect
{
    static readonly Color black = new(0, 0, 0);

    [Stored] public VUIImage? VUIImage;
    [Stored] public Color32 HighlightedColor = new(53, 53, 53);
    Color _previousColor = new(1, 1, 1);

    public override void OnButtonPressed(IVUIButton button)
    {
        if (VUIImage == null || !VUIImage.Color.Same(black)) return;
        _previousColor = black;
        VUIImage.Color = HighlightedColor;
    }

    public override void OnButtonReleased(IVUIButton button) => Restore();
    public override void OnButtonDeselected(IVUIButton button) => Restore();

    void Restore() { if (VUIImage != null && _previousColor.Same(black)) VUIImage.Color = black; }
}

/// Trembles in a small circle while it is selected.
public class ShakeButtonEffect : VUIButtonEffect
{
    [Stored] public float HorizontalShakeDistance = 2, HorizontalShakeMultiplier = 15, VerticalShakeDistance = 2, VerticalShakeMultiplier = 15;
    [Stored] public System.Numerics.Vector3 InitialPosition, CurrentPosition;
    [Stored] public float HorizontalShakeTimer, VerticalShakeTimer;
    bool _shakeEnabled;

    protected override void OnCreated()
    {
        base.OnCreated();
        Enabled = false;
    }

    public override void OnButtonSelected(IVUIButton button) => _shakeEnabled = true;
    public override void OnButtonDeselected(IVUIButton button) => Shake(false);

    public void Shake(bool enable)
    {
        _shakeEnabled = enable;
        if (enable) return;
        HorizontalShakeTimer = VerticalShakeTimer = 0;
        Node.LocalPosition = InitialPosition;
    }

    protected override void OnFrame()
    {
        if (!_shakeEnabled) return;
        HorizontalShakeTimer = (HorizontalShakeTimer + Time.Delta * HorizontalShakeMultiplier) % MathF.Tau;
        VerticalShakeTimer = (VerticalShakeTimer + Time.Delta * VerticalShakeMultiplier) % MathF.Tau;
        Node.LocalPosition = CurrentPosition = InitialPosition + new System.Numerics.Vector3(MathF.Cos(HorizontalShakeTimer) * HorizontalShakeDistance, MathF.Sin(VerticalShakeTimer) * VerticalShakeDistance, 0);
    }
}

/// Up from the top row of the keys lies the close button.
public class AgeGateNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup?[] _navigationGroups = [];
    [Stored] public Choice? _closeButton;

    public override void UpdateNavigationLinks()
    {
        foreach (var group in _navigationGroups)
        {
            if (group == null || !group.Node.ActiveInTree) continue;
            group.UpdateNavigationLinks();
            if (_closeButton == null) continue;
            SetCloseButtonNavigation(group);
            foreach (var it in group.Selectables)
            {
                if (it == null || it.Links.Up != null) continue;
                it.Links = it.Links.Clone();
                it.Links.Up = _closeButton;
            }
        }
    }

    void SetCloseButtonNavigation(NavigationGroup group)
    {
        var links = _closeButton!.Links.Clone();
        (links.IsAutomatic, links.IsNone, links.Down) = (false, false, _closeButton.FindNearestSelectable(group.Selectables));
        _closeButton.Links = links;
    }
}

/// Shows developers the answer, once they switch it on.
public class ChallengePromptDebugUI : Component
{
    [Stored] public VUIText? _text;

    protected override void OnCreated() => Node.Active = false;

    public void SetDebugDisplay(AgeGateChallenge? challenge)
    {
        if (!Node.ActiveInTree) return;
        if (challenge is not IAnswerableChallenge { Answer: { } answer }) Node.Active = false;
        else if (answer != "" && _text != null) _text.SetValue(answer);
    }
}

public class AgeGateEventSystemInitializer : Component
{
    [Stored] public TapSystem? _eventSystem;
    [Stored] public Choice? _defaultFirstSelected, _shapeGateFirstSelected;

    public void Initialize(AgeGateChallengeType challengeType)
    {
        if (_eventSystem == null) return;
        _eventSystem.First = challengeType == AgeGateChallengeType.Shape ? _shapeGateFirstSelected : _defaultFirstSelected;
        if (_eventSystem.First != null) _eventSystem.Selected = _eventSystem.First;
    }
}
