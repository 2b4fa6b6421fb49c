using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Trophy list in front of the misty stables: rewards to collect at the top, open trophies below.</summary>
sealed class TrophyScene : StageModule
{
    const float BarWidth = 310;

    public override void Register(AssetRegistry registry)
    {
        registry.AddTemplate(TrophyMenuView.RESOURCE_PATH_BANNER_IPHONE, Banner);
        registry.AddTemplate(TrophyMenuView.RESOURCE_PATH_BANNER_IPAD, Banner);
        registry.AddScene("TrophyMenu", () =>
        {
            var root = new Node("TrophyMenu");
            var view = root.Add<TrophyMenuView>();
            var camera = MenuCamera.Make(root, V(0, 2.2f, -9.2f), V(0, 2.15f, 0), 34.4f);
            MenuCamera.AddLighting(camera, 0xFFE8C8, 0.86f, 0x7868B8, 0.55f, 0xD8C8E4, 0.016f);
            AddBlur(camera);                                                // keeps attention on the list
            var node = new Node("Place", root);
            Glade.AddBackground(node);
            for (int i = -2; i <= 2; i++)
            {
                var (left, right) = Glade.Build(new Node("Front", node) { LocalPosition = V(i * Glade.Spacing, 0, 0) }, Herd.All[i + 4], i + 4);
                for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == (i & 3), k == (i + 1 & 3));
            }

            var window = new Node("List", root) { LocalPosition = V(-8, -70, 0) };
            window.Add<BoxCollider>().Size = V(1200, 640, 1);
            var content = new Node("Content", window);
            view.m_Collider = content.Add<BoxCollider>();
            var list = view.m_Scroller = window.Add<ExtendedScrollableView>();
            list.ScrollingObject = content;
            view.m_Shelf = MedalShelf.Make(content);
            view.m_Divider = Ui.Sprite(content, "Divider", "Divider", atlas: MenuAtlas.Path).Node;
            view.m_RendererNamesToIgnore = ["Shade", "Medal", "Halo", "CollectButton", "Sign", "Burning", "Embers", "Amount"];
            MenuState.SetAmbience(view);
            view.m_BurnSFX = Sounds.Effect("Trophy_Burn");
            AddScrollBar(view, root, list);

            var ui = new Node("Signs", root) { LocalPosition = V(0, 0, -40) };
            var title = new Node("Title", root) { LocalPosition = V(0, 0, -40) };        // its text is measured while the buttons are inactive
            Ui.Sprite(title, "Ribbon", "Ribbon", 0, 314, 0, MenuAtlas.Path);
            Ui.Sprite(title, "Cup", "Cup", -66, 318, -1, MenuAtlas.Path);
            view.m_TotalTrophyCounter = Ui.Label(title, "Total", "", 24, 318, 130, 44, 26, 0xFFFAEC, z: -1);
            UiEffects.OutlinedText(view.m_TotalTrophyCounter.Node, 0x7A3A1E);
            view.m_MainMenuButton = Ui.CornerButton(ui, "MainMenuButton", "Home");
            HomeButtonHint.Make(view.m_MainMenuButton).Trophies = view;
            view.m_EmberUI = Ui.Embers(ui);
            view.m_EmberUI.m_PlayEmberTallySFX = true;
            AddFairy(view, root);
            new Node("Voices", root).Add<AchievementVoiceoverEventHandler>().SubjectsList = [view];
            view.m_UIElements = [ui];
            view.m_Screenshot = root.Add<CameraScreenshot>();
            view.m_CollectCompleteSFX = Sounds.Effect("Trophy_Collected");
            Ui.Finish(root);
            node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        });
    }

    // She points at the first trophy's button. Meanwhile the list cannot be scrolled, but every button can be pressed.
    static void AddFairy(TrophyMenuView view, Node root)
    {
        // outside the widest window; anchored to its edge, she would leave the button whenever the window changes
        var anchor = new Node("Fairy", root) { LocalPosition = V(1070, 120, -90) };
        view.m_FairyGuide = anchor.Add<FairyGuideBehaviour>();
        view.m_FairyGuidOffsetX = V(142, -6, -50);                                        // beside the strip, not in front of it
        TouchFeedback.Make(root, default, 150, anchor, "Fairy_Clap").FairyBehaviour = view.m_FairyGuide;
        var blocker = new Node("Rest", root) { LocalPosition = V(0, 0, -35), Active = false };
        blocker.Add<BoxCollider>().Size = V(3000, 1000, 1);
        view.m_Touchblocker = blocker.Add<TouchBlocker>();
        view.m_Touchblocker.Priority = TouchPriority.Interface3;
        var pulse = new Node("Pulse", root) { LocalPosition = V(0, 0, -60) };
        Ripples.Make(pulse, 190, 1, 1.5f);
        view.m_PulseHint = pulse.Add<PulseTapHint>();
    }

    public static BlurEffect AddBlur(Camera camera)
    {
        var it = camera.Node.Add<BlurEffect>();
        it.m_DownSample = true;
        it.m_Iterations = 4;
        it.m_BlurSpread = 0.7f;
        return it;
    }

    // A snail on a rail that shows the position in the list and can be dragged.
    static void AddScrollBar(TrophyMenuView view, Node root, ExtendedScrollableView list)
    {
        var bar = view.m_ScrollBar = new Node("ScrollBar", root) { LocalPosition = V(446, -70, -2) };
        Ui.Sprite(bar, "Rail", "Rail", atlas: MenuAtlas.Path);
        list.m_ScrollBar = Ui.Sprite(bar, "Grip", "Grip", z: -1, atlas: MenuAtlas.Path).Node;
        (list.m_BarOffsetUpper, list.m_BarOffsetLower) = (V(0, 212, -1), V(0, -212, -1));
        bar.Add<BoxCollider>().Size = V(84, 572, 1);
        var scrollBar = bar.Add<TrophyScrollBar>();
        scrollBar.m_Scroller = list;
        scrollBar.m_TouchPriority = TouchPriority.Interface5;
        scrollBar.m_HandleMultiTouches = true;                       // a thumb may rest on the edge of the screen
    }

    static Node Banner()
    {
        var root = new Node("Banner");
        var it = root.Add<MenuTrophyBanner>();
        var content = it.m_AssetRoot = new Node("All", root);
        Ui.Sprite(content, "Shade", "StripShade", 0, 0, 0.2f, MenuAtlas.Path);
        Ui.Sprite(content, "Face", "StripFace", atlas: MenuAtlas.Path);
        it.m_Borders = [Ui.Sprite(content, "Edge", "StripEdge", z: -0.1f, atlas: MenuAtlas.Path)];
        var medal = new Node("Prize", content) { LocalPosition = V(-330, 3, 0), LocalScale = V(0.9f, 0.9f, 1) };   // its ribbons end before the edge
        it.m_TierIcon = Ui.Sprite(medal, "Medal", "MedallionBronze", 0, 0, -0.5f, MenuAtlas.Path);
        var icon = content.Add<TrophyBannerIcon>();
        (icon.Banner, icon.Sounds) = (it, Sounds.All("Stable_EmberTap"));
        icon.Icon = Ui.Sprite(medal, "Sign", TrophyBannerIcon.SpritePrefix + "RIDE", 0, 12, -0.7f, MenuAtlas.Path);
        content.Add<BoxCollider>().Size = V(MenuAtlas.StripWidth, MenuAtlas.StripHeight - 20, 1);
        it.m_Title = Ui.Label(content, "Title", "", -262, 30, 440, 40, 21, 0x5A2E28);
        it.m_Title.Node.Get<WorldText>()!.Alignment = Alignment.Left;

        var description = new Node("Description", content) { LocalPosition = V(-262, -2, -0.5f) };
        description.Add<FlatCollider>().Size = new(440, 26);
        var text = new Node("Text", description).Add<WorldText>();
        text.Alignment = Alignment.Left;
        text.FontSize = 10;
        text.Scale = 20;
        text.Color = ToColor(Hex(0x8A7464));
        text.Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Regular")!;
        it.m_Description = description.Add<ScrollingText>();
        it.m_Description.m_TextMesh = text;
        it.m_Description.m_ScrollingSpeed = 40;

        it.m_CollectionCounter = UiEffects.FloatingAmount(root, V(300, 0, -8), 1.4f, 1.7f);

        var bar = new Node("BarPlace", content) { LocalPosition = V(-93, -34, -0.5f) };
        Ui.Sprite(bar, "Groove", "BarBack", atlas: MenuAtlas.Path);
        it.m_MiddleUncompletedBar = new Node("Whole", bar) { LocalScale = V(BarWidth / MenuAtlas.BarPieceWidth, 1, 1) };
        it.m_Bar = new Node("Bar", bar) { LocalPosition = V(-BarWidth / 2, 0, -0.1f) };
        Ui.Sprite(it.m_Bar, "Left", "BarLeft", -4, 0, 0, MenuAtlas.Path);
        it.m_Centre = new Node("Centre", it.m_Bar);
        it.m_MiddleBarAssetRenderer = Ui.Sprite(it.m_Centre, "Middle", "BarMiddle", MenuAtlas.BarPieceWidth / 2,
            atlas: MenuAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_Right = new Node("Right", it.m_Bar);
        it.m_EdgeAssetRenderer = Ui.Sprite(it.m_Right, "End", "BarRight", 4, 0, 0, MenuAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_Fraction = Ui.Label(bar, "Fraction", "", 0, 0, 160, 24, 14, 0xFFFFFF, z: -1);
        UiEffects.OutlinedText(it.m_Fraction.Node);                                        // half of it lies on the light bar

        var reward = it.m_RewardAnchor = new Node("Reward", content) { LocalPosition = V(300, 0, -0.5f) };
        Ui.Sprite(reward, "Tag", "Tag", atlas: MenuAtlas.Path);
        Ui.Sprite(reward, "Ember", "Ember", -38, 0, -0.2f).Node.LocalScale = new(0.85f);
        it.m_RewardValue = Ui.Label(reward, "Value", "", 14, 0, 84, 30, 19, 0x3E2148);

        var buttonAnchor = new Node("Take", content) { LocalPosition = V(300, 0, -1) };
        it.m_CollectButton = Ui.Button<ListButton>(buttonAnchor, "CollectButton", "Gift", 0, 0, 0, InterfaceAtlas.Buttons, 96, TouchPriority.Interface2);
        it.m_CollectButton.SwallowsTouches = false;                  // the same finger may scroll the list
        it.m_Halo = Ui.Sprite(it.m_CollectButton.Node, "Halo", "Halo", z: 0.2f).Node;
        it.m_Pulse = MainMenuScene.AddPulse(it.m_Halo, 0.97f, 1.05f);
        it.m_BounceIn = Bounce(root, buttonAnchor, 0.01f, 1);
        it.m_BounceOut = Bounce(root, buttonAnchor, 0.92f, 1);
        it.m_TargetScale = new(0.01f);
        it.m_Duration = 0.25f;
        it.m_CollectBanner = PayoffUi.Banner(root, null, false);
        Ui.Finish(root);
        // keeps their shaders: the banner can burn, the text has an outline
        it.m_CollectBanner.m_Renderer!.Node.Layer = it.m_CollectionCounter.m_Text.Node.Layer = Layers.IndexOf(ExtendedScrollableView.LAYER_TO_PRESERVE_SHADER);
        return root;
    }

    static BouncyScale Bounce(Node root, Node item, float from, float to)
    {
        var it = root.Add<BouncyScale>();
        it.m_ItemToScale = item;
        it.m_StartScale = new(from);
        it.m_EndScale = new(to);
        it.m_TimeBounceToEnd = 0.15f;
        it.m_BounceValues = [new() { Scale = new(to * 1.2f), TimeToBounce = 0.25f, EaseType = Ease.OutQuad }];
        return it;
    }
}
