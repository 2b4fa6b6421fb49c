using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using PressState = Vorel.TouchInput.Components.ButtonComponentState;

namespace Vorel.UI.Components;

public delegate void UIButtonResponse();

/// <summary>The button of the game's screens: a collider, a picture, sounds, and responses to down, up, fire and cancel.</summary>
public class UIButton : BaseTouchable, IButton
{
    protected ButtonComponent? ButtonCtrl;
    [Stored] public VorelSprite? Sprite, IconSprite;
    [Stored] public Node? IconObject;
    [Stored] public bool IsEnabled = true;
    /// <summary>What its screen is about, without a price: there the walk by keys begins.</summary>
    [Stored] public bool LeadsOn;
    [Stored] public int UIButtonID;
    [Stored] public Sound? ButtonFireSFX, ButtonDownSFX;
    [Stored] public bool IsPlaySFXOneShot = true, TelemetryEnabled, MuteSFX;
    [Stored] public string ButtonUpSpriteName = "", ButtonDownSpriteName = "", ButtonDisableSpriteName = "";
    [Stored] public string IconEnableSpriteName = "", IconDisableSpriteName = "";
    [Stored] public Vector3 IconObjectDownOffset;
    protected Vector3 IconObjectInitialPosition;
    bool isHeld;
    [Stored] public TouchPriority _touchPriority = TouchPriority.Lowest;
    [Stored] public bool SwallowsTouches = true, UseMultiTouches = true, CancelPreviousTouches;
    [Stored] public float _cancelThreshold;
    [Stored] public string? ActionKey;

    public event UIButtonResponse? ButtonDownResponse, ButtonUpResponse, ButtonFiredResponse, ButtonCancelResponse;

    /// <summary>The fired response as scenes and templates wire it: copies of the button keep these listeners.</summary>
    public readonly Signal OnFired = new();

    public PressState ButtonComponentState => ButtonCtrl?.CurrentButtonState ?? PressState.ButtonIdle;
    public TouchHandler? TouchHandler => ButtonCtrl?.GetTouchHandler();

    public TouchPriority TouchPriority
    {
        get => _touchPriority;
        set
        {
            _touchPriority = value;
            if (TouchHandler is { } handler) handler.Priority = value;
        }
    }

    /// <summary>Moving this many pixels from where the press began cancels it; 0 never does.</summary>
    public float CancelThreshold
    {
        get => _cancelThreshold;
        set
        {
            _cancelThreshold = value;
            ButtonCtrl?.CancelThreshold = value;
        }
    }

    protected override void OnCreated()
    {
        ButtonCtrl = new(this) { CancelThreshold = _cancelThreshold };
        var handler = ButtonCtrl.GetTouchHandler();
        handler.SwallowsTouches = SwallowsTouches;
        handler.HandleMultipleTouch = UseMultiTouches;
        handler.ShouldCancelPreviousTouches = CancelPreviousTouches;
        ButtonCtrl.RegisterTouchComponent(_touchPriority);
    }

    protected override void OnFirstFrame()
    {
        if (IconObject != null) IconObjectInitialPosition = IconObject.LocalPosition;
        RefreshVisualStartState();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ButtonCtrl?.UnregisterTouchComponent();
        ButtonCtrl = null;
    }

    public virtual bool OnButtonDown()
    {
        if (!IsActive || !IsEnabled) return false;
        Enter(PressState.ButtonDown);
        State = BaseTouchableState.IsActive;
        SwitchSprite(ButtonDownSpriteName);
        // each move of the finger presses anew, but clicks in a row would buzz
        if (!MuteSFX && !isHeld) AudioManager.Instance.PlayUISFX(ButtonDownSFX, IsPlaySFXOneShot);
        isHeld = true;
        ButtonDownResponse?.Invoke();
        NotifyObservers(null);
        IconObject?.LocalPosition = IconObjectInitialPosition + IconObjectDownOffset;
        return true;
    }

    public virtual void OnButtonUp()
    {
        Enter(PressState.ButtonUp);
        SwitchSprite(ButtonUpSpriteName);
        ButtonUpResponse?.Invoke();
        RestoreIcon();
        NotifyObservers(null);
    }

    public virtual void OnButtonFire()
    {
        SwitchSprite(ButtonUpSpriteName);
        if (TelemetryEnabled) LogTap();
        if (ButtonCtrl != null)
        {
            Enter(PressState.ButtonFire);
            State = BaseTouchableState.IsDeactive;
            ButtonFiredResponse?.Invoke();
            OnFired.Fire();
            NotifyObservers(null);
        }
        if (!MuteSFX) AudioManager.Instance.PlayUISFX(ButtonFireSFX, IsPlaySFXOneShot);
        RestoreIcon();
    }

    void LogTap()
    {
        // full, because asking for the current context of none is an error
        string context = VorelTelemetry.GetFullContext() == "" ? "" : VorelTelemetry.GetCurrentContext()!.ContextName + ".";
        VorelTelemetry.LogEvent($"{context}{Node.Name}_Tapped");
    }

    public virtual void OnButtonCancel()
    {
        Enter(PressState.ButtonCancel);
        State = BaseTouchableState.IsDeactive;
        if (IsEnabled) SwitchSprite(ButtonUpSpriteName);
        ButtonCancelResponse?.Invoke();
        RestoreIcon();
        NotifyObservers(null);
    }

    void Enter(PressState state)
    {
        if (state is PressState.ButtonUp or PressState.ButtonFire or PressState.ButtonCancel) isHeld = false;
        ButtonCtrl?.CurrentButtonState = state;
    }

    void RestoreIcon() => IconObject?.LocalPosition = IconObjectInitialPosition;

    /// <summary>Forgets the fingers on the button: a drag has begun over it.</summary>
    public void CancelButton()
    {
        if (ButtonCtrl == null) return;
        ButtonCtrl.GetTouchHandler().ClaimedTouches.Clear();
        OnButtonCancel();
    }

    public virtual void SetEnabled(bool isEnabled)
    {
        IsEnabled = isEnabled;
        SwitchSprite(isEnabled ? ButtonUpSpriteName : ButtonDisableSpriteName);
        SwitchIconSprite(isEnabled ? IconEnableSpriteName : IconDisableSpriteName);
    }

    public virtual void RefreshVisualStartState()
    {
        if (Sprite == null) Sprite = Node.Find<VorelSprite>();
        SetEnabled(IsEnabled);
    }

    public virtual void SwitchSprite(string name)
    {
        if (Sprite != null && !string.IsNullOrEmpty(name)) Sprite.SwitchSprite(name);
    }

    public virtual void SwitchIconSprite(string name)
    {
        if (IconSprite != null && !string.IsNullOrEmpty(name)) IconSprite.SwitchSprite(name);
    }

    /// <summary>Without an argument, or with a state, the observers hear the button's state, which then rests.</summary>
    public override void NotifyObservers(object? args)
    {
        if (args is not null and not PressState)
        {
            base.NotifyObservers(args);
            return;
        }
        if (ButtonCtrl == null) return;
        base.NotifyObservers(ButtonCtrl.CurrentButtonState);
        Enter(PressState.ButtonIdle);
    }

    public void SetTouchPriority(TouchPriority priority) => TouchPriority = priority;

    public void SetSwallowsTouches(bool swallowsTouches)
    {
        if (ButtonCtrl == null) return;
        SwallowsTouches = swallowsTouches;
        ButtonCtrl.GetTouchHandler().SwallowsTouches = swallowsTouches;
    }

    public bool IsFired(ISubject subject, object? args) => Is(subject, args, PressState.ButtonFire);
    public bool IsDown(ISubject subject, object? args) => Is(subject, args, PressState.ButtonDown);
    public bool IsUp(ISubject subject, object? args) => Is(subject, args, PressState.ButtonUp);
    public bool IsCanceled(ISubject subject, object? args) => Is(subject, args, PressState.ButtonCancel);

    bool Is(ISubject subject, object? args, PressState state) =>
        ReferenceEquals(subject, this) && args is PressState told && told == state;
}
