namespace Vorel.Animations.Behaviours;

/// <summary>Does one thing at every hook that its flags select.</summary>
public abstract class HookedBehaviour : AnimatorBehaviour
{
    public StateMachineBehaviourFlags _flags;

    protected abstract void At(StateMachineBehaviourFlags hook, Animator animator, StateNow state, int layerOrHash);

    void Try(StateMachineBehaviourFlags hook, Animator animator, StateNow state, int layerOrHash)
    {
        if ((_flags & hook) != 0) At(hook, animator, state, layerOrHash);
    }

    public override void OnStateEnter(Animator animator, StateNow stateInfo, int layerIndex)
    {
        base.OnStateEnter(animator, stateInfo, layerIndex);
        Try(StateMachineBehaviourFlags.OnStateEnter, animator, stateInfo, layerIndex);
    }

    public override void OnStateUpdate(Animator animator, StateNow stateInfo, int layerIndex)
    {
        base.OnStateUpdate(animator, stateInfo, layerIndex);
        Try(StateMachineBehaviourFlags.OnStateUpdate, animator, stateInfo, layerIndex);
    }

    public override void OnStateExit(Animator animator, StateNow stateInfo, int layerIndex) =>
        Try(StateMachineBehaviourFlags.OnStateExit, animator, stateInfo, layerIndex);
    public override void OnStateMove(Animator animator, StateNow stateInfo, int layerIndex) =>
        Try(StateMachineBehaviourFlags.OnStateMove, animator, stateInfo, layerIndex);
    public override void OnStateIK(Animator animator, StateNow stateInfo, int layerIndex) =>
        Try(StateMachineBehaviourFlags.OnStateIK, animator, stateInfo, layerIndex);
    public override void OnStateMachineEnter(Animator animator, int stateMachinePathHash) =>
        Try(StateMachineBehaviourFlags.OnStateMachineEnter, animator, default, stateMachinePathHash);
    public override void OnStateMachineExit(Animator animator, int stateMachinePathHash) =>
        Try(StateMachineBehaviourFlags.OnStateMachineExit, animator, default, stateMachinePathHash);
}
