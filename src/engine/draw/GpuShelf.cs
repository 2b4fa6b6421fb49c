using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A pair of buffers that many meshes share: what shares its material too is then drawn by one call. It grows as needed. What has bones shares a call
/// only with other parts of its own body: if there is no room for it, another shelf is put beside the full one. Else all horses would be copied whenever one
/// more comes into view, and the picture would halt.</summary>
sealed unsafe class GpuShelf
{
    static readonly List<GpuShelf> all = [];
    static readonly ConcurrentQueue<Lot> dropped = new();

    readonly Gpu.Handle array = new(GpuKind.Array, Gpu.Gl.GenVertexArray());
    readonly bool hasMore, hasSkin;
    readonly Ranges points = new(), triangles = new();
    Gpu.Handle? corners, more, skin, order;

    internal uint Array => array.Id;

    GpuShelf(bool hasMore, bool hasSkin, int count, int order)
    {
        (this.hasMore, this.hasSkin) = (hasMore, hasSkin);
        GrowPoints(Math.Max(count, 1 << 14));
        GrowTriangles(Math.Max(order, hasSkin ? 1 << 18 : 1 << 16));         // room for one horse
        all.Add(this);
    }

    // Plain corners, those with further texture places and those with bones each have their own.
    static GpuShelf For(bool hasMore, bool hasSkin, int count, int order)
    {
        all.RemoveAll(static it => !it.array.IsValid);
        return all.FindLast(it => it.hasMore == hasMore && it.hasSkin == hasSkin && (!hasSkin || it.points.HasRoom(count) && it.triangles.HasRoom(order)))
            ?? new(hasMore, hasSkin, count, order);
    }

    /// <summary>Where one mesh lies. It is free again when nothing refers to it any more.</summary>
    internal sealed class Lot
    {
        internal readonly GpuShelf Shelf;
        internal int Point, Points, First, Triangles;

        internal Lot(bool hasMore, bool hasSkin, int count, int order) => Shelf = For(hasMore, hasSkin, Ample(count), Ample(order));
        ~Lot() => dropped.Enqueue(this);
        internal void Free()
        {
            GC.SuppressFinalize(this);
            dropped.Enqueue(this);
        }

        static int Ample(int count) => count + count / 8;

        /// <summary>A little more than that. Who needs much less than before gives the rest back: units of scenery are large and small in turn.</summary>
        internal void Fit(int count, int order)
        {
            if (count > Points || count * 2 < Points)
            {
                Shelf.points.Give(Point, Points);
                Points = Ample(count);
                while ((Point = Shelf.points.Take(Points)) < 0) Shelf.GrowPoints(Shelf.points.Size + Math.Max(Shelf.points.Size / 4, Points));
            }
            if (order <= Triangles && order * 2 >= Triangles) return;
            Shelf.triangles.Give(First, Triangles);
            Triangles = Ample(order);
            while ((First = Shelf.triangles.Take(Triangles)) < 0) Shelf.GrowTriangles(Shelf.triangles.Size + Math.Max(Shelf.triangles.Size / 4, Triangles));
        }

        internal void Write(Vertex[] from, int count) => Shelf.Write(BufferTargetARB.ArrayBuffer, Shelf.corners!, from, Point, count, 1);
        internal void WriteMore(System.Numerics.Vector4[] from, int count) => Shelf.Write(BufferTargetARB.ArrayBuffer, Shelf.more!, from, Point, count, 2);
        internal void WriteSkin(Color32[] from, int count) => Shelf.Write(BufferTargetARB.ArrayBuffer, Shelf.skin!, from, Point, count, 2);
        internal void Write(ushort[] from, int count) => Shelf.Write(BufferTargetARB.ElementArrayBuffer, Shelf.order!, from, First, count, 1);
    }

    /// <summary>Between two frames.</summary>
    internal static void TakeBack()
    {
        while (dropped.TryDequeue(out var lot))
        {
            lot.Shelf.points.Give(lot.Point, lot.Points);
            lot.Shelf.triangles.Give(lot.First, lot.Triangles);
        }
    }

    void Write<T>(BufferTargetARB target, Gpu.Handle to, T[] from, int at, int count, int each) where T : unmanaged
    {
        if (count == 0) return;
        Gpu.BindArray(Array);
        Gpu.Gl.BindBuffer(target, to.Id);
        fixed (T* p = from) Gpu.Gl.BufferSubData(target, (nint)at * sizeof(T) * each, (nuint)(count * sizeof(T) * each), p);
    }

    void GrowPoints(int size)
    {
        corners = Grown(corners, points.Size * Vertex.Size, size * Vertex.Size);
        Gpu.BindArray(Array);
        Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, corners.Id);
        Vertex.Describe();
        if (hasMore)
        {
            more = Grown(more, points.Size * 32, size * 32);
            Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, more.Id);
            GpuMesh.DescribeMore();
        }
        if (hasSkin)
        {
            skin = Grown(skin, points.Size * 8, size * 8);
            Gpu.Gl.BindBuffer(BufferTargetARB.ArrayBuffer, skin.Id);
            GpuMesh.DescribeSkin();
        }
        GpuMesh.DescribePlaces();
        points.Grow(size);
    }

    void GrowTriangles(int size)
    {
        order = Grown(order, triangles.Size * 2, size * 2);
        Gpu.BindArray(Array);
        Gpu.Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, order.Id);
        triangles.Grow(size);
    }

    static Gpu.Handle Grown(Gpu.Handle? old, int before, int size)
    {
        var gl = Gpu.Gl;
        var it = new Gpu.Handle(GpuKind.Buffer, gl.GenBuffer());
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, it.Id);
        gl.BufferData(BufferTargetARB.CopyWriteBuffer, (nuint)size, null, BufferUsageARB.StaticDraw);
        if (old is null) return it;
        gl.BindBuffer(BufferTargetARB.CopyReadBuffer, old.Id);
        gl.CopyBufferSubData(CopyBufferSubDataTarget.CopyReadBuffer, CopyBufferSubDataTarget.CopyWriteBuffer, 0, 0, (nuint)before);
        gl.BindBuffer(BufferTargetARB.CopyReadBuffer, 0);
        gl.BindBuffer(BufferTargetARB.CopyWriteBuffer, 0);
        old.FreeNow();
        return it;
    }
}
