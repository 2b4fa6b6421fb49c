using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Vertex and index buffers shared by many meshes, so that those with the same material are drawn in one call. They grow as needed. Skinned
/// meshes only share a call with other parts of the same body, so a full pool gets another one beside it: growing it would copy all horses whenever
/// one more comes into view, and the game would stutter.</summary>
sealed unsafe class GpuMeshPool
{
    static readonly List<GpuMeshPool> pools = [];
    static readonly ConcurrentQueue<Allocation> released = new();

    readonly Gpu.Handle vertexArray = new(GpuResourceType.VertexArray, Gpu.Gl.GenVertexArray());
    readonly bool hasExtraUv, hasSkin;
    readonly RangeAllocator vertexRanges = new(), indexRanges = new();
    Gpu.Handle? vertexBuffer, extraUvBuffer, skinBuffer, indexBuffer;

    internal uint VertexArray => vertexArray.Id;

    GpuMeshPool(bool needsExtraUv, bool hasSkin, int vertexCount, int indexCount)
    {
        (this.hasExtraUv, this.hasSkin) = (needsExtraUv, hasSkin);
        GrowVertices(Math.Max(vertexCount, 1 << 14));
        GrowIndices(Math.Max(indexCount, hasSkin ? 1 << 18 : 1 << 16));      // room for one horse
        pools.Add(this);
    }

    // Plain meshes, those with extra UV channels and skinned ones have separate pools.
    static GpuMeshPool FindOrCreate(bool needsExtraUv, bool hasSkin, int vertexCount, int indexCount)
    {
        pools.RemoveAll(static it => !it.vertexArray.IsValid);
        return pools.FindLast(it => it.hasExtraUv == needsExtraUv && it.hasSkin == hasSkin
            && (!hasSkin || it.vertexRanges.HasRoom(vertexCount) && it.indexRanges.HasRoom(indexCount)))
            ?? new(needsExtraUv, hasSkin, vertexCount, indexCount);
    }

    /// <summary>The place of one mesh in a pool. It is freed when nothing refers to it any more.</summary>
    internal sealed class Allocation
    {
        internal readonly GpuMeshPool Pool;
        internal int FirstVertex, VertexCapacity, FirstIndex, IndexCapacity;

        internal Allocation(bool needsExtraUv, bool hasSkin, int vertexCount, int indexCount) =>
            Pool = FindOrCreate(needsExtraUv, hasSkin, WithHeadroom(vertexCount), WithHeadroom(indexCount));
        ~Allocation() => released.Enqueue(this);
        internal void Free()
        {
            GC.SuppressFinalize(this);
            released.Enqueue(this);
        }

        static int WithHeadroom(int count) => count + count / 8;

        /// <summary>Reserves headroom. A mesh that needs much less than before gives the rest back: scenery is large and small in turn.</summary>
        internal void Resize(int vertexCount, int indexCount)
        {
            if (vertexCount > VertexCapacity || vertexCount * 2 < VertexCapacity)
            {
                Pool.vertexRanges.Free(FirstVertex, VertexCapacity);
                VertexCapacity = WithHeadroom(vertexCount);
                while ((FirstVertex = Pool.vertexRanges.Allocate(VertexCapacity)) < 0)
                    Pool.GrowVertices(Pool.vertexRanges.Size + Math.Max(Pool.vertexRanges.Size / 4, VertexCapacity));
            }
            if (indexCount <= IndexCapacity && indexCount * 2 >= IndexCapacity) return;
            Pool.indexRanges.Free(FirstIndex, IndexCapacity);
            IndexCapacity = WithHeadroom(indexCount);
            while ((FirstIndex = Pool.indexRanges.Allocate(IndexCapacity)) < 0)
                Pool.GrowIndices(Pool.indexRanges.Size + Math.Max(Pool.indexRanges.Size / 4, IndexCapacity));
        }

        internal void Write(GpuVertex[] from, int count) => Pool.Write(BufferTargetARB.ArrayBuffer, Pool.vertexBuffer!, from, FirstVertex, count, 1);
        internal void WriteExtraUv(System.Numerics.Vector4[] from, int vertexCount) =>
            Pool.Write(BufferTargetARB.ArrayBuffer, Pool.extraUvBuffer!, from, FirstVertex, vertexCount, 2);
        internal void WriteSkin(Color32[] from, int vertexCount) => Pool.Write(BufferTargetARB.ArrayBuffer, Pool.skinBuffer!, from, FirstVertex, vertexCount, 2);
        internal void Write(ushort[] from, int count) => Pool.Write(BufferTargetARB.ElementArrayBuffer, Pool.indexBuffer!, from, FirstIndex, count, 1);
    }

    /// <summary>Runs between two frames.</summary>
    internal static void FreeReleased()
    {
        while (released.TryDequeue(out var allocation))
        {
            allocation.Pool.vertexRanges.Free(allocation.FirstVertex, allocation.VertexCapacity);
            allocation.Pool.indexRanges.Free(allocation.FirstIndex, allocation.IndexCapacity);
        }
    }

    void Write<T>(BufferTargetARB target, Gpu.Handle to, T[] from, int at, int count, int stride) where T : unmanaged
    {
        if (count == 0) return;
        Gpu.BindVertexArray(VertexArray);
        Gpu.Gl.BindBuffer(target, to.Id);
        fixed (T* p = from) Gpu.Gl.BufferSubData(target, (nint)at * sizeof(T) * stride, (nuint)(count * sizeof(T) * stride), p);
    }

    void GrowVertices(int size)
    {
        vertexBuffer = Reallocate(vertexBuffer, vertexRanges.Size * GpuVertex.Size, size * GpuVertex.Size);
        Gpu.BindVertexArray(VertexArray);
        Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer.Id);
        GpuVertex.SetAttributes();
        if (hasExtraUv)
        {
            extraUvBuffer = Reallocate(extraUvBuffer, vertexRanges.Size * 32, size * 32);
            Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, extraUvBuffer.Id);
            GpuMesh.SetExtraUvAttributes();
        }
        if (hasSkin)
        {
            skinBuffer = Reallocate(skinBuffer, vertexRanges.Size * 8, size * 8);
            Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, skinBuffer.Id);
            GpuMesh.SetSkinAttributes();
        }
        GpuMesh.SetInstanceAttributes();
        vertexRanges.Grow(size);
    }

    void GrowIndices(int size)
    {
        indexBuffer = Reallocate(indexBuffer, indexRanges.Size * 2, size * 2);
        Gpu.BindVertexArray(VertexArray);
        Gpu.Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer.Id);
        indexRanges.Grow(size);
    }

    static Gpu.Handle Reallocate(Gpu.Handle? old, int oldSize, int size)
    {
        var gl = Gpu.Gl;
        var it = new Gpu.Handle(GpuResourceType.Buffer, gl.GenBuffer());
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, it.Id);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)size, null, BufferUsageARB.StaticDraw);
        if (old is null) return it;
        gl.BindBuffer(BufferTargetARB.CopyReadBuffer, old.Id);
        gl.CopyBufferSubData(CopyBufferSubDataTarget.CopyReadBuffer, CopyBufferSubDataTarget.CopyWriteBuffer, 0, 0, (nuint)oldSize);
        gl.BindBuffer(BufferTargetARB.CopyReadBuffer, 0);
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, 0);
        old.FreeNow();
        return it;
    }
}
