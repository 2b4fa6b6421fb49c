using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Gameplay.Stickers;
using Vorel.Sprites;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The shelf of armor. A tap puts a piece on or takes it off.</summary>
public class ArmourItemManager : StableItemManager
{
    [Stored] public Sound? m_ArmorEquiped;
    readonly List<string> _unlockedArmor = [];

    protected override void OnUnlockedItemTouchTap(ItemContainer itemContainer)
    {
        base.OnUnlockedItemTouchTap(itemContainer);
        if (ItemOf(itemContainer) is not { Selected: true } item) return;
        AudioManager.Instance.PlaySFX(m_ArmorEquiped);
        Telemetry.ArmorSelection_Equipped(item.ItemID!);
        NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);
    }

    /// <summary>A piece dropped on the shelf is taken off, anywhere else it is worn. Nothing changes if it was already so.</summary>
    protected override void OnPurchasedItemDrop(ItemContainer itemContainer)
    {
        bool isWorn = ItemOf(itemContainer) is { Selected: true };
        if (isWorn != (StickerGameManager.Instance?.IsInDeletionArea(itemContainer.CurrentTouchedPosition) == true))
        {
            OnDragCanceled(itemContainer);
            return;
        }
        base.OnPurchasedItemDrop(itemContainer);
        AudioManager.Instance.PlaySFX(m_ArmorEquiped);
        if (!isWorn) NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);
    }

    protected override void OnItemPurchaseNotify(string id)
    {
        m_LastItemUsedId = id;
        AudioManager.Instance.PlaySFX(m_ArmorEquiped);
        Telemetry.ArmorSelection_Equipped(id);
        if (_unlockedArmor.Contains(id)) return;
        _unlockedArmor.Add(id);
        VelmoraAnalyticsEvents.ArmorPurchased.Add(id);
        VelmoraAnalyticsUserProperties.UpdateArmorList(id);
        VelmoraAnalyticsUserProperties.UpdateArmorCount();
    }
}

/// <summary>Sets the id and sprites of an armor piece on the shelf.</summary>
public class ArmourTrayItemBuilder : Component
{
    public const string SILHOUETTE_SPRITE_FORMAT = "Tray_Mannequin{0}", ENHANCEMENT_SPRITE_FORMAT = "Enhancement_{0}",
        SPRITE_ATLAS_PATH = "Assets/OtherResources/SpriteAtlases/Stable/UI/{0}/Armour_{0}.asset";

    [Stored] public VorelSprite? m_Armour, m_Silhouette, m_Enhancement;
    ScrollDataItem? m_ScrollDataItem;

    public ScrollDataItem? ScrollDataItem => m_ScrollDataItem ??= Node.Get<ScrollDataItem>();

    /// <summary>The piece's own sprite is the one whose name contains its part and the given id.</summary>
    public void SetupItem(string characterId, string itemId, string spriteId)
    {
        ScrollDataItem?.ItemID = itemId;
        eArmourId piece = itemId;
        string part = EnumExtensions.EnumToAssetName(eArmourId.GetBodyPart(piece));
        SetSprite(m_Silhouette, string.Format(SILHOUETTE_SPRITE_FORMAT, part));
        SetSprite(m_Enhancement, string.Format(ENHANCEMENT_SPRITE_FORMAT, EnumExtensions.EnumToAssetName(eArmourId.GetArmourEnhancement(piece).ToString())));
        if (m_Armour == null) return;
        var spriteData = m_Armour.AtlasData == null ? null
            : m_Armour.SpriteDataList.Find(it => it.Name is { } name && name.Contains(part, StringComparison.Ordinal)
                && name.Contains(spriteId, StringComparison.Ordinal));
        if (spriteData != null) m_Armour._currentSprite = spriteData.Name;
        else Log.Error("Could not load atlas at path: " + string.Format(SPRITE_ATLAS_PATH, characterId));
    }

    static void SetSprite(VorelSprite? sprite, string name) => sprite?._currentSprite = name;
}
