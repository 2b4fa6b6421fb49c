namespace Engine;

[Flags]
public enum MeshAttributes { Positions = 1, Normals = 2, Colors = 4, Uv = 8, Indices = 16, All = 31 }

/// <summary>Up to four bones of a vertex and their weights, in the format of GPU memory.</summary>
public readonly record struct BoneWeights
{
    public readonly Color32 Bones, Weights;                      // the weights add up to 255

    public BoneWeights(Vector4 bones, Vector4 weights)
    {
        float sum = weights.X + weights.Y + weights.Z + weights.W;
        if (sum > 0) weights *= 255 / sum;
        byte y = (byte)MathF.Round(weights.Y), z = (byte)MathF.Round(weights.Z), w = (byte)MathF.Round(weights.W);
        Bones = new((byte)bones.X, (byte)bones.Y, (byte)bones.Z, (byte)bones.W);
        Weights = new((byte)Math.Max(0, 255 - y - z - w), y, z, w);
    }

    public static implicit operator BoneWeights((Vector4 bones, Vector4 weights) it) => new(it.bones, it.weights);
}

/// <summary>A triangle mesh. Write directly into its arrays, then call MarkDirty.</summary>
public sealed partial class Mesh : EngineObject
{
    readonly Vector2[]?[] uv = new Vector2[8][];
    Bounds bounds;
    GpuMesh? gpuMesh;
    Bounds[]? boneBounds;

    public Vector3[] Positions = [];
    public Vector3[]? Normals;
    public Color32[]? Colors;

    /// <summary>True if all vertices are transparent. Only for small meshes, because they are checked in each frame.</summary>
    internal bool IsInvisible
    {
        get
        {
            if (Colors is not { Length: > 0 and <= 16 } all) return false;
            foreach (var color in all) if (color.A > 0) return false;
            return true;
        }
    }
    public int[] Indices = [];
    public int SecondPassCount = int.MaxValue;                   // how many Indices a second pass may draw
    public (int first, int count)[]? Submeshes;                  // ranges of Indices, one per material
    public BoneWeights[]? Skin;                                  // per vertex
    public Matrix4x4[]? InverseBindPoses;                        // per bone: from the mesh's space into the bone's own, at rest

    public Vector2[]? GetUv(int channel = 0) => uv[channel];
    public void SetUv(int channel, Vector2[] values)
    {
        uv[channel] = values;
        MarkDirty(MeshAttributes.Uv);
    }

    public bool IsDynamic { get; set; }
    public Bounds Bounds
    {
        get
        {
            if ((Dirty & MeshAttributes.Positions) != 0 && !hasBounds) ComputeBounds();
            return bounds;
        }
    }
    bool hasBounds;

    internal MeshAttributes Dirty { get; set; } = MeshAttributes.All;  // not yet uploaded

    /// <summary>Marks these arrays for upload and updates the bounds. Normals are not recomputed.</summary>
    public void MarkDirty(MeshAttributes attributes)
    {
        Dirty |= attributes;
        if ((attributes & (MeshAttributes.Positions | MeshAttributes.Indices)) != 0) hasClusterBounds = false;
        if ((attributes & MeshAttributes.Positions) == 0) return;
        boneBounds = null;
        bonesPerVertex = 0;
        ComputeBounds();
    }

    void ComputeBounds()
    {
        hasBounds = Positions.Length > 0;
        if (Positions.Length == 0) { bounds = default; return; }
        Vector3 low = Positions[0], high = low;
        foreach (var p in Positions)
        {
            low = Vector3.Min(low, p);
            high = Vector3.Max(high, p);
        }
        bounds = new((low + high) / 2, high - low);
    }

    /// <summary>The most bones that any vertex has: 2 or 4.</summary>
    internal int BonesPerVertex => bonesPerVertex > 0 ? bonesPerVertex
        : bonesPerVertex = Array.Exists(Skin!, static it => it.Weights.B > 0 || it.Weights.A > 0) ? 4 : 2;
    int bonesPerVertex;

    /// <summary>For each bone, the bounding box of the vertices that it moves, in the bone's own space.</summary>
    internal Bounds[] GetBoneBounds()
    {
        if (boneBounds != null) return boneBounds;
        var inverseBindPoses = InverseBindPoses!;
        var low = new Vector3[inverseBindPoses.Length];
        var high = new Vector3[inverseBindPoses.Length];
        Array.Fill(low, new(float.MaxValue));
        Array.Fill(high, new(float.MinValue));
        for (int i = 0; i < Positions.Length; i++)
        {
            var weights = Skin![i];
            Encapsulate(weights.Bones.R, weights.Weights.R);
            Encapsulate(weights.Bones.G, weights.Weights.G);
            Encapsulate(weights.Bones.B, weights.Weights.B);
            Encapsulate(weights.Bones.A, weights.Weights.A);

            void Encapsulate(byte bone, byte weight)
            {
                if (weight < 13 || bone >= inverseBindPoses.Length) return;
                var p = Vector3.Transform(Positions[i], inverseBindPoses[bone]);
                low[bone] = Vector3.Min(low[bone], p);
                high[bone] = Vector3.Max(high[bone], p);
            }
        }
        boneBounds = new Bounds[inverseBindPoses.Length];
        for (int i = 0; i < boneBounds.Length; i++)
            boneBounds[i] = low[i].X > high[i].X ? new(default, new(-1)) : new((low[i] + high[i]) / 2, high[i] - low[i]);
        return boneBounds;
    }

    /// <summary>Computes smooth normals from all triangles around a vertex.</summary>
    public void ComputeNormals()
    {
        if (Normals?.Length != Positions.Length) Normals = new Vector3[Positions.Length];
        else Array.Clear(Normals);
        for (int i = 0; i + 2 < Indices.Length; i += 3)
        {
            int a = Indices[i], b = Indices[i + 1], c = Indices[i + 2];
            var n = Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
            Normals[a] += n;
            Normals[b] += n;
            Normals[c] += n;
        }
        for (int i = 0; i < Normals.Length; i++)
        {
            float length = Normals[i].Length();
            Normals[i] = length > 1e-12f ? Normals[i] / length : Vector3.UnitY;
        }
        Dirty |= MeshAttributes.Normals;
    }

    public void Clear()
    {
        ReturnArrays();
        Positions = [];
        Indices = [];
        Normals = null;
        Colors = null;
        Lods = [];
        Submeshes = null;
        Skin = null;
        InverseBindPoses = null;
        Array.Clear(uv);
        MarkDirty(MeshAttributes.All);
    }

    bool isMerged;                                               // its arrays are pooled
    (int vertices, int indices) mergedCounts;

    /// <summary>How much to upload: of a merged mesh, only what the last merge has filled.</summary>
    internal (int vertices, int indices) UploadCounts => isMerged ? mergedCounts : (Positions.Length, TotalIndexCount);

    void ReturnArrays()
    {
        if (!isMerged) return;
        isMerged = false;
        PooledArrays<Vector3>.Return(Positions);
        PooledArrays<Vector3>.Return(Normals);
        PooledArrays<Color32>.Return(Colors);
        PooledArrays<int>.Return(Indices);
        PooledArrays<Vector2>.Return(uv[0]);
        Positions = [];
        Indices = [];
        Normals = null;
        Colors = null;
        uv[0] = null;
    }

    /// <summary>Replaces the contents with those of other meshes, each with its UVs shifted by uvOffset. The arrays may be longer than needed: the
    /// rest repeats vertex 0 and draws nothing.</summary>
    public void Merge(List<(Mesh mesh, Matrix4x4 transform, Vector2 uvOffset)> parts)
    {
        int vertices = 0, indices = 0;
        bool hasNormals = false, hasColors = false, hasUv = false;
        foreach (var (mesh, _, _) in parts)
        {
            vertices += mesh.Positions.Length;
            indices += mesh.Indices.Length;
            hasNormals |= mesh.Normals != null;
            hasColors |= mesh.Colors != null;
            hasUv |= mesh.uv[0] != null;
        }
        if (vertices == 0 || !isMerged || vertices > Positions.Length || indices > Indices.Length)
        {
            ReturnArrays();
            (Positions, Indices) = vertices == 0 ? ([], []) : (PooledArrays<Vector3>.Rent(vertices), PooledArrays<int>.Rent(indices));
            Normals = null;
            Colors = null;
            uv[0] = null;
            isMerged = true;
        }
        if (Submeshes is not [_]) Submeshes = new (int, int)[1];
        Submeshes[0] = (0, indices);                             // without the unused rest
        if (hasNormals) Normals ??= PooledArrays<Vector3>.Rent(Positions.Length);
        if (hasColors) Colors ??= PooledArrays<Color32>.Rent(Positions.Length);
        if (hasUv) uv[0] ??= PooledArrays<Vector2>.Rent(Positions.Length);

        int vertex = 0, index = 0;
        foreach (var (mesh, matrix, uvOffset) in parts)
        {
            int n = mesh.Positions.Length;
            for (int i = 0; i < n; i++) Positions[vertex + i] = Vector3.Transform(mesh.Positions[i], matrix);
            if (Normals != null)
                for (int i = 0; i < n; i++)
                {
                    var normal = mesh.Normals != null ? Vector3.TransformNormal(mesh.Normals[i], matrix) : Vector3.UnitY;
                    float length = normal.Length();
                    Normals[vertex + i] = length > 1e-12f ? normal / length : normal;
                }
            if (Colors != null)
            {
                if (mesh.Colors != null) Array.Copy(mesh.Colors, 0, Colors, vertex, n);
                else Array.Fill(Colors, new Color32(255, 255, 255), vertex, n);
            }
            if (uv[0] is { } target)
            {
                if (mesh.uv[0] is { } source) for (int i = 0; i < n; i++) target[vertex + i] = source[i] + uvOffset;
                else Array.Clear(target, vertex, n);
            }
            int[] from = mesh.Indices;
            bool mirrored = matrix.GetDeterminant() < 0;
            for (int i = 0; i + 2 < from.Length; i += 3)
            {
                Indices[index++] = vertex + from[i];
                Indices[index++] = vertex + (mirrored ? from[i + 2] : from[i + 1]);
                Indices[index++] = vertex + (mirrored ? from[i + 1] : from[i + 2]);
            }
            vertex += n;
        }
        if (Positions.Length > 0)
        {
            if (vertex == 0) Positions[0] = default;
            for (int i = vertex; i < Positions.Length; i++) Positions[i] = Positions[0];
        }
        Array.Clear(Indices, index, Indices.Length - index);
        mergedCounts = (vertex, index);
        if (vertex == 0) gpuMesh?.Clear();
        MarkDirty(MeshAttributes.All);
    }

    internal GpuMesh Upload()
    {
        if (Dirty != 0)
        {
            if (!ChangesEveryFrame) changeStreak = Time.Frame - uploadedFrame <= 2 ? changeStreak + 1 : 0;
            uploadedFrame = Time.Frame;
        }
        if (gpuMesh is null || !gpuMesh.IsCompatible(this)) { gpuMesh = new(this); Dirty = MeshAttributes.All; }
        if (Dirty != 0) { gpuMesh.Upload(this, Dirty); Dirty = 0; }
        return gpuMesh;
    }
    int changeStreak, uploadedFrame;
    internal bool ChangesEveryFrame => changeStreak == 8;

    internal override void ReleaseResources()
    {
        gpuMesh?.Free();
        gpuMesh = null;
        Clear();
    }

    internal override EngineObject? Duplicate()
    {
        var it = new Mesh
        {
            Positions = [.. Positions], Indices = [.. Indices], Normals = (Vector3[]?)Normals?.Clone(), Colors = (Color32[]?)Colors?.Clone(),
            Submeshes = Submeshes, Skin = Skin, InverseBindPoses = InverseBindPoses, IsDynamic = IsDynamic, Lods = Lods,
        };
        for (int i = 0; i < uv.Length; i++) it.uv[i] = (Vector2[]?)uv[i]?.Clone();
        it.MarkDirty(MeshAttributes.All);
        return it;
    }

    static Mesh? quad;

    /// <summary>1 x 1, centered, facing the viewer; shared by all.</summary>
    public static Mesh Quad => quad is { Exists: true } ? quad : quad = MakeQuad();

    static Mesh MakeQuad()
    {
        var it = new Mesh
        {
            Name = "Quad",
            Positions = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        it.SetUv(0, [new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
        it.MarkDirty(MeshAttributes.All);
        return it;
    }
}
