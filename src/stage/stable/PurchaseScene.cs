using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Shows an item large before it is bought, over the blurred stable.</summary>
sealed class PurchaseScene : StageModule
{
    const int UnaffordableColor = 0xD8485A;

    public override void Register(AssetRegistry registry) => registry.AddScene("ItemPurchasePopup", () =>
    {
        var root = new Node("ItemPurchasePopup");
        var view = root.Add<ItemPurchasePopupView>();
        PopupBackdrop.AddTo(root, view);
        view.m_CloseBackgroundButton = PayoffUi.AddOutsideButton(root, "Beside");
        view.m_CloseButton = Ui.CornerButton(root, "Close", "Close", -20);

        var panel = view.m_BasePopupPanel = new Node("BasePopupPanel", root) { LocalPosition = V(0, -22, 0) };
        view.m_CloseButton.Node.Add<CopyScale>().Source = panel;
        var board = Ui.Sprite(panel, "Board", "BuyPanel", z: 2, atlas: StableAtlas.Path).Node;
        board.Add<BoxCollider>().Size = V(560, 520, 1);
        board.Add<TouchBlocker>().Priority = TouchPriority.Interface1;                                   // a tap on the panel does not close it
        var offer = new Node("Offer", panel);
        var rays = Ui.Sprite(offer, "Rays", "Rays", -96, 106, 1, RideAtlas.Path).Node;
        rays.LocalScale = V(0.66f, 0.66f, 1);
        view.m_ItemPurchaseButton = Ui.Button(offer, "Buy", "Check", 150, 96, -4, size: 128, priority: TouchPriority.Interface1);
        view.m_HappinessMeterController = StableEnergyMeter.MakePreview(panel, 0, -80);
        view.m_ItemPurchaseManager = AddPurchaseManager(panel, offer);
        var hint = offer.Add<AffordabilityHint>();
        hint.View = view;
        hint.Halo = PayoffUi.Halo(view.m_ItemPurchaseButton.Node);
        hint.CloseHalo = PayoffUi.Halo(view.m_CloseButton.Node);

        view.m_EmberController = PayoffUi.Counter<PopUpEmberUI>(root, false);
        PayoffUi.AddTouchFeedback(view.m_EmberController);
        view.m_FairyGuide = new Node("Fairy", root).Add<HintFairyGuideBehaviour>();
        view.m_FairyGuide.m_FairyGuideScale = new(150);
        view.m_FairyGuide.m_PointDirection = FairyGuideContext.ePointDirection.LEFT;
        view.m_FairyGuideTapTransform = new("BesideButton", root) { LocalPosition = V(330, 40, -90) };
        view.m_FairyGuideIdleTransform = new("Away", root) { LocalPosition = V(900, 40, -90) };
        TouchFeedback.Make(root, default, 170, view.m_FairyGuide.Node, "Fairy_Clap").FairyBehaviour = view.m_FairyGuide;  // she is beside the panel
        new Node("Voices", root).Add<ItemPurchaseVoiceoverEventHandler>().SubjectsList = [view.m_ItemPurchaseManager];
        Ui.Finish(root);
    });

    static ItemPurchaseManager AddPurchaseManager(Node panel, Node offer)
    {
        var it = panel.Add<ItemPurchaseManager>();
        it.m_ItemTitleText = Ui.Label(panel, "Title", "", 0, 242, 350, 44, 27, 0xFFFFFF, z: -3);
        UiEffects.OutlinedText(it.m_ItemTitleText.Node);
        it.m_ItemDescriptionText = Ui.Label(panel, "Description", "", 0, -184, 440, 76, 26, 0x7A4A2E, isBold: false, isMultiline: true, z: -3);
        var price = new Node("Price", offer) { LocalPosition = V(150, -8, -3) };
        Ui.Sprite(price, "Plate", "Price", z: 1, atlas: StableAtlas.Path).Node.LocalScale = V(1.2f, 1.2f, 1);
        it.m_ItemPriceText = Ui.Label(price, "Amount", "", 13, 0, 60, 30, 20);
        it.m_DisableTextColor = ToColor(Hex(UnaffordableColor));
        var goods = new Node("Goods", offer) { LocalPosition = V(-96, 106, -2) };
        TouchFeedback.Make(offer, V(-96, 106, -6), 220, goods, "Stable_ItemIn").Priority = TouchPriority.Interface1;
        it.m_FoodAnchor = Anchor("Food", 1);
        it.m_BrushAnchor = Anchor("Brush", 0.86f);
        it.m_DecorAnchor = Anchor("Decoration", 0.9f);
        it.m_ArmorAnchor = Anchor("Armour", 186f / HorseAtlases.ArmourSize);
        it.m_ArmourEnhancementIcon = Ui.Sprite(panel, "Gain", StableAtlas.Enhancements[0].spriteName, 0, -184, -3, StableAtlas.Path);
        it.m_ArmourEnhancementIcon.Node.LocalScale = V(0.6f, 0.6f, 1);
        it.m_ArmourEnhancementIcon.Node.Active = false;
        return it;

        Node Anchor(string name, float size) => new(name, goods) { LocalScale = V(size, size, 1) };
    }
}

/// <summary>While embers are short, grays out the buy button and lights up the close button. Without a meter, the offer fills the popup.</summary>
sealed class AffordabilityHint : Component
{
    const float AloneY = -58, AloneScale = 1.1f;

    [Stored] public ItemPurchasePopupView View = null!;
    [Stored] public Node Halo = null!, CloseHalo = null!;
    bool? wasAffordable;

    protected override void OnLateFrame()
    {
        bool isAlone = View.m_HappinessMeterController is not { Node.Active: true };
        (Node.LocalPosition, Node.LocalScale) = isAlone ? (V(-15, AloneY, 0), V(AloneScale, AloneScale, 1)) : (default, Vector3.One);
        bool isAffordable = EmberManager.Instance.CurrentEmbers >= View.m_ItemPurchaseManager.Price;
        if (isAffordable == wasAffordable || View.State is Vorel.Flow.ViewStateId.Closing or Vorel.Flow.ViewStateId.Closed) return;
        wasAffordable = isAffordable;
        (Halo.Active, CloseHalo.Active) = (isAffordable, !isAffordable);
        var button = View.m_ItemPurchaseButton;
        (button.ButtonUpSpriteName, button.ButtonDownSpriteName) = isAffordable ? ("Check", "CheckDown") : ("CheckGrey", "CheckGrey");
        button.SwitchSprite(button.ButtonUpSpriteName);
    }
}

/// <summary>Scales a corner button with its popup, so that it does not show before it works.</summary>
sealed class CopyScale : Component
{
    [Stored] public Node Source = null!;
    Vector3 lastScale = Vector3.One;

    protected override void OnLateFrame()
    {
        if (Source.LocalScale == lastScale) return;
        Node.LocalScale = lastScale = Source.LocalScale;
    }
}
