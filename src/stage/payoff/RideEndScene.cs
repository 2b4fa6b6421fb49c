using Vorel.Curves;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The ridden horse gallops up to its stable and rears while petals dance around it.</summary>
sealed class RideEndScene : StageModule
{
    static readonly Vector3 HorsePosition = V(0, 0, -2.2f), FairyPosition = V(2.75f, 2.35f, -2.4f);
    const float HorseAngle = 126;

    public override void Register(AssetRegistry registry) => registry.AddScene("RideEnd", () =>
    {
        var root = new Node("RideEnd");
        var view = root.Add<RideEndView>();
        new Node("Place", root).Add<HomeGlade>();
        var camera = MenuCamera.Make(root, V(0, 2.0f, -8.6f), V(0, 2.0f, 0), 35.5f);
        camera.Mask |= Layers.Mask("Fairy");
        var fit = camera.Node.Add<FitWidthCamera>();
        // wide enough to include the fairy
        fit.HalfWidth = 3.2f;
        fit.Distance = 6.2f;
        fit.FieldOfView = 35.5f;
        MenuCamera.AddLighting(camera, 0xFFF0D2, 1.12f, 0x8A90D0, 0.62f, 0xD6E6F4, 0.012f);

        view.m_CharacterAnchor = new Node("Horse", root) { Rotation = Maths.FromEuler(0, HorseAngle, 0) * Quaternion.Inverse(Maths.FromEuler(-12, 149, 0)) };
        var forward = Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(0, HorseAngle, 0));
        view.m_StartAnchor = new Node("Start", root) { LocalPosition = HorsePosition - forward * 10 };
        view.m_EndAnchor = new Node("End", root) { LocalPosition = HorsePosition };

        var fairy = PayoffUi.Fairy(root)!;
        view.m_Fairy = fairy;
        fairy.Node.Add<FairyAppearance>().Glows = false;                            // daylight is bright enough
        view.m_EmberPath = Path(root, "EmberPath", FairyPosition, FairyPosition + V(0.4f, 0.4f, 0), FairyPosition + V(0.4f, 0.8f, 0), FairyPosition + V(0, 1, 0));
        view.m_TrophyPath = Path(root, "TrophyPath", FairyPosition, FairyPosition + V(-0.4f, 0.4f, 0), FairyPosition + V(-0.4f, 0.8f, 0),
            FairyPosition + V(0, 1, 0));
        view.m_PetalPath = PetalPath(root, fairy);

        var ui = new Node("Signs", root);
        view.m_EmberUI = PayoffUi.Counter<EmberUIController>(ui);
        view.m_EmberUI.m_PlayEmberTallySFX = true;
        view.m_BonusEmberPanel = Bonus(ui, view.m_EmberUI);
        PayoffUi.PetalRain(ui, 6, true, 40);
        TouchSparkles.Make(ui, TouchPriority.Lowest);
        Ui.Finish(ui);
        view.m_PayoffMusic = Sounds.Music("VlM_Music_RideEnd");
        view.m_GallopSFX = Sounds.Effect("Ride_Gallop_FlowerFields");                   // the glade is grass, too
    });

    static BezierPath Path(Node root, string name, params Vector3[] points)
    {
        var path = new Node(name, root).Add<BezierPath>();
        path.Points = [.. points];
        return path;
    }

    static RideEndPetalPath PetalPath(Node root, FairyGuideContext fairy)
    {
        var node = new Node("Petals", root);
        var it = node.Add<RideEndPetalPath>();
        it.m_Fairy = fairy;
        Vector3 danceCenter = V(0.2f, 3.2f, -2.3f);
        it.m_StartPath = Path(root, "StartPath", V(-7.5f, 3.4f, -1.5f), V(-4, 1.2f, -3.4f), V(-1.5f, 4.6f, -3), danceCenter + V(1.5f, 0, 0));
        it.m_FairyPath = Path(root, "FairyPath", FairyPosition, V(-5, 0.8f, -3.4f), V(-4.5f, 4.4f, -3), V(9, 3.6f, -1));
        it.m_UpDownTransform = new Node("Pivot", node) { LocalPosition = danceCenter };
        it.m_CirclingTransform = new Node("Circling", it.m_UpDownTransform) { LocalPosition = V(1.5f, 0, 0) };
        it.m_Amplitude = 0.35f;
        it.m_Speed = 2;
        it.m_RotationSpeed = 130;
        var petals = it.m_PetalObject = PayoffUi.Petals(new Node("Ribbon", node) { LocalPosition = V(-7.5f, 3.4f, -1.5f) });
        petals.InWorldSpace = true;
        petals.EmissionRate = 46;
        petals.Lifetime = ParticleValue.Between(1.6f, 2.6f);
        petals.StartSize = ParticleValue.Between(0.10f, 0.20f);
        // stronger than the blossoms behind
        (petals.StartColorMin, petals.StartColorMax) = (new((0, ToColor(Hex(0xF84E9E)))), new((0, ToColor(Hex(0xFF90C8)))));
        petals.EmissionShape = Particles.Shape.Sphere;
        petals.Radius = 0.22f;
        petals.StartSpeed = 0.25f;
        petals.Gravity = 0.02f;
        petals.MaxParticles = 140;
        petals.PlaysAtStart = false;
        return it;
    }

    // The embers come first, on a plain panel; a bonus has a title.
    static BonusEmberPanel Bonus(Node ui, EmberUIController counter)
    {
        var node = new Node("BonusEmberPanel", ui) { LocalPosition = V(0, -560, -10) };
        var it = node.Add<BonusEmberPanel>();
        (it.m_StartPosition, it.m_DisplayedPosition) = (V(0, -560, -10), V(0, -215, -10));
        var side = CreateSideAnchor(node);
        it.m_NoTitleLayout = Layout(side, "Plain", "PlainPanel", 0, false);
        it.m_TitleLayout = Layout(side, "Titled", "BonusPanel", -20, true);
        it.m_RenderBanner = PayoffUi.Banner(CreateSideAnchor(ui), counter, isPausable: true);
        (it.m_PanelUpSFX, it.m_PanelBurnSFX) = (Sounds.Effect("Payoff_PanelUp"), Sounds.Effect("Payoff_PanelBurn"));
        return it;
    }

    // Beside the horse, not in front of it.
    static Node CreateSideAnchor(Node parent)
    {
        var side = new Node("Side", parent) { LocalPosition = V(-288, 0, 0) };
        Ui.AnchorTo(side, Edge.Left);
        return side;
    }

    static BonusEmberPanel.EmberBonusLayout Layout(Node panel, string name, string spriteName, float y, bool hasTitle)
    {
        var node = new Node(name, panel);
        Ui.Sprite(node, "Board", spriteName, atlas: PayoffAtlas.Path);
        Ui.Label(node, "Plus", "+", -76, y, 50, 60, 36, z: -1);
        Ui.Sprite(node, "Ember", "EmberOrb", -20, y, -1, RideAtlas.Path).Node.LocalScale = V(1.2f, 1.2f, 1);
        return new()
        {
            ParentObject = node,
            m_NumberTextMesh = Ui.Label(node, "Number", "0", 68, y, 120, 70, 42, z: -1).Node.Get<WorldText>()!,
            m_TitleText = hasTitle ? Title(node) : null,
        };
    }

    static Vorel.UI.Components.Text.LocalizedText Title(Node node)
    {
        var title = Ui.LocalizedLabel(node, "Title", "RUN_COMPLETE", 0, 77, 250, 50, 27, 0xFFFFFF, z: -1);
        UiEffects.OutlinedText(title.Node, 0x4A2A8A);
        return title;
    }
}

/// <summary>The glade with the ridden horse's stable in the middle, next to the same neighbors as in the menu that follows.</summary>
sealed class HomeGlade : Component
{
    protected override void OnCreated()
    {
        var horse = PayoffController.PayoffCharacter ?? eCharacterId.LILY;
        List<eCharacterId> order = [.. CarouselScrollData.InOrder(Herd.All.Select(it => (eCharacterId)it.Id))];
        int selected = Math.Max(0, order.IndexOf(horse));
        Glade.AddBackground(Node);
        for (int i = -2; i <= 2; i++)
        {
            int number = Array.FindIndex(Herd.All, it => it.Id == order[(selected + i + order.Count) % order.Count]);
            var node = new Node("Stable" + i, Node) { LocalPosition = V(i * Glade.Spacing, 0, 0) };
            var (left, right) = Glade.Build(node, Herd.All[number], number);
            for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == number % left.Count, k == (number + 2) % right.Count);
        }
    }
}
