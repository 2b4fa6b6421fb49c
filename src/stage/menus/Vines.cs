using Vorel.Achievements;
using Vorel.Animations;

namespace Velmora.Stage;

/// <summary>The vine around a stable's board: a green stem with light running along it, and twelve flowers rendered out of sight.</summary>
sealed class Vines : StageModule
{
    const string Stem = "Shapes/Menus/Vine", Petal = "Shapes/Menus/Petal", FlowerCenter = "Shapes/Menus/Heart", Calyx = "Shapes/Menus/Calyx",
        StateMachinePath = "Animations/Flower";
    const float RadiusX = 188, RadiusY = 118;
    static readonly Vector3 studioPosition = V(0, -20000, 0);       // where the flowers are rendered

    internal static Vector3 PointAt(float t)
    {
        var (sin, cos) = MathF.SinCos(MathF.PI * (0.965f - 0.93f * t));
        return V(cos * RadiusX, -22 + sin * RadiusY, 0);
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(Stem, () =>
        {
            var it = new MeshBuilder { Gloss = 0 };
            for (int i = 0; i <= 48; i++)
            {
                float t = i / 48f;
                Vector3 p = PointAt(t), side = Vector3.Normalize(p - V(0, -22, 0)) * 4.5f;
                it.Uv = new(t, 0);
                it.AddVertex(p - side, -Vector3.UnitZ, Vector3.One);
                it.Uv = new(t, 1);
                it.AddVertex(p + side, -Vector3.UnitZ, Vector3.One);
                if (i > 0) it.AddQuad(i * 2 - 2, i * 2 - 1, i * 2 + 1, i * 2);
            }
            return it.ToMesh();
        });
        registry.AddMesh(Petal, () => new MeshBuilder { Gloss = 0.1f }.Leaf([default, V(0, 42, -8), V(0, 88, 4)], Vector3.UnitX,
            t => 27 * MeshBuilder.PetalWidth(t), t => Mix(V(0.80f, 0.80f, 0.84f), Vector3.One, t), 5, 0.16f).ToMesh());
        registry.AddMesh(FlowerCenter, () => new MeshBuilder { Gloss = 0.2f }.Dome(V(0, 0, -6), V(19, 0, 0), V(0, 19, 0), 9,
            [(0.6f, Hex(0xFFF0A0), Hex(0xFFC83C)), (1, Hex(0xFFD35A), Hex(0xE89A20))], 14).ToMesh());
        registry.AddMesh(Calyx, () =>
        {
            var it = new MeshBuilder { Gloss = 0 };
            for (int i = -1; i <= 1; i++)
                it.Leaf([V(0, -40, 6), V(i * 18, -14, 6), V(i * 30, 22, 2)], V(1, -i * 0.6f, 0), t => 13 * MathF.Sin(MathF.PI * (0.1f + t * 0.86f)),
                    t => Mix(Hex(0x4F9A3F), Hex(0xA4D860), t), 3, 0.2f);
            return it.ToMesh();
        });
        registry.AddAsset(StateMachinePath, MakeStateMachine);
        foreach (var horse in Herd.All)
            registry.AddTemplate(string.Format(ProgressionVine.FLOWER_PATH, horse.Asset), () => Flower(horse));
    }

    const int PetalCount = 6;
    static readonly string[] petalNames = [.. Enumerable.Range(0, PetalCount).Select(i => "Petal" + i)];

    // From bud (0) to bloom (1): petals that all point up fan out into a circle.
    static StateMachine MakeStateMachine()
    {
        var stateMachine = new StateMachine();
        Add("Blossom", 3, true, t => 0.10f + 0.02f * MathF.Sin(t * MathF.Tau / 3));
        Add("Blooming1", 1.6f, false, t => 0.10f + 0.90f * EaseOutBack(t / 1.6f));
        Add("Blooming2", 1.6f, false, t => 0.10f + 0.90f * EaseOutBack(t / 1.6f));
        Add("Bloomed1", 4, true, t => 0.97f + 0.03f * MathF.Sin(t * MathF.Tau / 4));
        Add("Bloomed2", 4, true, t => 0.90f + 0.03f * MathF.Cos(t * MathF.Tau / 4));
        return stateMachine;

        void Add(string name, float length, bool loops, Func<float, float> openness)
        {
            var clip = new AnimationClip(name, length, loops);
            clip.Pose((bone, t) =>
            {
                float o = openness(t);
                for (int i = 0; i < PetalCount; i++)
                {
                    if (bone(petalNames[i]) is not { } petal) continue;
                    float angle = i * 360f / PetalCount + (name is "Bloomed2" or "Blooming2" ? 30 : 0);
                    petal.LocalRotation = Maths.FromEuler(0, 0, angle * SmoothStep(0, 0.7f, o) + (i - 2.5f) * 9 * (1 - o));
                    petal.LocalScale = V(0.55f + 0.45f * o, 0.62f + 0.38f * o, 1);
                }
                if (bone("Heart") is { } heart) heart.LocalScale = new(MathF.Max(0.01f, SmoothStep(0.3f, 0.9f, o)));
            });
            stateMachine.AddTrigger(name).AddState(name, clip);
            stateMachine.AddTransition("*", name, name, 0.05f);
        }
        static float EaseOutBack(float t) => t >= 1 ? 1 : 1 + 2.7f * MathF.Pow(t - 1, 3) + 1.7f * MathF.Pow(t - 1, 2);
    }

    static Node Flower(Breed horse)
    {
        var root = new Node(horse.Asset + "BloomingFlower");
        root.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>(StateMachinePath);
        root.Add<VorelAnimator>();
        var inner = new Node(VorelAnimator.RootName, root);
        Part("Tige", Calyx, Vector3.One);
        var color = horse.BlossomColor * Mix(horse.BlossomColor, Vector3.One, 0.5f);          // stronger than the crown behind
        for (int i = 0; i < PetalCount; i++) Part(petalNames[i], Petal, i % 2 == 0 ? color : color * 0.93f);
        Part("Heart", FlowerCenter, Vector3.One);
        return root;

        void Part(string name, string shape, Vector3 tint)
        {
            var it = new Node(name, inner).Add<MeshRenderer>();
            it.SharedMaterial = new Material(Shader.Find("lit untextured")!);
            it.SharedMaterial.Tint = ToColor(tint);
            it.Mesh = Resources.LoadRequired<Mesh>(shape);
        }
    }

    public static ProgressionVine Make(Node board, Breed horse)
    {
        var root = new Node("Vine", board) { LocalPosition = V(0, 0, -1) };
        var vine = root.Add<ProgressionVine>();
        var stem = new Node("Stem", root).Add<MeshRenderer>();
        (stem.Mesh, stem.SharedMaterial) = (Resources.LoadRequired<Mesh>(Stem), new Material(Shader.Find("Velmora/Vine")!));
        stem.SharedMaterial.Set("_Glow", ToColor(Hex(0xFFE04A)));
        vine.m_GlowTrail = stem.Node.Add<GlowTrail>();
        vine.m_GlowTrail.m_VineRenderer = stem;
        for (int i = 0; i < 14; i++)
        {
            float t = (i + 0.5f) / 14;
            var leaf = Ui.Sprite(root, "Leaf" + i, i % 2 == 0 ? "Leaf1" : "Leaf2", 0, 0, -0.5f, MenuAtlas.Path).Node;
            leaf.LocalPosition = PointAt(t) + V(0, 0, -0.5f);
            (leaf.LocalScale, leaf.LocalAngles) = (new(0.42f), V(0, 0, 90 - t * 180 + (i % 2 == 0 ? 60 : -120)));
        }
        int count = CustomAchievementManager.MaxAchievements;
        for (int i = 0; i < count; i++)
        {
            float t = (i + 0.5f) / count;
            var node = new Node("Flower" + i, root) { LocalPosition = PointAt(t) + V(0, 0, -2 - i * 0.05f), LocalScale = new(0.42f),
                LocalAngles = V(0, 0, 40 - t * 80) };
            vine.m_Flowers.Add(new Node("Face", node).Add<MeshRenderer>());
            vine.m_Flowers[i].Mesh = Mesh.Quad;
            vine.m_GlowTrail.m_VineRatios.Add(t);
        }
        var light = new Node("Light", root) { LocalScale = V(64, 64, 1) }.Add<MeshRenderer>();
        (light.Mesh, light.SharedMaterial, light.Enabled) = (Mesh.Quad, Ripples.GlowMaterial("Textures/Sparks/Puff"), false);
        light.SharedMaterial.Tint = ToColor(Hex(0xFFCC66), 0.8f);
        light.Node.Add<VineLight>().Trail = vine.m_GlowTrail;
        vine.m_PayoffSFX = Sounds.Effect("Menu_VinePayoff");
        vine.m_FlowerParticles = ParticleBursts.Make(new Node("Sparks", root) { LocalPosition = V(0, 0, -6) }, 0xFFE8A0, 22, 200);
        AddFlowerCamera(root, horse);
        return vine;
    }

    // Four flowers in four strips, from bud to second bloom.
    static void AddFlowerCamera(Node root, Breed horse)
    {
        var node = new Node("Film", root);
        var it = node.Add<ProgressionVineRenderer>();
        var studio = new Node("Studio", node);
        studio.Add<FixedWorldPosition>().Position = studioPosition + V(Array.IndexOf(Herd.All, horse) * 1000, 0, 0);
        var template = Resources.LoadRequired<Node>(string.Format(ProgressionVine.FLOWER_PATH, horse.Asset))!;
        Node AddFlower(int i)
        {
            var flower = EngineObject.Copy(template, studio);
            (flower.LocalPosition, flower.LocalScale) = (V(0, -450 + i * 300, 0), new(1.45f));
            return flower;
        }
        it.m_Blossom = AddFlower(0);
        it.m_Blooming = AddFlower(1);
        it.m_Bloomed1 = AddFlower(2);
        it.m_Bloomed2 = AddFlower(3);
        var camera = it.m_Camera = new Node("Camera", studio) { LocalPosition = V(0, 0, -300) }.Add<Camera>();
        camera.Enabled = false;
        camera.IsOrthographic = true;
        camera.Near = 1;
        camera.Far = 600;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = default;
        camera.Mask = Layers.Mask("GUI");
        it.m_BaseMaterial = new Material(Shader.Find("sprite")!);
    }
}

/// <summary>Shines where the light runs along the vine, in front of the flowers that hide the stem.</summary>
sealed class VineLight : Component
{
    [Stored] public GlowTrail Trail = null!;
    MeshRenderer glow = null!;

    protected override void OnCreated() => glow = Node.Get<MeshRenderer>()!;

    protected override void OnFrame()
    {
        glow.Enabled = Trail.IsRunning;
        if (glow.Enabled) Node.LocalPosition = Vines.PointAt(Trail.Ratio) + V(0, 0, -4);
    }
}

/// <summary>Keeps scenery that only its own camera sees in place while its parent moves.</summary>
sealed class FixedWorldPosition : Component
{
    [Stored] public Vector3 Position;

    protected override void OnCreated() => ResetTransform();
    protected override void OnLateFrame() => ResetTransform();

    void ResetTransform()
    {
        Node.Position = Position;
        Node.Rotation = Quaternion.Identity;
        var world = Node.WorldScale;
        if (MathF.Abs(world.X - 1) > 0.001f) Node.LocalScale /= world;
    }
}
