namespace Velmora.Stage;

/// <summary>Corners of a shape slide into a neighbour, the least missed first. Each that is gone stays as a witness: near its place, the surface
/// must still have its colour, its light and its bones.</summary>
sealed class Sparing
{
    const float Unseen = 1.5f, Broad = 18;                   // pixels: that an edge may stray; of a triangle whose colours are looked at

    readonly List<Corner> corners;
    readonly Matrix4x4[] traits;
    readonly int[] triangles;                                // those that are gone begin with -1
    readonly int[] spots;                                    // the first corner in the same place: seams move as one
    readonly List<int>[] around, witnesses;                  // of a spot: its triangles; of a triangle: who left there

    // What the surface round one spot would become.
    readonly List<(int a, int b, int c)> fresh = [];
    readonly Dictionary<int, int> heirs = [];                // of the corners in that spot
    readonly HashSet<int> rim = [];                          // neighbours that share only one triangle with it

    readonly PriorityQueue<(int spot, int turn), float> queue = new();
    readonly int[] heirOf, turns;                            // turns: how often it was weighed; only the last time counts

    public Sparing(Shape shape)
    {
        (corners, triangles) = (shape.Corners, [.. shape.Triangles]);
        traits = [.. corners.Select(TraitsOf)];
        (spots, heirOf, turns) = (new int[corners.Count], new int[corners.Count], new int[corners.Count]);
        around = new List<int>[corners.Count];
        var places = new Dictionary<Vector3, int>();
        for (int i = 0; i < spots.Length; i++)
        {
            spots[i] = places.TryAdd(corners[i].Place, i) ? i : places[corners[i].Place];
            around[i] = [];
        }
        witnesses = new List<int>[triangles.Length / 3];
        for (int t = 0; t < witnesses.Length; t++)
        {
            witnesses[t] = [];
            int a = spots[triangles[t * 3]], b = spots[triangles[t * 3 + 1]], c = spots[triangles[t * 3 + 2]];
            if (a == b || b == c || c == a) triangles[t * 3] = -1;
            else foreach (int spot in (ReadOnlySpan<int>)[a, b, c]) around[spot].Add(t);
        }
        for (int spot = 0; spot < spots.Length; spot++)
            if (around[spot].Count > 0) Weigh(spot);
    }

    public int[] Left => [.. Enumerable.Range(0, triangles.Length).Where(i => triangles[i - i % 3] >= 0).Select(i => triangles[i])];

    /// <summary>May be called again for longer pixels.</summary>
    public void Run(float pixel)
    {
        while (queue.TryPeek(out var next, out float loss) && loss < pixel * pixel)
        {
            queue.Dequeue();
            if (next.turn == turns[next.spot]) Leave(next.spot, heirOf[next.spot]);
        }
    }

    // All but its place, in steps that one just sees.
    static Matrix4x4 TraitsOf(Corner c)
    {
        Vector3 hold = default;
        for (int i = 0; i < 4; i++)
        {
            int bone = (int)c.Hold.Bones[i] * 3;
            hold += V(Hash(bone), Hash(bone + 1), Hash(bone + 2)) * c.Hold.Weights[i];
        }
        return new()
        {
            X = new(c.Normal / 0.2f, c.Gloss / 0.15f), Y = new(c.Ink * c.Open / 0.06f, c.Glow / 0.1f), Z = new(hold / 0.1f, c.Sway / 0.1f),
            W = new(c.Uv / 0.02f, c.Leaf / 0.1f, 0),
        };
    }

    // Into which neighbour it slides best.
    void Weigh(int from)
    {
        float least = float.MaxValue;
        foreach (int t in around[from])
            for (int k = 0; k < 3; k++)
            {
                int to = spots[triangles[t * 3 + k]];
                if (to != from && Foresee(from, to) && Loss(from, least) is var loss && loss < least) (heirOf[from], least) = (to, loss);
            }
        turns[from]++;
        if (least < float.MaxValue) queue.Enqueue((from, turns[from]), least);
    }

    bool Foresee(int from, int to)
    {
        fresh.Clear();
        heirs.Clear();
        rim.Clear();
        foreach (int t in around[from])
        {
            for (int k = 0; k < 3; k++)
                if (triangles[t * 3 + k] is var corner && spots[corner] != from && !rim.Remove(corner)) rim.Add(corner);
            if (CornerAt(t, to) is >= 0 and var heir) heirs[CornerAt(t, from)] = heir;
        }
        foreach (int t in around[from])
        {
            if (CornerAt(t, to) >= 0) continue;
            if (!heirs.TryGetValue(CornerAt(t, from), out int heir)) return false;
            int At(int k) => triangles[t * 3 + k] is var corner && spots[corner] == from ? heir : corner;
            var (a, b, c) = (At(0), At(1), At(2));
            Vector3 old = Facing(triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]), now = Facing(a, b, c);
            if (Vector3.Dot(old, now) < 0.3f * old.Length() * now.Length()) return false;
            fresh.Add((a, b, c));
        }
        return fresh.Count > 0;
    }

    int CornerAt(int t, int spot)
    {
        for (int k = 0; k < 3; k++)
            if (spots[triangles[t * 3 + k]] == spot) return triangles[t * 3 + k];
        return -1;
    }

    Vector3 Facing(int a, int b, int c) => Vector3.Cross(corners[b].Place - corners[a].Place, corners[c].Place - corners[a].Place);

    // The square of the length that a pixel must cover before one does not see it.
    float Loss(int from, float limit)
    {
        float most = 0;
        foreach (int t in around[from])
        {
            most = MathF.Max(most, Nearest(CornerAt(t, from)).loss);
            foreach (int witness in witnesses[t])
                if (most < limit) most = MathF.Max(most, Nearest(witness).loss);
            if (most >= limit) return most;
        }
        return rim.Count == 0 ? most : MathF.Max(most, Overhang(from));
    }

    // At a rim the surface could also grow: over a hole, or over the other colour.
    float Overhang(int from)
    {
        float most = 0;
        foreach (var (a, b, c) in fresh)
            foreach (var (one, other) in ((int, int)[])[(a, b), (b, c), (c, a)])
            {
                var middle = (corners[one].Place + corners[other].Place) / 2;
                float least = float.MaxValue;
                foreach (int t in around[from]) least = MathF.Min(least, Away(middle, triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]).away);
                most = MathF.Max(most, least);
            }
        return most;
    }

    // Among the fresh triangles, the one that is most like this corner at its place. The smaller it is, the less its colours matter.
    (int at, float loss) Nearest(int corner)
    {
        var (at, least) = (0, float.MaxValue);
        for (int i = 0; i < fresh.Count; i++)
        {
            var (a, b, c) = fresh[i];
            Vector3 x = corners[a].Place, y = corners[b].Place, z = corners[c].Place;
            float size = MathF.Max(Vector3.DistanceSquared(x, y), MathF.Max(Vector3.DistanceSquared(y, z), Vector3.DistanceSquared(z, x)));
            var (loss, shares) = Away(corners[corner].Place, a, b, c);
            var other = traits[a] * shares.X + traits[b] * shares.Y + traits[c] * shares.Z - traits[corner];
            loss += (other.X.LengthSquared() + other.Y.LengthSquared() + other.Z.LengthSquared() + other.W.LengthSquared())
                * size / (Broad * Broad);
            if (loss < least) (at, least) = (i, loss);
        }
        return (at, least);
    }

    // How far a place is from a triangle, squared, and what the three corners have in the nearest place on it.
    (float away, Vector3 shares) Away(Vector3 p, int first, int second, int third)
    {
        Vector3 a = corners[first].Place, b = corners[second].Place, c = corners[third].Place, shares = default, n = Vector3.Cross(b - a, c - a);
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
        return (away / (Unseen * Unseen), shares);

        float Share(Vector3 from, Vector3 to) => Vector3.Dot(Vector3.Cross(to - from, p - from), n) / square;

        void Edge(Vector3 from, Vector3 to, Vector3 one, Vector3 other)
        {
            float t = Math.Clamp(Vector3.Dot(p - from, to - from) / MathF.Max(Vector3.DistanceSquared(from, to), 1e-14f), 0, 1);
            if (Vector3.DistanceSquared(p, Vector3.Lerp(from, to, t)) is var far && far < away) (away, shares) = (far, Vector3.Lerp(one, other, t));
        }
    }

    void Leave(int from, int to)
    {
        Foresee(from, to);
        var left = new HashSet<int>();
        var kept = new List<int>();
        var touched = new HashSet<int>();
        foreach (int t in around[from])
        {
            left.Add(CornerAt(t, from));
            left.UnionWith(witnesses[t]);
            witnesses[t].Clear();
            bool isKept = CornerAt(t, to) < 0;
            if (isKept) kept.Add(t);
            for (int k = 0; k < 3; k++)
            {
                int spot = spots[triangles[t * 3 + k]];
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
        foreach (int witness in left) witnesses[kept[Nearest(witness).at]].Add(witness);
        foreach (int spot in touched) Weigh(spot);
    }
}
