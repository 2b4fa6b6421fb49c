using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// <summary>One font file: shapes words and returns the outlines of its glyphs.</summary>
sealed class FontFace
{
    readonly HarfBuzzSharp.Font shaper;
    readonly SKFont painter;
    readonly int em;

    internal SKTypeface Typeface { get; }
    internal float Ascent { get; }                   // in em
    internal float Descent { get; }
    internal int Id { get; }
    static int lastId;

    FontFace(SKTypeface type, Blob blob, int index)
    {
        Typeface = type;
        using var face = new HarfBuzzSharp.Face(blob, index);
        em = Math.Max(face.UnitsPerEm, 1);
        shaper = new(face);
        shaper.SetScale(em, em);
        painter = new SKFont(type, GlyphAtlas.PixelsPerEm) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
        var metrics = painter.Metrics;
        Ascent = -metrics.Ascent / GlyphAtlas.PixelsPerEm;
        Descent = metrics.Descent / GlyphAtlas.PixelsPerEm;
        Id = ++lastId;
    }

    internal static unsafe FontFace? From(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        var type = SKTypeface.FromData(data);
        if (type == null) return null;
        nint memory = System.Runtime.InteropServices.Marshal.AllocHGlobal(file.Length);      // never freed, like the face itself
        System.Runtime.InteropServices.Marshal.Copy(file, 0, memory, file.Length);
        return new(type, new Blob(memory, file.Length, MemoryMode.ReadOnly), 0);
    }

    internal static FontFace? FromFile(string path)
    {
        var type = SKTypeface.FromFile(path);
        return type == null ? null : new(type, Blob.FromFile(path), 0);
    }

    internal bool HasGlyph(int letter) => painter.ContainsGlyph(letter);

    internal SKPath? Outline(ushort glyph) => painter.GetGlyphPath(glyph);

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
        var places = buffer.GetGlyphPositionSpan();
        float k = 1f / em;
        for (int i = 0; i < infos.Length; i++)
            into.Add(new((ushort)infos[i].Codepoint, places[i].XOffset * k, places[i].YOffset * k, places[i].XAdvance * k));
    }
}
