using Vorel.CrossPromo;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using Vorel.VorelNetwork;

namespace Velmora.Stage;

/// <summary>The strip of other games at the bottom of the landing page, closed until someone opens it.</summary>
sealed class TrayTemplates : StageModule
{
    const float StripHeight = 96, StripWidth = 2400, IconSize = 76, ButtonX = -446, ButtonY = 66;

    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate(CrossPromoController.SCROLL_DATA_ITEM, Item);
        registry.AddTemplate(CrossPromoDrawer.PREFAB_PATH, Tray);
    }

    static MeshRenderer Quad(Node parent, string name, float x, float y, float z, float width, float height, string shader = "sprite", string textureName = "")
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = V(x, y, z), LocalScale = V(width, height, 1) }, shader);
        if (textureName != "") it.SharedMaterial!.Texture = Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + textureName);
        return it;
    }

    static Node Item()
    {
        var root = new Node("CrossPromoScrollDataItem");
        var data = root.Add<ScrollDataItem>();
        data.SfxTap = Sounds.Effect("UI_ItemTap");
        var content = data.ToBeDisplayed = new Node("Game", root);
        content.Add<BoxCollider>().Size = V(IconSize, IconSize, 1);
        var item = content.Add<CrossPromoItem>();
        item.m_Image = Quad(content, "Picture", 0, 0, 0, IconSize, IconSize, "Vorel Works/Tray Icon", "MINT_Ico_256");
        item.m_Image.SharedMaterial!.Set("_SrcTex", Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + "tray_mask_128"));
        var touch = new Node("Touch", content) { LocalPosition = V(0, 0, -1) };
        touch.Add<BoxCollider>().Size = V(84, 84, 1);
        item.m_Button = touch.Add<ListButton>();
        item.m_Button._touchPriority = TouchPriority.Interface5;
        item.m_Button.SwallowsTouches = false;
        item.m_Button.MuteSFX = true;
        Ui.Finish(root);
        return root;
    }

    static Node Tray()
    {
        var root = new Node("CrossPromoController") { LocalPosition = V(0, 0, -1.2f), LocalScale = V(1, 1, 0.2f) };       // flat, behind all popups
        var controller = root.Add<CrossPromoController>();
        var ui = root.Add<CrossPromoUI>();
        ui.m_BottomScreenAnchor = new Node("Bottom", root) { LocalPosition = V(0, -384, 0) };
        ui.m_TopScreenAnchor = new Node("Top", root) { LocalPosition = V(0, 384 - StripHeight, 0) };
        var tray = ui.m_Root = new Node("Tray", ui.m_BottomScreenAnchor);

        ui.m_Panel = Panel(tray, "Panel", -CrossPromoUI.HIDDEN_POS_DIFFERENCE);
        var panel = ui.m_Panel.Node;
        Quad(panel, "Ground", 0, StripHeight / 2, 1, StripWidth, StripHeight).SharedMaterial!.Tint = new(1, 0.97f, 0.9f, 0.6f);  // the meadow shines through

        var list = new Node("Games", panel).Add<CrossPromoScrollData>();
        var scroller = new Node("Scroller", panel) { LocalPosition = V(0, StripHeight / 2, -1) };
        scroller.Active = false;
        var row = controller.m_ScrollItemController = scroller.Add<ScrollItemController>();
        ui.m_ScrollLimitParent = new Node("Limits", scroller);
        row._beginClippingPoint = new Node("Begin", ui.m_ScrollLimitParent) { LocalPosition = V(-380, 0, 0) };
        row._endClippingPoint = new Node("End", ui.m_ScrollLimitParent) { LocalPosition = V(420, 0, 0) };
        row.InitialScrollData = list;
        row.SFXSelectionItems = Sounds.All("UI_Scroll");
        row._scrollBehaviourType = ScrollItemBehaviour.Momentum;
        row._isLoopable = true;
        row._fixedPadding = 34;
        row._fixedColliderSize = new(IconSize, IconSize);
        row._detectButtonsInItemContainer = true;
        scroller.Active = true;
        controller.m_ScrollTouchController = new Node("Touches", scroller);
        controller.m_ScrollTouchController.Add<BoxCollider>().Size = V(StripWidth, StripHeight, 1);
        controller.m_ScrollTouchController.Add<ScrollTouchController>().ScrollItemController = row;

        AddAdLabel(ui, panel);
        AddButtons(ui, tray);
        Ui.Finish(root);
        return root;
    }

    // Silent: the strip plays its own sound.
    static UIPanel Panel(Node parent, string name, float hiddenOffset)
    {
        var panel = new Node(name, parent).Add<UIPanel>();
        panel.HiddenPositionDiff = V(0, hiddenOffset, 0);
        panel.AnimationDuration = 0.3f;
        return panel;
    }

    // Labels the strip as advertising, at its right end.
    static void AddAdLabel(CrossPromoUI ui, Node panel)
    {
        ui.m_AdTextNoButtonPosition = ui.m_AdTextWithButtonPosition = new(-488, StripHeight - 20, -2);
        ui.m_AdvertisementText = Ui.LocalizedLabel(panel, "AdText", "AD_WORD", 488, StripHeight - 20, 60, 24, 11, Paints.TextColor, z: -2);
        ui.m_AdvertisementText.Node.Get<WorldText>()!.Alignment = Alignment.Right;
        ui.m_AdvertisementTextBackground = Quad(panel, "AdGround", 480, StripHeight - 20, -1.5f, 50, 24, textureName: "AdGround");
        ui.m_AdvertisementTextResize = ui.m_AdvertisementText.Node.Add<ResettableRepositionToResizeCam>();
        ui.m_AdvertisementTextResize.RepositionAxis = RepositiontoResizeCamAxis.XOnly;
        ui.m_AdvertisementTextResize.TweakOffset = 24;
    }

    // One icon with two states, which opens the strip and closes it again.
    static void AddButtons(CrossPromoUI ui, Node tray)
    {
        var bar = new Node("Bar", tray);
        ui.m_TrayButtonParent = bar.Add<ResettableRepositionToResizeCam>();
        ui.m_TrayButtonParent.RepositionAxis = RepositiontoResizeCamAxis.XOnly;
        (ui.m_TopPanel, ui.m_BottomPanel) = (Panel(new("Above", bar), "Panel", -160), Panel(new("Below", bar), "Panel", 160));
        (ui.m_TopShowTrayButtonParent, ui.m_TopShowTrayButton) = TrayButton(ui.m_TopPanel.Node, "Shut", ButtonY);
        (ui.m_TopHideTrayButtonParent, ui.m_TopHideTrayButton) = TrayButton(ui.m_TopPanel.Node, "Open", ButtonY);
        (ui.m_BottomShowTrayButtonParent, ui.m_BottomShowTrayButton) = TrayButton(ui.m_BottomPanel.Node, "Shut", StripHeight - ButtonY);
        (ui.m_BottomHideTrayButtonParent, ui.m_BottomHideTrayButton) = TrayButton(ui.m_BottomPanel.Node, "Open", StripHeight - ButtonY);
    }

    static (Node, UIButton) TrayButton(Node parent, string name, float y)
    {
        var holder = new Node(name, parent) { Active = false };
        var button = Ui.Button(holder, "TrayButton", "Games", ButtonX, y, -4, size: 56, priority: TouchPriority.Interface4);
        button.MuteSFX = true;
        Ui.AnchorTo(button.Node, Edge.Left);
        return (holder, button);
    }
}
