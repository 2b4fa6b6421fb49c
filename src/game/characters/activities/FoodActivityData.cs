using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>Food is counted and used up, and never stays selected.</summary>
public class FoodActivityData : ActivityData
{
    readonly OrderedDictionary<string, int> m_FoodAmountsOwned = [];

    public int FoodItemQuantityOwned(string id) => m_FoodAmountsOwned.GetValueOrDefault(id);
    public override bool IsPurchased(string id) => FoodItemQuantityOwned(id) > 0;

    public override void Purchase(string id, int quantity)
    {
        m_FoodAmountsOwned[id] = FoodItemQuantityOwned(id) + quantity;
        Save();
    }

    public void UseFoodItem(string id, int quantity)
    {
        if (!m_FoodAmountsOwned.TryGetValue(id, out int owned)) Log.Error(id + " is not in the food owned list");
        else if (owned - quantity < 1) m_FoodAmountsOwned.Remove(id);
        else m_FoodAmountsOwned[id] = owned - quantity;
        Save();
    }

    public override Hashtable? Serialize()
    {
        if (m_FoodAmountsOwned.Count == 0) return null;
        var table = new JsonTable();
        foreach (var (id, owned) in m_FoodAmountsOwned) table[id] = owned;
        return table;
    }

    public override void Deserialize(object? obj)
    {
        if (obj is not Hashtable table)
        {
            Log.Error("Object sent was not a hashtable");
            return;
        }
        m_FoodAmountsOwned.Clear();
        foreach (string id in table.Keys)                                                 // may include food of a later version
        {
            try
            {
                m_FoodAmountsOwned[id] = Math.Clamp(Convert.ToInt32(table[id]), 0, CloudProgress.MaxCount);
            }
            catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException)
            {
                Log.Warning($"Skipped {id}: cannot read its saved quantity.");
            }
        }
    }

    protected override void AddSelected(List<string> selectionList, string id) { }
    protected override void Save() => StableDataManager.Instance.SaveFood();
}
