using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>How the points of a hair mesh hang together. Found once for each mesh.</summary>
internal sealed class HairShape
{
    static readonly ConditionalWeakTable<Mesh, Task<HairShape>> known = new();

    public readonly int[] First;                                                          // seams double points: the first one of each place moves for all
    public readonly (int a, int b, float length)[] Edges, Bends;                          // bends: across two triangles that share an edge

    /// <summary>It will be needed soon: a worker begins.</summary>
    public static void Begin(Mesh mesh) => known.GetValue(mesh, static mesh => Workers.Watch(Task.Run(() => new HairShape(mesh))));

    public static HairShape Of(Mesh mesh)
    {
        if (known.TryGetValue(mesh, out var work) && work.Result is var shape && shape.First.Length == mesh.Points.Length) return shape;
        known.AddOrUpdate(mesh, Task.FromResult(shape = new(mesh)));
        return shape;
    }

    HairShape(Mesh mesh)
    {
        var places = new Dictionary<Vector3, int>();
        First = new int[mesh.Points.Length];
        for (int i = 0; i < First.Length; i++)
            First[i] = places.TryGetValue(mesh.Points[i], out int first) ? first : places[mesh.Points[i]] = i;

        var across = new Dictionary<(int, int), int>();
        var bends = new HashSet<(int, int)>();
        for (int i = 0; i + 2 < mesh.Triangles.Length; i += 3)
            for (int side = 0; side < 3; side++)
            {
                var (a, b, tip) = (First[mesh.Triangles[i + side]], First[mesh.Triangles[i + (side + 1) % 3]], First[mesh.Triangles[i + (side + 2) % 3]]);
                if (a == b) continue;
                var edge = a < b ? (a, b) : (b, a);
                if (!across.TryAdd(edge, tip) && across[edge] != tip) bends.Add(across[edge] < tip ? (across[edge], tip) : (tip, across[edge]));
            }
        (int, int, float) Measured((int a, int b) it) => (it.a, it.b, Vector3.Distance(mesh.Points[it.a], mesh.Points[it.b]));
        Edges = [.. Apart(across.Keys).Select(Measured)];
        Bends = [.. Apart(bends.Where(it => !across.ContainsKey(it))).Select(Measured)];
    }

    // Pairs that share a point stand far from each other, so that none has to wait for the one before.
    static IEnumerable<(int, int)> Apart(IEnumerable<(int, int)> pairs) => pairs.Select((pair, i) => (pair, i)).OrderBy(it => it.i % 16).Select(it => it.pair);
}
