using Vorel.Types;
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
public class StableScrollDataBuilder : DataAsset
{
    [Stored] public string m_CharacterId = "LILY";
    [Stored] public DictionaryOfEnhancementIds m_EnhancementIds = [];

    public eCharacterId CharacterId => m_CharacterId;

    [Record]
    public sealed class EnhancementSpriteIdPair : SerializableKeyValuePair<eArmourId.eEnhancement, string>;

    /// <summary>A kind that stands there twice keeps both names, the later one under its place in the list.</summary>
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

/// <summary>An icon and a number side by side, centred as one.</summary>
public class AdjustToCenter : Component
{
    [Stored] public Renderer? m_LeftVisual, m_RightVisual;
    [Stored] public float m_OffsetBetween = 50;

    // Only now its pictures have a size.
    protected override void OnFirstFrame() => AdjustVisuals();

    public void AdjustVisuals()
    {
        if (m_LeftVisual == null || m_RightVisual == null) return;
        m_LeftVisual.Node.Position = m_LeftVisual.Node.Position with { X = m_RightVisual.Bounds.Min.X - m_OffsetBetween * Node.WorldScale.X };
        float left = m_LeftVisual.Bounds.Min.X, right = m_RightVisual.Bounds.Max.X, off = (Node.Parent ?? Node).Position.X - (left + right) / 2;
        foreach (var visual in (Renderer[])[m_LeftVisual, m_RightVisual]) visual.Node.Position += new System.Numerics.Vector3(off, 0, 0);
    }
}
