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
    WorldText? worldText;
    BoundedText? boundedText;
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
        boundedText = Node.Get<BoundedText>();
        originalSize = Node.Get<WorldText>()?.Scale ?? 0;
        originalMinSize = boundedText?.CharacterSizeMin ?? 0;
        UpdateFont();
    }

    LocalizedFont? Replacement => Service is { Locale: { } locale } service ? service.GetFont(locale, _initialFont) : null;

    public void UpdateFont()
    {
        if (worldText == null) worldText = Node.Get<WorldText>();
        if (worldText == null) return;
        _initialFont = worldText.Font;
        if (Service == null) return;

        Node.LocalScale = DefaultObjectScale;
        Node.LocalPosition = _originalPosition;
        var replacement = Replacement;
        if (replacement?.Font is { } font)
        {
            worldText.Font = font;
            if (font != _initialFont) Node.LocalPosition += replacement.Offset;
        }
        // relative to the original size, because the language can change many times
        float scale = replacement?.Font == null ? 1 : replacement.Scale;
        if (worldText.Font != _initialFont || worldText.Scale != originalSize) Resize(originalSize * scale, originalMinSize * scale);
    }

    void Resize(float size, float minSize)
    {
        worldText!.Scale = size;
        if (boundedText == null) return;
        boundedText.DefaultCharacterSize = size;
        boundedText.CharacterSizeMin = minSize;
        UpdateBoundedText(boundedText, worldText.Text);
    }

    /// <summary>Applies the scale of the language's font. A fitted label does not shrink below this size.</summary>
    public void SetCharacterSize(float characterSize)
    {
        Initialize();
        if (worldText == null || Replacement is not { } replacement) return;
        originalSize = originalMinSize = characterSize;
        Resize(replacement.Scale * characterSize, replacement.Scale * characterSize);
        Node.LocalScale = DefaultObjectScale;
    }

    public void ForceRefresh()
    {
        Initialize();
        if (worldText != null && _initialFont != null)
        {
            worldText.Font = _initialFont;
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
