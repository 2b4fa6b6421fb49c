using Silk.NET.OpenGL;

namespace Engine;

/// One buffer that everything short-lived flows through. When it is full it starts afresh, so nobody waits for a draw in progress.
sealed unsafe class GpuStream(BufferTargetARB target, int size)
{
    readonly Gpu.Handle handle = new(GpuKind.Buffer, Gpu.Gl.GenBuffer());
    int at = int.MaxValue;

    internal uint Id => handle.Id;

    /// Answers where the bytes begin.
    internal int Add(void* data, int bytes, int align = 16)
    {
        Gpu.Gl.BindBuffer(target, Id);
        if (bytes > size)
        {
            size = bytes * 2;
            at = int.MaxValue;
        }
        at = at == int.MaxValue ? at : (at + align - 1) / align * align;
        if (at > size - bytes)
        {
            Gpu.Gl.BufferData(target, (nuint)size, null, BufferUsageARB.StreamDraw);
            at = 0;
        }
        void* to = Gpu.Gl.MapBufferRange(target, at, (nuint)bytes, MapBufferAccessMask.WriteBit | MapBufferAccessMask.UnsynchronizedBit | MapBufferAccessMask.InvalidateRangeBit);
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
