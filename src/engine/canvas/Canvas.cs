namespace Engine.Canvases;

/// <summary>Overlay: over everything. Camera: fills what a camera shows. World: stands where its node stands.</summary>
public enum CanvasKind { Overlay, Camera, World }

/// <summary>A sheet for rectangles, pictures and words. What comes later in the tree lies on top.</summary>
public sealed class Canvas : Component
{
    const float Distance = 100;                      // from a camera with perspective
    internal static readonly LiveList<Canvas> Live = new();
    static readonly List<Canvas> sorted = [];

    static Canvas() => Statics.OnReset(sorted.Clear);

    public Canvas() => Node?.NeedRect();

    public CanvasKind Kind;
    public Camera? Camera;
    public int Order;                                // of canvases at the same depth: higher ones lie on top

    /// <summary>The size that the screen was designed for; 0, 0 counts in pixels.</summary>
    public Vector2 Reference;

    /// <summary>What stays as designed when the window has another shape: 0 the width, 1 the height.</summary>
    public float Match = 1;

    internal readonly List<Graphic> Graphics = [];   // in drawing order, as of the last layout

    internal override void WentLive()
    {
        Live.Add(this);
        Place();
    }

    internal override void WentStill()
    {
        Live.Remove(this);
        Graphics.Clear();
    }

    /// <summary>Lays out all canvases now.</summary>
    public static void UpdateAll() => Layout.All();

    internal bool IsInner => Node.Parent is { } above && above.FindUp<Canvas>() is { IsLive: true };

    /// <summary>The camera that shows it; for taps.</summary>
    internal Camera? Eye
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

    /// <summary>Fits the sheet to its camera or to the window.</summary>
    internal void Place()
    {
        if (Kind == CanvasKind.World || IsInner) return;
        var rect = Node.Rect!;
        var eye = Kind == CanvasKind.Camera ? Eye : null;
        if (Kind == CanvasKind.Camera && eye is null) return;
        var pixels = eye?.Pixels ?? new(0, 0, Host.Width, Host.Height);
        if (pixels.Width < 1 || pixels.Height < 1) return;
        var shown = new Vector2(pixels.Width, pixels.Height);
        if (eye is not null) shown.X = shown.Y * eye.Aspect;
        float scale = Reference.X > 0 && Reference.Y > 0
            ? MathF.Exp(float.Lerp(MathF.Log(shown.X / Reference.X), MathF.Log(shown.Y / Reference.Y), Match)) : 1;

        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
        rect.SizeDelta = shown / scale;
        if (eye is null)
        {
            Put(new(shown / 2, 0), Quaternion.Identity, scale);
            return;
        }
        float high = eye.IsFlat ? eye.Size * 2 : 2 * Distance * MathF.Tan(eye.FieldOfView * MathF.PI / 360);
        var at = eye.IsFlat ? eye.Node.Position with { Z = Node.Position.Z } : eye.Node.Position + eye.Node.Forward * Distance;
        Put(at, eye.Node.Rotation, high / shown.Y * scale);
    }

    void Put(Vector3 at, Quaternion turn, float scale)
    {
        if (!Node.Position.Same(at)) Node.Position = at;
        if (!Node.Rotation.Equals(turn)) Node.Rotation = turn;
        float outer = Node.Parent?.WorldScale.X ?? 1;
        var size = new Vector3(scale / (outer == 0 ? 1 : outer));
        if (!Node.LocalScale.Equals(size)) Node.LocalScale = size;
    }

    internal static bool HasOverlays
    {
        get
        {
            foreach (var it in Live.Items) if (it is { Kind: CanvasKind.Overlay }) return true;
            return false;
        }
    }

    internal static void AimOverlay(View view) =>
        view.Look(new(Host.Width / 2f, Host.Height / 2f, -1000), Quaternion.Identity, true, Host.Height / 2f,
            Host.Width / (float)Math.Max(Host.Height, 1), 0, 2000);

    /// <summary>The outer ones, the lowest first.</summary>
    internal static List<Canvas> Sorted()
    {
        sorted.Clear();
        foreach (var it in Live.Items)
        {
            if (it is null || it.IsInner) continue;
            int at = sorted.Count;
            while (at > 0 && IsBelow(it, sorted[at - 1])) at--;
            sorted.Insert(at, it);
        }
        return sorted;
    }

    static bool IsBelow(Canvas a, Canvas b)
    {
        bool isOver = a.Kind == CanvasKind.Overlay, isOtherOver = b.Kind == CanvasKind.Overlay;
        if (isOver != isOtherOver) return isOtherOver;
        if (!isOver)
        {
            float depth = a.Eye?.Depth ?? 0, other = b.Eye?.Depth ?? 0;
            if (depth != other) return depth < other;
            float z = a.Node.Position.Z, otherZ = b.Node.Position.Z;
            if (MathF.Abs(z - otherZ) > 1e-4f) return z > otherZ;
        }
        return a.Order < b.Order;
    }

    /// <summary>Where a place of the window lies on this sheet: from an eye, straight ahead.</summary>
    internal Ray RayAt(Vector2 screen) => Eye?.RayAt(screen) ?? new(new(screen, -1000), Vector3.UnitZ);
}

/// <summary>Fades what is below, or keeps taps and presses from it.</summary>
public sealed class Group : Component
{
    public float Alpha = 1;
    public bool TakesTaps = true, IsInteractable = true;
}
