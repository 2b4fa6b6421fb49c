namespace Vorel.Animations.Behaviours;

/// <summary>Runs the same code at every hook selected by its flags.</summary>
public abstract class HookedBehaviour : AnimatorBehaviour
{
    public StateMachineBehaviourFlags _flags;

    protected abstract void OnHook(StateMachineBehaviourFlags hook, Animator animator, StateInfo state, int layerOrHash);

    void InvokeHook(StateMachineBehaviourFlags hook, Animator animator, StateInfo state, int layerOrHash)
    {
        if ((_flags & hook) != 0) OnHook(hook, animator, state, layerOrHash);
    }

    public override void OnStateEnter(Animator animator, StateInfo stateInfo, int layerIndex)
    {
        base.OnStateEnter(animator, stateInfo, layerIndex);
        InvokeHook(StateMachineBehaviourFlags.OnStateEnter, animator, stateInfo, layerIndex);
    }

    public override void OnStateUpdate(Animator animator, StateInfo stateInfo, int layerIndex)
    {
        base.OnStateUpdate(animator, stateInfo, layerIndex);
        InvokeHook(StateMachineBehaviourFlags.OnStateUpdate, animator, stateInfo, layerIndex);
    }

    public override void OnStateExit(Animator animator, StateInfo stateInfo, int layerIndex) =>
        InvokeHook(StateMachineBehaviourFlags.OnStateExit, animator, stateInfo, layerIndex);
    public override void OnStateMove(Animator animator, StateInfo stateInfo, int layerIndex) =>
        InvokeHook(StateMachineBehaviourFlags.OnStateMove, animator, stateInfo, layerIndex);
    public override void OnStateIK(Animator animator, StateInfo stateInfo, int layerIndex) =>
        InvokeHook(StateMachineBehaviourFlags.OnStateIK, animator, stateInfo, layerIndex);
    public override void OnStateMachineEnter(Animator animator, int stateMachinePathHash) =>
        InvokeHook(StateMachineBehaviourFlags.OnStateMachineEnter, animator, default, stateMachinePathHash);
    public override void OnStateMachineExit(Animator animator, int stateMachinePathHash) =>
        InvokeHook(StateMachineBehaviourFlags.OnStateMachineExit, animator, default, stateMachinePathHash);
}
