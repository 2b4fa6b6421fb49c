using Engine.Canvases;
using Vorel.AgeGates.Challenges;
using Vorel.Analytics;
using Vorel.Attributes;
using Vorel.Patterns.Singleton;
using Vorel.Saving;
using Vorel.UI;
using Timer = Vorel.Utilities.Timer;

namespace Vorel.AgeGates;

/// <summary>Asks for an age, with its own buttons to confirm and to clear.</summary>
public class MixedAudienceAgeGate : AgeGate
{
    public const string PassedMixedAudienceAgeGate = "PASSED_MIXED_AUDIENCE_AGE_GATE";
    const int MaxDigits = 3;

    [Stored] public VUIButton? _clearButton, _validateButton;
    [Stored] public VUIImage? _validateButtonImage;
    [Stored] public Sprite? _validatedCheckmarkSpriteUnpressed, _validatedCheckmarkSpritePressed;
    [Stored] public Color _validatedCheckmarkSpritePressedColor = new(1, 1, 1);
    Sprite? _checkmarkSpriteUnpressed, _checkmarkSpritePressed;
    Color _checkmarkSpriteUnPressedColor;
    Timer _validAgeTimer = new();
    bool _hasSucceededGate;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (_validateButton != null && _validateButtonImage != null)
        {
            _checkmarkSpriteUnpressed = _validateButtonImage.Sprite;
            _checkmarkSpritePressed = _validateButton.Sprites?.Pressed;
            _checkmarkSpriteUnPressedColor = _validateButtonImage.Color;
        }
        _validAgeTimer = new(Configuration?.AgeEnteredDelay ?? 0) { OnDone = SetValidateButtonActive };
    }

    /// <summary>Always asks for the age: three digits do not answer any other challenge.</summary>
    protected override AgeGateChallenge CreateChallenge(AgeGateChallengeType type) => base.CreateChallenge(AgeGateChallengeType.Age);

    protected override void RegisterDelegates()
    {
        base.RegisterDelegates();
        Keypad?.ButtonReleased += OnKeyboardRelease;
        _clearButton?.Released += OnClearButtonReleased;
        _validateButton?.Released += OnValidateButtonReleased;
    }

    protected override void UnregisterDelegates()
    {
        base.UnregisterDelegates();
        Keypad?.ButtonReleased -= OnKeyboardRelease;
        _clearButton?.Released -= OnClearButtonReleased;
        _validateButton?.Released -= OnValidateButtonReleased;
    }

    protected override void OnButtonReleased(string value, string localizedValue)
    {
        if (string.IsNullOrEmpty(value) || UserInput.Length >= MaxDigits) return;
        UserInput.Append(value);
        SetUserInputText(GetUserInput());
        if (UserInput.Length >= MaxDigits) LockKeypad();
    }

    public void OnKeyboardRelease(string value, string localizedValue)
    {
        if (Challenge == null || !Challenge.IsValidResponse(GetUserInput())) return;
        _validAgeTimer.Reset();
        if (UserInput.Length >= MaxDigits) SetValidateButtonActive();
        else _validAgeTimer.Start();
    }

    public void SetValidateButtonActive() =>
        SetButtonStyle(_validatedCheckmarkSpriteUnpressed, _validatedCheckmarkSpritePressed, _validatedCheckmarkSpritePressedColor);

    void SetValidateButtonInactive()
    {
        _validAgeTimer.Reset();
        SetButtonStyle(_checkmarkSpriteUnpressed, _checkmarkSpritePressed, _checkmarkSpriteUnPressedColor);
    }

    void SetButtonStyle(Sprite? sprite, Sprite? pressed, Color color)
    {
        if (_validateButton == null || _validateButtonImage == null) return;
        _validateButton.Sprites = new() { Normal = sprite, Pressed = pressed };
        _validateButtonImage.Sprite = sprite;
        _validateButtonImage.Color = color;
    }

    public void OnClearButtonReleased(IVUIButton button)
    {
        if (IsShowingResult) return;
        ClearUserInput();
        SetValidateButtonInactive();
        UnlockKeypad();
    }

    public void OnValidateButtonReleased(IVUIButton button) { if (!IsShowingResult) AttemptChallenge(GetUserInput()); }

    public override void Backspace()
    {
        base.Backspace();
        if (UserInput.Length < MaxDigits) UnlockKeypad();
        if (UserInput.Length == 0) SetValidateButtonInactive();
    }

    protected override void UpdateTimers()
    {
        base.UpdateTimers();
        _validAgeTimer.Update();
    }

    protected override void OnChallengeSucceeded()
    {
        // check first, because the result message replaces the input
        _hasSucceededGate = int.TryParse(GetUserInput(), out int age) && age > UserInfo.AdulthoodAge;
        base.OnChallengeSucceeded();
        SaveManager.Instance.Save(PassedMixedAudienceAgeGate, true);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        VorelTelemetry.LogEvent("AgeGate.UserType", new() { ["result"] = _hasSucceededGate.ToString() });
    }
}

/// <summary>A gate for those who know the access code, which is in the settings. Without a code nobody passes.</summary>
[ResourcePath("Security/AccessCodeAgeGate")]
public class AccessCodeAgeGate : ScriptableSingleton<AccessCodeAgeGate>
{
    [Stored] public string _accessCode = "";

    public static string AccessCode
    {
        get
        {
            if (Instance is { _accessCode.Length: > 0 } it) return it._accessCode;
            Log.Warning("The settings have no access code, so the gate cannot be passed");
            return "";
        }
    }

    public static void Show(Action? callback)
    {
        AgeGateBuilder? request = new() { ChallengeType = AgeGateChallengeType.AccessCode, ShowLeavingAgeGate = false };
        request.Succeeded += () =>
        {
            callback?.Invoke();
            request = null;
        };
        request.ShowAgeGate();
    }
}
