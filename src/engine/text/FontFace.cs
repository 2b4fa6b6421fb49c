using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// <summary>One font file: shapes words and returns the outlines of its glyphs.</summary>
sealed class FontFace
{
    readonly HarfBuzzSharp.Font shaper;
    readonly SKFont skFont;
    readonly int unitsPerEm;

    internal float Ascent { get; }                   // in em
    internal float Descent { get; }
    internal int Id { get; }
    static int lastId;

    FontFace(SKTypeface typeface, Blob blob)
    {
        using var face = new HarfBuzzSharp.Face(blob, 0);
        unitsPerEm = Math.Max(face.UnitsPerEm, 1);
        shaper = new(face);
        shaper.SetScale(unitsPerEm, unitsPerEm);
        skFont = new SKFont(typeface, GlyphAtlas.PixelsPerEm) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
        var metrics = skFont.Metrics;
        Ascent = -metrics.Ascent / GlyphAtlas.PixelsPerEm;
        Descent = metrics.Descent / GlyphAtlas.PixelsPerEm;
        Id = ++lastId;
    }

    internal static unsafe FontFace? From(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        var typeface = SKTypeface.FromData(data);
        if (typeface == null) return null;
        nint memory = System.Runtime.InteropServices.Marshal.AllocHGlobal(file.Length);      // never freed, like the face itself
        System.Runtime.InteropServices.Marshal.Copy(file, 0, memory, file.Length);
        return new(typeface, new Blob(memory, file.Length, MemoryMode.ReadOnly));
    }

    internal static FontFace? FromFile(string path)
    {
        var typeface = SKTypeface.FromFile(path);
        return typeface == null ? null : new(typeface, Blob.FromFile(path));
    }

    internal bool HasGlyph(int codePoint) => skFont.ContainsGlyph(codePoint);

    internal SKPath? Outline(ushort glyph) => skFont.GetGlyphPath(glyph);

    internal readonly record struct ShapedGlyph(ushort Glyph, float X, float Y, float Advance);

    /// <summary>Positions are in em.</summary>
    internal void Shape(ReadOnlySpan<char> text, List<ShapedGlyph> into, out bool rightToLeft)
    {
        using var buffer = new HarfBuzzSharp.Buffer();
        buffer.AddUtf16(text);
        buffer.GuessSegmentProperties();
        rightToLeft = buffer.Direction == Direction.RightToLeft;
        shaper.Shape(buffer);
        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        float k = 1f / unitsPerEm;
        for (int i = 0; i < infos.Length; i++)
            into.Add(new((ushort)infos[i].Codepoint, positions[i].XOffset * k, positions[i].YOffset * k, positions[i].XAdvance * k));
    }
}
