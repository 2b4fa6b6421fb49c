namespace Engine;

[Flags]
public enum MeshPart { Points = 1, Normals = 2, Colors = 4, Uv = 8, Triangles = 16, All = 31 }

/// <summary>Up to four bones that hold a point, and how firmly each does: as the graphics memory has it.</summary>
public readonly record struct Grip
{
    public readonly Color32 Bones, Weights;                      // the weights make 255 together

    public Grip(Vector4 bones, Vector4 weights)
    {
        float sum = weights.X + weights.Y + weights.Z + weights.W;
        if (sum > 0) weights *= 255 / sum;
        byte y = (byte)MathF.Round(weights.Y), z = (byte)MathF.Round(weights.Z), w = (byte)MathF.Round(weights.W);
        Bones = new((byte)bones.X, (byte)bones.Y, (byte)bones.Z, (byte)bones.W);
        Weights = new((byte)Math.Max(0, 255 - y - z - w), y, z, w);
    }

    public static implicit operator Grip((Vector4 bones, Vector4 weights) it) => new(it.bones, it.weights);
}

/// <summary>A surface of triangles. Its arrays are the mesh itself: write into them, then call Changed.</summary>
public sealed partial class Mesh : EngineObject
{
    readonly Vector2[]?[] uv = new Vector2[8][];
    Bounds bounds;
    GpuMesh? sent;
    Bounds[]? reaches;

    public Vector3[] Points = [];
    public Vector3[]? Normals;
    public Color32[]? Colors;

    /// <summary>Faded out at every corner. Only for small ones: they are looked through with each picture.</summary>
    internal bool IsClear
    {
        get
        {
            if (Colors is not { Length: > 0 and <= 16 } all) return false;
            foreach (var color in all) if (color.A > 0) return false;
            return true;
        }
    }
    public int[] Triangles = [];
    public int Again = int.MaxValue;                             // of Triangles, as many as a shader may draw a second time
    public (int first, int count)[]? Parts;                      // of Triangles, one per material
    public Grip[]? Skin;                                         // for each point
    public Matrix4x4[]? Rest;                                    // for each bone: from the mesh's space into the bone's own, at rest

    public Vector2[]? Uv(int channel = 0) => uv[channel];
    public void SetUv(int channel, Vector2[] values)
    {
        uv[channel] = values;
        Changed(MeshPart.Uv);
    }

    public bool IsDynamic { get; set; }
    public Bounds Bounds
    {
        get
        {
            if ((Pending & MeshPart.Points) != 0 && !isMeasured) Measure();
            return bounds;
        }
    }
    bool isMeasured;

    internal MeshPart Pending { get; set; } = MeshPart.All;      // not yet sent
    internal int Change { get; private set; }

    /// <summary>Sends these parts and measures the bounds. Normals stay as they are.</summary>
    public void Changed(MeshPart parts)
    {
        Pending |= parts;
        Change++;
        if ((parts & (MeshPart.Points | MeshPart.Triangles)) != 0) areRunsKnown = false;
        if ((parts & MeshPart.Points) == 0) return;
        reaches = null;
        holds = 0;
        Measure();
    }

    void Measure()
    {
        isMeasured = Points.Length > 0;
        if (Points.Length == 0) { bounds = default; return; }
        Vector3 low = Points[0], high = low;
        foreach (var p in Points)
        {
            low = Vector3.Min(low, p);
            high = Vector3.Max(high, p);
        }
        bounds = new((low + high) / 2, high - low);
    }

    /// <summary>The most bones that hold a point: 2 or 4.</summary>
    internal int Holds => holds > 0 ? holds : holds = Array.Exists(Skin!, static it => it.Weights.B > 0 || it.Weights.A > 0) ? 4 : 2;
    int holds;

    /// <summary>For each bone the box, in the bone's own space, of the points that it moves.</summary>
    internal Bounds[] Reaches()
    {
        if (reaches != null) return reaches;
        var rest = Rest!;
        var low = new Vector3[rest.Length];
        var high = new Vector3[rest.Length];
        Array.Fill(low, new(float.MaxValue));
        Array.Fill(high, new(float.MinValue));
        for (int i = 0; i < Points.Length; i++)
        {
            var grip = Skin![i];
            Reach(grip.Bones.R, grip.Weights.R);
            Reach(grip.Bones.G, grip.Weights.G);
            Reach(grip.Bones.B, grip.Weights.B);
            Reach(grip.Bones.A, grip.Weights.A);

            void Reach(byte bone, byte weight)
            {
                if (weight < 13 || bone >= rest.Length) return;
                var p = Vector3.Transform(Points[i], rest[bone]);
                low[bone] = Vector3.Min(low[bone], p);
                high[bone] = Vector3.Max(high[bone], p);
            }
        }
        reaches = new Bounds[rest.Length];
        for (int i = 0; i < reaches.Length; i++)
            reaches[i] = low[i].X > high[i].X ? new(default, new(-1)) : new((low[i] + high[i]) / 2, high[i] - low[i]);
        return reaches;
    }

    /// <summary>Smooth ones, from all triangles around a point.</summary>
    public void MakeNormals()
    {
        if (Normals?.Length != Points.Length) Normals = new Vector3[Points.Length];
        else Array.Clear(Normals);
        for (int i = 0; i + 2 < Triangles.Length; i += 3)
        {
            int a = Triangles[i], b = Triangles[i + 1], c = Triangles[i + 2];
            var n = Vector3.Cross(Points[b] - Points[a], Points[c] - Points[a]);
            Normals[a] += n;
            Normals[b] += n;
            Normals[c] += n;
        }
        for (int i = 0; i < Normals.Length; i++)
        {
            float length = Normals[i].Length();
            Normals[i] = length > 1e-12f ? Normals[i] / length : Vector3.UnitY;
        }
        Pending |= MeshPart.Normals;
        Change++;
    }

    public void Clear()
    {
        GiveBack();
        Points = [];
        Triangles = [];
        Normals = null;
        Colors = null;
        Simpler = [];
        Parts = null;
        Skin = null;
        Rest = null;
        Array.Clear(uv);
        Changed(MeshPart.All);
    }

    bool isMerged;                                               // its arrays are its own
    (int points, int corners) filled;

    /// <summary>What there is to send: of a merged mesh only what the last merge has filled.</summary>
    internal (int points, int corners) Filled => isMerged ? filled : (Points.Length, AllCorners);

    void GiveBack()
    {
        if (!isMerged) return;
        isMerged = false;
        SpareArrays<Vector3>.Give(Points);
        SpareArrays<Vector3>.Give(Normals);
        SpareArrays<Color32>.Give(Colors);
        SpareArrays<int>.Give(Triangles);
        SpareArrays<Vector2>.Give(uv[0]);
        Points = [];
        Triangles = [];
        Normals = null;
        Colors = null;
        uv[0] = null;
    }

    /// <summary>Refills this mesh with others, each with its picture slid along. Its arrays may be longer than needed: what is left over repeats point 0
    /// and draws nothing.</summary>
    public void Merge(List<(Mesh mesh, Matrix4x4 place, Vector2 slide)> parts)
    {
        int points = 0, corners = 0;
        bool hasNormals = false, hasColors = false, hasUv = false;
        foreach (var (mesh, _, _) in parts)
        {
            points += mesh.Points.Length;
            corners += mesh.Triangles.Length;
            hasNormals |= mesh.Normals != null;
            hasColors |= mesh.Colors != null;
            hasUv |= mesh.uv[0] != null;
        }
        if (points == 0 || !isMerged || points > Points.Length || corners > Triangles.Length)
        {
            GiveBack();
            (Points, Triangles) = points == 0 ? ([], []) : (SpareArrays<Vector3>.Take(points), SpareArrays<int>.Take(corners));
            Normals = null;
            Colors = null;
            uv[0] = null;
            isMerged = true;
        }
        if (Parts is not [_]) Parts = new (int, int)[1];
        Parts[0] = (0, corners);                                 // no more than there is
        if (hasNormals) Normals ??= SpareArrays<Vector3>.Take(Points.Length);
        if (hasColors) Colors ??= SpareArrays<Color32>.Take(Points.Length);
        if (hasUv) uv[0] ??= SpareArrays<Vector2>.Take(Points.Length);

        int at = 0, corner = 0;
        foreach (var (mesh, place, slide) in parts)
        {
            int n = mesh.Points.Length;
            for (int i = 0; i < n; i++) Points[at + i] = Vector3.Transform(mesh.Points[i], place);
            if (Normals != null)
                for (int i = 0; i < n; i++)
                {
                    var normal = mesh.Normals != null ? Vector3.TransformNormal(mesh.Normals[i], place) : Vector3.UnitY;
                    float length = normal.Length();
                    Normals[at + i] = length > 1e-12f ? normal / length : normal;
                }
            if (Colors != null)
            {
                if (mesh.Colors != null) Array.Copy(mesh.Colors, 0, Colors, at, n);
                else Array.Fill(Colors, new Color32(255, 255, 255), at, n);
            }
            if (uv[0] is { } target)
            {
                if (mesh.uv[0] is { } source) for (int i = 0; i < n; i++) target[at + i] = source[i] + slide;
                else Array.Clear(target, at, n);
            }
            int[] from = mesh.Triangles;
            bool mirrored = place.GetDeterminant() < 0;
            for (int i = 0; i + 2 < from.Length; i += 3)
            {
                Triangles[corner++] = at + from[i];
                Triangles[corner++] = at + (mirrored ? from[i + 2] : from[i + 1]);
                Triangles[corner++] = at + (mirrored ? from[i + 1] : from[i + 2]);
            }
            at += n;
        }
        if (Points.Length > 0)
        {
            if (at == 0) Points[0] = default;
            for (int i = at; i < Points.Length; i++) Points[i] = Points[0];
        }
        Array.Clear(Triangles, corner, Triangles.Length - corner);
        filled = (at, corner);
        if (at == 0) sent?.Rest();
        Changed(MeshPart.All);
    }

    internal GpuMesh Sent()
    {
        if (Pending != 0)
        {
            if (!IsRestless) hurry = Time.Frame - sentAt <= 2 ? hurry + 1 : 0;
            sentAt = Time.Frame;
        }
        if (sent is null || !sent.Suits(this)) { sent = new(this); Pending = MeshPart.All; }
        if (Pending != 0) { sent.Send(this, Pending); Pending = 0; }
        return sent;
    }
    int hurry, sentAt;
    internal bool IsRestless => hurry == 8;          // changed frame after frame

    internal override void Released()
    {
        sent?.Free();
        sent = null;
        Clear();
    }

    internal override EngineObject? Duplicate()
    {
        var it = new Mesh
        {
            Points = [.. Points], Triangles = [.. Triangles], Normals = (Vector3[]?)Normals?.Clone(), Colors = (Color32[]?)Colors?.Clone(),
            Parts = Parts, Skin = Skin, Rest = Rest, IsDynamic = IsDynamic, Simpler = Simpler,
        };
        for (int i = 0; i < uv.Length; i++) it.uv[i] = (Vector2[]?)uv[i]?.Clone();
        it.Changed(MeshPart.All);
        return it;
    }

    static Mesh? quad;

    /// <summary>1 x 1, centred, facing the viewer; shared by all.</summary>
    public static Mesh Quad => quad is { Exists: true } ? quad : quad = MakeQuad();

    static Mesh MakeQuad()
    {
        var it = new Mesh
        {
            Name = "Quad",
            Points = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
        it.SetUv(0, [new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
        it.Changed(MeshPart.All);
        return it;
    }
}
