using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>UI parts shared by the screens after a ride.</summary>
static class PayoffUi
{
    public static UIPanel Panel(Node parent, string spriteName, Vector3 position, Vector3 hiddenOffset)
    {
        var node = new Node("Panel", parent) { LocalPosition = position };
        Ui.Sprite(node, "Board", spriteName, atlas: PayoffAtlas.Path);
        return Ui.SlidingPanel<UIPanel>(node, hiddenOffset, 0.3f);
    }

    /// <summary>The ember counter in the upper right corner.</summary>
    public static T Counter<T>(Node root, bool isHidden = true) where T : EmberUIController, new()
    {
        var it = Ui.Embers<T>(root, -20, "EmberUI");
        it.m_HidePanelOnAwake = isHidden;
        it.m_PulseIconOnCollect = true;
        return it;
    }

    /// <summary>Meant for adults, so it does not glow.</summary>
    public static UIButton WatchAdButton(Node panel, float x, float y)
    {
        var it = Ui.Button(panel, "WatchAdButton", "Film", x, y, -2, PayoffAtlas.Path, 2 * InterfaceAtlas.Radius, TouchPriority.Interface2);
        it.Node.Get<BoxCollider>()!.Size = V(118, 92, 1);                           // wider than other buttons
        return it;
    }

    /// <summary>Marks the button to press next.</summary>
    public static Node Halo(Node button)
    {
        var halo = Ui.Sprite(button, "Halo", "Halo", z: 1);
        AddPulse(halo.Node);
        return halo.Node;
    }

    public static void AddPulse(Node halo)
    {
        var pulse = halo.Add<Pulse>();
        pulse.m_PlayOnAwake = true;
        pulse.m_MinScale = 0.95f;
        pulse.m_MaxScale = 1.05f;
        pulse.m_Speed = MathF.Tau;
        pulse.m_HandlePauseManager = false;
    }

    /// <summary>Makes the ember counter chime and sparkle, so that a tap on it does not close the popup.</summary>
    public static void AddTouchFeedback(EmberUIController counter)
    {
        var it = TouchFeedback.Make(counter.Node, V(62, 0, -1), 170, counter.Node, "Stable_EmberTap_1");
        it.Node.Get<BoxCollider>()!.Size = V(170, 60, 1);
        it.HopNode = it.Node;                                                       // not the counter, which hops when embers are short
    }

    /// <summary>Declines the popup on a tap anywhere outside its panel. A finger that only passes by does not count.</summary>
    public static UIButton AddOutsideButton(Node root, string name)
    {
        var node = new Node(name, root) { LocalPosition = V(0, 0, 20) };
        node.Add<BoxCollider>().Size = V(4000, 2000, 1);
        var it = node.Add<UIButton>();
        it._touchPriority = TouchPriority.Interface5;
        it.CancelThreshold = 0.06f * Host.ViewportHeight;
        it.MuteSFX = true;
        return it;
    }

    /// <summary>Keeps touches on the panel from counting as outside it.</summary>
    public static void AddTouchBlocker(Node panel, float width, float height, float y = 0)
    {
        var page = new Node("Page", panel) { LocalPosition = V(0, y, 0) };
        page.Add<BoxCollider>().Size = V(width, height, 1);
        page.Add<TouchBlocker>().Priority = TouchPriority.Interface4;
    }

    public static MeshRenderer ShaderQuad(Node parent, string name, string shader, float size, float z)
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = V(0, 0, z), LocalScale = V(size, size, 1) }, shader);
        return it;
    }

    /// <summary>Soft rays in all directions.</summary>
    public static void AddRays(Node center)
    {
        const int count = 14;
        for (int i = 0; i < count; i++)
            Ui.Sprite(new Node("Arm" + i, center) { LocalAngles = V(0, 0, i * 360f / count) }, "Ray", "Ray", 0, 195, 0, PayoffAtlas.Path);
    }

    /// <summary>Petals that tumble down across the whole screen.</summary>
    public static Particles PetalRain(Node parent, float perSecond, bool playsAtStart, float z = -40)
    {
        var it = Petals(new Node("PetalRain", parent) { LocalPosition = V(0, 430, z) });
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(1500, 10, 1);
        it.StartSpeed = 0;
        it.Velocity = V(-30, -130, 0);
        it.EmissionRate = perSecond;
        it.Lifetime = ParticleValue.Between(5.5f, 7);
        it.MaxParticles = (int)(perSecond * 8);
        it.PlaysAtStart = playsAtStart;
        it.IsPrewarmed = playsAtStart;
        return it;
    }

    public static Particles Petals(Node node)
    {
        var it = node.Add<Particles>();
        it.SharedMaterial = PetalTexture.Material("Petals");
        it.StartSize = ParticleValue.Between(16, 34);
        it.StartAngle = ParticleValue.Between(0, 360);
        it.Spin = ParticleValue.Between(-140, 140);
        (it.StartColorMin, it.StartColorMax) =
            (new((0, ToColor(Hex(0xFF9FCA))), (1, ToColor(Hex(0xFFC4DE)))), new((0, ToColor(Hex(0xE8C8FF))), (1, ToColor(Hex(0xFFE0EE)))));
        it.Fade(0.08f, 0.85f);
        return it;
    }

    /// <summary>Renders a group to a texture, shows that in its place, and burns it away into the counter.</summary>
    public static RenderTextureBanner Banner(Node root, EmberUIController? counter, bool isPausable)
    {
        var node = new Node("Banner", root);
        var it = node.Add<RenderTextureBanner>();
        it.m_EmberUI = counter;
        it.m_IsPausable = isPausable;
        it.m_Renderer = ShaderQuad(node, "Burning", "Velmora/Burning", 1, 0);
        it.m_Renderer.Enabled = false;
        var camera = it.m_RenderCamera = new Node("Eye", node).Add<Camera>();
        camera.IsOrthographic = true;
        camera.Near = 1;
        camera.Far = 400;
        camera.Enabled = false;
        camera.Mask = Layers.Mask("Render");
        (camera.ClearMode, camera.ClearColor) = (Engine.ClearMode.Color, new(0, 0, 0, 0));
        var sparks = it.m_Particles = RideRider.PuffParticles(new Node("Embers", node) { LocalPosition = V(0, 0, -30) }, "Embers", 20, 1.1f);
        sparks.EmissionRate = 55;
        sparks.StartSpeed = ParticleValue.Between(60, 220);
        sparks.Lifetime = ParticleValue.Between(0.8f, 1.1f);
        sparks.Radius = 46;
        sparks.MaxParticles = 90;
        sparks.Tint(0xFF9A2A, 0xFFF2A8);
        (sparks.ColorOverLifetime, sparks.SizeOverLifetime) = (null, new((0, 1.2f), (1, 0.7f)));
        sparks.SharedMaterial!.Set("_Glow", 0.5f);
        it.m_ParticleSteering = sparks.Node.Add<SteeredParticles>();
        it.m_ParticleSteering.m_IsPausable = isPausable;
        return it;
    }

    public static FairyGuideContext? Fairy(Node parent)
    {
        if (Resources.LoadRequired<Node>(FairyGuideBehaviour.FAIRY_CONTEXT_PATH) is not { } template) return null;
        var fairy = EngineObject.Copy(template, parent);
        fairy.LocalPosition = default;
        return fairy.Get<FairyGuideContext>();
    }

    /// <summary>Renders only the fairy, in front of all flat elements.</summary>
    public static void AddFairyCamera(Node root)
    {
        var camera = new Node("FairyEye", root) { LocalPosition = V(0, 0, -400) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        camera.Near = 1;
        camera.Far = 1500;
        camera.Depth = 12;
        (camera.ClearMode, camera.Mask) = (Engine.ClearMode.Depth, Layers.Mask("Fairy"));
        camera.Node.Add<LetterboxCamera>();
    }
}

/// <summary>Resizes the fairy's body only, because her paths are in screen units, and makes her look at the player.</summary>
sealed class FairyAppearance : Component
{
    static readonly Vector3 PlayerPosition = V(0, 0, -3000);

    [Stored] public float Size = 1;
    [Stored] public bool Glows = true;

    protected override void OnFrame()
    {
        if (Node.Find<FairyGuideContext>() is not { FairyGuide.m_Body: { } body } guide) return;
        body.LocalScale = new(Size);
        if (!Glows && guide.Node.Find<FairyGuideGlow>(includeInactive: true) is { } glow) glow.Node.Active = false;
        guide.SetLookAt(new Node("Player", Node) { Position = PlayerPosition });
        Enabled = false;
    }
}

/// <summary>Forwards a tap on a picture to the button beside it, once the finger is lifted. A drag that only passes over it is ignored.</summary>
sealed class ForwardTouch : Component
{
    [Stored] public UIButton Button = null!;
    [Stored] public TouchFeedback Feedback = null!;

    public static void Make(TouchFeedback feedback, UIButton button)
    {
        feedback.ReleasesDrag = true;
        var it = feedback.Node.Add<ForwardTouch>();
        (it.Feedback, it.Button) = (feedback, button);
    }

    protected override void OnFirstFrame() => TouchManager.Instance.OnTouchEnded += OnTouchEnded;
    protected override void OnDestroyed() => TouchManager.Current?.OnTouchEnded -= OnTouchEnded;

    void OnTouchEnded(TouchEvent touch)
    {
        if (Input.IsIntended && Feedback.HasClaimed(touch) && Button is { IsActive: true, IsEnabled: true }) Button.OnButtonFire();
    }
}

/// <summary>One petal, for particles.</summary>
sealed class PetalTexture : StageModule
{
    public const string Path = "Textures/Payoff/Petal";

    public override void Register(AssetRegistry registry) => registry.AddTexture(Path, 64, 64, canvas => Panels.Leaf(canvas, 6, 32, 0, 52, 0xFFF6FA));

    public static Material Material(string name)
    {
        var it = new Material(Shader.Find("sprite")!) { Name = name };
        it.Texture = Resources.LoadRequired<Texture>(Path);
        return it;
    }
}
