// Searches all types of the program.
using System.Reflection;

namespace Vorel.Extensions;

public static class TypeExtensions
{
    /// <summary>Includes the type itself.</summary>
    public static Type[] GetDerivedTypes(this Type t) => [.. AppDomain.CurrentDomain.GetTypes(t.IsAssignableFrom)];

    public static IReadOnlyList<Type> GetSubclassTypes(this Type self, bool includeAbstract = false) =>
        AppDomain.CurrentDomain.GetTypes(it => it.IsSubclassOf(self) && (includeAbstract || !it.IsAbstract));

    public static bool ImplementsRawGeneric(this Type self, Type baseType)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(baseType);
        return self.GetInterfaces().Any(it => DefinitionOf(it) == baseType);
    }

    public static bool IsSubclassOfRawGeneric(this Type self, Type baseType)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(baseType);
        for (Type? it = self; it is not null && it != typeof(object); it = it.BaseType)
            if (DefinitionOf(it) == baseType) return true;
        return false;
    }

    static Type DefinitionOf(Type type) => type.IsGenericType ? type.GetGenericTypeDefinition() : type;
}

public static class AppDomainExtensions
{
    static readonly string assemblyPrefix = typeof(AppDomainExtensions).Assembly.GetName().Name!.Split('.')[0] + ".";

    public static IReadOnlyList<Type> GetTypes(this AppDomain self, Predicate<Type> predicate)
    {
        ArgumentNullException.ThrowIfNull(self);
        return [.. LoadAssemblies(self).SelectMany(TypesOf).Where(it => predicate(it))];
    }

    // .NET loads assemblies on first use. The program's own are loaded here, or their types would be missed.
    static List<Assembly> LoadAssemblies(AppDomain domain)
    {
        var assemblies = domain.GetAssemblies().ToList();
        var names = assemblies.Select(static it => it.GetName().Name).ToHashSet();
        for (int i = 0; i < assemblies.Count; i++)
            foreach (var reference in assemblies[i].GetReferencedAssemblies())
                if (reference.Name!.StartsWith(assemblyPrefix, StringComparison.Ordinal) && names.Add(reference.Name)) assemblies.Add(Assembly.Load(reference));
        return assemblies;
    }

    static Type[] TypesOf(Assembly assembly)
    {
        try
        {
            return assembly.GetTypes();
        }
        catch (ReflectionTypeLoadException)
        {
            return [];
        }
    }
}
