using Vorel.Audio;
using Vorel.Sprites;
using Vorel.Sprites.Animations;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using PressState = Vorel.TouchInput.Components.ButtonComponentState;

namespace Vorel.UI.Components;

/// <summary>A button that is on or off. While held, an off button may already look as if it were on.</summary>
public class UIToggleButton : BaseTouchable, IButton
{
    [Stored] public int UIButtonID;

    /// <summary>Played when a tap turns the button on, and when one turns it off.</summary>
    [Stored] public Sound? ButtonFireSFX, ButtonIsDownSFX;
    [Stored] public int ButtonOnAnimationId, ButtonOffAnimationId = 1;
    [Stored] public string ButtonOnSpriteName = "", ButtonOffSpriteName = "";
    [Stored] public TouchPriority TouchPriority = TouchPriority.Lowest;
    [Stored] public bool SwallowsTouches = true, UseMultiTouches = true;
    [Stored] public bool ButtonOn = true;
    [Stored] public VorelSprite? IconSprite, Sprite;
    [Stored] public string ButtonOnIconSpriteName = "", ButtonOffIconSpriteName = "";
    [Stored] public bool UseButtonPressState = true, SwitchIconOnButtonPress;
    protected ButtonComponent? ButtonCtrl;
    protected VorelAnimatedSprite? AnimatedSprite;
    protected bool Initialized;

    protected override void OnFirstFrame()
    {
        if (!Initialized) SetButtonOn(ButtonOn);
    }

    public virtual void Initialize()
    {
        if (Initialized) return;
        Initialized = true;
        ButtonCtrl = new(this);
        ButtonCtrl.GetTouchHandler().SwallowsTouches = SwallowsTouches;
        ButtonCtrl.GetTouchHandler().HandleMultipleTouch = UseMultiTouches;
        ButtonCtrl.RegisterTouchComponent(TouchPriority);
        AnimatedSprite = Node.Get<VorelAnimatedSprite>();
        if (Sprite == null) Sprite = Node.Get<VorelSprite>();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ButtonCtrl?.UnregisterTouchComponent();
        ButtonCtrl = null;
    }

    public virtual void SetButtonOn(bool buttonOn)
    {
        Initialize();
        ButtonOn = buttonOn;
        ShowSprite(buttonOn);
        ShowIcon(buttonOn);
    }

    void ShowSprite(bool isOn)
    {
        if (AnimatedSprite != null) AnimatedSprite.Play(isOn ? ButtonOnAnimationId : ButtonOffAnimationId);
        else SetSprite(Sprite, isOn ? ButtonOnSpriteName : ButtonOffSpriteName);
    }

    void ShowIcon(bool isOn) => SetSprite(IconSprite, isOn ? ButtonOnIconSpriteName : ButtonOffIconSpriteName);

    static void SetSprite(VorelSprite? sprite, string name)
    {
        if (sprite != null && name != "") sprite.SwitchSprite(name);
    }

    void ShowPressed(bool isPressed)
    {
        if (!UseButtonPressState || ButtonOn) return;
        ShowSprite(isPressed);
        if (SwitchIconOnButtonPress) ShowIcon(isPressed);
    }

    public virtual bool OnButtonDown()
    {
        if (!IsActive) return false;
        ShowPressed(true);
        SetState(PressState.ButtonDown, isLocked: true);
        return true;
    }

    public virtual void OnButtonUp()
    {
        ShowPressed(false);
        SetState(PressState.ButtonUp, IsTouchLocked);
    }

    public virtual void OnButtonCancel()
    {
        ShowPressed(false);
        SetState(PressState.ButtonCancel, isLocked: false);
    }

    public virtual void OnButtonFire()
    {
        AudioManager.Instance.PlayUISFX(ButtonOn ? ButtonIsDownSFX : ButtonFireSFX);
        SetButtonOn(!ButtonOn);
        SetState(PressState.ButtonFire, isLocked: false);
    }

    void SetState(PressState state, bool isLocked)
    {
        if (ButtonCtrl == null) return;
        ButtonCtrl.CurrentButtonState = state;
        IsTouchLocked = isLocked;
        NotifyObservers(state);
    }

    public override void NotifyObservers(object? args)
    {
        base.NotifyObservers(args);
        ButtonCtrl?.CurrentButtonState = PressState.ButtonIdle;
    }

    /// <summary>Releases the fingers on the button.</summary>
    public virtual void CancelButton()
    {
        if (ButtonCtrl == null) return;
        ButtonCtrl.GetTouchHandler().ClaimedTouches.Clear();
        OnButtonCancel();
    }
}
