using Vorel.Achievements;
using Vorel.Animations;

namespace Velmora.Stage;

/// <summary>The vine round a stable's board: twelve flowers, filmed in a corner nobody sees, and a green stem that light runs along.</summary>
sealed class Vines : StageModule
{
    const string Stem = "Shapes/Menus/Vine", Petal = "Shapes/Menus/Petal", Heart = "Shapes/Menus/Heart", Calyx = "Shapes/Menus/Calyx",
        Moves = "Animations/Flower";
    const float Wide = 188, High = 118;
    static readonly Vector3 corner = V(0, -20000, 0);               // where the flowers are filmed

    static Vector3 At(float t)
    {
        var (sin, cos) = MathF.SinCos(MathF.PI * (0.965f - 0.93f * t));
        return V(cos * Wide, -22 + sin * High, 0);
    }

    public override void Register(Catalogue c)
    {
        c.Shape(Stem, () =>
        {
            var it = new Shape { Gloss = 0 };
            for (int i = 0; i <= 48; i++)
            {
                float t = i / 48f;
                Vector3 p = At(t), side = Vector3.Normalize(p - V(0, -22, 0)) * 4.5f;
                it.Uv = new(t, 0);
                it.Add(p - side, -Vector3.UnitZ, Vector3.One);
                it.Uv = new(t, 1);
                it.Add(p + side, -Vector3.UnitZ, Vector3.One);
                if (i > 0) it.Quad(i * 2 - 2, i * 2 - 1, i * 2 + 1, i * 2);
            }
            return it.ToMesh();
        });
        c.Shape(Petal, () => new Shape { Gloss = 0.1f }.Leaf([default, V(0, 42, -8), V(0, 88, 4)], Vector3.UnitX,
            t => 27 * Shape.Petal(t), t => Mix(V(0.80f, 0.80f, 0.84f), Vector3.One, t), 5, 0.16f).ToMesh());
        c.Shape(Heart, () => new Shape { Gloss = 0.2f }.Dome(V(0, 0, -6), V(19, 0, 0), V(0, 19, 0), 9,
            [(0.6f, Hex(0xFFF0A0), Hex(0xFFC83C)), (1, Hex(0xFFD35A), Hex(0xE89A20))], 14).ToMesh());
        c.Shape(Calyx, () =>
        {
            var it = new Shape { Gloss = 0 };
            for (int i = -1; i <= 1; i++)
                it.Leaf([V(0, -40, 6), V(i * 18, -14, 6), V(i * 30, 22, 2)], V(1, -i * 0.6f, 0), t => 13 * MathF.Sin(MathF.PI * (0.1f + t * 0.86f)),
                    t => Mix(Hex(0x4F9A3F), Hex(0xA4D860), t), 3, 0.2f);
            return it.ToMesh();
        });
        c.Asset(Moves, MakeMoves);
        foreach (var horse in Herd.All)
            c.Template(string.Format(ProgressionVine.FLOWER_PATH, horse.Asset), () => Flower(horse));
    }

    const int Petals = 6;
    static readonly string[] petals = [.. Enumerable.Range(0, Petals).Select(i => "Petal" + i)];

    // From bud (0) to bloom (1): the petals turn down from their shared tip.
    static Machine MakeMoves()
    {
        var machine = new Machine();
        Add("Blossom", 3, true, t => 0.10f + 0.02f * MathF.Sin(t * MathF.Tau / 3));
        Add("Blooming1", 1.6f, false, t => 0.10f + 0.90f * Back(t / 1.6f));
        Add("Blooming2", 1.6f, false, t => 0.10f + 0.90f * Back(t / 1.6f));
        Add("Bloomed1", 4, true, t => 0.97f + 0.03f * MathF.Sin(t * MathF.Tau / 4));
        Add("Bloomed2", 4, true, t => 0.90f + 0.03f * MathF.Cos(t * MathF.Tau / 4));
        return machine;

        void Add(string name, float length, bool loops, Func<float, float> open)
        {
            var clip = new Clip(name, length, loops);
            clip.Pose((bone, t) =>
            {
                float o = open(t);
                for (int i = 0; i < Petals; i++)
                {
                    if (bone(petals[i]) is not { } petal) continue;
                    float turn = i * 360f / Petals + (name is "Bloomed2" or "Blooming2" ? 30 : 0);
                    petal.LocalRotation = Maths.Turned(0, 0, turn * Smooth(0, 0.7f, o) + (i - 2.5f) * 9 * (1 - o));
                    petal.LocalScale = V(0.55f + 0.45f * o, 0.62f + 0.38f * o, 1);
                }
                if (bone("Heart") is { } heart) heart.LocalScale = new(MathF.Max(0.01f, Smooth(0.3f, 0.9f, o)));
            });
            machine.Trigger(name).State(name, clip);
            machine.Link("*", name, name, 0.05f);
        }
        static float Back(float t) => t >= 1 ? 1 : 1 + 2.7f * MathF.Pow(t - 1, 3) + 1.7f * MathF.Pow(t - 1, 2);
    }

    static Node Flower(Breed horse)
    {
        var root = new Node(horse.Asset + "BloomingFlower");
        root.Add<Animator>().Machine = Resources.Need<Machine>(Moves);
        root.Add<VorelAnimator>();
        var inner = new Node(VorelAnimator.RootName, root);
        Part("Tige", Calyx, Vector3.One);
        var ink = Mix(horse.Mark, horse.Hair, 0.2f) * 1.12f;             // stronger than the crown behind
        for (int i = 0; i < Petals; i++) Part(petals[i], Petal, i % 2 == 0 ? ink : ink * 0.93f);
        Part("Heart", Heart, Vector3.One);
        return root;

        void Part(string name, string shape, Vector3 tint)
        {
            var it = new Node(name, inner).Add<MeshRenderer>();
            it.SharedMaterial = new Material(Shader.Find("painted")!);
            it.SharedMaterial.Tint = Ink(tint);
            it.Mesh = Resources.Need<Mesh>(shape);
        }
    }

    public static ProgressionVine Make(Node board, Breed horse)
    {
        var root = new Node("Vine", board) { LocalPosition = V(0, 0, -1) };
        var vine = root.Add<ProgressionVine>();
        var stem = new Node("Stem", root).Add<MeshRenderer>();
        (stem.Mesh, stem.SharedMaterial) = (Resources.Need<Mesh>(Stem), new Material(Shader.Find("Velmora/Vine")!));
        stem.SharedMaterial.Set("_Glow", Ink(Mix(horse.Tip, Hex(0xFFF0A0), 0.5f)));
        vine.m_GlowTrail = stem.Node.Add<GlowTrail>();
        vine.m_GlowTrail.m_VineRenderer = stem;
        for (int i = 0; i < 14; i++)
        {
            float t = (i + 0.5f) / 14;
            var leaf = Ui.Picture(root, "Leaf" + i, i % 2 == 0 ? "Leaf1" : "Leaf2", 0, 0, -0.5f, MenuAtlas.Path).Node;
            leaf.LocalPosition = At(t) + V(0, 0, -0.5f);
            (leaf.LocalScale, leaf.LocalAngles) = (new(0.42f), V(0, 0, 90 - t * 180 + (i % 2 == 0 ? 60 : -120)));
        }
        int count = CustomAchievementManager.MaxAchievements;
        for (int i = 0; i < count; i++)
        {
            float t = (i + 0.5f) / count;
            var place = new Node("Flower" + i, root) { LocalPosition = At(t) + V(0, 0, -2 - i * 0.05f), LocalScale = new(0.42f),
                LocalAngles = V(0, 0, 40 - t * 80) };
            vine.m_Flowers.Add(new Node("Face", place).Add<MeshRenderer>());
            vine.m_Flowers[i].Mesh = Mesh.Quad;
            vine.m_GlowTrail.m_VineRatios.Add(t);
        }
        vine.m_PayoffSFX = Sounds.Of("Menu_VinePayoff");
        vine.m_FlowerParticles = Bursts.Make(new Node("Sparks", root) { LocalPosition = V(0, 0, -6) }, 0xFFE8A0, 22, 200);
        Film(root, horse);
        return vine;
    }

    // Four flowers in four strips, from bud to second bloom.
    static void Film(Node root, Breed horse)
    {
        var node = new Node("Film", root);
        var it = node.Add<ProgressionVineRenderer>();
        var studio = new Node("Studio", node);
        studio.Add<StaysInCorner>().m_Place = corner + V(Array.IndexOf(Herd.All, horse) * 1000, 0, 0);
        var template = Resources.Need<Node>(string.Format(ProgressionVine.FLOWER_PATH, horse.Asset))!;
        Node Strip(int i)
        {
            var flower = EngineObject.Copy(template, studio);
            (flower.LocalPosition, flower.LocalScale) = (V(0, -450 + i * 300, 0), new(1.45f));
            return flower;
        }
        it.m_Blossom = Strip(0);
        it.m_Blooming = Strip(1);
        it.m_Bloomed1 = Strip(2);
        it.m_Bloomed2 = Strip(3);
        var camera = it.m_Camera = new Node("Camera", studio) { LocalPosition = V(0, 0, -300) }.Add<Camera>();
        camera.Enabled = false;
        camera.IsFlat = true;
        camera.Near = 1;
        camera.Far = 600;
        camera.Backdrop = Backdrop.Color;
        camera.Background = default;
        camera.Mask = Layers.Mask("GUI");
        it.m_BaseMaterial = new Material(Shader.Find("sprite")!);
    }
}

/// <summary>Scenery that only a camera of its own sees must not travel with what it hangs on.</summary>
sealed class StaysInCorner : Component
{
    [Stored] public Vector3 m_Place;

    protected override void OnCreated() => Place();
    protected override void OnLateFrame() => Place();

    void Place()
    {
        Node.Position = m_Place;
        Node.Rotation = Quaternion.Identity;
        var world = Node.WorldScale;
        if (MathF.Abs(world.X - 1) > 0.001f) Node.LocalScale /= world;
    }
}
