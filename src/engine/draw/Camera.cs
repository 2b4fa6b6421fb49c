using System.Collections.Immutable;

namespace Engine;

/// <summary>What is cleared before the camera draws.</summary>
public enum Backdrop { Sky, Color, Depth, Nothing }

/// <summary>An eye in the world. It looks along its node's z axis.</summary>
public sealed class Camera : Component
{
    internal static readonly LiveList<Camera> Live = new();
    readonly View view = new();
    [Stored] float aspect;                                    // 0: that of its part of the window

    public bool IsFlat { get; set; }
    public float Size { get; set; } = 5;             // half the height it shows, when flat
    public float FieldOfView { get; set; } = 60;     // upright, in degrees
    public float Near { get; set; } = 0.3f;
    public float Far { get; set; } = 1000;
    public float Depth { get; set; }
    public int Mask { get; set; } = -1;
    public Area Viewport { get; set; } = new(0, 0, 1, 1);
    public Backdrop Backdrop { get; set; } = Backdrop.Sky;
    public Color Background { get; set; } = new(0.19f, 0.30f, 0.47f);
    public Material? Sky { get; set; }
    public RenderTexture? Target { get; set; }

    /// <summary>Something nearer hides all that it would draw into the window, so it does not.</summary>
    public bool IsCovered { get; set; }

    /// <summary>Somebody will ask for this frame's picture at its end.</summary>
    public bool IsTaken { get; set; }

    /// <summary>What it has drawn into the window in this frame; whoever asks owns it. Null where that does not lie apart: then it has to be drawn once more.</summary>
    public RenderTexture? TakePicture()
    {
        bool isThere = IsTaken && Presenter.World is not null && Drawing.First == this;
        IsTaken = false;
        return isThere ? Presenter.World!.Keep() : null;
    }

    /// <summary>Once set it stays until freed. A target of another shape does not change it.</summary>
    public float Aspect { get => aspect > 0 ? aspect : Natural; set => aspect = value; }
    public void FreeAspect() => aspect = 0;
    float Natural
    {
        get
        {
            var area = Pixels;
            return area.Width > 0 && area.Height > 0 ? area.Width / area.Height : 1;
        }
    }

    /// <summary>Its part of the window, from the bottom left.</summary>
    public Area Pixels => new(Viewport.X * Host.Width, Viewport.Y * Host.Height, Viewport.Width * Host.Width, Viewport.Height * Host.Height);

    internal void Aim(View it) => it.Look(Node.Position, Node.Rotation, IsFlat,
        IsFlat ? MathF.Max(Size, 1e-6f) : MathF.Tan(Math.Clamp(FieldOfView, 0.01f, 179) * MathF.PI / 360), Aspect, Near, Far);

    /// <summary>Now, as often as wanted in a frame; also when it is switched off.</summary>
    public void Render() => Drawing.Render(this);

    /// <summary>z is the distance along the view.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        Aim(view);
        var p = Vector4.Transform(new Vector4(world, 1), view.ToClip);
        float w = IsFlat || MathF.Abs(p.W) < 1e-12f ? 1 : p.W;
        return new(p.X / w * 0.5f + 0.5f, p.Y / w * 0.5f + 0.5f, view.DepthOf(world));
    }

    public Vector3 FromViewport(Vector3 point)
    {
        Aim(view);
        float far = IsFlat ? 1 : point.Z;
        return view.Eye + view.Ahead * point.Z + view.Right * ((point.X * 2 - 1) * view.Wide * far) + view.Up * ((point.Y * 2 - 1) * view.High * far);
    }

    public Vector3 ToScreen(Vector3 world)
    {
        var p = ToViewport(world);
        var area = Pixels;
        return new(area.X + p.X * area.Width, area.Y + p.Y * area.Height, p.Z);
    }

    public Vector3 FromScreen(Vector3 point)
    {
        var area = Pixels;
        return FromViewport(new((point.X - area.X) / MathF.Max(area.Width, 1e-6f), (point.Y - area.Y) / MathF.Max(area.Height, 1e-6f), point.Z));
    }

    public Ray RayAt(Vector2 screen)
    {
        Vector3 near = FromScreen(new(screen, Near)), far = FromScreen(new(screen, Near + 1));
        return new(near, (far - near).Unit());
    }

    /// <summary>The first one switched on whose node is tagged "MainCamera".</summary>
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
            var all = ImmutableArray.CreateBuilder<Camera>(Live.Living);
            foreach (var camera in Live.Items)
                if (camera is not null) all.Add(camera);
            return all.ToImmutable();
        }
    }

    internal override void WentLive() => Live.Add(this);
    internal override void WentStill() => Live.Remove(this);
}
