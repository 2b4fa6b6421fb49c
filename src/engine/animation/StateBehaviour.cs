namespace Engine;

/// <summary>State of an animator layer. NameHash: Maths.HashOf the state's name. Progress: 1 is one full pass; keeps counting in loops.</summary>
public readonly record struct StateInfo(int NameHash, string Tag, int Layer, float Progress, bool Loops)
{
    public int PathHash => NameHash;
    public bool Is(string name) => NameHash == Maths.HashOf(name);
}

/// <summary>Code attached to a state of a state machine.</summary>
public abstract class StateBehaviour
{
    public Animator Animator { get; internal set; } = null!;
    public virtual void OnEnter(StateInfo state) { }
    public virtual void OnUpdate(StateInfo state) { }
    public virtual void OnExit(StateInfo state) { }
}
