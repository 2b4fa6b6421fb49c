using Vorel.Localization.Locales;
using static Vorel.Localization.Locales.LanguageCodes.ISO6391;

namespace Vorel.Localization.Processors;

/// <summary>Rewrites a text just before it is returned.</summary>
public interface ITextProcessor
{
    bool IsSupported(Locale locale);
    string Process(string value);
}

/// <summary>Turns the marks for possible line breaks into zero-width spaces, in languages with few or no spaces.</summary>
public class SegmentationProcessor : ITextProcessor
{
    static readonly string s_spaceControl = "\u2420";
    static readonly Language[] s_supportedLanguages = [new(Alpha2.JA), new(Alpha2.KO), new(Alpha2.TH), new(Alpha2.ZH)];
    static readonly string s_zeroWidthSpace = "\u200B";

    public bool IsSupported(Locale locale)
    {
        ArgumentNullException.ThrowIfNull(locale);
        foreach (var language in s_supportedLanguages)
            if (language.Equals(locale.Language)) return true;
        return false;
    }

    public string Process(string value) => string.IsNullOrEmpty(value) ? value : value.Replace(s_spaceControl, s_zeroWidthSpace);
}
