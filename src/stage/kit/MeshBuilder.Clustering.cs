namespace Velmora.Stage;

public sealed partial class MeshBuilder
{
    /// <summary>Coarser copy for the distance: merges vertices that share a cell and drops the triangles that this collapses.</summary>
    public MeshBuilder ClusterVertices(float cell)
    {
        var coarse = new MeshBuilder();
        var places = new Dictionary<(int, int, int), int>();
        var counts = new List<int>();
        int[] moved = new int[Vertices.Count];
        for (int i = 0; i < Vertices.Count; i++)
        {
            var vertex = Vertices[i];
            var key = ((int)MathF.Floor(vertex.Position.X / cell), (int)MathF.Floor(vertex.Position.Y / cell), (int)MathF.Floor(vertex.Position.Z / cell));
            if (!places.TryGetValue(key, out int at))
            {
                places[key] = moved[i] = coarse.Vertices.Count;
                coarse.Vertices.Add(vertex);
                counts.Add(1);
                continue;
            }
            moved[i] = at;
            float share = 1f / ++counts[at];
            var sum = coarse.Vertices[at];
            coarse.Vertices[at] = sum with
            {
                Position = Vector3.Lerp(sum.Position, vertex.Position, share), Normal = Vector3.Normalize(Vector3.Lerp(sum.Normal, vertex.Normal, share) + V(0, 1e-6f, 0)),
                Color = Vector3.Lerp(sum.Color, vertex.Color, share), Occlusion = sum.Occlusion + (vertex.Occlusion - sum.Occlusion) * share,
            };
        }
        var known = new HashSet<(int, int, int)>();
        for (int i = 0; i < Indices.Count; i += 3)
        {
            int a = moved[Indices[i]], b = moved[Indices[i + 1]], c = moved[Indices[i + 2]];
            if (a == b || b == c || c == a) continue;
            int low = Math.Min(a, Math.Min(b, c)), high = Math.Max(a, Math.Max(b, c));
            if (known.Add((low, a + b + c - low - high, high))) coarse.AddTriangle(a, b, c);
        }
        return coarse;
    }
}
