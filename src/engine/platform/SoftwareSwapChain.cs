using System.Diagnostics;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine;

/// <summary>A software renderer shows a frame only once its last pixel is done. So the next frame is drawn into a second buffer meanwhile, and the
/// finished one bypasses the renderer: a thread composites the world under it and hands it to the window system. Where this is not available, the
/// window presents its frames itself.</summary>
static unsafe class SoftwareSwapChain
{
    readonly record struct BackBuffer(Gpu.Handle Framebuffer, Gpu.Handle Colors, Gpu.Handle Depth);  // own depth: two frames are in progress at a time

    static readonly BackBuffer[] backBuffers = new BackBuffer[2];
    static readonly RenderTexture?[] worldTargets = new RenderTexture?[2];  // at a lower resolution
    static readonly RenderTexture?[] reusedTargets = new RenderTexture?[2];  // allocated once: new memory would halt the game when scaling begins
    static readonly RenderTexture?[] overlays = new RenderTexture?[2];      // the back buffers as textures
    static bool hasWorld, isFrameOpen;
    static int width, height, currentIndex;
    static long startTime;                           // of the current frame

    // Has no draw calls of its own to finish before it reads. Main thread only:
    // on another one, the renderer would look through lists that are changing.
    static SDL_GLContextState* readContext;
    static uint readFramebuffer;
    static (nint sync, uint colors, (uint colors, int width, int height) world, long startTime) pendingReadback;          // its pixels may not be done yet

    static Thread? thread;
    static readonly SemaphoreSlim ready = new(0), free = new(1);
    static readonly SoftwareCompositor compositor = new();
    static uint[] worldPixels = [];
    static (nint pixels, int width, int height, int worldWidth, int worldHeight, long startTime) job;  // no pixels: ends the thread

    internal static bool IsOn => thread != null;

    /// <summary>While true, draw calls should not be flushed: the renderer would finish them before it reads.</summary>
    internal static bool IsReadbackPending => pendingReadback.sync != 0;

    /// <summary>Seconds from the start of a frame to its last pixel in the window.</summary>
    internal static double Latency { get; private set; }

    internal static void Start()
    {
        if (!Gpu.IsSoftware || Window.IsOffscreen || SDL_GetCurrentVideoDriver() != "x11" || !Gpu.Gl.IsExtensionPresent("GL_MESA_pack_invert")) return;
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        if (GetSurface() == null) return;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        readContext = SDL_GL_CreateContext(Window.Handle);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        if (readContext != null)
        {
            readFramebuffer = Gpu.Gl.GenFramebuffer();
            Gpu.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, readFramebuffer);
            Gpu.Gl.PixelStore(PackInvert, 1);
            thread = new(Work) { Name = "Picture", IsBackground = true };
            thread.Start();
            TimeSlice.Request();
        }
        Window.MakeCurrent();
    }

    internal static void Stop()
    {
        if (thread == null) return;
        WaitIdle();
        job = default;
        ready.Release();
        thread.Join();
        thread = null;
        SDL_GL_DestroyContext(readContext);
        readContext = null;
        (width, height) = (0, 0);
        Array.Clear(backBuffers);
        Array.Clear(worldTargets);
        Array.Clear(reusedTargets);
        Array.Clear(overlays);
    }

    /// <summary>The framebuffer for the window's next frame.</summary>
    internal static uint Framebuffer => width > 0 ? backBuffers[currentIndex].Framebuffer.Id : 0;

    internal static void Begin()
    {
        if (thread == null) return;
        Readback();
        if ((width, height) != (Window.Width, Window.Height)) CreateBuffers();
        worldTargets[currentIndex]?.Return();
        worldTargets[currentIndex] = null;
        (isFrameOpen, hasWorld) = (true, false);
        startTime = Stopwatch.GetTimestamp();
    }

    /// <summary>Returns the target for a world at a lower resolution. It is scaled only when the frame is shown, under all that Framebuffer holds by then:
    /// to scale it earlier would mean waiting for its last pixel. Its size may change at any time without new memory, which would halt the game. For
    /// the first camera of a frame, while IsOn.</summary>
    internal static RenderTexture GetWorldTarget(int w, int h, bool isKept)
    {
        hasWorld = true;
        if (isKept) return worldTargets[currentIndex] = RenderTexture.Rent(w, h);
        var target = reusedTargets[currentIndex] ??= new(width | 1, height | 1);
        target.UsedSize = (w, h);
        return worldTargets[currentIndex] = target;
    }

    /// <summary>The world layer of this frame, unless it is already composited, and the layer above it.</summary>
    internal static RenderTexture? World => hasWorld ? worldTargets[currentIndex] : null;
    internal static RenderTexture? Overlay => width > 0 ? overlays[currentIndex] : null;

    /// <summary>For callers that need the whole image before it is shown, and composite the world themselves.</summary>
    internal static RenderTexture? DetachWorld()
    {
        var it = hasWorld ? worldTargets[currentIndex] : null;
        hasWorld = false;
        return it;
    }

    static void CreateBuffers()
    {
        WaitIdle();
        (width, height) = (Window.Width, Window.Height);
        var gl = Gpu.Gl;
        uint before = Gpu.BoundFramebuffer;
        for (int i = 0; i < backBuffers.Length; i++)
        {
            reusedTargets[i]?.ReleaseResources();
            reusedTargets[i] = null;
            ref var it = ref backBuffers[i];
            it.Framebuffer?.Free();
            it.Colors?.Free();
            it.Depth?.Free();
            it = new(new(GpuResourceType.Framebuffer, gl.GenFramebuffer()), new(GpuResourceType.Texture, gl.GenTexture()),
                new(GpuResourceType.Renderbuffer, gl.GenRenderbuffer()));
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, it.Depth.Id);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, (uint)width, (uint)height);
            Gpu.BindTextureForUpload(it.Colors.Id);
            AllocateTexture(gl, width, height);
            Gpu.BindFramebuffer(it.Framebuffer.Id);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, it.Colors.Id, 0);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, it.Depth.Id);
            overlays[i] = new(width, height, it.Framebuffer, it.Colors);
        }
        Gpu.BindFramebuffer(before);
    }

    /// <summary>Submits the frame, after waiting for the previous one: only two are in progress at a time.</summary>
    internal static void Present()
    {
        if (!isFrameOpen) return;
        isFrameOpen = false;
        Readback(double.MaxValue);
        pendingReadback = (Gpu.InsertFence(), backBuffers[currentIndex].Colors.Id,
            World is { } it ? (it.Handle!.Id, it.UsedSize.width, it.UsedSize.height) : default, startTime);
        Gpu.Gl.Flush();
        currentIndex = 1 - currentIndex;
    }

    /// <summary>Waits until no thread works on the window.</summary>
    internal static void WaitIdle()
    {
        Readback(double.MaxValue);
        free.Wait();
        free.Release();
    }

    /// <summary>Passes the submitted frame to the thread, if its last pixel is done within this many seconds.</summary>
    internal static void Readback(double timeout = 0)
    {
        if (pendingReadback.sync == 0) return;
        var gl = Gpu.Gl;
        if (gl.ClientWaitSync(pendingReadback.sync, 0u, (ulong)(Math.Min(timeout, 1) * 1e9)) == GLEnum.TimeoutExpired && timeout < 1) return;
        gl.DeleteSync(pendingReadback.sync);
        pendingReadback.sync = 0;
        free.Wait();
        var surface = GetSurface();
        if (surface == null || (surface->w, surface->h) != (width, height))      // the window was just resized
        {
            free.Release();
            return;
        }
        var (_, colors, world, frameStart) = pendingReadback;
        job = (surface->pixels, width, height, world.width, world.height, frameStart);
        if (worldPixels.Length < world.width * world.height) worldPixels = GC.AllocateUninitializedArray<uint>((width | 1) * (height | 1));
        SDL_GL_MakeCurrent(Window.Handle, readContext);
        Read(colors, width, height, (uint*)surface->pixels);
        fixed (uint* worldPointer = worldPixels)
            if (world.colors != 0) Read(world.colors, world.width, world.height, worldPointer);
        Window.MakeCurrent();
        ready.Release();

        void Read(uint colors, int w, int h, uint* target)
        {
            gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, colors, 0);
            gl.ReadPixels(0, 0, (uint)w, (uint)h, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, target);
            gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, 0, 0);
        }
    }
    const PixelStoreParameter PackInvert = (PixelStoreParameter)0x8758;      // top row first, as in a window

    // Returns the window's pixels, or null if their format does not fit. SDL recreates them when the size changes.
    static SDL_Surface* GetSurface()
    {
        var it = SDL_GetWindowSurface(Window.Handle);
        return it != null && it->format is SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 && it->pitch == it->w * sizeof(uint) ? it : null;
    }

    static void Work()
    {
        for (;;)
        {
            ready.Wait();
            var (pixels, w, h, worldWidth, worldHeight, frameStart) = job;
            if (pixels == 0) return;
            fixed (uint* worldPointer = worldPixels)
                if (worldWidth > 0) compositor.Composite(worldPointer, worldWidth, worldHeight, (uint*)pixels, w, h);
            SDL_UpdateWindowSurface(Window.Handle);
            Latency = Stopwatch.GetElapsedTime(frameStart).TotalSeconds;
            free.Release();
        }
    }

    /// <summary>For render targets. Their pixels have the format of a window's: a software renderer would otherwise convert each one when it copies.</summary>
    internal static void AllocateTexture(GL gl, int w, int h) =>
        gl.TexImage2D(TextureTarget.Texture2D, 0, Gpu.IsSoftware ? InternalFormat.Rgba : InternalFormat.Rgba8,
        (uint)w, (uint)h, 0, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, null);
}
