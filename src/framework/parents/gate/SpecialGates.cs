using Engine.Canvases;
using Vorel.AgeGates.Challenges;
using Vorel.Analytics;
using Vorel.Attributes;
using Vorel.Patterns.Singleton;
using Vorel.Saving;
using Vorel.UI;
using Timer = Vorel.Utilities.Timer;

namespace Vorel.AgeGates;

/// <summary>Asks for an age, with buttons of its own for "done" and "again".</summary>
public class MixedAudienceAgeGate : AgeGate
{
    public const string PassedMixedAudienceAgeGate = "PASSED_MIXED_AUDIENCE_AGE_GATE";
    const int MostDigits = 3;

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
            _checkmarkSpritePressed = _validateButton.Faces?.Pressed;
            _checkmarkSpriteUnPressedColor = _validateButtonImage.Color;
        }
        _validAgeTimer = new(Configuration?.AgeEnteredDelay ?? 0) { OnDone = SetValidateButtonActive };
    }

    /// <summary>Three digits are no answer to anything else.</summary>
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
        if (string.IsNullOrEmpty(value) || UserInput.Length >= MostDigits) return;
        UserInput.Append(value);
        SetUserInputText(GetUserInput());
        if (UserInput.Length >= MostDigits) LockKeypad();
    }

    public void OnKeyboardRelease(string value, string localizedValue)
    {
        if (Challenge == null || !Challenge.IsValidResponse(GetUserInput())) return;
        _validAgeTimer.Reset();
        if (UserInput.Length >= MostDigits) SetValidateButtonActive();
        else _validAgeTimer.Start();
    }

    public void SetValidateButtonActive() => Look(_validatedCheckmarkSpriteUnpressed, _validatedCheckmarkSpritePressed, _validatedCheckmarkSpritePressedColor);
    void SetValidateButtonInactive() => Look(_checkmarkSpriteUnpressed, _checkmarkSpritePressed, _checkmarkSpriteUnPressedColor);

    void Look(Sprite? sprite, Sprite? pressed, Color color)
    {
        if (_validateButton == null || _validateButtonImage == null) return;
        _validateButton.Faces = new() { Normal = sprite, Pressed = pressed };
        _validateButtonImage.Sprite = sprite;
        _validateButtonImage.Color = color;
    }

    public void OnClearButtonReleased(IVUIButton button)
    {
        ClearUserInput();
        SetValidateButtonInactive();
        UnlockKeypad();
    }

    public void OnValidateButtonReleased(IVUIButton button) => AttemptChallenge(GetUserInput());

    public override void Backspace()
    {
        base.Backspace();
        if (UserInput.Length < MostDigits) UnlockKeypad();
        if (UserInput.Length == 0) SetValidateButtonInactive();
    }

    protected override void UpdateTimers()
    {
        base.UpdateTimers();
        _validAgeTimer.Update();
    }

    protected override void OnChallengeSucceeded()
    {
        // the verdict takes the place of what was entered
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

/// <summary>A gate for those who know the code. The code stands in the settings; without them nobody passes.</summary>
[ResourcePath("Security/AccessCodeAgeGate")]
public class AccessCodeAgeGate : ScriptableSingleton<AccessCodeAgeGate>
{
    [Stored] public string _accessCode = "";

    public static string AccessCode
    {
        get
        {
            if (Instance is { _accessCode.Length: > 0 } it) return it._accessCode;
            Log.Warning("There is no access code in the settings: nobody passes");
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
