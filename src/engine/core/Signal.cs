namespace Engine;

public sealed class Signal
{
    public void Add(Action listener) { }
    public void Remove(Action listener) { }
    public void Fire() { }
}

public sealed class Signal<T>
{
    public void Add(Action<T> listener) { }
    public void Remove(Action<T> listener) { }
    public void Fire(T value) { }
}

public sealed class Signal<T, TMore>
{
    public void Add(Action<T, TMore> listener) { }
    public void Remove(Action<T, TMore> listener) { }
    public void Fire(T value, TMore more) { }
}
