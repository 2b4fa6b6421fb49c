using Silk.NET.OpenGL;

namespace Engine;

/// <summary>One buffer that everything short-lived flows through. When it is full it starts afresh, so nobody waits for a draw in progress.
/// A software renderer takes milliseconds for fresh memory, but never lags more than a frame: there the old memory goes round.</summary>
sealed unsafe class GpuStream(BufferTargetARB target, int size)
{
    readonly Gpu.Handle handle = new(GpuKind.Buffer, Gpu.Gl.GenBuffer());
    int at = int.MaxValue, frame, used;

    internal uint Id => handle.Id;

    /// <summary>Answers where the bytes begin.</summary>
    internal int Add(void* data, int bytes, int align = 16)
    {
        Gpu.Gl.BindBuffer(target, Id);
        if (frame != Time.Frame) (frame, used) = (Time.Frame, 0);
        used += bytes + align;
        if (used * 3 > size)                                                              // two frames never meet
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
