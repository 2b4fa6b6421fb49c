// What the machine says about languages and money.
using Vorel.Localization.Locales;

namespace Vorel.Localization.Interop;

public interface IInterop
{
    Locale? CurrentLocale { get; }
    string? FormatCurrency(Locale locale, decimal value);
}

public class DesktopInterop : IInterop
{
    // Withdrawn codes that some systems still report.
    static readonly (string old, string current)[] s_languageCodeSubstitutions = [("in-", "id-"), ("iw-", "he-"), ("ji-", "yi-")];

    /// <summary>Every report asks for it.</summary>
    public virtual Locale? CurrentLocale
    {
        get
        {
            if (known.id != Host.Language) known = (Host.Language, ParseLocaleID(Host.Language));
            return known.locale;
        }
    }
    (string? id, Locale? locale) known;

    public static Locale? ParseLocaleID(string? id)
    {
        if (string.IsNullOrEmpty(id)) return null;
        foreach (var (old, current) in s_languageCodeSubstitutions)
            if (id.StartsWith(old, StringComparison.Ordinal)) return Locale.Parse(id.Replace(old, current));
        return Locale.Parse(id);
    }

    public string? FormatCurrency(Locale locale, decimal value)
    {
        ArgumentNullException.ThrowIfNull(locale);
        return string.IsNullOrEmpty(locale.ID) ? null : string.Format(CultureInfo.GetCultureInfo(locale.ID), "{0:C}", value);
    }
}

/// <summary>Authoring tools show English.</summary>
public class EditorInterop : DesktopInterop
{
    static readonly Locale? s_cachedLocale = Locale.Parse("en");
    public override Locale? CurrentLocale => s_cachedLocale;
}
