using SkiaSharp;

namespace Engine;

/// <summary>A typeface. Glyphs it lacks come from the other bundled fonts, then from the system's.</summary>
public sealed class Font : EngineObject
{
    readonly FontFace face;
    readonly Dictionary<string, Word> words = [];
    Font? bold;

    // Cached, since screens release fonts and load them again: each new face would leave its memory and its glyphs behind.
    static readonly Dictionary<string, FontFace> faces = [];

    internal Font(string file) => face = faces.TryGetValue(file, out var known) ? known
        : faces[file] = FontFace.From(File.ReadAllBytes(file)) ?? throw new InvalidDataException("not a font file");

    internal float Ascent => face.Ascent;
    internal float LineHeight => face.Ascent + face.Descent;

    /// <summary>The bundled font for running text.</summary>
    internal static Font? Default
    {
        get
        {
            if (defaultFont is { Exists: true }) return defaultFont;
            var all = Resources.LoadAll<Font>("Fonts");
            return defaultFont = Array.Find(all, it => it.Name.EndsWith("Regular", StringComparison.Ordinal)) ?? (all.Length > 0 ? all[0] : null);
        }
    }
    static Font? defaultFont;
    static readonly Dictionary<int, FontFace?> fallbacks = [];
    static List<string>? systemFiles;

    static Font() => Statics.OnReset(() => defaultFont = null);

    internal Font Bold => bold ??= Name.EndsWith("Regular", StringComparison.Ordinal) ? Resources.Load<Font>("Fonts/" + Name[..^7] + "Bold") ?? this : this;

    internal readonly record struct WordGlyph(FontFace Face, ushort Glyph, float X, float Y);        // in em, from the start of the word
    internal sealed record Word(WordGlyph[] Glyphs, float Width, bool IsRightToLeft);

    static readonly List<FontFace.ShapedGlyph> shaped = [];
    static readonly List<WordGlyph> glyphs = [];

    /// <summary>Returns the glyphs of a word, which is shaped only once.</summary>
    internal Word ShapeWord(ReadOnlySpan<char> text)
    {
        var lookup = words.GetAlternateLookup<ReadOnlySpan<char>>();
        if (lookup.TryGetValue(text, out var known)) return known;
        if (words.Count > 4000) words.Clear();

        glyphs.Clear();
        float width = 0;
        bool isRightToLeft = false;
        for (int i = 0; i < text.Length;)
        {
            int start = i;
            FontFace? currentFace = null;
            while (i < text.Length)
            {
                bool isSurrogatePair = char.IsHighSurrogate(text[i]) && i + 1 < text.Length;
                int codePoint = isSurrogatePair ? char.ConvertToUtf32(text[i], text[i + 1]) : text[i];
                bool joins = char.GetUnicodeCategory(text[i]) is System.Globalization.UnicodeCategory.NonSpacingMark
                    or System.Globalization.UnicodeCategory.Format;
                var next = currentFace != null && (joins || currentFace.HasGlyph(codePoint)) ? currentFace : FaceFor(codePoint);
                if (currentFace != null && next != currentFace) break;
                currentFace = next;
                i += isSurrogatePair ? 2 : 1;
            }
            shaped.Clear();
            currentFace!.Shape(text[start..i], shaped, out bool reversed);
            isRightToLeft |= reversed;
            bool isWide = text[i - 1] >= '\u2E80';              // East Asian characters are square, even if no font has them
            foreach (var piece in shaped)
            {
                glyphs.Add(new(currentFace, piece.Glyph, width + piece.X, piece.Y));
                width += isWide && piece.Glyph == 0 ? 1 : piece.Advance;
            }
        }
        return words[text.ToString()] = new([.. glyphs], width, isRightToLeft);
    }

    internal FontFace FaceFor(int codePoint)
    {
        if (codePoint < 32 || face.HasGlyph(codePoint)) return face;
        if (!fallbacks.TryGetValue(codePoint, out var other)) fallbacks[codePoint] = other = FindFallback(codePoint);
        return other ?? face;
    }

    FontFace? FindFallback(int codePoint)
    {
        foreach (var font in Resources.LoadAll<Font>("Fonts")) if (font.face.HasGlyph(codePoint)) return font.face;
        foreach (var known in fallbacks.Values) if (known != null && known.HasGlyph(codePoint)) return known;
        systemFiles ??= SystemFiles();
        foreach (string file in systemFiles)
        {
            try
            {
                using var typeface = SKTypeface.FromFile(file);
                if (typeface == null) continue;
                using var probe = new SKFont(typeface);
                if (probe.ContainsGlyph(codePoint)) return FontFace.FromFile(file);
            }
            catch (Exception error) when (FileErrors.Is(error)) { }
        }
        return null;
    }

    static List<string> SystemFiles()
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        string[] folders = OperatingSystem.IsWindows() ? [Environment.GetFolderPath(Environment.SpecialFolder.Fonts)]
            : OperatingSystem.IsMacOS() ? ["/System/Library/Fonts", "/Library/Fonts", Path.Combine(home, "Library/Fonts")]
            : ["/usr/share/fonts", "/usr/local/share/fonts", Path.Combine(home, ".local/share/fonts"), Path.Combine(home, ".fonts")];
        var found = new List<string>();
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        foreach (string folder in folders)
        {
            if (!Directory.Exists(folder)) continue;
            foreach (string file in Directory.EnumerateFiles(folder, "*", options))
                if (Path.GetExtension(file).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc") found.Add(file);
        }
        found.Sort(StringComparer.Ordinal);
        return found;
    }
}
