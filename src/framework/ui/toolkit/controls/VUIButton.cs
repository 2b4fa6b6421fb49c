using Engine.Canvases;
using ColorBlock = Engine.Canvases.StateColors;

namespace Vorel.UI;

/// <summary>Common interface of buttons and toggles, for effects and listeners.</summary>
public interface IVUIButton
{
    event Action<IVUIButton>? Deselected;
    event Action<IVUIButton>? Pressed;
    event Action<IVUIButton>? Released;                              // on click
    event Action<IVUIButton>? Selected;
}

/// <summary>A button whose label has its own colors. Releasing it after a drag does not count as a click.</summary>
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
        Show(ControlState.Normal);
    }

    public void SetActiveStyleMask()
    {
        if (_isStyleMaskInitialized) return;
        _isStyleMaskInitialized = true;
        _activeStyleMask = PlatformSpecificStyleMasks.GetForPlatform(DefaultStyleMask);
    }

    public void SetInteractable(bool isInteractable)
    {
        if (isInteractable == IsInteractable) return;
        IsInteractable = isInteractable;
        Show(isInteractable ? ControlState.Normal : ControlState.Disabled);
    }

    void Show(ControlState state)
    {
        if (!IsInteractable) return;                                 // the base class shows it as disabled
        if (StateGraphic is { } target && _isStyleMaskInitialized && VUIStyleResource.ShouldStyleBackground(_activeStyleMask))
            target.FadeTint(Colors.Of(state), Colors.FadeDuration);
        if (Text is not { } label || !_isTextStyled) return;
        label.Color = new(1, 1, 1);
        label.FadeTint(_textColors.Of(state), Colors.FadeDuration);
    }

    void Raise(Action<IVUIButton>? handlers)
    {
        if (handlers != null && CanInteract) handlers(this);
    }

    static bool HasEventSystem => InputDispatcher.Current is { IsLive: true };

    void Release()
    {
        Raise(_released);
        VUIEventSystem.SetSelectedObject(null);
    }

    public override void OnDown(Pointer pointer)
    {
        base.OnDown(pointer);
        _pointerDownPosition = pointer.Position;
        if (_isPointerInside) Raise(_pressed);
        Show(ControlState.Pressed);
    }

    public override void OnUp(Pointer pointer)
    {
        base.OnUp(pointer);
        _pointerUpPosition = pointer.Position;
        if (_isPointerInside && InputDispatcher.Current is VUIEventSystem { IsLive: true } system
            && Vector2.Distance(_pointerDownPosition, _pointerUpPosition) < system.DragThreshold)
        {
            _didPointerUpHandleReleasedAction = true;
            Release();
        }
        (_pointerDownPosition, _pointerUpPosition) = (default, default);
        Show(ControlState.Normal);
    }

    public override void OnClick(Pointer pointer)
    {
        base.OnClick(pointer);
        if (_didPointerUpHandleReleasedAction) _didPointerUpHandleReleasedAction = false;
        else if (HasEventSystem) Release();
    }

    public override void OnEnter(Pointer pointer)
    {
        base.OnEnter(pointer);
        _isPointerInside = true;
        Show(ControlState.Hovered);
        Raise(_selected);
    }

    public override void OnLeave(Pointer pointer)
    {
        base.OnLeave(pointer);
        _isPointerInside = false;
        Show(ControlState.Normal);
        Raise(_deselected);
        VUIEventSystem.SetSelectedObject(null);
    }

    public override void OnFocusChanged(bool on)
    {
        base.OnFocusChanged(on);
        _isPointerInside = on;
        Raise(on ? _selected : _deselected);
        Show(on ? ControlState.Hovered : ControlState.Normal);
    }

    public override void OnSubmit()
    {
        base.OnSubmit();
        _isPointerInside = true;
        if (!HasEventSystem) return;
        Raise(_released);
        Show(ControlState.Pressed);
    }

    protected override void OnStateChanged(ControlState newState, bool instant)
    {
        base.OnStateChanged(newState, instant);
        Show(newState == ControlState.Focused ? ControlState.Normal : newState);
    }

    protected override void OnDestroyed() => _deselected = _pressed = _released = _selected = null;
}

/// <summary>Reacts only to presses that start on it in the same frame, because an ad may open under a finger that is already down.</summary>
public class VUIButtonAds : VUIButton
{
    bool _wasButtonPressed;

    static bool JustPressed
    {
        get
        {
            foreach (var touch in Input.Touches) if (touch.Phase == TouchPhase.Began) return true;
            return Input.JustPressed(0);
        }
    }

    public override void OnDown(Pointer pointer)
    {
        _wasButtonPressed = JustPressed;
        if (_wasButtonPressed) base.OnDown(pointer);
    }

    public override void OnEnter(Pointer pointer)
    {
        if (_wasButtonPressed || JustPressed) base.OnEnter(pointer);
    }

    public override void OnLeave(Pointer pointer)
    {
        if (_wasButtonPressed) base.OnLeave(pointer);
    }

    public override void OnClick(Pointer pointer)
    {
        if (_wasButtonPressed) base.OnClick(pointer);
    }

    public override void OnUp(Pointer pointer)
    {
        if (_wasButtonPressed) base.OnUp(pointer);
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
