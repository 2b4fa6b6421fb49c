namespace Velmora.Stage;

/// <summary>Simplifies a mesh by edge collapse, least visible first. Removed vertices stay as witnesses: near their positions the surface must still
/// have their color, shading and bone weights.</summary>
sealed class MeshSimplifier
{
    const float EdgeTolerance = 1.5f, FullColorSize = 18;    // in pixels: allowed shift of the surface; triangle size at which colors fully count

    readonly List<Vertex> vertices;
    readonly Matrix4x4[] attributes;
    readonly int[] triangles;                                // removed ones begin with -1
    readonly int[] welded;                                   // first vertex at the same position: seams move as one
    readonly List<int>[] adjacentTriangles, witnesses;       // triangles around each vertex; removed vertices near each triangle

    // Result of TryCollapse: what the surface around one vertex would become.
    readonly List<(int a, int b, int c)> newTriangles = [];
    readonly Dictionary<int, int> replacements = [];         // for the vertices at that position
    readonly HashSet<int> border = [];                       // neighbors that share only one triangle with it

    readonly PriorityQueue<(int vertex, int version), float> queue = new();
    readonly int[] targets, versions;                        // versions: counts cost updates; only the latest queue entry is valid

    public MeshSimplifier(MeshBuilder mesh)
    {
        (vertices, triangles) = (mesh.Vertices, [.. mesh.Indices]);
        attributes = [.. vertices.Select(AttributesOf)];
        (welded, targets, versions) = (new int[vertices.Count], new int[vertices.Count], new int[vertices.Count]);
        adjacentTriangles = new List<int>[vertices.Count];
        var indexByPosition = new Dictionary<Vector3, int>();
        for (int i = 0; i < welded.Length; i++)
        {
            welded[i] = indexByPosition.TryAdd(vertices[i].Position, i) ? i : indexByPosition[vertices[i].Position];
            adjacentTriangles[i] = [];
        }
        witnesses = new List<int>[triangles.Length / 3];
        for (int t = 0; t < witnesses.Length; t++)
        {
            witnesses[t] = [];
            int a = welded[triangles[t * 3]], b = welded[triangles[t * 3 + 1]], c = welded[triangles[t * 3 + 2]];
            if (a == b || b == c || c == a) triangles[t * 3] = -1;
            else foreach (int vertex in (ReadOnlySpan<int>)[a, b, c]) adjacentTriangles[vertex].Add(t);
        }
        for (int vertex = 0; vertex < welded.Length; vertex++)
            if (adjacentTriangles[vertex].Count > 0) UpdateCost(vertex);
    }

    public int[] Indices => [.. Enumerable.Range(0, triangles.Length).Where(i => triangles[i - i % 3] >= 0).Select(i => triangles[i])];

    /// <summary>Removes what is invisible where a pixel covers this length. May be called again with a larger one.</summary>
    public void Run(float unitsPerPixel)
    {
        while (queue.TryPeek(out var next, out float error) && error < unitsPerPixel * unitsPerPixel)
        {
            queue.Dequeue();
            if (next.version == versions[next.vertex]) Collapse(next.vertex, targets[next.vertex]);
        }
    }

    // All attributes but the position, scaled so that 1 is just visible.
    static Matrix4x4 AttributesOf(Vertex vertex)
    {
        Vector3 boneSignature = default;
        for (int i = 0; i < 4; i++)
        {
            int bone = (int)vertex.Skin.Bones[i] * 3;
            boneSignature += V(Hash(bone), Hash(bone + 1), Hash(bone + 2)) * vertex.Skin.Weights[i];
        }
        return new()
        {
            X = new(vertex.Normal / 0.2f, vertex.Gloss / 0.15f), Y = new(vertex.Color * vertex.Occlusion / 0.06f, vertex.Glow / 0.1f),
            Z = new(boneSignature / 0.1f, vertex.Sway / 0.1f),
            W = new(vertex.Uv / 0.02f, vertex.Leaf / 0.1f, 0),
        };
    }

    // Finds the neighbor into which it collapses best.
    void UpdateCost(int from)
    {
        float min = float.MaxValue;
        foreach (int t in adjacentTriangles[from])
            for (int k = 0; k < 3; k++)
            {
                int to = welded[triangles[t * 3 + k]];
                if (to != from && TryCollapse(from, to) && Error(from, min) is var error && error < min) (targets[from], min) = (to, error);
            }
        versions[from]++;
        if (min < float.MaxValue) queue.Enqueue((from, versions[from]), min);
    }

    bool TryCollapse(int from, int to)
    {
        newTriangles.Clear();
        replacements.Clear();
        border.Clear();
        foreach (int t in adjacentTriangles[from])
        {
            for (int k = 0; k < 3; k++)
                if (triangles[t * 3 + k] is var corner && welded[corner] != from && !border.Remove(corner)) border.Add(corner);
            if (VertexAt(t, to) is >= 0 and var replacement) replacements[VertexAt(t, from)] = replacement;
        }
        foreach (int t in adjacentTriangles[from])
        {
            if (VertexAt(t, to) >= 0) continue;
            if (!replacements.TryGetValue(VertexAt(t, from), out int replacement)) return false;
            int At(int k) => triangles[t * 3 + k] is var corner && welded[corner] == from ? replacement : corner;
            var (a, b, c) = (At(0), At(1), At(2));
            Vector3 old = FaceNormal(triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]), now = FaceNormal(a, b, c);
            if (Vector3.Dot(old, now) < 0.3f * old.Length() * now.Length()) return false;
            newTriangles.Add((a, b, c));
        }
        return newTriangles.Count > 0;
    }

    int VertexAt(int t, int vertex)
    {
        for (int k = 0; k < 3; k++)
            if (welded[triangles[t * 3 + k]] == vertex) return triangles[t * 3 + k];
        return -1;
    }

    Vector3 FaceNormal(int a, int b, int c) => Vector3.Cross(vertices[b].Position - vertices[a].Position, vertices[c].Position - vertices[a].Position);

    // Squared length that a pixel must cover to hide the collapse.
    float Error(int from, float limit)
    {
        float max = 0;
        foreach (int t in adjacentTriangles[from])
        {
            max = MathF.Max(max, Nearest(VertexAt(t, from)).error);
            foreach (int witness in witnesses[t])
                if (max < limit) max = MathF.Max(max, Nearest(witness).error);
            if (max >= limit) return max;
        }
        return border.Count == 0 ? max : MathF.Max(max, BorderError(from));
    }

    // At a border the surface could also grow: over a hole, or over another color.
    float BorderError(int from)
    {
        float max = 0;
        foreach (var (a, b, c) in newTriangles)
            foreach (var (one, other) in ((int, int)[])[(a, b), (b, c), (c, a)])
            {
                var center = (vertices[one].Position + vertices[other].Position) / 2;
                float min = float.MaxValue;
                foreach (int t in adjacentTriangles[from])
                    min = MathF.Min(min, DistanceTo(center, triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]).squaredDistance);
                max = MathF.Max(max, min);
            }
        return max;
    }

    // The new triangle that is most like this vertex at its position. The smaller the triangle, the less its attributes matter.
    (int at, float error) Nearest(int vertex)
    {
        var (at, min) = (0, float.MaxValue);
        for (int i = 0; i < newTriangles.Count; i++)
        {
            var (a, b, c) = newTriangles[i];
            Vector3 x = vertices[a].Position, y = vertices[b].Position, z = vertices[c].Position;
            float size = MathF.Max(Vector3.DistanceSquared(x, y), MathF.Max(Vector3.DistanceSquared(y, z), Vector3.DistanceSquared(z, x)));
            var (error, weights) = DistanceTo(vertices[vertex].Position, a, b, c);
            var difference = attributes[a] * weights.X + attributes[b] * weights.Y + attributes[c] * weights.Z - attributes[vertex];
            error += (difference.X.LengthSquared() + difference.Y.LengthSquared() + difference.Z.LengthSquared() + difference.W.LengthSquared())
                * size / (FullColorSize * FullColorSize);
            if (error < min) (at, min) = (i, error);
        }
        return (at, min);
    }

    // Squared distance from a point to a triangle, and the barycentric weights of the nearest point on it.
    (float squaredDistance, Vector3 weights) DistanceTo(Vector3 p, int first, int second, int third)
    {
        Vector3 a = vertices[first].Position, b = vertices[second].Position, c = vertices[third].Position, weights = default, n = Vector3.Cross(b - a, c - a);
        float square = n.LengthSquared(), squaredDistance = float.MaxValue;
        if (square > 1e-20f)
        {
            weights = V(Share(b, c), Share(c, a), Share(a, b));
            if (weights.X >= 0 && weights.Y >= 0 && weights.Z >= 0) squaredDistance = MathF.Pow(Vector3.Dot(p - a, n), 2) / square;
        }
        if (squaredDistance == float.MaxValue)
        {
            Edge(a, b, Vector3.UnitX, Vector3.UnitY);
            Edge(b, c, Vector3.UnitY, Vector3.UnitZ);
            Edge(c, a, Vector3.UnitZ, Vector3.UnitX);
        }
        return (squaredDistance / (EdgeTolerance * EdgeTolerance), weights);

        float Share(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, p - from), n) / square;

        void Edge(Vector3 from, Vector3 to, Vector3 one, Vector3 other)
        {
            float t = Math.Clamp(Vector3.Dot(p - from, to - from) / MathF.Max(Vector3.DistanceSquared(from, to), 1e-14f), 0, 1);
            if (Vector3.DistanceSquared(p, Vector3.Lerp(from, to, t)) is var far && far < squaredDistance)
                (squaredDistance, weights) = (far, Vector3.Lerp(one, other, t));
        }
    }

    void Collapse(int from, int to)
    {
        TryCollapse(from, to);
        var removed = new HashSet<int>();
        var kept = new List<int>();
        var neighbors = new HashSet<int>();
        foreach (int t in adjacentTriangles[from])
        {
            removed.Add(VertexAt(t, from));
            removed.UnionWith(witnesses[t]);
            witnesses[t].Clear();
            bool isKept = VertexAt(t, to) < 0;
            if (isKept) kept.Add(t);
            for (int k = 0; k < 3; k++)
            {
                int vertex = welded[triangles[t * 3 + k]];
                if (vertex == from) continue;
                neighbors.Add(vertex);
                if (!isKept) adjacentTriangles[vertex].Remove(t);
            }
            if (!isKept) triangles[t * 3] = -1;
        }
        for (int i = 0; i < kept.Count; i++)
            (triangles[kept[i] * 3], triangles[kept[i] * 3 + 1], triangles[kept[i] * 3 + 2]) = newTriangles[i];
        adjacentTriangles[to].AddRange(kept);
        adjacentTriangles[from].Clear();
        foreach (int witness in removed) witnesses[kept[Nearest(witness).at]].Add(witness);
        foreach (int vertex in neighbors) UpdateCost(vertex);
    }
}
