using System.Reflection;

namespace Vorel.Utilities;

public static class MethodInvoker
{
    static readonly Dictionary<string, MethodInfo[]> methods = [];

    /// <summary>Calls every instance method whose name contains the text, in the order in which the type lists them.</summary>
    public static void CallMethodWithNameContaining<T>(T instance, string methodName, object?[]? param = null) where T : notnull
    {
        string typeName = instance.GetType().Name;
        if (!methods.TryGetValue(typeName, out var cached))
            methods[typeName] = cached = typeof(T).GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        foreach (var method in cached)
            if (method.Name.Contains(methodName, StringComparison.Ordinal)) method.Invoke(instance, BindingFlags.DoNotWrapExceptions, null, param, null);
    }
}

/// <summary>Removes objects that only authoring tools need.</summary>
public class EditorOnly : Component
{
    protected override void OnCreated() => DestroyNow(Node);
}
