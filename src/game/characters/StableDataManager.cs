using Vorel.Json;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The player's horses as the stable knows them: items owned and in use, appetite and cleanliness.
/// Every change is saved at once.</summary>
public partial class StableDataManager
{
    static StableDataManager? m_Instance;
    static StableDataManager() => Statics.OnReset(() => m_Instance = null);

    public static StableDataManager Instance => m_Instance ??= new();
    public static StableDataManager? Current => m_Instance;
    public static bool IsInstanceNull => Current is null;

    const string BrushKey = "BrushData", FoodKey = "FoodData", ArmorKey = "ArmorData", DecorKey = "DecorData";
    const string StickersKey = "{0}_StableStickers";

    readonly BrushActivityData m_BrushData = new();
    readonly FoodActivityData m_FoodData = new();
    readonly ArmorActivityData m_ArmorData = new();
    readonly DecorActivityData m_DecorData = new();

    public event Action<eActivity, eCharacterId>? OnDataUpdated;

    static SaveManager Saves => SaveManager.Instance;

    public void Initialize()
    {
        foreach (string key in (string[])[BrushKey, FoodKey, ArmorKey, DecorKey]) Saves.AddCloudKey(key, true);
        foreach (var horse in eCharacterId.ALL) Saves.AddCloudKey(string.Format(StickersKey, horse), true);
        Load();
    }

    public void Load()
    {
        ClearPrices();
        LoadBrush();
        LoadFood();
        LoadArmor();
        LoadDecor();
    }

    void LoadBrush()
    {
        LoadBrushPrices();
        LoadActivity(m_BrushData, BrushKey);
    }

    void LoadFood()
    {
        LoadFoodPrices();
        LoadActivity(m_FoodData, FoodKey);
    }

    void LoadArmor()
    {
        LoadArmorPrices();
        LoadActivity(m_ArmorData, ArmorKey);
    }

    void LoadDecor()
    {
        LoadDecorPrices();
        LoadActivity(m_DecorData, DecorKey);
    }

    public void LoadActivity(ActivityData activityData, string key)
    {
        string json = Saves.Load(key, "");
        if (json.Length == 0) return;
        object? content = null;
        try
        {
            content = VorelJson.JSONDecode(json);
        }
        catch (FormatException error)
        {
            Log.Warning($"Cannot read the saved value of {key}: {error.Message}");
        }
        activityData.Deserialize(content);
    }

    public void Save()
    {
        SaveBrush();
        SaveFood();
        SaveArmor();
        SaveDecor();
    }

    public void SaveBrush() => SaveActivity(m_BrushData, BrushKey);
    public void SaveFood() => SaveActivity(m_FoodData, FoodKey);
    public void SaveArmor() => SaveActivity(m_ArmorData, ArmorKey);
    public void SaveDecor() => SaveActivity(m_DecorData, DecorKey);

    public void SaveActivity(ActivityData activityData, string key) =>
        Saves.Save(key, activityData.Serialize()?.ToJson() ?? "", true);

    ActivityData? DataOf(eActivity activity) => activity switch
    {
        eActivity.BRUSH => m_BrushData,
        eActivity.FOOD => m_FoodData,
        eActivity.DECOR => m_DecorData,
        eActivity.ARMOR => m_ArmorData,
        _ => null,
    };

    // Owned items. An item without a price is free and owned from the start.

    public bool IsPurchased(string itemId, eActivity activity) => GetPrice(itemId) < 1 || (DataOf(activity)?.IsPurchased(itemId) ?? false);
    public bool IsPurchased(eBrushId brushId) => IsPurchased(brushId, eActivity.BRUSH);
    public bool IsPurchased(eFoodId foodId) => IsPurchased(foodId, eActivity.FOOD);
    public bool IsPurchased(eArmourId armourId) => IsPurchased(armourId, eActivity.ARMOR);
    public bool IsPurchased(eDecorationId decorId) => IsPurchased(decorId, eActivity.DECOR);

    public bool HasUserPurchasedAnyDecorations() => eDecorationId.LILY_01.Values.Cast<eDecorationId>().Any(IsPurchased);
    public int NumberOfArmoursPurchased(IEnumerable<eArmourId> armours) => armours.Count(IsPurchased);

    /// <summary>Does not take the embers: the caller has already done so.</summary>
    public void BuyItem(string itemId, eActivity activity, int quantity) => DataOf(activity)?.Purchase(itemId, quantity);
    public void LockItem(string itemId, eActivity activity) => DataOf(activity)?.LockItem(itemId);
    public void UseFoodItem(string id, int quantity) => m_FoodData.UseFoodItem(id, quantity);
    public int FoodItemQuantityOwned(string id) => m_FoodData.FoodItemQuantityOwned(id);

    // Items in use.

    public void SelectItem(string itemId, eActivity activity, eCharacterId characterId)
    {
        if (activity != eActivity.FOOD && !IsSelected(itemId, activity, characterId)) DataOf(activity)?.Select(itemId, characterId);
        OnDataUpdated?.Invoke(activity, characterId);
    }

    /// <summary>Equips and saves new armor without raising OnDataUpdated, as smoke still hides the change.</summary>
    public void EquipArmour(string armour, eCharacterId horse) => m_ArmorData.Select(armour, horse);

    public void DesselectItem(string itemId, eActivity activity, eCharacterId characterId)
    {
        DataOf(activity)?.Deselect(itemId, characterId);
        OnDataUpdated?.Invoke(activity, characterId);
    }

    public bool IsSelected(string itemId, eActivity activity, eCharacterId characterId) => DataOf(activity)?.IsSelected(itemId, characterId) ?? false;
    public bool IsSelected(eArmourId armourId, eCharacterId characterId) => m_ArmorData.IsSelected(armourId, characterId);
    public bool IsSelected(eBrushId brushId, eCharacterId characterId) => m_BrushData.IsSelected(brushId, characterId);
    public bool IsSelected(eDecorationId decorId, eCharacterId characterId) => m_DecorData.IsSelected(decorId, characterId);
    public bool IsSelected(eFoodId foodId, eCharacterId characterId) => m_FoodData.IsSelected(foodId, characterId);
    public eBrushId GetSelectedBrush(eCharacterId characterId) => m_BrushData.GetSelected(characterId);
    public List<eArmourId> GetEquippedArmours(eCharacterId characterId) => m_ArmorData.GetEquipped(characterId);

    /// <summary>Lowers appetite and cleanliness at the end of a completed ride.</summary>
    public void PostRun(eCharacterId characterId)
    {
        DecreaseAppetite(characterId, GetSetting("PostRunAppetiteDecrease"));
        foreach (var part in eBodyPartId.DIRT_PARTS) DecreaseCleanliness(characterId, part, GetSetting("PostRunCleanlinessDecrease"));
        Save();
    }

    static float GetSetting(string key) => DataParser.GetSetting(key, 0);

    public void Reset(bool lockItems)
    {
        foreach (var horse in eCharacterId.ALL) ResetCare(horse);
        m_ArmorData.RemoveSelection();
        SaveArmor();
        foreach (var horse in eCharacterId.ALL) Saves.Remove(string.Format(StickersKey, horse));
        m_DecorData.RemoveSelection();
        SaveDecor();
        if (lockItems) LockAllItems();
    }

    public void LockAllItems()
    {
        m_BrushData.Clear();
        m_FoodData.Clear();
        m_ArmorData.Clear();
        m_DecorData.Clear();
    }
}
