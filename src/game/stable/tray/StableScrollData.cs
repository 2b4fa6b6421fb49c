using Vorel.UI.Scrollers;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The shelf items of one activity.</summary>
public class StableScrollData : ScrollData
{
    const int PiecesPerSet = 3;

    [Stored] public eActivity m_Activity = eActivity.NONE;
    protected eCharacterId m_Character = eCharacterId.THORN;

    public event Action<string>? m_OnItemUnlocked;
    public eActivity Activity => m_Activity;
    public eCharacterId Character { get => m_Character; set => m_Character = value; }
    public IEnumerable<StableBaseTrayItem> TrayItems => ComponentList.OfType<StableBaseTrayItem>();

    public override void Initialization(bool forceInitialized)
    {
        base.Initialization(forceInitialized);
        if (!forceInitialized) return;
        foreach (var item in TrayItems)
        {
            item.Initialize(m_Activity, m_Character);
            item.OnItemUnlockedCallback -= OnTrayItemUnlocked;
            item.OnItemUnlockedCallback += OnTrayItemUnlocked;
        }
        SortTrayItems();
    }

    public void Cleanup()
    {
        foreach (var item in TrayItems) item.OnItemUnlockedCallback -= OnTrayItemUnlocked;
    }

    void OnTrayItemUnlocked(string itemId) => m_OnItemUnlocked?.Invoke(itemId);

    public virtual void Refresh()
    {
        foreach (var item in TrayItems) item.RefreshItem();
    }

    public virtual void UpdateSelectionStates()
    {
        foreach (var item in TrayItems) item.CheckSelectionState();
    }

    public bool CanPurchaseAnItem() =>
        ComponentList.Exists(static it => it is StableBaseTrayItem item && item.Price < EmberManager.Instance.CurrentEmbers);

    /// <summary>Cheapest items first. Armor sets stay together.</summary>
    public virtual void SortTrayItems()
    {
        if (ComponentList.Count < 2) return;
        ComponentList = m_Activity == eActivity.ARMOR
            ? [.. ComponentList.Chunk(PiecesPerSet).Select(set => set.OrderBy(PriceOf).ToArray()).OrderBy(set => PriceOf(set[0])).SelectMany(set => set)]
            : [.. ComponentList.OrderBy(PriceOf)];
    }

    static int PriceOf(ScrollDataItem item) => item is StableBaseTrayItem priced ? priced.Price : 0;
}
