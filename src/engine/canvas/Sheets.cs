namespace Engine.Canvases;

/// <summary>The outline of a window, in the world, with those of the windows around it. It runs clockwise.</summary>
sealed class Sheet
{
    internal Vector3[] Edge = [];
    internal Vector3 Normal;
    internal Sheet? Outer;

    internal bool Has(Vector3 point)
    {
        for (int i = 0; i < Edge.Length; i++)
            if (Inside(i, point) < 0) return false;
        return Outer?.Has(point) ?? true;
    }

    /// <summary>Above 0 on the inner side of one edge.</summary>
    internal float Inside(int edge, Vector3 point)
    {
        var from = Edge[edge];
        return Vector3.Dot(Vector3.Cross(Edge[(edge + 1) % Edge.Length] - from, point - from), Normal);
    }
}

/// <summary>Writes flat shapes and cuts off what lies outside of a window.</summary>
static class Sheets
{
    static Vertex[] polygon = new Vertex[64], next = new Vertex[64];
    static Vertex[] corners = new Vertex[256];

    internal static void Write(Soup soup, Mesh mesh, in Matrix4x4 place, Color paint, Sheet? window)
    {
        var points = mesh.Points;
        if (points.Length == 0) return;
        var normal = -new Vector3(place.M31, place.M32, place.M33).Unit();
        var uv = mesh.Uv();
        var colors = mesh.Colors;
        Color32 whole = paint;
        if (corners.Length < points.Length) corners = new Vertex[points.Length * 2];
        bool isCut = false;
        for (int i = 0; i < points.Length; i++)
        {
            var color = whole;
            if (colors != null)
            {
                var c = colors[i];
                color = new((byte)(c.R * whole.R / 255), (byte)(c.G * whole.G / 255), (byte)(c.B * whole.B / 255), (byte)(c.A * whole.A / 255));
            }
            corners[i] = new(Vector3.Transform(points[i], place), normal, color, uv != null ? uv[i] : default);
            isCut |= window != null && !window.Has(corners[i].Point);
        }
        int[] triangles = mesh.Triangles;
        if (!isCut)
        {
            if (!soup.HasRoom(points.Length)) return;
            corners.AsSpan(0, points.Length).CopyTo(soup.Take(points.Length, out int first));
            var to = soup.TakeTriangles(triangles.Length);
            for (int i = 0; i < triangles.Length; i++) to[i] = (ushort)(first + triangles[i]);
            return;
        }
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            (polygon[0], polygon[1], polygon[2]) = (corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]);
            int count = 3;
            for (var it = window; it != null && count > 0; it = it.Outer)
                for (int edge = 0; edge < it.Edge.Length && count > 0; edge++) count = Cut(it, edge, count);
            if (count < 3 || !soup.HasRoom(count)) continue;
            polygon.AsSpan(0, count).CopyTo(soup.Take(count, out int first));
            var to = soup.TakeTriangles((count - 2) * 3);
            for (int k = 0; k < count - 2; k++)
            {
                to[k * 3] = (ushort)first;
                to[k * 3 + 1] = (ushort)(first + k + 1);
                to[k * 3 + 2] = (ushort)(first + k + 2);
            }
        }
    }

    static int Cut(Sheet window, int edge, int count)
    {
        int kept = 0;
        var last = polygon[count - 1];
        float lastSide = window.Inside(edge, last.Point);
        for (int i = 0; i < count; i++)
        {
            var now = polygon[i];
            float side = window.Inside(edge, now.Point);
            if (side >= 0 != lastSide >= 0 && kept < next.Length) next[kept++] = side < 0 ? Between(last, now, lastSide / (lastSide - side))
                : Between(now, last, side / (side - lastSide));      // from inside, or two triangles would cut their common edge a hair apart
            if (side >= 0 && kept < next.Length) next[kept++] = now;
            (last, lastSide) = (now, side);
        }
        (polygon, next) = (next, polygon);
        return kept;
    }

    static Vertex Between(in Vertex a, in Vertex b, float t)
    {
        var it = a;
        it.Point = Vector3.Lerp(a.Point, b.Point, t);
        it.Uv = Vector2.Lerp(a.Uv, b.Uv, t);
        return it;
    }
}
