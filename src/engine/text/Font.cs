using SkiaSharp;

namespace Engine;

/// <summary>A typeface. A letter it lacks comes from the other shipped fonts, then from the system's.</summary>
public sealed class Font : EngineObject
{
    readonly Face face;
    readonly Dictionary<string, Word> words = [];
    Font? bold;

    // Screens let go of fonts and load them again. A face would leave its memory and its drawn letters behind each time.
    static readonly Dictionary<string, Face> faces = [];

    internal Font(string file) => face = faces.TryGetValue(file, out var known) ? known
        : faces[file] = Face.From(File.ReadAllBytes(file)) ?? throw new InvalidDataException("This file is no font");

    internal float Above => face.Above;
    internal float LineHeight => face.Above + face.Below;

    /// <summary>The shipped one that is meant for reading.</summary>
    internal static Font? Usual
    {
        get
        {
            if (usual is { Exists: true }) return usual;
            var all = Resources.LoadAll<Font>("Fonts");
            return usual = Array.Find(all, it => it.Name.EndsWith("Regular", StringComparison.Ordinal)) ?? (all.Length > 0 ? all[0] : null);
        }
    }
    static Font? usual;
    static readonly Dictionary<int, Face?> strangers = [];
    static List<string>? systemFiles;

    static Font() => Statics.OnReset(() => usual = null);

    internal Font Bold => bold ??= Name.EndsWith("Regular", StringComparison.Ordinal) ? Resources.Load<Font>("Fonts/" + Name[..^7] + "Bold") ?? this : this;

    internal readonly record struct Letter(Face Face, ushort Glyph, float X, float Y);               // in em, from the word's beginning
    internal sealed record Word(Letter[] Letters, float Width, bool IsRightToLeft);

    static readonly List<Face.Piece> pieces = [];
    static readonly List<Letter> letters = [];

    /// <summary>A word's letters, shaped once.</summary>
    internal Word Shaped(ReadOnlySpan<char> text)
    {
        var look = words.GetAlternateLookup<ReadOnlySpan<char>>();
        if (look.TryGetValue(text, out var known)) return known;
        if (words.Count > 4000) words.Clear();

        letters.Clear();
        float width = 0;
        bool fromRight = false;
        for (int i = 0; i < text.Length;)
        {
            int start = i;
            Face? now = null;
            while (i < text.Length)
            {
                bool pair = char.IsHighSurrogate(text[i]) && i + 1 < text.Length;
                int letter = pair ? char.ConvertToUtf32(text[i], text[i + 1]) : text[i];
                bool joins = char.GetUnicodeCategory(text[i]) is System.Globalization.UnicodeCategory.NonSpacingMark
                    or System.Globalization.UnicodeCategory.Format;
                var next = now != null && (joins || now.Has(letter)) ? now : FaceFor(letter);
                if (now != null && next != now) break;
                now = next;
                i += pair ? 2 : 1;
            }
            pieces.Clear();
            now!.Shape(text[start..i], pieces, out bool reversed);
            fromRight |= reversed;
            bool isWide = text[i - 1] >= '\u2E80';              // East Asian letters are square, also where no font has them
            foreach (var piece in pieces)
            {
                letters.Add(new(now, piece.Glyph, width + piece.X, piece.Y));
                width += isWide && piece.Glyph == 0 ? 1 : piece.Advance;
            }
        }
        return words[text.ToString()] = new([.. letters], width, fromRight);
    }

    internal Face FaceFor(int letter)
    {
        if (letter < 32 || face.Has(letter)) return face;
        if (!strangers.TryGetValue(letter, out var other)) strangers[letter] = other = Search(letter);
        return other ?? face;
    }

    Face? Search(int letter)
    {
        foreach (var font in Resources.LoadAll<Font>("Fonts")) if (font.face.Has(letter)) return font.face;
        foreach (var known in strangers.Values) if (known != null && known.Has(letter)) return known;
        systemFiles ??= SystemFiles();
        foreach (string file in systemFiles)
        {
            try
            {
                using var type = SKTypeface.FromFile(file);
                if (type == null) continue;
                using var probe = new SKFont(type);
                if (probe.ContainsGlyph(letter)) return Face.FromFile(file);
            }
            catch (Exception error) when (Refusals.Is(error)) { }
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
        var how = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        foreach (string folder in folders)
        {
            if (!Directory.Exists(folder)) continue;
            foreach (string file in Directory.EnumerateFiles(folder, "*", how))
                if (Path.GetExtension(file).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc") found.Add(file);
        }
        found.Sort(StringComparer.Ordinal);
        return found;
    }
}
