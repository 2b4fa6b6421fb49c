using System.Globalization;

namespace Velmora;

/// <summary>Prices of the stable's items, read from the configuration whenever the stable's data is loaded.</summary>
public partial class StableDataManager
{
    public static readonly IReadOnlyList<eBodyPartId> ARMOR_ORDER = [eBodyPartId.HEAD, eBodyPartId.BODY, eBodyPartId.LEGS];
    public const char PRICE_SEPARATOR = ':';

    static readonly string[] s_brushTiers = ["BRUSH_Prices_Cheapest", "BRUSH_Prices_Low", "BRUSH_Prices_High", "BRUSH_Prices_Expensive"];

    readonly Dictionary<string, int> m_Prices = [];

    public void ClearPrices() => m_Prices.Clear();

    public int GetPrice(string itemId)
    {
        string id = itemId.ToUpperInvariant();
        if (m_Prices.TryGetValue(id, out int price)) return price;
        Log.Warning(id + " not in stable price list.");
        return 0;
    }

    public bool CanAffordCheapestArmour(eCharacterId character, int funds) =>
        eArmourId.GetCharacterArmours(character).Any(it => !IsPurchased(it) && GetPrice(it) <= funds);
    public bool CanAffordCheapestDecor(eCharacterId character, int funds) =>
        eDecorationId.GetCharacterDecorations(character).Any(it => !IsPurchased(it) && GetPrice(it) <= funds);
    public bool CanAffordCheapestBrush(int funds) =>
        eBrushId.ALL.Any(it => !IsPurchased(it) && GetPrice(it) <= funds);

    void LoadBrushPrices()
    {
        foreach (string tier in s_brushTiers)
        {
            int price = DataParser.GetIntSetting(tier, 1);
            foreach (string brush in ReadStrings(tier + "_Brushes")) AddPrice(brush, price);
        }
    }

    void LoadFoodPrices() => LoadPairs("FOOD_ItemPrices");

    void LoadDecorPrices()
    {
        foreach (var horse in eCharacterId.ALL) LoadPairs(horse + "_DECOR");
    }

    void LoadArmorPrices()
    {
        foreach (var horse in eCharacterId.ALL)
            foreach (string entry in ReadStrings(horse + "_ARMOR"))
            {
                string[] parts = entry.Split(PRICE_SEPARATOR);
                if (parts.Length != ARMOR_ORDER.Count + 1) continue;
                for (int i = 0; i < ARMOR_ORDER.Count; i++)
                    AddPrice(string.Format(eArmourId.ARMOUR_ID_FORMAT, horse, parts[0], ARMOR_ORDER[i]), parts[i + 1]);
            }
    }

    void LoadPairs(string key)
    {
        foreach (string entry in ReadStrings(key))
            if (entry.Split(PRICE_SEPARATOR) is [var id, var price, ..]) AddPrice(id, price);
    }

    static IEnumerable<string> ReadStrings(string key) =>
        (GenericFunctions.GetConfigurationArrayList(key, null) ?? []).Cast<object?>().Select(it => it?.ToString()).Where(it => !string.IsNullOrEmpty(it))!;

    void AddPrice(string id, string price)
    {
        if (int.TryParse(price, NumberStyles.Any, CultureInfo.InvariantCulture, out int number) && number >= 0) AddPrice(id, number);
    }

    void AddPrice(string id, int price)
    {
        if (!m_Prices.TryAdd(id, price)) Log.Warning($"Duplicate price for {id} in the stable. Using {m_Prices[id]}.");
    }
}
