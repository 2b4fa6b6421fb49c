using SkiaSharp;

namespace Engine;

/// <summary>All glyphs in use, as a distance field: sharp at every size. One texture serves all fonts.</summary>
static class GlyphAtlas
{
    internal const int PixelsPerEm = 48, Spread = 8;  // Spread: up to how many pixels from an edge the distance is stored
    const int MaxSize = 4096;

    internal readonly record struct Glyph(int X, int Y, int Width, int Height, float Left, float Top)   // in pixels; Left, Top: corner, from the baseline's origin
    {
        internal bool IsEmpty => Width == 0;
    }

    static readonly Dictionary<(int face, ushort glyph), Glyph> glyphs = [];
    static byte[] data = new byte[1024 * 1024];
    static int size = 1024, x, y, rowHeight;

    internal static Texture Texture { get; private set; } = new(size, size, data) { Name = "Glyphs" };
    internal static int Size => size;

    internal static Glyph GetGlyph(FontFace face, ushort id)
    {
        if (glyphs.TryGetValue((face.Id, id), out var it)) return it;
        return glyphs[(face.Id, id)] = Rasterize(face, id);
    }

    static Glyph Rasterize(FontFace face, ushort id)
    {
        using var outline = face.Outline(id);
        if (outline == null || outline.IsEmpty) return default;
        using var simple = outline.Simplify();
        var path = simple ?? outline;
        var box = path.TightBounds;
        int left = (int)MathF.Floor(box.Left) - Spread, top = (int)MathF.Floor(box.Top) - Spread;
        int w = (int)MathF.Ceiling(box.Right) + Spread - left, h = (int)MathF.Ceiling(box.Bottom) + Spread - top;
        if (w <= 0 || h <= 0 || w > size || h > size) return default;
        if (x + w > size) (x, y, rowHeight) = (0, y + rowHeight + 1, 0);
        if (y + h > size)
        {
            if (size < MaxSize) Grow();
            else Clear();
        }
        DistanceField.Draw(path, left, top, w, h, data, y * size + x, size);
        var it = new Glyph(x, y, w, h, left, -top);
        x += w + 1;
        rowHeight = Math.Max(rowHeight, h);
        Texture.MarkDirty();
        return it;
    }

    // Grows to the right and up, so that all positions stay valid.
    static void Grow()
    {
        byte[] bigger = new byte[size * size * 4];
        for (int i = 0; i < size; i++) Array.Copy(data, i * size, bigger, i * size * 2, size);
        size *= 2;
        data = bigger;
        Texture.SetCoverage(size, data);
    }

    static void Clear()
    {
        glyphs.Clear();
        Array.Clear(data);
        x = y = rowHeight = 0;
    }
}

/// <summary>Distances to an outline: 128 on the edge, more inside.</summary>
static class DistanceField
{
    static readonly List<(Vector2 a, Vector2 b)> lines = [];

    internal static void Draw(SKPath path, int left, int top, int w, int h, byte[] target, int at, int stride)
    {
        Flatten(path, new(left, top));
        const float spread = GlyphAtlas.Spread;
        float[] squaredDistances = new float[w * h];
        Array.Fill(squaredDistances, spread * spread);
        foreach (var (a, b) in lines)
        {
            int x0 = Math.Max(0, (int)(MathF.Min(a.X, b.X) - spread)), x1 = Math.Min(w - 1, (int)(MathF.Max(a.X, b.X) + spread));
            int y0 = Math.Max(0, (int)(MathF.Min(a.Y, b.Y) - spread)), y1 = Math.Min(h - 1, (int)(MathF.Max(a.Y, b.Y) + spread));
            // Floats, not vectors: in precompiled code each vector operation would be a call, and a new screen would wait for its glyphs.
            float dx = b.X - a.X, dy = b.Y - a.Y, squaredLength = dx * dx + dy * dy;
            if (squaredLength < 1e-9f) squaredLength = 1e-9f;
            for (int y = y0; y <= y1; y++)
            {
                float py = y + 0.5f - a.Y;
                for (int x = x0, i = y * w + x0; x <= x1; x++, i++)
                {
                    float px = x + 0.5f - a.X, t = (px * dx + py * dy) / squaredLength;
                    t = t < 0 ? 0 : t > 1 ? 1 : t;
                    float ex = px - dx * t, ey = py - dy * t, squaredDistance = ex * ex + ey * ey;
                    if (squaredDistance < squaredDistances[i]) squaredDistances[i] = squaredDistance;
                }
            }
        }
        int[] windings = new int[w + 1];
        for (int y = 0; y < h; y++)
        {
            Array.Clear(windings);
            float scanY = y + 0.5f;
            foreach (var (a, b) in lines)
            {
                if (a.Y <= scanY == b.Y <= scanY) continue;
                float crossing = a.X + (b.X - a.X) * (scanY - a.Y) / (b.Y - a.Y);
                windings[Math.Clamp((int)MathF.Ceiling(crossing - 0.5f), 0, w)] += a.Y < b.Y ? 1 : -1;
            }
            int winding = 0;
            for (int x = 0; x < w; x++)
            {
                winding += windings[x];
                float d = MathF.Sqrt(squaredDistances[y * w + x]) / spread * 127;
                // rows go up in the texture, down in the outline
                target[at + (h - 1 - y) * stride + x] = (byte)MathF.Round(winding != 0 ? 128 + d : 128 - d);
            }
        }
    }

    static void Flatten(SKPath path, Vector2 corner)
    {
        lines.Clear();
        using var iterator = path.CreateRawIterator();
        Span<SKPoint> p = stackalloc SKPoint[4];
        Vector2 start = default, current = default;
        for (;;)
        {
            var verb = iterator.Next(p);
            switch (verb)
            {
                case SKPathVerb.Done: return;
                case SKPathVerb.Move: start = current = V(p[0]); break;
                case SKPathVerb.Line: To(V(p[1])); break;
                case SKPathVerb.Close: To(start); break;
                case SKPathVerb.Quad or SKPathVerb.Conic:
                    Vector2 a = V(p[0]), b = V(p[1]), c = V(p[2]);
                    for (int i = 1; i <= 6; i++) { float t = i / 6f, u = 1 - t; To(a * u * u + b * 2 * u * t + c * t * t); }
                    break;
                case SKPathVerb.Cubic:
                    Vector2 d = V(p[0]), e = V(p[1]), f = V(p[2]), g = V(p[3]);
                    for (int i = 1; i <= 8; i++) { float t = i / 8f, u = 1 - t; To(d * u * u * u + e * 3 * u * u * t + f * 3 * u * t * t + g * t * t * t); }
                    break;
            }
        }
        Vector2 V(SKPoint q) => new Vector2(q.X, q.Y) - corner;
        void To(Vector2 next)
        {
            if (!next.Equals(current)) lines.Add((current, next));
            current = next;
        }
    }
}
