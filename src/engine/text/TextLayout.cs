using System.Globalization;

namespace Engine;

/// <summary>A text laid out in lines: every glyph with its position, in em from the top left corner.</summary>
sealed class TextLayout
{
    internal readonly record struct PositionedGlyph(FontFace Face, ushort Glyph, float X, float Y, float Scale, bool Italic, Color32? Color);
    readonly record struct Style(bool Bold, bool Italic, Color32? Color, float Scale);
    readonly record struct Token(Font.Word? Word, float Width, int Start, Style Style, bool IsBlank, bool CanBreakAfter);

    internal readonly List<PositionedGlyph> Glyphs = [];
    internal readonly List<(int firstGlyph, int count, float width, int start)> Lines = [];
    internal float Width { get; private set; }
    internal float Height => Lines.Count * lineHeight;
    float lineHeight;

    readonly List<Token> line = [];
    readonly Stack<Style> styles = new();
    Font font = null!;
    float wrapWidth, lineWidth;

    /// <summary>maxWidth: of a line, in em; 0 breaks only where the text does.</summary>
    internal void Update(string text, Font baseFont, float size, float maxWidth, float spacing, bool tags, bool bold = false, bool italic = false)
    {
        Glyphs.Clear();
        Lines.Clear();
        line.Clear();
        styles.Clear();
        font = baseFont;
        wrapWidth = maxWidth;
        lineWidth = Width = 0;
        lineHeight = baseFont.LineHeight * spacing;
        var style = new Style(bold, italic, null, 1);
        int lineStart = 0;
        for (int i = 0; i < text.Length;)
        {
            char c = text[i];
            if (tags && c == '<' && ParseTag(text, ref i, size, ref style)) continue;
            if (c is '\n' or '\r')
            {
                i += c == '\r' && i + 1 < text.Length && text[i + 1] == '\n' ? 2 : 1;
                EndLine(lineStart);
                lineStart = i;
                continue;
            }
            if (c == '\u200B') { i++; line.Add(new(null, 0, i, style, true, true)); continue; }
            int from = i;
            bool isBlank = IsBlank(c), isIdeograph = IsIdeograph(c);
            if (isBlank) while (i < text.Length && IsBlank(text[i])) i++;
            else if (isIdeograph) i++;
            else while (i < text.Length && !EndsWord(text[i]) && !(i > from && ((tags && text[i] == '<') || IsSlash(text[i - 1])))) i++;
            var word = (style.Bold ? font.Bold : font).ShapeWord(text.AsSpan(from, i - from));
            float width = word.Width * style.Scale;
            if (isIdeograph && line.Count > 0) line[^1] = line[^1] with { CanBreakAfter = true };
            else if (line.Count > 0 && c is ':' or ';' or '!' or '?' or '»') line[^1] = line[^1] with { CanBreakAfter = false };  // French puts a space here
            if (wrapWidth > 0 && !isBlank && lineWidth + width > wrapWidth * 1.00001f) BreakLine(ref lineStart, from);
            line.Add(new(word, width, from, style, isBlank,
                isIdeograph || (i > from + 1 && IsSlash(text[i - 1])) || (isBlank && (from == 0 || text[from - 1] != '«'))));
            lineWidth += width;
        }
        EndLine(lineStart);
    }

    static bool EndsWord(char c) => c is '\n' or '\r' or '\u200B' || IsBlank(c) || IsIdeograph(c);
    static bool IsBlank(char c) => c is ' ' or '\t' or '\u3000' || (c >= '\u2000' && c <= '\u200A' && c != '\u2007');
    static bool IsSlash(char c) => c is '/' or '\\';                 // long paths may break here
    static bool IsIdeograph(char c) =>
        c is >= '\u2E80' and <= '\u9FFF' or >= '\uAC00' and <= '\uD7AF' or >= '\uF900' and <= '\uFAFF' or >= '\uFF00' and <= '\uFFEF';

    // Breaks at the last place where the line may end; what follows moves to the next line.
    void BreakLine(ref int lineStart, int next)
    {
        int at = line.Count;
        while (at > 0 && !line[at - 1].CanBreakAfter) at--;
        if (at == 0) return;
        var rest = line.GetRange(at, line.Count - at);
        line.RemoveRange(at, line.Count - at);
        EndLine(lineStart);
        lineStart = rest.Count > 0 ? rest[0].Start : next;
        foreach (var token in rest)
        {
            line.Add(token);
            lineWidth += token.Width;
        }
    }

    void EndLine(int start)
    {
        int from = Glyphs.Count;
        int n = line.Count;
        while (n > 0 && line[n - 1].IsBlank) n--;    // trailing blanks have no width
        ReorderBidi(n);
        float x = 0, y = Lines.Count * lineHeight + font.Ascent;
        for (int i = 0; i < n; i++)
        {
            var (word, width, _, style, _, _) = line[i];
            if (word != null)
                foreach (var glyph in word.Glyphs)
                    Glyphs.Add(new(glyph.Face, glyph.Glyph, x + glyph.X * style.Scale, y - glyph.Y * style.Scale, style.Scale, style.Italic, style.Color));
            x += width;
        }
        Lines.Add((from, Glyphs.Count - from, x, start));
        Width = MathF.Max(Width, x);
        line.Clear();
        lineWidth = 0;
    }

    // Puts words in visual order: right-to-left scripts run the other way.
    void ReorderBidi(int n)
    {
        int first = 0;
        while (first < n && line[first].IsBlank) first++;
        bool isRightToLeft = first < n && line[first].Word!.IsRightToLeft;
        if (isRightToLeft) line.Reverse(0, n);
        for (int i = 0; i < n;)
        {
            if (line[i].IsBlank || line[i].Word!.IsRightToLeft == isRightToLeft) { i++; continue; }
            int end = i + 1;
            for (int k = end; k < n; k++)
            {
                if (line[k].IsBlank) continue;
                if (line[k].Word!.IsRightToLeft == isRightToLeft) break;
                end = k + 1;
            }
            line.Reverse(i, end - i);
            i = end;
        }
    }

    // Parses <b>, <i>, <color=#RRGGBB>, <size=20> and their end tags; anything else is plain text.
    bool ParseTag(string text, ref int i, float size, ref Style style)
    {
        int end = text.IndexOf('>', i);
        if (end < 0 || end - i > 40) return false;
        var tag = text.AsSpan(i + 1, end - i - 1);
        if (tag is "/b" or "/i" or "/color" or "/size") style = styles.Count > 0 ? styles.Pop() : style;
        else
        {
            var next = tag is "b" ? style with { Bold = true }
                : tag is "i" ? style with { Italic = true }
                : tag.StartsWith("color=") && ParseColor(tag[6..].Trim('"')) is { } color ? style with { Color = color }
                : tag.StartsWith("size=") && float.TryParse(tag[5..].Trim('"'), CultureInfo.InvariantCulture, out float points) && points > 0
                    ? style with { Scale = points / MathF.Max(size, 1e-6f) }
                : (Style?)null;
            if (next == null) return false;
            styles.Push(style);
            style = next.Value;
        }
        i = end + 1;
        return true;
    }

    static Color32? ParseColor(ReadOnlySpan<char> text)
    {
        switch (text)
        {
            case "white": return new(255, 255, 255);
            case "black": return new(0, 0, 0);
            case "red": return new(255, 0, 0);
            case "green": return new(0, 128, 0);
            case "blue": return new(0, 0, 255);
            case "yellow": return new(255, 235, 4);
            case "orange": return new(255, 165, 0);
        }
        if (text.Length is not (7 or 9) || text[0] != '#' || !uint.TryParse(text[1..], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint n))
            return null;
        if (text.Length == 7) n = n << 8 | 255;
        return new((byte)(n >> 24), (byte)(n >> 16), (byte)(n >> 8), (byte)n);
    }
}
