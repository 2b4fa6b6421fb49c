using System.Diagnostics;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine;

/// <summary>A software renderer shows a picture only once its last pixel is there. A thread with a context of its own waits for that, while the next frame
/// is made in a second picture. Where this cannot be had, the window shows its pictures itself.
/// Before it copies a picture, such a renderer fills all pixels that it knows of. So it hears of the next ones only when the copy is made.</summary>
static unsafe class Presenter
{
    readonly record struct Picture(Gpu.Handle Frame, Gpu.Handle Colors);

    static readonly Picture[] pictures = new Picture[2];
    static readonly RenderTexture?[] worlds = new RenderTexture?[2];        // in fewer pixels
    static readonly RenderTexture?[] above = new RenderTexture?[2];         // the pictures themselves, to draw with
    static bool hasWorld;
    static Gpu.Handle? depth;
    static int width, height, at;
    static Thread? thread;
    static SDL_GLContextState* context;
    static readonly SemaphoreSlim ready = new(0), copied = new(0);
    static readonly Lock showing = new();
    static (uint colors, (uint colors, int width, int height) world, int width, int height, nint sync, long begun) order;           // no colours: the end
    static long begun;                               // with the present picture
    static bool isNew, isBusy, works;

    internal static bool IsOn => thread != null;

    /// <summary>Seconds from a picture's first thing to its last pixel in the window.</summary>
    internal static double Took { get; private set; }

    internal static void Start()
    {
        if (!Gpu.IsSoftware || Window.IsOffscreen || SDL_GetCurrentVideoDriver() is not ("x11" or "wayland")) return;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        context = SDL_GL_CreateContext(Window.Handle);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        Window.Take();
        if (context == null) return;
        thread = new(Work) { Name = "Picture", IsBackground = true };
        thread.Start();
        copied.Wait();
        if (!works) Stop();
    }

    internal static void Stop()
    {
        if (thread == null) return;
        Rest();
        order = default;
        ready.Release();
        thread.Join();
        thread = null;
        SDL_GL_DestroyContext(context);
        context = null;
        (width, height, depth, size, shown) = (0, 0, null, default, 0);
        Array.Clear(pictures);
        Array.Clear(worlds);
        Array.Clear(above);
    }

    /// <summary>Where the window's next picture is drawn.</summary>
    internal static uint Frame => width > 0 ? pictures[at].Frame.Id : 0;

    internal static void Begin()
    {
        if (thread == null) return;
        if ((width, height) != (Window.Width, Window.Height)) Make();
        worlds[at]?.Return();
        worlds[at] = null;
        (isNew, hasWorld) = (true, false);
        begun = Stopwatch.GetTimestamp();
    }

    /// <summary>For a world in fewer pixels: it is stretched only when it is shown, under all that Frame holds by then. To stretch it before, one would wait for
    /// its last pixel. Null where this cannot be had.</summary>
    internal static RenderTexture? Under(int w, int h)
    {
        if (thread == null || hasWorld) return null;
        hasWorld = true;
        return worlds[at] = RenderTexture.Borrow(w, h);
    }

    /// <summary>What of the window's picture lies under the rest so far, and the rest.</summary>
    internal static RenderTexture? World => hasWorld ? worlds[at] : null;
    internal static RenderTexture? Above => width > 0 ? above[at] : null;

    /// <summary>Somebody needs the whole picture before it is shown, and lays the world under it himself.</summary>
    internal static RenderTexture? TakeWorld()
    {
        var it = hasWorld ? worlds[at] : null;
        hasWorld = false;
        return it;
    }

    static void Make()
    {
        Rest();
        (width, height) = (Window.Width, Window.Height);
        var gl = Gpu.Gl;
        uint before = Gpu.BoundFrame;
        depth?.Free();
        depth = new(GpuKind.Depth, gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depth.Id);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, (uint)width, (uint)height);
        for (int i = 0; i < pictures.Length; i++)
        {
            ref var it = ref pictures[i];
            it.Frame?.Free();
            it.Colors?.Free();
            it = new(new(GpuKind.Frame, gl.GenFramebuffer()), new(GpuKind.Texture, gl.GenTexture()));
            Gpu.EditTexture(it.Colors.Id);
            Room(gl, width, height);
            Gpu.BindFrame(it.Frame.Id);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, it.Colors.Id, 0);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, depth.Id);
            above[i] = new(width, height, it.Frame, it.Colors);
        }
        Gpu.BindFrame(before);
    }

    /// <summary>Hands the picture over. Waits only until the one before is copied.</summary>
    internal static void Show()
    {
        if (!isNew) return;
        isNew = false;
        AwaitCopy();
        var sync = Gpu.Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        Gpu.Gl.Flush();
        order = (pictures[at].Colors.Id, World is { } world ? (world.Handle!.Id, world.Width, world.Height) : default, width, height, sync, begun);
        isBusy = true;
        ready.Release();
        at = 1 - at;
    }

    /// <summary>Until nobody is at work in the window.</summary>
    internal static void Rest()
    {
        AwaitCopy();
        lock (showing) { }
    }

    /// <summary>Until then the renderer should hear of no new pixels.</summary>
    internal static bool IsCopying => isBusy && copied.CurrentCount == 0;

    static void AwaitCopy()
    {
        if (isBusy) copied.Wait();
        isBusy = false;
    }

    // The driver makes its code for copying at the first copy: it takes as long as a frame, and the first picture would wait for it.
    static void WarmUp(GL gl, uint frame)
    {
        uint colors = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, colors);
        Room(gl, 1, 1);
        Copy(gl, frame, colors, 1, 1);
        gl.DeleteTexture(colors);
        gl.Finish();
    }

    static void Copy(GL gl, uint frame, uint colors, int w, int h, bool isTurned = false)
    {
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, colors, 0);
        gl.BlitFramebuffer(0, 0, w, h, 0, isTurned ? h : 0, w, isTurned ? 0 : h, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, 0, 0);
    }

    // The world stretched, if it lies apart, and what was drawn over it. As soon as their pixels are read, the renderer may go on.
    static void Join(GL gl, uint frame, uint colors, (uint colors, int width, int height) world, int w, int h)
    {
        if (size != (w, h))
        {
            (size, joined) = ((w, h), GC.AllocateUninitializedArray<uint>(w * h));
            if (shown == 0) shown = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2D, shown);
            Room(gl, w, h);
        }
        if (few.Length < world.width * world.height) few = GC.AllocateUninitializedArray<uint>(world.width * world.height);
        fixed (uint* all = joined, small = few)
        {
            Read(gl, frame, colors, w, h, all);
            if (world.colors != 0) Read(gl, frame, world.colors, world.width, world.height, small);
            copied.Release();
            if (world.colors != 0) underlay.Lay(small, world.width, world.height, all, w, h);
            gl.BindTexture(TextureTarget.Texture2D, shown);
            gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, (uint)w, (uint)h, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, all);
        }
        Copy(gl, frame, shown, w, h, turns);
    }

    // A window begins with its top row, a picture with its lowest. Read from the top, it fits as it is; else the renderer would draw each pixel anew.
    static bool turns;
    const PixelStoreParameter FromTop = (PixelStoreParameter)0x8758;
    static readonly Underlay underlay = new();
    static uint[] joined = [], few = [];             // pixels
    static (int, int) size;
    static uint shown;                               // joined, as a picture of the thread's context

    static void Read(GL gl, uint frame, uint colors, int w, int h, uint* into)
    {
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, frame);
        gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, colors, 0);
        gl.ReadPixels(0, 0, (uint)w, (uint)h, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, into);
        gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, 0, 0);
    }

    /// <summary>For a picture that is drawn into: laid out like a window, or a software renderer turns each pixel round when it copies.</summary>
    internal static void Room(GL gl, int w, int h) => gl.TexImage2D(TextureTarget.Texture2D, 0, Gpu.IsSoftware ? InternalFormat.Rgba : InternalFormat.Rgba8,
        (uint)w, (uint)h, 0, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, null);

    static void Work()
    {
        works = SDL_GL_MakeCurrent(Window.Handle, context);
        if (works) SDL_GL_SetSwapInterval(1);
        using var gl = GL.GetApi(Window.Procedure);
        uint frame = works ? gl.GenFramebuffer() : 0;
        copied.Release();
        turns = works && gl.IsExtensionPresent("GL_MESA_pack_invert");
        if (turns) gl.PixelStore(FromTop, 1);
        if (works && !turns) WarmUp(gl, frame);
        while (works)
        {
            ready.Wait();
            var (colors, world, w, h, sync, since) = order;
            if (colors == 0) break;
            gl.ClientWaitSync(sync, 0u, 1_000_000_000);
            gl.DeleteSync(sync);
            lock (showing)
            {
                if (turns || world.colors != 0) Join(gl, frame, colors, world, w, h);
                else
                {
                    Copy(gl, frame, colors, w, h);
                    gl.Finish();
                    copied.Release();
                }
                Took = Stopwatch.GetElapsedTime(since).TotalSeconds;
                SDL_GL_SwapWindow(Window.Handle);
            }
        }
        SDL_GL_MakeCurrent(null, null);
    }
}
