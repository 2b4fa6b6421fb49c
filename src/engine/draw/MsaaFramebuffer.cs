using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A multisampled framebuffer. Whoever draws into it resolves it with Gpu.Blit.</summary>
sealed class MsaaFramebuffer
{
    Gpu.Handle? framebuffer, color, depth;
    int width, height, samples;

    internal uint GetId(int w, int h, int sampleCount)
    {
        if (framebuffer is { IsValid: true } && (w, h, sampleCount) == (width, height, samples)) return framebuffer.Id;
        (width, height, samples) = (w, h, sampleCount);
        var gl = Gpu.Gl;
        framebuffer = new(GpuResourceType.Framebuffer, gl.GenFramebuffer());
        Gpu.BindFramebuffer(framebuffer.Id);
        color = Attach(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
        depth = Attach(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24);
        return framebuffer.Id;
    }

    internal void Free()
    {
        framebuffer?.Free();
        color?.Free();
        depth?.Free();
        (framebuffer, color, depth) = (null, null, null);
    }

    Gpu.Handle Attach(FramebufferAttachment attachment, InternalFormat format)
    {
        var gl = Gpu.Gl;
        var it = new Gpu.Handle(GpuResourceType.Renderbuffer, gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, it.Id);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)width, (uint)height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, it.Id);
        return it;
    }
}
