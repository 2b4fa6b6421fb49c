namespace Engine;

public enum Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

/// <summary>Text in the world, sharp at every size. It is laid out when its bounds are needed or it is drawn.</summary>
public sealed class WorldText : Renderer
{
    const float Slant = 0.2f;
    readonly TextLayout layout = new();
    bool isDirty = true;
    [Stored] string text = "";
    [Stored] Font? font;
    [Stored] float scale = 1, fontSize = 13;
    [Stored] bool isRichText;

    public string Text { get => text; set => Change(ref text, value ?? ""); }
    public Font Font { get => font.IfExists() ?? Engine.Font.Default!; set => Change(ref font, value); }
    public float Scale { get => scale; set => Change(ref scale, value); }
    public float FontSize { get => fontSize; set => Change(ref fontSize, value); }
    public Color Color { get; set; } = new(1, 1, 1);
    public Alignment Alignment { get; set; }
    public bool IsRichText { get => isRichText; set => Change(ref isRichText, value); }    // parses <b>, <i>, <color> and <size>

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isDirty = true;
    }

    // World units per em: a line is Scale x FontSize x 0.1 high.
    float Em => scale * fontSize * 0.1f / Font.LineHeight;

    TextLayout UpdateLayout()
    {
        if (!isDirty) return layout;
        isDirty = false;
        layout.Update(text, Font, fontSize, 0, 1, isRichText);
        return layout;
    }

    /// <summary>Draws the glyphs into the atlas now, for a text that may soon be seen.</summary>
    internal void PreloadGlyphs()
    {
        if (text.Length == 0 || Font is null) return;
        foreach (var glyph in UpdateLayout().Glyphs) GlyphAtlas.GetGlyph(glyph.Face, glyph.Glyph);
    }

    // The top left corner of the whole text, in em.
    Vector2 GetTopLeft(TextLayout it)
    {
        int column = (int)Alignment % 3, row = (int)Alignment / 3;
        return new(-it.Width * column / 2, it.Height * row / 2);
    }

    private protected override Bounds ComputeBounds()
    {
        if (text.Length == 0 || Font is null) return new(Node.Position, default);
        var it = UpdateLayout();
        var corner = GetTopLeft(it) * Em;
        float w = it.Width * Em, h = it.Height * Em;
        return TransformBounds(new(new(corner.X + w / 2, corner.Y - h / 2, 0), new(w, h, 0)), Node.ToWorldMatrix);
    }

    internal override void Collect(DrawList list)
    {
        if (text.Length == 0 || Font is null) return;
        var box = ComputeBounds();
        var paddedBox = box with { Size = box.Size * 1.2f + new Vector3(Em * 0.2f) };
        if (box.Size == default || !list.IsVisible(paddedBox)) return;
        var material = SharedMaterial ?? FallbackMaterial;
        material.Texture = GlyphAtlas.Texture;
        list.Add(this, null, 0, 0, material, Matrix4x4.Identity, box.Center);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        var it = UpdateLayout();
        if (SharedMaterial is not { } material || material.GetFloat(outline) < 0.01f) Write(0);
        else
        {
            Write(OutlineLayer);
            Write(FillLayer);
        }

        void Write(float layer) => WriteGlyphs(batch, it, GetTopLeft(it), Em, (int)Alignment % 3, Color, Node.ToWorldMatrix, layer);
    }

    // Of outlined text, all outlines are drawn first, then all fills: no outline covers a neighbor. The shader tells them apart by u.
    const float OutlineLayer = 2, FillLayer = 4;
    static readonly Property outline = "_OutlineWidth";

    internal static void WriteGlyphs(DynamicBatch batch, TextLayout it, Vector2 corner, float em, int column, Color color, in Matrix4x4 matrix, float layer = 0)
    {
        float pixel = 1f / GlyphAtlas.PixelsPerEm;
        Color32 baseColor = color;
        Vector3 right = new Vector3(matrix.M11, matrix.M12, matrix.M13) * em, up = new Vector3(matrix.M21, matrix.M22, matrix.M23) * em, from = matrix.Translation;
        var normal = -new Vector3(matrix.M31, matrix.M32, matrix.M33);
        normal = normal.Normalized();
        foreach (var (first, count, width, _) in it.Lines)
        {
            float shift = corner.X + (it.Width - width) * column / 2;
            for (int i = first; i < first + count; i++)
            {
                var letter = it.Glyphs[i];
                var glyph = GlyphAtlas.GetGlyph(letter.Face, letter.Glyph);
                if (glyph.IsEmpty) continue;
                float k = pixel * letter.Scale, baseline = corner.Y - letter.Y;
                float left = shift + letter.X + glyph.Left * k, top = baseline + glyph.Top * k, bottom = top - glyph.Height * k, wide = glyph.Width * k;
                float lean = letter.Italic ? Slant : 0, leanTop = (top - baseline) * lean, leanBottom = (bottom - baseline) * lean;
                float size = GlyphAtlas.Size;
                float u0 = layer + glyph.X / size, u1 = layer + (glyph.X + glyph.Width) / size, v0 = glyph.Y / size, v1 = (glyph.Y + glyph.Height) / size;
                var c = letter.Color is { } own ? own with { A = (byte)(own.A * baseColor.A / 255) } : baseColor;
                batch.AddQuad(
                    new(from + right * (left + leanBottom) + up * bottom, normal, c, new(u0, v0)),
                    new(from + right * (left + leanTop) + up * top, normal, c, new(u0, v1)),
                    new(from + right * (left + wide + leanTop) + up * top, normal, c, new(u1, v1)),
                    new(from + right * (left + wide + leanBottom) + up * bottom, normal, c, new(u1, v0)));
            }
        }
    }

    private protected override Material FallbackMaterial => TextMaterial;
    internal static Material TextMaterial => textMaterial is { Exists: true } ? textMaterial : textMaterial = new(Shader.Find("text")!);
    static Material? textMaterial;
}
