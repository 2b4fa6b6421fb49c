namespace Velmora.Stage;

/// <summary>Simplifies a mesh by edge collapse, least visible first. Removed vertices stay as witnesses: near their positions the surface must still
/// have their color, shading and bone weights.</summary>
sealed class MeshSimplifier
{
    const float EdgeTolerance = 1.5f, Broad = 18;            // in pixels: allowed shift of the surface; triangle size at which colors fully count

    readonly List<Vertex> vertices;
    readonly Matrix4x4[] attributes;
    readonly int[] triangles;                                // removed ones begin with -1
    readonly int[] welded;                                   // first vertex at the same position: seams move as one
    readonly List<int>[] around, collapsed;                  // triangles around each vertex; removed vertices near each triangle

    // Result of TryCollapse: what the surface around one vertex would become.
    readonly List<(int a, int b, int c)> fresh = [];
    readonly Dictionary<int, int> replacements = [];         // for the vertices at that position
    readonly HashSet<int> border = [];                       // neighbors that share only one triangle with it

    readonly PriorityQueue<(int spot, int turn), float> queue = new();
    readonly int[] target, versions;                         // versions: counts cost updates; only the latest queue entry is valid

    public MeshSimplifier(MeshBuilder mesh)
    {
        (vertices, triangles) = (mesh.Vertices, [.. mesh.Indices]);
        attributes = [.. vertices.Select(AttributesOf)];
        (welded, target, versions) = (new int[vertices.Count], new int[vertices.Count], new int[vertices.Count]);
        around = new List<int>[vertices.Count];
        var places = new Dictionary<Vector3, int>();
        for (int i = 0; i < welded.Length; i++)
        {
            welded[i] = places.TryAdd(vertices[i].Position, i) ? i : places[vertices[i].Position];
            around[i] = [];
        }
        collapsed = new List<int>[triangles.Length / 3];
        for (int t = 0; t < collapsed.Length; t++)
        {
            collapsed[t] = [];
            int a = welded[triangles[t * 3]], b = welded[triangles[t * 3 + 1]], c = welded[triangles[t * 3 + 2]];
            if (a == b || b == c || c == a) triangles[t * 3] = -1;
            else foreach (int spot in (ReadOnlySpan<int>)[a, b, c]) around[spot].Add(t);
        }
        for (int spot = 0; spot < welded.Length; spot++)
            if (around[spot].Count > 0) UpdateCost(spot);
    }

    public int[] Indices => [.. Enumerable.Range(0, triangles.Length).Where(i => triangles[i - i % 3] >= 0).Select(i => triangles[i])];

    /// <summary>Removes what is invisible where a pixel covers this length. May be called again with a larger one.</summary>
    public void Run(float pixel)
    {
        while (queue.TryPeek(out var next, out float loss) && loss < pixel * pixel)
        {
            queue.Dequeue();
            if (next.turn == versions[next.spot]) Collapse(next.spot, target[next.spot]);
        }
    }

    // All attributes but the position, scaled so that 1 is just visible.
    static Matrix4x4 AttributesOf(Vertex vertex)
    {
        Vector3 hold = default;
        for (int i = 0; i < 4; i++)
        {
            int bone = (int)vertex.Skin.Bones[i] * 3;
            hold += V(Hash(bone), Hash(bone + 1), Hash(bone + 2)) * vertex.Skin.Weights[i];
        }
        return new()
        {
            X = new(vertex.Normal / 0.2f, vertex.Gloss / 0.15f), Y = new(vertex.Color * vertex.Occlusion / 0.06f, vertex.Glow / 0.1f), Z = new(hold / 0.1f, vertex.Sway / 0.1f),
            W = new(vertex.Uv / 0.02f, vertex.Leaf / 0.1f, 0),
        };
    }

    // Finds the neighbor into which it collapses best.
    void UpdateCost(int from)
    {
        float min = float.MaxValue;
        foreach (int t in around[from])
            for (int k = 0; k < 3; k++)
            {
                int to = welded[triangles[t * 3 + k]];
                if (to != from && TryCollapse(from, to) && Error(from, min) is var loss && loss < min) (target[from], min) = (to, loss);
            }
        versions[from]++;
        if (min < float.MaxValue) queue.Enqueue((from, versions[from]), min);
    }

    bool TryCollapse(int from, int to)
    {
        fresh.Clear();
        replacements.Clear();
        border.Clear();
        foreach (int t in around[from])
        {
            for (int k = 0; k < 3; k++)
                if (triangles[t * 3 + k] is var corner && welded[corner] != from && !border.Remove(corner)) border.Add(corner);
            if (VertexAt(t, to) is >= 0 and var replacement) replacements[VertexAt(t, from)] = replacement;
        }
        foreach (int t in around[from])
        {
            if (VertexAt(t, to) >= 0) continue;
            if (!replacements.TryGetValue(VertexAt(t, from), out int replacement)) return false;
            int At(int k) => triangles[t * 3 + k] is var corner && welded[corner] == from ? replacement : corner;
            var (a, b, c) = (At(0), At(1), At(2));
            Vector3 old = FaceNormal(triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]), now = FaceNormal(a, b, c);
            if (Vector3.Dot(old, now) < 0.3f * old.Length() * now.Length()) return false;
            fresh.Add((a, b, c));
        }
        return fresh.Count > 0;
    }

    int VertexAt(int t, int spot)
    {
        for (int k = 0; k < 3; k++)
            if (welded[triangles[t * 3 + k]] == spot) return triangles[t * 3 + k];
        return -1;
    }

    Vector3 FaceNormal(int a, int b, int c) => Vector3.Cross(vertices[b].Position - vertices[a].Position, vertices[c].Position - vertices[a].Position);

    // Squared length that a pixel must cover to hide the collapse.
    float Error(int from, float limit)
    {
        float max = 0;
        foreach (int t in around[from])
        {
            max = MathF.Max(max, Nearest(VertexAt(t, from)).loss);
            foreach (int witness in collapsed[t])
                if (max < limit) max = MathF.Max(max, Nearest(witness).loss);
            if (max >= limit) return max;
        }
        return border.Count == 0 ? max : MathF.Max(max, BorderError(from));
    }

    // At a border the surface could also grow: over a hole, or over another color.
    float BorderError(int from)
    {
        float max = 0;
        foreach (var (a, b, c) in fresh)
            foreach (var (one, other) in ((int, int)[])[(a, b), (b, c), (c, a)])
            {
                var center = (vertices[one].Position + vertices[other].Position) / 2;
                float min = float.MaxValue;
                foreach (int t in around[from]) min = MathF.Min(min, DistanceTo(center, triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]).away);
                max = MathF.Max(max, min);
            }
        return max;
    }

    // The new triangle that is most like this vertex at its position. The smaller the triangle, the less its attributes matter.
    (int at, float loss) Nearest(int corner)
    {
        var (at, min) = (0, float.MaxValue);
        for (int i = 0; i < fresh.Count; i++)
        {
            var (a, b, c) = fresh[i];
            Vector3 x = vertices[a].Position, y = vertices[b].Position, z = vertices[c].Position;
            float size = MathF.Max(Vector3.DistanceSquared(x, y), MathF.Max(Vector3.DistanceSquared(y, z), Vector3.DistanceSquared(z, x)));
            var (loss, shares) = DistanceTo(vertices[corner].Position, a, b, c);
            var other = attributes[a] * shares.X + attributes[b] * shares.Y + attributes[c] * shares.Z - attributes[corner];
            loss += (other.X.LengthSquared() + other.Y.LengthSquared() + other.Z.LengthSquared() + other.W.LengthSquared())
                * size / (Broad * Broad);
            if (loss < min) (at, min) = (i, loss);
        }
        return (at, min);
    }

    // Squared distance from a point to a triangle, and the barycentric weights of the nearest point on it.
    (float away, Vector3 shares) DistanceTo(Vector3 p, int first, int second, int third)
    {
        Vector3 a = vertices[first].Position, b = vertices[second].Position, c = vertices[third].Position, shares = default, n = Vector3.Cross(b - a, c - a);
        float square = n.LengthSquared(), away = float.MaxValue;
        if (square > 1e-20f)
        {
            shares = V(Share(b, c), Share(c, a), Share(a, b));
            if (shares.X >= 0 && shares.Y >= 0 && shares.Z >= 0) away = MathF.Pow(Vector3.Dot(p - a, n), 2) / square;
        }
        if (away == float.MaxValue)
        {
            Edge(a, b, Vector3.UnitX, Vector3.UnitY);
            Edge(b, c, Vector3.UnitY, Vector3.UnitZ);
            Edge(c, a, Vector3.UnitZ, Vector3.UnitX);
        }
        return (away / (EdgeTolerance * EdgeTolerance), shares);

        float Share(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, p - from), n) / square;

        void Edge(Vector3 from, Vector3 to, Vector3 one, Vector3 other)
        {
            float t = Math.Clamp(Vector3.Dot(p - from, to - from) / MathF.Max(Vector3.DistanceSquared(from, to), 1e-14f), 0, 1);
            if (Vector3.DistanceSquared(p, Vector3.Lerp(from, to, t)) is var far && far < away) (away, shares) = (far, Vector3.Lerp(one, other, t));
        }
    }

    void Collapse(int from, int to)
    {
        TryCollapse(from, to);
        var left = new HashSet<int>();
        var kept = new List<int>();
        var touched = new HashSet<int>();
        foreach (int t in around[from])
        {
            left.Add(VertexAt(t, from));
            left.UnionWith(collapsed[t]);
            collapsed[t].Clear();
            bool isKept = VertexAt(t, to) < 0;
            if (isKept) kept.Add(t);
            for (int k = 0; k < 3; k++)
            {
                int spot = welded[triangles[t * 3 + k]];
                if (spot == from) continue;
                touched.Add(spot);
                if (!isKept) around[spot].Remove(t);
            }
            if (!isKept) triangles[t * 3] = -1;
        }
        for (int i = 0; i < kept.Count; i++)
            (triangles[kept[i] * 3], triangles[kept[i] * 3 + 1], triangles[kept[i] * 3 + 2]) = fresh[i];
        around[to].AddRange(kept);
        around[from].Clear();
        foreach (int witness in left) collapsed[kept[Nearest(witness).at]].Add(witness);
        foreach (int spot in touched) UpdateCost(spot);
    }
}
