using System.Globalization;
using Velmora.Analytics;
using Vorel.Extensions;
using Vorel.Localization.Services;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.UI.Components.Text;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Shows an item with its name and price, and sells it.</summary>
public class ItemPurchaseManager : SubjectObserver
{
    public const string TITLE_KEY = "{0}_{1}_TITLE", DESCRIPTION_KEY = "{0}_{1}_DESC", ARMOR_PURCHASED_EVENT = "ARMOR_PURCHASED_EVENT",
        TOO_DEAR_EVENT = "TOO_DEAR_EVENT", DECORATION_PURCHASED_EVENT = "DECORATION_PURCHASED_EVENT", FIRST_TIME_ARMOUR_EVENT = "FIRST_TIME_ARMOUR_EVENT",
        SILHOUETTE_SPRITE_FORMAT = "Mannequin{0}", ENHANCEMENT_SPRITE_FORMAT = "Enhancement_{0}";
    public const int MAX_QUANTITY_ALLOWED = 99;
    public const float MIN_ENHANCEMENT_ICON_OFFSET = 10;
    public static readonly Vector3 ITEM_SCALE = new(1.3f, 1.3f, 1);

    public static readonly IReadOnlyDictionary<eArmourId.eEnhancement, Color32> ENHANCEMENT_TEXT_COLOUR = new Dictionary<eArmourId.eEnhancement, Color32>
    {
        [eArmourId.eEnhancement.EMBER] = new(232, 121, 59), [eArmourId.eEnhancement.HEART] = new(217, 77, 88),
        [eArmourId.eEnhancement.PETAL] = new(195, 94, 169), [eArmourId.eEnhancement.POWERUP] = new(66, 196, 192),
    };

    [Stored] public BoundedText m_ItemTitleText = null!, m_ItemPriceText = null!, m_ItemDescriptionText = null!;
    [Stored] public Color m_DisableTextColor = new(1, 1, 1);
    [Stored] public Node? m_TitleTextUpperLimit, m_BrushAnchor, m_FoodAnchor, m_ArmorAnchor, m_DecorAnchor, m_Shadow;
    [Stored] public float m_TitleTextYOffset = 20;
    [Stored] public AdjustToCenter? m_AdjustToCenter;
    [Stored] public VorelSprite? m_ArmourEnhancementIcon, m_Silhouette;
    eActivity m_Activity = eActivity.FOOD;
    string m_ItemId = "";
    Dictionary<string, object?> m_OnPurchaseVOData = [];
    int m_Quantity = 1, m_OriginalPrice = 50, m_Price;
    Color m_OriginalColor = new(1, 1, 1);

    public int Price => m_Price;
    public bool IsAffordable => m_Price <= EmberManager.Instance.CurrentEmbers;
    static WorldText LabelOf(BoundedText text) => text.Node.Get<WorldText>()!;

    public void Initialize(eActivity activity, Node? item, string itemID, int price)
    {
        m_ItemId = itemID;
        m_Activity = activity;
        m_OriginalPrice = price;
        m_OriginalColor = LabelOf(m_ItemPriceText).Color;
        var anchor = activity switch
        {
            eActivity.BRUSH => m_BrushAnchor,
            eActivity.FOOD => m_FoodAnchor,
            eActivity.DECOR => m_DecorAnchor,
            eActivity.ARMOR => m_ArmorAnchor,
            _ => null
        };
        if (anchor == null) Log.Warning("No anchor defined for activity " + activity);
        if (item != null)
        {
            var itemCopy = Copy(item, anchor ?? Node);
            itemCopy.LocalPosition = Vector3.Zero;
            itemCopy.LocalRotation = Quaternion.Identity;
            itemCopy.LocalScale = ITEM_SCALE;
            itemCopy.Active = true;
        }
        switch (activity)
        {
            case eActivity.BRUSH or eActivity.FOOD: SetAllInfo(); break;
            case eActivity.DECOR: SetUpDecoration(); break;
            case eActivity.ARMOR: SetUpArmour(); break;
            default:
                Log.Warning("Purchase setup not defined for activity " + activity);
                SetAllInfo();
                break;
        }
    }

    public void SetAllInfo() => SetAllInfo(m_ItemId);

    void SetAllInfo(string descId)
    {
        m_ItemTitleText.UpdateText(Localized(TITLE_KEY, m_ItemId));
        m_ItemDescriptionText.UpdateText(JoinLastWords(Localized(DESCRIPTION_KEY, descId)));
        ShowShadow(true);
        MoveTitle();
        CalculatePrice();
    }

    // Keeps the last two words on one line.
    static string JoinLastWords(string text) =>
        text.LastIndexOf(' ') is var gap and > 0 ? $"{text[..gap]}\u00A0{text[(gap + 1)..]}" : text;

    string Localized(string format, string id)
    {
        string key = string.Format(format, m_Activity, id);
        return Vorel.Core.CoreServices.Get<ILocalizationService>()?.GetText(key, key) ?? key;
    }

    void ShowShadow(bool isShown) => m_Shadow?.Active = isShown;

    void MoveTitle()
    {
        if (m_TitleTextUpperLimit == null) return;
        float half = LabelOf(m_ItemTitleText).Bounds.Size.Y / 2, y = LabelOf(m_ItemDescriptionText).Bounds.Max.Y + half + m_TitleTextYOffset;
        if (m_TitleTextUpperLimit.Position.Y > y + half) m_ItemTitleText.Node.Position = m_ItemTitleText.Node.Position with { Y = y };
    }

    public void Refresh() => CalculatePrice();
    public void UpdateCounter() => CalculatePrice();

    public void CalculatePrice()
    {
        m_Price = m_OriginalPrice * Math.Clamp(m_Quantity, 1, MAX_QUANTITY_ALLOWED);
        m_ItemPriceText.UpdateText(m_Price.ToString(CultureInfo.InvariantCulture));
        LabelOf(m_ItemPriceText).Color = IsAffordable ? m_OriginalColor : m_DisableTextColor;
        m_AdjustToCenter?.AdjustVisuals();
    }

    void SetUpDecoration()
    {
        SetAllInfo();
        if (!StableDataManager.Instance.HasUserPurchasedAnyDecorations())
            m_OnPurchaseVOData = VoiceoverEventHandler.BuildParameters(DECORATION_PURCHASED_EVENT);
        ShowShadow(false);
    }

    void SetUpArmour()
    {
        eArmourId piece = m_ItemId;
        var enhancement = eArmourId.GetArmourEnhancement(piece);
        Show(m_ArmourEnhancementIcon, string.Format(ENHANCEMENT_SPRITE_FORMAT, EnumExtensions.EnumToAssetName(enhancement.ToString())));
        Show(m_Silhouette, string.Format(SILHOUETTE_SPRITE_FORMAT, EnumExtensions.EnumToAssetName(eArmourId.GetBodyPart(piece))));
        SetAllInfo(enhancement.ToString());
        ShowShadow(false);
        LabelOf(m_ItemDescriptionText).Color = ENHANCEMENT_TEXT_COLOUR[enhancement];
        PlaceEnhancementIcon();
        SetUpArmourPurchaseVO(enhancement);
    }

    static void Show(VorelSprite? sprite, string spriteName)
    {
        if (sprite == null) return;
        sprite.Node.Active = true;
        sprite.SwitchSprite(spriteName);
    }

    // Puts the icon beside the first line of the description, and centers both together.
    void PlaceEnhancementIcon()
    {
        if (m_ArmourEnhancementIcon == null) return;
        var text = LabelOf(m_ItemDescriptionText).Bounds;
        float width = m_ArmourEnhancementIcon.MeshRenderer.Bounds.Size.X;
        int lines = m_ItemDescriptionText.CurrentText.Count(it => it == '\n') + 1;
        float y = lines == 1 ? m_ArmourEnhancementIcon.Node.Position.Y : text.Max.Y - text.Size.Y / 2 / lines;
        m_ArmourEnhancementIcon.Node.Position = new(text.Min.X - (width / 2 + MIN_ENHANCEMENT_ICON_OFFSET), y, m_ArmourEnhancementIcon.Node.Position.Z);
        var shift = new Vector3((width + MIN_ENHANCEMENT_ICON_OFFSET) / 2, 0, 0);
        m_ItemDescriptionText.Node.Position += shift;
        m_ArmourEnhancementIcon.Node.Position += shift;
    }

    void SetUpArmourPurchaseVO(eArmourId.eEnhancement enhancement)
    {
        eCharacterId horse = string.Join('_', m_ItemId.Split('_')[..^2]);
        if (!CustomSaveManager.Instance.HasViewedArmourConfirmation && !StableSaveManager.Instance.ArmorFtuxComplete)
            m_OnPurchaseVOData = VoiceoverEventHandler.BuildParameters(FIRST_TIME_ARMOUR_EVENT);
        if (StableDataManager.Instance.NumberOfArmoursPurchased(eArmourId.GetCharacterArmours(horse, enhancement)) == 0)
            NotifyObservers(VoiceoverEventHandler.BuildParameters(ARMOR_PURCHASED_EVENT, enhancement));
    }

    public bool PurchaseItem(eCharacterId characterID)
    {
        if (!IsAffordable)
        {
            NotifyObservers(VoiceoverEventHandler.BuildParameters(TOO_DEAR_EVENT));
            return false;
        }
        VelmoraAnalyticsEvents.SpendEmbersEvent(EnumExtensions.EnumToAssetName(m_Activity.ToString()),
            m_Price, m_ItemId, EnumExtensions.EnumToAssetName(characterID));
        EmberManager.Instance.SpendEmbers(m_ItemId, m_Price, m_Quantity);
        StableDataManager.Instance.BuyItem(m_ItemId, m_Activity, m_Quantity);
        if (m_Activity == eActivity.ARMOR)
        {
            StableDataManager.Instance.EquipArmour(m_ItemId, characterID);
            CustomSaveManager.Instance.HasViewedArmourConfirmation = true;                   // not when just looking, so that the line plays later
        }
        NotifyObservers(m_OnPurchaseVOData);
        Telemetry.PurchaseFunnel(m_ItemId);
        return true;
    }
}
