using Vorel.ResourceLoader;
using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Scene in which one more flower opens on this horse's branch.</summary>
sealed class BudScene : StageModule
{
    const string Branches = "Prefabs/Payoffs/Branches/";
    const int FlowerCount = 12;
    static readonly Vector3 FlowerPosition = V(0, 30, 0);

    public override void Register(AssetRegistry registry)
    {
        foreach (var horse in Herd.All) registry.AddTemplate($"{Branches}{horse.Asset}Branch", () => Branch(horse));
        registry.AddScene("BudBloom", () =>
        {
            var root = new Node("BudBloom");
            var view = root.Add<BudBloomView>();
            var content = view.m_AssetAnchor = new Node("AssetAnchor", root);              // fades out at the end
            view.m_BlurRenderer = PopupBackdrop.Quad(content, "Soft", PopupBackdrop.BackdropZ);
            view.m_BlurRenderer.Node.Add<StretchingBackdrop>();
            view.m_BlurRenderer.Node.Add<CoveredWorldCulling>().ScreenshotRenderers = [view.m_BlurRenderer];
            var rays = new Node("GodRays", content) { LocalPosition = FlowerPosition + V(0, 0, 40), LocalScale = V(1.15f, 1.15f, 1) };
            PayoffUi.AddRays(rays);
            var light = new Node("Light", content) { LocalPosition = FlowerPosition + V(0, 0, 38), LocalScale = V(480, 480, 1) }.Add<MeshRenderer>();
            (light.Mesh, light.SharedMaterial) = (Mesh.Quad, Ripples.GlowMaterial("Textures/Sparks/Puff"));
            light.SharedMaterial.Tint = ToColor(Hex(0xFFF2C8), 0.6f);
            rays.Add<RotateUpdate>().m_TurnSpeed = V(0, 0, 14);
            HorsePortrait.Make(content, -262, -190, 66, -4);
            PayoffUi.PetalRain(content, 9, true);

            view.m_BranchLoader = root.Add<Loader>();
            view.m_BranchLoader.AssetPathList = [.. Herd.All.Select(it => new AssetKeyValuePair(it.Asset + "Branch", $"{Branches}{it.Asset}Branch"))];
            view.m_VoiceoverEventHandler = new Node("Voices", root).Add<BudBloomVoiceoverEventHandler>();
            view.m_PayoffMusic = Sounds.Music("VlM_Music_BudBloom");
            view.m_Drone = Sounds.Effect("Payoff_Drone");
            view.m_DroneSunny = Sounds.Effect("Payoff_DroneSunny");
            var fairy = view.m_FairyGuide = new Node("FairyGuide", root) { LocalPosition = V(0, 0, -60) }.Add<BudBloomFairyGuideBehaviour>();
            var appearance = fairy.Node.Add<FairyAppearance>();
            appearance.Size = 0.55f;
            appearance.Glows = false;
            fairy.m_OffscreenAnchor = new Node("FairyOutside", root) { LocalPosition = V(900, 300, -60) };
            TouchSparkles.Make(root, TouchPriority.Lowest);
            Ui.Finish(root);
        });
    }

    static Node Branch(Breed horse)
    {
        var root = new Node(horse.Asset + "Branch");
        var it = root.Add<ProgressionBranch>();
        var branchFlowers = root.Add<BranchFlowers>();
        Ui.Sprite(root, "Vine", "Vine", 60, -262, 0, PayoffAtlas.Path);
        var bud = branchFlowers.Bud = new Node("Bud", root) { LocalPosition = FlowerPosition + V(0, -10, -1) };
        Ui.Sprite(bud, "Petals", "BudPetals", atlas: PayoffAtlas.Path).Color = ToColor(Mix(horse.BlossomColor, Vector3.One, 0.2f));
        Ui.Sprite(bud, "Sepals", "BudSepals", z: -0.1f, atlas: PayoffAtlas.Path);
        var node = new Node("Flowers", root) { LocalPosition = FlowerPosition };
        for (int i = 0; i < FlowerCount; i++)
        {
            it.m_Flowers.Add(new Node("Flower" + i, node).Add<MeshRenderer>());
            it.m_FairyGuideOffsets.Add(V(316, 36, -60));
            var bundle = new Node("Bundle" + i, root) { LocalPosition = FlowerPosition + V(0, 0, -2) };
            it.m_BundleTransforms.Add(bundle);
            branchFlowers.Blooms.Add(Bloom(bundle, horse));

            float x = 60 - 220 + i * 40, y = -262 - PayoffAtlas.VineHeight(x - 60) + 2;
            branchFlowers.VineBuds.Add(Ui.Sprite(root, "Closed" + i, "Bud", x, y + 8, -0.5f, PayoffAtlas.Path).Node);
            var open = Ui.Sprite(root, "Open" + i, "Small", x, y, -1 - i * 0.01f, PayoffAtlas.Path);
            open.Color = ToColor(Mix(horse.MarkColor, Vector3.One, 0.25f));
            open.Node.LocalScale = V(0.74f, 0.74f, 1);
            branchFlowers.OpenFlowers.Add(open.Node);
        }
        branchFlowers.Bundles = [.. it.m_BundleTransforms];
        it.m_FlowerParticles = UiEffects.Burst(node, 0xFFC4DE, 0xFFFFF0, 36, 34, 420);
        it.m_FlowerParticles.PlaysAtStart = false;
        it.m_StartPosition = new Node("PetalStart", root) { LocalPosition = V(620, 420, -20) };
        var swirl = it.m_PetalSwirl = root.Add<BudBloomPetalSwirl>();
        var petals = swirl.m_PetalParticle = PayoffUi.Petals(new Node("Swirl", root) { LocalPosition = V(620, 420, -20) });
        petals.InWorldSpace = true;
        petals.EmissionRate = 60;
        petals.Lifetime = ParticleValue.Between(0.5f, 1.1f);
        petals.StartSpeed = 50;
        petals.EmissionShape = Particles.Shape.Sphere;
        petals.Radius = 36;
        petals.MaxParticles = 110;
        it.m_Clap = Sounds.Effect("Fairy_Clap");
        it.m_FairyIn = Sounds.Effect("Payoff_FairyIn");
        it.m_FlowerBloom = Sounds.Effect("Payoff_Bloom");
        Ui.Finish(root);
        return root;
    }

    // In the horse's colors: dark outside, light inside.
    static Node Bloom(Node bundle, Breed horse)
    {
        var root = new Node("Bloom", bundle) { Active = false };
        Ui.Sprite(root, "Leaves", "BloomLeaves", atlas: PayoffAtlas.Path);
        for (int i = 0; i < 3; i++)
            Ui.Sprite(root, "Petals" + i, "Bloom" + i, z: -0.1f * (i + 1), atlas: PayoffAtlas.Path).Color =
                ToColor(Mix(horse.BlossomColor, Vector3.One, 0.06f + 0.30f * i));
        Ui.Sprite(root, "Heart", "BloomHeart", z: -0.5f, atlas: PayoffAtlas.Path);
        return root;
    }
}

/// <summary>Shows all won flowers on the vine, and close up only the newest one, after its bud.</summary>
sealed class BranchFlowers : Component
{
    const float OpenFlowerScale = 0.74f, SwellingTime = 2.4f, BudHidingScale = 0.7f;        // from BudHidingScale on, the flower covers its bud

    [Stored] public List<Node> Bundles = [], Blooms = [], VineBuds = [], OpenFlowers = [];
    [Stored] public Node Bud = null!;

    int newest = -1;
    float swellProgress;

    protected override void OnFrame()
    {
        for (int i = 0; i < Bundles.Count; i++)
        {
            bool isOpen = Bundles[i].Active;
            float size = Bundles[i].LocalScale.X;
            if (isOpen && size < 0.99f) newest = i;
            (OpenFlowers[i].Active, VineBuds[i].Active, Blooms[i].Active) = (isOpen, !isOpen, i == newest);
            if (i == newest) OpenFlowers[i].LocalScale = V(OpenFlowerScale * 1.4f * size, OpenFlowerScale * 1.4f * size, 1);
        }
        float opened = newest < 0 ? 0 : Bundles[newest].LocalScale.X / BudHidingScale;
        Bud.Active = opened < 1;
        if (opened < 0.1f) Swell();
        else Bud.LocalScale = new(1.2f * (1 - opened));
    }

    // The bud grows and trembles before it opens.
    void Swell()
    {
        swellProgress = MathF.Min(swellProgress + Time.Delta / SwellingTime, 1);
        float size = 0.85f + 0.35f * swellProgress * swellProgress, push = 0.06f * swellProgress * MathF.Sin(Time.Now * 11);
        (Bud.LocalScale, Bud.LocalAngles) = (V(size * (1 + push), size * (1 - push), 1), V(0, 0, 5 * swellProgress * MathF.Sin(Time.Now * 7)));
    }
}
