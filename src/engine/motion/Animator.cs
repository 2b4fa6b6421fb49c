using System.Collections.Immutable;

namespace Engine;

public sealed class Animator : Component
{
    public Machine? Machine { get; set; }
    public float Speed { get; set; }                                                      // 0 pauses, below 0 runs backwards
    public bool Has(Property p) => default!;
    public void Set(Property p, float value) { }
    public void Set(Property p, int value) { }
    public void Set(Property p, bool value) { }
    public void Pull(Property trigger) { }
    public void Release(Property trigger) { }                                             // unknown ones do nothing
    public float Number(Property p) => default!;
    public bool Flag(Property p) => default!;
    public ImmutableArray<(string name, Type kind)> Parameters { get; } = [];
    public void Play(string state, int layer = 0, float at = 0) { }
    public void Fade(string state, float seconds) { }
    public void Restart() { }
    public int Layers { get; }
    public StateNow Now(int layer = 0) => default!;
    public bool IsFading(int layer = 0) => default!;
    public string FadeName(int layer = 0) => default!;                                    // the name of the running link
    public Clip? Replacement(string clip) => default!;
    public void Replace(string clip, Clip? with) { }                                      // run-time clip slots
    public T[] Behaviours<T>() where T : StateBehaviour => default!;
}

public readonly struct StateNow
{
    public int Name { get; }
    public int Path { get; }
    public string Tag { get; }
    public float Part { get; }
    public float Length { get; }
    public bool Loops { get; }
}

public abstract class StateBehaviour
{
    public Animator Animator { get; } = null!;
    public virtual void OnEnter(StateNow state) { }
    public virtual void OnStay(StateNow state) { }
    public virtual void OnLeave(StateNow state) { }
}
