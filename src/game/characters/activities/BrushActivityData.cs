namespace Velmora;

/// <summary>A horse uses one brush at a time.</summary>
public class BrushActivityData : ActivityData
{
    public eBrushId GetSelected(eCharacterId characterId) =>
        SelectedBy(characterId) is [var first, ..] && TryGetId<eBrushId>(first, out var brush) ? brush! : eBrushId.DEFAULT;

    protected override void AddSelected(List<string> selectionList, string id)
    {
        selectionList.Clear();
        if (string.IsNullOrEmpty(id)) Log.Warning("Trying to add null or empty item id to selection list!");
        else selectionList.Add(id);
    }

    protected override void Save() => StableDataManager.Instance.SaveBrush();
}
