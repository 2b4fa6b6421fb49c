namespace Vorel.Patterns.Services;

public class ServiceLocator
{
    readonly Dictionary<Type, object> services = [];

    public object? Get(Type type) => services.GetValueOrDefault(type);
    public T? Get<T>() where T : class => Get(typeof(T)) as T;

    /// <summary>Ignores a service that does not implement the type, and keeps the earlier one.</summary>
    public void Set(Type type, object? service)
    {
        if (service is null) services.Remove(type);
        else if (type.IsInstanceOfType(service)) services[type] = service;
    }

    public void Set<T>(object? service) where T : class => Set(typeof(T), service);
    public void Clear() => services.Clear();
}
