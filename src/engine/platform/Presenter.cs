using System.Diagnostics;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine;

/// <summary>A software renderer shows a picture only once its last pixel is there. So the next frame is made in a second picture meanwhile, and the finished
/// one goes to the window past the renderer: a thread lays the world under it and hands it to the window system. Where this cannot be had, the window shows
/// its pictures itself.</summary>
static unsafe class Presenter
{
    readonly record struct Picture(Gpu.Handle Frame, Gpu.Handle Colors, Gpu.Handle Depth);       // its own depth: one picture is still in the making when the next begins

    static readonly Picture[] pictures = new Picture[2];
    static readonly RenderTexture?[] worlds = new RenderTexture?[2];        // in fewer pixels
    static readonly RenderTexture?[] rooms = new RenderTexture?[2];         // for them, kept: new room would halt the game whenever the world gives up its first pixels
    static readonly RenderTexture?[] above = new RenderTexture?[2];         // the pictures themselves, to draw with
    static bool hasWorld, isNew;
    static int width, height, at;
    static long begun;                               // with the present picture

    // It has nothing of its own to fill before it reads. Only the main thread uses it: on another one the renderer would look through lists that are changing.
    static SDL_GLContextState* reader;
    static uint readFrame;
    static (nint sync, uint colors, (uint colors, int width, int height) world, long begun) handed;                       // whose pixels may not be there yet

    static Thread? thread;
    static readonly SemaphoreSlim ready = new(0), free = new(1);
    static readonly Underlay underlay = new();
    static uint[] few = [];                          // pixels of the world
    static (nint pixels, int width, int height, int few, int low, long begun) order;                // no pixels: the end

    internal static bool IsOn => thread != null;

    /// <summary>Before it reads one, the renderer fills all pixels that it was told of. So it should hear of no new ones until then.</summary>
    internal static bool IsUnread => handed.sync != 0;

    /// <summary>Seconds from a picture's first thing to its last pixel in the window.</summary>
    internal static double Took { get; private set; }

    internal static void Start()
    {
        if (!Gpu.IsSoftware || Window.IsOffscreen || SDL_GetCurrentVideoDriver() != "x11" || !Gpu.Gl.IsExtensionPresent("GL_MESA_pack_invert")) return;
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        if (Surface() == null) return;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        reader = SDL_GL_CreateContext(Window.Handle);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        if (reader != null)
        {
            readFrame = Gpu.Gl.GenFramebuffer();
            Gpu.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, readFrame);
            Gpu.Gl.PixelStore(FromTop, 1);
            thread = new(Work) { Name = "Picture", IsBackground = true };
            thread.Start();
            ShortTurns.Ask();
        }
        Window.Take();
    }

    internal static void Stop()
    {
        if (thread == null) return;
        Rest();
        order = default;
        ready.Release();
        thread.Join();
        thread = null;
        SDL_GL_DestroyContext(reader);
        reader = null;
        (width, height) = (0, 0);
        Array.Clear(pictures);
        Array.Clear(worlds);
        Array.Clear(rooms);
        Array.Clear(above);
    }

    /// <summary>Where the window's next picture is drawn.</summary>
    internal static uint Frame => width > 0 ? pictures[at].Frame.Id : 0;

    internal static void Begin()
    {
        if (thread == null) return;
        Read();
        if ((width, height) != (Window.Width, Window.Height)) Make();
        worlds[at]?.Return();
        worlds[at] = null;
        (isNew, hasWorld) = (true, false);
        begun = Stopwatch.GetTimestamp();
    }

    /// <summary>For a world in fewer pixels: it is stretched only when it is shown, under all that Frame holds by then. To stretch it before, one would wait for
    /// its last pixel. It may become smaller and larger at any time: new room for it would halt the game. For the first camera of a picture, while this is on.</summary>
    internal static RenderTexture Under(int w, int h, bool isKept)
    {
        hasWorld = true;
        if (isKept) return worlds[at] = RenderTexture.Borrow(w, h);
        var room = rooms[at] ??= new(width | 1, height | 1);
        room.Used = (w, h);
        return worlds[at] = room;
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
        for (int i = 0; i < pictures.Length; i++)
        {
            rooms[i]?.Released();
            rooms[i] = null;
            ref var it = ref pictures[i];
            it.Frame?.Free();
            it.Colors?.Free();
            it.Depth?.Free();
            it = new(new(GpuKind.Frame, gl.GenFramebuffer()), new(GpuKind.Texture, gl.GenTexture()), new(GpuKind.Depth, gl.GenRenderbuffer()));
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, it.Depth.Id);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, (uint)width, (uint)height);
            Gpu.EditTexture(it.Colors.Id);
            Room(gl, width, height);
            Gpu.BindFrame(it.Frame.Id);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, it.Colors.Id, 0);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, it.Depth.Id);
            above[i] = new(width, height, it.Frame, it.Colors);
        }
        Gpu.BindFrame(before);
    }

    /// <summary>Hands the picture over. Two are in the making at a time: the one before has to be there by now.</summary>
    internal static void Show()
    {
        if (!isNew) return;
        isNew = false;
        Read(double.MaxValue);
        handed = (Gpu.EndPass(), pictures[at].Colors.Id,
            World is { } it ? (it.Handle!.Id, it.Used.width, it.Used.height) : default, begun);
        Gpu.Gl.Flush();
        at = 1 - at;
    }

    /// <summary>Until nobody is at work in the window.</summary>
    internal static void Rest()
    {
        Read(double.MaxValue);
        free.Wait();
        free.Release();
    }

    /// <summary>Gives the picture that was handed over to the thread, if its last pixel is there within so many seconds.</summary>
    internal static void Read(double patience = 0)
    {
        if (handed.sync == 0) return;
        var gl = Gpu.Gl;
        if (gl.ClientWaitSync(handed.sync, 0u, (ulong)(Math.Min(patience, 1) * 1e9)) == GLEnum.TimeoutExpired && patience < 1) return;
        gl.DeleteSync(handed.sync);
        handed.sync = 0;
        free.Wait();
        var surface = Surface();
        if (surface == null || (surface->w, surface->h) != (width, height))      // the window has just changed
        {
            free.Release();
            return;
        }
        var (_, colors, world, since) = handed;
        order = (surface->pixels, width, height, world.width, world.height, since);
        if (few.Length < world.width * world.height) few = GC.AllocateUninitializedArray<uint>((width | 1) * (height | 1));
        SDL_GL_MakeCurrent(Window.Handle, reader);
        Read(colors, width, height, (uint*)surface->pixels);
        fixed (uint* small = few)
            if (world.colors != 0) Read(world.colors, world.width, world.height, small);
        Window.Take();
        ready.Release();

        void Read(uint colors, int w, int h, uint* into)
        {
            gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, colors, 0);
            gl.ReadPixels(0, 0, (uint)w, (uint)h, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, into);
            gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, 0, 0);
        }
    }
    const PixelStoreParameter FromTop = (PixelStoreParameter)0x8758;         // as a window has its rows

    // The window's pixels, as its system takes them. Made anew when it changes its size.
    static SDL_Surface* Surface()
    {
        var it = SDL_GetWindowSurface(Window.Handle);
        return it != null && it->format is SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 && it->pitch == it->w * sizeof(uint) ? it : null;
    }

    static void Work()
    {
        for (;;)
        {
            ready.Wait();
            var (pixels, w, h, fewer, lower, since) = order;
            if (pixels == 0) return;
            fixed (uint* small = few)
                if (fewer > 0) underlay.Lay(small, fewer, lower, (uint*)pixels, w, h);
            SDL_UpdateWindowSurface(Window.Handle);
            Took = Stopwatch.GetElapsedTime(since).TotalSeconds;
            free.Release();
        }
    }

    /// <summary>For a picture that is drawn into: laid out like a window, or a software renderer turns each pixel round when it copies.</summary>
    internal static void Room(GL gl, int w, int h) => gl.TexImage2D(TextureTarget.Texture2D, 0, Gpu.IsSoftware ? InternalFormat.Rgba : InternalFormat.Rgba8,
        (uint)w, (uint)h, 0, PixelFormat.Bgra, PixelType.UnsignedInt8888Rev, null);
}
