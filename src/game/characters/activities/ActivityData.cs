using System.Collections;
using Vorel.Json;
using Vorel.Types;

namespace Velmora;

/// <summary>The items of one stable activity: those the player owns and, for each horse, those in use.
/// Every change is saved at once.</summary>
public abstract class ActivityData
{
    public const string PURCHASED_KEY = "Purchased";
    public const string SELECTED_KEY = "{0}_Selected";

    protected readonly List<string> m_PurchasedItems = [];
    protected readonly OrderedDictionary<string, List<string>> m_SelectedItems = [];

    static string KeyOf(eCharacterId characterId) => string.Format(SELECTED_KEY, characterId.Value);
    protected List<string>? SelectedBy(eCharacterId characterId) => m_SelectedItems.GetValueOrDefault(KeyOf(characterId));

    public virtual void Purchase(string id, int quantity)
    {
        if (!m_PurchasedItems.Contains(id)) m_PurchasedItems.Add(id);
        Save();
    }

    public virtual void LockItem(string id)
    {
        m_PurchasedItems.Remove(id);
        Save();
    }

    public virtual void Select(string id, eCharacterId characterId)
    {
        AddSelected(GetOrAddSelection(characterId), id);
        Save();
    }

    public virtual bool IsPurchased(string id) => m_PurchasedItems.Contains(id);
    public bool IsSelected(string id, eCharacterId characterId) => SelectedBy(characterId)?.Contains(id) ?? false;

    public virtual void Deselect(string id, eCharacterId characterId)
    {
        if (SelectedBy(characterId) is { } selected) RemoveSelected(selected, id);
        else Log.Warning(characterId + " has no selected items for activity.");
        Save();
    }

    public void RemoveSelected(List<string> selectionList, string itemId) => selectionList.Remove(itemId);

    /// <summary>Does not save: the caller does.</summary>
    public virtual void RemoveSelection() => m_SelectedItems.Clear();

    public virtual void Clear()
    {
        m_PurchasedItems.Clear();
        RemoveSelection();
        Save();
    }

    /// <summary>Returns null when there is nothing to save.</summary>
    public virtual Hashtable? Serialize()
    {
        var table = new JsonTable();
        if (m_PurchasedItems.Count > 0) table[PURCHASED_KEY] = new ArrayList(m_PurchasedItems);
        foreach (var (key, selected) in m_SelectedItems) table[key] = new ArrayList(selected);
        return table.Count > 0 ? table : null;
    }

    public virtual void Deserialize(object? obj)
    {
        if (obj is not Hashtable table)
        {
            Log.Error("Object sent was not a hashtable");
            return;
        }
        m_PurchasedItems.Clear();
        m_SelectedItems.Clear();
        if (table[PURCHASED_KEY] is ArrayList purchased) m_PurchasedItems.AddRange(ToStrings(purchased));
        else if (table.ContainsKey(PURCHASED_KEY)) Log.Error("No List Found For Purchased");         // no key means that nothing was bought yet

        // keeps entries of horses that only a later version has
        foreach (string key in table.Keys)
            if (key != PURCHASED_KEY && table[key] is ArrayList selected) m_SelectedItems[key] = [.. ToStrings(selected)];
    }

    static IEnumerable<string> ToStrings(ArrayList list) => list.Cast<object?>().Select(it => it?.ToString()).OfType<string>();

    List<string> GetOrAddSelection(eCharacterId characterId)
    {
        if (SelectedBy(characterId) is not { } selected) m_SelectedItems.Add(KeyOf(characterId), selected = []);
        return selected;
    }

    /// <summary>Saved data may name items that this version no longer has.</summary>
    protected static bool TryGetId<T>(string text, out T? id) where T : TypeSafeEnum
    {
        if (TypeSafeEnum.TryGetCastedValue(text, out id)) return true;
        Log.Warning($"Skipped \"{text}\", which is no longer a {typeof(T).Name}.");
        return false;
    }

    /// <summary>Adds a selection by the activity's own rule, which may replace earlier ones.</summary>
    protected abstract void AddSelected(List<string> selectionList, string id);
    protected abstract void Save();
}
