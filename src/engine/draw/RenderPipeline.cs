using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Renders every frame: cameras in order of depth, each with its post effects.</summary>
static unsafe class RenderPipeline
{
    static readonly List<Camera> cameras = [];
    static readonly Stack<DrawList> listPool = new();
    static Material? fullscreenMaterial, copyMaterial;

    static MsaaFramebuffer? msaa;
    static BackgroundCache background = new();

    /// <summary>With 10, only every tenth frame is rendered, plus those that are saved. For unattended runs.</summary>
    internal static int FrameInterval = 1;

    /// <summary>The framebuffer that the window's image is rendered to.</summary>
    internal static uint WindowFramebuffer => msaaFramebuffer != 0 ? msaaFramebuffer : SoftwareSwapChain.Framebuffer;
    static uint msaaFramebuffer;                     // 0 unless cameras are being drawn
    static bool isWindowEmpty;                       // until the first camera draws into it
    internal static Camera? FirstCamera { get; private set; }   // the first to draw into the window

    static RenderPipeline() => Statics.OnReset(() =>
    {
        listPool.Clear();
        fullscreenMaterial = copyMaterial = null;
        msaa = null;
        background = new();
        FirstCamera = null;
        msaaFramebuffer = 0;
        FrameInterval = 1;
        ReusesLastFrame = false;
    });

    internal static bool ReusesLastFrame;            // for this frame only

    internal static void RenderFrame()
    {
        ReusesLastFrame &= !Screenshots.ArePending && !Window.NeedsRedraw;
        if (ReusesLastFrame) FirstCamera = null;     // there is no new image to capture
        // skipped frames must not prolong the warmup
        if (!Gpu.IsInitialized || !Screenshots.ArePending && !ShaderWarmup.IsRunning && (ReusesLastFrame || Time.Frame % FrameInterval != 0)) return;
        Gpu.BeginFrame();
        if (!ReusesLastFrame) SoftwareSwapChain.Begin();
        if (Host.MsaaSamples > 1) msaaFramebuffer = (msaa ??= new()).GetId(Window.Width, Window.Height, Host.MsaaSamples);
        else msaa?.Free();
        Gpu.BindFramebuffer(WindowFramebuffer);
        ShaderWarmup.Run();
        if (ReusesLastFrame)                         // the next frame clears what the warmup has drawn
        {
            msaaFramebuffer = 0;
            return;
        }
        Gpu.SetDepth(true, true);
        Gpu.Gl.Disable(EnableCap.ScissorTest);
        Gpu.Gl.ClearColor(Host.ClearColor.R, Host.ClearColor.G, Host.ClearColor.B, 1);
        Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        Gpu.BeginTimer();

        isWindowEmpty = true;
        cameras.Clear();
        foreach (var camera in Camera.Live.Items)
        {
            if (camera is null or { IsOccluded: true } || ShaderWarmup.IsWorldHidden && !camera.IsOrthographic && camera.Target is null) continue;
            int at = cameras.Count;
            while (at > 0 && cameras[at - 1].Depth > camera.Depth) at--;
            cameras.Insert(at, camera);
        }
        foreach (var camera in cameras)
        {
            try { Render(camera); }
            catch (Exception error) { Log.Error(error); }
        }
        if (Canvases.Canvas.HasOverlays) DrawOverlays();
        if (DebugGui.IsVisible) DrawDebugGui();
        Gpu.EndTimer();
        if (msaaFramebuffer == 0) return;
        Gpu.Blit(msaaFramebuffer, 0, 0, Window.Width, Window.Height, SoftwareSwapChain.Framebuffer, 0, 0, Window.Width, Window.Height);
        msaaFramebuffer = 0;
    }

    static void DrawDebugGui()
    {
        var list = RentList();
        list.View.SetCamera(new(Window.Width / 2f, Window.Height / 2f, -1), Quaternion.Identity, true, Window.Height / 2f,
            (float)Window.Width / Window.Height, 0, 2);
        DebugGui.Draw(list);
        DrawOnTop(list);
    }

    /// <summary>Reads back the window's image as it stands.</summary>
    internal static Texture CaptureWindow()
    {
        Composite();
        var texture = new Texture(Window.Width, Window.Height);
        Gpu.ReadPixels(WindowFramebuffer, texture.Width, texture.Height, texture.Pixels);
        foreach (ref var pixel in texture.Pixels.AsSpan()) pixel.A = 255;
        return texture;
    }

    // How a camera's image reaches its target: reused from the previous frame; directly; through MSAA; as a layer that is composited under the
    // interface when the frame is presented; or through a texture of its own, to be scaled or to pass through effects.
    enum RenderPath { Reused, Direct, Msaa, WorldLayer, Offscreen }

    internal static void Render(Camera camera)
    {
        if (!Gpu.IsInitialized) return;
        var target = camera.Target.IfExists();
        int width = target?.Width ?? Window.Width, height = target?.Height ?? Window.Height;
        var v = camera.Viewport;
        int x = (int)MathF.Round(v.X * width), y = (int)MathF.Round(v.Y * height);
        int w = (int)MathF.Round((v.X + v.Width) * width) - x, h = (int)MathF.Round((v.Y + v.Height) * height) - y;
        if (w <= 0 || h <= 0) return;

        int effects = 0;
        float effectScale = 0;
        PostEffect? lastEffect = null;
        foreach (var it in camera.Node.Components)
            if (it is PostEffect { IsLive: true } effect) (effects, effectScale, lastEffect) = (effects + 1, Math.Max(effectScale, effect.RenderScale), effect);
        bool isFilled = camera.ClearMode is ClearMode.Sky or ClearMode.Color, isWhole = w == width && h == height, isFirst = isWindowEmpty && target is null;
        if (isFirst) (isWindowEmpty, FirstCamera) = (false, camera);
        float scale = target is null && !camera.IsOrthographic && isFilled
            ? Math.Clamp(Host.RenderScale * DynamicResolution.Scale * (effects > 0 ? effectScale : 1), 0.25f, 1) : 1;
        int scaledWidth = ScaleSize(w), scaledHeight = ScaleSize(h);
        int ScaleSize(int pixels) => scale < 1 ? (int)(pixels * scale) | 1 : pixels;   // odd: software renderers have other code for powers of two

        var path = effects == 1 && isFirst && isWhole && isFilled && Gpu.IsSoftware && lastEffect!.TryReuseLast() ? RenderPath.Reused
            : effects == 0 && isFirst && isWhole && SoftwareSwapChain.IsOn && (scale < 1 || camera.WillCapture) ? RenderPath.WorldLayer
            : effects > 0 || scale < 1 ? RenderPath.Offscreen
            : isWhole && isFilled && target is { HasMsaa: true } && Host.MsaaSamples > 1 ? RenderPath.Msaa : RenderPath.Direct;
        switch (path)
        {
            case RenderPath.Direct: Draw(camera, target?.DepthFramebuffer ?? WindowFramebuffer, x, y, w, h); break;
            case RenderPath.Msaa:
                Draw(camera, target!.MsaaFramebuffer, 0, 0, w, h);
                Gpu.Blit(target.MsaaFramebuffer, 0, 0, w, h, target.Framebuffer, 0, 0, w, h);
                break;
            case RenderPath.WorldLayer:
                Draw(camera, SoftwareSwapChain.GetWorldTarget(scaledWidth, scaledHeight, camera.WillCapture).DepthFramebuffer, 0, 0, scaledWidth, scaledHeight,
                    ownsFramebuffer: true);
                Gpu.BindFramebuffer(WindowFramebuffer);
                Gpu.Gl.ClearColor(0, 0, 0, 0);
                Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit);
                break;
            case RenderPath.Offscreen:
                var texture = RenderTexture.Rent(scaledWidth, scaledHeight);
                if (target is null) Composite();
                if (!isFilled) Gpu.Blit(target?.Framebuffer ?? WindowFramebuffer, x, y, w, h, texture.Framebuffer, 0, 0, scaledWidth, scaledHeight);
                Draw(camera, texture.DepthFramebuffer, 0, 0, scaledWidth, scaledHeight);
                foreach (var it in camera.Node.Components)
                {
                    if (it is not PostEffect { IsLive: true } effect) continue;
                    bool isLast = --effects == 0;
                    var next = !isLast ? RenderTexture.Rent(scaledWidth, scaledHeight) : isWhole ? target : RenderTexture.Rent(w, h);
                    effect.Render(texture, next);
                    texture.Return();
                    if (isLast && isWhole) return;
                    texture = next!;
                }
                DrawTexture(texture, target?.Framebuffer ?? WindowFramebuffer, x, y, w, h);
                texture.Return();
                break;
        }
    }

    /// <summary>Composites a world layer that is still pending. To be called before the window's image is read.</summary>
    internal static void Composite()
    {
        if (SoftwareSwapChain.DetachWorld() is not { } world) return;
        var overlay = RenderTexture.Rent(Window.Width, Window.Height);
        Gpu.Blit(WindowFramebuffer, 0, 0, overlay.Width, overlay.Height, overlay.Framebuffer, 0, 0, overlay.Width, overlay.Height);
        DrawTexture(world, WindowFramebuffer, 0, 0, overlay.Width, overlay.Height);
        DrawFullscreen(overlay, null);
        overlay.Return();
    }

    /// <summary>Draws a texture into part of a framebuffer, stretched. Not a blit:
    /// for that, a software renderer waits until all pixels are there.</summary>
    internal static void DrawTexture(RenderTexture texture, uint framebuffer, int x, int y, int w, int h)
    {
        var gl = Gpu.Gl;
        var (width, height) = texture.UsedSize;
        if (width < texture.Width) (width, height) = (width - 1, height - 1);       // filtering mixes the last ones with unused pixels
        Gpu.BindFramebuffer(framebuffer);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(x, y, (uint)w, (uint)h);
        gl.Viewport(x, y, (uint)(w * texture.Width / width), (uint)(h * texture.Height / height));    // the scissor cuts off the unused part
        DrawFullscreen(texture, copyMaterial ??= new(Shader.Find("copy")!));
        gl.Disable(EnableCap.ScissorTest);
        gl.Viewport(x, y, (uint)w, (uint)h);
    }

    static void Draw(Camera camera, uint framebuffer, int x, int y, int w, int h, bool ownsFramebuffer = false)
    {
        var list = BeginList(camera, w, h);
        bool usesCache = Gpu.IsSoftware && Host.MsaaSamples <= 1 && camera is { ClearMode: ClearMode.Sky, Target: null } && background.Validate(list.View, camera);
        bool isCopied = usesCache && background.TryCopyTo(framebuffer, x, y);
        if (usesCache) DrawStrip(camera, w, h);
        Collect(list, isCopied ? false : null);
        if (!isCopied) Clear(camera, framebuffer, x, y, w, h, ownsFramebuffer);
        Gpu.BindFramebuffer(framebuffer);
        Gpu.Gl.Viewport(x, y, (uint)w, (uint)h);
        DrawWorld(camera, list, !isCopied);
    }

    // Draws the next strip of the static background.
    static void DrawStrip(Camera camera, int w, int h)
    {
        var list = BeginList(camera, w, h);
        var (framebuffer, left, right) = background.NextStrip(w, h);
        list.View.NarrowFrustum(left * 2f / w - 1, right * 2f / w - 1);
        Collect(list, true);
        Clear(camera, framebuffer, left, 0, right - left, h, false);
        Gpu.Gl.Viewport(0, 0, (uint)w, (uint)h);
        Gpu.Gl.Enable(EnableCap.ScissorTest);
        DrawWorld(camera, list, true);
        Gpu.Gl.Disable(EnableCap.ScissorTest);
    }

    static DrawList BeginList(Camera camera, int w, int h)
    {
        var list = RentList();
        list.Mask = camera.Mask;
        camera.UpdateView(list.View);
        (list.View.Width, list.View.Height) = (w, h);
        return list;
    }

    // Null: all renderers; true: only static ones; false: only the others.
    static void Collect(DrawList list, bool? isStatic)
    {
        foreach (var renderer in Renderer.LiveRenderers.Items)
            if (renderer is not null && (list.Mask >> renderer.Node.Layer & 1) != 0 && (isStatic is null || isStatic == renderer is MeshRenderer { IsStatic: true }))
                renderer.Collect(list);
        list.Prepare();
        list.Upload();
    }

    static void Clear(Camera camera, uint framebuffer, int x, int y, int w, int h, bool ownsFramebuffer)
    {
        var gl = Gpu.Gl;
        Gpu.BindFramebuffer(framebuffer);
        gl.Viewport(x, y, (uint)w, (uint)h);
        if (camera.ClearMode == ClearMode.None) return;
        if (!ownsFramebuffer) gl.Enable(EnableCap.ScissorTest);      // clearing a whole framebuffer is faster than clearing a part
        gl.Scissor(x, y, (uint)w, (uint)h);
        Gpu.SetDepth(true, true);
        var c = camera.ClearColor;
        gl.ClearColor(c.R, c.G, c.B, c.A);
        gl.Clear((camera.ClearMode == ClearMode.Depth ? 0 : ClearBufferMask.ColorBufferBit) | ClearBufferMask.DepthBufferBit);
        gl.Disable(EnableCap.ScissorTest);
    }

    static void DrawWorld(Camera camera, DrawList list, bool hasSky)
    {
        ViewUniforms.Upload(list.View);
        list.Submit(0, list.OpaqueCallCount);
        if (hasSky && camera.ClearMode == ClearMode.Sky && camera.Sky.IfExists() is { } sky) DrawFullscreen(null, sky);
        list.Submit(list.OpaqueCallCount, list.CallCount);
        list.Clear();
        listPool.Push(list);
    }

    // Draws canvases that belong to no camera: one unit is one pixel.
    static void DrawOverlays()
    {
        var list = RentList();
        list.Mask = -1;
        list.IsOverlay = true;
        Canvases.Canvas.SetOverlayProjection(list.View);
        foreach (var renderer in Renderer.LiveRenderers.Items)
            if (renderer is Canvases.Graphic) renderer.Collect(list);
        list.Prepare();
        DrawOnTop(list);
        list.IsOverlay = false;
    }

    internal static DrawList RentList()
    {
        var list = listPool.Count > 0 ? listPool.Pop() : new();
        list.Clear();
        return list;
    }

    /// <summary>Draws into the bound framebuffer.</summary>
    internal static void Submit(DrawList list)
    {
        int nextCall = 0;
        Submit(list, ref nextCall, double.MaxValue);
    }

    /// <summary>Draws for at most this many milliseconds. True when all is done.</summary>
    internal static bool Submit(DrawList list, ref int nextCall, double maxMilliseconds)
    {
        list.Upload();
        ViewUniforms.Upload(list.View);
        for (long startTime = Stopwatch.GetTimestamp(); nextCall < list.CallCount; nextCall++)
        {
            if (Stopwatch.GetElapsedTime(startTime).TotalMilliseconds > maxMilliseconds) return false;
            list.Submit(nextCall, nextCall + 1);
        }
        list.Clear();
        listPool.Push(list);
        return true;
    }

    // Draws in front of everything that the window shows already.
    static void DrawOnTop(DrawList list)
    {
        Gpu.BindFramebuffer(WindowFramebuffer);
        Gpu.Gl.Viewport(0, 0, (uint)Window.Width, (uint)Window.Height);
        Gpu.SetDepth(true, true);
        Gpu.Gl.Clear(ClearBufferMask.DepthBufferBit);
        Submit(list);
    }

    /// <summary>Draws one texture over the whole bound framebuffer.</summary>
    internal static void DrawFullscreen(Texture? texture, Material? customMaterial)
    {
        var material = customMaterial ?? (fullscreenMaterial ??= new(Shader.Find("overlay")!));
        var shader = material.Shader;
        Gpu.Set(shader.Blend);
        Gpu.Set(CullMode.None);
        Gpu.SetDepth(shader.WritesDepth && shader.TestsDepth, shader.TestsDepth);
        var quad = Mesh.Quad.Upload();
        Gpu.BindVertexArray(quad.VertexArray);
        if (shader.RareKeyword != 0 && !shader.HasProgram(material.Variant | shader.RareKeyword, 0))
        {
            shader.GetProgram(material.Variant | shader.RareKeyword, 0).Apply(material, texture);
            Draw(quad, 3);
        }
        shader.GetProgram(material.Variant, 0).Apply(material, texture);
        Draw(quad, 6);
        Gpu.CountDraw(2);

        static void Draw(GpuMesh it, uint indexCount) =>
            Gpu.Gl.DrawElementsBaseVertex(PrimitiveType.Triangles, indexCount, DrawElementsType.UnsignedShort, (void*)(it.FirstIndex * 2), it.BaseVertex);
    }
}
