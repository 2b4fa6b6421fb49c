namespace Engine.Canvases;

/// <summary>Outline of a clipping area in world space, clockwise, with those of the areas around it.</summary>
sealed class ClipPolygon
{
    internal Vector3[] Points = [];
    internal Vector3 Normal;
    internal ClipPolygon? Outer;

    internal bool Contains(Vector3 point)
    {
        for (int i = 0; i < Points.Length; i++)
            if (EdgeFunction(i, point) < 0) return false;
        return Outer?.Contains(point) ?? true;
    }

    /// <summary>Positive on the inner side of an edge.</summary>
    internal float EdgeFunction(int edge, Vector3 point)
    {
        var from = Points[edge];
        return Vector3.Dot(Vector3.Cross(Points[(edge + 1) % Points.Length] - from, point - from), Normal);
    }
}

/// <summary>Writes flat meshes to a batch, clipped to a polygon.</summary>
static class MeshClipper
{
    static GpuVertex[] polygon = new GpuVertex[64], next = new GpuVertex[64];
    static GpuVertex[] vertices = new GpuVertex[256];

    internal static void Write(DynamicBatch batch, Mesh mesh, in Matrix4x4 matrix, Color tint, ClipPolygon? clipPolygon)
    {
        var points = mesh.Positions;
        if (points.Length == 0) return;
        var normal = -new Vector3(matrix.M31, matrix.M32, matrix.M33).Normalized();
        var uv = mesh.GetUv();
        var colors = mesh.Colors;
        Color32 tintBytes = tint;
        if (vertices.Length < points.Length) vertices = new GpuVertex[points.Length * 2];
        bool isCut = false;
        for (int i = 0; i < points.Length; i++)
        {
            var color = tintBytes;
            if (colors != null)
            {
                var c = colors[i];
                color = new((byte)(c.R * tintBytes.R / 255), (byte)(c.G * tintBytes.G / 255), (byte)(c.B * tintBytes.B / 255), (byte)(c.A * tintBytes.A / 255));
            }
            vertices[i] = new(Vector3.Transform(points[i], matrix), normal, color, uv != null ? uv[i] : default);
            isCut |= clipPolygon != null && !clipPolygon.Contains(vertices[i].Position);
        }
        int[] triangles = mesh.Indices;
        if (!isCut)
        {
            if (!batch.HasRoom(points.Length)) return;
            vertices.AsSpan(0, points.Length).CopyTo(batch.AddVertices(points.Length, out int first));
            var to = batch.AddIndices(triangles.Length);
            for (int i = 0; i < triangles.Length; i++) to[i] = (ushort)(first + triangles[i]);
            return;
        }
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            (polygon[0], polygon[1], polygon[2]) = (vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]);
            int count = 3;
            for (var it = clipPolygon; it != null && count > 0; it = it.Outer)
                for (int edge = 0; edge < it.Points.Length && count > 0; edge++) count = Clip(it, edge, count);
            if (count < 3 || !batch.HasRoom(count)) continue;
            polygon.AsSpan(0, count).CopyTo(batch.AddVertices(count, out int first));
            var to = batch.AddIndices((count - 2) * 3);
            for (int k = 0; k < count - 2; k++)
            {
                to[k * 3] = (ushort)first;
                to[k * 3 + 1] = (ushort)(first + k + 1);
                to[k * 3 + 2] = (ushort)(first + k + 2);
            }
        }
    }

    static int Clip(ClipPolygon clipPolygon, int edge, int count)
    {
        int kept = 0;
        var last = polygon[count - 1];
        float lastSide = clipPolygon.EdgeFunction(edge, last.Position);
        for (int i = 0; i < count; i++)
        {
            var now = polygon[i];
            float side = clipPolygon.EdgeFunction(edge, now.Position);
            if (side >= 0 != lastSide >= 0 && kept < next.Length) next[kept++] = side < 0 ? Lerp(last, now, lastSide / (lastSide - side))
                : Lerp(now, last, side / (side - lastSide));         // always from inside, or two triangles would cut their shared edge slightly apart
            if (side >= 0 && kept < next.Length) next[kept++] = now;
            (last, lastSide) = (now, side);
        }
        (polygon, next) = (next, polygon);
        return kept;
    }

    static GpuVertex Lerp(in GpuVertex a, in GpuVertex b, float t)
    {
        var it = a;
        it.Position = Vector3.Lerp(a.Position, b.Position, t);
        it.Uv = Vector2.Lerp(a.Uv, b.Uv, t);
        return it;
    }
}
