using System.Text;
using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.Configurations;
using Vorel.AgeGates.Initialization;
using Vorel.AgeGates.UI;
using Vorel.Saving;
using Timer = Vorel.Utilities.Timer;

namespace Vorel.AgeGates;

/// <summary>Runs a challenge: takes the input, checks it, shows the result for a moment, and then asks again or reports the result.</summary>
public class AgeGate : Component
{
    public const AgeGateChallengeType DefaultChallengeType = AgeGateChallengeType.Sequence;
    public const string KeypadNumberLocalizedKey = "AGEGATE_DIGIT_";
    const int AccessCodeLength = 5, DefaultAdultAge = 18;

    public static class LocalizationKeys
    {
        public const string Failure = "AGEGATE_FAIL", Retry = "AGEGATE_TRY", Success = "AGEGATE_VALID";
    }

    static UserInfo? s_userInfo;
    static AgeGate() => Statics.OnReset(() => s_userInfo = null);

    [Stored] public AgeGateViewUi? _ageGateViewUI;
    [Stored] public AgeGateEventSystemInitializer? EventSystemInitializer;
    [Stored] public AgeGateChallengeType _challengeType = DefaultChallengeType;
    [Stored] public float _messageDisplayDelayDuration = 1;
    AgeGateChallenge? _challenge;
    AgeGateChallengeResult _result = AgeGateChallengeResult.Cancelled;
    bool _saveBirthYear, _showResultMessage = true;
    Dictionary<string, object?>? _challengeParameters;
    IAgeGateKeypad? _keypad;
    IAgeGateLabels? _labels;
    readonly Timer _waitTimer = new(0, true);
    Action<AgeGateChallengeResult>? _resultReceived;
    protected AgeGateConfiguration? Configuration;
    protected readonly StringBuilder UserInput = new(), LocalizedUserInput = new();

    public event Action<AgeGateChallengeResult>? ResultReceived { add => _resultReceived += value; remove => _resultReceived -= value; }

    public static UserInfo UserInfo
    {
        get
        {
            if (s_userInfo != null) return s_userInfo;
            s_userInfo = new();
            if (SaveManager.Current is { } store) s_userInfo.Load(store);
            return s_userInfo;
        }
    }

    public AgeGateChallengeType CurrentChallengeType { get => _challengeType; set => SetChallengeType(value); }
    public AgeGateChallenge? Challenge { get => _challenge; set => SetChallenge(value); }
    public int MaxRetryCount { get => GetMaxRetryCount(); set => SetMaxRetryCount(value); }
    public AgeGateChallengeResult Result => _result;
    public bool SaveBirthYear { get => _saveBirthYear; set => _saveBirthYear = value; }
    public bool ShowResultMessage { get => _showResultMessage; set => _showResultMessage = value; }
    public Dictionary<string, object?>? ChallengeParameters { get => _challengeParameters; set => _challengeParameters = value; }
    public IAgeGateKeypad? Keypad => _keypad;
    public IAgeGateLabels? Labels => _labels;

    /// <summary>Until it is over, no input counts.</summary>
    protected bool IsShowingResult => _waitTimer.IsStarted;

    /// <summary>Only these types can be selected by name.</summary>
    public static AgeGateChallengeType GetChallengeType(string? name) => name switch
    {
        "AccessCode" => AgeGateChallengeType.AccessCode,
        "Multiplication" => AgeGateChallengeType.Multiplication,
        "Shape" => AgeGateChallengeType.Shape,
        "BirthYear" => AgeGateChallengeType.BirthYear,
        "Sequence" => AgeGateChallengeType.Sequence,
        "ShapeImage" => AgeGateChallengeType.ShapeImage,
        "ExitGate" => AgeGateChallengeType.ExitGate,
        "ExitShapeImage" => AgeGateChallengeType.ExitShapeImage,
        _ => AgeGateChallengeType.Default
    };

    protected override void OnCreated()
    {
        _keypad = Node.Find<IAgeGateKeypad>(includeInactive: true);
        _labels = Node.Find<IAgeGateLabels>(includeInactive: true);
        AgeGateInitializer.ConfigurationUpdated += OnConfigurationUpdated;
        OnConfigurationUpdated(AgeGateInitializer.Configuration);
    }

    protected override void OnFirstFrame() => SetChallengeType(Configuration?.AgeGateChallengeType ?? _challengeType);
    protected override void OnEnabled() => RegisterDelegates();
    protected override void OnDisabled() => UnregisterDelegates();
    protected override void OnFrame()
    {
        UpdateTimers();
        if (!IsShowingResult && Input.JustPressed(Keys.Backspace)) Backspace();
    }

    protected override void OnDestroyed() => AgeGateInitializer.ConfigurationUpdated -= OnConfigurationUpdated;

    protected virtual void RegisterDelegates()
    {
        if (_keypad == null) return;
        _keypad.ButtonReleased += OnButtonReleased;
        _keypad.OkButtonReleased += OnOkButtonPressed;
        _keypad.ResetInputButtonReleased += ClearUserInput;
    }

    protected virtual void UnregisterDelegates()
    {
        if (_keypad == null) return;
        _keypad.ButtonReleased -= OnButtonReleased;
        _keypad.OkButtonReleased -= OnOkButtonPressed;
        _keypad.ResetInputButtonReleased -= ClearUserInput;
    }

    protected virtual void UpdateTimers() => _waitTimer.Update();

    public void OnConfigurationUpdated(AgeGateConfiguration? config) { if (config != null) Configuration = config; }

    public void CheckOverrideLocation(string location)
    {
        if (Configuration?.GetLocationOverride(location) is { } type && type != _challengeType) SetChallengeType(type);
    }

    public void SetChallengeType(AgeGateChallengeType type)
    {
        _challengeType = type;
        // each challenge type starts with the original panel
        _ageGateViewUI?.Restore();
        _challenge = CreateChallenge(type);
        if (_ageGateViewUI != null && _ageGateViewUI.DebugPromptText is { } debug) debug.SetDebugDisplay(_challenge);
        InitializeChallenge();
    }

    protected virtual AgeGateChallenge CreateChallenge(AgeGateChallengeType type)
    {
        var (ui, config) = (_ageGateViewUI, Configuration);
        IReadOnlyList<string> images = config?.ExitGateImages ?? AgeGateConfiguration.Defaults.ExitGateImages;
        int min = config?.MinimumAge ?? AgeGateConfiguration.Defaults.MinimumAge, max = config?.MaximumAge ?? AgeGateConfiguration.Defaults.MaximumAge;
        switch (type)
        {
            case AgeGateChallengeType.Age: return new MixedAudienceChallenge { MinAge = min, MaxAge = max };
            case AgeGateChallengeType.BirthYear:
                return new BirthYearChallenge(ui)
                    { MixedAudienceChallenge = _saveBirthYear, AdultAge = GetAdulthoodAge(UserInfo, DefaultAdultAge), MinAge = min, MaxAge = max };
            case AgeGateChallengeType.Multiplication: return new MultiplicationChallenge();
            case AgeGateChallengeType.Shape: return new ShapeChallenge(ui, _challengeParameters);
            case AgeGateChallengeType.ShapeImage: return new ShapeImageChallenge(ui, _challengeParameters);
            case AgeGateChallengeType.AccessCode: return new AccessCodeChallenge { Length = AccessCodeLength };
            case AgeGateChallengeType.ExitGate: return new ExitGateChallenge(ui, images);
            case AgeGateChallengeType.ExitShapeImage:
                if (ui != null) ExitGateImageChallenge.SetShowESRBLogoInExitGate(ui, config?.ShowESRBLogoInExitGate ?? true);
                return new ExitGateImageChallenge(ui, images, _challengeParameters);
            default: return new SequenceChallenge(ui, _challengeParameters);
        }
    }

    public static int GetAdulthoodAge(UserInfo info, int @default)
    {
        ArgumentNullException.ThrowIfNull(info);
        return info.AdulthoodAge >= 1 ? info.AdulthoodAge : @default;
    }

    /// <summary>Starts a new question.</summary>
    public void InitializeChallenge()
    {
        if (_challenge is { } challenge)
        {
            challenge.Reset();
            if (_ageGateViewUI != null)
            {
                if (_ageGateViewUI.DebugPromptText is { } debug) debug.SetDebugDisplay(challenge);
                if (_ageGateViewUI.Keypad is { } keys)
                    for (int i = 0; i < keys.ButtonDigitTexts.Count; i++) keys.ButtonDigitTexts[i].LocalizationKey = $"{KeypadNumberLocalizedKey}{i}";
            }
            if (_keypad != null)
            {
                _keypad.EnableOkButton = challenge.EnableOkButton;
                _keypad.EnableResetInputButton = challenge.EnableResetInputButton;
            }
            if (_labels != null)
            {
                _labels.ChallengePrompt = challenge.Prompt;
                _labels.Title = challenge.Title;
                _labels.TopTitle = challenge.TopTitle;
                _labels.MiddleTitle = challenge.MiddleTitle;
            }
        }
        ClearUserInput();
        UnlockKeypad();
    }

    public void SetChallenge(AgeGateChallenge? challenge)
    {
        _challenge = challenge;
        ClearUserInput();
    }

    public int GetMaxRetryCount() => _challenge?.MaxRetryCount ?? 0;
    public void SetMaxRetryCount(int value) { if (_challenge != null) _challenge.MaxRetryCount = value; }

    public bool CanAppendToInput() => _challenge == null || _challenge.MaxInputLength < 0 || UserInput.Length < _challenge.MaxInputLength;

    protected virtual void OnButtonReleased(string value, string localizedValue)
    {
        if (string.IsNullOrEmpty(value) || !CanAppendToInput()) return;
        UserInput.Append(value);
        LocalizedUserInput.Append(localizedValue);
        ShowInput();
        if (_challenge is { ChallengeOnButtonPress: true }) AttemptChallenge(GetUserInput());
    }

    void ShowInput() => SetUserInputText(LocalizedUserInput.Length > 0 ? GetLocalizedUserInput() : GetUserInput());

    public virtual void Backspace()
    {
        bool hadInput = UserInput.Length > 0 || LocalizedUserInput.Length > 0;
        if (UserInput.Length > 0) UserInput.Length--;
        if (LocalizedUserInput.Length > 0) LocalizedUserInput.Length--;
        if (hadInput) ShowInput();
    }

    public void OnOkButtonPressed() => AttemptChallenge(GetUserInput());
    public void AttemptChallenge(string value) { if (!string.IsNullOrEmpty(value)) _challenge?.Attempt(value, OnChallengeResponseReceived); }

    public void ClearUserInput()
    {
        UserInput.Clear();
        LocalizedUserInput.Clear();
        SetUserInputText("");
    }

    public string GetUserInput() => UserInput.ToString();
    public string GetLocalizedUserInput() => LocalizedUserInput.ToString();
    public void SetUserInputText(string text) { if (_labels != null) _labels.UserInput = text; }
    public void LockKeypad() { if (_keypad != null) _keypad.IsInteractable = false; }
    public void UnlockKeypad() { if (_keypad != null) _keypad.IsInteractable = true; }

    void OnChallengeResponseReceived(AgeGateChallengeResponse response)
    {
        if (response == AgeGateChallengeResponse.Fail) OnChallengeFailed();
        else if (response == AgeGateChallengeResponse.Success) OnChallengeSucceeded();
        else if (response == AgeGateChallengeResponse.Retry) OnChallengeRetry();
    }

    protected virtual void OnChallengeFailed()
    {
        _result = AgeGateChallengeResult.Failed;
        DisplayMessage(LocalizationKeys.Failure, SignalResult);
    }

    protected virtual void OnChallengeRetry() => DisplayMessage(LocalizationKeys.Retry, InitializeChallenge);

    protected virtual void OnChallengeSucceeded()
    {
        _result = AgeGateChallengeResult.Success;
        DisplayMessage(LocalizationKeys.Success, SignalResult);
    }

    void SignalResult() => _resultReceived?.Invoke(_result);

    // The keys are locked while the result is shown.
    void DisplayMessage(string key, Action onDone)
    {
        LockKeypad();
        if (_showResultMessage)
        {
            ClearUserInput();
            SetUserInputText(AgeGateUtilities.GetLocalizedText(key, key));
        }
        float delay = _challenge?.MessageDisplayDelayDuration ?? -1;
        _waitTimer.OnDone = onDone;
        _waitTimer.Start(delay == -1 ? _messageDisplayDelayDuration : delay);
    }
}
