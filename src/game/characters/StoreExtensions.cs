using Velmora;
using Vorel.Configurations;
using Vorel.Saving;

namespace VelMora.Extensions;

/// <summary>Tells which horses the player owns and what the others cost.</summary>
public static class StoreExtensions
{
    const string PurchaseKey = "EmberPurchase_{0}", CostKey = "EmberPurchaseAmount_{0}", PurchasedKey = "{0}_PURCHASED_WITH_EMBERS";
    const int DefaultCost = 3000;

    // Cached, so that a purchase shows only after the next update: the carousel plays the unlocking first.
    static readonly Dictionary<eCharacterId, bool> s_lockedItems = [];

    static StoreExtensions() => Statics.OnReset(s_lockedItems.Clear);

    public static bool IsItemLocked(eCharacterId characterId)
    {
        if (s_lockedItems.TryGetValue(characterId, out bool isLocked)) return isLocked;
        UpdateLockedItemCache();
        return s_lockedItems.GetValueOrDefault(characterId);
    }

    public static void UpdateLockedItemCache()
    {
        foreach (var horse in eCharacterId.ALL) s_lockedItems[horse] = CheckItemLocked(horse);
    }

    static bool CheckItemLocked(eCharacterId characterId) =>
        IsPurchasedWithEmbers(characterId) && GetEmberCost(characterId) != 0 && !IsCharacterEmberPackUnlocked(characterId);

    public static List<eCharacterId> GetUnlockedCharacters() => [.. eCharacterId.ALL.Where(it => !IsItemLocked(it))];
    public static List<eCharacterId> GetLockedCharacters() => [.. eCharacterId.ALL.Where(IsItemLocked)];

    public static void InitializeCharacterEmberPacks()
    {
        foreach (var horse in eCharacterId.ALL) SaveManager.Instance.AddCloudKey(string.Format(PurchasedKey, horse), true);
    }

    public static bool IsPurchasedWithEmbers(eCharacterId characterId) =>
        ConfigurationManager.Instance.GetBoolValue(string.Format(PurchaseKey, characterId), false);

    public static int GetEmberCost(eCharacterId characterId) =>
        DataParser.GetIntSetting(string.Format(CostKey, characterId), DefaultCost);

    public static void PurchaseCharacterWithEmbers(eCharacterId characterId) => SaveManager.Instance.Save(string.Format(PurchasedKey, characterId), true);
    public static void ResetCharacterEmberPurchase(eCharacterId characterId) => SaveManager.Instance.Save(string.Format(PurchasedKey, characterId), false);
    public static bool IsCharacterEmberPackUnlocked(string packName) => SaveManager.Instance.Load(string.Format(PurchasedKey, packName), false);
}
