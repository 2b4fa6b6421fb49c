using System.Collections;

namespace Engine;

/// <summary>A sequence of steps of a component, with waits in between.</summary>
public sealed class Coroutine : IWait
{
    const int MaxStepsAtOnce = 100;                                                       // finished waits and inner steps before it pauses for a frame
    const double Tolerance = 1e-5;                                                        // summed frame times fall just short of whole seconds

    static readonly List<Coroutine> running = [];                                         // oldest first

    readonly Component owner;
    readonly Stack<IEnumerator> stack = new(1);
    object? waitingFor;                                                                   // what it waits for; anything unknown means the next frame
    double resumeTime;
    int yieldFrame;
    bool isStepping;

    static Coroutine() => Statics.OnReset(running.Clear);

    Coroutine(Component owner) => this.owner = owner;

    public bool IsOver { get; private set; }

    internal static Coroutine Start(Component owner, IEnumerator first)
    {
        var it = new Coroutine(owner);
        if (owner.IsDestroyed || !owner.Node.IsInLiveScene || !owner.Node.ActiveInTree)
        {
            if (!Lifecycle.IsShuttingDown) Log.Error($"No coroutine can start on {owner}: its node is not active");
            it.IsOver = true;
            return it;
        }
        it.stack.Push(first);
        (owner.Coroutines ??= []).Add(it);
        running.Add(it);
        it.Advance();
        return it;
    }

    /// <summary>Code that is already running continues to its next yield.</summary>
    public void Stop()
    {
        if (IsOver) return;
        IsOver = true;
        owner.Coroutines?.Remove(this);
        if (!isStepping) Dispose();
    }

    void Dispose()
    {
        while (stack.TryPop(out var step))
        {
            try { (step as IDisposable)?.Dispose(); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    /// <summary>Runs in the Coroutines step.</summary>
    internal static void StepAll()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            var it = running[i];
            if (!it.IsOver && !it.owner.IsDestroyQueuedInTree && it.IsDue) it.Advance();
        }
        running.RemoveAll(static it => it.IsOver);
    }

    /// <summary>Runs in the EndOfFrame step.</summary>
    internal static void StepAtEnd()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
            if (running[i] is { IsOver: false, waitingFor: FrameEnd, owner.IsDestroyQueuedInTree: false } it) it.Advance();
    }

    bool IsDue
    {
        get
        {
            try
            {
                return waitingFor switch
                {
                    IWait wait => wait.IsOver,
                    FrameEnd => false,
                    Delay delay when delay.Now < resumeTime => false,
                    _ => Time.Frame > yieldFrame,
                };
            }
            catch (Exception error)
            {
                Log.Error(error);
                Stop();
                return false;
            }
        }
    }

    void Advance()
    {
        if (isStepping) return;
        (isStepping, waitingFor, yieldFrame) = (true, null, Time.Frame);
        try { waitingFor = Next(); }
        catch (Exception error)
        {
            Log.Error(error);
            Stop();
        }
        if (waitingFor is Delay delay) resumeTime = delay.Now + delay.Seconds - Tolerance;
        isStepping = false;
        if (IsOver) Dispose();
    }

    // Advances to the next wait that is not over yet.
    object? Next()
    {
        IWait? last = null;
        for (int finished = 0; !IsOver;)
        {
            var step = stack.Peek();
            if (!step.MoveNext())
            {
                (stack.Pop() as IDisposable)?.Dispose();
                if (stack.Count == 0) Stop();
                else if (++finished == MaxStepsAtOnce) break;
            }
            else if (IsOver) break;
            else if (step.Current is var it && it is IWait { IsOver: true } done)
            {
                if (done == last || ++finished == MaxStepsAtOnce) break;
                last = done;
            }
            else if (it is IEnumerator inner)
            {
                stack.Push(inner);
                last = null;
            }
            else return it;
        }
        return null;
    }
}

/// <summary>Anything a coroutine can wait for.</summary>
public interface IWait
{
    bool IsOver { get; }
}

/// <summary>Its seconds count from the yield, so the same object can be yielded again.</summary>
internal sealed record Delay(float Seconds, bool IsReal)
{
    internal double Now => IsReal ? Time.RealClock : Time.Clock;
}

internal sealed class FrameEnd;

public static class Wait
{
    public static object Seconds(float scaled) => new Delay(scaled, false);
    public static object RealSeconds(float seconds) => new Delay(seconds, true);
    public static object EndOfFrame { get; } = new FrameEnd();                            // after the frame has been drawn
}

/// <summary>Work that ends in a later frame.</summary>
public class Operation : IWait
{
    Action? done;

    public bool IsOver { get; private set; }

    /// <summary>Handlers added after the end are called at once.</summary>
    public event Action? Done
    {
        add { if (IsOver) value?.Invoke(); else done += value; }
        remove => done -= value;
    }

    protected internal void Finish()
    {
        if (IsOver) return;
        IsOver = true;
        var listeners = done;
        done = null;
        try { listeners?.Invoke(); }
        catch (Exception error) { Log.Error(error); }
    }
}

public sealed class Operation<T> : Operation
{
    public T? Result { get; private set; }

    internal void Finish(T? result)
    {
        Result = result;
        Finish();
    }
}
