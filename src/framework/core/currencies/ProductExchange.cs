using Vorel.Configurations;
using Vorel.VirtualCurrencies.Configurations;

namespace Vorel.VirtualCurrencies;

/// <summary>Looks up what a product is worth.</summary>
public static class ProductExchange
{
    static ProductValuationConfiguration? s_productValuationConfiguration;

    static ProductExchange() => Statics.OnReset(() => s_productValuationConfiguration = null);

    public static ProductValuationConfiguration? ProductValuationConfiguration => s_productValuationConfiguration;

    public static void Initialize() => s_productValuationConfiguration = CreateDynamicConfiguration<ProductValuationConfiguration>(true);

    public static IFunds GetValue<T>(string? productID)
    {
        var funds = new Funds<T>();
        if (s_productValuationConfiguration is { Exists: true } && !string.IsNullOrEmpty(productID))
            funds.SetAmount(s_productValuationConfiguration.GetValue<T>(productID));
        return funds;
    }

    public static T CreateDynamicConfiguration<T>(bool loadImmediately) where T : DynamicConfiguration, new()
    {
        var configuration = DynamicConfiguration.Create<T>();
        if (loadImmediately) configuration.Load();
        return configuration;
    }
}
