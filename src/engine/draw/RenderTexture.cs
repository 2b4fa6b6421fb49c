using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A picture that cameras draw into. Its pixels are read back when asked for.</summary>
public sealed unsafe class RenderTexture : Texture
{
    static readonly List<RenderTexture> resting = [];
    Gpu.Handle? frame, depth;
    SmoothFrame? smooth;
    bool isLent;
    int returned;                                    // in which frame

    /// <summary>How much of it, from its first corner, holds the picture.</summary>
    internal (int width, int height) Used { get; set; }

    static RenderTexture() => Statics.OnReset(resting.Clear);

    public RenderTexture(int width, int height) : base(width, height) => Used = (width, height);

    /// <summary>A picture that others keep, as one to draw with.</summary>
    internal RenderTexture(int width, int height, Gpu.Handle frame, Gpu.Handle colors) : this(width, height)
    {
        (this.frame, Handle) = (frame, colors);
        SetUp();
    }

    /// <summary>One from the pool; its contents are undefined. Give it back with Return.</summary>
    public static RenderTexture Borrow(int width, int height) => Borrow(width, height, (width, height));

    internal static RenderTexture Borrow(int width, int height, (int width, int height) used)
    {
        for (int i = resting.Count - 1; i >= 0; i--)
        {
            var it = resting[i];
            if (it.Width != width || it.Height != height) continue;
            resting.RemoveAt(i);
            (it.isLent, it.Used) = (true, used);
            return it;
        }
        return new(width, height) { isLent = true, Used = used };
    }

    /// <summary>Whoever calls it owns the borrowed one from now on.</summary>
    internal RenderTexture Keep()
    {
        isLent = false;
        return this;
    }

    public void Return()
    {
        if (!isLent) return;
        isLent = false;
        returned = Time.Frame;
        resting.Add(this);
    }

    /// <summary>Sizes change with the window and the sharpness; those of yesterday would fill the memory.</summary>
    internal static void FreeUnused(int patience = Patience)
    {
        while (resting.Count > 0 && Time.Frame - resting[0].returned >= patience)
        {
            resting[0].Released();
            resting.RemoveAt(0);
        }
    }
    const int Patience = 60;                         // frames

    /// <summary>Drawn with smooth edges where the window is. For pictures that are shown large.</summary>
    public bool HasSmoothEdges { get; init; }
    internal uint SmoothFrame => (smooth ??= new()).Id(Width, Height, Host.Samples);

    internal uint Frame
    {
        get
        {
            if (frame is { IsValid: true }) return frame.Id;
            var gl = Gpu.Gl;
            Handle = new(GpuKind.Texture, gl.GenTexture());
            Gpu.EditTexture(Handle.Id);
            Presenter.Room(gl, Width, Height);
            SetUp();
            frame = new(GpuKind.Frame, gl.GenFramebuffer());
            uint before = Gpu.BoundFrame;
            Gpu.BindFrame(frame.Id);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Handle.Id, 0);
            gl.ClearColor(0, 0, 0, 0);
            gl.Clear(ClearBufferMask.ColorBufferBit);
            Gpu.BindFrame(before);
            return frame.Id;
        }
    }

    /// <summary>For a camera. What only takes other pictures needs no depth: that would be half its memory.</summary>
    internal uint DeepFrame
    {
        get
        {
            uint id = Frame;
            if (depth is { IsValid: true }) return id;
            var gl = Gpu.Gl;
            depth = new(GpuKind.Depth, gl.GenRenderbuffer());
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depth.Id);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.DepthComponent24, (uint)Width, (uint)Height);
            uint before = Gpu.BoundFrame;
            Gpu.BindFrame(id);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, depth.Id);
            Gpu.BindFrame(before);
            return id;
        }
    }

    internal override void Bind(int unit)
    {
        _ = Frame;
        Gpu.KeepPass();
        Gpu.BindTexture(unit, Handle!.Id);
    }

    private protected override bool IsDrawnInto => true;
    private protected override Color32[] Fetch()
    {
        var data = new Color32[Width * Height];
        if (!Gpu.IsUp) return data;
        Gpu.Read(Frame, Width, Height, data);
        Divide(data);
        return data;
    }

    /// <summary>Lays one picture over another, through a material that finds it as "_MainTex". Null is the window.</summary>
    public static void Draw(Texture? from, RenderTexture? to, Material? through = null)
    {
        if (!Gpu.IsUp) return;
        uint target = to?.Frame ?? Drawing.WindowFrame;
        int w = to?.Width ?? Window.Width, h = to?.Height ?? Window.Height;
        if (through is not { Exists: true } && from is null or RenderTexture)
        {
            var source = from as RenderTexture;
            if (from is null && to is not null && Drawing.WindowFrame == Presenter.Frame && Presenter.Above is { } above)
            {
                if (Presenter.World is { } world) Drawing.Lay(world, target, 0, 0, w, h);
                if (Presenter.World is null) Drawing.Lay(above, target, 0, 0, w, h);
                else Drawing.Cover(above, null);
                return;
            }
            if (from is null) Drawing.Join();
            uint id = source?.Frame ?? Drawing.WindowFrame;
            if (id == target) return;
            if (source is { Exists: true }) Drawing.Lay(source, target, 0, 0, w, h);
            else Gpu.Blit(id, 0, 0, Window.Width, Window.Height, target, 0, 0, w, h);
            return;
        }
        RenderTexture? window = null;
        if (from is null)
        {
            window = Borrow(Window.Width, Window.Height);
            Draw(null, window);
            from = window;
        }
        Gpu.BindFrame(target);
        Gpu.Gl.Viewport(0, 0, (uint)w, (uint)h);
        Drawing.Cover(from, through);
        window?.Return();
    }

    public static void Clear(RenderTexture? target, Color color)
    {
        if (!Gpu.IsUp) return;
        Gpu.BindFrame(target?.Frame ?? Drawing.WindowFrame);
        Gpu.SetDepth(true, true);
        Gpu.Gl.ClearColor(color.R, color.G, color.B, color.A);
        Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
    }

    internal override void Released()
    {
        base.Released();
        frame?.Free();
        depth?.Free();
        smooth?.Free();
        (frame, depth, smooth) = (null, null, null);
    }
}
