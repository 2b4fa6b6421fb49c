using Vorel.Analytics;
using Vorel.Debugging;
using Vorel.Saving;

namespace Vorel.VirtualCurrencies;

/// <summary>The player's balance in one currency.</summary>
public interface IFunds
{
    event Action<IFunds>? AmountChanged;
    Type CurrencyType { get; }
    float MaxAmount { get; set; }
    float MinAmount { get; set; }
    float TotalAmountSpent { get; }
    void SpendCurrency(string? productID, float amountSpent, int quantityOfItemPurchased);
    void GiveCurrency(string giveLocation, float amountGiven);
    void SetAmount(float amount);
    float GetAmount();
}

/// <summary>The balance in currency T. It is kept in the save store if it has a key.</summary>
public class Funds<T> : IFunds
{
    const string DebugTag = "VirtualCurrencyFunds";
    const string EventSuffix = "Delivered";

    readonly Type _currencyType = typeof(T);
    readonly string _key = "", _totalAmountSpentKey = "";
    float _amount, _totalAmountSpent;

    public Funds(string? key = null, string? totalAmountSpentKeySuffix = null)
    {
        if (string.IsNullOrEmpty(key)) return;
        _key = $"{key}.{_currencyType.Name}";
        AddEncryptedKey(_key);
        _amount = Load(_key, 0);

        if (string.IsNullOrEmpty(totalAmountSpentKeySuffix)) return;
        _totalAmountSpentKey = $"{key}.{totalAmountSpentKeySuffix}";
        AddEncryptedKey(_totalAmountSpentKey);
        _totalAmountSpent = Load(_totalAmountSpentKey, 0);
    }

    public event Action<IFunds>? AmountChanged;
    public virtual Type CurrencyType => _currencyType;
    public virtual float MaxAmount { get; set; } = float.MaxValue;
    public virtual float MinAmount { get; set; } = float.MinValue;
    public virtual float TotalAmountSpent => _totalAmountSpent;

    public virtual float GetAmount()
    {
        if (_key.Length > 0)
        {
            AddEncryptedKey(_key);
            _amount = Load(_key, 0);
        }
        return Clamp(_amount);
    }

    public virtual void SetAmount(float amount) => UpdateAmount(amount);

    public virtual void GiveCurrency(string giveLocation, float amountGiven)
    {
        string name = _currencyType.Name;
        if (amountGiven <= 0)
            Devorel.LogWarning(DebugTag, "Cannot give a negative (or zero) amount of currency. Currency in reference: " + name);

        _amount = Clamp(GetAmount() + amountGiven);
        Store();
        Devorel.Log(DebugTag,
            $"<color=orange> Message Sent, CURRENCY GIVEN. Fund Type: </color> {name}.{giveLocation}<color=orange> | Amount Given: </color>{amountGiven}");
        VorelTelemetry.LogEvent($"{name}{EventSuffix}.{giveLocation}", new() { ["Amount"] = amountGiven.ToString(CultureInfo.InvariantCulture) }, false);
        AmountChanged?.Invoke(this);
    }

    public virtual void SpendCurrency(string? productID, float amountSpent, int quantityOfItemPurchased)
    {
        string name = _currencyType.Name;
        float total = quantityOfItemPurchased * amountSpent;
        if (total <= 0)
            Devorel.LogWarning(DebugTag, "Cannot spend a negative (or zero) amount of currency. Currency in reference: " + name);

        _amount = Clamp(_amount - total);
        _totalAmountSpent = Math.Clamp(_totalAmountSpent + total, 0, int.MaxValue);
        Store();
        if (_totalAmountSpentKey.Length > 0) Save(_totalAmountSpentKey, _totalAmountSpent);
        if (!string.IsNullOrEmpty(productID))
            Devorel.Log(DebugTag,
                $"<color=green> Message Sent, CURRENCY SPENT. ProductID: </color>{productID}<color=green> | Funds Type: </color>{name}<color=green> | Amount Spent: </color>{total}");
        AmountChanged?.Invoke(this);
    }

    void UpdateAmount(float amount)
    {
        _amount = Clamp(amount);
        Store();
        AmountChanged?.Invoke(this);
    }

    void Store()
    {
        if (_key.Length == 0) return;
        AddEncryptedKey(_key);
        Save(_key, _amount);
        SaveManager.Instance.RequestSave();
    }

    float Clamp(float amount) => amount < MinAmount ? MinAmount : amount > MaxAmount ? MaxAmount : amount;

    static float Load(string key, float defaultValue) => SaveManager.Instance.Load(key, defaultValue);
    static void Save(string key, float value) => SaveManager.Instance.Save(key, value, true);
    static void AddEncryptedKey(string key) => SaveManager.Instance.AddEncryptedKey(key);

    public override string ToString() =>
        $"{GetType().Name} (Amount={Clamp(_amount)}, CurrencyType={_currencyType.Name}, Key={_key}, MaxAmount={MaxAmount}, MinAmount={MinAmount})";
}
