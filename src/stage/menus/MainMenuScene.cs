using Vorel.Curves;
using Vorel.Settings.UI;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;

namespace Velmora.Stage;

/// <summary>Ten horses in front of their stables. Two spaces overlap: signs and buttons in screen units, horses and stables in meters.</summary>
sealed class MainMenuScene : StageModule
{
    // Screen units per meter at the horses' distance: the carousel moves in units, the world in meters.
    const float UnitsPerMetre = MainMenuCharacterBehaviour.DEFAULT_CAMERA_SCALE_FACTOR;
    const float Spacing = Glade.Spacing * UnitsPerMetre;
    const float SignParallax = 0.62f, ButtonParallax = 0.91f;       // how fast things near the door and near the horse scroll by

    static readonly Vector3 cameraPosition = V(0, 2.2f, -9.2f);

    public override void Register(AssetRegistry registry) => registry.AddScene("MainMenu", () =>
    {
        var root = new Node("MainMenu");
        var view = root.Add<MainMenuView>();
        root.Add<SaveErrorNotice>();
        var camera = MenuCamera.Make(root, cameraPosition, V(0, 2.15f, 0), 34.4f);
        MenuCamera.AddLighting(camera, 0xFFF2D8, 0.98f, 0x8078C4, 0.60f, 0xDCE8F4, 0.011f);
        Glade.Distance(root).SetLayer(Layers.IndexOf("Character"), below: true);
        view.m_ProgressionShader = GladeAtmosphere.Make(root);
        (view.m_CharacterCamera, view.m_CharacterCameraScale, view.m_CharacterCameraOffset) = (camera, 1 / UnitsPerMetre, cameraPosition);

        var ui = new Node("Signs", root);
        var carousel = Carousel(ui, view);
        var buttons = CornerButtons(ui, view);
        var fairy = Fairy(ui, view, carousel);
        var zoom = new Node("Zoom", root).Add<CarouselZoomController>();
        zoom.m_ZoomAnchor.m_ZoomableObject = new Node("Anchor", zoom.Node);
        (zoom.m_ZoomAnchor.m_ForwardZoomTime, zoom.m_ZoomAnchor.m_ReverseZoomTime) = (0.9f, 1.1f);
        ConfigureZoom(zoom, camera, V(0.1f, 1.75f, -6.2f));
        view.m_StableZoomController = zoom;
        var store = new Node("StoreZoom", root).Add<CarouselZoomController>();
        store.m_ZoomAnchor.m_ZoomableObject = new Node("Anchor", store.Node);
        (store.m_ZoomAnchor.m_ForwardZoomTime, store.m_ZoomAnchor.m_ReverseZoomTime) = (0.5f, 0.6f);
        ConfigureZoom(store, camera, V(0, 1.9f, -7.4f));
        view.m_StoreZoomControllers = [store];

        view.m_Screenshot = root.Add<CameraScreenshot>();
        // not the containers: they are measured by their colliders
        view.m_UIElements = [buttons, .. ui.FindAll<ScaleWhenCentered>(inactive: true).Select(it => it.Node)];
        view.m_LayersToIgnore = ["Character"];
        MenuState.SetAmbience(view);
        var voices = new Node("Voices", root).Add<CarouselVoiceoverEventHandler>();
        voices.SubjectsList = [view];
        new Node("FlowerVoices", ui).Add<BudBloomVoiceoverEventHandler>().SubjectsList = [.. carousel.Node.FindAll<ProgressionVine>(inactive: true)];
        view.m_VoiceoverEventHandler = voices;
        var turning = carousel.Node.Find<CarouselItemManager>(inactive: true)!;
        fairy.SubjectsList = [view, turning];
        CarouselHint.Make(ui, turning);
        TouchSparkles.Make(ui, Vorel.TouchInput.TouchPriority.Interface5);
        var tickled = TouchFeedback.Make(ui, default, 130, fairy.Node, "Fairy_Clap");
        (tickled.m_Fairy, tickled.m_ReleasesDrag) = (fairy, true);
        Fireflies(root, view);
        BlurBehindPopups.Make(camera);
        Ui.Finish(ui);
        foreach (var world in ui.FindAll<WorldLayerMarker>(inactive: true)) world.Node.SetLayer(Layers.IndexOf("Character"), below: true);
    });

    static void ConfigureZoom(CarouselZoomController zoom, Camera camera, Vector3 to)
    {
        var it = zoom.m_CharacterCamera;
        it.m_ZoomableObject = camera.Node;
        it.m_ZoomPosition = to;
        it.m_IsScalable = false;
        (it.m_ForwardZoomTime, it.m_ReverseZoomTime) = (zoom.m_ZoomAnchor.m_ForwardZoomTime, zoom.m_ZoomAnchor.m_ReverseZoomTime);
        (it.m_ForwardEasing, it.m_ReverseEasing) = (Ease.InOutQuad, Ease.InOutQuad);
    }

    static CarouselLockedItemController Carousel(Node ui, MainMenuView view)
    {
        var home = new Node("Carousel", ui);
        var data = new Node("Horses", home).Add<CarouselScrollData>();
        var tray = home.Add<CarouselLockedItemController>();
        tray.InitialScrollData = data;
        tray.NbItemContainer = Herd.All.Length;
        tray._firstItemAtBegin = false;
        tray._fixedPadding = 0;
        tray._fixedColliderSize = new(Spacing, 620);
        tray._isLoopable = true;
        tray._snapItems = true;
        tray._snapSpeed = 1900;
        tray._scrollVelocity = 1900;
        tray._scrollThreshold = 0.025f;                              // of the width of two horses: a centimeter, the swipe of a small hand
        tray._velocityThreshold = 500;
        tray._detectButtonsInItemContainer = true;
        tray.MaxScrollableAngleInDegrees = 89;                       // arms swipe in arcs, and there is no other direction to go
        // slightly less than the horses need; otherwise the carousel would not know that it can turn
        float half = Spacing * (Herd.All.Length / 2f - 0.1f);
        tray._beginClippingPoint = new Node("Begin", home) { LocalPosition = V(-half, 0, 0) };
        tray._endClippingPoint = new Node("End", home) { LocalPosition = V(half, 0, 0) };
        tray.m_ScrollSFX = Sounds.Effect("UI_Scroll_1");
        tray.SFXSelectionItems = Sounds.All("UI_Scroll");

        var surface = new Node("Surface", home) { LocalPosition = V(0, 0, -1) };       // in front of the horses: stops them, then passes on a tap
        surface.Add<BoxCollider>().Size = V(2400, 768, 1);
        var touch = surface.Add<ScrollTouchController>();
        touch.ScrollItemController = tray;
        touch.DraggingOutsideCancels = false;
        touch.DragDeltaTolerance = new(40, 40);                      // a small finger slips almost a centimeter when it taps

        var manager = new Node("Manager", home).Add<CarouselItemManager>();
        manager.m_ScrollItemController = tray;
        manager.SubjectsList = [tray];
        tray.SubjectsList = [manager];
        for (int i = 0; i < Herd.All.Length; i++) MakeHorse(data.Node, Herd.All[i], i);
        view.m_ScrollItemController = tray;
        return tray;
    }

    static void MakeHorse(Node list, Breed horse, int number)
    {
        var node = new Node($"{number:00}_{horse.Asset}", list);
        var item = node.Add<LockableCarouselScrollDataItem>();
        item._itemID = horse.Asset;
        (item.SfxDown, item.SfxTap) = (Sounds.Effect("UI_Down"), Sounds.Effect("UI_ItemTap"));
        var shown = item.ToBeDisplayed = new Node("Shown", node);

        var front = new Node("Front", shown);
        front.Add<WorldLayerMarker>();
        var assets = item.m_AssetController = shown.Add<StableAssetController>();
        (assets.m_ForegroundLeftPresets, assets.m_ForegroundRightPresets) = Glade.Build(front, horse, number);
        assets.m_ParallaxAnchor = shown;
        assets.m_ParallaxLayers = [AddParallax(front, 1 / UnitsPerMetre)];

        item.m_CharacterAnhcor = new Node("Place", shown) { LocalPosition = V(0, 0, 0.55f) };
        item.LoadCharacter(horse.Id);
        var body = item.m_CharacterBehaviour!;
        body.m_ForwardPosition = V(-18, 0, -1.15f);
        body.Node.SetParent(node);
        body.Node.Add<WorldLayerMarker>();
        body.Node.Add<CarouselHorseLayout>().m_Horse = body;

        var hook = new Node("Board", shown) { LocalPosition = V(0, 236, 0) };
        assets.m_ParallaxLayers.Add(AddParallax(hook, SignParallax));
        var board = new Node("Hung", hook);
        board.Add<LowerWhenCentered>().m_Anchor = shown;            // the neighbors' boards would lie under the corner buttons
        Ui.Sprite(board, "Plank", "Board", 0, 0, 0, MenuAtlas.Path);
        assets.m_Symbol = Ui.Sprite(board, "Symbol", "SymbolLily", -88, 0, -1, MenuAtlas.Path);
        assets.m_Scoreboard = board.Add<StableScoreboard>();
        assets.m_Scoreboard.m_NameText = Ui.Label(board, "Name", "", 10, 0, 138, 44, 26, 0xFFF8E4);
        var record = assets.m_Scoreboard.m_ScorePlate = Ui.Sprite(board, "Record", "Record", 0, -50, 0.5f, MenuAtlas.Path).Node;
        assets.m_Scoreboard.m_ScoreText = Ui.Label(record, "Score", "", 14, -6, 62, 26, 18, 0xFFF8E4);
        assets.m_Medal = Ui.Sprite(board, "Medal", "MedallionPlain", 124, -24, -2, MenuAtlas.Path);
        assets.m_Medal.Node.LocalScale = new(0.5f);
        assets.m_Vine = Vines.Make(board, horse);
        (assets.m_EndlessUnlockedJingle, assets.m_EndlessCoinFlip) =
            (Sounds.Music("VlM_Jingle_EndlessUnlocked"), Sounds.Effect("Menu_CoinFlip"));
        assets.m_EndlessModeParticles = ParticleBursts.Make(new Node("Feast", board) { LocalPosition = V(124, -24, -10) }, 0xFFE27A, 26, 120);

        var near = new Node("Near", shown);
        assets.m_ParallaxLayers.Add(AddParallax(near, ButtonParallax));
        var start = new Node("Start", near) { LocalPosition = V(232, -226, -4) };
        var turn = near.Add<ScaleWhenCentered>();
        turn.m_Anchor = shown;
        turn.m_Shown = start;
        var halo = Ui.Sprite(start, "Halo", "Halo", 0, 0, 1);
        halo.Node.LocalScale = new(1.42f);
        item.m_StartGameButton = Ui.Button<CarouselButton>(start, "StartGameButton", "Play", 0, 0, 0, InterfaceAtlas.Buttons, 132, TouchPriority.Interface2);
        var reach = item.m_StartGameButton.Node.Get<BoxCollider>()!;
        (reach.Center, reach.Size) = (V(0, 11, 0), V(112, 114, 1));   // covers the halo or the lock's ring; a tap beside it selects the next horse
        AddPulse(halo.Node, 0.97f, 1.05f);
        halo.Node.Add<HideDuringTrophyHint>();

        var gate = item.m_LockVisual = new Node("Lock", start) { LocalPosition = V(0, 20, -3) };
        var savings = Ui.Sprite(gate, "Ring", "Ring0", 0, 0, 0, MenuAtlas.Path).Node.Add<EmberProgress>();
        (savings.m_Item, savings.m_Glow) = (item, Ui.Sprite(gate, "Glow", "Halo", 0, 0, 1).Node);
        AddPulse(savings.m_Glow, 1.46f, 1.56f);
        Ui.Sprite(gate, "Lock", "Lock", 0, 0, -1, MenuAtlas.Path).Node.Add<HideOthersWhileActive>().m_Face = item.m_StartGameButton.Node.Get<MeshRenderer>();
        var price = item.m_EmberPriceObject = new Node("Price", gate) { LocalPosition = V(0, -100, -13) };       // in front of the focus ring
        Ui.Sprite(price, "Tag", "Tag", 0, 0, 0, MenuAtlas.Path);
        item.m_AdjustVisuals = Price(price, 0);
        var tag = TouchFeedback.Make(price, V(0, -4, -1), 40, price, "UI_Down");      // apart from the button, or both would pass a swipe back and forth
        tag.Node.Get<BoxCollider>()!.Size = V(124, 32, 1);          // includes its ends; a tap beside it selects the next horse
        ForwardTouch.Make(tag, item.m_StartGameButton);
        item.m_ParticlesOnUnlock = ParticleBursts.Make(new Node("Sparks", start) { LocalPosition = V(-60, 40, -12) }, 0xFFB8E0, 80, 340);
        item.m_UnlockSFX = Sounds.Effect("Menu_Unlock");
        gate.Add<HideOthersWhileActive>().m_Others = [halo.Node];
        item.m_UnlockSequence = UnlockSequenceBuilder.Make(gate, price, front, horse);
    }

    /// <summary>An ember and a number, centered together.</summary>
    public static AdjustToCenter Price(Node tag, float y)
    {
        var ember = Ui.Sprite(tag, "Ember", "Ember", -38, y, -1).Node;
        ember.LocalScale = new(0.85f);
        var amount = Ui.Label(tag, "Amount", "3000", 14, y, 84, 30, 19, 0x3E2148, z: -1).Node;
        var it = tag.Add<AdjustToCenter>();
        it.m_LeftVisual = ember.GetOrAdd<MeshRenderer>();
        it.m_RightVisual = amount.Get<WorldText>();
        it.m_OffsetBetween = 22;
        return it;
    }

    static CarouselParallaxLayer AddParallax(Node node, float pace)
    {
        var it = node.Add<CarouselParallaxLayer>();
        it.m_Parallax = pace;
        return it;
    }

    public static void AddPulse(Node node, float from, float to)
    {
        var pulse = node.Add<Pulse>();
        pulse.m_PlayOnAwake = true;
        pulse.m_MinScale = from;
        pulse.m_MaxScale = to;
        pulse.m_Speed = MathF.Tau * 0.8f;
    }

    static Node CornerButtons(Node ui, MainMenuView view)
    {
        var home = new Node("Corners", ui) { LocalPosition = V(0, 0, -20) };
        home.Add<HideBehindMoreGames>();
        view.m_TreeTopButton = Ui.CornerButton(home, "TreeTopButton", "Tree");
        var trophies = Ui.Button<TrophyButton>(home, "TrophyButton", "Trophy", -318, 302, 0, InterfaceAtlas.Buttons, 92, TouchPriority.Interface1);
        Ui.AnchorTo(trophies.Node, Edge.Left);
        var badge = trophies.m_NotificationSprite = Ui.Sprite(trophies.Node, "Badge", "Badge", 40, 38, -1, MenuAtlas.Path);
        trophies.m_NotificationText = Ui.Label(badge.Node, "Number", "", 0, 0, 34, 26, 19, 0xFFFFFF).Node.Get<WorldText>();
        AddPulse(badge.Node, 1, 1.25f);
        view.m_TrophyButton = trophies;
        var grownUps = Ui.Button<InfoMenuButton>(home, "SettingsButton", "GrownUps", -446, -318, 0, InterfaceAtlas.Buttons, 56, TouchPriority.Interface1);
        Ui.AnchorTo(grownUps.Node, Edge.Left);
        view._settingButton = grownUps;
        grownUps.ActionKey = MainMenuView.GO_TO_SETTINGS_ACTION;
        grownUps._showLeavingAgeGate = false;
        var gift = view.m_DailyRewardNotification = Ui.Sprite(view.m_TreeTopButton.Node, "Gift", "Gift", 42, -36, -1).Node;
        gift.LocalScale = new(0.5f);
        gift.Active = false;
        view.m_EmberUI = Ui.Embers(home);
        PayoffUi.AddTouchFeedback(view.m_EmberUI);
        return home;
    }

    static MainMenuFairyGuideBehaviour Fairy(Node ui, MainMenuView view, CarouselScrollItemController carousel)
    {
        var home = new Node("Fairy", ui) { LocalScale = V(1, 1, 0.4f) };           // flat enough to stay behind the trees of the loading screen
        var places = new Node("FairyPlaces", ui);
        var it = home.Add<MainMenuFairyGuideBehaviour>();
        it.m_ScrollItemController = carousel;
        Node At(string name, float x, float y, Edge edge = Edge.None)
        {
            var node = new Node(name, places) { LocalPosition = V(x, y, -90) };
            Ui.AnchorTo(node, edge);
            return node;
        }
        it.m_OffscreenAnchor = At("Offscreen", 600, 150, Edge.Right);
        it.m_FlyingLookAt = At("LookAt", 0, 0);
        it.m_FlyingLookAt.LocalPosition = V(0, 0, -3000);
        (it.m_CenterRightAnchor, it.m_CenterLeftAnchor) = (At("CenterRight", 245, 40), At("CenterLeft", -245, 40));          // between the horses
        (it.m_TopRightAnchor, it.m_TopLeftAnchor) = (At("TopRight", 392, 166, Edge.Right), At("TopLeft", -392, 156, Edge.Left));
        (it.m_TrophyAnchor, it.m_OffScreenTrophyAnchor) = (At("Trophy", -412, 150, Edge.Left), At("OffscreenTrophy", -660, 300, Edge.Left));
        it.m_TrophyAnchorFromOffScreenTrophy = it.m_TrophyAnchor;
        it.m_PulseHintTransform = At("TrophyPulse", -318, 302, Edge.Left);
        var pulse = new Node("Pulse", places);
        Ripples.Make(pulse, 190, 1, 1.5f);
        it.m_PulseHint = pulse.Add<PulseTapHint>();
        home.Add<HideFairyBehindMoreGames>().m_Guide = it;
        it.m_LoopAroundStable = new Node("Loop", places).Add<BezierPath>();
        it.m_LoopAroundStable._points = [V(392, 166, -90), V(250, 420, -90), V(-250, 420, -90), V(-330, 120, -90), V(-400, -140, -90),
            V(-120, -260, -90), V(120, -200, -90),
            V(400, -120, -90), V(470, 40, -90), V(392, 166, -90)];
        view.m_FairyGuide = it;
        return it;
    }

    static void Fireflies(Node root, MainMenuView view)
    {
        var node = new Node("Fireflies", root) { LocalPosition = V(0, 2, -1) };
        var it = node.Add<Particles>();
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(16, 4, 5);
        it.EmissionRate = 9;
        it.Lifetime = ParticleValue.Between(3, 6);
        it.StartSize = ParticleValue.Between(0.05f, 0.14f);
        it.StartSpeed = 0.12f;
        it.Velocity = V(0.14f, 0, 0);
        it.Gravity = ParticleValue.Between(-0.012f, 0.012f);             // one rises, another sinks
        it.StartsWarm = true;
        it.MaxParticles = 60;
        it.ColorOverLifetime = new((0, ToColor(Hex(0xFFF2B0), 0)), (0.3f, ToColor(Hex(0xFFF2B0), 0.9f)), (0.7f, ToColor(Hex(0xFFE8C0), 0.8f)), (1, ToColor(Hex(0xFFF2B0), 0)));
        it.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        view.m_ParticleMaterials = [it.SharedMaterial];
        node.SetLayer(Layers.IndexOf("Character"), below: true);
    }
}
