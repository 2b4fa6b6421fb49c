using Vorel.Core;
using Vorel.Initialization;
using Vorel.Localization.Assets;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;

namespace Vorel.Localization.Initialization;

public class LocalizationSettings : ModuleSettings
{
    [Stored] public LocalizedFont[] _fonts = [];
    public IList<LocalizedFont> Fonts => _fonts;
}

public class LocalizationInitializer : ModuleInitializer<LocalizationSettings>
{
    const string HindiFont = "Fonts/hi/Kruti Dev 010 Regular (Shift-0xD000)";
    static readonly Language hindi = new(LanguageCodes.ISO6391.Alpha2.HI);

    public override void InitializeModule()
    {
        CoreServices.Set<ILocalizationService>(new LocalizationService(Instantiate(Settings?.Fonts)));
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<ILocalizationService>() is not null;

    /// <summary>Adds the font with the glyphs for Hindi, if the build has it. Without it, all texts still load.</summary>
    public static List<LocalizedFont> Instantiate(IList<LocalizedFont>? fonts)
    {
        List<LocalizedFont> all = [.. fonts ?? []];
        if (!ContainsFontForLanguage(all, hindi) && Resources.Load<Font>(HindiFont) is { } font)
            all.Add(new LocalizedFont(font, new Locale(hindi, default, default)));
        return all;
    }

    public static bool ContainsFontForLanguage(IList<LocalizedFont> fonts, Language language)
    {
        ArgumentNullException.ThrowIfNull(fonts);
        return fonts.Any(font => font is not null && font.Locales.Any(locale => locale is not null && locale.Language.Equals(language)));
    }
}
