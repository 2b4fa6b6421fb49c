using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>An item on the shelf: for sale, owned, or in use.</summary>
public class StableBaseTrayItem : DraggableScrollDataItem
{
    [Stored] public StableItem? m_StableItem;
    [Stored] public Node? m_ItemAsset;                                                      // what the activity receives
    [Stored] public Vector3 m_PressedScale = new(0.9f, 0.9f, 1);
    protected bool m_IsPurchased, m_Selected;
    protected eActivity m_Activity = eActivity.NONE;
    protected eCharacterId m_CharacterId = eCharacterId.THORN;
    protected int m_Price;

    public event Action<string>? OnItemUnlockedCallback;

    public StableItem? DataStableItem { get => m_StableItem; set => m_StableItem = value; }
    public Node? ItemAsset { get => m_ItemAsset; set => m_ItemAsset = value; }
    public bool Purchased => m_IsPurchased;
    public eCharacterId Character => m_CharacterId;
    public int Price => m_Price;
    /// <summary>Owned or affordable.</summary>
    public bool IsAvailable => m_IsPurchased || m_Price <= EmberManager.Instance.CurrentEmbers;

    public bool Selected
    {
        get => m_Selected;
        set
        {
            m_Selected = value;
            OnSelection();
        }
    }

    string Key => ItemID ?? "";

    public virtual void Initialize(eActivity activity, eCharacterId character)
    {
        (m_Activity, m_CharacterId) = (activity, character);
        SetEmberCost();
        IsDraggable = m_IsPurchased;
        CheckSelectionState();
    }

    public virtual void SetEmberCost()
    {
        if (DataStableItem is not { } visual)
        {
            m_IsPurchased = true;
            return;
        }
        m_Price = StableDataManager.Instance.GetPrice(Key);
        m_IsPurchased = StableDataManager.Instance.IsPurchased(Key, m_Activity);
        visual.SetEmberAmount(m_IsPurchased, m_Price);
    }

    public virtual void CheckSelectionState() => Selected = StableDataManager.Instance.IsSelected(Key, m_Activity, m_CharacterId);

    public virtual void OnSelection()
    {
        if (m_Selected) DataStableItem?.ItemSelectedPurchased();
        else DataStableItem?.UnSelectItem();
    }

    public virtual void UnlockItem()
    {
        m_IsPurchased = IsDraggable = true;
        DataStableItem?.UnlockSequence();
        OnItemUnlockedCallback?.Invoke(Key);
    }

    /// <summary>Updates the item after it was bought or used up.</summary>
    public virtual void RefreshItem()
    {
        bool isOwned = StableDataManager.Instance.IsPurchased(Key, m_Activity);
        if (isOwned && !m_IsPurchased) UnlockItem();
        else if (!isOwned && m_IsPurchased)
        {
            SetEmberCost();
            DataStableItem?.UnSelectItem();
            IsDraggable = false;
        }
        else CheckSelectionState();
    }

    public void OnPressed(bool down)
    {
        if (DataStableItem is { } visual) visual.Node.LocalScale = down ? m_PressedScale : Vector3.One;
    }
}

/// <summary>An item that exists only once: while in use, it cannot be taken out again.</summary>
public class UniqueTrayDataItem : StableBaseTrayItem
{
    public override void OnSelection()
    {
        base.OnSelection();
        if (m_IsPurchased) IsDraggable = !m_Selected;
    }
}
