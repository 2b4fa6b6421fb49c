using Velmora.Analytics;
using Vorel.VirtualCurrencies;

namespace Velmora;

/// <summary>Type that names the currency in keys and events.</summary>
public class Embers;

/// <summary>The player's purse. Spending does not check the balance: callers compare `CurrentEmbers` first.</summary>
public class EmberManager
{
    public const string EMBERS_SAVE_KEY = "EmbersSaveKey";
    public const int MAX_AMOUNT = 999999999;
    public const int MIN_AMOUNT = 0;

    static EmberManager? m_Instance;
    static EmberManager() => Statics.OnReset(() => m_Instance = null);

    readonly Funds<Embers> m_Embers = new(EMBERS_SAVE_KEY) { MaxAmount = MAX_AMOUNT, MinAmount = MIN_AMOUNT };

    public static EmberManager Instance => m_Instance ??= new();
    public static bool IsInstanceNull => m_Instance == null;
    public static void PrewarmInstance() => m_Instance ??= new();

    public event Action<IFunds>? EmbersChanged { add => m_Embers.AmountChanged += value; remove => m_Embers.AmountChanged -= value; }
    public int CurrentEmbers => (int)m_Embers.GetAmount();
    public void SetTotalEmbers(float totalEmbers) => m_Embers.SetAmount(totalEmbers);

    public void GiveEmbers(string giveLocation, float amountGiven)
    {
        VelmoraAnalyticsUserProperties.UpdateTotalEmbersEarned(amountGiven);
        m_Embers.GiveCurrency(giveLocation, amountGiven);
        VelmoraAnalyticsUserProperties.UpdateCurrentEmberAmount(CurrentEmbers);
    }

    public void SpendEmbers(string itemPurchased, float amountSpent, int quantityOfItemPurchased)
    {
        VelmoraAnalyticsUserProperties.UpdateTotalEmbersSpent(amountSpent);
        m_Embers.SpendCurrency(itemPurchased, amountSpent, quantityOfItemPurchased);
        VelmoraAnalyticsUserProperties.UpdateCurrentEmberAmount(CurrentEmbers);
    }
}
