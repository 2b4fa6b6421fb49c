using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

public enum StartupPhase { BeforeFirstScene, FirstSceneBuilt, AfterFirstScene }

/// <summary>Marks static methods that are called at program start.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class StartupAttribute(StartupPhase phase, int order = 0) : Attribute
{
    internal StartupPhase Phase => phase;
    internal int Order => order;
}

internal static class StartupMethods
{
    static readonly ConcurrentDictionary<Assembly, (StartupAttribute attribute, MethodInfo method)[]> cache = new();

    /// <summary>Runs those of the given assemblies and all that they reference. .NET loads these lazily, so they are loaded by name.</summary>
    public static void Run(StartupPhase phase, IEnumerable<Assembly> from)
    {
        foreach (var (_, method) in AssembliesBelow(from).SelectMany(Methods).Where(it => it.attribute.Phase == phase).OrderBy(it => it.attribute.Order))
        {
            try { method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, null, null); }
            catch (Exception error) when (error is not HostException) { Log.Error(error); }
        }
    }

    /// <summary>Finds all of them in advance. Slow, but can run on any thread.</summary>
    public static void Preload(IEnumerable<Assembly> from)
    {
        foreach (var assembly in AssembliesBelow(from)) Methods(assembly);
    }

    // Referenced assemblies come first.
    static List<Assembly> AssembliesBelow(IEnumerable<Assembly> from)
    {
        var ordered = new List<Assembly>();
        var seen = new HashSet<string>();
        foreach (var assembly in from) Visit(assembly);
        return ordered;

        void Visit(Assembly assembly)
        {
            if (!seen.Add(assembly.FullName!)) return;
            foreach (var name in assembly.GetReferencedAssemblies())
                if (name.Name!.StartsWith(Host.Title, StringComparison.OrdinalIgnoreCase)) Visit(Assembly.Load(name));
            ordered.Add(assembly);
        }
    }

    static (StartupAttribute attribute, MethodInfo method)[] Methods(Assembly assembly) => cache.GetOrAdd(assembly, static assembly =>
    [
        .. from token in FindMarked(assembly).Distinct()
           let method = (MethodInfo)assembly.ManifestModule.ResolveMethod(token)!
           from attribute in method.GetCustomAttributes<StartupAttribute>()
           select (attribute, method),
    ]);

    // Reads the raw attribute table: reflection over every method takes a tenth of a second.
    static unsafe List<int> FindMarked(Assembly assembly)
    {
        var found = new List<int>();
        if (!assembly.TryGetRawMetadata(out byte* start, out int length)) return found;
        var tables = new MetadataReader(start, length);
        foreach (var handle in tables.CustomAttributes)
        {
            var it = tables.GetCustomAttribute(handle);
            if (it.Parent.Kind == HandleKind.MethodDefinition && it.Constructor.Kind == HandleKind.MemberReference
                && tables.GetMemberReference((MemberReferenceHandle)it.Constructor).Parent is { Kind: HandleKind.TypeReference } type
                && tables.StringComparer.Equals(tables.GetTypeReference((TypeReferenceHandle)type).Name, nameof(StartupAttribute)))
                found.Add(MetadataTokens.GetToken(it.Parent));
        }
        return found;
    }
}
