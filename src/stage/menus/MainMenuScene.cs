using Vorel.Curves;
using Vorel.Settings.UI;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;

namespace Velmora.Stage;

/// <summary>Ten horses in front of their stables. Two spaces overlap: signs and buttons in screen units, horses and stables in meters.</summary>
sealed class MainMenuScene : StageModule
{
    // Screen units per meter at the horses' distance: the carousel moves in units, the world in meters.
    const float UnitsPerMeter = MainMenuCharacterBehaviour.DEFAULT_CAMERA_SCALE_FACTOR;
    const float Spacing = Glade.Spacing * UnitsPerMeter;
    const float SignParallax = 0.62f, ButtonParallax = 0.91f;       // how fast things near the door and near the horse scroll by

    static readonly Vector3 cameraPosition = V(0, 2.2f, -9.2f);

    public override void Register(AssetRegistry registry) => registry.AddScene("MainMenu", () =>
    {
        var root = new Node("MainMenu");
        var view = root.Add<MainMenuView>();
        root.Add<SaveErrorNotice>();
        var camera = MenuCamera.Make(root, cameraPosition, V(0, 2.15f, 0), 34.4f);
        MenuCamera.AddLighting(camera, 0xFFF2D8, 0.98f, 0x8078C4, 0.60f, 0xDCE8F4, 0.011f);
        Glade.AddBackground(root).SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        view.m_ProgressionShader = GladeAtmosphere.Make(root);
        (view.m_CharacterCamera, view.m_CharacterCameraScale, view.m_CharacterCameraOffset) = (camera, 1 / UnitsPerMeter, cameraPosition);

        var ui = new Node("Signs", root);
        var carousel = Carousel(ui, view);
        var buttons = CornerButtons(ui, view);
        var fairy = Fairy(ui, view, carousel);
        var zoom = new Node("Zoom", root).Add<CarouselZoomController>();
        zoom.m_ZoomAnchor.m_ZoomableObject = new Node("Anchor", zoom.Node);
        (zoom.m_ZoomAnchor.m_ForwardZoomTime, zoom.m_ZoomAnchor.m_ReverseZoomTime) = (0.9f, 1.1f);
        ConfigureZoom(zoom, camera, V(0.1f, 1.75f, -6.2f));
        view.m_StableZoomController = zoom;
        var storeZoom = new Node("StoreZoom", root).Add<CarouselZoomController>();
        storeZoom.m_ZoomAnchor.m_ZoomableObject = new Node("Anchor", storeZoom.Node);
        (storeZoom.m_ZoomAnchor.m_ForwardZoomTime, storeZoom.m_ZoomAnchor.m_ReverseZoomTime) = (0.5f, 0.6f);
        ConfigureZoom(storeZoom, camera, V(0, 1.9f, -7.4f));
        view.m_StoreZoomControllers = [storeZoom];

        view.m_Screenshot = root.Add<CameraScreenshot>();
        // not the containers: they are measured by their colliders
        view.m_UIElements = [buttons, .. ui.FindAll<ScaleWhenCentered>(includeInactive: true).Select(it => it.Node)];
        view.m_LayersToIgnore = ["Character"];
        MenuState.SetAmbience(view);
        var voices = new Node("Voices", root).Add<CarouselVoiceoverEventHandler>();
        voices.SubjectsList = [view];
        new Node("FlowerVoices", ui).Add<BudBloomVoiceoverEventHandler>().SubjectsList = [.. carousel.Node.FindAll<ProgressionVine>(includeInactive: true)];
        view.m_VoiceoverEventHandler = voices;
        var carouselManager = carousel.Node.Find<CarouselItemManager>(includeInactive: true)!;
        fairy.SubjectsList = [view, carouselManager];
        CarouselHint.Make(ui, carouselManager);
        TouchSparkles.Make(ui, Vorel.TouchInput.TouchPriority.Interface5);
        var fairyTouch = TouchFeedback.Make(ui, default, 130, fairy.Node, "Fairy_Clap");
        (fairyTouch.FairyBehaviour, fairyTouch.ReleasesDrag) = (fairy, true);
        AddFireflies(root, view);
        BlurBehindPopups.Make(camera);
        Ui.Finish(ui);
        foreach (var world in ui.FindAll<WorldLayerMarker>(includeInactive: true)) world.Node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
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
        var root = new Node("Carousel", ui);
        var data = new Node("Horses", root).Add<CarouselScrollData>();
        var controller = root.Add<CarouselLockedItemController>();
        controller.InitialScrollData = data;
        controller.NbItemContainer = Herd.All.Length;
        controller._firstItemAtBegin = false;
        controller._fixedPadding = 0;
        controller._fixedColliderSize = new(Spacing, 620);
        controller._isLoopable = true;
        controller._snapItems = true;
        controller._snapSpeed = 1900;
        controller._scrollVelocity = 1900;
        controller._scrollThreshold = 0.025f;                        // of the width of two horses: a centimeter, the swipe of a small hand
        controller._velocityThreshold = 500;
        controller._detectButtonsInItemContainer = true;
        controller.MaxScrollableAngleInDegrees = 89;                 // arms swipe in arcs, and there is no other direction to go
        // slightly less than the horses need; otherwise the carousel would not know that it can turn
        float halfWidth = Spacing * (Herd.All.Length / 2f - 0.1f);
        controller._beginClippingPoint = new Node("Begin", root) { LocalPosition = V(-halfWidth, 0, 0) };
        controller._endClippingPoint = new Node("End", root) { LocalPosition = V(halfWidth, 0, 0) };
        controller.m_ScrollSFX = Sounds.Effect("UI_Scroll_1");
        controller.SFXSelectionItems = Sounds.All("UI_Scroll");

        var surface = new Node("Surface", root) { LocalPosition = V(0, 0, -1) };  // in front of the horses: a touch stops the carousel, a tap still reaches them
        surface.Add<BoxCollider>().Size = V(2400, 768, 1);
        var touch = surface.Add<ScrollTouchController>();
        touch.ScrollItemController = controller;
        touch.DraggingOutsideCancels = false;
        touch.DragDeltaTolerance = new(40, 40);                      // a small finger slips almost a centimeter when it taps

        var manager = new Node("Manager", root).Add<CarouselItemManager>();
        manager.m_ScrollItemController = controller;
        manager.SubjectsList = [controller];
        controller.SubjectsList = [manager];
        for (int i = 0; i < Herd.All.Length; i++) MakeHorse(data.Node, Herd.All[i], i);
        view.m_ScrollItemController = controller;
        return controller;
    }

    static void MakeHorse(Node list, Breed horse, int number)
    {
        var node = new Node($"{number:00}_{horse.Asset}", list);
        var item = node.Add<LockableCarouselScrollDataItem>();
        item._itemID = horse.Asset;
        (item.SfxDown, item.SfxTap) = (Sounds.Effect("UI_Down"), Sounds.Effect("UI_ItemTap"));
        var content = item.ToBeDisplayed = new Node("Shown", node);

        var front = new Node("Front", content);
        front.Add<WorldLayerMarker>();
        var assets = item.m_AssetController = content.Add<StableAssetController>();
        (assets.m_ForegroundLeftPresets, assets.m_ForegroundRightPresets) = Glade.Build(front, horse, number);
        assets.m_ParallaxAnchor = content;
        assets.m_ParallaxLayers = [AddParallax(front, 1 / UnitsPerMeter)];

        item.m_CharacterAnhcor = new Node("Place", content) { LocalPosition = V(0, 0, 0.55f) };
        item.LoadCharacter(horse.Id);
        var character = item.m_CharacterBehaviour!;
        character.m_ForwardPosition = V(-18, 0, -1.15f);
        character.Node.SetParent(node);
        character.Node.Add<WorldLayerMarker>();
        character.Node.Add<CarouselHorseLayout>().Horse = character;

        var hook = new Node("Board", content) { LocalPosition = V(0, 236, 0) };
        assets.m_ParallaxLayers.Add(AddParallax(hook, SignParallax));
        var board = new Node("Hung", hook);
        board.Add<LowerWhenCentered>().Anchor = content;            // the neighbors' boards would lie under the corner buttons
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

        var near = new Node("Near", content);
        assets.m_ParallaxLayers.Add(AddParallax(near, ButtonParallax));
        var start = new Node("Start", near) { LocalPosition = V(232, -226, -4) };
        var scaling = near.Add<ScaleWhenCentered>();
        scaling.Anchor = content;
        scaling.Shown = start;
        var halo = Ui.Sprite(start, "Halo", "Halo", 0, 0, 1);
        halo.Node.LocalScale = new(1.42f);
        item.m_StartGameButton = Ui.Button<CarouselButton>(start, "StartGameButton", "Play", 0, 0, 0, InterfaceAtlas.Buttons, 132, TouchPriority.Interface2);
        var hitArea = item.m_StartGameButton.Node.Get<BoxCollider>()!;
        (hitArea.Center, hitArea.Size) = (V(0, 11, 0), V(112, 114, 1));  // covers the halo or the lock's ring; a tap beside it selects the next horse
        AddPulse(halo.Node, 0.97f, 1.05f);
        halo.Node.Add<HideDuringTrophyHint>();

        var lockNode = item.m_LockVisual = new Node("Lock", start) { LocalPosition = V(0, 20, -3) };
        var progress = Ui.Sprite(lockNode, "Ring", "Ring0", 0, 0, 0, MenuAtlas.Path).Node.Add<EmberProgress>();
        (progress.Item, progress.Glow) = (item, Ui.Sprite(lockNode, "Glow", "Halo", 0, 0, 1).Node);
        AddPulse(progress.Glow, 1.46f, 1.56f);
        Ui.Sprite(lockNode, "Lock", "Lock", 0, 0, -1, MenuAtlas.Path).Node.Add<HideOthersWhileActive>().HiddenRenderer =
            item.m_StartGameButton.Node.Get<MeshRenderer>();
        var price = item.m_EmberPriceObject = new Node("Price", lockNode) { LocalPosition = V(0, -100, -13) };   // in front of the focus ring
        Ui.Sprite(price, "Tag", "Tag", 0, 0, 0, MenuAtlas.Path);
        item.m_AdjustVisuals = Price(price, 0);
        var tag = TouchFeedback.Make(price, V(0, -4, -1), 40, price, "UI_Down");      // apart from the button, or both would pass a swipe back and forth
        tag.Node.Get<BoxCollider>()!.Size = V(124, 32, 1);          // includes its ends; a tap beside it selects the next horse
        ForwardTouch.Make(tag, item.m_StartGameButton);
        item.m_ParticlesOnUnlock = ParticleBursts.Make(new Node("Sparks", start) { LocalPosition = V(-60, 40, -12) }, 0xFFB8E0, 80, 340);
        item.m_UnlockSFX = Sounds.Effect("Menu_Unlock");
        lockNode.Add<HideOthersWhileActive>().Others = [halo.Node];
        item.m_UnlockSequence = UnlockSequenceBuilder.Make(lockNode, price, front, horse);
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

    static CarouselParallaxLayer AddParallax(Node node, float parallax)
    {
        var it = node.Add<CarouselParallaxLayer>();
        it.m_Parallax = parallax;
        return it;
    }

    public static Pulse AddPulse(Node node, float from, float to)
    {
        var pulse = node.Add<Pulse>();
        pulse.m_PlayOnAwake = true;
        pulse.m_MinScale = from;
        pulse.m_MaxScale = to;
        pulse.m_Speed = MathF.Tau * 0.8f;
        return pulse;
    }

    static Node CornerButtons(Node ui, MainMenuView view)
    {
        var root = new Node("Corners", ui) { LocalPosition = V(0, 0, -20) };
        root.Add<HideBehindMoreGames>();
        view.m_TreeTopButton = Ui.CornerButton(root, "TreeTopButton", "Tree");
        var trophies = Ui.Button<TrophyButton>(root, "TrophyButton", "Trophy", -318, 302, 0, InterfaceAtlas.Buttons, 92, TouchPriority.Interface1);
        Ui.AnchorTo(trophies.Node, Edge.Left);
        var badge = trophies.m_NotificationSprite = Ui.Sprite(trophies.Node, "Badge", "Badge", 40, 38, -1, MenuAtlas.Path);
        trophies.m_NotificationText = Ui.Label(badge.Node, "Number", "", 0, 0, 34, 26, 19, 0xFFFFFF).Node.Get<WorldText>();
        AddPulse(badge.Node, 1, 1.25f);
        view.m_TrophyButton = trophies;
        var grownUps = Ui.Button<InfoMenuButton>(root, "SettingsButton", "GrownUps", -446, -318, 0, InterfaceAtlas.Buttons, 56, TouchPriority.Interface1);
        Ui.AnchorTo(grownUps.Node, Edge.Left);
        view._settingButton = grownUps;
        grownUps.ActionKey = MainMenuView.GO_TO_SETTINGS_ACTION;
        grownUps._showLeavingAgeGate = false;
        var gift = view.m_DailyRewardNotification = Ui.Sprite(view.m_TreeTopButton.Node, "Gift", "Gift", 42, -36, -1).Node;
        gift.LocalScale = new(0.5f);
        gift.Active = false;
        view.m_EmberUI = Ui.Embers(root);
        PayoffUi.AddTouchFeedback(view.m_EmberUI);
        return root;
    }

    static MainMenuFairyGuideBehaviour Fairy(Node ui, MainMenuView view, CarouselScrollItemController carousel)
    {
        var root = new Node("Fairy", ui) { LocalScale = V(1, 1, 0.4f) };           // flat enough to stay behind the trees of the loading screen
        var anchors = new Node("FairyPlaces", ui);
        var it = root.Add<MainMenuFairyGuideBehaviour>();
        it.m_ScrollItemController = carousel;
        Node AddAnchor(string name, float x, float y, Edge edge = Edge.None)
        {
            var node = new Node(name, anchors) { LocalPosition = V(x, y, -90) };
            Ui.AnchorTo(node, edge);
            return node;
        }
        it.m_OffscreenAnchor = AddAnchor("Offscreen", 600, 150, Edge.Right);
        it.m_FlyingLookAt = AddAnchor("LookAt", 0, 0);
        it.m_FlyingLookAt.LocalPosition = V(0, 0, -3000);
        (it.m_CenterRightAnchor, it.m_CenterLeftAnchor) = (AddAnchor("CenterRight", 245, 40), AddAnchor("CenterLeft", -245, 40));  // between the horses
        (it.m_TopRightAnchor, it.m_TopLeftAnchor) = (AddAnchor("TopRight", 392, 166, Edge.Right), AddAnchor("TopLeft", -392, 156, Edge.Left));
        (it.m_TrophyAnchor, it.m_OffScreenTrophyAnchor) = (AddAnchor("Trophy", -412, 150, Edge.Left), AddAnchor("OffscreenTrophy", -660, 300, Edge.Left));
        it.m_TrophyAnchorFromOffScreenTrophy = it.m_TrophyAnchor;
        it.m_PulseHintTransform = AddAnchor("TrophyPulse", -318, 302, Edge.Left);
        var pulse = new Node("Pulse", anchors);
        Ripples.Make(pulse, 190, 1, 1.5f);
        it.m_PulseHint = pulse.Add<PulseTapHint>();
        root.Add<HideFairyBehindMoreGames>().Guide = it;
        it.m_LoopAroundStable = new Node("Loop", anchors).Add<BezierPath>();
        it.m_LoopAroundStable._points = [V(392, 166, -90), V(250, 420, -90), V(-250, 420, -90), V(-330, 120, -90), V(-400, -140, -90),
            V(-120, -260, -90), V(120, -200, -90),
            V(400, -120, -90), V(470, 40, -90), V(392, 166, -90)];
        view.m_FairyGuide = it;
        return it;
    }

    static void AddFireflies(Node root, MainMenuView view)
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
        it.IsPrewarmed = true;
        it.MaxParticles = 60;
        it.ColorOverLifetime = new((0, ToColor(Hex(0xFFF2B0), 0)), (0.3f, ToColor(Hex(0xFFF2B0), 0.9f)), (0.7f, ToColor(Hex(0xFFE8C0), 0.8f)),
            (1, ToColor(Hex(0xFFF2B0), 0)));
        it.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        view.m_ParticleMaterials = [it.SharedMaterial];
        node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
    }
}
