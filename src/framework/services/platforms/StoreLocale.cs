namespace Vorel.Platforms.Distribution;

/// <summary>Country and currency of the store that the program came from. Set by stores that know them; unknown on desktops.</summary>
public sealed record StoreLocale(string CountryCode, string CurrencyCode)
{
    static readonly StoreLocale s_unknown = new("XX", "XXX");
    static StoreLocale s_current = s_unknown;

    static StoreLocale() => Statics.OnReset(() => (s_current, Changed) = (s_unknown, null));

    public static event Action<StoreLocale>? Changed;

    public static StoreLocale Current
    {
        get => s_current;
        set
        {
            ArgumentNullException.ThrowIfNull(value);
            s_current = value;
            Changed?.Invoke(value);
        }
    }
}
