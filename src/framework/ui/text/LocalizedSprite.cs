using Vorel.Core;
using Vorel.Localization.IO;
using Vorel.Localization.Services;
using Vorel.Sprites;

namespace Vorel.UI.Components.Text;

/// <summary>Shows the sprite for the player's language. Its name consists of a base name and the language ID.</summary>
public class LocalizedSprite : Component
{
    [Stored] public VorelSprite? Sprite;
    [Stored] public string? _spriteBaseName, _fallbackLanguage;

    public string? SpriteBaseName => _spriteBaseName;

    protected override void OnCreated()
    {
        Sprite = Node.Get<VorelSprite>();
        Localize(null);
    }

    public void Localize(string? spriteName)
    {
        if (spriteName != null) _spriteBaseName = spriteName;
        if (Sprite == null || string.IsNullOrEmpty(_spriteBaseName)) return;

        string name = GetLocalizedName(_spriteBaseName, useOldLocale: true);
        if (Sprite.AtlasData is { } atlas && !atlas.Sprites.Contains(name))
        {
            name = GetLocalizedName(_spriteBaseName, useOldLocale: false);
            if (!atlas.Sprites.Contains(name) && !string.IsNullOrEmpty(_fallbackLanguage)) name = _spriteBaseName + _fallbackLanguage;
        }
        Sprite.SwitchSprite(name);
    }

    public static string GetLocalizedName(string spriteBaseName, bool useOldLocale) =>
        CoreServices.Get<ILocalizationService>()?.Locale is not { } locale ? spriteBaseName
            : spriteBaseName + (useOldLocale ? XmlContentProvider.GetVorelLocaleID(locale) : locale.ID);
}
