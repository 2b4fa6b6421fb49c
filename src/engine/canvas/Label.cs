namespace Engine.Canvases;

/// <summary>Text in a rectangle. FontSize is the size of one em; with MaxFontSize, the text is as large as fits, but not below MinFontSize.</summary>
public class Label : Graphic, IMeasurable
{
    const float MaxWidth = 1e5f;
    static readonly DynamicBatch glyphBatch = new();

    readonly TextLayout layout = new(), measuring = new();
    [Stored] string text = "";
    [Stored] Font? font;
    [Stored] float fontSize = 14, lineSpacing = 1, minFontSize, maxFontSize;
    [Stored] bool isBold, isItalic, isRichText = true, wraps = true;
    [Stored] Alignment alignment = Alignment.TopLeft;

    public string Text { get => text; set => Set(ref text, value ?? ""); }
    public Font Font { get => font.IfExists() ?? Font.Default!; set => Set(ref font, value); }
    public float FontSize { get => fontSize; set => Set(ref fontSize, value); }
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }
    public bool IsBold { get => isBold; set => Set(ref isBold, value); }
    public bool IsItalic { get => isItalic; set => Set(ref isItalic, value); }
    public bool IsRichText { get => isRichText; set => Set(ref isRichText, value); }
    public bool Wraps { get => wraps; set => Set(ref wraps, value); }
    public Alignment Alignment { get => alignment; set => Set(ref alignment, value); }
    public float MinFontSize { get => minFontSize; set => Set(ref minFontSize, value); }
    public float MaxFontSize { get => maxFontSize; set => Set(ref maxFontSize, value); }

    /// <summary>FontSize, or the size that fits if MaxFontSize is set.</summary>
    public float ActualFontSize
    {
        get
        {
            var area = Node.Rect!.LocalBounds;
            return FitFontSize(area.Width, area.Height);
        }
    }

    /// <summary>Index in the text at which each line starts.</summary>
    public int[] LineStarts
    {
        get
        {
            UpdateLayout(layout, ActualFontSize, Node.Rect!.LocalBounds.Width);
            return [.. layout.Lines.Select(line => line.start)];
        }
    }

    private protected override Texture? Texture => GlyphAtlas.Texture;
    private protected override Material FallbackMaterial
    {
        get
        {
            var material = WorldText.TextMaterial;
            material.Texture = GlyphAtlas.Texture;
            return material;
        }
    }

    void UpdateLayout(TextLayout into, float em, float width) =>
        into.Update(text, Font, em, wraps && em > 0 ? MathF.Min(width, MaxWidth) / em : 0, lineSpacing, isRichText, isBold, isItalic);

    // The largest integer size that fits.
    float FitFontSize(float width, float height)
    {
        if (maxFontSize <= 0) return fontSize;
        float low = MathF.Max(1, minFontSize), high = MathF.Max(low, maxFontSize);
        if (text.Length == 0 || Fits(high)) return high;
        while (high - low > 1)
        {
            float half = MathF.Floor((low + high) / 2);
            if (Fits(half)) low = half;
            else high = half;
        }
        return low;

        bool Fits(float em)
        {
            UpdateLayout(measuring, em, width);
            return measuring.Width * em <= width + 0.01f && measuring.Height * em <= height + 0.01f;
        }
    }

    float IMeasurable.GetPreferredSize(int axis)
    {
        if (Font is null) return 0;
        float em = maxFontSize > 0 ? maxFontSize : fontSize, width = Node.Rect!.Size.X;
        var inputs = (text, font, em, lineSpacing, isBold, isItalic, isRichText, wraps, axis == 0 ? MaxWidth : width);
        ref float cached = ref preferredSizes[axis];
        if (inputs.Equals(measuredFor[axis])) return cached;
        measuredFor[axis] = inputs;
        UpdateLayout(measuring, em, axis == 0 ? MaxWidth : width);
        return cached = MathF.Ceiling((axis == 0 ? measuring.Width : measuring.Height) * em);
    }
    readonly float[] preferredSizes = new float[2];
    readonly (string, Font?, float, float, bool, bool, bool, bool, float)[] measuredFor = new (string, Font?, float, float, bool, bool, bool, bool, float)[2];

    private protected override void BuildMesh(Mesh mesh, Rect area)
    {
        if (text.Length == 0 || Font is null) return;
        float em = FitFontSize(area.Width, area.Height);
        UpdateLayout(layout, em, area.Width);
        int column = (int)alignment % 3, row = (int)alignment / 3;
        float left = area.X / em + (area.Width / em - layout.Width) * column / 2;
        float top = (area.Y + area.Height) / em - (area.Height / em - layout.Height) * row / 2;
        glyphBatch.Clear();
        WorldText.WriteGlyphs(glyphBatch, layout, new(left, top), em, column, new(1, 1, 1), Matrix4x4.Identity);

        int count = glyphBatch.VertexCount;
        mesh.Positions = new Vector3[count];
        mesh.Colors = new Color32[count];
        var uv = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            ref var vertex = ref glyphBatch.Vertices[i];
            (mesh.Positions[i], mesh.Colors[i], uv[i]) = (vertex.Position, vertex.Color, vertex.Uv);
        }
        mesh.SetUv(0, uv);
        mesh.Indices = new int[glyphBatch.IndexCount];
        for (int i = 0; i < mesh.Indices.Length; i++) mesh.Indices[i] = glyphBatch.Indices[i];
    }
}
