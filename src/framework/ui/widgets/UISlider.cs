using Vorel.Cameras;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>A thumb on a line between two markers. Observers receive each new value.</summary>
public class UISlider : SubjectObserver, ITouchable
{
    [Stored] public UIButton? MinButton, MaxButton;
    [Stored] public Node MinBound = null!, MaxBound = null!, Slider = null!;
    [Stored] public float MinValue, MaxValue = 1;

    /// <summary>How far the two buttons move the thumb, as a ratio per second.</summary>
    [Stored] public float ValueVelocity = 0.4f;
    [Stored] public TouchPriority TouchPriority = TouchPriority.Interface6;
    [Stored] public bool SwallowsTouches = true, UseMultiTouches = true, IsHorizontal = true;
    [Stored] public Camera? Camera;
    [Stored] public float InitialRatio = 0.5f;

    protected TouchableComponent? TouchableComponent;
    protected Vector3 MinLocalPosition, MaxLocalPosition;
    protected float DistanceBetweenMinMax;
    float _ratio = 0.5f, _currentValue = 0.5f;

    public float Ratio { get => _ratio; set => SetRatio(value); }

    public float CurrentValue
    {
        get => _currentValue;
        set => SetRatio(MaxValue == MinValue ? 0 : (value - MinValue) / (MaxValue - MinValue));
    }

    protected override void OnCreated()
    {
        TouchableComponent = new(this);
        var handler = TouchableComponent.GetTouchHandler();
        handler.SwallowsTouches = SwallowsTouches;
        handler.HandleMultipleTouch = UseMultiTouches;
        TouchableComponent.RegisterTouchComponent(TouchPriority);
        if (Camera == null) Camera = CameraManager.Instance.GUICamera;

        if (MinButton != null && MaxButton != null)
        {
            MinButton.ButtonDownResponse += StepDown;
            MaxButton.ButtonDownResponse += StepUp;
            SubjectsList?.AddRange([MinButton, MaxButton]);
        }
        MinLocalPosition = Node.ToLocal(MinBound.Position);
        MaxLocalPosition = Node.ToLocal(MaxBound.Position);
        DistanceBetweenMinMax = Math.Abs(MainAxis(MaxLocalPosition) - MainAxis(MinLocalPosition));
        SetRatio(InitialRatio);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchableComponent?.UnregisterTouchComponent();
        TouchableComponent = null;
    }

    float MainAxis(Vector3 position) => IsHorizontal ? position.X : position.Y;
    void StepDown() => SetRatio(Ratio - ValueVelocity * Time.Delta);
    void StepUp() => SetRatio(Ratio + ValueVelocity * Time.Delta);

    public virtual void SetRatio(float ratio)
    {
        _ratio = Math.Clamp(ratio, 0, 1);
        _currentValue = MinValue + _ratio * (MaxValue - MinValue);
        float coordinate = MainAxis(MinLocalPosition) + _ratio * (MainAxis(MaxLocalPosition) - MainAxis(MinLocalPosition));
        float depth = Slider.LocalPosition.Z;
        Slider.Position = Node.ToWorld(IsHorizontal ? new(coordinate, 0, depth) : new(0, coordinate, depth));
        NotifyObservers(_currentValue);
    }

    protected virtual void UpdateRatio(TouchEvent evt)
    {
        var position = Node.ToLocal(Camera!.ScreenToWorld(new(evt.Position, 0)));
        SetRatio(DistanceBetweenMinMax == 0 ? 0 : (MainAxis(position) - MainAxis(MinLocalPosition)) / DistanceBetweenMinMax);
    }

    public virtual bool OnTouchBegan(TouchEvent evt)
    {
        UpdateRatio(evt);
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent evt) => UpdateRatio(evt);
    public virtual void OnTouchEnded(TouchEvent evt) { }
}
