namespace Velmora.Stage;

/// <summary>Occlusion: how much light reaches the vertex (1 = all). Gloss: wet sheen. Glow: shines by itself. Sway: moves in the wind.
/// Leaf: how strongly painted leaves cover it. Uv: texture coordinates, if it has a texture.</summary>
public struct Vertex
{
    public Vector3 Position, Normal, Color;
    public Vector2 Uv;
    public float Occlusion, Gloss, Glow, Sway, Leaf;
    public SkinWeights Skin;
}

/// <summary>Builds meshes procedurally. Set Gloss, Glow, Sway and Skin, add shapes, call ToMesh.
/// Lofts are tubes along a curve; leaves, lathes, domes, boxes and boards do the rest. Round bodies come from SdfModel.</summary>
public sealed partial class MeshBuilder
{
    public readonly List<Vertex> Vertices = [];
    public readonly List<int> Indices = [];

    /// <summary>Applied to new vertices.</summary>
    public float Gloss = 0.1f, Glow, Sway;
    public Vector2 Uv;
    public SkinWeights Skin = SkinWeights.On(0);

    /// <summary>Overrides Skin with weights that depend on the position.</summary>
    public Func<Vector3, SkinWeights>? SkinAt;

    public int TriangleCount => Indices.Count / 3;

    /// <summary>A negative sway stands for the current Sway.</summary>
    public int AddVertex(Vector3 position, Vector3 normal, Vector3 color, float occlusion = 1, float sway = -1)
    {
        Vertices.Add(new Vertex
        {
            Position = position, Normal = normal, Color = color, Occlusion = occlusion, Gloss = Gloss, Glow = Glow, Sway = sway < 0 ? Sway : sway,
            Uv = Uv, Skin = SkinAt?.Invoke(position) ?? Skin,
        });
        return Vertices.Count - 1;
    }

    /// <summary>Clockwise, seen from the front.</summary>
    public void AddTriangle(int a, int b, int c)
    {
        Indices.Add(a);
        Indices.Add(b);
        Indices.Add(c);
    }

    public void AddQuad(int a, int b, int c, int d)
    {
        AddTriangle(a, b, c);
        AddTriangle(a, c, d);
    }

    public MeshBuilder Merge(MeshBuilder other) => Merge(other, Matrix4x4.Identity);

    /// <summary>Adds a copy of another mesh: moved, rotated, scaled or mirrored, and tinted.</summary>
    public MeshBuilder Merge(MeshBuilder other, Matrix4x4 matrix)
    {
        int first = Vertices.Count;
        foreach (var vertex in other.Vertices)
            Vertices.Add(vertex with
            {
                Position = Vector3.Transform(vertex.Position, matrix),
                Normal = Vector3.Normalize(Vector3.TransformNormal(vertex.Normal, matrix)),
            });
        bool isMirrored = matrix.GetDeterminant() < 0;
        for (int i = 0; i < other.Indices.Count; i += 3)
            AddTriangle(first + other.Indices[i], first + other.Indices[i + (isMirrored ? 2 : 1)], first + other.Indices[i + (isMirrored ? 1 : 2)]);
        return this;
    }

    public delegate void VertexAction(ref Vertex vertex);

    /// <summary>Changes all vertices added so far, from index `first` on.</summary>
    public MeshBuilder ForEach(VertexAction change, int first = 0)
    {
        foreach (ref var vertex in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Vertices)[first..]) change(ref vertex);
        return this;
    }

    /// <summary>Covers the whole mesh with painted leaves, for scenery.</summary>
    public MeshBuilder Leafy(float strength = 0.75f) => ForEach((ref Vertex vertex) => vertex.Leaf = strength);

    /// <summary>Turns all normals toward the sky, so that foliage is lit as one soft mass.</summary>
    public MeshBuilder BendNormalsUp(float share = 0.7f) =>
        ForEach((ref Vertex vertex) => vertex.Normal = Vector3.Normalize(Vector3.Lerp(vertex.Normal, Vector3.UnitY, share)));

    /// <summary>Vertex colors hold Color, and Occlusion as alpha. UV 0 = Uv, UV 1 = (Gloss, Glow), UV 2 = (Sway, Leaf), each only if used.
    /// A skinned mesh still needs its InverseBindPoses.</summary>
    public Mesh ToMesh(bool isSkinned = false)
    {
        FixWinding();
        int count = Vertices.Count;
        var mesh = new Mesh { Positions = new Vector3[count], Normals = new Vector3[count], Colors = new Color32[count], Indices = [.. Indices] };
        for (int i = 0; i < count; i++)
        {
            var vertex = Vertices[i];
            mesh.Positions[i] = vertex.Position;
            mesh.Normals[i] = vertex.Normal;
            mesh.Colors[i] = ToColor32(vertex.Color, vertex.Occlusion);
        }
        SetUv(0, vertex => vertex.Uv);
        SetUv(1, vertex => new(vertex.Gloss, vertex.Glow));
        SetUv(2, vertex => new(vertex.Sway, vertex.Leaf));
        if (isSkinned) mesh.Skin = [.. Vertices.Select(vertex => (vertex.Skin.Bones, vertex.Skin.Weights))];
        mesh.Lods = GenerateLods();
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;

        void SetUv(int channel, Func<Vertex, Vector2> selector)
        {
            var values = Vertices.Select(selector).ToArray();
            if (Array.Exists(values, it => it.LengthSquared() > 0)) mesh.SetUv(channel, values);
        }
    }

    /// <summary>Makes every triangle face the way its normals point, whatever the order of its indices.</summary>
    public void FixWinding()
    {
        for (int i = 0; i < Indices.Count; i += 3)
        {
            Vertex a = Vertices[Indices[i]], b = Vertices[Indices[i + 1]], c = Vertices[Indices[i + 2]];
            if (Vector3.Dot(Vector3.Cross(b.Position - a.Position, c.Position - a.Position), a.Normal + b.Normal + c.Normal) < 0)
                (Indices[i + 1], Indices[i + 2]) = (Indices[i + 2], Indices[i + 1]);
        }
    }
}
