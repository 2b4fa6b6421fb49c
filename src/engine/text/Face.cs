using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// <summary>One font file: shapes words and answers the outlines of its glyphs.</summary>
sealed class Face
{
    readonly HarfBuzzSharp.Font shaper;
    readonly SKFont painter;
    readonly int em;

    internal SKTypeface Type { get; }
    internal float Above { get; }                    // the base line, in em
    internal float Below { get; }
    internal int Number { get; }
    static int numbers;

    Face(SKTypeface type, Blob blob, int index)
    {
        Type = type;
        using var face = new HarfBuzzSharp.Face(blob, index);
        em = Math.Max(face.UnitsPerEm, 1);
        shaper = new(face);
        shaper.SetScale(em, em);
        painter = new SKFont(type, GlyphAtlas.Em) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
        var metrics = painter.Metrics;
        Above = -metrics.Ascent / GlyphAtlas.Em;
        Below = metrics.Descent / GlyphAtlas.Em;
        Number = ++numbers;
    }

    internal static unsafe Face? From(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        var type = SKTypeface.FromData(data);
        if (type == null) return null;
        nint memory = System.Runtime.InteropServices.Marshal.AllocHGlobal(file.Length);      // as long as the font, which is for ever
        System.Runtime.InteropServices.Marshal.Copy(file, 0, memory, file.Length);
        return new(type, new Blob(memory, file.Length, MemoryMode.ReadOnly), 0);
    }

    internal static Face? FromFile(string path)
    {
        var type = SKTypeface.FromFile(path);
        return type == null ? null : new(type, Blob.FromFile(path), 0);
    }

    internal bool Has(int letter) => painter.ContainsGlyph(letter);

    internal SKPath? Outline(ushort glyph) => painter.GetGlyphPath(glyph);

    internal readonly record struct Piece(ushort Glyph, float X, float Y, float Advance);

    /// <summary>Places in em.</summary>
    internal void Shape(ReadOnlySpan<char> text, List<Piece> into, out bool rightToLeft)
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
