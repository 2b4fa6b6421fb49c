using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A picture with several samples for each pixel, brought down to one when the cameras are done.</summary>
sealed class SmoothFrame
{
    Gpu.Handle? frame, color, depth;
    int width, height, samples;

    internal uint Id(int w, int h, int wanted)
    {
        if (frame is { IsValid: true } && (w, h, wanted) == (width, height, samples)) return frame.Id;
        (width, height, samples) = (w, h, wanted);
        var gl = Gpu.Gl;
        frame = new(GpuKind.Frame, gl.GenFramebuffer());
        Gpu.BindFrame(frame.Id);
        color = Attach(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
        depth = Attach(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24);
        return frame.Id;
    }

    internal void Free()
    {
        frame?.Free();
        color?.Free();
        depth?.Free();
        (frame, color, depth) = (null, null, null);
    }

    Gpu.Handle Attach(FramebufferAttachment place, InternalFormat format)
    {
        var gl = Gpu.Gl;
        var it = new Gpu.Handle(GpuKind.Depth, gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, it.Id);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)width, (uint)height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, it.Id);
        return it;
    }
}
