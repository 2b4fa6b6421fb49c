using Vorel.Curves;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Before the stable of the ridden horse: it gallops in and rears, petals dance round it.</summary>
sealed class RideEndScene : StageModule
{
    static readonly Vector3 Pose = V(0, 0, -2.2f), FairyPlace = V(2.75f, 2.35f, -2.4f);
    const float Facing = 126;

    public override void Register(Catalogue c) => c.Scene("RideEnd", () =>
    {
        var root = new Node("RideEnd");
        var view = root.Add<RideEndView>();
        new Node("Place", root).Add<HomeGlade>();
        var eye = MenuCamera.Make(root, V(0, 2.0f, -8.6f), V(0, 2.0f, 0), 35.5f);
        eye.Mask |= Layers.Mask("Fairy");
        var fit = eye.Node.Add<FitsWidth>();
        // the fairy's place
        fit.m_HalfWidth = 3.2f;
        fit.m_Distance = 6.2f;
        fit.m_Usual = 35.5f;
        MenuCamera.Light(eye, 0xFFF0D2, 1.12f, 0x8A90D0, 0.62f, 0xD6E6F4, 0.012f);

        view.m_CharacterAnchor = new Node("Horse", root) { Rotation = Maths.Turned(0, Facing, 0) * Quaternion.Inverse(Maths.Turned(-12, 149, 0)) };
        var forward = Vector3.Transform(Vector3.UnitZ, Maths.Turned(0, Facing, 0));
        view.m_StartAnchor = new Node("Start", root) { LocalPosition = Pose - forward * 10 };
        view.m_EndAnchor = new Node("End", root) { LocalPosition = Pose };

        var fairy = PayoffPieces.Fairy(root)!;
        view.m_Fairy = fairy;
        fairy.Node.Add<FairyFigure>().m_Glows = false;                              // the day is bright enough
        view.m_EmberPath = Path(root, "EmberPath", FairyPlace, FairyPlace + V(0.4f, 0.4f, 0), FairyPlace + V(0.4f, 0.8f, 0), FairyPlace + V(0, 1, 0));
        view.m_TrophyPath = Path(root, "TrophyPath", FairyPlace, FairyPlace + V(-0.4f, 0.4f, 0), FairyPlace + V(-0.4f, 0.8f, 0), FairyPlace + V(0, 1, 0));
        view.m_PetalPath = PetalPath(root, fairy);

        var signs = new Node("Signs", root);
        view.m_EmberUI = PayoffPieces.Counter<EmberUIController>(signs);
        view.m_EmberUI.m_PlayEmberTallySFX = true;
        view.m_BonusEmberPanel = Bonus(signs, view.m_EmberUI);
        PayoffPieces.PetalRain(signs, 6, true, 40);
        FingerStars.Make(signs, TouchPriority.Lowest);
        Ui.Finish(signs);
        view.m_PayoffMusic = Sounds.Music("VlM_Music_RideEnd");
        view.m_GallopSFX = Sounds.Of("Ride_Gallop_FlowerFields");                       // the glade is a lawn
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
        Vector3 dance = V(0.2f, 3.2f, -2.3f);
        it.m_StartPath = Path(root, "StartPath", V(-7.5f, 3.4f, -1.5f), V(-4, 1.2f, -3.4f), V(-1.5f, 4.6f, -3), dance + V(1.5f, 0, 0));
        it.m_FairyPath = Path(root, "FairyPath", FairyPlace, V(0, 3.4f, -3.2f), V(1.5f, 5.2f, -2.8f), V(9, 6, -1));
        it.m_UpDownTransform = new Node("Pivot", node) { LocalPosition = dance };
        it.m_CirclingTransform = new Node("Circling", it.m_UpDownTransform) { LocalPosition = V(1.5f, 0, 0) };
        it.m_Amplitude = 0.35f;
        it.m_Speed = 2;
        it.m_RotationSpeed = 130;
        var petals = it.m_PetalObject = PayoffPieces.Petals(new Node("Ribbon", node) { LocalPosition = V(-7.5f, 3.4f, -1.5f) });
        petals.InWorld = true;
        petals.OverTime = 46;
        petals.Lifetime = Amount.Between(1.6f, 2.6f);
        petals.StartSize = Amount.Between(0.10f, 0.20f);
        petals.From = Particles.Shape.Sphere;
        petals.Radius = 0.22f;
        petals.StartSpeed = 0.25f;
        petals.Gravity = 0.02f;
        petals.Most = 140;
        petals.PlaysAtStart = false;
        return it;
    }

    // Embers first, on a plain board; the bonus comes with its name.
    static BonusEmberPanel Bonus(Node signs, EmberUIController counter)
    {
        var node = new Node("BonusEmberPanel", signs) { LocalPosition = V(0, -560, -10) };
        var it = node.Add<BonusEmberPanel>();
        (it.m_StartPosition, it.m_DisplayedPosition) = (V(0, -560, -10), V(0, -215, -10));
        var side = Side(node);
        it.m_NoTitleLayout = Layout(side, "Plain", "PlainPanel", 0, false);
        it.m_TitleLayout = Layout(side, "Titled", "BonusPanel", -20, true);
        it.m_RenderBanner = PayoffPieces.Banner(Side(signs), counter, isPausable: true);
        (it.m_PanelUpSFX, it.m_PanelBurnSFX) = (Sounds.Of("Payoff_PanelUp"), Sounds.Of("Payoff_PanelBurn"));
        return it;
    }

    // Beside the horse, not before it.
    static Node Side(Node parent)
    {
        var side = new Node("Side", parent) { LocalPosition = V(-288, 0, 0) };
        Ui.Follow(side, Edge.Left);
        return side;
    }

    static BonusEmberPanel.EmberBonusLayout Layout(Node panel, string name, string picture, float y, bool hasTitle)
    {
        var node = new Node(name, panel);
        Ui.Picture(node, "Board", picture, atlas: PayoffAtlas.Path);
        Ui.Label(node, "Plus", "+", -76, y, 50, 60, 36, z: -1);
        Ui.Picture(node, "Ember", "EmberOrb", -20, y, -1, RideAtlas.Path).Node.LocalScale = V(1.2f, 1.2f, 1);
        return new()
        {
            ParentObject = node,
            m_NumberTextMesh = Ui.Label(node, "Number", "0", 68, y, 120, 70, 42, z: -1).Node.Get<WorldText>()!,
            m_TitleText = hasTitle ? Title(node) : null,
        };
    }

    static Vorel.UI.Components.Text.LocalizedText Title(Node node)
    {
        var title = Ui.Localized(node, "Title", "RUN_COMPLETE", 0, 77, 250, 50, 27, 0xFFFFFF, z: -1);
        Signs.Rimmed(title.Node, 0x4A2A8A);
        return title;
    }
}

/// <summary>The glade with the ridden horse's own stable in its middle and the neighbours that the menu shows next.</summary>
sealed class HomeGlade : Component
{
    protected override void OnCreated()
    {
        var horse = PayoffController.PayoffCharacter ?? eCharacterId.LILY;
        List<eCharacterId> row = [.. CarouselScrollData.InOrder(Herd.All.Select(it => (eCharacterId)it.Id))];
        int home = Math.Max(0, row.IndexOf(horse));
        Glade.Distance(Node);
        for (int i = -2; i <= 2; i++)
        {
            int number = Array.FindIndex(Herd.All, it => it.Id == row[(home + i + row.Count) % row.Count]);
            var place = new Node("Stable" + i, Node) { LocalPosition = V(i * Glade.Step, 0, 0) };
            var (left, right) = Glade.Build(place, Herd.All[number], number);
            for (int k = 0; k < left.Count; k++) (left[k].Active, right[k].Active) = (k == number % left.Count, k == (number + 2) % right.Count);
        }
    }
}
