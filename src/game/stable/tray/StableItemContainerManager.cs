using Engine;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>A thing leaves the shelf: what stays behind shows that it is in use.</summary>
public class StableItemContainerManager : DraggableItemContainerManager
{
    protected override void OnClone(ItemContainer oldItemContainer, ItemContainer newItemContainer)
    {
        base.OnClone(oldItemContainer, newItemContainer);
        var dragged = oldItemContainer.Node.Find<StableItem>(inactive: true);
        var left = newItemContainer.Node.Find<StableItem>(inactive: true);
        if (dragged != null)
        {
            dragged.ItemDragged();
            dragged.ResizeColliderForSelection();
            dragged.MoveItemForSelection(oldItemContainer);
        }
        if (left == null || newItemContainer.ScrollDataItem is not StableBaseTrayItem item) return;
        if (item.Purchased) left.ItemSelectedPurchased();
        else left.ItemSelectedNotPurchased();
        (item.DataStableItem, item.ItemAsset) = (left, left.Item);
    }
}

/// <summary>How a horse's armour pictures are called.</summary>
public class StableScrollDataBuilder : DataAsset, IStored
{
    [Stored] public string m_CharacterId = "LILY";
    [Stored] public List<EnhancementSpriteIdPair> m_Pairs = [];
    public readonly OrderedDictionary<eArmourId.eEnhancement, string> m_EnhancementIds = [];

    [Record]
    public sealed class EnhancementSpriteIdPair
    {
        [Stored] public eArmourId.eEnhancement Key;
        [Stored] public string Value = "";
    }

    public eCharacterId CharacterId => m_CharacterId;
    public void BeforeStore() => m_Pairs = [.. m_EnhancementIds.Select(it => new EnhancementSpriteIdPair { Key = it.Key, Value = it.Value })];

    public void AfterLoad()
    {
        m_EnhancementIds.Clear();
        for (int i = 0; i < m_Pairs.Count; i++)
            if (!m_EnhancementIds.TryAdd(m_Pairs[i].Key, m_Pairs[i].Value)) m_EnhancementIds[m_Pairs[i].Key + i] = m_Pairs[i].Value;
    }
}

/// <summary>An icon and a number side by side, centred as one.</summary>
public class AdjustToCenter : Component
{
    [Stored] public Renderer? m_LeftVisual, m_RightVisual;
    [Stored] public float m_OffsetBetween = 50;

    public void AdjustVisuals()
    {
        if (m_LeftVisual == null || m_RightVisual == null) return;
        m_LeftVisual.Node.Position = m_LeftVisual.Node.Position with { X = m_RightVisual.Bounds.Min.X - m_OffsetBetween * Node.WorldScale.X };
        float left = m_LeftVisual.Bounds.Min.X, right = m_RightVisual.Bounds.Max.X, off = (Node.Parent ?? Node).Position.X - (left + right) / 2;
        foreach (var visual in (Renderer[])[m_LeftVisual, m_RightVisual]) visual.Node.Position += new System.Numerics.Vector3(off, 0, 0);
    }
}
