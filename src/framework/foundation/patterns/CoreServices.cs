using Vorel.Patterns.Services;

namespace Vorel.Core;

/// <summary>Maps an interface to the object that implements it.</summary>
public static class CoreServices
{
    static readonly ServiceLocator locator = new();

    static CoreServices() => Statics.OnReset(locator.Clear);

    public static object? Get(Type type) => locator.Get(type);
    public static T? Get<T>() where T : class => locator.Get<T>();

    public static bool TryGet(Type type, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out object? service) =>
        (service = Get(type)) is not null;

    public static bool TryGet<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? service) where T : class =>
        (service = Get<T>()) is not null;

    public static void Set(Type type, object? service) => locator.Set(type, service);
    public static void Set<T>(object? service) where T : class => locator.Set<T>(service);

    public static void Remove(Type type, bool disposing = false)
    {
        if (disposing && Get(type) is IDisposable service) service.Dispose();
        locator.Set(type, null);
    }

    public static void Remove<T>(bool disposing = false) where T : class => Remove(typeof(T), disposing);
}
