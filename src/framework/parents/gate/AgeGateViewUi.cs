using Engine.Canvases;
using Vorel.Audio;
using Vorel.UI;

namespace Vorel.AgeGates.UI;

/// <summary>The panel of the age gate. Each challenge type shows different parts; parts that a scene leaves out are skipped.</summary>
public class AgeGateViewUi : Component, IAgeGateViewUi, IVUIStylable<VUIStyleResource>
{
    const float PunchDistance = 30, PunchTime = 0.7f, PunchElasticity = 0.3f;

    [Stored] public VUIButton? _closeButton, _fullScreenCloseButton, _exitGateBackButton;
    [Stored] public bool _showLeavingAppDisclaimer = true, _showCloseButton = true, _showChallengeMessage = true, _showTitle = true,
        _fullScreenCloseButtonEnabled = true;
    [Stored] public Node? _challengeMessage, _titleText, _challengePromptText, _userInputField, _keypadNumbers, _keypadShapes, _keypadTShirt, _inputLayout,
        _exitGateContent, _exitGateESRBLogo;
    [Stored] public VUIImage? _topSectionBackground, _appImage, _titleBackground, _exitGateAppImage;
    [Stored] public VUIGrayscaleImage? _backgroundGrayscaleImage, _keypadBackground;
    [Stored] public Node? _closeButtonGraphic, _background;
    [Stored] public StackLayout? _verticalLayout, _rightTextVerticalLayout;
    [Stored] public AgeGateKeypad? _keypad;
    [Stored] public AgeGateLabels? _labels;
    [Stored] public ChallengePromptDebugUI? _debugPromptText;
    [Stored] public ExitGateTitleText? _exitGateTitleText;
    [Stored] public VUIText? _leavingAppDisclaimerText;
    [Stored] public Sound? _exitGateFailSFX;
    Action? _closeButtonAction;
    List<(Node node, bool isActive)>? initialStates;
    (Vector2 min, Vector2 max) anchors;

    public VUIStyleResource? Style { set { if (value != null) StyleColor = value.GrayscaleColors.BaseColor; } }
    public Color StyleColor { get; private set; } = new(1, 1, 1);

    public Node? CloseButtonGraphic => _closeButtonGraphic;
    public VUIText? LeavingAppDisclaimerText => _leavingAppDisclaimerText;
    public ExitGateTitleText? ExitGateTitle => _exitGateTitleText;
    public Node? ChallengePromptText => _challengePromptText;
    public ChallengePromptDebugUI? DebugPromptText => _debugPromptText;
    public Node? UserInputField => _userInputField;
    public Node? KeypadNumbers => _keypadNumbers;
    public Node? KeypadShapes => _keypadShapes;
    public Node? KeypadTShirt => _keypadTShirt;
    public Node? ExitGateContent => _exitGateContent;
    public VUIGrayscaleImage? KeypadBackground => _keypadBackground;
    public Node? Background => _background;
    public VUIGrayscaleImage? BackgroundGrayscaleImage => _backgroundGrayscaleImage;
    public StackLayout? VerticalLayout => _verticalLayout;
    public StackLayout? RightTextVerticalLayout => _rightTextVerticalLayout;
    public AgeGateKeypad? Keypad => _keypad;
    public AgeGateLabels? Labels => _labels;
    public Node? InputLayout => _inputLayout;
    public VUIImage? TopSectionBackground => _topSectionBackground;
    public VUIImage? AppImage => _appImage;
    public VUIImage? ExitGateAppImage => _exitGateAppImage;
    public VUIImage? TitleBackground => _titleBackground;

    public Action? CloseButtonAction { get => _closeButtonAction; set => _closeButtonAction = value; }
    public bool ShowChallengeMessage { get => _showChallengeMessage; set => Show(_challengeMessage, _showChallengeMessage = value); }
    public bool ShowCloseButton { get => _showCloseButton; set => Show(NodeOf(_closeButton), _showCloseButton = value); }
    public bool ShowTitle { get => _showTitle; set => Show(_titleText, _showTitle = value); }
    public bool ShowLeavingAppDisclaimer
    {
        get => _showLeavingAppDisclaimer;
        set => Show(NodeOf(_leavingAppDisclaimerText)?.Parent, _showLeavingAppDisclaimer = value);
    }

    public bool ShowExitGateESRBLogo { set => Show(_exitGateESRBLogo, value); }

    /// <summary>If disabled, its area still blocks touches for what is behind it.</summary>
    public bool FullScreenCloseButtonEnabled
    {
        get => _fullScreenCloseButtonEnabled;
        set
        {
            _fullScreenCloseButtonEnabled = value;
            _fullScreenCloseButton?.Enabled = value;
        }
    }

    protected override void OnEnabled()
    {
        foreach (var button in (VUIButton?[])[_closeButton, _exitGateBackButton, _fullScreenCloseButton])
            button?.Released += OnCloseButtonReleased;
    }

    protected override void OnDisabled()
    {
        foreach (var button in (VUIButton?[])[_closeButton, _exitGateBackButton, _fullScreenCloseButton])
            button?.Released -= OnCloseButtonReleased;
    }

    void OnCloseButtonReleased(IVUIButton button) => _closeButtonAction?.Invoke();

    public void DoFailFeedback()
    {
        // not the canvas itself, which is put back in front of its camera in each frame
        foreach (var part in (Node?[])[_background, NodeOf(_exitGateTitleText), NodeOf(_exitGateAppImage), _exitGateESRBLogo])
            if (part != null) Tween.Punch(part, new(PunchDistance, 0, 0), PunchTime, false, 10, PunchElasticity);
        if (_exitGateFailSFX != null) AudioManager.Instance.PlaySFX(_exitGateFailSFX);
    }

    static Node? NodeOf(Component? it) => it?.Node;
    public static void Show(Node? node, bool isShown) { if (node != null) node.Active = isShown; }
    public static void Enable(Component? part, bool isEnabled) { if (part != null) part.Enabled = isEnabled; }

    /// <summary>Shows one of the image keypads instead of the numbers and the input field.</summary>
    public void ShowOnly(Node? keypad)
    {
        foreach (var other in (Node?[])[_challengePromptText, _userInputField, _keypadNumbers, _inputLayout, _keypadShapes, _keypadTShirt]) Show(other, false);
        Enable(_topSectionBackground, false);
        Show(keypad, true);
    }

    /// <summary>Restores the original panel. The first call records it.</summary>
    public void Restore()
    {
        Node?[] parts =
        [
            _challengePromptText, _userInputField, _keypadNumbers, _inputLayout, _keypadShapes, _keypadTShirt, _exitGateContent,
            NodeOf(_backgroundGrayscaleImage),
            NodeOf(_appImage), NodeOf(_exitGateAppImage), NodeOf(_exitGateTitleText)
        ];
        var backgroundRect = _background?.Rect;
        if (initialStates == null)
        {
            initialStates = [.. parts.OfType<Node>().Where(it => it != null).Select(it => (it, it.Active))];
            if (backgroundRect != null) anchors = (backgroundRect.AnchorMin, backgroundRect.AnchorMax);
            return;
        }
        foreach (var (node, isActive) in initialStates) Show(node, isActive);
        if (backgroundRect != null) (backgroundRect.AnchorMin, backgroundRect.AnchorMax) = anchors;
        Enable(_topSectionBackground, true);
        Enable(_titleBackground, true);
        ShowCloseButton = _showCloseButton;
    }

    public void SetBackgroundHeight(float anchorMinY, float anchorMaxY)
    {
        if (_background == null || _background.Rect is not { } rect) return;
        (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { Y = anchorMinY }, rect.AnchorMax with { Y = anchorMaxY });
    }

    public List<VUIButton> ActiveButtons() => _keypad == null ? [] : [.. _keypad.Buttons.Where(it => it != null && it.Node.ActiveInTree)];

    public static void SetAppImage(VUIImage? target, Texture? image, Texture? mask)
    {
        if (target == null || image == null) return;
        target.SetTexture(image);
        if (mask != null && target.SharedMaterial != null) target.Material.Set("_SrcTex", mask);
        target.Node.Active = true;
    }
}
