namespace Vorel.Types.Coroutines;

/// <summary>A routine that can be stopped from outside and holds still while the game is paused.</summary>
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
        // Held: the engine waits once more on what the routine yielded last.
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
