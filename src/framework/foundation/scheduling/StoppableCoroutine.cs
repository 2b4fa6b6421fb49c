namespace Vorel.Types.Coroutines;

/// <summary>A coroutine that can be stopped from outside and, if pausable, halts while the game is paused.</summary>
public sealed class StoppableCoroutine : IEnumerator
{
    readonly IEnumerator routine;
    readonly bool isPausable;
    bool isStopped;

    public StoppableCoroutine(Component component, IEnumerator routine, bool isPausable = false)
    {
        this.routine = routine;
        this.isPausable = isPausable;
        component.Run(this);
    }

    public object? Current => routine.Current;

    public bool MoveNext()
    {
        if (isStopped) return false;
        // While paused, the engine waits again for what the coroutine yielded last.
        if (isPausable && Time.IsPaused) return true;
        return routine.MoveNext();
    }

    public void Stop() => isStopped = true;
    public void Reset() => routine.Reset();
}

public static class StoppableCoroutineExtensions
{
    public static StoppableCoroutine StartStoppableCoroutine(this Component component, IEnumerator routine, bool isPausable = false) =>
        new(component, routine, isPausable);
}
