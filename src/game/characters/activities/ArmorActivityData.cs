namespace Velmora;

/// <summary>A horse wears one piece per body part, of any enhancement.</summary>
public class ArmorActivityData : ActivityData
{
    public List<eArmourId> GetEquipped(eCharacterId characterId)
    {
        var equipped = new List<eArmourId>();
        foreach (string text in SelectedBy(characterId) ?? [])
            if (TryGetId<eArmourId>(text, out var piece)) equipped.Add(piece!);
        return equipped;
    }

    protected override void AddSelected(List<string> selectionList, string id)
    {
        if (string.IsNullOrEmpty(id)) Log.Warning("Trying to add null or empty item id to selection list!");
        else if (selectionList.Contains(id)) Log.Warning(id + " already in selection list. Cannot re-select!");
        else
        {
            string bodyPart = BodyPartOf(id);
            selectionList.RemoveAll(worn => BodyPartOf(worn) == bodyPart);
            selectionList.Add(id);
        }
    }

    static string BodyPartOf(string id) => id[(id.LastIndexOf(eArmourId.ID_SEPARATOR) + 1)..];

    protected override void Save() => StableDataManager.Instance.SaveArmor();
}
