using Engine.Canvases;
using ColorBlock = Engine.Canvases.Colors;

namespace Vorel.UI;

/// <summary>What effects and listeners know of buttons and switches.</summary>
public interface IVUIButton
{
    event Action<IVUIButton>? Deselected;
    event Action<IVUIButton>? Pressed;
    event Action<IVUIButton>? Released;                              // the click
    event Action<IVUIButton>? Selected;
}

/// <summary>A button whose label has colours of its own. A finger that strays releases nothing.</summary>
public class VUIButton : Button, IVUIButton
{
    [Stored] public VUIStyleMask DefaultStyleMask;
    [Stored] public PlatformStyleMaskDictionary PlatformSpecificStyleMasks = new();
    [Stored] public VUIText? _text;
    [Stored] public bool _isTextStyled = true;
    [Stored] public ColorBlock _textColors = VUIStyleResource.Defaults.ButtonTextColors;

    Action<IVUIButton>? _deselected, _pressed, _released, _selected;
    VUIStyleMask _activeStyleMask;
    bool _didPointerUpHandleReleasedAction, _isPointerInside, _isStyleMaskInitialized;
    Vector2 _pointerDownPosition, _pointerUpPosition;

    public virtual event Action<IVUIButton>? Deselected { add => _deselected += value; remove => _deselected -= value; }
    public virtual event Action<IVUIButton>? Pressed { add => _pressed += value; remove => _pressed -= value; }
    public virtual event Action<IVUIButton>? Released { add => _released += value; remove => _released -= value; }
    public virtual event Action<IVUIButton>? Selected { add => _selected += value; remove => _selected -= value; }

    public VUIStyleMask ActiveStyleMask
    {
        get
        {
            SetActiveStyleMask();
            return _activeStyleMask;
        }
    }

    public VUIText? Text => _text;
    public bool Interactable { get => IsInteractable; set => SetInteractable(value); }
    public ColorBlock BackgroundColors { get => Colors; set => Colors = value.Copy(); }
    public ColorBlock ForegroundColors { get => _textColors; set => SetForegroundColors(value); }

    public void SetForegroundColors(ColorBlock colors)
    {
        _textColors = colors.Copy();
        Show(Look.Normal);
    }

    public void SetActiveStyleMask()
    {
        if (_isStyleMaskInitialized) return;
        _isStyleMaskInitialized = true;
        _activeStyleMask = PlatformSpecificStyleMasks.Choose(DefaultStyleMask);
    }

    public void SetInteractable(bool isInteractable)
    {
        if (isInteractable == IsInteractable) return;
        IsInteractable = isInteractable;
        Show(isInteractable ? Look.Normal : Look.Disabled);
    }

    void Show(Look look)
    {
        if (!IsInteractable) return;                                 // the button's own colours say so
        if (Target is { } target && _isStyleMaskInitialized && VUIStyleResource.ShouldStyleBackground(_activeStyleMask))
            target.FadeTint(Colors.Of(look), Colors.Fade);
        if (Text is not { } label || !_isTextStyled) return;
        label.Color = new(1, 1, 1);
        label.FadeTint(_textColors.Of(look), Colors.Fade);
    }

    void Raise(Action<IVUIButton>? handlers)
    {
        if (handlers != null && CanAct) handlers(this);
    }

    static bool HasEventSystem => TapSystem.Current is { IsLive: true };

    void Release()
    {
        Raise(_released);
        VUIEventSystem.SetSelectedObject(null);
    }

    public override void OnDown(Tap tap)
    {
        base.OnDown(tap);
        _pointerDownPosition = tap.Position;
        if (_isPointerInside) Raise(_pressed);
        Show(Look.Pressed);
    }

    public override void OnUp(Tap tap)
    {
        base.OnUp(tap);
        _pointerUpPosition = tap.Position;
        if (_isPointerInside && TapSystem.Current is VUIEventSystem { IsLive: true } system
            && Vector2.Distance(_pointerDownPosition, _pointerUpPosition) < system.DragThreshold)
        {
            _didPointerUpHandleReleasedAction = true;
            Release();
        }
        (_pointerDownPosition, _pointerUpPosition) = (default, default);
        Show(Look.Normal);
    }

    public override void OnClick(Tap tap)
    {
        base.OnClick(tap);
        if (_didPointerUpHandleReleasedAction) _didPointerUpHandleReleasedAction = false;
        else if (HasEventSystem) Release();
    }

    public override void OnEnter(Tap tap)
    {
        base.OnEnter(tap);
        _isPointerInside = true;
        Show(Look.Highlighted);
        Raise(_selected);
    }

    public override void OnLeave(Tap tap)
    {
        base.OnLeave(tap);
        _isPointerInside = false;
        Show(Look.Normal);
        Raise(_deselected);
        VUIEventSystem.SetSelectedObject(null);
    }

    public override void OnSelected(bool on)
    {
        base.OnSelected(on);
        _isPointerInside = on;
        Raise(on ? _selected : _deselected);
        Show(on ? Look.Highlighted : Look.Normal);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        _isPointerInside = true;
        if (!HasEventSystem) return;
        Raise(_released);
        Show(Look.Pressed);
    }

    protected override void OnLook(Look look, bool instant)
    {
        base.OnLook(look, instant);
        Show(look == Look.Selected ? Look.Normal : look);
    }

    protected override void OnDestroyed() => _deselected = _pressed = _released = _selected = null;
}

/// <summary>Reacts only to presses that began on it in this very frame: an advertisement may open under a finger that is still down.</summary>
public class VUIButtonAds : VUIButton
{
    bool _wasButtonPressed;

    static bool WentDown
    {
        get
        {
            foreach (var touch in Input.Touches) if (touch.Phase == Phase.Began) return true;
            return Input.WentDown(0);
        }
    }

    public override void OnDown(Tap tap)
    {
        _wasButtonPressed = WentDown;
        if (_wasButtonPressed) base.OnDown(tap);
    }

    public override void OnEnter(Tap tap)
    {
        if (_wasButtonPressed || WentDown) base.OnEnter(tap);
    }

    public override void OnLeave(Tap tap)
    {
        if (_wasButtonPressed) base.OnLeave(tap);
    }

    public override void OnClick(Tap tap)
    {
        if (_wasButtonPressed) base.OnClick(tap);
    }

    public override void OnUp(Tap tap)
    {
        if (_wasButtonPressed) base.OnUp(tap);
        else Run(MuteClicks());
    }

    IEnumerator MuteClicks()
    {
        var listeners = Clicked;
        Clicked = new();
        yield return null;
        Clicked = listeners;
    }
}
