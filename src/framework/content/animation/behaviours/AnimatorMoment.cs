using Vorel.Animations.Events;

namespace Vorel.Animations.Behaviours;

/// <summary>Fires at one point of a state: in every loop, in every n-th, or once.</summary>
public class AnimatorMoment : AnimatorBehaviour, IDisposable
{
    public ScriptableAnimatorStateEvent? _event;
    public bool _isOneShot;
    public int _iterationInterval = 1;
    public float _normalizedTime;                                                         // 0 to 1
    public bool _useParameter;                                                            // fire only while the parameter is in the range below
    public string _parameterName = "";
    public float _parameterMinValue, _parameterMaxValue;
    readonly AnimatorStateEventArgs _stateEventArgs = new();
    bool _hasTriggered, _hasTriggeredForIteration;

    public event AnimatorStateEvent? Triggered;

    public override void OnStateEnter(Animator animator, StateInfo stateInfo, int layerIndex)
    {
        base.OnStateEnter(animator, stateInfo, layerIndex);
        _hasTriggered = _hasTriggeredForIteration = false;
    }

    protected override void OnLooped(IAnimatorStateEventArgs args)
    {
        base.OnLooped(args);
        _hasTriggeredForIteration = false;
    }

    public override void OnStateUpdate(Animator animator, StateInfo stateInfo, int layerIndex)
    {
        base.OnStateUpdate(animator, stateInfo, layerIndex);
        if (!IsParameterInRange(animator) || _hasTriggeredForIteration || _normalizedTime > stateInfo.Progress - Iteration) return;
        if (Iteration % Math.Max(_iterationInterval, 1) != 0 || (_isOneShot && _hasTriggered)) return;
        _hasTriggered = _hasTriggeredForIteration = true;
        _stateEventArgs.Fill(animator, layerIndex, stateInfo);
        _event?.Invoke(_stateEventArgs);
        Triggered?.Invoke(this, _stateEventArgs);
    }

    bool IsParameterInRange(Animator animator) =>
        !_useParameter || animator.GetFloat(_parameterName) is var value && value >= _parameterMinValue && value < _parameterMaxValue;

    public void Dispose() => Triggered = null;
}
