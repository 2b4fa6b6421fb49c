namespace Engine;

/// <summary>What a layer of an animator is doing.</summary>
public readonly struct StateNow
{
    internal StateNow(MachineState state, float part, float length, bool loops)
    {
        Name = state.Hash;
        Path = state.Hash;
        Tag = state.Tag;
        Layer = state.Layer;
        (Part, Length, Loops) = (part, length, loops);
    }

    public int Name { get; }                                                              // Maths.HashOf its name
    public int Path { get; }
    public string Tag { get; }
    public int Layer { get; }
    public float Part { get; }                                                            // 1 = one whole pass; goes on counting in loops
    public float Length { get; }
    public bool Loops { get; }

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
