namespace Engine.Canvases;

/// <summary>What can be seen on a canvas. Its picture is made anew when its rectangle or its looks change.</summary>
public abstract class Graphic : Renderer
{
    readonly Mesh mesh = new() { IsDynamic = true };
    Area made;
    bool isStale = true;
    [Stored] Color tint = new(1, 1, 1);
    Color from;
    double began = -1;
    float lasts;
    Material? dressed, undressed;
    int dressedAt;

    internal Canvas? Canvas;                         // these as of the last layout
    internal Sheet? Window;
    internal float Shade = 1;
    internal bool IsOpen = true;                     // no group keeps taps away

    protected Graphic() => Node?.NeedRect();

    public Color Color { get; set; } = new(1, 1, 1);
    public bool TakesTaps { get; set; } = true;

    /// <summary>Apart from Color, which it multiplies. Runs in real time.</summary>
    public Color Tint
    {
        get
        {
            if (began < 0) return tint;
            float t = (float)(Time.RealClock - began) / lasts;
            if (t < 1) return Engine.Color.Mix(from, tint, t);
            began = -1;
            return tint;
        }
    }

    public void FadeTint(Color to, float seconds)
    {
        from = Tint;
        tint = to;
        (began, lasts) = seconds > 0 && !from.Equals(to) ? (Time.RealClock, seconds) : (-1, 0);
    }

    /// <summary>After the mesh was made, in the node's own space: bend it here.</summary>
    protected virtual void OnMesh(Mesh mesh) { }

    private protected abstract void Fill(Mesh mesh, Area area);
    private protected abstract Texture? Image { get; }

    /// <summary>The picture is made anew before it is drawn again.</summary>
    public void Refresh() => isStale = true;

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isStale = true;
    }

    internal Mesh Shape()
    {
        var area = Node.Rect!.Area;
        if (!isStale && area.Equals(made)) return mesh;
        (isStale, made) = (false, area);
        mesh.Clear();
        if (area is { Width: > 0, Height: > 0 })
        {
            Fill(mesh, area);
            OnMesh(mesh);
            mesh.Changed(MeshPart.All);
        }
        return mesh;
    }

    internal override Node Plane => Canvas is { } canvas ? canvas.Node : Node;

    private protected override Bounds Spread()
    {
        var a = Node.Rect!.Area;
        return Moved(new(new(a.X + a.Width / 2, a.Y + a.Height / 2, 0), new(a.Width, a.Height, 0)), Node.ToWorldMatrix);
    }

    internal override void Collect(DrawList list)
    {
        if (Canvas is null || (Canvas.Kind == CanvasKind.Overlay) != list.IsOverlay || Shade * Color.A * Tint.A <= 0.002f) return;
        var box = Spread();
        if (list.Sees(box with { Size = box.Size * 1.5f + new Vector3(1) }))
            list.Add(this, null, 0, 0, Dressed(Image), Matrix4x4.Identity, Canvas.Node.Position);
    }

    // A material is shared by all that show the same picture; one chosen by hand gets the picture first.
    Material Dressed(Texture? picture)
    {
        if (SharedMaterial is not { } chosen) return Usual ?? PlainFor(picture);
        if (picture is null || ReferenceEquals(chosen.Picture, picture)) return chosen;
        if (dressed is null || !ReferenceEquals(undressed, chosen) || dressedAt != chosen.Change
            || !ReferenceEquals(dressed.Picture, picture))
        {
            (dressed, undressed, dressedAt) = (new(chosen), chosen, chosen.Change);
            dressed.Picture = picture;
        }
        return dressed;
    }

    static Material? plain;
    static Material PlainFor(Texture? picture)
    {
        if (picture is null) return plain is { Exists: true } ? plain : plain = new(Shader.Find("sprite")!);
        if (picture.OnCanvas is { Exists: true } known) return known;
        var made = picture.OnCanvas = new(Shader.Find("sprite")!);
        made.Picture = picture;
        return made;
    }

    internal override void Write(Soup soup, View view, int part)
    {
        var shape = Shape();
        Color tint = Tint, color = Color;
        var paint = new Color(color.R * tint.R, color.G * tint.G, color.B * tint.B, color.A * tint.A * Shade);
        Sheets.Write(soup, shape, Node.ToWorldMatrix, paint, Window);
    }
}
