using Engine.Canvases;
using Vorel.UI;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Stage;

/// <summary>The shelf of friends and places to visit, in a wooden frame over the game, and the pages that open on it.</summary>
sealed class HubTemplates : StageModule
{
    const string Layer = VorelNetworkHubInitializer.HUB_LAYER_NAME;
    const float Depth = -2.5f;                                      // behind popups: the age gate opens in front of the shelf
    const int Width = 840, Height = 600, CenterOffset = 42;         // below the center of the window, because the close button is above

    public override void Register(AssetRegistry registry)
    {
        foreach (var (orientation, aspect) in ((string, string)[])[("Landscape", "_4x3"), ("Portrait", "_3x4")])
        {
            registry.AddTemplate($"Prefabs/Hub/{orientation}/{aspect}/VorelNetworkHubMoreVorel", Hub);
            string folder = $"Prefabs/Layouts/{orientation}/{aspect}/";
            registry.AddTemplate(folder + "LargeIcons", IconsView);
            registry.AddTemplate(folder + "ImagePopup", ImageView);
            registry.AddTemplate(folder + "VideoPopupTrigger", VideoView);
        }
    }

    static Node Hub()
    {
        var root = new Node("VorelNetworkHubMoreVorel") { LocalPosition = V(0, 0, Depth) };
        var hub = root.Add<VorelNetworkHubMoreVorel>();
        var camera = hub.m_Camera = new Node("HubCamera", root) { LocalPosition = V(0, 0, -200 - Depth) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 1000;
        camera.Depth = 20;
        (camera.ClearMode, camera.Mask) = (ClearMode.Depth, Layers.Mask(Layer));
        camera.Node.Add<LetterboxCamera>();

        var eventSystem = CanvasUi.AddCanvas(root);
        hub.m_EventSystem = eventSystem;
        eventSystem._thresholdInches = 10;                          // nothing here can be dragged, so a finger may slide anywhere within an element
        var canvas = eventSystem._canvas!.Node;
        canvas.Get<VUICanvas>()!._renderCamera = camera;
        hub.m_CanvasGroup = canvas.Get<CanvasGroup>();

        var shade = CanvasUi.Image(canvas, "Shade", "", color: Prompt.Dusk, takesTaps: true);
        shade.Color = shade.Color with { A = 0.45f };
        shade.Node.Rect!.Fill();
        var backdrop = shade.Node.Add<Button>();                    // a tap outside the card closes it too, as with the age gate
        backdrop.Neighbors.IsNone = true;
        backdrop.Clicked.Add(hub.OnBackdropPressed);
        var card = CanvasUi.Box(canvas, "Card", 0, -CenterOffset, Width, Height);
        CanvasUi.Image(card, "Paper", "Framed", takesTaps: true).Node.Rect!.Fill(-30, -30, -30, -30);
        hub.m_LayoutContainer = CanvasUi.Box(card, "Views", 0, 0, Width, Height);

        hub.m_UIMoreVorelHeader = card.Add<UIMoreVorelHeader>();
        var header = hub.m_UIMoreVorelHeader.m_HeaderImage = AddPicture(card, "Header", 0, 244, PromotionTextures.BannerWidth, 50, "MoreVorelMagic_EN");
        CanvasUi.Label(header.Node, "Title", "", 0, 0, 370, 50, 24)._localizationKey = "HUB_TITLE";
        hub.m_BlurbHeader = AddPicture(card, "Blurb", 0, 244, 1, 1, "AdGround");
        hub.m_BlurbHeader.Color = default;

        var adText = hub.m_UILocalizedAdText = card.Add<UILocalizedAdText>();
        adText.m_AdTextColorFill = CanvasUi.Image(card, "AdGround", "Round", 404, 272, 40, 28, 0xDCCFB4);
        adText.m_AdTextColorFill.Node.Rect!.Pivot = new(1, 0.5f);
        var text = CanvasUi.Label(adText.m_AdTextColorFill.Node, "AdText", "AD", 0, 0, 50, 26, 11, Styles.Quiet);
        text.Node.Rect!.Fill(6, 2, 6, 2);
        text._localizationKey = "AD_WORD";
        adText.m_AdText = text;

        var close = CanvasUi.CornerButton(canvas, "CloseButton", "Close");
        close.Clicked.Add(hub.FadeOutAndClose);
        hub.m_CloseButton = close.Node;
        hub.m_CloseButtonImageAlpha = close.Node.Add<UIImageAlpha>();
        hub.m_CloseButtonImageAlpha.m_TargetImage = close.StateGraphic;
        hub.m_CloseButtonImageAlpha.m_Speed = 0.15f;                // the video ends soon after it appears

        root.SetLayer(Layers.IndexOf(Layer), includeChildren: true);
        Ui.Finish(canvas.FindChild("TouchBlocker")!);               // on the layer of the game's own buttons, where touches are hit-tested
        return root;
    }

    static VUIImage AddPicture(Node parent, string name, float x, float y, float width, float height, string textureName = "")
    {
        var it = CanvasUi.Image(parent, name, "", x, y, width, height);
        if (textureName != "") it.Sprite = new Sprite(Resources.LoadRequired<Texture>(HouseNetwork.TexturePath + textureName)!, 1);
        return it;
    }

    static Node WithHubLayer(Node view)
    {
        view.SetLayer(Layers.IndexOf(Layer), includeChildren: true);
        return view;
    }

    static Node View(string name)
    {
        var view = new Node(name, rect: true);
        view.Rect!.ExtraSize = new(Width, Height);
        return view;
    }

    static Node IconsView()
    {
        var root = View("LargeIcons");
        var view = root.Add<MoreVorelHubIcons>();
        view.m_IconSize = MoreVorelHubIcons.eIconSize.LARGE;
        var scroll = CanvasUi.ScrollView(root, "Scroll", 0, -32, 780, 480);
        var grid = view.m_IconsContainer = CanvasUi.Box(scroll.Content!, "Icons", 0, 0, 780, 480);
        var layout = grid.Add<Grid>();
        layout.CellSize = new(236, 234);
        layout.Spacing = new(14, 2);
        layout.Columns = 3;
        layout.Alignment = Alignment.Top;
        grid.Add<AutoSize>().FitsHeight = true;

        var cell = CanvasUi.Image(root, "Game", "", 0, 0, 236, 234, takesTaps: true);
        cell.Color = default;
        var icon = view.m_Template = cell.Node.Add<UIIcon>();
        icon.m_AssetType = TappableHubAsset.eType.Ico;
        icon.m_IconImage = CanvasUi.Icon(cell.Node, 0, 27, 172);
        icon.m_AppNameLine1 = CanvasUi.Label(cell.Node, "Line1", "", 0, -74, 232, 26, 15);
        icon.m_AppNameLine2 = CanvasUi.Label(cell.Node, "Line2", "", 0, -97, 232, 26, 15);
        var button = CanvasUi.AddControl<VUIButton>(cell.Node);
        button.Clicked.Add(icon.OnIconClicked);
        cell.Node.Active = false;
        return WithHubLayer(root);
    }

    // Below the large image: the icon, the name, and the button to the game's page.
    static void AddFooter(Node root, MoreVorelPopupView view)
    {
        var footer = CanvasUi.Box(root, "Game", 0, -222, 780, 120);
        var icon = view.m_UIIcon = footer.Add<UIIcon>();
        icon.m_AssetType = TappableHubAsset.eType.Ico;
        icon.m_IconImage = CanvasUi.Icon(CanvasUi.Box(footer, "Icon", -300, 0, 112, 112), 0, 0, 112);
        icon.m_AppNameLine1 = CanvasUi.Label(footer, "Line1", "", -90, 20, 270, 34, 20, alignment: Alignment.Left);
        icon.m_AppNameLine2 = CanvasUi.Label(footer, "Line2", "", -90, -20, 270, 30, 17, Styles.Quiet, alignment: Alignment.Left);
        var openButton = CanvasUi.Button(footer, "DownloadButton", "", 250, 0, 240, 84, isStrong: true);
        openButton._text!._localizationKey = "HUB_SHOW_GAME";
        openButton.Clicked.Add(icon.OnIconClicked);
        view.m_DownloadButton = openButton.Node;
    }

    static VUIButton MakeTappable(MoreVorelPopupView view, VUIImage picture)
    {
        picture.IsHitTestable = true;
        var button = CanvasUi.AddControl<VUIButton>(picture.Node);
        button.Clicked.Add(view.m_UIIcon.OnIconClicked);
        return button;
    }

    static Node ImageView()
    {
        var root = View("ImagePopup");
        var view = root.Add<MoreVorelImagePopupView>();
        AddFooter(root, view);
        var picture = CanvasUi.Icon(root, 0, 26, 480, 360);
        (view.m_StaticImage, view.m_ImageTapableButton) = (picture, MakeTappable(view, picture));
        return WithHubLayer(root);
    }

    static Node VideoView()
    {
        var root = View("VideoPopupTrigger");
        root.LocalPosition = V(0, CenterOffset / 2, 0);             // closer to the center, while still covering the whole card
        var view = root.Add<MoreVorelVideoTriggerView>();
        CanvasUi.Image(root, "Frame", "Framed", 0, 0, 1064, 712);
        var name = view.m_UIIcon = CanvasUi.Box(root, "Game", 0, -273, 780, 50).Add<UIIcon>();
        (name.m_AssetType, name.SplitTitle) = (TappableHubAsset.eType.Vid, false);
        name.m_SingleLineAppName = CanvasUi.Label(name.Node, "Name", "", 0, 0, 780, 50, 26);
        var picture = AddPicture(root, "Film", 0, 30, 960, 540);
        view.m_VideoTapableButton = MakeTappable(view, picture);
        var screen = picture.Node.Add<UIScreen>();
        screen.m_VideoPlayer = picture.Node.Add<VideoPlayer>();
        screen.m_Image = picture;
        var player = view.m_VideoPlayer = root.Add<VorelNetworkVideoPlayer>();
        player.m_Content = picture.Node;
        player.m_Screen = root.Add<PlayerScreenLoader>();
        player.m_Screen.m_CurrentScreen = screen;
        return WithHubLayer(root);
    }
}
