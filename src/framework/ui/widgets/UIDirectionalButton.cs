using Vorel.Cameras;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

public enum UIButtonDirection { None, Left, Right }

/// <summary>One touch area whose halves press two ordinary buttons, like a steering pad.</summary>
public class UIDirectionalButton : BaseTouchable, ITouchable
{
    [Stored] public TouchPriority TouchPriority = TouchPriority.Critical;
    [Stored] public bool SwallowsTouches = true, UseMultiTouches = true;
    [Stored] public UIButton ButtonLeft = null!, ButtonRight = null!;
    TouchableComponent? _touchableComponent;
    UIButtonDirection _currentDirection;

    /// <summary>The half under the finger.</summary>
    public UIButtonDirection CurrentDirection => _currentDirection;

    protected override void OnFirstFrame()
    {
        _touchableComponent = new(this);
        _touchableComponent.GetTouchHandler().SwallowsTouches = SwallowsTouches;
        _touchableComponent.GetTouchHandler().HandleMultipleTouch = UseMultiTouches;
        _touchableComponent.RegisterTouchComponent(TouchPriority);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _touchableComponent?.UnregisterTouchComponent();
        _touchableComponent = null;
    }

    public bool OnTouchBegan(TouchEvent touch)
    {
        SetDirection(DirectionAt(touch));
        return true;
    }

    public void OnTouchMoved(TouchEvent touch) => SetDirection(DirectionAt(touch));

    public void OnTouchEnded(TouchEvent touch)
    {
        if (_currentDirection == UIButtonDirection.Left) ButtonLeft.OnButtonCancel();
        if (_currentDirection == UIButtonDirection.Right) ButtonRight.OnButtonCancel();
        _currentDirection = UIButtonDirection.None;
        NotifyObservers(_currentDirection);
    }

    UIButtonDirection DirectionAt(TouchEvent touch)
    {
        if (CameraManager.Instance.GUICamera is not { } camera || Node.Get<Collider>() is not { } area) return UIButtonDirection.None;
        var (point, bounds) = (camera.ScreenToWorld(new(touch.Position, 0)), area.Bounds);
        if (!bounds.Contains(point with { Z = bounds.Center.Z })) return UIButtonDirection.None;
        return point.X < bounds.Center.X ? UIButtonDirection.Left : UIButtonDirection.Right;
    }

    void SetDirection(UIButtonDirection direction)
    {
        if (direction == _currentDirection) return;
        Press(ButtonLeft, direction == UIButtonDirection.Left);
        Press(ButtonRight, direction == UIButtonDirection.Right);
        _currentDirection = direction;
        NotifyObservers(direction);
    }

    static void Press(UIButton button, bool isDown)
    {
        if (isDown) button.OnButtonDown();
        else button.OnButtonCancel();
    }
}
