namespace Engine;

public sealed class Routine : IWait
{
    public bool IsOver { get; }
    public void Stop() { }
}

// anything a routine can wait for
public interface IWait
{
    bool IsOver { get; }
}

public static class Wait
{
    public static object Seconds(float scaled) => default!;
    public static object RealSeconds(float seconds) => default!;
    public static object EndOfFrame { get; } = null!;                                     // step 13
    public static IWait Until(Func<bool> test) => default!;
}

public class Operation : IWait
{
    public bool IsOver { get; }
    public float Progress { get; }
    public event Action? Done { add { } remove { } }
}

public sealed class Operation<T> : Operation
{
    public T? Result { get; }
}
