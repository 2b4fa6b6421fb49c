namespace Engine.Canvases;

/// <summary>Base of everything visible on a canvas. Its mesh is rebuilt when its rectangle or its appearance changes.</summary>
public abstract class Graphic : Renderer
{
    readonly Mesh mesh = new() { IsDynamic = true };
    Rect builtBounds;
    bool isDirty = true;
    [Stored] Color tint = new(1, 1, 1);
    Color fadeFrom;
    double fadeStart = -1;
    float fadeDuration;
    Material? texturedMaterial, sourceMaterial;
    int sourceVersion;

    internal Canvas? Canvas;                         // these four as of the last layout
    internal ClipPolygon? ClipPolygon;
    internal float InheritedAlpha = 1;
    internal bool IsReachable = true;                // no group blocks taps

    protected Graphic() => Node?.GetOrAddRect();

    public Color Color { get; set; } = new(1, 1, 1);
    public bool IsHitTestable { get; set; } = true;

    /// <summary>Multiplied with Color. Fades run in real time.</summary>
    public Color Tint
    {
        get
        {
            if (fadeStart < 0) return tint;
            float t = (float)(Time.RealClock - fadeStart) / fadeDuration;
            if (t < 1) return Engine.Color.Lerp(fadeFrom, tint, t);
            fadeStart = -1;
            return tint;
        }
    }

    public void FadeTint(Color to, float seconds)
    {
        fadeFrom = Tint;
        tint = to;
        (fadeStart, fadeDuration) = seconds > 0 && !fadeFrom.Equals(to) ? (Time.RealClock, seconds) : (-1, 0);
    }

    /// <summary>Called after the mesh was built, in the node's own space. Override it to deform the mesh.</summary>
    protected virtual void OnMeshBuilt(Mesh mesh) { }

    private protected abstract void BuildMesh(Mesh mesh, Rect area);
    private protected abstract Texture? Texture { get; }

    /// <summary>Rebuilds the mesh before it is drawn again.</summary>
    public void MarkDirty() => isDirty = true;

    private protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isDirty = true;
    }

    internal Mesh GetMesh()
    {
        var area = Node.Rect!.LocalBounds;
        if (!isDirty && area.Equals(builtBounds)) return mesh;
        (isDirty, builtBounds) = (false, area);
        mesh.Clear();
        if (area is { Width: > 0, Height: > 0 })
        {
            BuildMesh(mesh, area);
            OnMeshBuilt(mesh);
            mesh.MarkDirty(MeshAttributes.All);
        }
        return mesh;
    }

    internal override Node DepthNode => Canvas is { } canvas ? canvas.Node : Node;

    private protected override Bounds ComputeBounds()
    {
        var a = Node.Rect!.LocalBounds;
        return TransformBounds(new(new(a.X + a.Width / 2, a.Y + a.Height / 2, 0), new(a.Width, a.Height, 0)), Node.ToWorldMatrix);
    }

    internal override void Collect(DrawList list)
    {
        if (Canvas is null || (Canvas.Kind == CanvasKind.Overlay) != list.IsOverlay || InheritedAlpha * Color.A * Tint.A <= 0.002f) return;
        var box = ComputeBounds();
        if (list.IsVisible(box with { Size = box.Size * 1.5f + new Vector3(1) }))
            list.Add(this, null, 0, 0, GetMaterial(Texture), Matrix4x4.Identity, Canvas.Node.Position);
    }

    // Graphics with the same texture share a material. A custom material with another texture is copied first.
    Material GetMaterial(Texture? texture)
    {
        if (SharedMaterial is not { } chosen) return FallbackMaterial ?? GetSpriteMaterial(texture);
        if (texture is null || ReferenceEquals(chosen.Texture, texture)) return chosen;
        if (texturedMaterial is null || !ReferenceEquals(sourceMaterial, chosen) || sourceVersion != chosen.Version
            || !ReferenceEquals(texturedMaterial.Texture, texture))
        {
            (texturedMaterial, sourceMaterial, sourceVersion) = (new(chosen), chosen, chosen.Version);
            texturedMaterial.Texture = texture;
        }
        return texturedMaterial;
    }

    static Material? untexturedMaterial;
    static Material GetSpriteMaterial(Texture? texture)
    {
        if (texture is null) return untexturedMaterial is { Exists: true } ? untexturedMaterial : untexturedMaterial = new(Shader.Find("sprite")!);
        if (texture.CanvasMaterial is { Exists: true } cached) return cached;
        var material = texture.CanvasMaterial = new(Shader.Find("sprite")!);
        material.Texture = texture;
        return material;
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        var mesh = GetMesh();
        Color tint = Tint, color = Color;
        var vertexColor = new Color(color.R * tint.R, color.G * tint.G, color.B * tint.B, color.A * tint.A * InheritedAlpha);
        MeshClipper.Write(batch, mesh, Node.ToWorldMatrix, vertexColor, ClipPolygon);
    }
}
