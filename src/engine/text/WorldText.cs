namespace Engine;

public enum Anchor { TopLeft, Top, TopRight, Left, Middle, Right, BottomLeft, Bottom, BottomRight }

/// <summary>Words in the world, sharp at every size. They are laid out when their bounds or their picture are asked for.</summary>
public sealed class WorldText : Renderer
{
    const float Slant = 0.2f;
    readonly Setting setting = new();
    bool isStale = true;
    [Stored] string text = "";
    [Stored] Font? font;
    [Stored] float size = 1, fontSize = 13, wrapWidth;
    [Stored] bool hasTags, isBold;

    public string Text { get => text; set => Change(ref text, value ?? ""); }
    public Font Font { get => font.IfExists() ?? Engine.Font.Usual!; set => Change(ref font, value); }
    public float Size { get => size; set => Change(ref size, value); }
    public float FontSize { get => fontSize; set => Change(ref fontSize, value); }
    public Color Color { get; set; } = new(1, 1, 1);
    public Anchor Anchor { get; set; }
    public float WrapWidth { get => wrapWidth; set => Change(ref wrapWidth, value); }      // 0 = only at line breaks
    public bool HasTags { get => hasTags; set => Change(ref hasTags, value); }             // <b>, <i>, <color>, <size>: no width of their own
    public bool IsBold { get => isBold; set => Change(ref isBold, value); }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        isStale = true;
    }

    // World units for one em: a line is Size x FontSize x 0.1 high.
    float Em => size * fontSize * 0.1f / Font.LineHeight;

    Setting Set()
    {
        if (!isStale) return setting;
        isStale = false;
        float em = Em;
        setting.Set(text, Font, fontSize, wrapWidth > 0 && em > 0 ? wrapWidth / em : 0, 1, hasTags, isBold);
        return setting;
    }

    /// <summary>It may be seen soon: its letters are drawn now.</summary>
    internal void Spell()
    {
        if (text.Length == 0 || Font is null) return;
        foreach (var letter in Set().Letters) GlyphAtlas.Of(letter.Face, letter.Glyph);
    }

    // The left upper corner of the whole, in em.
    Vector2 Corner(Setting it)
    {
        int column = (int)Anchor % 3, row = (int)Anchor / 3;
        return new(-it.Width * column / 2, it.Height * row / 2);
    }

    private protected override Bounds Spread()
    {
        if (text.Length == 0 || Font is null) return new(Node.Position, default);
        var it = Set();
        var corner = Corner(it) * Em;
        float w = it.Width * Em, h = it.Height * Em;
        return Moved(new(new(corner.X + w / 2, corner.Y - h / 2, 0), new(w, h, 0)), Node.ToWorldMatrix);
    }

    internal override void Collect(DrawList list)
    {
        if (text.Length == 0 || Font is null) return;
        var box = Spread();
        var margin = box with { Size = box.Size * 1.2f + new Vector3(Em * 0.2f) };
        if (box.Size == default || !list.Sees(margin)) return;
        var material = SharedMaterial ?? Usual;
        material.Picture = GlyphAtlas.Picture;
        list.Add(this, null, 0, 0, material, Matrix4x4.Identity, box.Center);
    }

    internal override void Write(Soup soup, View view, int part)
    {
        var it = Set();
        if (SharedMaterial is not { } look || look.Number(outline) < 0.01f) Write(0);
        else
        {
            Write(Edges);
            Write(Faces);
        }

        void Write(float layer) => WriteLetters(soup, it, Corner(it), Em, (int)Anchor % 3, Color, Node.ToWorldMatrix, layer);
    }

    // Of a rimmed word first all edges are drawn, then all faces: no letter's edge lies over its neighbour. Their u tells the shader.
    const float Edges = 2, Faces = 4;
    static readonly Property outline = "_OutlineWidth";

    internal static void WriteLetters(Soup soup, Setting it, Vector2 corner, float em, int column, Color color, in Matrix4x4 place, float layer = 0)
    {
        float pixel = 1f / GlyphAtlas.Em;
        Color32 plain = color;
        Vector3 right = new Vector3(place.M11, place.M12, place.M13) * em, up = new Vector3(place.M21, place.M22, place.M23) * em, from = place.Translation;
        var normal = -new Vector3(place.M31, place.M32, place.M33);
        normal = normal.Unit();
        foreach (var (first, count, width, _) in it.Lines)
        {
            float shift = corner.X + (it.Width - width) * column / 2;
            for (int i = first; i < first + count; i++)
            {
                var letter = it.Letters[i];
                var glyph = GlyphAtlas.Of(letter.Face, letter.Glyph);
                if (glyph.IsEmpty) continue;
                float k = pixel * letter.Scale, lineAt = corner.Y - letter.Y;
                float left = shift + letter.X + glyph.Left * k, top = lineAt + glyph.Top * k, low = top - glyph.Height * k, wide = glyph.Width * k;
                float lean = letter.Slants ? Slant : 0, leanTop = (top - lineAt) * lean, leanLow = (low - lineAt) * lean;
                float size = GlyphAtlas.Size;
                float u0 = layer + glyph.X / size, u1 = layer + (glyph.X + glyph.Width) / size, v0 = glyph.Y / size, v1 = (glyph.Y + glyph.Height) / size;
                var c = letter.Color is { } own ? own with { A = (byte)(own.A * plain.A / 255) } : plain;
                soup.Quad(
                    new(from + right * (left + leanLow) + up * low, normal, c, new(u0, v0)),
                    new(from + right * (left + leanTop) + up * top, normal, c, new(u0, v1)),
                    new(from + right * (left + wide + leanTop) + up * top, normal, c, new(u1, v1)),
                    new(from + right * (left + wide + leanLow) + up * low, normal, c, new(u1, v0)));
            }
        }
    }

    private protected override Material Usual => Plain;
    internal static Material Plain => plain is { Exists: true } ? plain : plain = new(Shader.Find("text")!);
    static Material? plain;
}
