using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>The vertex format of all meshes in GPU memory: 32 bytes.</summary>
[StructLayout(LayoutKind.Sequential)]
struct GpuVertex(Vector3 position, Vector3 normal, Color32 color, Vector2 uv)
{
    public Vector3 Position = position;
    public short NormalX = (short)(normal.X * 32767), NormalY = (short)(normal.Y * 32767), NormalZ = (short)(normal.Z * 32767), Glow;
    public Color32 Color = color;
    public Vector2 Uv = uv;

    internal const int Size = 32;

    internal static unsafe void SetAttributes()
    {
        var gl = Gpu.Gl;
        for (uint i = 0; i < 4; i++) gl.EnableVertexAttribArray(i);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, Size, (void*)0);
        gl.VertexAttribPointer(1, 3, VertexAttribPointerType.Short, true, Size, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, Size, (void*)20);
        gl.VertexAttribPointer(3, 2, VertexAttribPointerType.Float, false, Size, (void*)24);
    }
}

/// <summary>A mesh in GPU memory: in a GpuMeshPool, or in buffers of its own.</summary>
sealed unsafe class GpuMesh
{
    static GpuVertex[] vertices = [];
    static ushort[] shortIndices = [];
    static Vector4[] extraUv = [];
    static Color32[] skin = [];

    readonly GpuMeshPool.Allocation? allocation;
    readonly bool hasExtraUv, hasSkin;
    readonly Gpu.Handle? vertexArray, vertexBuffer, indexBuffer;
    Gpu.Handle? extraUvBuffer, skinBuffer;
    int vertexCapacity, indexCapacity;
    readonly int generation = Gpu.Generation;

    internal uint VertexArray => allocation?.Pool.VertexArray ?? vertexArray!.Id;
    internal int FirstIndex => allocation?.FirstIndex ?? 0;
    internal int BaseVertex => allocation?.FirstVertex ?? 0;
    internal bool HasShortIndices { get; private set; }  // 16 bits each

    // Meshes that change all the time get buffers of their own.
    static bool CanShareBuffers(Mesh mesh) => mesh.Positions.Length <= 65536 && !mesh.ChangesEveryFrame && !(mesh.IsDynamic && HasSkin(mesh));
    static bool HasSkin(Mesh mesh) => mesh.Skin is not null;
    static bool HasExtraUv(Mesh mesh) => mesh.GetUv(1) != null || mesh.GetUv(2) != null || mesh.GetUv(3) != null || mesh.GetUv(4) != null;

    internal bool IsCompatible(Mesh mesh) => generation == Gpu.Generation && Gpu.IsInitialized
        && (allocation is null ? !CanShareBuffers(mesh) : CanShareBuffers(mesh) && hasExtraUv == HasExtraUv(mesh) && hasSkin == HasSkin(mesh));

    internal GpuMesh(Mesh mesh)
    {
        (hasExtraUv, hasSkin) = (HasExtraUv(mesh), HasSkin(mesh));
        if (CanShareBuffers(mesh))
        {
            var (n, indexCount) = mesh.UploadCounts;
            (allocation, HasShortIndices) = (new(hasExtraUv, hasSkin, n, indexCount), true);
            return;
        }
        var gl = Gpu.Gl;
        vertexArray = new(GpuResourceType.VertexArray, gl.GenVertexArray());
        vertexBuffer = new(GpuResourceType.Buffer, gl.GenBuffer());
        indexBuffer = new(GpuResourceType.Buffer, gl.GenBuffer());
        Gpu.BindVertexArray(vertexArray.Id);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer.Id);
        GpuVertex.SetAttributes();
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer.Id);
        SetInstanceAttributes();
    }

    /// <summary>Per instance: the world matrix.</summary>
    internal static void SetInstanceAttributes()
    {
        for (uint i = 8; i < 11; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(i);
            Gpu.Gl.VertexAttribDivisor(i, 1);
        }
    }

    internal static void SetExtraUvAttributes()
    {
        for (uint i = 0; i < 2; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(4 + i);
            Gpu.Gl.VertexAttribPointer(4 + i, 4, VertexAttribPointerType.Float, false, 32, (void*)(i * 16));
        }
    }

    void UploadToPool(Mesh mesh, MeshAttributes attributes)
    {
        var (n, indexCount) = mesh.UploadCounts;
        (int firstVertex, int firstIndex) = (allocation!.FirstVertex, allocation.FirstIndex);
        allocation.Resize(n, indexCount);
        if ((attributes & ~MeshAttributes.Indices) != 0 || allocation.FirstVertex != firstVertex)
        {
            if (vertices.Length < n) vertices = new GpuVertex[n + n / 2];
            PackVertices(mesh, vertices, n);
            allocation.Write(vertices, n);
            if (hasExtraUv) allocation.WriteExtraUv(PackExtraUv(mesh, n), n);
            if (hasSkin) allocation.WriteSkin(PackSkin(mesh, n), n);
        }
        if ((attributes & MeshAttributes.Indices) != 0 || allocation.FirstIndex != firstIndex) allocation.Write(PackIndices(mesh, indexCount), indexCount);
        if (vertices.Length > 60000) (vertices, shortIndices) = ([], []);
    }

    static ushort[] PackIndices(Mesh mesh, int indexCount)
    {
        if (shortIndices.Length < indexCount) shortIndices = new ushort[indexCount + indexCount / 2];
        for (int i = 0; i < indexCount; i++) shortIndices[i] = (ushort)mesh.IndexAt(i);
        return shortIndices;
    }

    /// <summary>Frees its place in the pool while the mesh is empty.</summary>
    internal void Clear() => allocation?.Resize(0, 0);

    /// <summary>Called when its mesh is destroyed.</summary>
    internal void Free()
    {
        allocation?.Free();
        foreach (var it in (ReadOnlySpan<Gpu.Handle?>)[vertexArray, vertexBuffer, indexBuffer, extraUvBuffer, skinBuffer]) it?.Free();
    }

    internal void Upload(Mesh mesh, MeshAttributes attributes)
    {
        if (allocation is not null)
        {
            UploadToPool(mesh, attributes);
            return;
        }
        var gl = Gpu.Gl;
        Gpu.BindVertexArray(vertexArray!.Id);
        var usage = mesh.IsDynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;
        var (n, indexCount) = mesh.UploadCounts;
        if ((attributes & ~MeshAttributes.Indices) != 0)
        {
            if (vertices.Length < n) vertices = new GpuVertex[n + n / 2];
            PackVertices(mesh, vertices, n);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer!.Id);
            UploadBuffer(BufferTargetARB.ArrayBuffer, vertices, n, ref vertexCapacity, usage);
            UploadExtras(mesh, n);
        }
        if ((attributes & (MeshAttributes.Indices | MeshAttributes.Positions)) == 0) return;
        bool hadShortIndices = HasShortIndices;
        HasShortIndices = n <= 65536;
        if (hadShortIndices != HasShortIndices) indexCapacity = 0;
        if ((attributes & MeshAttributes.Indices) == 0 && hadShortIndices == HasShortIndices) return;
        if (HasShortIndices) UploadBuffer(BufferTargetARB.ElementArrayBuffer, PackIndices(mesh, indexCount), indexCount, ref indexCapacity, usage);
        else UploadBuffer(BufferTargetARB.ElementArrayBuffer, mesh.Indices, indexCount, ref indexCapacity, usage);
        if (vertices.Length > 60000) (vertices, shortIndices) = ([], []);
    }

    static void UploadBuffer<T>(BufferTargetARB target, T[] data, int count, ref int capacity, BufferUsageARB usage) where T : unmanaged
    {
        fixed (T* p = data)
        {
            if (count > capacity || usage == BufferUsageARB.StaticDraw)
            {
                Gpu.Gl.BufferData(target, (nuint)(count * sizeof(T)), p, usage);
                capacity = count;
            }
            else
            {
                Gpu.Gl.BufferData(target, (nuint)(capacity * sizeof(T)), null, usage);   // new storage: the old may still be in use
                Gpu.Gl.BufferSubData(target, 0, (nuint)(count * sizeof(T)), p);
            }
        }
    }

    static void PackVertices(Mesh mesh, GpuVertex[] into, int n)
    {
        var points = mesh.Positions;
        Vector3[]? normals = IfComplete(mesh.Normals, n);
        Color32[]? colors = IfComplete(mesh.Colors, n);
        Vector2[]? uv = IfComplete(mesh.GetUv(), n);
        var white = new Color32(255, 255, 255);
        for (int i = 0; i < n; i++)
            into[i] = new(points[i], normals != null ? normals[i] : -Vector3.UnitZ, colors != null ? colors[i] : white, uv != null ? uv[i] : default);
    }

    static T[]? IfComplete<T>(T[]? array, int count) => array != null && array.Length >= count ? array : null;

    static Vector4[] PackExtraUv(Mesh mesh, int n)
    {
        if (extraUv.Length < n * 2) extraUv = new Vector4[n * 2];
        Vector2[]? a = mesh.GetUv(1), b = mesh.GetUv(2), c = mesh.GetUv(3), d = mesh.GetUv(4);
        for (int i = 0; i < n; i++)
        {
            Vector2 second = Of(b, i), fourth = Of(d, i);
            extraUv[i * 2] = new(Of(a, i), second.X, second.Y);
            extraUv[i * 2 + 1] = new(Of(c, i), fourth.X, fourth.Y);
        }
        return extraUv;
        static Vector2 Of(Vector2[]? uv, int i) => uv != null && i < uv.Length ? uv[i] : default;
    }

    // Extra UV channels and bone weights are in buffers of their own, because few meshes have them.
    void UploadExtras(Mesh mesh, int n)
    {
        var gl = Gpu.Gl;
        if (HasExtraUv(mesh))
        {
            PackExtraUv(mesh, n);
            extraUvBuffer ??= new(GpuResourceType.Buffer, gl.GenBuffer());
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, extraUvBuffer.Id);
            fixed (Vector4* p = extraUv) gl.BufferData(BufferTargetARB.ArrayBuffer,
                (nuint)(n * 32), p, mesh.IsDynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw);
            SetExtraUvAttributes();
        }
        if (!HasSkin(mesh) || (skinBuffer != null && mesh.IsDynamic)) return;
        PackSkin(mesh, n);
        skinBuffer ??= new(GpuResourceType.Buffer, gl.GenBuffer());
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, skinBuffer.Id);
        fixed (Color32* p = skin) gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(n * 8), p, BufferUsageARB.StaticDraw);
        SetSkinAttributes();
    }

    Color32[] PackSkin(Mesh mesh, int n)
    {
        if (skin.Length < n * 2) skin = new Color32[n * 2];
        var source = mesh.Skin!;
        for (int i = 0; i < n; i++)
        {
            var weights = i < source.Length ? source[i] : new(default, Vector4.UnitX);
            (skin[i * 2], skin[i * 2 + 1]) = (weights.Bones, weights.Weights);
        }
        return skin;
    }

    internal static void SetSkinAttributes()
    {
        for (uint i = 0; i < 2; i++)
        {
            Gpu.Gl.EnableVertexAttribArray(6 + i);
            Gpu.Gl.VertexAttribPointer(6 + i, 4, VertexAttribPointerType.UnsignedByte, i == 1, 8, (void*)(i * 4));
        }
    }
}
