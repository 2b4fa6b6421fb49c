namespace Engine;

/// <summary>Corners in the world's space that live for one picture: sprites joined into one call, letters, particles, strips.</summary>
sealed class Soup
{
    internal Vertex[] Corners = new Vertex[4096];
    internal ushort[] Triangles = new ushort[8192];
    internal int CornerCount, TriangleCount;         // the second counts corners of triangles
    internal int Base;                               // first corner of the present call

    internal void Clear() => CornerCount = TriangleCount = Base = 0;

    /// <summary>Room for this many more corners in the present call.</summary>
    internal bool HasRoom(int corners) => CornerCount - Base + corners <= 65000;

    internal Span<Vertex> Take(int corners, out int first)
    {
        if (CornerCount + corners > Corners.Length) Array.Resize(ref Corners, Math.Max(Corners.Length * 2, CornerCount + corners));
        first = CornerCount - Base;
        CornerCount += corners;
        return Corners.AsSpan(CornerCount - corners, corners);
    }

    internal Span<ushort> TakeTriangles(int corners)
    {
        if (TriangleCount + corners > Triangles.Length) Array.Resize(ref Triangles, Math.Max(Triangles.Length * 2, TriangleCount + corners));
        TriangleCount += corners;
        return Triangles.AsSpan(TriangleCount - corners, corners);
    }

    /// <summary>What the material would say about all corners since the given one, they say themselves.</summary>
    internal void Dye(int from, Material material)
    {
        var shader = material.Shader;
        if (shader.Ink == 0) return;
        var ink = Vector4.Clamp(material.ValueOf(shader.Ink), Vector4.Zero, Vector4.One);
        short glow = shader.Glow == 0 ? (short)0 : (short)(Math.Clamp(material.ValueOf(shader.Glow).X, 0, 1) * 32767);
        if (ink == Vector4.One && glow == 0) return;
        foreach (ref var it in Corners.AsSpan(from, CornerCount - from))
        {
            var c = new Vector4(it.Color.R, it.Color.G, it.Color.B, it.Color.A) * ink + new Vector4(0.5f);
            it.Color = new((byte)c.X, (byte)c.Y, (byte)c.Z, (byte)c.W);
            it.Glow = glow;
        }
    }

    /// <summary>Four corners in order around.</summary>
    internal void Quad(in Vertex a, in Vertex b, in Vertex c, in Vertex d)
    {
        if (!HasRoom(4)) return;
        var to = Take(4, out int first);
        (to[0], to[1], to[2], to[3]) = (a, b, c, d);
        var t = TakeTriangles(6);
        t[0] = (ushort)first;
        t[1] = (ushort)(first + 1);
        t[2] = (ushort)(first + 2);
        t[3] = (ushort)first;
        t[4] = (ushort)(first + 2);
        t[5] = (ushort)(first + 3);
    }

    internal void Add(Mesh mesh, int firstTriangle, int count, in Matrix4x4 place)
    {
        var points = mesh.Points;
        var normals = mesh.Normals;
        var colors = mesh.Colors;
        var uv = mesh.Uv();
        var white = new Color32(255, 255, 255);
        var to = Take(points.Length, out int first);
        for (int i = 0; i < points.Length; i++)
            to[i] = new(Vector3.Transform(points[i], place),
                normals != null && i < normals.Length ? Vector3.TransformNormal(normals[i], place) : -Vector3.UnitZ,
                colors != null && i < colors.Length ? colors[i] : white, uv != null && i < uv.Length ? uv[i] : default);
        var corners = TakeTriangles(count);
        for (int i = 0; i < count; i++) corners[i] = (ushort)(first + mesh.CornerAt(firstTriangle + i));
    }
}
