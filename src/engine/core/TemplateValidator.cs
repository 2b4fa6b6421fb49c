using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Finishes what a factory built, and reports what copies of it would lose.</summary>
internal static class TemplateValidator
{
    sealed record Rules(FieldInfo[] Unstored, object?[] Defaults, FieldInfo[] Required);

    static readonly ConcurrentDictionary<Type, Rules> all = new();

    public static void Validate(Node top, string path)
    {
        foreach (var component in top.FindAll<Component>(includeInactive: true))
        {
            Check(component, path);
            Copier.CallAfterLoad(component);
        }
    }

    static void Check(Component it, string path)
    {
        if (it.GetType().Assembly == typeof(Component).Assembly) return;
        var rules = all.GetOrAdd(it.GetType(), static type => Find(type));
        for (int i = 0; i < rules.Unstored.Length; i++)
            if (!Equals(rules.Unstored[i].GetValue(it), rules.Defaults[i]))
                Log.Error($"{path}: {it.GetType().Name}.{rules.Unstored[i].Name} is set but not [Stored]: copies lose it");
        foreach (var field in rules.Required)
            if (field.GetValue(it) is null) Log.Warning($"{path}: {it.GetType().Name}.{field.Name} of \"{it.Name}\" is missing");
        foreach (var signal in Copier.SignalsOf(it))
            if (signal.FindClosure() is { } closure)
                Log.Error($"{path}: {it.GetType().Name} of \"{it.Name}\" has a closure as a listener ({closure}): use a component's method");
    }

    static Rules Find(Type type)
    {
        var fields = type.GetFields(BindingFlags.Instance | BindingFlags.Public);
        var nullness = new NullabilityInfoContext();
        var required = fields.Where(field => field.IsDefined(typeof(StoredAttribute)) && typeof(EngineObject).IsAssignableFrom(field.FieldType)
            && nullness.Create(field).ReadState == NullabilityState.NotNull);
        // Other types, such as lists, never equal the constructor's defaults: each instance has its own.
        var unstored = fields.Where(field => !field.IsDefined(typeof(StoredAttribute))
            && !field.IsInitOnly && field.DeclaringType!.Assembly != typeof(Component).Assembly
            && (field.FieldType.IsValueType || field.FieldType == typeof(string) || typeof(EngineObject).IsAssignableFrom(field.FieldType))).ToArray();
        object? instance = null;
        if (unstored.Length > 0)
        {
            Component.PendingNode = BuildScope.Run(null, static () => new Node());
            try { instance = Activator.CreateInstance(type, nonPublic: true); }
            catch (Exception error) { Log.Error(error); }
            Component.PendingNode = null;
            if (instance is null) unstored = [];
        }
        return new(unstored, [.. unstored.Select(field => field.GetValue(instance))], [.. required]);
    }
}
