namespace Vorel.Patterns.Pooling.Generic;

/// <summary>Keeps released objects on a stack and reuses them.</summary>
public class Pool<T>(Func<T>? factoryFunction = null, Action<T>? actionOnCreate = null, Action<T>? actionOnGet = null, Action<T>? actionOnRelease = null)
{
    readonly Stack<T> free = new();
    readonly Func<T> factory = factoryFunction ?? (static () => default!);

    public event Action<T>? ActionOnCreate = actionOnCreate;
    public event Action<T>? ActionOnGet = actionOnGet;
    public event Action<T>? ActionOnRelease = actionOnRelease;

    public int CountAll { get; private set; }
    public int CountInactive => free.Count;
    public int CountActive => CountAll - CountInactive;

    public void Create()
    {
        var instance = factory();
        free.Push(instance);
        CountAll++;
        ActionOnCreate?.Invoke(instance);
    }

    public T Get()
    {
        if (free.Count == 0) Create();
        var instance = free.Pop();
        ActionOnGet?.Invoke(instance);
        return instance;
    }

    public T[] Get(int count)
    {
        var taken = new List<T>();
        for (int i = 0; i < count; i++)
            if (Get() is { } instance) taken.Add(instance);
        return [.. taken];
    }

    public void Release(T instance)
    {
        if ((object?)instance is null or EngineObject { Exists: false }) return;
        if (free.TryPeek(out var top) && EqualityComparer<T>.Default.Equals(top, instance))
            throw new Exception("Attempted to release an object that is already released to Pool.");
        ActionOnRelease?.Invoke(instance);
        free.Push(instance);
    }

    public void Release(IEnumerable<T> instances)
    {
        foreach (var instance in instances) Release(instance);
    }

    public void Fill(int count)
    {
        if (count > 0) Release(Get(count));
    }

    public void Clear() => free.Clear();
}
