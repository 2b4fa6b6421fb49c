namespace Engine.Canvases;

/// <summary>A text in its rectangle. Size is that of one em; with BestMax it becomes as large as fits, but not below BestMin.</summary>
public class Words : Graphic, IWishes
{
    const float Most = 1e5f;
    static readonly Soup letters = new();

    readonly Setting setting = new(), measure = new();
    [Stored] string text = "";
    [Stored] Font? font;
    [Stored] float size = 14, lineSpacing = 1, bestMin, bestMax;
    [Stored] bool isBold, isItalic, hasTags = true, wraps = true;
    [Stored] Anchor anchor = Anchor.TopLeft;

    public string Text { get => text; set => Set(ref text, value ?? ""); }
    public Font Font { get => font.IfExists() ?? Font.Usual!; set => Set(ref font, value); }
    public float Size { get => size; set => Set(ref size, value); }
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }
    public bool IsBold { get => isBold; set => Set(ref isBold, value); }
    public bool IsItalic { get => isItalic; set => Set(ref isItalic, value); }
    public bool HasTags { get => hasTags; set => Set(ref hasTags, value); }
    public bool Wraps { get => wraps; set => Set(ref wraps, value); }
    public Anchor Anchor { get => anchor; set => Set(ref anchor, value); }
    public float BestMin { get => bestMin; set => Set(ref bestMin, value); }
    public float BestMax { get => bestMax; set => Set(ref bestMax, value); }

    /// <summary>The size it is shown at.</summary>
    public float ShownSize
    {
        get
        {
            var area = Node.Rect!.Area;
            return Fitting(area.Width, area.Height);
        }
    }

    /// <summary>Where each line starts.</summary>
    public int[] Lines
    {
        get
        {
            Lay(setting, ShownSize, Node.Rect!.Area.Width);
            return [.. setting.Lines.Select(line => line.start)];
        }
    }

    private protected override Texture? Image => GlyphAtlas.Picture;
    private protected override Material Usual
    {
        get
        {
            var plain = WorldText.Plain;
            plain.Picture = GlyphAtlas.Picture;
            return plain;
        }
    }

    void Lay(Setting into, float em, float width) =>
        into.Set(text, Font, em, wraps && em > 0 ? MathF.Min(width, Most) / em : 0, lineSpacing, hasTags, isBold, isItalic);

    // The largest whole size that fits.
    float Fitting(float width, float height)
    {
        if (bestMax <= 0) return size;
        float low = MathF.Max(1, bestMin), high = MathF.Max(low, bestMax);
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
            Lay(measure, em, width);
            return measure.Width * em <= width + 0.01f && measure.Height * em <= height + 0.01f;
        }
    }

    float IWishes.Wish(int axis)
    {
        if (Font is null) return 0;
        float em = bestMax > 0 ? bestMax : size, width = Node.Rect!.Size.X;
        var wish = (text, font, em, lineSpacing, isBold, isItalic, hasTags, wraps, axis == 0 ? Most : width);
        ref float known = ref wishes[axis];
        if (wish.Equals(asked[axis])) return known;
        asked[axis] = wish;
        Lay(measure, em, axis == 0 ? Most : width);
        return known = MathF.Ceiling((axis == 0 ? measure.Width : measure.Height) * em);
    }
    readonly float[] wishes = new float[2];
    readonly (string, Font?, float, float, bool, bool, bool, bool, float)[] asked = new (string, Font?, float, float, bool, bool, bool, bool, float)[2];

    private protected override void Fill(Mesh mesh, Area area)
    {
        if (text.Length == 0 || Font is null) return;
        float em = Fitting(area.Width, area.Height);
        Lay(setting, em, area.Width);
        int column = (int)anchor % 3, row = (int)anchor / 3;
        float left = area.X / em + (area.Width / em - setting.Width) * column / 2;
        float top = (area.Y + area.Height) / em - (area.Height / em - setting.Height) * row / 2;
        letters.Clear();
        WorldText.WriteLetters(letters, setting, new(left, top), em, column, new(1, 1, 1), Matrix4x4.Identity);

        int count = letters.CornerCount;
        mesh.Points = new Vector3[count];
        mesh.Colors = new Color32[count];
        var uv = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            ref var corner = ref letters.Corners[i];
            (mesh.Points[i], mesh.Colors[i], uv[i]) = (corner.Point, corner.Color, corner.Uv);
        }
        mesh.SetUv(0, uv);
        mesh.Triangles = new int[letters.TriangleCount];
        for (int i = 0; i < mesh.Triangles.Length; i++) mesh.Triangles[i] = letters.Triangles[i];
    }
}
