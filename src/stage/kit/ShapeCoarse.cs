namespace Velmora.Stage;

public sealed partial class Shape
{
    /// <summary>The same form for the distance: corners that share a cell become one, and triangles that this flattens go.</summary>
    public Shape Coarser(float cell)
    {
        var coarse = new Shape();
        var places = new Dictionary<(int, int, int), int>();
        var counts = new List<int>();
        int[] moved = new int[Corners.Count];
        for (int i = 0; i < Corners.Count; i++)
        {
            var c = Corners[i];
            var key = ((int)MathF.Floor(c.Place.X / cell), (int)MathF.Floor(c.Place.Y / cell), (int)MathF.Floor(c.Place.Z / cell));
            if (!places.TryGetValue(key, out int at))
            {
                places[key] = moved[i] = coarse.Corners.Count;
                coarse.Corners.Add(c);
                counts.Add(1);
                continue;
            }
            moved[i] = at;
            float share = 1f / ++counts[at];
            var sum = coarse.Corners[at];
            coarse.Corners[at] = sum with
            {
                Place = Vector3.Lerp(sum.Place, c.Place, share), Normal = Vector3.Normalize(Vector3.Lerp(sum.Normal, c.Normal, share) + V(0, 1e-6f, 0)),
                Ink = Vector3.Lerp(sum.Ink, c.Ink, share), Open = sum.Open + (c.Open - sum.Open) * share,
            };
        }
        var known = new HashSet<(int, int, int)>();
        for (int i = 0; i < Triangles.Count; i += 3)
        {
            int a = moved[Triangles[i]], b = moved[Triangles[i + 1]], c = moved[Triangles[i + 2]];
            if (a == b || b == c || c == a) continue;
            int low = Math.Min(a, Math.Min(b, c)), high = Math.Max(a, Math.Max(b, c));
            if (known.Add((low, a + b + c - low - high, high))) coarse.Triangle(a, b, c);
        }
        return coarse;
    }
}
