using System.Reflection;

namespace Engine;

/// <summary>An event with listeners. Those added by a template are called first and copied with it;
/// those added while the game runs are not copied.</summary>
public sealed class Signal : SignalBase<Action>
{
    public void Fire() => Fire(0, static (call, _) => call());
}

public sealed class Signal<T> : SignalBase<Action<T>>
{
    public void Fire(T value) => Fire(value, static (call, it) => call(it));
}

public sealed class Signal<T, TMore> : SignalBase<Action<T, TMore>>
{
    public void Fire(T value, TMore more) => Fire((value, more), static (call, it) => call(it.value, it.more));
}

public abstract class SignalBase<TListener> : ISignal where TListener : Delegate
{
    // Replaced on every change, so that a running call keeps its own list.
    Entry[] entries = [];

    sealed record Entry(TListener Call, bool IsStored) { public bool IsRemoved; }

    public void Add(TListener listener)
    {
        var entry = new Entry(listener, BuildScope.IsOpen);
        int at = entry.IsStored ? Array.FindIndex(entries, e => !e.IsStored) : -1;
        entries = at < 0 ? [.. entries, entry] : [.. entries[..at], entry, .. entries[at..]];
    }

    public void Remove(TListener listener)
    {
        int at = Array.FindLastIndex(entries, e => e.Call == listener);
        if (at < 0) return;
        entries[at].IsRemoved = true;
        entries = [.. entries[..at], .. entries[(at + 1)..]];
    }

    private protected void Fire<TArgument>(TArgument argument, Action<TListener, TArgument> call)
    {
        foreach (var entry in entries)
        {
            if (entry.IsRemoved || entry.Call.Target is EngineObject { Exists: false }) continue;
            try { call(entry.Call, argument); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    void ISignal.TakeStored(ISignal source, Func<object, object> counterpart)
    {
        var kept = new List<Entry>();
        foreach (var entry in ((SignalBase<TListener>)source).entries)
        {
            if (!entry.IsStored || entry.Call.Target is EngineObject { Exists: false }) continue;
            object? target = entry.Call.Target is { } old ? counterpart(old) : null;
            bool same = ReferenceEquals(target, entry.Call.Target);
            kept.Add(new(same ? entry.Call : (TListener)Delegate.CreateDelegate(typeof(TListener), target, entry.Call.Method), true));
        }
        entries = [.. kept];
    }

    // A closure would keep referring to the template's own objects.
    string? ISignal.FindClosure()
    {
        foreach (var entry in entries)
        {
            if (!entry.IsStored || entry.Call.Target is null or EngineObject) continue;
            if (entry.Call.Target.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).Length > 0)
                return entry.Call.Method.Name;
        }
        return null;
    }
}

internal interface ISignal
{
    void TakeStored(ISignal source, Func<object, object> counterpart);
    string? FindClosure();
}
