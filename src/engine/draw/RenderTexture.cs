using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A texture that cameras render into. Its pixels are read back on demand.</summary>
public sealed unsafe class RenderTexture : Texture
{
    static readonly List<RenderTexture> pool = [];
    Gpu.Handle? framebuffer, depthBuffer;
    MsaaFramebuffer? msaa;
    bool isRented;
    int returnedFrame;

    /// <summary>The size of the part that holds the image, from the origin.</summary>
    internal (int width, int height) UsedSize { get; set; }

    static RenderTexture() => Statics.OnReset(pool.Clear);

    public RenderTexture(int width, int height) : base(width, height) => UsedSize = (width, height);

    /// <summary>Wraps a framebuffer and texture that others own, to draw with.</summary>
    internal RenderTexture(int width, int height, Gpu.Handle framebufferHandle, Gpu.Handle textureHandle) : this(width, height)
    {
        (this.framebuffer, Handle) = (framebufferHandle, textureHandle);
        SetSampler();
    }

    /// <summary>Takes a texture from the pool; its contents are undefined. Give it back with Return.</summary>
    public static RenderTexture Rent(int width, int height) => Rent(width, height, (width, height));

    internal static RenderTexture Rent(int width, int height, (int width, int height) used)
    {
        for (int i = pool.Count - 1; i >= 0; i--)
        {
            var it = pool[i];
            if (it.Width != width || it.Height != height) continue;
            pool.RemoveAt(i);
            (it.isRented, it.UsedSize) = (true, used);
            return it;
        }
        return new(width, height) { isRented = true, UsedSize = used };
    }

    /// <summary>Makes the caller the owner of a rented texture.</summary>
    internal RenderTexture TakeOwnership()
    {
        isRented = false;
        return this;
    }

    public void Return()
    {
        if (!isRented) return;
        isRented = false;
        returnedFrame = Time.Frame;
        pool.Add(this);
    }

    /// <summary>Frees pooled textures that are no longer rented: sizes change with
    /// the window and the render scale, and old ones would fill the memory.</summary>
    internal static void FreeUnused(int maxIdleFrames = MaxIdleFrames)
    {
        while (pool.Count > 0 && Time.Frame - pool[0].returnedFrame >= maxIdleFrames)
        {
            pool[0].ReleaseResources();
            pool.RemoveAt(0);
        }
    }
    const int MaxIdleFrames = 60;

    /// <summary>Rendered with MSAA when the window is. For textures that are shown large.</summary>
    public bool HasMsaa { get; init; }
    internal uint MsaaFramebuffer => (msaa ??= new()).GetId(Width, Height, Host.MsaaSamples);

    internal uint Framebuffer
    {
        get
        {
            if (framebuffer is { IsValid: true }) return framebuffer.Id;
            var gl = Gpu.Gl;
            Handle = new(GpuResourceType.Texture, gl.GenTexture());
            Gpu.BindTextureForUpload(Handle.Id);
            SoftwareSwapChain.AllocateTexture(gl, Width, Height);
            SetSampler();
            framebuffer = new(GpuResourceType.Framebuffer, gl.GenFramebuffer());
            uint previous = Gpu.BoundFramebuffer;
            Gpu.BindFramebuffer(framebuffer.Id);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Handle.Id, 0);
            gl.ClearColor(0, 0, 0, 0);
            gl.Clear(ClearBufferMask.ColorBufferBit);
            Gpu.BindFramebuffer(previous);
            return framebuffer.Id;
        }
    }

    /// <summary>The framebuffer with a depth buffer, for cameras. Targets of blits do without: it would be half their memory.</summary>
    internal uint DepthFramebuffer
    {
        get
        {
            uint id = Framebuffer;
            if (depthBuffer is { IsValid: true }) return id;
            var gl = Gpu.Gl;
            depthBuffer = new(GpuResourceType.Renderbuffer, gl.GenRenderbuffer());
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depthBuffer.Id);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, (uint)Width, (uint)Height);
            uint previous = Gpu.BoundFramebuffer;
            Gpu.BindFramebuffer(id);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, depthBuffer.Id);
            Gpu.BindFramebuffer(previous);
            return id;
        }
    }

    internal override void Bind(int unit)
    {
        _ = Framebuffer;
        Gpu.FencePass();
        Gpu.BindTexture(unit, Handle!.Id);
    }

    private protected override bool IsRenderTarget => true;
    private protected override Color32[] ReadPixels()
    {
        var data = new Color32[Width * Height];
        if (!Gpu.IsInitialized) return data;
        Gpu.ReadPixels(Framebuffer, Width, Height, data);
        Unpremultiply(data);
        return data;
    }

    /// <summary>Draws one texture over another, through a material that reads it as "_MainTex". Null is the window.</summary>
    public static void Blit(Texture? from, RenderTexture? to, Material? material = null)
    {
        if (!Gpu.IsInitialized) return;
        uint target = to?.Framebuffer ?? RenderPipeline.WindowFramebuffer;
        int w = to?.Width ?? Window.Width, h = to?.Height ?? Window.Height;
        if (material is not { Exists: true } && from is null or RenderTexture)
        {
            var source = from as RenderTexture;
            if (from is null && to is not null && RenderPipeline.WindowFramebuffer == SoftwareSwapChain.Framebuffer && SoftwareSwapChain.Overlay is { } overlay)
            {
                if (SoftwareSwapChain.World is { } world) RenderPipeline.DrawTexture(world, target, 0, 0, w, h);
                if (SoftwareSwapChain.World is null) RenderPipeline.DrawTexture(overlay, target, 0, 0, w, h);
                else RenderPipeline.DrawFullscreen(overlay, null);
                return;
            }
            if (from is null) RenderPipeline.Composite();
            uint id = source?.Framebuffer ?? RenderPipeline.WindowFramebuffer;
            if (id == target) return;
            if (source is { Exists: true }) RenderPipeline.DrawTexture(source, target, 0, 0, w, h);
            else Gpu.Blit(id, 0, 0, Window.Width, Window.Height, target, 0, 0, w, h);
            return;
        }
        RenderTexture? window = null;
        if (from is null)
        {
            window = Rent(Window.Width, Window.Height);
            Blit(null, window);
            from = window;
        }
        Gpu.BindFramebuffer(target);
        Gpu.Gl.Viewport(0, 0, (uint)w, (uint)h);
        RenderPipeline.DrawFullscreen(from, material);
        window?.Return();
    }

    public static void Clear(RenderTexture? target, Color color)
    {
        if (!Gpu.IsInitialized) return;
        Gpu.BindFramebuffer(target?.Framebuffer ?? RenderPipeline.WindowFramebuffer);
        Gpu.SetDepth(true, true);
        Gpu.Gl.ClearColor(color.R, color.G, color.B, color.A);
        Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
    }

    internal override void ReleaseResources()
    {
        base.ReleaseResources();
        framebuffer?.Free();
        depthBuffer?.Free();
        msaa?.Free();
        (framebuffer, depthBuffer, msaa) = (null, null, null);
    }
}
