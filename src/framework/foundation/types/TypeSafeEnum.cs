// Named values, each named after the static field that holds it.
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Vorel.Types;

/// <summary>Derived classes need an explicit static constructor: without one, .NET may create their values too late to be found by name.</summary>
public class TypeSafeEnum
{
    // In the order in which the classes were first used. Never reset, because static values live for the whole run.
    static readonly OrderedDictionary<Type, List<TypeSafeEnum>> instances = [];
    static readonly Dictionary<Type, List<TypeSafeEnum>> distinct = [];

    string value = "";

    protected TypeSafeEnum()
    {
        if (!instances.TryGetValue(GetType(), out var list)) instances.Add(GetType(), list = []);
        list.Add(this);
    }

    public string Value => value.Length > 0 ? value : value = FindValue();

    /// <summary>If several instances have the same name, only the last one is included.</summary>
    public List<TypeSafeEnum> Values
    {
        get
        {
            if (distinct.TryGetValue(GetType(), out var known)) return known;
            var all = instances[GetType()];
            var list = all.Where((it, i) => !all.Skip(i + 1).Any(later => later.Value == it.Value)).ToList();
            return distinct[GetType()] = list;
        }
    }

    public override string ToString() => Value;

    [return: NotNullIfNotNull(nameof(it))]
    public static implicit operator string?(TypeSafeEnum? it) => it?.Value;
    public static implicit operator TypeSafeEnum(string value) => ImplicitOperator(value);

    public static TypeSafeEnum ImplicitOperator(string value) =>
        TryGetValue(value, out var found) ? found : throw new InvalidCastException();

    /// <summary>Searches all classes used so far. The last match wins.</summary>
    public static bool TryGetValue(string? value, [NotNullWhen(true)] out TypeSafeEnum? typeSafeEnum)
    {
        typeSafeEnum = null;
        foreach (var list in instances.Values)
            foreach (var it in list)
                if (it.Value == value) typeSafeEnum = it;
        return typeSafeEnum is not null;
    }

    public static T CastedImplicitOperator<T>(string value) where T : TypeSafeEnum =>
        TryGetCastedValue<T>(value, out var found) ? found : throw new InvalidCastException($"there is no {typeof(T).Name} \"{value}\"");

    /// <summary>Searches the values of exactly this class.</summary>
    public static bool TryGetCastedValue<T>(string? value, [NotNullWhen(true)] out T? typeSafeEnum) where T : TypeSafeEnum
    {
        typeSafeEnum = null;
        System.Runtime.CompilerServices.RuntimeHelpers.RunClassConstructor(typeof(T).TypeHandle);
        if (!instances.TryGetValue(typeof(T), out var list)) return false;
        foreach (var it in list)
        {
            if (it.Value != value) continue;
            typeSafeEnum = (T)it;
            return true;
        }
        return false;
    }

    string FindValue()
    {
        // In declaration order, with the fields of base classes last.
        foreach (var field in GetType().GetFields(BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy))
            if (typeof(TypeSafeEnum).IsAssignableFrom(field.FieldType) && ReferenceEquals(field.GetValue(null), this)) return field.Name;
        return "";
    }
}

/// <summary>Declares the class whose values a string field takes.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class TypeSafeEnumAttribute(Type type) : Attribute
{
    public Type Type = type;
}
