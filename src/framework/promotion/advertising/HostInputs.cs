using Vorel.Platforms.Distribution;

namespace Vorel.Advertising;

public enum StoreProductType { Consumable, NonConsumable, Subscription, ConsumableSubscription }

/// <summary>An item sold by a host program that has a store.</summary>
public sealed record StoreProduct(string Id, StoreProductType Type, decimal Price, decimal StandardizedPrice)
{
    public bool IsPurchased { get; set; }
    public bool IsStoreItemPurchased { get; set; }
}

/// <summary>Values that only the host program can know. This game sells nothing and does not look at other programs.</summary>
public static class HostInputs
{
    static HostInputs() => Statics.OnReset(Reset);

    public static Func<bool> IsPaidUser { get; set; } = () => false;
    public static Func<string> StoreCountryCode { get; set; } = () => StoreLocale.Current.CountryCode;

    /// <summary>Null if the host cannot tell.</summary>
    public static Func<IReadOnlyList<string>?> InstalledPackages { get; set; } = () => null;
    public static Func<IReadOnlyList<StoreProduct>> Products { get; set; } = () => [];

    /// <summary>Called for each purchase once its revenue has been reported.</summary>
    public static Action<StoreProduct>? PurchaseReported { get; set; }

    public static event Action<StoreProduct>? PurchaseSucceeded;
    public static event Action? ProductsUpdated;
    public static event Action<IReadOnlyList<StoreProduct>>? PurchasesRestored;
    public static event Action? StoreViewOpened;

    public static void OnPurchaseSucceeded(StoreProduct product) => PurchaseSucceeded?.Invoke(product);
    public static void OnProductsUpdated() => ProductsUpdated?.Invoke();
    public static void OnPurchasesRestored(IReadOnlyList<StoreProduct> products) => PurchasesRestored?.Invoke(products);
    public static void OnStoreViewOpened() => StoreViewOpened?.Invoke();

    static void Reset()
    {
        IsPaidUser = () => false;
        StoreCountryCode = () => StoreLocale.Current.CountryCode;
        InstalledPackages = () => null;
        Products = () => [];
        PurchaseReported = PurchaseSucceeded = null;
        ProductsUpdated = null;
        PurchasesRestored = null;
        StoreViewOpened = null;
    }
}

public static class AdStoreInfo
{
    public static bool IsPaidUser() => HostInputs.IsPaidUser();
}
