using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>The graphics context. The state tracked here is set only through this class, so that redundant changes cost nothing.</summary>
static unsafe partial class Gpu
{
    static GL? gl;
    static readonly ConcurrentQueue<(GpuResourceType kind, uint id, int generation)> released = new();
    internal static int Generation { get; private set; }  // of the context: handles of an earlier one are invalid
    static uint boundProgram, boundVertexArray, boundFramebuffer;
    static readonly uint[] boundTextures = new uint[16];
    static BlendMode blend;
    static CullMode cull;
    static bool writesDepth, testsDepth, canReleaseCompiler;

    internal static GL Gl => gl!;
    internal static bool IsInitialized => gl != null;
    static readonly string[] softwareRenderers = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Microsoft Basic Render"];
    internal static bool IsSoftware { get; private set; }
    internal static bool SupportsMultiDraw { get; set; }  // draws different meshes in one call
    internal static string Name { get; private set; } = "";

    /// <summary>Counters for performance measurements.</summary>
    internal static int DrawCalls, Triangles, LastDrawCalls, LastTriangles;
    static int flushedTriangles;

    internal static string? Start()
    {
        var it = GL.GetApi(Window.GetProcAddress);
        Name = it.GetStringS(StringName.Renderer) ?? "";
        int major = it.GetInteger(GetPName.MajorVersion), minor = it.GetInteger(GetPName.MinorVersion);
        if (major * 10 + minor < 33)
            return $"This machine's graphics driver ({Name}) offers OpenGL {major}.{minor}; the game needs 3.3. Update the driver, or install a software renderer such as Mesa.";
        IsSoftware = softwareRenderers.Any(word => Name.Contains(word, StringComparison.OrdinalIgnoreCase));
        canReleaseCompiler = it.IsExtensionPresent("GL_ARB_ES2_compatibility");
        SupportsMultiDraw = it.IsExtensionPresent("GL_ARB_multi_draw_indirect") && it.IsExtensionPresent("GL_ARB_base_instance");
        Host.MsaaSamples = IsSoftware ? 0 : Math.Min(4, it.GetInteger(GLEnum.MaxSamples));
        SystemHeap.Configure();
        gl = it;
        Generation++;
        ScreenLeftFrame = FramesUntilTrim = 0;
        Array.Clear(boundTextures);
        boundProgram = boundVertexArray = boundFramebuffer = 0;
        blend = BlendMode.None;
        cull = CullMode.Back;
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
        frameFence = 0;
        flushFences = default;
        passFences.Clear();
        released.Clear();
        activeQuery = 0;
        pendingQueries.Clear();
        freeQueries.Clear();
    }

    internal static void BeginFrame()
    {
        FreeReleased();
        GpuMeshPool.FreeReleased();
        Texture.EvictUnused();
        RenderTexture.FreeUnused();
        TrimWhenDue();
        ReleaseCompiler();
        LastDrawCalls = DrawCalls;
        LastTriangles = Triangles;
        DrawCalls = Triangles = flushedTriangles = 0;
    }

    static nint frameFence;

    /// <summary>At most one frame may be in flight while the next is prepared: a software renderer would pile them up in memory.</summary>
    internal static void EndFrame()
    {
        if (!IsSoftware) return;
        if (!SoftwareSwapChain.IsOn)
        {
            if (frameFence != 0) WaitForFence(frameFence);
            frameFence = InsertFence();
        }
        for (frames++; passFences.TryPeek(out var it) && it.frame < frames - 2; passFences.Dequeue()) Gl.DeleteSync(it.sync);
    }

    // A pass ends when the framebuffer changes or is read. Mesa's software renderer frees it as soon as its last thread reports that it is done, but
    // that thread then writes to it once more, into memory that others use by now. So a fence keeps each pass until a later frame is finished.
    static readonly Queue<(nint sync, int frame)> passFences = new();
    static int frames;

    /// <summary>Returns a fence that signals when everything drawn so far is finished.</summary>
    internal static nint InsertFence()
    {
        FencePass();
        return Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
    }

    /// <summary>Keeps the current pass alive, see passFences. Call it before anything that ends the pass: changing the framebuffer, or reading,
    /// copying or writing what may still be drawn.</summary>
    internal static void FencePass()
    {
        if (IsSoftware) passFences.Enqueue((Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), frames));
    }

    static void FreeReleased()
    {
        while (released.TryDequeue(out var it))
            if (it.generation == Generation) Free(it.kind, it.id);
    }

    static void Free(GpuResourceType kind, uint id)
    {
        switch (kind)
        {
            case GpuResourceType.Buffer: Gl.DeleteBuffer(id); break;
            case GpuResourceType.VertexArray: if (boundVertexArray == id) boundVertexArray = 0; Gl.DeleteVertexArray(id); break;
            case GpuResourceType.Texture:
                for (int i = 0; i < boundTextures.Length; i++) if (boundTextures[i] == id) boundTextures[i] = 0;
                Gl.DeleteTexture(id);
                break;
            case GpuResourceType.Framebuffer:
                if (boundFramebuffer == id)
                {
                    boundFramebuffer = 0;
                    Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
                }
                Gl.DeleteFramebuffer(id);
                break;
            case GpuResourceType.Renderbuffer: Gl.DeleteRenderbuffer(id); break;
        }
    }

    /// <summary>A GPU resource. It lives as long as something refers to it.</summary>
    internal sealed class Handle(GpuResourceType kind, uint id)
    {
        readonly int generation = Generation;
        internal readonly uint Id = id;
        internal bool IsValid => generation == Generation && IsInitialized;
        ~Handle() => released.Enqueue((kind, Id, generation));

        /// <summary>Frees an unused resource without waiting for the garbage collector, which hardly runs in a steady game.</summary>
        internal void Free()
        {
            GC.SuppressFinalize(this);
            released.Enqueue((kind, Id, generation));
        }

        /// <summary>Frees it in mid-frame: what grows step by step would otherwise hold all its earlier versions until the next frame.</summary>
        internal void FreeNow()
        {
            GC.SuppressFinalize(this);
            if (IsValid) Gpu.Free(kind, Id);
        }
    }

    internal static void UseProgram(uint it)
    {
        if (boundProgram == it) return;
        boundProgram = it;
        Gl.UseProgram(it);
    }

    internal static void BindVertexArray(uint it)
    {
        if (boundVertexArray == it) return;
        boundVertexArray = it;
        Gl.BindVertexArray(it);
    }

    internal static void BindFramebuffer(uint it)
    {
        if (boundFramebuffer == it) return;
        FencePass();
        boundFramebuffer = it;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, it);
    }
    internal static uint BoundFramebuffer => boundFramebuffer;

    internal static void BindTexture(int unit, uint it)
    {
        if (boundTextures[unit] == it) return;
        boundTextures[unit] = it;
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gl.BindTexture(TextureTarget.Texture2D, it);
    }

    /// <summary>Binds to the last texture unit, which no material uses.</summary>
    internal static void BindTextureForUpload(uint it)
    {
        boundTextures[15] = it;
        Gl.ActiveTexture(TextureUnit.Texture15);
        Gl.BindTexture(TextureTarget.Texture2D, it);
    }

    internal static void Set(BlendMode to)
    {
        if (blend == to) return;
        if (blend == BlendMode.None) Gl.Enable(EnableCap.Blend);
        blend = to;
        switch (to)
        {
            case BlendMode.None: Gl.Disable(EnableCap.Blend); break;
            case BlendMode.Straight:
                Gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case BlendMode.Premultiplied: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha); break;
            case BlendMode.Add: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.One); break;
            case BlendMode.Screen: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcColor); break;
            case BlendMode.Multiply: Gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.Zero); break;
        }
    }

    internal static void Set(CullMode to)
    {
        if (cull == to) return;
        if (to == CullMode.None) Gl.Disable(EnableCap.CullFace);
        else
        {
            if (cull == CullMode.None) Gl.Enable(EnableCap.CullFace);
            Gl.CullFace(to == CullMode.Back ? TriangleFace.Back : TriangleFace.Front);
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

    /// <summary>A software renderer keeps a quarter of a kilobyte per triangle until flushed. In portions of this size, two in flight at most, it
    /// needs little memory, and rasterizes meanwhile. Until the previous frame is read back, flushes wait, up to a limit.</summary>
    internal const int FlushInterval = 18000;

    internal static void CountDraw(int triangles)
    {
        DrawCalls++;
        Triangles += triangles;
        if (!IsSoftware || Triangles - flushedTriangles < FlushInterval * 0.9f) return;
        SoftwareSwapChain.Readback();
        if (SoftwareSwapChain.IsReadbackPending && Triangles - flushedTriangles < FlushInterval * 3) return;
        flushedTriangles = Triangles;
        if (flushFences.previous != 0) WaitForFence(flushFences.previous);
        flushFences = (flushFences.latest, InsertFence());
        Gl.Flush();
    }
    static (nint previous, nint latest) flushFences;

    static void WaitForFence(nint sync)
    {
        Gl.ClientWaitSync(sync, SyncObjectMask.Bit, 1_000_000_000);
        Gl.DeleteSync(sync);
    }

    /// <summary>Copies a rectangle between framebuffers, scaling it if the sizes differ.</summary>
    internal static void Blit(uint from, int x, int y, int w, int h, uint to, int tx, int ty, int tw, int th, bool withDepth = false)
    {
        FencePass();
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        Gl.BlitFramebuffer(x, y, x + w, y + h, tx, ty, tx + tw, ty + th, ClearBufferMask.ColorBufferBit | (withDepth ? ClearBufferMask.DepthBufferBit : 0),
            w == tw && h == th ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
        boundFramebuffer = to;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, to);
    }

    /// <summary>Reads a framebuffer back, bottom row first.</summary>
    internal static void ReadPixels(uint from, int width, int height, Color32[] into)
    {
        FencePass();
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        fixed (Color32* p = into) Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, boundFramebuffer);
    }
}

enum GpuResourceType { Buffer, VertexArray, Texture, Framebuffer, Renderbuffer }
enum BlendMode { None, Straight, Premultiplied, Add, Screen, Multiply }
enum CullMode { None, Back, Front }
