using Vorel.Utilities;

namespace Vorel.UI.Components.UIButtonEffects;

/// <summary>Changes a node while the button on its own node is held.</summary>
public abstract class UIButtonEffect : Component
{
    [Stored] public Node? GameObjectToEffect;
    protected UIButton? _button;

    protected Node Target => GameObjectToEffect ?? Node;

    protected override void OnCreated()
    {
        if (GameObjectToEffect == null) GameObjectToEffect = Node;
        _button = Node.Get<UIButton>();
        if (_button == null) return;
        _button.ButtonCancelResponse += OnButtonCancel;
        _button.ButtonDownResponse += OnButtonDown;
        _button.ButtonFiredResponse += OnButtonFire;
        _button.ButtonUpResponse += OnButtonCancel;
    }

    protected override void OnDestroyed()
    {
        if (_button is null) return;
        _button.ButtonCancelResponse -= OnButtonCancel;
        _button.ButtonDownResponse -= OnButtonDown;
        _button.ButtonFiredResponse -= OnButtonFire;
        _button.ButtonUpResponse -= OnButtonCancel;
    }

    protected abstract void OnButtonCancel();
    protected abstract void OnButtonDown();
    protected abstract void OnButtonFire();
    protected abstract void OnButtonUp();
}

public class UIButtonScaleEffect : UIButtonEffect
{
    [Stored] public Vector3 _downScale = Vector3.One;
    [Stored] public bool _useScaleByFactor;
    [Stored] public float _scaleByFactor = 1;
    protected Vector3 _initialScale = Vector3.One;

    protected override void OnCreated()
    {
        base.OnCreated();
        _initialScale = Target.LocalScale;
        if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
    }

    public void ResetSize() => OnButtonUp();
    protected override void OnButtonDown() => Target.LocalScale = _downScale;
    protected override void OnButtonUp() => Target.LocalScale = _initialScale;
    protected override void OnButtonFire() => OnButtonUp();
    protected override void OnButtonCancel() => OnButtonUp();
}

/// <summary>When the initial position is recorded.</summary>
public enum SetupTiming { Created, FirstFrame, FrameAfter }

public class UIButtonScaleAndOffsetEffect : UIButtonScaleEffect
{
    [Stored] public Vector3 _offset;
    [Stored] public SetupTiming _setupTiming;
    Vector3 _initialPosition;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (_setupTiming == SetupTiming.Created) RememberPosition();
    }

    protected override void OnFirstFrame()
    {
        if (_setupTiming == SetupTiming.FirstFrame) RememberPosition();
        if (_setupTiming == SetupTiming.FrameAfter) DelayCall.ByOneFrame(RememberPosition);
    }

    void RememberPosition()
    {
        if (Target.Exists) _initialPosition = Target.LocalPosition;
    }

    protected override void OnButtonDown()
    {
        Target.LocalPosition = _initialPosition + _offset;
        base.OnButtonDown();
    }

    protected override void OnButtonUp()
    {
        Target.LocalPosition = _initialPosition;
        base.OnButtonUp();
    }
}
