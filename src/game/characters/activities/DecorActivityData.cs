namespace Velmora;

/// <summary>A stable holds any number of decorations, each once.</summary>
public class DecorActivityData : ActivityData
{
    protected override void AddSelected(List<string> selectionList, string id)
    {
        if (selectionList.Contains(id)) Log.Warning(id + " already in selection list. Cannot re-select!");
        else selectionList.Add(id);
    }

    protected override void Save() => StableDataManager.Instance.SaveDecor();
}
