using Vorel.Achievements;

namespace Velmora.Stage;

/// <summary>Clouds, light and birds around the great tree, which change with each of its stages.</summary>
sealed class TreetopAtmosphere : StageModule
{
    public const string Path = "Prefabs/Treetop/Air", Ray = "Textures/Treetop/Ray";
    const string Bird = "Textures/Treetop/Bird";

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(Ray, 128, 256, canvas =>
        {
            for (int i = 0; i < 64; i++)                            // soft at the sides, transparent at the bottom
            {
                float side = MathF.Sin(MathF.PI * (i + 0.5f) / 64);
                using var light = Paints.VerticalGradient(0, 256, (0, Paints.FromRgb(0xFFF4C8, 0.5f * side * side)),
                    (0.35f, Paints.FromRgb(0xFFF0C0, 0.8f * side * side)),
                    (1, Paints.FromRgb(0xFFF4C8, 0)));
                canvas.DrawRect(i * 2, 0, 2, 256, light);
            }
        });
        foreach (int droop in BirdFlipbook.FrameDroops)
            registry.AddTexture(Bird + droop, 64, 64, canvas =>
            {
                string Side(int direction) => $"C{32 - direction * 6},{26 + droop / 5} {32 - direction * 16},{20 + droop / 2} {32 - direction * 29},{22 + droop} "
                    + $"C{32 - direction * 18},{25 + droop / 2} {32 - direction * 12},{33 + droop / 5} {32 - direction * 7},43 L32,47Z";
                using var wings = SkiaSharp.SKPath.ParseSvgPathData($"M32,40 {Side(1)} M32,40 {Side(-1)}");
                using var paint = Paints.VerticalGradient(20, 48, (0, Paints.FromRgb(0x6C8CD8)), (1, Paints.FromRgb(0xF4F8FF)));
                canvas.DrawPath(wings, paint);
            });
        for (int i = 0; i < TreeStage.All.Length; i++)
        {
            int stage = i;
            registry.AddTemplate(Path + (stage + 1), () => SkyTemplate(stage));
        }
    }

    static Node SkyTemplate(int stage)
    {
        var root = new Node("Air" + (stage + 1));
        var plain = new Material(Shader.Find("lit untextured")!);
        (float x, float y, float z, float size)[] clouds =
            [(-7.6f, -2.9f, 3, 0.8f), (7.2f, -3.0f, 3, 0.9f), (-3.2f, -3.6f, -0.8f, 0.8f), (3.4f, -3.7f, -0.6f, 0.85f), (-6.6f, -3.6f, -1, 0.7f),
            (7.0f, -3.6f, -1.5f, 0.75f), (0, -4.1f, -2, 0.8f), (-11, -1.5f, 9, 1), (11.5f, -1.2f, 9, 1.1f), (-14, 3.5f, 14, 1.2f), (13, 5.5f, 16, 1.1f),
            (-10, 7, 12, 0.9f), (17, 1, 13, 1.2f)];
        foreach (var (x, y, z, size) in clouds.AsSpan(0, clouds.Length - Math.Min(stage, 2) * 2))
        {
            var drift = VideoScene.AddMesh(root, "Cloud", Resources.LoadRequired<Mesh>(GreatTree.Cloud), plain, V(x, y, z), size).Add<Hover>();
            (drift.m_HorizontalFloatDistance, drift.m_HorizontalFloatSpeed, drift.m_HorizontalTimeOffset) = (0.5f, 0.2f, x);
            (drift.m_VerticalFloatDistance, drift.m_PlayOnAwake) = (0, true);
        }
        var lighting = root.Add<TreeStageLighting>();
        (lighting.Stage, lighting.Decorations) = (stage, TreetopDecorations.Make(root, stage));
        root.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        return root;
    }

    /// <summary>A few birds that cross the sky behind the tree. direction: 1 to the right, -1 to the left.</summary>
    public static ParticleSpawner Birds(Node parent, int direction)
    {
        var node = new Node("Birds", parent);
        var it = node.Add<ParticleSpawner>();
        foreach (float height in (float[])[2.2f, 4.4f, 5.4f]) it.m_SpawningAnchors.Add(new Node("From", node) { LocalPosition = V(-12 * direction, height, 5) });
        var flock = it.m_ParticleSystem = new Node("Flock", node).Add<Particles>();
        flock.InWorldSpace = true;                                    // the next flock may start elsewhere while these still fly
        flock.EmissionShape = Particles.Shape.Box;
        flock.BoxSize = V(2.4f, 1.2f, 1);
        flock.StartSpeed = 0;
        flock.Velocity = V(1.7f * direction, 0.12f, 0);
        flock.Lifetime = 15;
        flock.EmissionRate = 0;
        flock.Bursts = [(0, 3, 6)];
        flock.Loops = false;
        flock.Duration = 1;
        flock.PlaysAtStart = false;
        flock.MaxParticles = 8;
        (flock.StartSize, flock.StartAngle) = (ParticleValue.Between(0.3f, 0.5f), ParticleValue.Between(-12, 12));
        flock.SharedMaterial = new Material(Shader.Find("sprite")!) { Name = "Birds" };
        var flipbook = flock.Node.Add<BirdFlipbook>();
        flipbook.Flock = flock;
        flipbook.Wings = [.. BirdFlipbook.FrameDroops.Select(droop => Resources.LoadRequired<Texture>(Bird + droop)!)];
        return it;
    }

    /// <summary>Light among the branches, stronger as the tree grows. It lies in front of the leaves, but behind the flowers.</summary>
    public static TreePulse Glow(Node tree, Node parent)
    {
        var it = new Node("Glow", parent).Add<TreePulse>();
        it.m_TransformName = "CrownLight";
        it.m_Speed = 0.8f;
        it.m_Alphas = [.. TreeStage.All.Select(it => it.GlowAlpha)];
        var light = Ripples.GlowMaterial("Textures/Sparks/Puff");
        light.Tint = ToColor(Hex(0xFFE08A));
        // the first one behind the leaves, as the round top would cut it in two
        (float x, float y, float z, float size)[] places =
            [(0, 4.6f, 1.2f, 5.4f), (-2.7f, 2.4f, -0.1f, 4.4f), (2.7f, 2.2f, -0.1f, 4.4f), (-2.2f, -0.4f, -0.1f, 3.8f), (2.3f, -0.5f, -0.1f, 3.8f)];
        foreach (var (x, y, z, size) in places)
        {
            var glow = new Node("CrownLight", tree) { LocalPosition = V(x, y, z), LocalScale = new(size) }.Add<MeshRenderer>();
            (glow.Mesh, glow.SharedMaterial) = (Mesh.Quad, light);
        }
        return it;
    }

    /// <summary>Sunbeams from the upper right, in front of the tree. They are drawn with the interface, below the buttons.</summary>
    public static TreeRays Rays(Node tree, Node parent)
    {
        var it = new Node("Rays", parent).Add<TreeRays>();
        it.m_TransformName = "Sunray";
        it.m_Speed = 0.6f;
        it.m_UseSharedMaterial = true;
        it.m_Alphas = [.. TreeStage.All.Select(it => it.RayAlpha)];
        string[] rays = ["Sunray0", "Sunray2", "Sunray1", "Sunray3"];
        it.m_ValidRays = [.. TreeStage.All.Select(stage => new TreeRays.sValidRayList { RayTransformNames = [.. rays[..stage.RayCount]] })];
        for (int i = 0; i < 4; i++)
        {
            float angle = -70 + i * 14;
            var offset = Vector3.Transform(V(0, -760, 0), Maths.FromEuler(0, 0, angle));
            var ray = new Node("Sunray" + i, tree) { LocalPosition = V(760, 620, 0) + offset, LocalAngles = V(0, 0, angle),
                LocalScale = V(110 + 50 * (i & 1), 1250, 1) }.Add<MeshRenderer>();
            (ray.Mesh, ray.SharedMaterial) = (Mesh.Quad, Ripples.GlowMaterial(Ray));
        }
        return it;
    }
}

/// <summary>Sets the camera's light for a stage of the tree, and attaches the tree's decorations.</summary>
sealed class TreeStageLighting : Component
{
    [Stored] public int Stage;
    [Stored] public Node Decorations = null!;

    protected override void OnFirstFrame()
    {
        var root = Node;
        while (root.Parent is { } parent) root = parent;
        if (Node.FindByName(TreetopScene.TreeNodeName) is { } tree) Decorations.SetParent(tree, keepWorld: false);
        if (root.Find<TreetopEvolution>(includeInactive: true) is { HasEvolution: true } it) AnimateGrowth(it);
        if (root.Find<MenuCamera>(includeInactive: true) is not { } light) return;
        var stage = TreeStage.All[Stage];
        light.SunLight = ToColor(Hex(stage.SunLight.color) * stage.SunLight.intensity);
        light.AmbientLight = ToColor(Hex(stage.AmbientLight.color) * stage.AmbientLight.intensity);
        (light.FogColor, light.FogDensity) = (ToColor(Hex(stage.Fog.color)), stage.Fog.density);
        light.ApplyLight();
        if (light.Node.Get<Camera>() is not { Sky: { } sky }) return;
        sky.Set("_Top", ToColor(Hex(stage.Sky.top)));
        sky.Set("_Middle", ToColor(Hex(stage.Sky.middle)));
        sky.Set("_Horizon", ToColor(Hex(stage.Sky.horizon)));
    }

    protected override void OnDestroyed() => Destroy(Decorations);

    // Keeps the tree a little smaller until the flash of light, then lets it grow.
    void AnimateGrowth(TreetopEvolution it)
    {
        var tree = it.m_TreetopController.TreeAnimation.Node;
        tree.LocalScale = new(TreetopScene.TreeScale * 0.88f);
        if (it.ProgressionState != CustomAchievementManager.Instance.GetProgressionState()) return;
        Tween.Scale(tree, new(TreetopScene.TreeScale), 2.4f).Delay(0.9f).With(Ease.OutBack);
        Decorations.FindChild(TreetopDecorations.GrowthNodeName)?.Get<Particles>()?.Play();
    }
}

/// <summary>Distant birds flap a few times, then glide.</summary>
sealed class BirdFlipbook : Component
{
    /// <summary>How far the wing tips hang in each frame. Birds glide with the first one.</summary>
    public static readonly int[] FrameDroops = [0, -12, 24];

    const float CycleTime = 2.6f, FlapTime = 1.5f, FramesPerSecond = 9;  // times in seconds

    [Stored] public Particles Flock = null!;
    [Stored] public List<Texture> Wings = [];

    protected override void OnFrame()
    {
        float time = Time.Now % CycleTime;
        Flock.SharedMaterial!.Texture = Wings[time < FlapTime ? (int)(time * FramesPerSecond) % FrameDroops.Length : 0];
    }
}
