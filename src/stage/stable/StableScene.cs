namespace Velmora.Stage;

/// <summary>The stable: an activity wheel, a shelf, and a horse.</summary>
sealed class StableScene : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("Stable", () =>
    {
        var root = new Node("Stable");
        var view = root.Add<StableView>();
        var ui = new Node("Signs", root) { LocalPosition = V(0, 0, 180) };            // popups open in front of all of them

        var backdrop = view.m_BgAnchor = new Node("Backdrop", root);
        var zoom = new Node("Zoom", backdrop);
        var behindHorse = new Node("BehindHorse", zoom);
        var cameras = StableCameraRig.Make(root, zoom);
        view.m_BackgroundSetUP = StableRoom.Build(new("Place", root) { LocalPosition = V(0, StableCameraRig.FloorY, 0) });
        view.m_BackgroundSetUP.m_SkyCamera = cameras.RoomCamera;
        view.m_CharacterCamera = cameras.HorseCamera;

        var stand = new Node("Stand", root) { LocalPosition = V(-0.24f, StableCameraRig.FloorY, 0.35f) };
        var horse = view.m_CharacterAnchor = new Node("Horse", new Node("Pose", stand) { LocalAngles = V(0, 150, 0) });
        view.m_CharacterRotation = MakeRotation(ui, horse);
        Petting.Make(ui, V(0, 20, 130), 320, 400, Vorel.TouchInput.TouchPriority.Lowest, swallowsTouches: false).HorseRoot = horse;
        var screenshot = new Node("Screenshot", root).Add<CameraScreenshot>();

        var shelf = new Shelf(ui, screenshot);
        var meter = view.m_StableHappinessController = StableEnergyMeter.Make(ui);
        var games = new StableGames(ui, shelf, meter, cameras.HorseCamera, horse);
        BrushTouchArea.Make(ui, games.Brush);
        view.m_PlayButton = meter.m_PlayButton =
            Ui.Button<StableRunUIButton>(ui, "PlayButton", "Play", 400, -272, 0, InterfaceAtlas.Buttons, 124, Vorel.TouchInput.TouchPriority.Interface6);
        view.m_HomeButton = Ui.CornerButton(ui, "Home", "Home", "GO_TO_MAIN_MENU", priority: Vorel.TouchInput.TouchPriority.Interface6);
        Ui.AnchorTo(view.m_PlayButton.Node, Edge.Right);
        view.m_PlayButtonJingle = Sounds.Music("VlM_Jingle_Play");

        shelf.Tray.m_ZoomController = MakeZoom(root, zoom, stand);
        var guide = new StableGuide(ui, shelf, games, view.m_PlayButton.Node);
        var fairyFeedback = TouchFeedback.Make(ui, default, 110, guide.Fairy.Node, "Fairy_Clap");
        (fairyFeedback.FairyBehaviour, fairyFeedback.Priority) = (guide.Fairy, Vorel.TouchInput.TouchPriority.Lowest);
        PlayButtonGlow.AddTo(view.m_PlayButton.Node, guide.Lessons);
        DragHint.Make(ui, games, guide.ActivityLessons.Mouth, guide.ActivityLessons.Dirt);
        var (wheel, wheelPanel) = ActivityWheel.Make(ui, shelf.Tray);
        shelf.Tray.m_ZoomController.m_TouchableWhileZooming = [view.m_PlayButton.Node, view.m_HomeButton.Node, wheelPanel.Node];
        games.Brush.m_Buttons = [view.m_PlayButton.Node, view.m_HomeButton.Node, .. wheel.m_Elements.Select(it => it.Node)];
        RoomTouchAreas.Make(ui, cameras.RoomCamera, view.m_BackgroundSetUP.Node, guide.Thoughts).Wheel = wheel;
        guide.BindWheel(wheelPanel.Node.Parent!, wheel);
        var decorationManager = DecorationTemplates.AddManagers(ui, behindHorse, view.m_PlayButton.Node, view.m_HomeButton.Node);
        guide.ActivityLessons.Pinch.m_DecorationStickerOnStageManager = decorationManager;
        games.Brush.m_SceneBounds = games.Food.m_SceneBounds = decorationManager.m_DecorationSceneBounds;       // as wide as the window
        (view.m_EnhancementPanel, view.m_EnhancementLegend) = WornArmourPanel.Make(ui);
        guide.BindMeterAndArmour(meter, view.m_EnhancementLegend);
        view.m_EmberUIController = PayoffUi.Counter<EmberUIController>(ui, false);
        PayoffUi.AddTouchFeedback(view.m_EmberUIController);

        (view.m_StableScrollItemController, view.m_MiniGameController, view.m_GroomingController) = (shelf.Tray, games.Embers, games.Grooming);
        view.m_FoodGameController = games.Food;
        view.m_BrushGameController = games.Brush;
        view.m_DecorationItemManager = shelf.Decorations;
        view.m_StableHintManager = guide.Hints;
        view.m_StableBubbleHintManager = guide.Thoughts;
        guide.Thoughts.m_Horse = horse;
        view.m_FtuxContext = guide.Lessons;
        guide.Lessons.m_View = view;
        view.m_CircleScrollerPanel = wheelPanel;
        wheel.Node.Add<CopyVisibility>().Source = view.m_PlayButton.Node;
        view.m_UiElements = [view.m_PlayButton.Node, view.m_HomeButton.Node, meter.Node, shelf.Root];

        ConnectObservers(view, wheel, shelf, games, guide, decorationManager);
        // a waiting brush takes priority over things that only hop
        foreach (var it in ui.FindAll<TouchFeedback>(includeInactive: true))
            if (it.Priority < Vorel.TouchInput.TouchPriority.Interface6) it.Priority = Vorel.TouchInput.TouchPriority.Interface6;
        Ui.Finish(ui);
    });

    // Zooms in for brush and fruit by changing the field of view, so that the horse stays on its floor.
    static StableZoomController MakeZoom(Node root, Node zoom, Node stand)
    {
        var it = new Node("ZoomController", root).Add<StableZoomController>();
        (it.m_BackGroundZoomAnchor, it.m_ZoomCharacter, it.m_CharacterZoomInPosition) = (zoom, stand, stand.LocalPosition);
        (it.m_BackgroundOutZoomScale, it.m_BackgroundInZoomScale, it.m_ZoomTime) = (Vector3.One, V(1.24f, 1.24f, 1), 0.9f);
        return it;
    }

    static CharacterRotationController MakeRotation(Node ui, Node horse)
    {
        var node = new Node("TurnHorse", ui) { LocalPosition = V(0, 0, 120) };
        node.Add<BoxCollider>().Size = V(620, 460, 1);
        var it = node.Add<CharacterRotationController>();
        it.m_RotationAnchor = horse;
        it.m_BrushRotation = V(0, -36, 0);
        it.m_TouchPriority = Vorel.TouchInput.TouchPriority.Lowest;
        return it;
    }

    static void ConnectObservers(StableView view, ActivityRotationScroller wheel, Shelf shelf, StableGames games, StableGuide guide,
        DecorationStickerOnStageManager decorationManager)
    {
        var activityLessons = guide.ActivityLessons;
        shelf.Decorations.SubjectsList = [wheel];
        activityLessons.Brush.SubjectsList = [games.Brush];
        activityLessons.Food.SubjectsList = [games.Food];
        activityLessons.Decorations.SubjectsList = [shelf.Decorations, decorationManager];
        activityLessons.Armour.SubjectsList = [view, shelf.Armour, view.m_EnhancementLegend!];
        var voices = new Node("Voices", view.Node).Add<StableVoiceoverEventHandler>();
        voices.SubjectsList = [view, view.m_StableHappinessController!, games.Brush, games.Food, shelf.Decorations, view.m_EnhancementLegend!,
            .. guide.Lessons.States, .. activityLessons.States];
    }
}
