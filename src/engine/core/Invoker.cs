using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Calls methods by name: engine messages and clip events.</summary>
internal static class Invoker
{
    static readonly ConcurrentDictionary<(Type type, string name), MethodInfo?> cache = new();

    /// <summary>Passes the value, converted to the parameter's type, if the method has a parameter.</summary>
    public static bool Invoke(Node node, string method, object? value)
    {
        bool isHandled = false;
        foreach (var component in node.Components)
        {
            if (FindMethod(component.GetType(), method) is not { } target) continue;
            var parameters = target.GetParameters();
            object?[] arguments = parameters.Length == 0 ? [] : [ConvertArgument(value, parameters[0].ParameterType)];
            isHandled = true;
            try { target.Invoke(component, BindingFlags.DoNotWrapExceptions, null, arguments, null); }
            catch (Exception error) { Log.Error(error); }
        }
        return isHandled;
    }

    static object? ConvertArgument(object? value, Type type)
    {
        if (value is null) return type == typeof(string) ? "" : type.IsValueType ? Activator.CreateInstance(type) : null;
        if (type.IsInstanceOfType(value)) return value;
        if (type.IsEnum) return Enum.ToObject(type, Convert.ToInt32(value));
        return value is IConvertible && typeof(IConvertible).IsAssignableFrom(type) ? Convert.ChangeType(value, type) : null;
    }

    public static MethodInfo? FindMethod(Type type, string method) => cache.GetOrAdd((type, method), static key =>
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (var type = key.type; type != null && type != typeof(Component); type = type.BaseType)
        {
            var methods = type.GetMember(key.name, MemberTypes.Method, Own).Cast<MethodInfo>().Where(m => !m.IsGenericMethod && m.GetParameters().Length < 2);
            if (methods.OrderByDescending(m => m.GetParameters().Length).FirstOrDefault() is { } method) return method;
        }
        return null;
    });
}
