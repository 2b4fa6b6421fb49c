// Forward the hooks of states to event assets and to listeners in code.
using Vorel.Animations.Events;

namespace Vorel.Animations.Behaviours;

public class AnimatorStateEventInvoker : HookedBehaviour, IDisposable
{
    public ScriptableAnimatorStateEvent? _stateEnteredEvent, _stateExitedEvent, _stateIKEvent, _stateMovedEvent, _stateUpdatedEvent;
    public ScriptableAnimatorStateMachineEvent? _stateMachineEnteredEvent, _stateMachineExitedEvent;
    readonly AnimatorStateEventArgs _stateEventArgs = new();
    readonly AnimatorStateMachineEventArgs _stateMachineEventArgs = new();

    public event AnimatorStateEvent? StateEntered, StateExited, StateIK, StateMoved, StateUpdated;
    public event AnimatorStateMachineEvent? StateMachineEntered, StateMachineExited;

    protected override void OnHook(StateMachineBehaviourFlags hook, Animator animator, StateInfo state, int layerOrHash)
    {
        switch (hook)
        {
            case StateMachineBehaviourFlags.OnStateEnter: RaiseStateEvent(_stateEnteredEvent, StateEntered); break;
            case StateMachineBehaviourFlags.OnStateExit: RaiseStateEvent(_stateExitedEvent, StateExited); break;
            case StateMachineBehaviourFlags.OnStateIK: RaiseStateEvent(_stateIKEvent, StateIK); break;
            case StateMachineBehaviourFlags.OnStateMove: RaiseStateEvent(_stateMovedEvent, StateMoved); break;
            case StateMachineBehaviourFlags.OnStateUpdate: RaiseStateEvent(_stateUpdatedEvent, StateUpdated); break;
            case StateMachineBehaviourFlags.OnStateMachineEnter: RaiseStateMachineEvent(_stateMachineEnteredEvent, StateMachineEntered); break;
            case StateMachineBehaviourFlags.OnStateMachineExit: RaiseStateMachineEvent(_stateMachineExitedEvent, StateMachineExited); break;
        }

        void RaiseStateEvent(ScriptableAnimatorStateEvent? asset, AnimatorStateEvent? listeners)
        {
            _stateEventArgs.Fill(animator, layerOrHash, state);
            asset?.Invoke(_stateEventArgs);
            listeners?.Invoke(this, _stateEventArgs);
        }

        void RaiseStateMachineEvent(ScriptableAnimatorStateMachineEvent? asset, AnimatorStateMachineEvent? listeners)
        {
            _stateMachineEventArgs.Fill(animator, layerOrHash);
            asset?.Invoke(_stateMachineEventArgs);
            listeners?.Invoke(this, _stateMachineEventArgs);
        }
    }

    public void Dispose()
    {
        StateEntered = StateExited = StateIK = StateMoved = StateUpdated = null;
        StateMachineEntered = StateMachineExited = null;
    }
}

/// <summary>Listens to the invoker with the given id while enabled.</summary>
public abstract class AnimatorStateEventHandler : Component
{
    [Stored] public Animator? _animator;
    [Stored] public string? _behaviourID;
    [Stored] public StateMachineBehaviourFlags _flags;

    public Animator? Animator
    {
        get => _animator;
        set
        {
            if (_animator != null) Connect(_animator, false);
            _animator = value;
            if (_animator != null) Connect(_animator, true);
        }
    }

    protected override void OnEnabled() => Connect(_animator, true);
    protected override void OnDisabled() => Connect(_animator, false);

    protected abstract void OnStateEntered(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);
    protected abstract void OnStateExited(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);
    protected abstract void OnStateIK(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);
    protected abstract void OnStateMoved(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);
    protected abstract void OnStateUpdated(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);
    protected abstract void OnStateMachineEntered(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args);
    protected abstract void OnStateMachineExited(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args);

    public static T? GetBehaviour<T>(IEnumerable<T?> behaviours, string id) where T : class, IAnimatorBehaviour
    {
        ArgumentNullException.ThrowIfNull(behaviours);
        ArgumentNullException.ThrowIfNull(id);
        return behaviours.FirstOrDefault(it => string.Equals(it?.ID, id, StringComparison.OrdinalIgnoreCase));
    }

    void Connect(Animator? animator, bool subscribe)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        if (_behaviourID is null || GetBehaviour(animator.Behaviours<AnimatorStateEventInvoker>(), _behaviourID) is not { } invoker) return;
        // Always unsubscribe first: setting the animator of an enabled handler must not subscribe twice.
        invoker.StateEntered -= OnStateEntered;
        invoker.StateExited -= OnStateExited;
        invoker.StateIK -= OnStateIK;
        invoker.StateMoved -= OnStateMoved;
        invoker.StateUpdated -= OnStateUpdated;
        invoker.StateMachineEntered -= OnStateMachineEntered;
        invoker.StateMachineExited -= OnStateMachineExited;
        if (!subscribe) return;
        if (Has(StateMachineBehaviourFlags.OnStateEnter)) invoker.StateEntered += OnStateEntered;
        if (Has(StateMachineBehaviourFlags.OnStateExit)) invoker.StateExited += OnStateExited;
        if (Has(StateMachineBehaviourFlags.OnStateIK)) invoker.StateIK += OnStateIK;
        if (Has(StateMachineBehaviourFlags.OnStateMove)) invoker.StateMoved += OnStateMoved;
        if (Has(StateMachineBehaviourFlags.OnStateUpdate)) invoker.StateUpdated += OnStateUpdated;
        if (Has(StateMachineBehaviourFlags.OnStateMachineEnter)) invoker.StateMachineEntered += OnStateMachineEntered;
        if (Has(StateMachineBehaviourFlags.OnStateMachineExit)) invoker.StateMachineExited += OnStateMachineExited;
    }

    bool Has(StateMachineBehaviourFlags flag) => (_flags & flag) != 0;
}
