using Vorel.Localization.Locales;

namespace Vorel.Localization.Assets;

/// <summary>A font that replaces others in some languages.</summary>
[Record]
public class LocalizedFont : IStored
{
    [Stored] public string? _name;
    [Stored] public Font? _font;
    [Stored] public Vector3 _offset;
    [Stored] public float _scale = 1;
    [Stored] public List<Locale> _locales = [];
    [Stored] public List<Font>? _replacedFonts;                                           // null or empty: all

    public LocalizedFont() { }

    public LocalizedFont(Font? font, params Locale[] locales)
    {
        if (font == null) throw new ArgumentNullException(nameof(font));
        _font = font;
        _locales.AddRange(locales);
    }

    public string? Name => _name;
    public Font? Font { get => _font; set => _font = value; }
    public Vector3 Offset { get => _offset; set => _offset = value; }                     // from the label's original position
    public float Scale { get => _scale; set => _scale = value; }                          // of the glyphs
    public IReadOnlyList<Locale> Locales => _locales;
    public IReadOnlyList<Font>? ReplacedFonts => _replacedFonts;

    /// <summary>"hi: * → Some Font"</summary>
    public string GetName()
    {
        string locales = string.Join(", ", _locales.Where(static it => !string.IsNullOrEmpty(it?.ID)).Select(static it => it.ID));
        string replaced = string.Join(", ", (_replacedFonts ?? []).Where(static it => it != null).Select(static it => it.Name));
        return (locales.Length > 0 ? locales + ": " : "") + (replaced.Length > 0 ? replaced : "*") + " " + (_font == null ? "" : "→ " + _font.Name);
    }

    void IStored.BeforeStore()
    {
        foreach (var locale in _locales) locale?.UpdateId();
        _name = GetName();
        if (_scale == 0) _scale = 1;
    }

    void IStored.AfterLoad() { }
}

public class Localized<T>
{
    readonly Dictionary<string, T> _content = new(StringComparer.OrdinalIgnoreCase);

    public T? this[Locale key] { get => GetValue(_content, key); set => SetValue(_content, key, value!); }

    public static T? GetValue(IDictionary<string, T> content, Locale locale)
    {
        ArgumentNullException.ThrowIfNull(content);
        ArgumentNullException.ThrowIfNull(locale);
        return content.TryGetValue(locale.ID, out var value) ? value : default;
    }

    public static void SetValue(IDictionary<string, T> content, Locale locale, T value)
    {
        ArgumentNullException.ThrowIfNull(content);
        ArgumentNullException.ThrowIfNull(locale);
        content[locale.ID] = value;
    }
}
