namespace Engine;

/// <summary>What a layer of an animator is doing. Name: Maths.HashOf the state's. Part: 1 = one whole pass; goes on counting in loops.</summary>
public readonly record struct StateNow(int Name, string Tag, int Layer, float Part, float Length, bool Loops)
{
    public int Path => Name;
    public bool Is(string name) => Name == Maths.HashOf(name);
}

/// <summary>Code that belongs to a state of a machine.</summary>
public abstract class StateBehaviour
{
    public Animator Animator { get; internal set; } = null!;
    public virtual void OnEnter(StateNow state) { }
    public virtual void OnStay(StateNow state) { }
    public virtual void OnLeave(StateNow state) { }
}
