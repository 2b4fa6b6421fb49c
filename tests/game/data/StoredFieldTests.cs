using System.Collections;
using System.Reflection;
using Engine;

namespace Velmora.Tests.Game;

/// [Stored] fields are copied with their template. A field that cannot be copied would be lost silently, so it is found here.
public sealed class StoredFieldTests
{
    public static TheoryData<string> Assemblies => new() { "Velmora.Engine", "Velmora.Framework", "Velmora.Game", "Velmora.Stage" };

    [Theory, MemberData(nameof(Assemblies))]
    public void Every_stored_field_can_be_stored(string assembly)
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var mistakes =
            from type in Assembly.Load(assembly).GetTypes()
            from field in type.GetFields(Own)
            where field.IsDefined(typeof(StoredAttribute))
            let mistake = field.IsInitOnly ? "is read-only" : assembly != "Velmora.Engine" && !field.IsPublic
                ? "is not public" : CanStore(field.FieldType) ? null : $"is a {field.FieldType}"
            where mistake != null
            select $"{type.Name}.{field.Name} {mistake}";
        Assert.Empty(mistakes);
    }

    static bool CanStore(Type type)
    {
        if (type.IsGenericParameter || type.IsInterface || type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(object)) return true;
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsDefined(typeof(RecordAttribute), true)) return true;
        if (type.IsArray) return CanStore(type.GetElementType()!);
        if (typeof(Delegate).IsAssignableFrom(type) || typeof(IDictionary).IsAssignableFrom(type)) return false;
        if (type.IsGenericType && (type.IsValueType || typeof(IList).IsAssignableFrom(type))) return type.GetGenericArguments().All(CanStore);
        return type.IsValueType;
    }
}
