using Engine.Canvases;
using Vorel.UI;
using Vorel.VorelNetwork;
using Vorel.VorelNetwork.Hub;
using Vorel.VorelNetwork.Hub.Services;

namespace Velmora.Stage;

/// <summary>The shelf with friends and places to visit, in a wooden frame above the game, and the pages that can lie on it.</summary>
sealed class HubTemplates : StageModule
{
    const string Layer = VorelNetworkHubInitializer.HUB_LAYER_NAME;
    const float Depth = -2.5f;                                      // behind popups: the gate opens before the shelf
    const int Wide = 840, High = 600, Lower = 42;                   // than the window's middle: the way out stands above

    public override void Register(Catalogue catalogue)
    {
        foreach (var (way, aspect) in ((string, string)[])[("Landscape", "_4x3"), ("Portrait", "_3x4")])
        {
            catalogue.Template($"Prefabs/Hub/{way}/{aspect}/VorelNetworkHubMoreVorel", Hub);
            string folder = $"Prefabs/Layouts/{way}/{aspect}/";
            catalogue.Template(folder + "LargeIcons", Shelf);
            catalogue.Template(folder + "ImagePopup", Picture);
            catalogue.Template(folder + "VideoPopupTrigger", Film);
        }
    }

    static Node Hub()
    {
        var root = new Node("VorelNetworkHubMoreVorel") { LocalPosition = V(0, 0, Depth) };
        var hub = root.Add<VorelNetworkHubMoreVorel>();
        var camera = hub.m_Camera = new Node("HubCamera", root) { LocalPosition = V(0, 0, -200 - Depth) }.Add<Camera>();
        camera.IsFlat = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 1000;
        camera.Depth = 20;
        (camera.Backdrop, camera.Mask) = (Backdrop.Depth, Layers.Mask(Layer));
        camera.Node.Add<FittingCamera>();

        var system = Page.Sheet(root);
        hub.m_EventSystem = system;
        system._thresholdInches = 10;                               // nothing here needs to be pulled: a finger may slip as far as its picture goes
        var sheet = system._canvas!.Node;
        sheet.Get<VUICanvas>()!._renderCamera = camera;
        hub.m_CanvasGroup = sheet.Get<Group>();

        var shade = Page.Picture(sheet, "Shade", "", ink: Prompt.Dusk, takesTaps: true);
        shade.Color = shade.Color with { A = 0.45f };
        shade.Node.Rect!.Fill();
        var away = shade.Node.Add<Button>();                        // a tap beside the card closes it too, as with the gate
        away.Links.IsNone = true;
        away.Clicked.Add(hub.OnBesidePressed);
        var card = Page.Box(sheet, "Card", 0, -Lower, Wide, High);
        Page.Picture(card, "Paper", "Framed", takesTaps: true).Node.Rect!.Fill(-30, -30, -30, -30);
        hub.m_LayoutContainer = Page.Box(card, "Views", 0, 0, Wide, High);

        hub.m_UIMoreVorelHeader = card.Add<UIMoreVorelHeader>();
        var header = hub.m_UIMoreVorelHeader.m_HeaderImage = Photo(card, "Header", 0, 244, PromotionPictures.BannerWidth, 50, "MoreVorelMagic_EN");
        Page.Words(header.Node, "Title", "", 0, 0, 370, 50, 24)._localizationKey = "HUB_TITLE";
        hub.m_BlurbHeader = Photo(card, "Blurb", 0, 244, 1, 1, "AdGround");
        hub.m_BlurbHeader.Color = default;

        var word = hub.m_UILocalizedAdText = card.Add<UILocalizedAdText>();
        word.m_AdTextColorFill = Page.Picture(card, "AdGround", "Round", 404, 272, 40, 28, 0xDCCFB4);
        word.m_AdTextColorFill.Node.Rect!.Pivot = new(1, 0.5f);
        var text = Page.Words(word.m_AdTextColorFill.Node, "AdText", "AD", 0, 0, 50, 26, 11, Styles.Quiet);
        text.Node.Rect!.Fill(6, 2, 6, 2);
        text._localizationKey = "AD_WORD";
        word.m_AdText = text;

        var close = Page.Corner(sheet, "CloseButton", "Close");
        close.Clicked.Add(hub.Leave);
        hub.m_CloseButton = close.Node;
        hub.m_CloseButtonImageAlpha = close.Node.Add<UIImageAlpha>();
        hub.m_CloseButtonImageAlpha.m_TargetImage = close.Target;

        root.SetLayer(Layers.Named(Layer), below: true);
        Ui.Finish(sheet.Child("TouchBlocker")!);                    // fingers are looked for where the game's own buttons are
        return root;
    }

    static VUIImage Photo(Node parent, string name, float x, float y, float width, float height, string picture = "")
    {
        var it = Page.Picture(parent, name, "", x, y, width, height);
        if (picture != "") it.Sprite = new Sprite(Resources.Need<Texture>(HouseNetwork.PicturePath + picture)!, 1);
        return it;
    }

    static Node Finished(Node view)
    {
        view.SetLayer(Layers.Named(Layer), below: true);
        return view;
    }

    static Node View(string name)
    {
        var view = new Node(name, rect: true);
        view.Rect!.SizeDelta = new(Wide, High);
        return view;
    }

    static Node Shelf()
    {
        var root = View("LargeIcons");
        var view = root.Add<MoreVorelHubIcons>();
        view.m_IconSize = MoreVorelHubIcons.eIconSize.LARGE;
        var scroll = Page.Scroller(root, "Scroll", 0, -32, 780, 480);
        var grid = view.m_IconsContainer = Page.Box(scroll.Content!, "Icons", 0, 0, 780, 480);
        var places = grid.Add<Grid>();
        places.Cell = new(236, 234);
        places.Spacing = new(14, 2);
        places.Columns = 3;
        places.Align = Anchor.Top;
        grid.Add<Fit>().Height = true;

        var cell = Page.Picture(root, "Game", "", 0, 0, 236, 234, takesTaps: true);
        cell.Color = default;
        var icon = view.m_Template = cell.Node.Add<UIIcon>();
        icon.m_AssetType = TappableHubAsset.eType.Ico;
        icon.m_IconImage = Page.Icon(cell.Node, 0, 27, 172);
        icon.m_AppNameLine1 = Page.Words(cell.Node, "Line1", "", 0, -74, 232, 26, 15);
        icon.m_AppNameLine2 = Page.Words(cell.Node, "Line2", "", 0, -97, 232, 26, 15);
        var button = Page.Feel<VUIButton>(cell.Node);
        button.Clicked.Add(icon.OnIconClicked);
        cell.Node.Active = false;
        return Finished(root);
    }

    // Below the large picture: icon, name and the way to the game's page.
    static void Foot(Node root, MoreVorelPopupView view)
    {
        var foot = Page.Box(root, "Game", 0, -222, 780, 120);
        var icon = view.m_UIIcon = foot.Add<UIIcon>();
        icon.m_AssetType = TappableHubAsset.eType.Ico;
        icon.m_IconImage = Page.Icon(Page.Box(foot, "Icon", -300, 0, 112, 112), 0, 0, 112);
        icon.m_AppNameLine1 = Page.Words(foot, "Line1", "", -90, 20, 270, 34, 20, anchor: Anchor.Left);
        icon.m_AppNameLine2 = Page.Words(foot, "Line2", "", -90, -20, 270, 30, 17, Styles.Quiet, anchor: Anchor.Left);
        var way = Page.Button(foot, "DownloadButton", "", 250, 0, 240, 84, isStrong: true);
        way._text!._localizationKey = "HUB_SHOW_GAME";
        way.Clicked.Add(icon.OnIconClicked);
        view.m_DownloadButton = way.Node;
    }

    static VUIButton Large(MoreVorelPopupView view, VUIImage picture)
    {
        picture.TakesTaps = true;
        var button = Page.Feel<VUIButton>(picture.Node);
        button.Clicked.Add(view.m_UIIcon.OnIconClicked);
        return button;
    }

    static Node Picture()
    {
        var root = View("ImagePopup");
        var view = root.Add<MoreVorelImagePopupView>();
        Foot(root, view);
        var picture = Page.Icon(root, 0, 26, 480, 360);
        (view.m_StaticImage, view.m_ImageTapableButton) = (picture, Large(view, picture));
        return Finished(root);
    }

    static Node Film()
    {
        var root = View("VideoPopupTrigger");
        root.LocalPosition = V(0, Lower / 2, 0);                    // nearer to the middle, and still over the whole card
        var view = root.Add<MoreVorelVideoTriggerView>();
        Page.Picture(root, "Frame", "Framed", 0, 0, 1064, 712);
        var name = view.m_UIIcon = Page.Box(root, "Game", 0, -273, 780, 50).Add<UIIcon>();
        (name.m_AssetType, name.SplitTitle) = (TappableHubAsset.eType.Vid, false);
        name.m_SingleLineAppName = Page.Words(name.Node, "Name", "", 0, 0, 780, 50, 26);
        var picture = Photo(root, "Film", 0, 30, 960, 540);
        view.m_VideoTapableButton = Large(view, picture);
        var screen = picture.Node.Add<UIScreen>();
        screen.m_VideoPlayer = picture.Node.Add<VideoPlayer>();
        screen.m_Picture = picture;
        var player = view.m_VideoPlayer = root.Add<VorelNetworkVideoPlayer>();
        player.m_Content = picture.Node;
        player.m_Screen = root.Add<PlayerScreenLoader>();
        player.m_Screen.m_CurrentScreen = screen;
        return Finished(root);
    }
}
