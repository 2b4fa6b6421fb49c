using Engine.Canvases;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;

namespace Vorel.UI;

public enum FontStyle { Normal, Bold, Italic, BoldAndItalic }

/// <summary>A localized label in the font of the player's language.</summary>
public class VUIText : Label
{
    public const string Space = " ";
    static readonly string[] s_cjkLanguageCodes = ["zh", "ja", "ko"], s_languagesThatDontUseSpaces = ["zh", "zh-Hant"];
    static readonly string s_zeroWidthSpace = "\u200B";

    [Stored] public string _localizationKey = "";
    [Stored] public bool _isUppercase;
    FontStyle _fontStyle;
    string _defaultValue = "";
    Font? _previousFont;
    bool _requiresReformating, hasDefaults;

    static ILocalizationService? Service => CoreServices.Get<ILocalizationService>();

    public string LocalizationKey { get => _localizationKey; set => SetLocalizationKey(value); }
    public bool IsLocalized => !string.IsNullOrEmpty(_localizationKey);
    public string Value { get => GetValue(); set => SetValue(value); }
    public FontStyle FontStyle { get => GetStyle(); set => SetStyle(value); }

    protected override void OnCreated() => StoreDefaults();

    // Also called by the setters, because texts may be set before OnCreated.
    void StoreDefaults()
    {
        if (hasDefaults) return;
        hasDefaults = true;
        (_fontStyle, _defaultValue) = (GetStyle(), Text);
    }

    protected override void OnEnabled()
    {
        if (IsLocalized && Service is { } service) service.LocaleUpdated += OnLocaleUpdated;
        UpdateLocalization();
    }

    protected override void OnDisabled() => Unsubscribe();
    protected override void OnDestroyed() => Unsubscribe();

    void Unsubscribe() { if (Service is { } service) service.LocaleUpdated -= OnLocaleUpdated; }

    public void SetLocalizationKey(string? key)
    {
        StoreDefaults();
        _localizationKey = key ?? "";
        Unsubscribe();
        if (IsLocalized && IsLive && Service is { } service) service.LocaleUpdated += OnLocaleUpdated;
        UpdateLocalization();
    }

    public string GetValue() => Text;

    public void SetValue(string? value)
    {
        StoreDefaults();
        value ??= "";
        if (value != "")
        {
            if (_isUppercase) value = value.ToUpperInvariant();
            if (Service?.Locale is { } locale && s_languagesThatDontUseSpaces.Contains(locale.ID))
            {
                value = value.Replace(s_zeroWidthSpace, "");
                _requiresReformating = true;
            }
            else value = value.Replace(s_zeroWidthSpace, Space);
        }
        if (value != Text) Text = value;
    }

    public FontStyle GetStyle() => (FontStyle)((IsBold ? 1 : 0) + (IsItalic ? 2 : 0));

    public void SetStyle(FontStyle style)
    {
        StoreDefaults();
        if (style == GetStyle()) return;
        _fontStyle = style;
        Apply(style);
    }

    void Apply(FontStyle style) =>
        (IsBold, IsItalic) = (style is FontStyle.Bold or FontStyle.BoldAndItalic, style is FontStyle.Italic or FontStyle.BoldAndItalic);

    public static string? GetLocalizedText(string key, string? defaultValue) => Service is { } service ? service.GetText(key, defaultValue) : defaultValue;

    public void UpdateLocalization()
    {
        StoreDefaults();
        if (IsLocalized && GetLocalizedText(_localizationKey, null) is { Length: > 0 } text) SetValue(text == _localizationKey ? _defaultValue : text);
        if (Service is not { } service) return;

        Apply(s_cjkLanguageCodes.Contains(service.Locale?.Language.GetTag() ?? "") ? FontStyle.Normal : _fontStyle);
        if (_previousFont != null && _previousFont != Font) Font = _previousFont;
        if (service.Locale is not { } locale || service.GetFont(locale, Font)?.Font is not { } font || font == Font) return;
        _previousFont = Font;
        Font = font;
    }

    public void OnLocaleUpdated(Locale locale) => UpdateLocalization();

    public static void SafeInvoke<T>(Action<T>? action, T value) => action?.Invoke(value);

    protected override void OnLateFrame()
    {
        if (!_requiresReformating) return;
        _requiresReformating = false;
        TextLineBreakFormatter.FormatText(this);
    }
}

/// <summary>A text bent along a circle.</summary>
public class VUICurvedText : VUIText
{
    const float FullTurn = 6.2831855f;

    [Stored] public float radius = 0.5f, wrapAngle = 360, scaleFactor = 100;
    float _radius = -1, _scaleFactor = -1, _circumference = -1;

    public float Circumference
    {
        get
        {
            if (radius != _radius || scaleFactor != _scaleFactor)
            {
                (_radius, _scaleFactor) = (radius, scaleFactor);
                _circumference = FullTurn * radius * scaleFactor;
                MarkDirty();
            }
            return _circumference;
        }
    }

    protected override void OnFrame() => Node.Rect!.SetSize(0, Circumference * wrapAngle / 360);

    protected override void OnMeshBuilt(Mesh mesh)
    {
        float r = radius * scaleFactor;
        if (r == 0) return;
        for (int i = 0; i < mesh.Positions.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(mesh.Positions[i].X / r);
            mesh.Positions[i] = new((mesh.Positions[i].Y + r) * sin, (mesh.Positions[i].Y + r) * cos - r, 0);
        }
    }
}
