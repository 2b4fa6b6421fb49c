using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

public enum Moment { BeforeFirstScene, FirstSceneBuilt, AfterFirstScene }

/// <summary>On static methods that the start of the program calls.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class AtAttribute(Moment moment, int order = 0) : Attribute
{
    internal Moment Moment => moment;
    internal int Order => order;
}

internal static class Moments
{
    static readonly ConcurrentDictionary<Assembly, (AtAttribute at, MethodInfo method)[]> known = new();

    /// <summary>In the given assemblies and all that they refer to: .NET loads those late, so they are asked for by name.</summary>
    public static void Reach(Moment moment, IEnumerable<Assembly> from)
    {
        foreach (var (_, method) in AssembliesBelow(from).SelectMany(Methods).Where(it => it.at.Moment == moment).OrderBy(it => it.at.Order))
        {
            try { method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, null, null); }
            catch (Exception error) when (error is not HostException) { Log.Error(error); }
        }
    }

    /// <summary>Looks for all of them. That takes a while, and any thread can do it.</summary>
    public static void Know(IEnumerable<Assembly> from)
    {
        foreach (var assembly in AssembliesBelow(from)) Methods(assembly);
    }

    // Those referred to come first.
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

    static (AtAttribute at, MethodInfo method)[] Methods(Assembly assembly) => known.GetOrAdd(assembly, static assembly =>
    [
        .. from token in Marked(assembly).Distinct()
           let method = (MethodInfo)assembly.ManifestModule.ResolveMethod(token)!
           from at in method.GetCustomAttributes<AtAttribute>()
           select (at, method),
    ]);

    // Read from the table of attributes as it lies in the file: asking every method takes a tenth of a second.
    static unsafe List<int> Marked(Assembly assembly)
    {
        var found = new List<int>();
        if (!assembly.TryGetRawMetadata(out byte* start, out int length)) return found;
        var tables = new MetadataReader(start, length);
        foreach (var handle in tables.CustomAttributes)
        {
            var it = tables.GetCustomAttribute(handle);
            if (it.Parent.Kind == HandleKind.MethodDefinition && it.Constructor.Kind == HandleKind.MemberReference
                && tables.GetMemberReference((MemberReferenceHandle)it.Constructor).Parent is { Kind: HandleKind.TypeReference } type
                && tables.StringComparer.Equals(tables.GetTypeReference((TypeReferenceHandle)type).Name, nameof(AtAttribute)))
                found.Add(MetadataTokens.GetToken(it.Parent));
        }
        return found;
    }
}
