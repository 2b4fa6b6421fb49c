namespace Vorel.UI.Transitions;

public interface ITransition
{
    event Action<ITransition>? Started;
    event Action<ITransition>? Stopped;
    event Action<ITransition, float>? Updated;
    float Delay { get; set; }
    float Duration { get; set; }
    EngineObject? Subject { get; set; }
    void StartTransition();
    void StopTransition();
}

/// <summary>An animation that shows or hides elements.</summary>
public abstract class TransitionAsset : DataAsset, ITransition
{
    [Stored] public float _delay, _duration;
    [Stored] public EngineObject? _subject;

    // "event" lets other threads add and remove handlers
    event Action<ITransition>? started, stopped;
    event Action<ITransition, float>? updated;

    public virtual event Action<ITransition>? Started { add => started += value; remove => started -= value; }
    public virtual event Action<ITransition>? Stopped { add => stopped += value; remove => stopped -= value; }
    public virtual event Action<ITransition, float>? Updated { add => updated += value; remove => updated -= value; }
    public virtual float Delay { get => _delay; set => _delay = value; }
    public virtual float Duration { get => _duration; set => _duration = value; }
    public virtual EngineObject? Subject { get => _subject; set => _subject = value; }
    public abstract void StartTransition();
    public abstract void StopTransition();

    protected void OnStarted() => started?.Invoke(this);
    protected void OnStopped() => stopped?.Invoke(this);
    protected void OnUpdated(float progress) => updated?.Invoke(this, progress);
}

public class MoveTransitionAsset : TransitionAsset
{
    [Stored] public Ease _easeType;
    [Stored] public bool _isRelative;
    [Stored] public Vector3 _target;
    Tween? _tweener;
    Vector3 _initialPosition, _targetPosition;
    Engine.Canvases.AnchoredRect? _rectTransform;
    Node? _transform;
    float progress;

    Vector3 Position
    {
        get => _rectTransform is { } rect ? new(rect.AnchorOffset, _transform!.LocalPosition.Z) : _transform!.LocalPosition;
        set
        {
            _transform!.LocalPosition = _transform.LocalPosition with { Z = value.Z };
            if (_rectTransform is { } rect) rect.AnchorOffset = new(value.X, value.Y);
            else _transform.LocalPosition = value;
        }
    }

    public override void StartTransition()
    {
        _transform = Subject as Node;
        _rectTransform = _transform?.Rect;
        if (_transform != null) _initialPosition = Position;
        _targetPosition = _isRelative ? _initialPosition + _target : _target;
        progress = 0;
        _tweener = Tween.Value(this, () => progress, OnStep, 1, Duration).Delay(Delay).With(_easeType).OnComplete(StopTransition);
        OnStarted();
    }

    void OnStep(float value)
    {
        progress = Math.Clamp(value, 0, 1);
        if (_transform != null) Position = Vector3.Lerp(_initialPosition, _targetPosition, progress);
    }

    void ResetState()
    {
        _initialPosition = _targetPosition = default;
        _rectTransform = null;
        _transform = null;
        _tweener?.Kill();
    }

    public override void StopTransition()
    {
        ResetState();
        OnStopped();
    }

    protected override void OnDestroyed()
    {
        ResetState();
        _tweener = null;
    }
}

public class ScaleTransitionAsset : TransitionAsset
{
    [Stored] public Ease _easeType;
    [Stored] public Vector3 _target = Vector3.One;
    Tween? _tweener;

    public override void StartTransition()
    {
        if (Subject is Node { Exists: true } node) _tweener = Tween.Scale(node, _target, Duration).Delay(Delay).With(_easeType).OnComplete(StopTransition);
        OnStarted();
    }

    public override void StopTransition()
    {
        _tweener?.Kill();
        OnStopped();
    }

    protected override void OnDestroyed()
    {
        _tweener?.Kill();
        _tweener = null;
    }
}

/// <summary>Scales an element up and back, several times.</summary>
public class PulseTransitionAsset : TransitionAsset
{
    [Stored] public Ease _easeType;
    [Stored] public Vector3 _target = Vector3.One;
    [Stored] public int _pulseCount = 1;
    [Stored] public float _pulseInterval;
    Tween? _sequence;
    Vector3 _initialScale;
    bool isStopping;

    public override void StartTransition()
    {
        if (Subject is Node { Exists: true } node)
        {
            _initialScale = node.LocalScale;
            float pauseProgress = 0;
            _sequence = Tween.Sequence(Tween.Scale(node, _target, Duration),
                Tween.Scale(node, _initialScale, Duration), Tween.Value(node, () => pauseProgress, value => pauseProgress = value, 1, _pulseInterval))
                .Delay(Delay).With(_easeType).Repeat(_pulseCount).OnComplete(StopTransition);
        }
        OnStarted();
    }

    /// <summary>Guarded, because completing the pulse calls this method again.</summary>
    public override void StopTransition()
    {
        if (isStopping) return;
        isStopping = true;
        _sequence?.Kill(finish: true);
        if (_sequence != null && Subject is Node { Exists: true } node) node.LocalScale = _initialScale;
        isStopping = false;
        OnStopped();
    }

    protected override void OnDestroyed()
    {
        _sequence?.Kill();
        _sequence = null;
    }
}
