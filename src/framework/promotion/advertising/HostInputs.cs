using Vorel.Platforms.Distribution;

namespace Vorel.Advertising;

public enum StoreProductType { Consumable, NonConsumable, Subscription, ConsumableSubscription }

/// <summary>One thing that a host with a shop sells.</summary>
public sealed record StoreProduct(string Id, StoreProductType Type, decimal Price, decimal StandardizedPrice)
{
    public bool IsPurchased { get; set; }
    public bool IsStoreItemPurchased { get; set; }
}

/// <summary>What only the program around the network can know. This game sells nothing and looks at no other programs.</summary>
public static class HostInputs
{
    static HostInputs() => Statics.OnReset(Reset);

    public static Func<bool> IsPaidUser { get; set; } = () => false;
    public static Func<string> StoreCountryCode { get; set; } = () => StoreLocale.Current.CountryCode;

    /// <summary>None when the host cannot tell.</summary>
    public static Func<IReadOnlyList<string>?> InstalledPackages { get; set; } = () => null;
    public static Func<IReadOnlyList<StoreProduct>> Products { get; set; } = () => [];

    /// <summary>Told of each purchase once its revenue was reported.</summary>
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
