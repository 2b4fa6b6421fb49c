using System.Collections.Immutable;

namespace Engine;

/// <summary>What is cleared before the camera draws.</summary>
public enum ClearMode { Sky, Color, Depth, None }

/// <summary>Renders the world along the z axis of its node. Cameras draw in order of Depth, the lowest first.</summary>
public sealed class Camera : Component
{
    internal static readonly LiveList<Camera> Live = new();
    readonly View view = new();
    [Stored] float aspect;                                    // 0: that of its viewport

    public bool IsOrthographic { get; set; }
    public float Size { get; set; } = 5;             // half the visible height, if orthographic
    public float FieldOfView { get; set; } = 60;     // vertical, in degrees
    public float Near { get; set; } = 0.3f;
    public float Far { get; set; } = 1000;
    public float Depth { get; set; }                 // order among cameras: higher ones draw over lower ones
    public int Mask { get; set; } = -1;
    public Rect Viewport { get; set; } = new(0, 0, 1, 1);
    public ClearMode ClearMode { get; set; } = ClearMode.Sky;
    public Color ClearColor { get; set; } = new(0.19f, 0.30f, 0.47f);
    public Material? Sky { get; set; }
    public RenderTexture? Target { get; set; }

    /// <summary>Set while something nearer hides all that it would draw into the window: it is skipped.</summary>
    public bool IsOccluded { get; set; }

    /// <summary>Set if Capture will be called at the end of this frame.</summary>
    public bool WillCapture { get; set; }

    /// <summary>What it drew into the window in this frame, owned by the caller. Null if that was not kept in a texture: render it again.</summary>
    public RenderTexture? Capture()
    {
        bool hasTexture = WillCapture && SoftwareSwapChain.World is not null && RenderPipeline.FirstCamera == this;
        WillCapture = false;
        return hasTexture ? SoftwareSwapChain.World!.TakeOwnership() : null;
    }

    /// <summary>Once set, it stays, even if the target has another shape. 0 resets it.</summary>
    public float Aspect { get => aspect > 0 ? aspect : ViewportAspect; set => aspect = value; }
    float ViewportAspect
    {
        get
        {
            var area = PixelViewport;
            return area.Width > 0 && area.Height > 0 ? area.Width / area.Height : 1;
        }
    }

    /// <summary>Its part of the window, from the bottom left.</summary>
    public Rect PixelViewport => new(Viewport.X * Host.Width, Viewport.Y * Host.Height, Viewport.Width * Host.Width, Viewport.Height * Host.Height);

    internal void UpdateView(View it) => it.SetCamera(Node.Position, Node.Rotation, IsOrthographic,
        IsOrthographic ? MathF.Max(Size, 1e-6f) : MathF.Tan(Math.Clamp(FieldOfView, 0.01f, 179) * MathF.PI / 360), Aspect, Near, Far);

    /// <summary>Renders immediately, as often as needed in a frame; also when disabled.</summary>
    public void Render() => RenderPipeline.Render(this);

    /// <summary>z is the distance along the view direction.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        UpdateView(view);
        var p = Vector4.Transform(new Vector4(world, 1), view.ViewProjection);
        float w = IsOrthographic || MathF.Abs(p.W) < 1e-12f ? 1 : p.W;
        return new(p.X / w * 0.5f + 0.5f, p.Y / w * 0.5f + 0.5f, view.DepthOf(world));
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        UpdateView(view);
        float scale = IsOrthographic ? 1 : point.Z;
        return view.Eye + view.Forward * point.Z + view.Right * ((point.X * 2 - 1) * view.HalfWidth * scale)
            + view.Up * ((point.Y * 2 - 1) * view.HalfHeight * scale);
    }

    public Vector3 WorldToScreen(Vector3 world)
    {
        var p = WorldToViewport(world);
        var area = PixelViewport;
        return new(area.X + p.X * area.Width, area.Y + p.Y * area.Height, p.Z);
    }

    public Vector3 ScreenToWorld(Vector3 point)
    {
        var area = PixelViewport;
        return ViewportToWorld(new((point.X - area.X) / MathF.Max(area.Width, 1e-6f), (point.Y - area.Y) / MathF.Max(area.Height, 1e-6f), point.Z));
    }

    public Ray ScreenToRay(Vector2 screen)
    {
        Vector3 near = ScreenToWorld(new(screen, Near)), far = ScreenToWorld(new(screen, Near + 1));
        return new(near, (far - near).Normalized());
    }

    /// <summary>The first enabled one whose node is tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in Live.Items)
                if (camera is { Node.Tag: "MainCamera" }) return camera;
            return null;
        }
    }

    public static ImmutableArray<Camera> All
    {
        get
        {
            var all = ImmutableArray.CreateBuilder<Camera>(Live.LiveCount);
            foreach (var camera in Live.Items)
                if (camera is not null) all.Add(camera);
            return all.ToImmutable();
        }
    }

    internal override void Activate() => Live.Add(this);
    internal override void Deactivate() => Live.Remove(this);
}
