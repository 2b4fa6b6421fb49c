namespace Engine.Canvases;

/// <summary>Overlay: on top of everything. Camera: fills a camera's view. World: placed by its node.</summary>
public enum CanvasKind { Overlay, Camera, World }

/// <summary>A surface for user interface graphics. Nodes later in the tree are drawn on top.</summary>
public sealed class Canvas : Component
{
    const float Distance = 100;                      // from a perspective camera
    internal static readonly LiveList<Canvas> Live = new();
    static readonly List<Canvas> sorted = [];

    static Canvas() => Statics.OnReset(sorted.Clear);

    public Canvas() => Node?.GetOrAddRect();

    public CanvasKind Kind;
    public Camera? Camera;
    public int Order;                                // among canvases at the same depth: higher ones are on top

    /// <summary>The size that the layout was designed for; 0, 0 lays out in pixels.</summary>
    public Vector2 DesignSize;

    /// <summary>Which side keeps its design size when the window has another shape: 0 the width, 1 the height.</summary>
    public float FitHeight = 1;

    internal readonly List<Graphic> Graphics = [];   // in drawing order, as of the last layout

    internal override void Activate()
    {
        Live.Add(this);
        FitToScreen();
    }

    internal override void Deactivate()
    {
        Live.Remove(this);
        Graphics.Clear();
    }

    /// <summary>Lays out all canvases now.</summary>
    public static void UpdateAll() => Layout.UpdateAll();

    internal bool IsNested => Node.Parent is { } above && above.FindUp<Canvas>() is { IsLive: true };

    /// <summary>The camera that shows it; null for overlays.</summary>
    internal Camera? ActiveCamera
    {
        get
        {
            if (Kind == CanvasKind.Overlay) return null;
            if (Camera.IfExists() is { IsLive: true } own) return own;
            Camera? best = null;
            foreach (var it in Engine.Camera.Live.Items)
                if (it is { Target: null } && (it.Mask >> Node.Layer & 1) != 0 && (best is null || it.Depth >= best.Depth)) best = it;
            return best;
        }
    }

    /// <summary>Fits the canvas to its camera or to the window.</summary>
    internal void FitToScreen()
    {
        if (Kind == CanvasKind.World || IsNested) return;
        var rect = Node.Rect!;
        var camera = Kind == CanvasKind.Camera ? ActiveCamera : null;
        if (Kind == CanvasKind.Camera && camera is null) return;
        var pixels = camera?.PixelViewport ?? new(0, 0, Host.Width, Host.Height);
        if (pixels.Width < 1 || pixels.Height < 1) return;
        var viewSize = new Vector2(pixels.Width, pixels.Height);
        if (camera is not null) viewSize.X = viewSize.Y * camera.Aspect;
        float scale = DesignSize.X > 0 && DesignSize.Y > 0
            ? MathF.Exp(float.Lerp(MathF.Log(viewSize.X / DesignSize.X), MathF.Log(viewSize.Y / DesignSize.Y), FitHeight)) : 1;

        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.ExtraSize = viewSize / scale;
        if (camera is null)
        {
            SetTransform(new(viewSize / 2, 0), Quaternion.Identity, scale);
            return;
        }
        float viewHeight = camera.IsOrthographic ? camera.Size * 2 : 2 * Distance * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        var position = camera.IsOrthographic ? camera.Node.Position with { Z = Node.Position.Z } : camera.Node.Position + camera.Node.Forward * Distance;
        SetTransform(position, camera.Node.Rotation, viewHeight / viewSize.Y * scale);
    }

    void SetTransform(Vector3 position, Quaternion rotation, float scale)
    {
        if (!Node.Position.AlmostEquals(position)) Node.Position = position;
        if (!Node.Rotation.Equals(rotation)) Node.Rotation = rotation;
        float parentScale = Node.Parent?.WorldScale.X ?? 1;
        var localScale = new Vector3(scale / (parentScale == 0 ? 1 : parentScale));
        if (!Node.LocalScale.Equals(localScale)) Node.LocalScale = localScale;
    }

    internal static bool HasOverlays
    {
        get
        {
            foreach (var it in Live.Items) if (it is { Kind: CanvasKind.Overlay }) return true;
            return false;
        }
    }

    internal static void SetOverlayProjection(View view) =>
        view.SetCamera(new(Host.Width / 2f, Host.Height / 2f, -1000), Quaternion.Identity, true, Host.Height / 2f,
            Host.Width / (float)Math.Max(Host.Height, 1), 0, 2000);

    /// <summary>Top-level canvases, the lowest first.</summary>
    internal static List<Canvas> Sorted()
    {
        sorted.Clear();
        foreach (var it in Live.Items)
        {
            if (it is null || it.IsNested) continue;
            int at = sorted.Count;
            while (at > 0 && IsBelow(it, sorted[at - 1])) at--;
            sorted.Insert(at, it);
        }
        return sorted;
    }

    static bool IsBelow(Canvas a, Canvas b)
    {
        bool isOverlay = a.Kind == CanvasKind.Overlay, isOtherOverlay = b.Kind == CanvasKind.Overlay;
        if (isOverlay != isOtherOverlay) return isOtherOverlay;
        if (!isOverlay)
        {
            float depth = a.ActiveCamera?.Depth ?? 0, other = b.ActiveCamera?.Depth ?? 0;
            if (depth != other) return depth < other;
            float z = a.Node.Position.Z, otherZ = b.Node.Position.Z;
            if (MathF.Abs(z - otherZ) > 1e-4f) return z > otherZ;
        }
        return a.Order < b.Order;
    }

    /// <summary>The ray through a point of the window: from the camera, or straight ahead for overlays.</summary>
    internal Ray ScreenToRay(Vector2 screen) => ActiveCamera?.ScreenToRay(screen) ?? new(new(screen, -1000), Vector3.UnitZ);
}

/// <summary>Fades everything below it, or blocks taps and interaction there.</summary>
public sealed class CanvasGroup : Component
{
    public float Alpha = 1;
    public bool IsHitTestable = true, IsInteractable = true;
}
