using Vorel.Events;

namespace Vorel.Animations.Events;

public interface IAnimatorStateEventArgs
{
    Animator Animator { get; }
    int LayerIndex { get; }
    StateInfo StateInfo { get; }
}

public interface IAnimatorStateMachineEventArgs
{
    Animator Animator { get; }
    int StateMachinePathHash { get; }
}

/// <summary>Reused for every event of a behaviour: listeners copy what they want to keep.</summary>
public class AnimatorStateEventArgs : IAnimatorStateEventArgs
{
    public Animator Animator { get; internal set; } = null!;
    public int LayerIndex { get; internal set; }
    public StateInfo StateInfo { get; internal set; }

    internal AnimatorStateEventArgs Fill(Animator animator, int layer, StateInfo state)
    {
        (Animator, LayerIndex, StateInfo) = (animator, layer, state);
        return this;
    }
}

public class AnimatorStateMachineEventArgs : IAnimatorStateMachineEventArgs
{
    public Animator Animator { get; internal set; } = null!;
    public int StateMachinePathHash { get; internal set; }

    internal AnimatorStateMachineEventArgs Fill(Animator animator, int hash)
    {
        (Animator, StateMachinePathHash) = (animator, hash);
        return this;
    }
}

public class ScriptableAnimatorStateEvent : ScriptableEvent<IAnimatorStateEventArgs>;

public class ScriptableAnimatorStateMachineEvent : ScriptableEvent<IAnimatorStateMachineEventArgs>;

public class ScriptableAnimatorStateEventHandler : ScriptableEventHandler<IAnimatorStateEventArgs>;

public class ScriptableAnimatorStateMachineEventHandler : ScriptableEventHandler<IAnimatorStateMachineEventArgs>;
