namespace Engine;

/// <summary>World-space vertices that are rebuilt in each frame: merged sprites, glyphs, particles, trails.</summary>
sealed class DynamicBatch
{
    internal GpuVertex[] Vertices = new GpuVertex[4096];
    internal ushort[] Indices = new ushort[8192];
    internal int VertexCount, IndexCount;
    internal int BaseVertex;                         // first vertex of the current draw call

    internal void Clear() => VertexCount = IndexCount = BaseVertex = 0;

    /// <summary>True if the current draw call has room for this many more vertices.</summary>
    internal bool HasRoom(int vertices) => VertexCount - BaseVertex + vertices <= 65000;

    internal Span<GpuVertex> AddVertices(int count, out int first)
    {
        if (VertexCount + count > Vertices.Length) Array.Resize(ref Vertices, Math.Max(Vertices.Length * 2, VertexCount + count));
        first = VertexCount - BaseVertex;
        VertexCount += count;
        return Vertices.AsSpan(VertexCount - count, count);
    }

    internal Span<ushort> AddIndices(int count)
    {
        if (IndexCount + count > Indices.Length) Array.Resize(ref Indices, Math.Max(Indices.Length * 2, IndexCount + count));
        IndexCount += count;
        return Indices.AsSpan(IndexCount - count, count);
    }

    /// <summary>Writes the material's tint and glow into the vertices from the given one on, so that materials can share a draw call.</summary>
    internal void ApplyTint(int from, Material material)
    {
        var shader = material.Shader;
        if (shader.VertexTintProperty == 0) return;
        var color = Vector4.Clamp(material.ValueOf(shader.VertexTintProperty), Vector4.Zero, Vector4.One);
        short glow = shader.VertexGlowProperty == 0 ? (short)0 : (short)(Math.Clamp(material.ValueOf(shader.VertexGlowProperty).X, 0, 1) * 32767);
        if (color == Vector4.One && glow == 0) return;
        foreach (ref var it in Vertices.AsSpan(from, VertexCount - from))
        {
            var c = new Vector4(it.Color.R, it.Color.G, it.Color.B, it.Color.A) * color + new Vector4(0.5f);
            it.Color = new((byte)c.X, (byte)c.Y, (byte)c.Z, (byte)c.W);
            it.Glow = glow;
        }
    }

    /// <summary>Adds four vertices, in order around the quad.</summary>
    internal void AddQuad(in GpuVertex a, in GpuVertex b, in GpuVertex c, in GpuVertex d)
    {
        if (!HasRoom(4)) return;
        var to = AddVertices(4, out int first);
        (to[0], to[1], to[2], to[3]) = (a, b, c, d);
        var t = AddIndices(6);
        t[0] = (ushort)first;
        t[1] = (ushort)(first + 1);
        t[2] = (ushort)(first + 2);
        t[3] = (ushort)first;
        t[4] = (ushort)(first + 2);
        t[5] = (ushort)(first + 3);
    }

    internal void AddMesh(Mesh mesh, int firstIndex, int count, in Matrix4x4 matrix)
    {
        var points = mesh.Positions;
        var normals = mesh.Normals;
        var colors = mesh.Colors;
        var uv = mesh.GetUv();
        var white = new Color32(255, 255, 255);
        var to = AddVertices(points.Length, out int first);
        for (int i = 0; i < points.Length; i++)
            to[i] = new(Vector3.Transform(points[i], matrix),
                normals != null && i < normals.Length ? Vector3.TransformNormal(normals[i], matrix) : -Vector3.UnitZ,
                colors != null && i < colors.Length ? colors[i] : white, uv != null && i < uv.Length ? uv[i] : default);
        var indices = AddIndices(count);
        for (int i = 0; i < count; i++) indices[i] = (ushort)(first + mesh.IndexAt(firstIndex + i));
    }
}
