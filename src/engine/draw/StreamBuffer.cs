using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A buffer for data that lives for a frame. When it is full it is reallocated, so nobody waits for a draw in progress. A software renderer
/// takes milliseconds for new memory, but never lags more than a frame: there the old memory is reused.</summary>
sealed unsafe class StreamBuffer(BufferTargetARB target, int size)
{
    readonly Gpu.Handle handle = new(GpuResourceType.Buffer, Gpu.Gl.GenBuffer());
    int offset = int.MaxValue, frame, usedInFrame;

    internal uint Id => handle.Id;

    /// <summary>Returns the offset of the data.</summary>
    internal int Add(void* data, int bytes, int align = 16)
    {
        Gpu.Gl.BindBuffer(target, Id);
        if (frame != Time.Frame) (frame, usedInFrame) = (Time.Frame, 0);
        usedInFrame += bytes + align;
        if (usedInFrame * 3 > size)                                                       // with room for three frames, two never overlap
        {
            size = usedInFrame * 4;
            offset = int.MaxValue;
        }
        offset = offset == int.MaxValue ? offset : (offset + align - 1) / align * align;
        if (offset > size - bytes)
        {
            if (offset == int.MaxValue || !Gpu.IsSoftware) Gpu.Gl.BufferData(target, (nuint)size, null, BufferUsageARB.StreamDraw);
            offset = 0;
        }
        void* to = Gpu.Gl.MapBufferRange(target, offset, (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.UnsynchronizedBit | MapBufferAccessMask.InvalidateRangeBit);
        if (to != null)
        {
            System.Buffer.MemoryCopy(data, to, bytes, bytes);
            Gpu.Gl.UnmapBuffer(target);
        }
        else Gpu.Gl.BufferSubData(target, offset, (nuint)bytes, data);
        int start = offset;
        offset += bytes;
        return start;
    }
}
