namespace Vorel.VirtualCurrencies;

/// <summary>Balances in several currencies, one object for each.</summary>
public class FundsCollection
{
    readonly OrderedDictionary<Type, IFunds> _currencyFundsMap = [];

    public FundsCollection(params IFunds?[] funds) => SetFunds(funds);

    public IEnumerator<IFunds> GetEnumerator() => _currencyFundsMap.Values.GetEnumerator();

    public void SetFunds(IFunds?[] funds)
    {
        foreach (var it in funds) SetFunds(it);
    }

    public void SetFunds(IFunds? funds)
    {
        if (funds == null) return;
        if (Find(funds) is { } existing) existing.SetAmount(existing.GetAmount() + funds.GetAmount());
        else _currencyFundsMap.Add(funds.CurrencyType, funds);
    }

    public void GiveCurrency(string giveLocation, IEnumerable<IFunds?> funds)
    {
        foreach (var it in funds) GiveCurrency(giveLocation, it);
    }

    public void GiveCurrency(string giveLocation, IFunds? funds)
    {
        if (funds == null) return;
        if (Find(funds) is { } existing) existing.GiveCurrency(giveLocation, funds.GetAmount());
        else _currencyFundsMap.Add(funds.CurrencyType, funds);
    }

    public void SpendCurrency(string? productID, IEnumerable<IFunds?> funds, int quantityOfItemPurchased)
    {
        foreach (var it in funds) SpendCurrency(productID, it, quantityOfItemPurchased);
    }

    public void SpendCurrency(string? productID, IFunds? funds, int quantityOfItemPurchased)
    {
        if (funds == null) return;
        if (Find(funds) is { } existing)
        {
            existing.SpendCurrency(productID, funds.GetAmount(), quantityOfItemPurchased);
            return;
        }
        funds.SetAmount(-funds.GetAmount());
        _currencyFundsMap.Add(funds.CurrencyType, funds);
    }

    public IFunds? GetType<T>() => _currencyFundsMap.GetValueOrDefault(typeof(T));
    public float GetAmount<T>() => GetType<T>()?.GetAmount() ?? 0;
    public void SetAmount<T>(int amount) => GetType<T>()?.SetAmount(amount);

    IFunds? Find(IFunds funds) => _currencyFundsMap.GetValueOrDefault(funds.CurrencyType);
}
