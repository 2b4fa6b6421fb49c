using Vorel.Types;
using Vorel.UI.Scrollers;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>When an item is dragged off the shelf, the copy left behind shows that it is in use.</summary>
public class StableItemContainerManager : DraggableItemContainerManager
{
    protected override void OnClone(ItemContainer oldItemContainer, ItemContainer newItemContainer)
    {
        base.OnClone(oldItemContainer, newItemContainer);
        var dragged = oldItemContainer.Node.Find<StableItem>(includeInactive: true);
        var remaining = newItemContainer.Node.Find<StableItem>(includeInactive: true);
        if (dragged != null)
        {
            dragged.ItemDragged();
            dragged.ResizeColliderForSelection();
            dragged.MoveItemForSelection(oldItemContainer);
        }
        if (remaining == null || newItemContainer.ScrollDataItem is not StableBaseTrayItem item) return;
        if (item.Purchased) remaining.ItemSelectedPurchased();
        else remaining.ItemSelectedNotPurchased();
        (item.DataStableItem, item.ItemAsset) = (remaining, remaining.Item);
    }
}

/// <summary>Names of a horse's armor sprites.</summary>
public class StableScrollDataBuilder : DataAsset
{
    [Stored] public string m_CharacterId = "LILY";
    [Stored] public DictionaryOfEnhancementIds m_EnhancementIds = [];

    public eCharacterId CharacterId => m_CharacterId;

    [Record]
    public sealed class EnhancementSpriteIdPair : SerializableKeyValuePair<eArmourId.eEnhancement, string>;

    /// <summary>A duplicate key keeps its value, under the key shifted by its index in the list.</summary>
    [Record]
    public sealed class DictionaryOfEnhancementIds : EditableSerializableDictionary<eArmourId.eEnhancement, string, EnhancementSpriteIdPair>
    {
        public override void OnAfterDeserialize()
        {
            Clear();
            for (int i = 0; i < KeyValuePairList.Count; i++)
            {
                var pair = KeyValuePairList[i];
                this[ContainsKey(pair.Key) ? pair.Key + i : pair.Key] = pair.Value;
            }
        }
    }
}

/// <summary>Centers an icon and a number side by side.</summary>
public class AdjustToCenter : Component
{
    [Stored] public Renderer? m_LeftVisual, m_RightVisual;
    [Stored] public float m_OffsetBetween = 50;

    // The sprites have no size before this.
    protected override void OnFirstFrame() => AdjustVisuals();

    public void AdjustVisuals()
    {
        if (m_LeftVisual == null || m_RightVisual == null) return;
        m_LeftVisual.Node.Position = m_LeftVisual.Node.Position with { X = m_RightVisual.Bounds.Min.X - m_OffsetBetween * Node.WorldScale.X };
        float left = m_LeftVisual.Bounds.Min.X, right = m_RightVisual.Bounds.Max.X, offset = (Node.Parent ?? Node).Position.X - (left + right) / 2;
        foreach (var visual in (Renderer[])[m_LeftVisual, m_RightVisual]) visual.Node.Position += new System.Numerics.Vector3(offset, 0, 0);
    }
}
