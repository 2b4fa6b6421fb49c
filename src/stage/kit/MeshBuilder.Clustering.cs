namespace Velmora.Stage;

public sealed partial class MeshBuilder
{
    /// <summary>Coarser copy for the distance: merges vertices that share a cell and drops the triangles that this collapses.</summary>
    public MeshBuilder ClusterVertices(float cell)
    {
        var coarse = new MeshBuilder();
        var indexByCell = new Dictionary<(int, int, int), int>();
        var counts = new List<int>();
        int[] newIndices = new int[Vertices.Count];
        for (int i = 0; i < Vertices.Count; i++)
        {
            var vertex = Vertices[i];
            var key = ((int)MathF.Floor(vertex.Position.X / cell), (int)MathF.Floor(vertex.Position.Y / cell), (int)MathF.Floor(vertex.Position.Z / cell));
            if (!indexByCell.TryGetValue(key, out int at))
            {
                indexByCell[key] = newIndices[i] = coarse.Vertices.Count;
                coarse.Vertices.Add(vertex);
                counts.Add(1);
                continue;
            }
            newIndices[i] = at;
            float weight = 1f / ++counts[at];
            var average = coarse.Vertices[at];
            coarse.Vertices[at] = average with
            {
                Position = Vector3.Lerp(average.Position, vertex.Position, weight),
                Normal = Vector3.Normalize(Vector3.Lerp(average.Normal, vertex.Normal, weight) + V(0, 1e-6f, 0)),
                Color = Vector3.Lerp(average.Color, vertex.Color, weight), Occlusion = average.Occlusion + (vertex.Occlusion - average.Occlusion) * weight,
            };
        }
        var addedTriangles = new HashSet<(int, int, int)>();
        for (int i = 0; i < Indices.Count; i += 3)
        {
            int a = newIndices[Indices[i]], b = newIndices[Indices[i + 1]], c = newIndices[Indices[i + 2]];
            if (a == b || b == c || c == a) continue;
            int low = Math.Min(a, Math.Min(b, c)), high = Math.Max(a, Math.Max(b, c));
            if (addedTriangles.Add((low, a + b + c - low - high, high))) coarse.AddTriangle(a, b, c);
        }
        return coarse;
    }
}
