using Vorel.Achievements;

namespace Velmora.Stage;

/// <summary>What is about the great tree: clouds, light and birds. The more it has won, the warmer it gets.</summary>
sealed class TreetopAir : StageModule
{
    public const string Path = "Prefabs/Treetop/Air", Ray = "Textures/Treetop/Ray";
    const string Bird = "Textures/Treetop/Bird";

    public override void Register(Catalogue c)
    {
        c.Picture(Ray, 128, 256, canvas =>
        {
            for (int i = 0; i < 64; i++)                            // soft at the sides, gone at the foot
            {
                float side = MathF.Sin(MathF.PI * (i + 0.5f) / 64);
                using var light = Brush.Down(0, 256, (0, Brush.Ink(0xFFF4C8, 0.5f * side * side)), (0.35f, Brush.Ink(0xFFF0C0, 0.8f * side * side)),
                    (1, Brush.Ink(0xFFF4C8, 0)));
                canvas.DrawRect(i * 2, 0, 2, 256, light);
            }
        });
        foreach (int droop in WingBeats.Beat)
            c.Picture(Bird + droop, 64, 64, canvas =>
            {
                string Side(int way) => $"C{32 - way * 6},{26 + droop / 5} {32 - way * 16},{20 + droop / 2} {32 - way * 29},{22 + droop} "
                    + $"C{32 - way * 18},{25 + droop / 2} {32 - way * 12},{33 + droop / 5} {32 - way * 7},43 L32,47Z";
                using var wings = SkiaSharp.SKPath.ParseSvgPathData($"M32,40 {Side(1)} M32,40 {Side(-1)}");
                using var ink = Brush.Down(20, 48, (0, Brush.Ink(0x6C8CD8)), (1, Brush.Ink(0xF4F8FF)));
                canvas.DrawPath(wings, ink);
            });
        for (int i = 0; i < TreeStage.All.Length; i++)
        {
            int state = i;
            c.Template(Path + (state + 1), () => Heaven(state));
        }
    }

    static Node Heaven(int state)
    {
        var root = new Node("Air" + (state + 1));
        var plain = new Material(Shader.Find("painted")!);
        (float x, float y, float z, float size)[] clouds =
            [(-7.6f, -2.9f, 3, 0.8f), (7.2f, -3.0f, 3, 0.9f), (-3.2f, -3.6f, -0.8f, 0.8f), (3.4f, -3.7f, -0.6f, 0.85f), (-6.6f, -3.6f, -1, 0.7f),
            (7.0f, -3.6f, -1.5f, 0.75f), (0, -4.1f, -2, 0.8f), (-11, -1.5f, 9, 1), (11.5f, -1.2f, 9, 1.1f), (-14, 3.5f, 14, 1.2f), (13, 5.5f, 16, 1.1f),
            (-10, 7, 12, 0.9f), (17, 1, 13, 1.2f)];
        foreach (var (x, y, z, size) in clouds.AsSpan(0, clouds.Length - Math.Min(state, 2) * 2))
        {
            var drift = Film.Put(root, "Cloud", Resources.Need<Mesh>(IntroTree.Cloud), plain, V(x, y, z), size).Add<Hover>();
            (drift.m_HorizontalFloatDistance, drift.m_HorizontalFloatSpeed, drift.m_HorizontalTimeOffset) = (0.5f, 0.2f, x);
            (drift.m_VerticalFloatDistance, drift.m_PlayOnAwake) = (0, true);
        }
        var mood = root.Add<TreeMood>();
        (mood.m_Stage, mood.m_Dress) = (state, TreetopDress.Make(root, state));
        root.SetLayer(Layers.Named("Character"), below: true);
        return root;
    }

    /// <summary>A few birds that cross the sky behind the tree, from the left or from the right.</summary>
    public static ParticleSpawner Birds(Node home, int side)
    {
        var node = new Node("Birds", home);
        var it = node.Add<ParticleSpawner>();
        foreach (float height in (float[])[2.2f, 4.4f, 5.4f]) it.m_SpawningAnchors.Add(new Node("From", node) { LocalPosition = V(-12 * side, height, 5) });
        var flock = it.m_ParticleSystem = new Node("Flock", node).Add<Particles>();
        flock.From = Particles.Shape.Box;
        flock.BoxSize = V(2.4f, 1.2f, 1);
        flock.StartSpeed = 0;
        flock.Velocity = V(1.7f * side, 0.12f, 0);
        flock.Lifetime = 15;
        flock.OverTime = 0;
        flock.Bursts = [(0, 3, 6)];
        flock.Loops = false;
        flock.Duration = 1;
        flock.PlaysAtStart = false;
        flock.Most = 8;
        (flock.StartSize, flock.StartAngle) = (Amount.Between(0.3f, 0.5f), Amount.Between(-12, 12));
        flock.SharedMaterial = new Material(Shader.Find("sprite")!) { Name = "Birds" };
        var beats = flock.Node.Add<WingBeats>();
        beats.m_Flock = flock;
        beats.m_Wings = [.. WingBeats.Beat.Select(droop => Resources.Need<Texture>(Bird + droop)!)];
        return it;
    }

    /// <summary>Light among the branches, more with each stage.</summary>
    public static TreePulse Glow(Node tree, Node home)
    {
        var it = new Node("Glow", home).Add<TreePulse>();
        it.m_TransformName = "CrownLight";
        it.m_Speed = 0.8f;
        it.m_Alphas = [.. TreeStage.All.Select(it => it.Glow)];
        var light = Ripples.Light("Textures/Sparks/Puff");
        light.Tint = Ink(Hex(0xFFE08A));
        (float x, float y, float size)[] places = [(0, 4.6f, 5.4f), (-2.7f, 2.4f, 4.4f), (2.7f, 2.2f, 4.4f), (-2.2f, -0.4f, 3.8f), (2.3f, -0.5f, 3.8f)];
        foreach (var (x, y, size) in places)
        {
            var glow = new Node("CrownLight", tree) { LocalPosition = V(x, y, 1.2f), LocalScale = new(size) }.Add<MeshRenderer>();
            (glow.Mesh, glow.SharedMaterial) = (Mesh.Quad, light);
        }
        return it;
    }

    /// <summary>Beams from the upper right that fall before the tree. They lie among the signs, below the buttons.</summary>
    public static TreeRays Rays(Node tree, Node home)
    {
        var it = new Node("Rays", home).Add<TreeRays>();
        it.m_TransformName = "Sunray";
        it.m_Speed = 0.6f;
        it.m_UseSharedMaterial = true;
        it.m_Alphas = [.. TreeStage.All.Select(it => it.Rays)];
        string[] rays = ["Sunray0", "Sunray2", "Sunray1", "Sunray3"];
        it.m_ValidRays = [.. TreeStage.All.Select(stage => new TreeRays.sValidRayList { RayTransformNames = [.. rays[..stage.Sunrays]] })];
        for (int i = 0; i < 4; i++)
        {
            float angle = -70 + i * 14;
            var way = Vector3.Transform(V(0, -760, 0), Maths.Turned(0, 0, angle));
            var ray = new Node("Sunray" + i, tree) { LocalPosition = V(760, 620, 0) + way, LocalAngles = V(0, 0, angle),
                LocalScale = V(110 + 50 * (i & 1), 1250, 1) }.Add<MeshRenderer>();
            (ray.Mesh, ray.SharedMaterial) = (Mesh.Quad, Ripples.Light(Ray));
        }
        return it;
    }
}

/// <summary>Gives the camera's light the mood of a stage of the tree, and the tree what it wears.</summary>
sealed class TreeMood : Component
{
    [Stored] public int m_Stage;
    [Stored] public Node m_Dress = null!;

    protected override void OnFirstFrame()
    {
        var top = Node;
        while (top.Parent is { } above) top = above;
        if (Node.Named(TreetopScene.Whole) is { } tree) m_Dress.SetParent(tree, keepWorld: false);
        if (top.Find<TreetopEvolution>(inactive: true) is { HasEvolution: true } it) Grow(it);
        if (top.Find<MenuCamera>(inactive: true) is not { } light) return;
        var stage = TreeStage.All[m_Stage];
        light.m_Key = Ink(Hex(stage.Key.ink) * stage.Key.power);
        light.m_Shade = Ink(Hex(stage.Shade.ink) * stage.Shade.power);
        (light.m_Fog, light.m_Haze) = (Ink(Hex(stage.Fog.ink)), stage.Fog.haze);
        light.Shine();
        if (light.Node.Get<Camera>() is not { Sky: { } sky }) return;
        sky.Set("_Top", Ink(Hex(stage.Sky.top)));
        sky.Set("_Middle", Ink(Hex(stage.Sky.middle)));
        sky.Set("_Horizon", Ink(Hex(stage.Sky.horizon)));
    }

    protected override void OnDestroyed() => Destroy(m_Dress);

    // A little smaller until the light comes; out of the light it stretches.
    void Grow(TreetopEvolution it)
    {
        var tree = it.m_TreetopController.TreeAnimation.Node;
        tree.LocalScale = new(TreetopScene.Size * 0.88f);
        if (it.ProgressionState != CustomAchievementManager.Instance.GetProgressionState()) return;
        Tween.Scale(tree, new(TreetopScene.Size), 2.4f).After(0.9f).With(Ease.OutBack);
        m_Dress.Child(TreetopDress.Growing)?.Get<Particles>()?.Play();
    }
}

/// <summary>Birds far away beat their wings some times, then they glide.</summary>
sealed class WingBeats : Component
{
    /// <summary>How far their tips hang, one picture after the other. They glide with the first.</summary>
    public static readonly int[] Beat = [0, -12, 24];

    const float Rhythm = 2.6f, Beating = 1.5f, Pictures = 9;       // seconds, seconds, a second

    [Stored] public Particles m_Flock = null!;
    [Stored] public List<Texture> m_Wings = [];

    protected override void OnFrame()
    {
        float time = Time.Now % Rhythm;
        m_Flock.SharedMaterial!.Picture = m_Wings[time < Beating ? (int)(time * Pictures) % Beat.Length : 0];
    }
}
