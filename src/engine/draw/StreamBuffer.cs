using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A buffer for data that lives for a frame. When it is full it is reallocated, so nobody waits for a draw in progress. A software renderer
/// takes milliseconds for new memory, but never lags more than a frame: there the old memory is reused.</summary>
sealed unsafe class StreamBuffer(BufferTargetARB target, int size)
{
    readonly Gpu.Handle handle = new(GpuResourceType.Buffer, Gpu.Gl.GenBuffer());
    int at = int.MaxValue, frame, used;

    internal uint Id => handle.Id;

    /// <summary>Returns the offset of the data.</summary>
    internal int Add(void* data, int bytes, int align = 16)
    {
        Gpu.Gl.BindBuffer(target, Id);
        if (frame != Time.Frame) (frame, used) = (Time.Frame, 0);
        used += bytes + align;
        if (used * 3 > size)                                                              // with room for three frames, two never overlap
        {
            size = used * 4;
            at = int.MaxValue;
        }
        at = at == int.MaxValue ? at : (at + align - 1) / align * align;
        if (at > size - bytes)
        {
            if (at == int.MaxValue || !Gpu.IsSoftware) Gpu.Gl.BufferData(target, (nuint)size, null, BufferUsageARB.StreamDraw);
            at = 0;
        }
        void* to = Gpu.Gl.MapBufferRange(target, at, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.UnsynchronizedBit | MapBufferAccessMask.InvalidateRangeBit);
        if (to != null)
        {
            System.Buffer.MemoryCopy(data, to, bytes, bytes);
            Gpu.Gl.UnmapBuffer(target);
        }
        else Gpu.Gl.BufferSubData(target, at, (nuint)bytes, data);
        int start = at;
        at += bytes;
        return start;
    }
}
