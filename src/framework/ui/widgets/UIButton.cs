using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using PressState = Vorel.TouchInput.Components.ButtonComponentState;

namespace Vorel.UI.Components;

public delegate void UIButtonResponse();

/// <summary>The button of the game's own views: a collider, a sprite, sounds, and events for down, up, fire and cancel.</summary>
public class UIButton : BaseTouchable, IButton
{
    protected ButtonComponent? ButtonCtrl;
    [Stored] public VorelSprite? Sprite, IconSprite;
    [Stored] public Node? IconObject;
    [Stored] public bool IsEnabled = true;
    /// <summary>The main button of its view, without a price. Keyboard navigation starts here.</summary>
    [Stored] public bool IsDefault;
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

    /// <summary>The fired event as wired in scenes and templates. Copies of the button keep these listeners.</summary>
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

    /// <summary>Moving this many pixels away from the start cancels the press; 0 never cancels it.</summary>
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
        SetState(PressState.ButtonDown);
        State = BaseTouchableState.IsActive;
        SwitchSprite(ButtonDownSpriteName);
        // each move of the finger presses again, but a series of click sounds would buzz
        if (!MuteSFX && !isHeld) AudioManager.Instance.PlayUISFX(ButtonDownSFX, IsPlaySFXOneShot);
        isHeld = true;
        ButtonDownResponse?.Invoke();
        NotifyObservers(null);
        IconObject?.LocalPosition = IconObjectInitialPosition + IconObjectDownOffset;
        return true;
    }

    public virtual void OnButtonUp()
    {
        SetState(PressState.ButtonUp);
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
            SetState(PressState.ButtonFire);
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
        // full context first, because requesting the current one logs an error if there is none
        string context = VorelTelemetry.GetFullContext() == "" ? "" : VorelTelemetry.GetCurrentContext()!.ContextName + ".";
        VorelTelemetry.LogEvent($"{context}{Node.Name}_Tapped");
    }

    public virtual void OnButtonCancel()
    {
        SetState(PressState.ButtonCancel);
        State = BaseTouchableState.IsDeactive;
        if (IsEnabled) SwitchSprite(ButtonUpSpriteName);
        ButtonCancelResponse?.Invoke();
        RestoreIcon();
        NotifyObservers(null);
    }

    void SetState(PressState state)
    {
        if (state is PressState.ButtonUp or PressState.ButtonFire or PressState.ButtonCancel) isHeld = false;
        ButtonCtrl?.CurrentButtonState = state;
    }

    void RestoreIcon() => IconObject?.LocalPosition = IconObjectInitialPosition;

    /// <summary>Releases the fingers on the button, because a drag has started over it.</summary>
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

    /// <summary>Without an argument, or with a state, reports the button's current state and then resets it to idle.</summary>
    public override void NotifyObservers(object? args)
    {
        if (args is not null and not PressState)
        {
            base.NotifyObservers(args);
            return;
        }
        if (ButtonCtrl == null) return;
        base.NotifyObservers(ButtonCtrl.CurrentButtonState);
        SetState(PressState.ButtonIdle);
    }

    public void SetTouchPriority(TouchPriority priority) => TouchPriority = priority;

    public void SetSwallowsTouches(bool swallowsTouches)
    {
        if (ButtonCtrl == null) return;
        SwallowsTouches = swallowsTouches;
        ButtonCtrl.GetTouchHandler().SwallowsTouches = swallowsTouches;
    }

    public bool IsFired(ISubject subject, object? args) => HasState(subject, args, PressState.ButtonFire);
    public bool IsDown(ISubject subject, object? args) => HasState(subject, args, PressState.ButtonDown);
    public bool IsUp(ISubject subject, object? args) => HasState(subject, args, PressState.ButtonUp);
    public bool IsCanceled(ISubject subject, object? args) => HasState(subject, args, PressState.ButtonCancel);

    bool HasState(ISubject subject, object? args, PressState state) =>
        ReferenceEquals(subject, this) && args is PressState current && current == state;
}
