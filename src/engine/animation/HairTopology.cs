using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Connectivity of a hair mesh, computed once for each mesh.</summary>
internal sealed class HairTopology
{
    static readonly ConditionalWeakTable<Mesh, Task<HairTopology>> cache = new();

    public readonly int[] WeldMap;                                                        // seams duplicate vertices: the first one moves for all
    public readonly (int a, int b, float length)[] Edges, Bends;                          // bends: opposite vertices of triangles that share an edge

    /// <summary>Starts computing it on a worker thread.</summary>
    public static void Preload(Mesh mesh) => cache.GetValue(mesh, static mesh => BackgroundTasks.Track(Task.Run(() => new HairTopology(mesh))));

    public static HairTopology Of(Mesh mesh)
    {
        if (cache.TryGetValue(mesh, out var task) && task.Result is var topology && topology.WeldMap.Length == mesh.Positions.Length) return topology;
        cache.AddOrUpdate(mesh, Task.FromResult(topology = new(mesh)));
        return topology;
    }

    HairTopology(Mesh mesh)
    {
        var indexByPosition = new Dictionary<Vector3, int>();
        WeldMap = new int[mesh.Positions.Length];
        for (int i = 0; i < WeldMap.Length; i++)
            WeldMap[i] = indexByPosition.TryGetValue(mesh.Positions[i], out int first) ? first : indexByPosition[mesh.Positions[i]] = i;

        var oppositeVertices = new Dictionary<(int, int), int>();
        var bends = new HashSet<(int, int)>();
        for (int i = 0; i + 2 < mesh.Indices.Length; i += 3)
            for (int side = 0; side < 3; side++)
            {
                var (a, b, opposite) = (WeldMap[mesh.Indices[i + side]], WeldMap[mesh.Indices[i + (side + 1) % 3]], WeldMap[mesh.Indices[i + (side + 2) % 3]]);
                if (a == b) continue;
                var edge = a < b ? (a, b) : (b, a);
                if (!oppositeVertices.TryAdd(edge, opposite) && oppositeVertices[edge] != opposite)
                    bends.Add(oppositeVertices[edge] < opposite ? (oppositeVertices[edge], opposite) : (opposite, oppositeVertices[edge]));
            }
        (int, int, float) Measured((int a, int b) it) => (it.a, it.b, Vector3.Distance(mesh.Positions[it.a], mesh.Positions[it.b]));
        Edges = [.. Interleave(oppositeVertices.Keys).Select(Measured)];
        Bends = [.. Interleave(bends.Where(it => !oppositeVertices.ContainsKey(it))).Select(Measured)];
    }

    // Keeps pairs that share a vertex far apart, so that the processor need not wait for the result of the previous pair.
    static IEnumerable<(int, int)> Interleave(IEnumerable<(int, int)> pairs) => pairs.Select((pair, i) => (pair, i)).OrderBy(it => it.i % 16).Select(it => it.pair);
}
