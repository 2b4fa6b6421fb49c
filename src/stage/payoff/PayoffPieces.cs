using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>What several screens after a ride are made of.</summary>
static class PayoffPieces
{
    public static UIPanel Panel(Node parent, string picture, Vector3 at, Vector3 away, string name = "Panel")
    {
        var node = new Node(name, parent) { LocalPosition = at };
        Ui.Picture(node, "Board", picture, atlas: PayoffAtlas.Path);
        return Ui.Sliding<UIPanel>(node, away, 0.3f);
    }

    /// <summary>The counter in the upper right corner.</summary>
    public static T Counter<T>(Node root, bool isHidden = true) where T : EmberUIController, new()
    {
        var it = Ui.Embers<T>(root, -20, "EmberUI");
        it.m_HidePanelOnAwake = isHidden;
        it.m_PulseIconOnCollect = true;
        return it;
    }

    /// <summary>For grown-ups: it does not glow.</summary>
    public static UIButton FilmButton(Node panel, float x, float y)
    {
        var it = Ui.Button(panel, "WatchAdButton", "Film", x, y, -2, PayoffAtlas.Path, 2 * InterfaceAtlas.Radius, TouchPriority.Interface2);
        it.Node.Get<BoxCollider>()!.Size = V(118, 92, 1);                           // it is wider than others
        return it;
    }

    /// <summary>What glows comes next.</summary>
    public static Node Halo(Node button)
    {
        var halo = Ui.Picture(button, "Halo", "Halo", z: 1);
        Breathe(halo.Node);
        return halo.Node;
    }

    public static void Breathe(Node halo)
    {
        var pulse = halo.Add<Pulse>();
        pulse.m_PlayOnAwake = true;
        pulse.m_MinScale = 0.95f;
        pulse.m_MaxScale = 1.05f;
        pulse.m_Speed = MathF.Tau;
        pulse.m_HandlePauseManager = false;
    }

    /// <summary>One's own embers lie beside the panel and are no way out: they chime and sparkle.</summary>
    public static void Chime(EmberUIController purse)
    {
        var it = TouchAnswer.Make(purse.Node, V(62, 0, -1), 170, purse.Node, "Stable_EmberTap_1");
        it.Node.Get<BoxCollider>()!.Size = V(170, 60, 1);
        it.m_Hops = it.Node;                                                        // the counter itself hops when embers are short
    }

    /// <summary>Everything beside the panel says no. A finger that only passes by says nothing.</summary>
    public static UIButton Beside(Node root, string name)
    {
        var node = new Node(name, root) { LocalPosition = V(0, 0, 20) };
        node.Add<BoxCollider>().Size = V(4000, 2000, 1);
        var it = node.Add<UIButton>();
        it._touchPriority = TouchPriority.Interface5;
        it.CancelThreshold = 0.06f * Host.PictureHeight;
        it.MuteSFX = true;
        return it;
    }

    /// <summary>What is touched on the panel is not beside it.</summary>
    public static void Page(Node panel, float width, float height, float y = 0)
    {
        var page = new Node("Page", panel) { LocalPosition = V(0, y, 0) };
        page.Add<BoxCollider>().Size = V(width, height, 1);
        page.Add<TouchBlocker>().Priority = TouchPriority.Interface4;
    }

    public static MeshRenderer Round(Node parent, string name, string shader, float size, float z)
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = V(0, 0, z), LocalScale = V(size, size, 1) }, shader);
        return it;
    }

    /// <summary>Soft light in all directions.</summary>
    public static void Rays(Node heart)
    {
        const int count = 14;
        for (int i = 0; i < count; i++)
            Ui.Picture(new Node("Arm" + i, heart) { LocalAngles = V(0, 0, i * 360f / count) }, "Ray", "Ray", 0, 195, 0, PayoffAtlas.Path);
    }

    /// <summary>Petals that fall and turn through the whole picture.</summary>
    public static Particles PetalRain(Node parent, float perSecond, bool playsAtStart, float z = -40)
    {
        var it = Petals(new Node("PetalRain", parent) { LocalPosition = V(0, 430, z) });
        it.From = Particles.Shape.Box;
        it.BoxSize = V(1500, 10, 1);
        it.StartSpeed = 0;
        it.Velocity = V(-30, -130, 0);
        it.OverTime = perSecond;
        it.Lifetime = Amount.Between(5.5f, 7);
        it.Most = (int)(perSecond * 8);
        it.PlaysAtStart = playsAtStart;
        it.StartsWarm = playsAtStart;
        return it;
    }

    public static Particles Petals(Node node)
    {
        var it = node.Add<Particles>();
        it.SharedMaterial = PetalPicture.Material("Petals");
        it.StartSize = Amount.Between(16, 34);
        it.StartAngle = Amount.Between(0, 360);
        it.Spin = Amount.Between(-140, 140);
        (it.ColorLow, it.ColorHigh) = (new((0, Ink(Hex(0xFF9FCA))), (1, Ink(Hex(0xFFC4DE)))), new((0, Ink(Hex(0xE8C8FF))), (1, Ink(Hex(0xFFE0EE)))));
        it.Fade(0.08f, 0.85f);
        return it;
    }

    /// <summary>Films a group, shows it in its place and burns it away into the counter.</summary>
    public static RenderTextureBanner Banner(Node root, EmberUIController? counter, bool isPausable)
    {
        var node = new Node("Banner", root);
        var it = node.Add<RenderTextureBanner>();
        it.m_EmberUI = counter;
        it.m_IsPausable = isPausable;
        it.m_Renderer = Round(node, "Burning", "Velmora/Burning", 1, 0);
        it.m_Renderer.Enabled = false;
        var eye = it.m_RenderCamera = new Node("Eye", node).Add<Camera>();
        eye.IsFlat = true;
        eye.Near = 1;
        eye.Far = 400;
        eye.Enabled = false;
        eye.Mask = Layers.Mask("Render");
        (eye.Backdrop, eye.Background) = (Engine.Backdrop.Color, new(0, 0, 0, 0));
        var sparks = it.m_Particles = RideRider.Puff(new Node("Embers", node) { LocalPosition = V(0, 0, -30) }, "Embers", 20, 1.1f);
        sparks.OverTime = 55;
        sparks.StartSpeed = Amount.Between(60, 220);
        sparks.Lifetime = Amount.Between(0.8f, 1.1f);
        sparks.Radius = 46;
        sparks.Most = 90;
        sparks.Tint(0xFF9A2A, 0xFFF2A8);
        (sparks.ColorOverLife, sparks.SizeOverLife) = (null, new((0, 1.2f), (1, 0.7f)));
        sparks.SharedMaterial!.Set("_Glow", 0.5f);
        it.m_ParticleSteering = sparks.Node.Add<SteeredParticles>();
        it.m_ParticleSteering.m_IsPausable = isPausable;
        return it;
    }

    public static FairyGuideContext? Fairy(Node parent)
    {
        if (Resources.Need<Node>(FairyGuideBehaviour.FAIRY_CONTEXT_PATH) is not { } template) return null;
        var fairy = EngineObject.Copy(template, parent);
        fairy.LocalPosition = default;
        return fairy.Get<FairyGuideContext>();
    }

    /// <summary>Sees the fairy alone, before everything flat.</summary>
    public static void FairyEye(Node root)
    {
        var eye = new Node("FairyEye", root) { LocalPosition = V(0, 0, -400) }.Add<Camera>();
        eye.IsFlat = true;
        eye.Size = 384;
        eye.Near = 1;
        eye.Far = 1500;
        eye.Depth = 12;
        (eye.Backdrop, eye.Mask) = (Engine.Backdrop.Depth, Layers.Mask("Fairy"));
        eye.Node.Add<FittingCamera>();
    }
}

/// <summary>The guide's paths are measured in the screen's units, so only her figure may change its size. She looks at the player.</summary>
sealed class FairyFigure : Component
{
    static readonly Vector3 Player = V(0, 0, -3000);

    [Stored] public float m_Size = 1;
    [Stored] public bool m_Glows = true;

    protected override void OnFrame()
    {
        if (Node.Find<FairyGuideContext>() is not { FairyGuide.m_Body: { } body } guide) return;
        body.LocalScale = new(m_Size);
        if (!m_Glows && guide.Node.Find<FairyGuideGlow>(inactive: true) is { } glow) glow.Node.Active = false;
        guide.SetLookAt(new Node("Player", Node) { Position = Player });
        Enabled = false;
    }
}

/// <summary>Touching this picture means the button beside it, once the finger is lifted: one that only passes by means something else.</summary>
sealed class LeadsThere : Component
{
    [Stored] public UIButton m_Button = null!;
    [Stored] public TouchAnswer m_Picture = null!;

    public static void Make(TouchAnswer picture, UIButton button)
    {
        picture.m_LetsSlide = true;
        var it = picture.Node.Add<LeadsThere>();
        (it.m_Picture, it.m_Button) = (picture, button);
    }

    protected override void OnFirstFrame() => TouchManager.Instance.OnTouchEnded += OnLifted;
    protected override void OnDestroyed() => TouchManager.Current?.OnTouchEnded -= OnLifted;

    void OnLifted(TouchEvent touch)
    {
        if (Input.IsMeant && m_Picture.Holds(touch) && m_Button is { IsActive: true, IsEnabled: true }) m_Button.OnButtonFire();
    }
}

/// <summary>One petal for particles.</summary>
sealed class PetalPicture : StageModule
{
    public const string Path = "Textures/Payoff/Petal";

    public override void Register(Catalogue c) => c.Picture(Path, 64, 64, canvas => Frames.Leaf(canvas, 6, 32, 0, 52, 0xFFF6FA));

    public static Material Material(string name)
    {
        var it = new Material(Shader.Find("sprite")!) { Name = name };
        it.Picture = Resources.Need<Texture>(Path);
        return it;
    }
}
