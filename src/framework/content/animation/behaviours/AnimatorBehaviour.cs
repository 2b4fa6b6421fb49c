// Base class for code attached to animator states, and the delegates of its events.
using Vorel.Animations.Events;

namespace Vorel.Animations
{
    /// <summary>Selects hooks. The hooks for root motion, inverse kinematics and sub-state machines are never called by this engine.</summary>
    [Flags]
    public enum StateMachineBehaviourFlags
    {
        None = 0,
        OnStateEnter = 2,
        OnStateExit = 4,
        OnStateIK = 8,
        OnStateMove = 16,
        OnStateUpdate = 32,
        OnStateMachineEnter = 64,
        OnStateMachineExit = 128,
    }

    public interface IAnimatorBehaviour
    {
        string? ID { get; }
        int Iteration { get; }                                                            // completed loops of the state
    }

    public abstract class AnimatorBehaviour : StateBehaviour, IAnimatorBehaviour
    {
        public string? _id;
        readonly AnimatorStateEventArgs _stateEventArgs = new();
        float _previousNormalizedTime;

        public event AnimatorStateEvent? Looped;

        public virtual string? ID => _id;
        public virtual int Iteration { get; private set; }

        public sealed override void OnEnter(StateInfo state) => OnStateEnter(Animator, state, state.Layer);
        public sealed override void OnUpdate(StateInfo state) => OnStateUpdate(Animator, state, state.Layer);
        public sealed override void OnExit(StateInfo state) => OnStateExit(Animator, state, state.Layer);

        public virtual void OnStateEnter(Animator animator, StateInfo stateInfo, int layerIndex)
        {
            Iteration = 0;
            _previousNormalizedTime = stateInfo.Progress;
        }

        public virtual void OnStateUpdate(Animator animator, StateInfo stateInfo, int layerIndex)
        {
            Iteration = (int)stateInfo.Progress;
            float normalizedTime = stateInfo.Progress - Iteration;
            if (stateInfo.Loops && normalizedTime < _previousNormalizedTime) OnLooped(_stateEventArgs.Fill(animator, layerIndex, stateInfo));
            _previousNormalizedTime = normalizedTime;
        }

        public virtual void OnStateExit(Animator animator, StateInfo stateInfo, int layerIndex) { }
        public virtual void OnStateMove(Animator animator, StateInfo stateInfo, int layerIndex) { }
        public virtual void OnStateIK(Animator animator, StateInfo stateInfo, int layerIndex) { }
        public virtual void OnStateMachineEnter(Animator animator, int stateMachinePathHash) { }
        public virtual void OnStateMachineExit(Animator animator, int stateMachinePathHash) { }

        protected virtual void OnLooped(IAnimatorStateEventArgs args) => Looped?.Invoke(this, args);

        public static T? Find<T>(Animator animator, string id) where T : AnimatorBehaviour
        {
            if (animator == null) throw new ArgumentNullException(nameof(animator));
            ArgumentNullException.ThrowIfNull(id);
            return Array.Find(animator.Behaviours<T>(), it => string.Equals(it.ID, id, StringComparison.OrdinalIgnoreCase));
        }
    }
}

namespace Vorel.Animations.Events
{
    public delegate void AnimatorStateEvent(IAnimatorBehaviour sender, IAnimatorStateEventArgs args);

    public delegate void AnimatorStateMachineEvent(IAnimatorBehaviour sender, IAnimatorStateMachineEventArgs args);
}
