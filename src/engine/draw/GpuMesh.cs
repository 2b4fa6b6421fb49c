using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>The one layout that all corners have in the graphics memory: 32 bytes.</summary>
[StructLayout(LayoutKind.Sequential)]
struct Vertex(Vector3 point, Vector3 normal, Color32 color, Vector2 uv)
{
    public Vector3 Point = point;
    public short X = (short)(normal.X * 32767), Y = (short)(normal.Y * 32767), Z = (short)(normal.Z * 32767), Glow;
    public Color32 Color = color;
    public Vector2 Uv = uv;

    internal const int Size = 32;

    internal static unsafe void Describe()
    {
        var gl = Gpu.Gl;
        for (uint i = 0; i < 4; i++) gl.EnableVertexAttribArray(i);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, Size, (void*)0);
        gl.VertexAttribPointer(1, 3, VertexAttribPointerType.Short, true, Size, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, Size, (void*)20);
        gl.VertexAttribPointer(3, 2, VertexAttribPointerType.Float, false, Size, (void*)24);
    }
}

/// <summary>A mesh in the graphics memory: on the shelf with the others, or in buffers of its own.</summary>
sealed unsafe class GpuMesh
{
    static Vertex[] corners = [];
    static ushort[] small = [];
    static Vector4[] more = [];
    static Color32[] skin = [];

    readonly GpuShelf.Lot? lot;
    readonly bool hasMore, hasSkin;
    readonly Gpu.Handle? array, points, triangles;
    Gpu.Handle? moreUv, bones;
    int pointsRoom, trianglesRoom;
    readonly int born = Gpu.Age;

    internal uint Array => lot?.Shelf.Array ?? array!.Id;
    internal int First => lot?.First ?? 0;           // where its triangles begin,
    internal int Base => lot?.Point ?? 0;            // and where its points
    internal bool IsSmall { get; private set; }      // 16-bit corners

    // What changes all the time stays apart.
    static bool IsQuiet(Mesh mesh) => mesh.Points.Length <= 65536 && !mesh.IsRestless && !(mesh.IsDynamic && HasSkin(mesh));
    static bool HasSkin(Mesh mesh) => mesh.Skin is not null;
    static bool HasMore(Mesh mesh) => mesh.Uv(1) != null || mesh.Uv(2) != null || mesh.Uv(3) != null || mesh.Uv(4) != null;

    internal bool Suits(Mesh mesh) => born == Gpu.Age && Gpu.IsUp
        && (lot is null ? !IsQuiet(mesh) : IsQuiet(mesh) && hasMore == HasMore(mesh) && hasSkin == HasSkin(mesh));

    internal GpuMesh(Mesh mesh)
    {
        (hasMore, hasSkin) = (HasMore(mesh), HasSkin(mesh));
        if (IsQuiet(mesh))
        {
            var (n, count) = mesh.Filled;
            (lot, IsSmall) = (new(hasMore, hasSkin, n, count), true);
            return;
        }
        var gl = Gpu.Gl;
        array = new(GpuKind.Array, gl.GenVertexArray());
        points = new(GpuKind.Buffer, gl.GenBuffer());
        triangles = new(GpuKind.Buffer, gl.GenBuffer());
        Gpu.BindArray(array.Id);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, points.Id);
        Vertex.Describe();
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangles.Id);
        DescribePlaces();
    }

    /// <summary>Where each copy stands comes from the stream of places.</summary>
    internal static void DescribePlaces()
    {
        for (uint i = 8; i < 11; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(i);
            Gpu.Gl.VertexAttribDivisor(i, 1);
        }
    }

    internal static void DescribeMore()
    {
        for (uint i = 0; i < 2; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(4 + i);
            Gpu.Gl.VertexAttribPointer(4 + i, 4, VertexAttribPointerType.Float, false, 32, (void*)(i * 16));
        }
    }

    void Shelve(Mesh mesh, MeshPart parts)
    {
        var (n, count) = mesh.Filled;
        (int point, int first) = (lot!.Point, lot.First);
        lot.Fit(n, count);
        if ((parts & ~MeshPart.Triangles) != 0 || lot.Point != point)
        {
            if (corners.Length < n) corners = new Vertex[n + n / 2];
            Fill(mesh, corners, n);
            lot.Write(corners, n);
            if (hasMore) lot.WriteMore(More(mesh, n), n);
            if (hasSkin) lot.WriteSkin(Skin(mesh, n), n);
        }
        if ((parts & MeshPart.Triangles) != 0 || lot.First != first) lot.Write(Small(mesh, count), count);
        if (corners.Length > 60000) (corners, small) = ([], []);
    }

    static ushort[] Small(Mesh mesh, int count)
    {
        if (small.Length < count) small = new ushort[count + count / 2];
        for (int i = 0; i < count; i++) small[i] = (ushort)mesh.CornerAt(i);
        return small;
    }

    /// <summary>Its mesh is empty for now.</summary>
    internal void Rest() => lot?.Fit(0, 0);

    /// <summary>Its mesh was destroyed.</summary>
    internal void Free()
    {
        lot?.Free();
        foreach (var it in (ReadOnlySpan<Gpu.Handle?>)[array, points, triangles, moreUv, bones]) it?.Free();
    }

    internal void Send(Mesh mesh, MeshPart parts)
    {
        if (lot is not null)
        {
            Shelve(mesh, parts);
            return;
        }
        var gl = Gpu.Gl;
        Gpu.BindArray(array!.Id);
        var usage = mesh.IsDynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;
        var (n, count) = mesh.Filled;
        if ((parts & ~MeshPart.Triangles) != 0)
        {
            if (corners.Length < n) corners = new Vertex[n + n / 2];
            Fill(mesh, corners, n);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, points!.Id);
            Upload(BufferTargetARB.ArrayBuffer, corners, n, ref pointsRoom, usage);
            SendRest(mesh, n);
        }
        if ((parts & (MeshPart.Triangles | MeshPart.Points)) == 0) return;
        bool wasSmall = IsSmall;
        IsSmall = n <= 65536;
        if (wasSmall != IsSmall) trianglesRoom = 0;
        if ((parts & MeshPart.Triangles) == 0 && wasSmall == IsSmall) return;
        if (IsSmall) Upload(BufferTargetARB.ElementArrayBuffer, Small(mesh, count), count, ref trianglesRoom, usage);
        else Upload(BufferTargetARB.ElementArrayBuffer, mesh.Triangles, count, ref trianglesRoom, usage);
        if (corners.Length > 60000) (corners, small) = ([], []);
    }

    static void Upload<T>(BufferTargetARB target, T[] data, int count, ref int room, BufferUsageARB usage) where T : unmanaged
    {
        fixed (T* p = data)
        {
            if (count > room || usage == BufferUsageARB.StaticDraw)
            {
                Gpu.Gl.BufferData(target, (nuint)(count * sizeof(T)), p, usage);
                room = count;
            }
            else
            {
                Gpu.Gl.BufferData(target, (nuint)(room * sizeof(T)), null, usage);       // a fresh one: the old may still be drawn from
                Gpu.Gl.BufferSubData(target, 0, (nuint)(count * sizeof(T)), p);
            }
        }
    }

    static void Fill(Mesh mesh, Vertex[] into, int n)
    {
        var points = mesh.Points;
        Vector3[]? normals = Whole(mesh.Normals, n);
        Color32[]? colors = Whole(mesh.Colors, n);
        Vector2[]? uv = Whole(mesh.Uv(), n);
        var white = new Color32(255, 255, 255);
        for (int i = 0; i < n; i++)
            into[i] = new(points[i], normals != null ? normals[i] : -Vector3.UnitZ, colors != null ? colors[i] : white, uv != null ? uv[i] : default);
    }

    static T[]? Whole<T>(T[]? array, int count) => array != null && array.Length >= count ? array : null;

    static Vector4[] More(Mesh mesh, int n)
    {
        if (more.Length < n * 2) more = new Vector4[n * 2];
        Vector2[]? a = mesh.Uv(1), b = mesh.Uv(2), c = mesh.Uv(3), d = mesh.Uv(4);
        for (int i = 0; i < n; i++)
        {
            Vector2 second = Of(b, i), fourth = Of(d, i);
            more[i * 2] = new(Of(a, i), second.X, second.Y);
            more[i * 2 + 1] = new(Of(c, i), fourth.X, fourth.Y);
        }
        return more;
        static Vector2 Of(Vector2[]? uv, int i) => uv != null && i < uv.Length ? uv[i] : default;
    }

    // Further texture places and the skin lie in buffers of their own: few meshes have them.
    void SendRest(Mesh mesh, int n)
    {
        var gl = Gpu.Gl;
        if (HasMore(mesh))
        {
            More(mesh, n);
            moreUv ??= new(GpuKind.Buffer, gl.GenBuffer());
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, moreUv.Id);
            fixed (Vector4* p = more) gl.BufferData(BufferTargetARB.ArrayBuffer,
                (nuint)(n * 32), p, mesh.IsDynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw);
            DescribeMore();
        }
        if (!HasSkin(mesh) || (bones != null && mesh.IsDynamic)) return;
        Skin(mesh, n);
        bones ??= new(GpuKind.Buffer, gl.GenBuffer());
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, bones.Id);
        fixed (Color32* p = skin) gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(n * 8), p, BufferUsageARB.StaticDraw);
        DescribeSkin();
    }

    Color32[] Skin(Mesh mesh, int n)
    {
        if (skin.Length < n * 2) skin = new Color32[n * 2];
        var source = mesh.Skin!;
        for (int i = 0; i < n; i++)
        {
            var grip = i < source.Length ? source[i] : new(default, Vector4.UnitX);
            (skin[i * 2], skin[i * 2 + 1]) = (grip.Bones, grip.Weights);
        }
        return skin;
    }

    internal static void DescribeSkin()
    {
        for (uint i = 0; i < 2; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(6 + i);
            Gpu.Gl.VertexAttribPointer(6 + i, 4, VertexAttribPointerType.UnsignedByte, i == 1, 8, (void*)(i * 4));
        }
    }
}
