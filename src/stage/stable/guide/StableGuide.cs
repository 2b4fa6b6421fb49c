using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>The fairy, the horse's thought bubbles, and the first lessons.</summary>
sealed class StableGuide
{
    const float FrontZ = -90;                                       // she flies in front of all flat elements

    public readonly StableFairyGuideBehaviour Fairy;
    public readonly StableHintManager Hints;
    public readonly StableBubbleHintManager Thoughts;
    public readonly StableFtuxContext Lessons;
    public readonly PulseTapHint TapHint;
    public ActivityLessons ActivityLessons { get; private set; } = null!;

    readonly Node root;
    readonly Shelf shelf;
    readonly StableGames games;

    public StableGuide(Node scene, Shelf shelf, StableGames games, Node playButton)
    {
        (root, this.shelf, this.games) = (new Node("Guide", scene), shelf, games);
        TapHint = MakeTapHint(root, "TapHint");
        Lessons = new Node("Lessons", root).Add<StableFtuxContext>();
        Fairy = new Node("Fairy", root).Add<StableFairyGuideBehaviour>();
        (Fairy.m_FairyGuideScale, Fairy.m_FairySpeed) = (new(150), 700);
        Fairy.m_OffscreenAnchor = AddAnchor("Offscreen", 760, 120);
        Fairy.m_IdleTransform = AddAnchor("Idle", 350, 60);          // left of the armor icons, even in a narrow window

        Hints = new Node("Hints", root).Add<StableHintManager>();
        Hints.m_PulseTapHint = TapHint;
        Hints.m_BesideCharacterAnchor = Fairy.m_IdleTransform;
        // over the baskets, where she hides neither friend nor mouth nor brush
        Hints.m_PlayButtonFairyAnchor = new Node("BesidePlay", playButton) { LocalPosition = V(10, 112, FrontZ) };
        Hints.m_PlayButtonPulseAnchor = new Node("OnPlay", playButton);
        var restingPlace = Hints.m_PlayButtonFairyAnchor.Add<FlatCollider>();
        restingPlace.Size = new(190, 220);
        games.Embers.m_BlockedAreas.Add(restingPlace);               // she would hide an ember there

        Thoughts = new Node("Thoughts", root).Add<StableBubbleHintManager>();
        Thoughts.m_BubbleHint = Bubbles(Thoughts.Node);
        (Thoughts.m_HintLocationNoZoom, Thoughts.m_HintLocationZoom) = (AddAnchor("Thought", -164, 142, -30), AddAnchor("ThoughtNear", -236, 150, -30));
        (Thoughts.m_BrushScrollData, Thoughts.m_FoodhScrollData, Thoughts.m_Tray) = (shelf.BrushList, shelf.FoodList, shelf.Tray);
        (Thoughts.m_Brush, Thoughts.m_Food) = (games.Brush, games.Food);
        MakeLessons();
    }

    Node AddAnchor(string name, float x, float y, float z = FrontZ) => new(name, root) { LocalPosition = V(x, y, z) };

    /// <summary>A pulsing ring that marks where to tap.</summary>
    public static PulseTapHint MakeTapHint(Node parent, string name)
    {
        var node = new Node(name, parent);
        var rings = Ripples.Make(new Node("Rings", node), 190, 0.9f);
        rings.InWorldSpace = false;
        return node.Add<PulseTapHint>();
    }

    static BubbleHint Bubbles(Node parent)
    {
        var it = new Node("Bubbles", parent).Add<BubbleHint>();
        foreach (var (name, picture, x, y, size) in ((string, string, float, float, float)[])[("First", "ThoughtSmall", 96, -98, 0.7f),
            ("Second", "ThoughtSmall", 76, -72, 1.15f), ("Thought", "Thought", 0, 0, 1)])
        {
            var bubble = new Node(name, it.Node) { LocalPosition = V(x, y, 0) };
            Ui.Sprite(bubble, "Picture", picture, atlas: StableAtlas.Path).Node.LocalScale = V(size, size, 1);
            var hover = bubble.Add<Hover>();
            (hover.m_VerticalFloatDistance, hover.m_HorizontalFloatDistance, hover.m_VerticalFloatSpeed) = (4, 2, 1.6f);
            it.m_Bubbles.Add(hover);
            if (picture == "Thought") it.m_ItemAnchors = [ItemAnchor("Food", 0.74f), ItemAnchor("Brush", 0.68f)];
            Node ItemAnchor(string item, float scale) => new(item, bubble) { LocalPosition = V(0, 0, -2), LocalScale = V(scale, scale, 1) };
        }
        it.m_PoofParticles = Sparkles.Cloud(it.Node, "Poof", 90);              // as large as the thought
        return it;
    }

    /// <summary>Places the fairy above the rim of the wheel, wherever that is in a wide window.</summary>
    public void BindWheel(Node node, ActivityRotationScroller wheel)
    {
        Fairy.m_ScrollWheelAnchor = new("OverWheel", node) { LocalPosition = V(0, 142, FrontZ) };
        var lesson = (StableScrollWheelFtuxState)Lessons.m_ScrollWheelState;
        Lessons.m_Wheel = lesson.m_Wheel = wheel;
        lesson.m_Particles = Sparkles.Burst(node, "Sparks", "Star", 0xFFE06A, 0xFFFFFF, 24, 26, 150);
        (lesson.m_Particles.EmissionShape, lesson.m_Particles.Radius) = (Particles.Shape.Circle, StableAtlas.WheelSize * 0.46f);
    }

    /// <summary>Sets the meter and the legend that the lessons of food and armor explain.</summary>
    public void BindMeterAndArmour(StableHappinessMeterController meter, ArmourLegend armour)
    {
        Hints.Node.Get<ArmourHintManager>()!.m_Legend = armour;
        var legend = armour.Node;
        ActivityLessons.Meter.m_StableHappinessMeter = meter;
        ActivityLessons.Meter.m_FairyPosition = AddAnchor("BesideMeter", 255, 250);
        ActivityLessons.Meter.m_PointDirection = FairyGuideContext.ePointDirection.LEFT;
        ActivityLessons.Legend.m_PulseHintLocation = legend;
        ActivityLessons.Legend.m_FairyPosition = new Node("BesideLegend", legend) { LocalPosition = V(-150, -60, FrontZ) };
    }

    void MakeLessons()
    {
        var it = Lessons;
        (it.m_FairyGuide, it.m_HintManager, it.m_BubbleHintManager) = (Fairy, Hints, Thoughts);
        (it.m_Tray, it.m_EmberGame, it.m_Brush, it.m_Food) = (shelf.Tray, games.Embers, games.Brush, games.Food);
        var away = it.Node.Add<ActivityMoveFairyOffScreenState>();
        away.m_StableFtuxStateId = eStableFtuxStateId.PURCHASE_ITEM;
        var wheel = it.Node.Add<StableScrollWheelFtuxState>();
        wheel.m_IdleFairyTransform = Fairy.m_IdleTransform!;
        var play = it.Node.Add<PlayButtonHint>();
        play.m_Hints = Hints;
        (it.m_AwayState, it.m_ScrollWheelState, it.m_PlayButtonState) = (away, wheel, play);
        var activityLessons = ActivityLessons = new ActivityLessons(root, this, shelf, games);
        var armour = AddLesson<StableArmorFtuxState>(eActivity.ARMOR, activityLessons.Armour);
        (armour.m_StableItemManager, armour.m_StableScrollItemController) = (shelf.Armour, shelf.Tray);
        Hints.m_ActivityHints = [AddActivityHint<BrushHintManager>(eActivity.BRUSH, activityLessons.Brush, hint => hint.m_BrushGameController = games.Brush),
            AddActivityHint<FoodHintManager>(eActivity.FOOD, activityLessons.Food, hint => hint.m_FoodGameController = games.Food),
            AddActivityHint<ActivityHintManager>(eActivity.DECOR, activityLessons.Decorations, null),
            AddActivityHint<ArmourHintManager>(eActivity.ARMOR, activityLessons.Armour, hint => hint.m_InactivityWaitTime = 30)];
        it.States = [away, wheel, AddLesson<StableBrushFtuxState>(eActivity.BRUSH, activityLessons.Brush),
            AddLesson<StableFoodFtuxState>(eActivity.FOOD, activityLessons.Food),
            AddLesson<StableDecorFtuxState>(eActivity.DECOR, activityLessons.Decorations), armour, play, .. Hints.m_ActivityHints, Hints];

        T AddLesson<T>(eActivity activity, ActivityFtuxContext context) where T : StableFtuxState, new()
        {
            var state = it.Node.Add<T>();
            (state.m_ActivityFtux, state.m_ActivityFtuxContext) = (activity, context);
            return state;
        }
    }

    T AddActivityHint<T>(eActivity activity, ActivityFtuxContext context, Action<T>? set) where T : ActivityHintManager, new()
    {
        var it = Hints.Node.Add<T>();
        (it.m_ActivityName, it.m_Context) = (activity, context);
        set?.Invoke(it);
        return it;
    }
}
