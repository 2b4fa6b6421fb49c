using Vorel.Core;
using Vorel.Localization.Assets;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;

namespace Vorel.UI.Components;

using Text;

/// <summary>Gives a label the font of the player's language, and its text anew, whenever the language changes.</summary>
public class LocalizedFontText : Component
{
    [Stored] public Vector3 DefaultObjectScale = Vector3.One;
    Vector3 _originalPosition;
    Font? _initialFont;
    WorldText? mesh;
    BoundedText? label;
    float originalSize, originalLeast;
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
        originalSize = Node.Get<WorldText>()?.Size ?? 0;
        originalLeast = label?.CharacterSizeMin ?? 0;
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
        // from the first size on: languages may change often
        float scale = replacement?.Font == null ? 1 : replacement.Scale;
        if (mesh.Font != _initialFont || mesh.Size != originalSize) Resize(originalSize * scale, originalLeast * scale);
    }

    void Resize(float size, float least)
    {
        mesh!.Size = size;
        if (label == null) return;
        label.DefaultCharacterSize = size;
        label.CharacterSizeMin = least;
        UpdateBoundedText(label, mesh.Text);
    }

    /// <summary>In the language's own scale; a fitted label does not shrink below it.</summary>
    public void SetCharacterSize(float characterSize)
    {
        Initialize();
        if (mesh == null || Replacement is not { } replacement) return;
        originalSize = originalLeast = characterSize;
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

    /// <summary>Fits a label again although its text is the same.</summary>
    public static void UpdateBoundedText(BoundedText boundedText, string text)
    {
        boundedText.UpdateText("");
        boundedText.UpdateText(text);
    }
}
