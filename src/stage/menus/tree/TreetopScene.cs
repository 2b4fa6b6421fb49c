using Vorel.Achievements;
using Vorel.Animations;
using Vorel.ResourceLoader;

namespace Velmora.Stage;

/// <summary>The great tree above the clouds: a branch for each guardian, blossoms for what was achieved, buds for what is to come.</summary>
sealed class TreetopScene : StageModule
{
    const string Moves = "Animations/GreatTree", Bud = "Shapes/Treetop/Bud", Blossom = "Shapes/Treetop/Blossom";
    public const string Whole = "WholeTree";
    const float Foot = -4.2f;

    public override void Register(Catalogue c)
    {
        c.Shape(Bud, () => new Shape { Gloss = 0.05f }.Lathe(default,
            [(0, -0.07f, Hex(0x6FB04A)), (0.065f, 0, Hex(0x8CCB5A)), (0.05f, 0.07f, Hex(0xF0D8E8)), (0, 0.16f, Hex(0xFFF0F8))], 5).ToMesh());
        foreach (var horse in Herd.All)
            c.Shape(Blossom + horse.Asset, () => Flower(horse));
        c.Asset(Moves, MakeMoves);
        c.Scene("Treetop", Build);
    }

    const int Around = 8, Rings = 3;
    static readonly Vector3 Ahead = Vector3.Normalize(V(0, 0.3f, -1)), Right = -Vector3.UnitX, Up = Vector3.Cross(Ahead, Right);

    static float Length(float ring) => 0.28f - 0.07f * ring;
    static Vector3 Tone(Breed horse, float ring) => Mix(horse.Blossom, Vector3.One, 0.06f + 0.30f * ring);

    // A hundred and twenty hang there, small: one layer of triangles each. One at a time flies by, large.
    static Mesh Flower(Breed horse)
    {
        var it = Open(horse);
        int near = it.Triangles.Count;
        var mesh = it.Join(Flat(horse)).ToMesh();
        (mesh.Simpler, mesh.Triangles) = ([(0.004f, [.. mesh.Triangles[near..].Select(corner => (ushort)corner)])], mesh.Triangles[..near]);
        mesh.Changed(MeshPart.All);
        return mesh;
    }

    // What one sees of it from afar, without anything behind anything: ring in ring, each with its round petals between those of the last.
    static Shape Flat(Breed horse)
    {
        const int steps = Around * 2, rings = 2;                        // from notch to tip and back
        const float apart = 1.4f;
        var it = new Shape { Gloss = 0.05f };
        for (int ring = 0; ring < rings; ring++)
        {
            int inner = it.Corners.Count, outer = inner + steps, between = outer + steps;
            for (int i = 0; i < steps; i++) Rim(ring + 1, i, 0.72f);
            for (int i = 0; i < steps; i++) Rim(ring, i, 1);
            for (int i = 0; i < steps && ring == 0; i++) Rim(ring, i + 0.5f, 1);
            for (int i = 0; i < steps; i++)
            {
                int next = (i + 1) % steps;
                if (ring < rings - 1) it.Triangle(inner + i, outer + next, inner + next);
                it.Triangle(inner + i, outer + i, outer + next);
                if (ring == 0) it.Triangle(outer + i, between + i, outer + next);
            }

            void Rim(int rim, float corner, float shade)
            {
                var (sin, cos) = MathF.SinCos(corner * MathF.Tau / steps);
                float length = rim == rings ? 0 : Length(rim * apart) * (((corner + rim) % 2) switch { 0 => 1, 1 => 0.78f, _ => 0.96f });
                it.Add(V(-sin, cos, 0) * length, -Vector3.UnitZ, Tone(horse, ring * apart) * shade);
            }
        }
        return it.Dome(V(0, 0, -0.01f), V(0.05f, 0, 0), V(0, 0.05f, 0), 0, [(1, Hex(0xFFD35A), Hex(0xE8A83A))], 6);
    }

    // The same flower that opened before the tree: rings of petals, dark outside, light within.
    static Shape Open(Breed horse)
    {
        var it = new Shape { Gloss = 0.05f };
        for (int ring = 0; ring < Rings; ring++)
            for (int i = 0; i < 2; i++)                                 // every other petal lies on its neighbours
            {
                var ink = Tone(horse, ring);
                it.Posy(Ahead * (0.015f * ring + 0.006f * i), Ahead, Length(ring), Around / 2, 9, ink * 0.72f, ink * 0.72f, ink * (i > 0 ? 1 : 0.93f),
                    cup: 0.1f + 0.1f * ring, broad: 0.6f, turn: (i + ring * 0.5f) * MathF.Tau / Around);
            }
        return it.Dome(Ahead * 0.05f, -Right * 0.05f, Up * 0.05f, 0.03f, [(1, Hex(0xFFD35A), Hex(0xE8A83A))], 12);
    }

    // The crown breathes; in the wind it leans. In its first sleep nothing stirs.
    static Machine MakeMoves()
    {
        var machine = new Machine();
        Add(TreetopController.NOT_MOVING_ANIM, 2, true, _ => 0);
        Add(TreetopController.IDLE_ANIM, 6, true, t => 0.5f * MathF.Sin(t * MathF.Tau / 6));
        Add(TreetopController.WIND_ANIM, 3, false, t => 2.2f * MathF.Sin(t * MathF.PI / 3) * MathF.Cos(t * 5));
        return machine;

        void Add(string name, float length, bool loops, Func<float, float> lean)
        {
            var clip = new Clip(name, length, loops);
            clip.Pose((bone, t) =>
            {
                if (bone("Root") is { } tree) tree.LocalRotation = Maths.Turned(0, 0, lean(t) * 0.5f);
            });
            machine.Trigger(name).State(name, clip);
            machine.Link("*", name, name, 0.3f);
        }
    }

    static void Build()
    {
        var root = new Node("Treetop");
        var view = root.Add<TreetopView>();
#if DEBUG
        root.Add<TreetopProdDebug>();
#endif
        var camera = MenuCamera.Make(root, V(0, 1.75f, -14.6f), V(0, 1.75f, 0), 30);
        MenuCamera.Light(camera, 0xFFF2D4, 1.04f, 0x8A7CC8, 0.62f, 0xFFE6DC, 0.0085f);

        var fit = camera.Node.Add<FitsWidth>();
        fit.m_HalfWidth = 5.9f;
        fit.m_Distance = 14.6f;
        fit.m_Usual = 30;

        var home = new Node("Place", root);
        var body = Tree(view, home, camera);
        Signs(view, root, camera);
        new Node("Voices", root).Add<TreetopVoiceoverEventHandler>().SubjectsList = [view.m_FairyGuide!, view.m_TreetopEvolution!];
        view.m_WhiteoutScreen = Ui.Quad(new Node("White", root) { LocalPosition = V(0, 0, -190), LocalScale = V(2600, 900, 1) });
        MenuParts.Air(view);
        (view.m_BleakLoop, view.m_SunnyLoop) = (Sounds.Of("Treetop_Bleak_Loop"), Sounds.Of("Treetop_Sunny_Loop"));      // both are faded in
        Ui.Finish(root);
        home.SetLayer(Layers.Named("Character"), below: true);
        foreach (var ray in body.All<MeshRenderer>(inactive: true))
            if (ray.Node.Name.StartsWith("Sunray", StringComparison.Ordinal)) ray.Node.Layer = Layers.Named("GUI");
    }

    static Node Tree(TreetopView view, Node home, Camera camera)
    {
        var tree = view.m_TreetopController = new Node("Controller", home).Add<TreetopController>();
        var body = new Node("Tree", home) { LocalPosition = V(0, Foot, 0) };
        body.Add<Animator>().Machine = Resources.Need<Machine>(Moves);
        tree.m_TreeAnimation = body.Add<VorelAnimator>();
        var inner = new Node(VorelAnimator.RootName, body);
        var whole = new Node(Whole, inner) { LocalPosition = V(0, -Foot, 0) };
        body.LocalScale = new(Size);
        var plain = new Material(Shader.Find("painted")!);
        Part(whole, "Wood", IntroTree.Wood, plain, default);
        var faces = home.Add<BranchFaces>();
        var petals = new Material(Shader.Find("unlit")!);               // what was won keeps its colour in the mist
        petals.Tint = new(1.08f, 1.08f, 1.08f);
        for (int i = 0; i < Herd.All.Length; i++) Grow(tree, whole, i, (petals, plain), faces);

        LetFairyFindFlowers(tree, camera);

        tree.m_WindDelayRange = new(6, 12);
        tree.m_VFXController = new Node("Flying", home).Add<TreeVFX>();
        tree.m_VFXController.m_TreeParticles = [Petals(home)];
        tree.m_EnvironmentAnchor = new Node("Air", home);
        tree.m_EnvironmentLoader = home.Add<Loader>();
        for (int i = 1; i <= TreeStage.All.Length; i++)
            tree.m_EnvironmentLoader.AssetPathList.Add(new(string.Format(TreetopController.ENV_LOADER_KEY_FORMAT, i), TreetopAir.Path + i));
        List<ParticleSpawner> birds = [TreetopAir.Birds(home, 1), TreetopAir.Birds(home, -1)];
        tree.m_VFXController.m_BirdParticleSpawnTimes = [.. TreeStage.All.Select(it => it.Birds)];
        tree.m_VFXController.m_BirdParticleSpawners = [.. TreeStage.All.Select(it => new TreeVFX.sParticleSpawnerList { Spawners = it.Birds == default ? [] : birds })];
        tree.m_RayController = TreetopAir.Rays(body, home);
        tree.m_GlowController = TreetopAir.Glow(whole, home);
        TreetopFeast.Prepare(view, tree, home, camera);
        view.m_TreetopEvolution = new Node("Evolution", home).Add<TreetopEvolution>();
        view.m_TreetopEvolution.m_TreetopController = tree;
        view.m_TreetopEvolution.m_TransitionFlare = new Node("Flare", view.m_TreetopEvolution.Node).Add<TransitionFlare>();
        (view.m_TreetopEvolution.m_EaseType, view.m_TreetopEvolution.m_FlareFadeOutTime) = (InterpolateValue.EaseType.ExpoIn, 8.5f);     // time to look and to listen
        view.m_TreetopEvolution.m_FlareProgressionPosition = [.. TreeStage.All.Select(_ => V(0, 1.8f, -4))];
        return body;
    }

    // The ways out, the fairy, and what the screen looks like while something lies over it.
    static void Signs(TreetopView view, Node root, Camera camera)
    {
        var signs = new Node("Signs", root) { LocalPosition = V(0, 0, -20) };
        view.m_MainMenuButton = Ui.Corner(signs, "MainMenuButton", "Home");
        view.m_MainMenuButton.LeadsOn = true;
        WayHome.Make(view.m_MainMenuButton);
        Ui.Embers(signs);
        FingerStars.Make(signs);
        TreetopTaps.Make(view, camera, signs, view.m_TreetopController.m_HideableBranchTranforms);
        view.m_UIElements = [signs];
        SoftBehind.Make(camera, TreetopView.DAILY_BONUS_VIEW);
        view.m_Screenshot = root.Add<CameraScreenshot>();
        view.m_BlurredScreenshot = new Node("Soft", root).Add<CameraScreenshot>();
        view.m_BlurredScreenshot.m_Camera = camera;
        view.m_BlurredScreenshot.m_Part = 2;
        var blur = view.m_BlurredScreenshot.Node.Add<RuntimeBlurChanger>();
        var soft = TrophyScene.Soften(camera);
        (soft.m_Iterations, soft.m_BlurSpread) = (3, 0.35f);            // the picture is small already
        soft.Enabled = false;
        blur.m_Blurrer = soft;
        view.m_TimedLock = root.Add<CustomTimedLock>();
        view.m_FairyGuide = Fairy(root);
        var resting = root.Add<RestingSigns>();
        resting.m_Signs = signs;
        resting.m_Fairy = view.m_FairyGuide;
        view.m_FairyGuidePayoffIdlePosition = new Node("FeastPlace", root) { LocalPosition = V(-250, -250, -90) };
    }

    // Twelve places on a branch: a bud each, until its flower is won.
    static void Grow(TreetopController tree, Node whole, int number, (Material petals, Material buds) looks, BranchFaces faces)
    {
        var horse = Herd.All[number];
        var (path, side) = IntroTree.Branch(number);
        var branch = new Node(horse.Asset, whole);
        TreetopController.AchievementTreeComponentDictionary places = new();
        for (int j = 0; j < CustomAchievementManager.MaxAchievements; j++)
        {
            // in two rows, or the petals cover each other
            var at = Bend(path, 0.34f + 0.62f * j / 11f) + V(0, (j % 2 == 0 ? 0.30f : 0) + 0.12f * Hash(j + number), -0.36f - 0.1f * Hash(j));
            var flower = Part(branch, "Flower", Blossom + horse.Asset, looks.petals, at);
            (flower.LocalAngles, flower.LocalScale) = (V(0, 0, 72 * Hash(j * 3)), new(0.92f + 0.2f * Hash(j)));
            places.Add(j + 1, new() { m_Flower = flower, m_Bud = Part(branch, "Bud", Bud, looks.buds, at) });
        }
        var portrait = faces.Hang(branch, Bend(path, 1) + V(0.34f * side, 0.16f, -0.9f), 0.34f);
        foreach (var place in places.Values) place.m_Portrait = portrait;
        tree.m_CharacterTreeComponents.Add(horse.Id, places);
        tree.m_HideableBranchTranforms.Add(branch);
    }

    static Node Part(Node parent, string name, string shape, Material material, Vector3 at) =>
        Film.Put(parent, name, Resources.Need<Mesh>(shape), material, at);

    static Particles Petals(Node home)
    {
        var it = new Node("Petals", home) { LocalPosition = V(0, 6, -2) }.Add<Particles>();
        it.From = Particles.Shape.Box;
        it.BoxSize = V(13, 5, 3);
        it.OverTime = 7;
        it.Lifetime = Amount.Between(6, 9);
        it.StartSize = Amount.Between(0.06f, 0.15f);
        it.StartSpeed = 0.15f;
        it.Gravity = 0.02f;
        it.StartsWarm = true;
        it.Most = 80;
        it.ColorOverLife = new((0, Ink(Hex(0xFFC0DC), 0)), (0.2f, Ink(Hex(0xFFC0DC), 0.9f)), (0.8f, Ink(Hex(0xFFF2B0), 0.8f)), (1, Ink(Hex(0xFFF2B0), 0)));
        it.SharedMaterial = Ripples.Light("Textures/Sparks/Puff");
        return it;
    }

    static TreetopFairyGuideBehaviour Fairy(Node root)
    {
        var home = new Node("Fairy", root);
        var it = home.Add<TreetopFairyGuideBehaviour>();
        Node At(string name, float x, float y) => new(name, home) { LocalPosition = V(x, y, -90) };
        it.m_OffscreenAnchor = At("Offscreen", 40, -480);
        it.m_IdlePositions = [At("Trunk", -20, -190), At("Right", 235, -255), At("Left", -190, 265), At("Top", 60, 150)];
        (it.m_IdleHorizontalOffsetRange, it.m_IdleVerticalOffsetRange) = (new(-30, 30), new(-20, 20));
        it.m_FairySwoosh = Sounds.Of("Fairy_Swoosh");
        home.Add<FairyFigure>().m_Size = 1.8f;
        return it;
    }

    // A young tree is smaller than one in full bloom.
    internal static float Size
    {
        get
        {
            const float young = 0.80f, grown = 0.92f;
            float part = CustomAchievementManager.Instance.GetNbRewardsEarned() / (float)(CustomAchievementManager.MaxAchievements * Herd.All.Length);
            return young + (grown - young) * MathF.Sqrt(Math.Clamp(part, 0, 1));
        }
    }

    // The tree stands in depth and the fairy among the signs: from a flower to the place beside it on the screen.
    static void LetFairyFindFlowers(TreetopController tree, Camera camera)
    {
        float high = 384 / MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        foreach (var (horse, flowers) in tree.m_CharacterTreeComponents)
            tree.m_PayoffOffsets.Add(horse, [.. flowers.Values.Select(it =>
            {
                Vector3 flower = it.FlowerPosition, seen = flower - camera.Node.Position;
                return V(seen.X / seen.Z * high - 90 * MathF.Sign(seen.X), MathF.Max(seen.Y / seen.Z * high + 90, -190), 0) - flower;
            })]);
    }
}
