namespace Velmora.Stage;

/// <summary>What the great tree wears in each of its stages, each richer than the one before: a few leaves, new ones, all of them, blossoms and birds, at last lanterns and full bloom.</summary>
sealed class TreetopDress : StageModule
{
    const string Crown = "Shapes/Treetop/Crown", Lanterns = "Shapes/Treetop/Lanterns", Lights = "Shapes/Treetop/Lights", Butterfly = "Shapes/Treetop/Butterfly";

    /// <summary>The cloud of leaves or petals in which it comes out of the light.</summary>
    public const string Growing = "Growing";

    const float Top = 4.9f;
    static readonly int[] white = [0xFFFFFF, 0xFFF3C8, 0xFFE2F0], festive = [0xFFFFFF, 0xFFD0E6, 0xFFF0A8];

    public override void Register(Catalogue c)
    {
        for (int i = 0; i < TreeStage.All.Length; i++)
        {
            int stage = i;
            c.Shape(Crown + stage, () => Leaves(stage).ToSceneryMesh(isFront: true));
        }
        c.Shape(Lanterns, () => HangLanterns().ToSceneryMesh());
        c.Shape(Lights, () => ShineLanterns().ToMesh());
        foreach (var (i, ink, edge) in ((int, int, int)[])[(0, 0xFF9ACB, 0xB44AA0), (1, 0x8AD4FF, 0x4A5AC8), (2, 0xFFDC6A, 0xF0803C)])
            c.Shape(Butterfly + i, () => Soft.Butterfly(ink, edge).ToSceneryMesh());
    }

    public static Node Make(Node parent, int stage)
    {
        var it = new Node("Dress", parent);
        Put(it, Crown + stage, default, isLeafy: true);
        if (stage >= TreeStage.Flowering) Songbirds.Settle(it);
        for (int i = 0; i <= stage && stage > 1; i++)
        {
            float side = i % 2 * 2 - 1;
            var one = Put(it, Butterfly + i % 3, V(side * (2.2f + 3 * Hash(i + 5)), -0.6f + 5.4f * Hash(i * 3 + 1), -1.5f));
            (one.LocalScale, one.LocalAngles) = (new(0.9f + 0.4f * Hash(i)), V(0, 0, -25 * side));
            var life = one.Add<Fluttering>();
            (life.m_Beat, life.m_Phase, life.m_Reach) = (9, i * 1.7f, 5);
        }
        if (stage >= TreeStage.Full) Light(it);
        var (low, high) = TreeStage.All[stage].Falling;
        if (stage >= TreeStage.Flowering) Falling(it, low, high).OverTime = stage >= TreeStage.Full ? 7 : 4;
        if (stage > 0)
        {
            var cloud = Falling(it, low, high);
            cloud.Node.Name = Growing;
            (cloud.PlaysAtStart, cloud.Loops, cloud.StartsWarm, cloud.Most) = (false, false, false, 150);
            cloud.Bursts = [(0, 70, 80), (0.8f, 60, 70)];
        }
        return it;
    }

    static Node Put(Node parent, string shape, Vector3 at, bool isLeafy = false) =>
        Film.Put(parent, shape, Resources.Need<Mesh>(shape), Resources.Need<Material>(isLeafy ? "Materials/Glade" : "Materials/GladePlain"), at);

    // Leaves or petals that sail down about the tree.
    public static Particles Falling(Node tree, int low, int high)
    {
        var it = new Node("Falling", tree) { LocalPosition = V(0, 4.5f, -2) }.Add<Particles>();
        it.From = Particles.Shape.Box;
        it.BoxSize = V(15, 4, 2);
        it.OverTime = 0;
        it.Lifetime = Amount.Between(6, 9);
        it.StartSize = Amount.Between(0.16f, 0.3f);
        it.StartSpeed = 0.1f;
        it.Velocity = V(-0.25f, -0.5f, 0);
        (it.StartAngle, it.Spin) = (Amount.Between(0, 360), Amount.Between(-60, 60));
        it.StartsWarm = true;
        it.Most = 90;
        it.Tint(low, high);
        it.Fade(0.1f, 0.8f);
        it.SharedMaterial = PetalPicture.Material("Petals");
        return it;
    }

    // Beside the trunk, where no horse has its flowers. They are one shape, and so are their lights.
    static void Light(Node it)
    {
        Put(it, Lanterns, default);
        var light = Put(it, Lights, default).Get<MeshRenderer>()!;
        light.SharedMaterial = Ripples.Light("Textures/Sparks/Puff");
        light.SharedMaterial.Tint = Ink(Hex(0xFFD070), 0.75f);
    }

    static IEnumerable<Vector3> Hooks => Enumerable.Range(0, Herd.All.Length).Select(i => Bend(IntroTree.Branch(i).path, 0.25f) + V(0, -0.05f, -0.2f));

    static Shape HangLanterns()
    {
        const float size = 0.95f;
        var one = StableFront.Lantern();
        return Hooks.Aggregate(new Shape(), (all, hook) => all.Join(one, Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(hook - V(0, 0.98f * size, 0))));
    }

    static Shape ShineLanterns()
    {
        const float half = 0.43f;
        var it = new Shape();
        foreach (var hook in Hooks)
        {
            int first = it.Corners.Count;
            foreach (var (x, y) in ((int, int)[])[(-1, -1), (-1, 1), (1, 1), (1, -1)])
            {
                it.Uv = new((x + 1) / 2, (y + 1) / 2);
                it.Add(hook + V(x * half, y * half - 0.74f, -0.2f), -Vector3.UnitZ, Vector3.One);
            }
            it.Quad(first, first + 1, first + 2, first + 3);
        }
        return it;
    }

    static Shape Leaves(int stage)
    {
        var leaves = TreeStage.All[stage].Leaves;
        if (stage < TreeStage.Flowering) return IntroTree.MakeCrown(leaves, clay => clay);
        bool isFull = stage >= TreeStage.Full;
        var crown = IntroTree.MakeCrown(leaves, clay => !isFull ? clay : clay.Paint((p, ink) =>
            Mix(ink, Mix(Hex(0xFFA0D0), Hex(0xFFECF4), Smooth(5, 6.6f, p.Y + 0.5f * MathF.Sin(p.X * 2.1f))), Smooth(Top, Top + 0.6f, p.Y))));
        if (isFull) crown.Each((ref Corner c) => (c.Leaf, c.Open) = c.Place.Y > Top ? (0.3f, MathF.Max(c.Open, 0.8f)) : (c.Leaf, c.Open));
        return Strew(crown, isFull ? 300 : 240, isFull ? festive : white);
    }

    // Small blossoms all over the leaves, but not where they would hide among a horse's own flowers.
    static Shape Strew(Shape crown, int count, int[] inks)
    {
        int ground = crown.Corners.Count;
        (crown.Gloss, crown.Glow, crown.Sway) = (0, 0.25f, 0.05f);
        for (int i = 0, tries = 0; i < count && tries < count * 20; tries++)
        {
            var leaf = crown.Corners[(int)(Hash(tries * 7 + 3) * ground)];
            if (leaf.Normal.Z > -0.35f || leaf.Place.Z > 1.5f || IsNearFlowers(leaf.Place)
                || leaf.Place.Y < Top && Hash(tries + 4) < 0.6f) continue;
            i++;
            var ahead = Vector3.Normalize(leaf.Normal + V(0, 0.2f, -1));
            var ink = Hex(inks[i % inks.Length]);
            crown.Posy(leaf.Place + ahead * 0.14f, ahead, 0.12f + 0.08f * Hash(tries), 5, 3, ink * 0.86f, ink, ink, Hex(0xFFC23C), 4, turn: Hash(tries + 9) * 6);
        }
        return crown;
    }

    static bool IsNearFlowers(Vector3 place)
    {
        for (int i = 0; i < Herd.All.Length; i++)
            for (float t = 0.3f; t <= 1; t += 0.07f)
            {
                var away = Bend(IntroTree.Branch(i).path, t) + V(0, 0.2f, 0) - place;
                if (away.X * away.X + away.Y * away.Y < 0.42f * 0.42f) return true;
            }
        return false;
    }
}
