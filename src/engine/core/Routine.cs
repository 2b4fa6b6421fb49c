using System.Collections;

namespace Engine;

/// <summary>Steps of a component that wait for things in between.</summary>
public sealed class Routine : IWait
{
    const int MostAtOnce = 100;                                                           // finished waits in a row before it rests
    const double Slack = 1e-5;                                                            // sums of frames fall just short of whole seconds

    static readonly List<Routine> running = [];                                           // oldest first

    readonly Component owner;
    readonly Stack<IEnumerator> steps = new(1);
    object? given;                                                                        // what it waits for; anything unknown means the next frame
    double until;
    int yieldedIn;
    bool isStepping;

    static Routine() => Statics.OnReset(running.Clear);

    Routine(Component owner) => this.owner = owner;

    public bool IsOver { get; private set; }

    internal static Routine Start(Component owner, IEnumerator first)
    {
        var it = new Routine(owner);
        if (owner.IsGone || !owner.Node.IsPlayed || !owner.Node.ActiveInTree)
        {
            if (!Life.IsClosing) Log.Error($"No routine can run on {owner}: its node is not active");
            it.IsOver = true;
            return it;
        }
        it.steps.Push(first);
        (owner.Routines ??= []).Add(it);
        running.Add(it);
        it.Advance();
        return it;
    }

    /// <summary>A running stretch finishes to its next yield.</summary>
    public void Stop()
    {
        if (IsOver) return;
        IsOver = true;
        owner.Routines?.Remove(this);
        if (!isStepping) Dispose();
    }

    void Dispose()
    {
        while (steps.TryPop(out var step))
        {
            try { (step as IDisposable)?.Dispose(); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    /// <summary>The step Routines.</summary>
    internal static void StepAll()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            var it = running[i];
            if (!it.IsOver && !it.owner.IsHushed && it.IsDue) it.Advance();
        }
        running.RemoveAll(static it => it.IsOver);
    }

    /// <summary>The step EndOfFrame.</summary>
    internal static void StepAtEnd()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
            if (running[i] is { IsOver: false, given: FrameEnd, owner.IsHushed: false } it) it.Advance();
    }

    bool IsDue
    {
        get
        {
            try
            {
                return given switch
                {
                    IWait wait => wait.IsOver,
                    FrameEnd => false,
                    Pause pause when pause.Now < until => false,
                    _ => Time.Frame > yieldedIn,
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
        (isStepping, given, yieldedIn) = (true, null, Time.Frame);
        try { given = Next(); }
        catch (Exception error)
        {
            Log.Error(error);
            Stop();
        }
        if (given is Pause pause) until = pause.Now + pause.Seconds - Slack;
        isStepping = false;
        if (IsOver) Dispose();
    }

    // Goes on to the next thing that is not over yet.
    object? Next()
    {
        IWait? last = null;
        for (int finished = 0; !IsOver;)
        {
            var step = steps.Peek();
            if (!step.MoveNext())
            {
                (steps.Pop() as IDisposable)?.Dispose();
                if (steps.Count == 0) Stop();
            }
            else if (IsOver) break;
            else if (step.Current is var it && it is IWait { IsOver: true } done)
            {
                if (done == last || ++finished == MostAtOnce) break;
                last = done;
            }
            else if (it is IEnumerator inner)
            {
                steps.Push(inner);
                last = null;
            }
            else return it;
        }
        return null;
    }
}

/// <summary>Anything a routine can wait for.</summary>
public interface IWait
{
    bool IsOver { get; }
}

/// <summary>Its seconds count from the yield: the same pause can be yielded again.</summary>
internal sealed record Pause(float Seconds, bool IsReal)
{
    internal double Now => IsReal ? Time.RealClock : Time.Clock;
}

internal sealed class FrameEnd;

public static class Wait
{
    public static object Seconds(float scaled) => new Pause(scaled, false);
    public static object RealSeconds(float seconds) => new Pause(seconds, true);
    public static object EndOfFrame { get; } = new FrameEnd();                            // the picture is finished then
    public static IWait Until(Func<bool> test) => new Test(test);

    sealed class Test(Func<bool> test) : IWait { public bool IsOver => test(); }
}

/// <summary>Work that ends in a later frame.</summary>
public class Operation : IWait
{
    Action? done;

    public bool IsOver { get; private set; }
    public float Progress { get; private set; }

    /// <summary>Added after the end, it is called at once.</summary>
    public event Action? Done
    {
        add { if (IsOver) value?.Invoke(); else done += value; }
        remove => done -= value;
    }

    protected internal void Finish()
    {
        if (IsOver) return;
        IsOver = true;
        Progress = 1;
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
