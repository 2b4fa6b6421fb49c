// What the operating system reports about language and currency.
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

    /// <summary>Cached, because every update of the telemetry's user properties reads it.</summary>
    public virtual Locale? CurrentLocale
    {
        get
        {
            if (cached.id != Host.Language) cached = (Host.Language, ParseLocaleID(Host.Language));
            return cached.locale;
        }
    }
    (string? id, Locale? locale) cached;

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

/// <summary>Editors always use English.</summary>
public class EditorInterop : DesktopInterop
{
    static readonly Locale? s_cachedLocale = Locale.Parse("en");
    public override Locale? CurrentLocale => s_cachedLocale;
}
