// The registry from an interface to the object that serves it.
using Engine;
using Vorel.Patterns.Services;

namespace Vorel.Patterns.Services
{
    public class ServiceLocator
    {
        readonly Dictionary<Type, object> services = [];

        public object? Get(Type type) => services.GetValueOrDefault(type);
        public T? Get<T>() where T : class => Get(typeof(T)) as T;

        // A service that does not fit the type is ignored: the earlier one stays.
        public void Set(Type type, object? service)
        {
            if (service is null) services.Remove(type);
            else if (type.IsInstanceOfType(service)) services[type] = service;
        }

        public void Set<T>(object? service) where T : class => Set(typeof(T), service);
        public void Clear() => services.Clear();
    }
}

namespace Vorel.Core
{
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
}
