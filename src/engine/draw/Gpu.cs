using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>The graphics context and the state it is in. Nothing else sets state, so that equal settings cost nothing.</summary>
static unsafe partial class Gpu
{
    static GL? gl;
    static readonly ConcurrentQueue<(GpuKind kind, uint id, int age)> dropped = new();
    internal static int Age { get; private set; }     // of the context: handles of an earlier one died with it
    static uint program, array, frame;
    static readonly uint[] textures = new uint[16];
    static Blend blend;
    static Cull cull;
    static bool writesDepth, testsDepth, sparesCompiler;

    internal static GL Gl => gl!;
    internal static bool IsUp => gl != null;
    static readonly string[] software = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Microsoft Basic Render"];
    internal static bool IsSoftware { get; private set; }
    internal static bool TakesLists { get; set; }        // of different meshes, in one call
    internal static string Name { get; private set; } = "";

    /// <summary>Counted for the measurements of a run.</summary>
    internal static int Draws, Triangles, DrawsBefore, TrianglesBefore;
    static int sent;

    internal static string? Start()
    {
        var it = GL.GetApi(Window.Procedure);
        Name = it.GetStringS(StringName.Renderer) ?? "";
        int major = it.GetInteger(GetPName.MajorVersion), minor = it.GetInteger(GetPName.MinorVersion);
        if (major * 10 + minor < 33)
            return $"This machine's graphics driver ({Name}) offers OpenGL {major}.{minor}; the game needs 3.3. Update the driver, or install a software renderer such as Mesa.";
        IsSoftware = software.Any(word => Name.Contains(word, StringComparison.OrdinalIgnoreCase));
        sparesCompiler = it.IsExtensionPresent("GL_ARB_ES2_compatibility");
        TakesLists = it.IsExtensionPresent("GL_ARB_multi_draw_indirect") && it.IsExtensionPresent("GL_ARB_base_instance");
        Host.Samples = IsSoftware ? 0 : Math.Min(4, it.GetInteger(GLEnum.MaxSamples));
        SystemHeap.Keep();
        gl = it;
        Age++;
        LatestLeft = Unsettled = 0;
        Array.Clear(textures);
        program = array = frame = 0;
        blend = Blend.None;
        cull = Cull.Back;
        writesDepth = testsDepth = true;
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Enable(EnableCap.CullFace);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        return null;
    }

    internal static void Stop()
    {
        gl = null;
        latest = 0;
        portions = default;
        passes.Clear();
        dropped.Clear();
        timing = 0;
        timed.Clear();
        spare.Clear();
    }

    internal static void BeginFrame()
    {
        FreeDropped();
        GpuShelf.TakeBack();
        Texture.SendBackUnseen();
        RenderTexture.FreeUnused();
        Settle();
        ReleaseCompiler();
        DrawsBefore = Draws;
        TrianglesBefore = Triangles;
        Draws = Triangles = sent = 0;
    }

    static nint latest;

    /// <summary>At most one frame may still be drawn while the next is prepared: a software renderer would pile them up in memory.</summary>
    internal static void EndFrame()
    {
        if (!IsSoftware) return;
        if (!Presenter.IsOn)
        {
            if (latest != 0) Await(latest);
            latest = EndPass();
        }
        for (frames++; passes.TryPeek(out var it) && it.frame < frames - 2; passes.Dequeue()) Gl.DeleteSync(it.sync);
    }

    // What is drawn up to a change of frames, or until somebody asks for it. Mesa's software renderer forgets a pass as soon as its last thread says that it is
    // done, and that thread then writes once more: into what belongs to others by now. So each is kept until a later picture is there.
    static readonly Queue<(nint sync, int frame)> passes = new();
    static int frames;

    /// <summary>Answers what tells when all pixels so far are there.</summary>
    internal static nint EndPass()
    {
        KeepPass();
        return Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
    }

    /// <summary>Also needed before what makes the renderer end a pass by itself: reading, copying or writing what it may still draw.</summary>
    internal static void KeepPass()
    {
        if (IsSoftware) passes.Enqueue((Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), frames));
    }

    static void FreeDropped()
    {
        while (dropped.TryDequeue(out var it))
            if (it.age == Age) Free(it.kind, it.id);
    }

    static void Free(GpuKind kind, uint id)
    {
        switch (kind)
        {
            case GpuKind.Buffer: Gl.DeleteBuffer(id); break;
            case GpuKind.Array: if (array == id) array = 0; Gl.DeleteVertexArray(id); break;
            case GpuKind.Texture:
                for (int i = 0; i < textures.Length; i++) if (textures[i] == id) textures[i] = 0;
                Gl.DeleteTexture(id);
                break;
            case GpuKind.Frame: if (frame == id) { frame = 0; Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0); } Gl.DeleteFramebuffer(id); break;
            case GpuKind.Depth: Gl.DeleteRenderbuffer(id); break;
        }
    }

    /// <summary>A thing in the graphics memory. It lives as long as something refers to it.</summary>
    internal sealed class Handle(GpuKind kind, uint id)
    {
        readonly int born = Age;
        internal readonly uint Id = id;
        internal bool IsValid => born == Age && IsUp;
        ~Handle() => dropped.Enqueue((kind, Id, born));

        /// <summary>Nobody refers to it any more, and the garbage collector need not find that out: a steady game hardly calls it.</summary>
        internal void Free()
        {
            GC.SuppressFinalize(this);
            dropped.Enqueue((kind, Id, born));
        }

        /// <summary>In the midst of a frame: what grows step by step would hold all its earlier forms until the next one.</summary>
        internal void FreeNow()
        {
            GC.SuppressFinalize(this);
            if (IsValid) Gpu.Free(kind, Id);
        }
    }

    internal static void Use(uint it)
    {
        if (program == it) return;
        program = it;
        Gl.UseProgram(it);
    }

    internal static void BindArray(uint it)
    {
        if (array == it) return;
        array = it;
        Gl.BindVertexArray(it);
    }

    internal static void BindFrame(uint it)
    {
        if (frame == it) return;
        KeepPass();
        frame = it;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, it);
    }
    internal static uint BoundFrame => frame;

    internal static void BindTexture(int unit, uint it)
    {
        if (textures[unit] == it) return;
        textures[unit] = it;
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gl.BindTexture(TextureTarget.Texture2D, it);
    }

    /// <summary>Binds where uploads happen: the last unit, which no material uses.</summary>
    internal static void EditTexture(uint it)
    {
        textures[15] = it;
        Gl.ActiveTexture(TextureUnit.Texture15);
        Gl.BindTexture(TextureTarget.Texture2D, it);
    }

    internal static void Set(Blend to)
    {
        if (blend == to) return;
        if (blend == Blend.None) Gl.Enable(EnableCap.Blend);
        blend = to;
        switch (to)
        {
            case Blend.None: Gl.Disable(EnableCap.Blend); break;
            case Blend.Straight:
                Gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case Blend.Premultiplied: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha); break;
            case Blend.Add: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.One); break;
            case Blend.Screen: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcColor); break;
            case Blend.Multiply: Gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.Zero); break;
        }
    }

    internal static void Set(Cull to)
    {
        if (cull == to) return;
        if (to == Cull.None) Gl.Disable(EnableCap.CullFace);
        else
        {
            if (cull == Cull.None) Gl.Enable(EnableCap.CullFace);
            Gl.CullFace(to == Cull.Back ? TriangleFace.Back : TriangleFace.Front);
        }
        cull = to;
    }

    internal static void SetDepth(bool writes, bool tests)
    {
        if (writesDepth != writes) Gl.DepthMask(writes);
        if (testsDepth != tests)
        {
            if (tests) Gl.Enable(EnableCap.DepthTest);
            else Gl.Disable(EnableCap.DepthTest);
        }
        writesDepth = writes;
        testsDepth = tests;
    }

    /// <summary>A software renderer notes down all triangles until it is told to fill their pixels: a quarter of a kilobyte each. Told in portions, two of
    /// them at most, it needs little, and fills while the next things are prepared. As long as the picture before is not read it waits with that, up to a limit.</summary>
    internal const int Portion = 18000;

    internal static void Count(int triangles)
    {
        Draws++;
        Triangles += triangles;
        if (!IsSoftware || Triangles - sent < Portion * 0.9f) return;
        Presenter.Read();
        if (Presenter.IsUnread && Triangles - sent < Portion * 3) return;
        sent = Triangles;
        if (portions.before != 0) Await(portions.before);
        portions = (portions.latest, EndPass());
        Gl.Flush();
    }
    static (nint before, nint latest) portions;

    static void Await(nint sync)
    {
        Gl.ClientWaitSync(sync, SyncObjectMask.Bit, 1_000_000_000);
        Gl.DeleteSync(sync);
    }

    /// <summary>Copies a rectangle between frames, stretching it where the sizes differ.</summary>
    internal static void Blit(uint from, int x, int y, int w, int h, uint to, int tx, int ty, int tw, int th, bool isDeep = false)
    {
        KeepPass();
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        Gl.BlitFramebuffer(x, y, x + w, y + h, tx, ty, tx + tw, ty + th, ClearBufferMask.ColorBufferBit | (isDeep ? ClearBufferMask.DepthBufferBit : 0),
            w == tw && h == th ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
        frame = to;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, to);
    }

    /// <summary>Reads a frame back, bottom row first.</summary>
    internal static void Read(uint from, int width, int height, Color32[] into)
    {
        KeepPass();
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        fixed (Color32* p = into) Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
    }
}

enum GpuKind { Buffer, Array, Texture, Frame, Depth }
enum Blend { None, Straight, Premultiplied, Add, Screen, Multiply }
enum Cull { None, Back, Front }
