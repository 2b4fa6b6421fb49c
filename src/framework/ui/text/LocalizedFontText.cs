using Vorel.Core;
using Vorel.Localization.Assets;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;

namespace Vorel.UI.Components;

using Text;

/// <summary>Updates a label's font and text whenever the language changes.</summary>
public class LocalizedFontText : Component
{
    [Stored] public Vector3 DefaultObjectScale = Vector3.One;
    Vector3 _originalPosition;
    Font? _initialFont;
    WorldText? mesh;
    BoundedText? label;
    float originalSize, originalMinSize;
    bool _isInitialized;

    static ILocalizationService? Service => CoreServices.Get<ILocalizationService>();

    protected override void OnCreated()
    {
        Initialize();
        if (Service is { } service) service.LocaleUpdated += OnLocaleUpdated;
    }

    protected override void OnDestroyed()
    {
        if (Service is { } service) service.LocaleUpdated -= OnLocaleUpdated;
    }

    void OnLocaleUpdated(Locale locale) => ForceRefresh();

    public void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        _originalPosition = Node.LocalPosition;
        label = Node.Get<BoundedText>();
        originalSize = Node.Get<WorldText>()?.Scale ?? 0;
        originalMinSize = label?.CharacterSizeMin ?? 0;
        UpdateFont();
    }

    LocalizedFont? Replacement => Service is { Locale: { } locale } service ? service.GetFont(locale, _initialFont) : null;

    public void UpdateFont()
    {
        if (mesh == null) mesh = Node.Get<WorldText>();
        if (mesh == null) return;
        _initialFont = mesh.Font;
        if (Service == null) return;

        Node.LocalScale = DefaultObjectScale;
        Node.LocalPosition = _originalPosition;
        var replacement = Replacement;
        if (replacement?.Font is { } font)
        {
            mesh.Font = font;
            if (font != _initialFont) Node.LocalPosition += replacement.Offset;
        }
        // relative to the original size, because the language can change many times
        float scale = replacement?.Font == null ? 1 : replacement.Scale;
        if (mesh.Font != _initialFont || mesh.Scale != originalSize) Resize(originalSize * scale, originalMinSize * scale);
    }

    void Resize(float size, float min)
    {
        mesh!.Scale = size;
        if (label == null) return;
        label.DefaultCharacterSize = size;
        label.CharacterSizeMin = min;
        UpdateBoundedText(label, mesh.Text);
    }

    /// <summary>Applies the scale of the language's font. A fitted label does not shrink below this size.</summary>
    public void SetCharacterSize(float characterSize)
    {
        Initialize();
        if (mesh == null || Replacement is not { } replacement) return;
        originalSize = originalMinSize = characterSize;
        Resize(replacement.Scale * characterSize, replacement.Scale * characterSize);
        Node.LocalScale = DefaultObjectScale;
    }

    public void ForceRefresh()
    {
        Initialize();
        if (mesh != null && _initialFont != null)
        {
            mesh.Font = _initialFont;
            UpdateFont();
        }
        Refresh();
    }

    public void Refresh()
    {
        Initialize();
        Node.Get<LocalizedText>()?.RefreshText();
    }

    /// <summary>Refits a label even though its text is the same.</summary>
    public static void UpdateBoundedText(BoundedText boundedText, string text)
    {
        boundedText.UpdateText("");
        boundedText.UpdateText(text);
    }
}
