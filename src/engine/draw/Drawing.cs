using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Draws every frame: cameras by depth, each with its image effects.</summary>
static unsafe class Drawing
{
    static readonly List<Camera> cameras = [];
    static readonly Stack<DrawList> resting = new();
    static Material? cover, copy;

    static SmoothFrame? smooth;
    static StillPicture still = new();

    /// <summary>10: only every tenth frame is drawn, and those that are saved. For runs that nobody watches.</summary>
    internal static int Every = 1;

    /// <summary>Where the window's picture is drawn.</summary>
    internal static uint WindowFrame => smoothFrame != 0 ? smoothFrame : Presenter.Frame;
    static uint smoothFrame;                         // only while cameras draw
    static bool isEmpty;                             // the window's picture
    internal static Camera? First { get; private set; }         // that drew into it

    static Drawing() => Statics.OnReset(() => { resting.Clear(); cover = copy = null; smooth = null; still = new(); First = null; smoothFrame = 0; Every = 1; IsKept = false; });

    internal static bool IsKept;                     // the picture before, for this frame

    internal static void Frame()
    {
        IsKept &= !Shots.AreWanted && !Window.IsTorn;
        if (IsKept) First = null;                    // nobody can ask for what it shows
        if (!Gpu.IsUp || !Shots.AreWanted && !Rehearsal.IsGoingOn && (IsKept || Time.Frame % Every != 0)) return;      // covers last as long, whoever takes pictures
        Gpu.BeginFrame();
        if (!IsKept) Presenter.Begin();
        if (Host.Samples > 1) smoothFrame = (smooth ??= new()).Id(Window.Width, Window.Height, Host.Samples);
        else smooth?.Free();
        Gpu.BindFrame(WindowFrame);
        Rehearsal.Run();
        if (IsKept)                                  // the next picture begins anew
        {
            smoothFrame = 0;
            return;
        }
        Gpu.SetDepth(true, true);
        Gpu.Gl.Disable(EnableCap.ScissorTest);
        Gpu.Gl.ClearColor(Host.Margins.R, Host.Margins.G, Host.Margins.B, 1);
        Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        Gpu.BeginTime();

        isEmpty = true;
        cameras.Clear();
        foreach (var camera in Camera.Live.Items)
        {
            if (camera is null or { IsCovered: true } || Rehearsal.IsCovered && !camera.IsFlat && camera.Target is null) continue;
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
        if (DebugGui.IsSeen) DrawForDevelopers();
        Gpu.EndTime();
        if (smoothFrame == 0) return;
        Gpu.Blit(smoothFrame, 0, 0, Window.Width, Window.Height, Presenter.Frame, 0, 0, Window.Width, Window.Height);
        smoothFrame = 0;
    }

    static void DrawForDevelopers()
    {
        var list = Fresh();
        list.View.Look(new(Window.Width / 2f, Window.Height / 2f, -1), Quaternion.Identity, true, Window.Height / 2f,
            (float)Window.Width / Window.Height, 0, 2);
        DebugGui.Draw(list);
        LayOver(list);
    }

    /// <summary>The window's picture as it stands.</summary>
    internal static Texture Read()
    {
        Join();
        var picture = new Texture(Window.Width, Window.Height);
        Gpu.Read(WindowFrame, picture.Width, picture.Height, picture.Pixels);
        foreach (ref var pixel in picture.Pixels.AsSpan()) pixel.A = 255;
        return picture;
    }

    // Which way a camera's picture goes: as it was before; to its place; there with smooth edges; under the interface, whenever that is shown; or apart from
    // all others, to be stretched or to pass through effects.
    enum Way { Again, Straight, Smooth, Under, Apart }

    internal static void Render(Camera camera)
    {
        if (!Gpu.IsUp) return;
        var target = camera.Target.IfExists();
        int width = target?.Width ?? Window.Width, height = target?.Height ?? Window.Height;
        var v = camera.Viewport;
        int x = (int)MathF.Round(v.X * width), y = (int)MathF.Round(v.Y * height);
        int w = (int)MathF.Round((v.X + v.Width) * width) - x, h = (int)MathF.Round((v.Y + v.Height) * height) - y;
        if (w <= 0 || h <= 0) return;

        int effects = 0;
        float share = 0;
        ImageEffect? only = null;
        foreach (var it in camera.Node.Components)
            if (it is ImageEffect { IsLive: true } effect) (effects, share, only) = (effects + 1, Math.Max(share, effect.Share), effect);
        bool isFilled = camera.Backdrop is Backdrop.Sky or Backdrop.Color, isWhole = w == width && h == height, isFirst = isEmpty && target is null;
        if (isFirst) (isEmpty, First) = (false, camera);
        float scale = target is null && !camera.IsFlat && isFilled
            ? Math.Clamp(Host.RenderScale * Sharpness.Scale * (effects > 0 ? share : 1), 0.25f, 1) : 1;
        int fewer = Fewer(w), lower = Fewer(h);
        int Fewer(int pixels) => scale < 1 ? (int)(pixels * scale) | 1 : pixels;       // never a power of two: a software renderer has other code for those

        var way = effects == 1 && isFirst && isWhole && isFilled && Gpu.IsSoftware && only!.Repeats() ? Way.Again
            : effects == 0 && isFirst && isWhole && Presenter.IsOn && (scale < 1 || camera.IsTaken) ? Way.Under
            : effects > 0 || scale < 1 ? Way.Apart
            : isWhole && isFilled && target is { HasSmoothEdges: true } && Host.Samples > 1 ? Way.Smooth : Way.Straight;
        switch (way)
        {
            case Way.Straight: Draw(camera, target?.DeepFrame ?? WindowFrame, x, y, w, h); break;
            case Way.Smooth:
                Draw(camera, target!.SmoothFrame, 0, 0, w, h);
                Gpu.Blit(target.SmoothFrame, 0, 0, w, h, target.Frame, 0, 0, w, h);
                break;
            case Way.Under:
                Draw(camera, Presenter.Under(fewer, lower, camera.IsTaken).DeepFrame, 0, 0, fewer, lower, isAlone: true);
                Gpu.BindFrame(WindowFrame);
                Gpu.Gl.ClearColor(0, 0, 0, 0);
                Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit);
                break;
            case Way.Apart:
                var picture = RenderTexture.Borrow(fewer, lower);
                if (target is null) Join();
                if (!isFilled) Gpu.Blit(target?.Frame ?? WindowFrame, x, y, w, h, picture.Frame, 0, 0, fewer, lower);
                Draw(camera, picture.DeepFrame, 0, 0, fewer, lower);
                foreach (var it in camera.Node.Components)
                {
                    if (it is not ImageEffect { IsLive: true } effect) continue;
                    bool isLast = --effects == 0;
                    var next = !isLast ? RenderTexture.Borrow(fewer, lower) : isWhole ? target : RenderTexture.Borrow(w, h);
                    effect.Work(picture, next);
                    picture.Return();
                    if (isLast && isWhole) return;
                    picture = next!;
                }
                Lay(picture, target?.Frame ?? WindowFrame, x, y, w, h);
                picture.Return();
                break;
        }
    }

    /// <summary>Before anybody reads the window's picture: the world may still wait to be laid under it.</summary>
    internal static void Join()
    {
        if (Presenter.TakeWorld() is not { } world) return;
        var above = RenderTexture.Borrow(Window.Width, Window.Height);
        Gpu.Blit(WindowFrame, 0, 0, above.Width, above.Height, above.Frame, 0, 0, above.Width, above.Height);
        Lay(world, WindowFrame, 0, 0, above.Width, above.Height);
        Cover(above, null);
        above.Return();
    }

    /// <summary>Puts a picture into a part of a frame, stretched. Drawn, not copied: for a copy, a software renderer waits until all pixels are there.</summary>
    internal static void Lay(RenderTexture picture, uint frame, int x, int y, int w, int h)
    {
        var gl = Gpu.Gl;
        var (width, height) = picture.Used;
        if (width < picture.Width) (width, height) = (width - 1, height - 1);       // the last ones mix with what lies beside them
        Gpu.BindFrame(frame);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(x, y, (uint)w, (uint)h);
        gl.Viewport(x, y, (uint)(w * picture.Width / width), (uint)(h * picture.Height / height));    // what is not used falls beside it
        Cover(picture, copy ??= new(Shader.Find("copy")!));
        gl.Disable(EnableCap.ScissorTest);
        gl.Viewport(x, y, (uint)w, (uint)h);
    }

    static void Draw(Camera camera, uint frame, int x, int y, int w, int h, bool isAlone = false)
    {
        var list = Aimed(camera, w, h);
        bool rests = Gpu.IsSoftware && Host.Samples <= 1 && camera is { Backdrop: Backdrop.Sky, Target: null } && still.Rests(list.View, camera);
        bool isLaid = rests && still.Lay(frame, x, y);
        if (rests) DrawStrip(camera, w, h);
        Collect(list, isLaid ? false : null);
        if (!isLaid) Clear(camera, frame, x, y, w, h, isAlone);
        Gpu.BindFrame(frame);
        Gpu.Gl.Viewport(x, y, (uint)w, (uint)h);
        DrawWorld(camera, list, !isLaid);
    }

    // Of what is still.
    static void DrawStrip(Camera camera, int w, int h)
    {
        var list = Aimed(camera, w, h);
        var (frame, from, to) = still.Next(w, h);
        list.View.Narrow(from * 2f / w - 1, to * 2f / w - 1);
        Collect(list, true);
        Clear(camera, frame, from, 0, to - from, h, false);
        Gpu.Gl.Viewport(0, 0, (uint)w, (uint)h);
        Gpu.Gl.Enable(EnableCap.ScissorTest);
        DrawWorld(camera, list, true);
        Gpu.Gl.Disable(EnableCap.ScissorTest);
    }

    static DrawList Aimed(Camera camera, int w, int h)
    {
        var list = Fresh();
        list.Mask = camera.Mask;
        camera.Aim(list.View);
        (list.View.Width, list.View.Height) = (w, h);
        return list;
    }

    // All, or only what is still, or only the rest.
    static void Collect(DrawList list, bool? isStill)
    {
        foreach (var renderer in Renderer.Shown.Items)
            if (renderer is not null && (list.Mask >> renderer.Node.Layer & 1) != 0 && (isStill is null || isStill == renderer is MeshRenderer { IsStill: true }))
                renderer.Collect(list);
        list.Prepare();
        list.Send();
    }

    static void Clear(Camera camera, uint frame, int x, int y, int w, int h, bool isAlone)
    {
        var gl = Gpu.Gl;
        Gpu.BindFrame(frame);
        gl.Viewport(x, y, (uint)w, (uint)h);
        if (camera.Backdrop == Backdrop.Nothing) return;
        if (!isAlone) gl.Enable(EnableCap.ScissorTest);              // all of a frame is cleared more quickly than a part
        gl.Scissor(x, y, (uint)w, (uint)h);
        Gpu.SetDepth(true, true);
        var c = camera.Background;
        gl.ClearColor(c.R, c.G, c.B, c.A);
        gl.Clear((camera.Backdrop == Backdrop.Depth ? 0 : ClearBufferMask.ColorBufferBit) | ClearBufferMask.DepthBufferBit);
        gl.Disable(EnableCap.ScissorTest);
    }

    static void DrawWorld(Camera camera, DrawList list, bool hasSky)
    {
        ViewBlock.Send(list.View);
        list.Run(0, list.SolidCalls);
        if (hasSky && camera.Backdrop == Backdrop.Sky && camera.Sky.IfExists() is { } sky) Cover(null, sky);
        list.Run(list.SolidCalls, list.Calls);
        list.Clear();
        resting.Push(list);
    }

    // Canvases that belong to no camera: one unit is one pixel.
    static void DrawOverlays()
    {
        var list = Fresh();
        list.Mask = -1;
        list.IsOverlay = true;
        Canvases.Canvas.AimOverlay(list.View);
        foreach (var renderer in Renderer.Shown.Items)
            if (renderer is Canvases.Graphic) renderer.Collect(list);
        list.Prepare();
        LayOver(list);
        list.IsOverlay = false;
    }

    internal static DrawList Fresh()
    {
        var list = resting.Count > 0 ? resting.Pop() : new();
        list.Clear();
        return list;
    }

    /// <summary>Into the frame that is bound.</summary>
    internal static void Run(DrawList list)
    {
        int from = 0;
        Run(list, ref from, double.MaxValue);
    }

    /// <summary>No longer than so many milliseconds. True when all is done.</summary>
    internal static bool Run(DrawList list, ref int from, double most)
    {
        list.Send();
        ViewBlock.Send(list.View);
        for (long begun = Stopwatch.GetTimestamp(); from < list.Calls; from++)
        {
            if (Stopwatch.GetElapsedTime(begun).TotalMilliseconds > most) return false;
            list.Run(from, from + 1);
        }
        list.Clear();
        resting.Push(list);
        return true;
    }

    // In front of all that the window shows already.
    static void LayOver(DrawList list)
    {
        Gpu.BindFrame(WindowFrame);
        Gpu.Gl.Viewport(0, 0, (uint)Window.Width, (uint)Window.Height);
        Gpu.SetDepth(true, true);
        Gpu.Gl.Clear(ClearBufferMask.DepthBufferBit);
        Run(list);
    }

    /// <summary>One picture over the whole of the bound frame.</summary>
    internal static void Cover(Texture? picture, Material? through)
    {
        var material = through ?? (cover ??= new(Shader.Find("cover")!));
        var shader = material.Shader;
        Gpu.Set(shader.Blend);
        Gpu.Set(Cull.None);
        Gpu.SetDepth(shader.WritesDepth && shader.TestsDepth, shader.TestsDepth);
        var quad = Mesh.Quad.Sent();
        Gpu.BindArray(quad.Array);
        if (shader.RareWord != 0 && !shader.HasProgram(material.Variant | shader.RareWord, 0))
        {
            shader.Program(material.Variant | shader.RareWord, 0).Take(material, picture);
            Draw(quad, 3);
        }
        shader.Program(material.Variant, 0).Take(material, picture);
        Draw(quad, 6);
        Gpu.Count(2);

        static void Draw(GpuMesh it, uint corners) =>
            Gpu.Gl.DrawElementsBaseVertex(PrimitiveType.Triangles, corners, DrawElementsType.UnsignedShort, (void*)(it.First * 2), it.Base);
    }
}
