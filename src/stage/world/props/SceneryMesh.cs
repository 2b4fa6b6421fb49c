namespace Velmora.Stage;

/// <summary>Creates meshes for props beside the road. Batches of them keep only one set of UVs, so u holds the position in the leaf texture, plus
/// a multiple of 16 that encodes how much the vertex glows and sways, and how leafy it is.</summary>
static class SceneryMesh
{
    const float LeafTiling = 0.30f;  // leaf textures per unit

    /// <summary>withoutLods: batched meshes cannot use LODs, and meshes that never come nearer need none.
    /// isFront: for many crowns side by side that are only seen from the front.</summary>
    public static Mesh ToSceneryMesh(this MeshBuilder shape, bool withoutLods = false, bool isFront = false)
    {
        shape.FixWinding();
        shape.UnwrapLeaves(isFront);
        int count = shape.Vertices.Count;
        var mesh = new Mesh { Positions = new Vector3[count], Normals = new Vector3[count], Colors = new Color32[count], Indices = [.. shape.Indices] };
        var uvs = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            var vertex = shape.Vertices[i];
            mesh.Positions[i] = vertex.Position;
            mesh.Normals[i] = vertex.Normal;
            mesh.Colors[i] = ToColor32(vertex.Color, vertex.Occlusion);
            int code = Quantize(vertex.Glow, 15) + 16 * Quantize(vertex.Sway, 15) + 256 * Quantize(vertex.Leaf, 3);
            uvs[i] = new(code * 16 + Math.Clamp(vertex.Uv.X, -7.9f, 7.9f), vertex.Uv.Y);
        }
        mesh.SetUv(0, uvs);
        mesh.MarkDirty(MeshAttributes.All);
        if (withoutLods) return mesh;
        mesh.BuildClusters();
        shape.Indices.Clear();
        shape.Indices.AddRange(mesh.Indices);                          // the LODs keep this order
        mesh.Lods = shape.GenerateLods();
        return mesh;
    }

    /// <summary>Wraps the leaf texture around a crown like a label around a jar: projected flat, it would streak below and at the sides.
    /// Crowns that are merged into one shape are unwrapped before, each by itself.</summary>
    public static MeshBuilder UnwrapLeaves(this MeshBuilder mesh, bool isFlat = false)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var c in mesh.Vertices)
            if (NeedsUv(c)) (low, high) = (Vector3.Min(low, c.Position), Vector3.Max(high, c.Position));
        if (high.X < low.X) return mesh;
        Vector3 center = (low + high) / 2, halfSize = (high - low) / 2;
        isFlat |= halfSize.Y < 0.35f * halfSize.X;
        bool isTall = halfSize.Y > halfSize.X;                     // clumps on top of each other: only the height tells how far up a leaf is
        float circumference = MathF.Tau * halfSize.X * LeafTiling;
        mesh.ForEach((ref Vertex c) =>
        {
            if (!NeedsUv(c)) return;
            var offset = c.Position - center;
            c.Uv = isFlat ? new Vector2(c.Position.X + c.Position.Z * 0.5f, c.Position.Y + c.Position.Z * 0.3f) * LeafTiling
                : new(MathF.Atan2(offset.X, -offset.Z) / MathF.Tau * circumference,
                    (isTall ? offset.Y : MathF.Asin(Vector3.Normalize(offset / halfSize + V(0, 1e-5f, 0)).Y) * halfSize.Y) * 1.2f * LeafTiling);
        });
        if (isFlat) return mesh;
        for (int i = 0; i < mesh.Indices.Count; i += 3)         // at the seam, vertices belong to both ends
        {
            float max = float.MinValue;
            for (int k = i; k < i + 3; k++) max = MathF.Max(max, mesh.Vertices[mesh.Indices[k]].Uv.X);
            for (int k = i; k < i + 3; k++)
            {
                var vertex = mesh.Vertices[mesh.Indices[k]];
                if (vertex.Leaf == 0 || vertex.Uv.X > max - circumference / 2) continue;
                mesh.Indices[k] = mesh.Vertices.Count;
                mesh.Vertices.Add(vertex with { Uv = vertex.Uv + new Vector2(circumference, 0) });
            }
        }
        return mesh;

        static bool NeedsUv(in Vertex c) => c.Leaf > 0 && c.Uv == default;
    }

    static int Quantize(float value, int max) => (int)(Math.Clamp(value, 0, 1) * max + 0.5f);
}
