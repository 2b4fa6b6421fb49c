using Vorel.Achievements;
using Vorel.Animations;
using Vorel.ResourceLoader;

namespace Velmora.Stage;

/// <summary>The great tree above the clouds: a branch for each guardian, flowers for what has been achieved, buds for what is to come.</summary>
sealed class TreetopScene : StageModule
{
    const string StateMachinePath = "Animations/GreatTree", Bud = "Shapes/Treetop/Bud", Blossom = "Shapes/Treetop/Blossom";
    public const string TreeNodeName = "WholeTree";
    const float Foot = -4.2f;

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(Bud, () => new MeshBuilder { Gloss = 0.05f }.Lathe(default,
            [(0, -0.07f, Hex(0x6FB04A)), (0.065f, 0, Hex(0x8CCB5A)), (0.05f, 0.07f, Hex(0xF0D8E8)), (0, 0.16f, Hex(0xFFF0F8))], 5).ToMesh());
        foreach (var horse in Herd.All)
            registry.AddMesh(Blossom + horse.Asset, () => Flower(horse));
        registry.AddAsset(StateMachinePath, MakeStateMachine);
        registry.AddScene("Treetop", Build);
    }

    const int PetalsPerRing = 8, DetailedRings = 3;
    static readonly Vector3 Forward = Vector3.Normalize(V(0, 0.3f, -1)), Right = -Vector3.UnitX, Up = Vector3.Cross(Forward, Right);

    static float PetalLength(float ring) => 0.28f - 0.07f * ring;
    static Vector3 PetalColor(Breed horse, float ring) => Mix(horse.BlossomColor, Vector3.One, 0.06f + 0.30f * ring);

    // Full detail is for the one flower that flies past the camera; the 120 small ones on the tree use a flat LOD.
    static Mesh Flower(Breed horse)
    {
        var it = DetailedFlower(horse);
        int detailedCount = it.Indices.Count;
        var mesh = it.Merge(FlatFlower(horse)).ToMesh();
        (mesh.Lods, mesh.Indices) = ([(0.004f, [.. mesh.Indices[detailedCount..].Select(corner => (ushort)corner)])], mesh.Indices[..detailedCount]);
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;
    }

    // Flat version for the distance, without overlapping triangles: concentric rings, each with its round petals between those of the last.
    static MeshBuilder FlatFlower(Breed horse)
    {
        const int steps = PetalsPerRing * 2, rings = 2;                 // from notch to tip and back
        const float ringSpacing = 1.4f;
        var it = new MeshBuilder { Gloss = 0.05f };
        for (int ring = 0; ring < rings; ring++)
        {
            int inner = it.Vertices.Count, outer = inner + steps, between = outer + steps;
            for (int i = 0; i < steps; i++) Rim(ring + 1, i, 0.72f);
            for (int i = 0; i < steps; i++) Rim(ring, i, 1);
            for (int i = 0; i < steps && ring == 0; i++) Rim(ring, i + 0.5f, 1);
            for (int i = 0; i < steps; i++)
            {
                int next = (i + 1) % steps;
                if (ring < rings - 1) it.AddTriangle(inner + i, outer + next, inner + next);
                it.AddTriangle(inner + i, outer + i, outer + next);
                if (ring == 0) it.AddTriangle(outer + i, between + i, outer + next);
            }

            void Rim(int rim, float corner, float shade)
            {
                var (sin, cos) = MathF.SinCos(corner * MathF.Tau / steps);
                float length = rim == rings ? 0 : PetalLength(rim * ringSpacing) * (((corner + rim) % 2) switch { 0 => 1, 1 => 0.78f, _ => 0.96f });
                it.AddVertex(V(-sin, cos, 0) * length, -Vector3.UnitZ, PetalColor(horse, ring * ringSpacing) * shade);
            }
        }
        return it.Dome(V(0, 0, -0.01f), V(0.05f, 0, 0), V(0, 0.05f, 0), 0, [(1, Hex(0xFFD35A), Hex(0xE8A83A))], 6);
    }

    // The same flower that opens in the BudBloom scene: rings of petals, dark outside, light inside.
    static MeshBuilder DetailedFlower(Breed horse)
    {
        var it = new MeshBuilder { Gloss = 0.05f };
        for (int ring = 0; ring < DetailedRings; ring++)
            for (int i = 0; i < 2; i++)                                 // every other petal lies on its neighbors
            {
                var color = PetalColor(horse, ring);
                it.FlatBlossom(Forward * (0.015f * ring + 0.006f * i), Forward, PetalLength(ring), PetalsPerRing / 2, 9, color * 0.72f, color * 0.72f,
                    color * (i > 0 ? 1 : 0.93f),
                    cup: 0.1f + 0.1f * ring, widthRatio: 0.6f, turn: (i + ring * 0.5f) * MathF.Tau / PetalsPerRing);
            }
        return it.Dome(Forward * 0.05f, -Right * 0.05f, Up * 0.05f, 0.03f, [(1, Hex(0xFFD35A), Hex(0xE8A83A))], 12);
    }

    // The tree sways gently, and leans in the wind. In its first stage nothing moves.
    static StateMachine MakeStateMachine()
    {
        var stateMachine = new StateMachine().AddFloat(VorelAnimator.SpeedParameterId, 1);
        Add(TreetopController.NOT_MOVING_ANIM, 2, true, _ => 0);
        Add(TreetopController.IDLE_ANIM, 6, true, t => 0.5f * MathF.Sin(t * MathF.Tau / 6));
        Add(TreetopController.WIND_ANIM, 3, false, t => 2.2f * MathF.Sin(t * MathF.PI / 3) * MathF.Cos(t * 5));
        return stateMachine;

        void Add(string name, float length, bool loops, Func<float, float> lean)
        {
            var clip = new AnimationClip(name, length, loops);
            clip.Pose((bone, t) =>
            {
                if (bone("Root") is { } tree) tree.LocalRotation = Maths.FromEuler(0, 0, lean(t) * 0.5f);
            });
            clip.AddEvent(length, VorelAnimator.OnAnimationEndCallbackName);       // the wind waits for it
            stateMachine.AddTrigger(name).AddState(name, clip, speed: VorelAnimator.SpeedParameterId);
            stateMachine.AddTransition("*", name, name, 0.3f);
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
        MenuCamera.AddLighting(camera, 0xFFF2D4, 1.04f, 0x8A7CC8, 0.62f, 0xFFE6DC, 0.0085f);

        var fit = camera.Node.Add<FitWidthCamera>();
        fit.HalfWidth = 5.9f;
        fit.Distance = 14.6f;
        fit.FieldOfView = 30;

        var world = new Node("Place", root);
        var body = Tree(view, world, camera);
        AddInterface(view, root, camera);
        new Node("Voices", root).Add<TreetopVoiceoverEventHandler>().SubjectsList = [view.m_FairyGuide!, view.m_TreetopEvolution!];
        view.m_WhiteoutScreen = Ui.Quad(new Node("White", root) { LocalPosition = V(0, 0, -190), LocalScale = V(2600, 900, 1) });
        MenuState.SetAmbience(view);
        (view.m_BleakLoop, view.m_SunnyLoop) = (Sounds.Effect("Treetop_Bleak_Loop"), Sounds.Effect("Treetop_Sunny_Loop"));  // both fade in
        Ui.Finish(root);
        world.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        foreach (var ray in body.FindAll<MeshRenderer>(includeInactive: true))
            if (ray.Node.Name.StartsWith("Sunray", StringComparison.Ordinal)) ray.Node.Layer = Layers.IndexOf("GUI");
    }

    static Node Tree(TreetopView view, Node parent, Camera camera)
    {
        var tree = view.m_TreetopController = new Node("Controller", parent).Add<TreetopController>();
        var body = new Node("Tree", parent) { LocalPosition = V(0, Foot, 0) };
        body.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>(StateMachinePath);
        tree.m_TreeAnimation = body.Add<VorelAnimator>();
        var inner = new Node(VorelAnimator.RootName, body);
        var treeNode = new Node(TreeNodeName, inner) { LocalPosition = V(0, -Foot, 0) };
        body.LocalScale = new(TreeScale);
        var plain = new Material(Shader.Find("lit untextured")!);
        AddMesh(treeNode, "Wood", GreatTree.Wood, plain, default);
        var portraits = parent.Add<BranchPortraits>();
        var petals = new Material(Shader.Find("unlit")!);               // won flowers keep their color in the mist
        petals.Tint = new(1.08f, 1.08f, 1.08f);
        for (int i = 0; i < Herd.All.Length; i++) AddBranch(tree, treeNode, i, (petals, plain), portraits);

        SetFairyOffsets(tree, camera);

        tree.m_WindDelayRange = new(1, 18);                           // in effect 6, 12 or 18: a gust waits for the end of the sway
        tree.m_VFXController = new Node("Flying", parent).Add<TreeVFX>();
        tree.m_VFXController.m_TreeParticles = [Petals(parent)];
        tree.m_EnvironmentAnchor = new Node("Air", parent);
        tree.m_EnvironmentLoader = parent.Add<Loader>();
        for (int i = 1; i <= TreeStage.All.Length; i++)
            tree.m_EnvironmentLoader.AssetPathList.Add(new(string.Format(TreetopController.ENV_LOADER_KEY_FORMAT, i), TreetopAtmosphere.Path + i));
        List<ParticleSpawner> birds = [TreetopAtmosphere.Birds(parent, 1), TreetopAtmosphere.Birds(parent, -1)];
        tree.m_VFXController.m_BirdParticleSpawnTimes = [.. TreeStage.All.Select(it => it.BirdDelay)];
        tree.m_VFXController.m_BirdParticleSpawners =
            [.. TreeStage.All.Select(it => new TreeVFX.sParticleSpawnerList { Spawners = it.BirdDelay == default ? [] : birds })];
        tree.m_RayController = TreetopAtmosphere.Rays(body, parent);
        tree.m_GlowController = TreetopAtmosphere.Glow(treeNode, parent);
        TreetopCelebration.Prepare(view, tree, parent, camera);
        view.m_TreetopEvolution = new Node("Evolution", parent).Add<TreetopEvolution>();
        view.m_TreetopEvolution.m_TreetopController = tree;
        view.m_TreetopEvolution.m_TransitionFlare = new Node("Flare", view.m_TreetopEvolution.Node).Add<TransitionFlare>();
        (view.m_TreetopEvolution.m_EaseType, view.m_TreetopEvolution.m_FlareFadeOutTime) = (InterpolateValue.EaseType.ExpoIn, 8.5f);     // unhurried
        view.m_TreetopEvolution.m_FlareProgressionPosition = [.. TreeStage.All.Select(_ => V(0, 1.8f, -4))];
        return body;
    }

    // Exit buttons, the fairy, and the blurred view while a popup covers the screen.
    static void AddInterface(TreetopView view, Node root, Camera camera)
    {
        var ui = new Node("Signs", root) { LocalPosition = V(0, 0, -20) };
        view.m_MainMenuButton = Ui.CornerButton(ui, "MainMenuButton", "Home");
        view.m_MainMenuButton.IsDefault = true;
        HomeButtonHint.Make(view.m_MainMenuButton);
        Ui.Embers(ui);
        TouchSparkles.Make(ui);
        TreetopButtons.Make(view, camera, ui, view.m_TreetopController.m_HideableBranchTranforms);
        view.m_UIElements = [ui];
        BlurBehindPopups.Make(camera, TreetopView.DAILY_BONUS_VIEW);
        view.m_Screenshot = root.Add<CameraScreenshot>();
        view.m_BlurredScreenshot = new Node("Soft", root).Add<CameraScreenshot>();
        view.m_BlurredScreenshot.m_Camera = camera;
        view.m_BlurredScreenshot.m_Downscale = 2;
        var blur = view.m_BlurredScreenshot.Node.Add<RuntimeBlurChanger>();
        var blurEffect = TrophyScene.AddBlur(camera);
        (blurEffect.m_Iterations, blurEffect.m_BlurSpread) = (3, 0.35f);  // the image is already small
        blurEffect.Enabled = false;
        blur.m_Blurrer = blurEffect;
        view.m_TimedLock = root.Add<CustomTimedLock>();
        view.m_FairyGuide = Fairy(root);
        var coveredUi = root.Add<HideCoveredUi>();
        coveredUi.Controls = ui;
        coveredUi.Fairy = view.m_FairyGuide;
        view.m_FairyGuidePayoffIdlePosition = new Node("FeastPlace", root) { LocalPosition = V(-250, -250, -90) };
    }

    // Twelve places on a branch, each with a bud until its flower is won.
    static void AddBranch(TreetopController tree, Node treeNode, int number, (Material petals, Material buds) materials, BranchPortraits portraits)
    {
        var horse = Herd.All[number];
        var (path, side) = GreatTree.Branch(number);
        var branch = new Node(horse.Asset, treeNode);
        TreetopController.AchievementTreeComponentDictionary places = new();
        for (int j = 0; j < CustomAchievementManager.MaxAchievements; j++)
        {
            // in two rows, or the petals would cover each other
            var position = CatmullRom(path, 0.34f + 0.62f * j / 11f) + V(0, (j % 2 == 0 ? 0.30f : 0) + 0.12f * Hash(j + number), -0.36f - 0.1f * Hash(j));
            var flower = AddMesh(branch, "Flower", Blossom + horse.Asset, materials.petals, position);
            (flower.LocalAngles, flower.LocalScale) = (V(0, 0, 72 * Hash(j * 3)), new(0.92f + 0.2f * Hash(j)));
            places.Add(j + 1, new() { m_Flower = flower, m_Bud = AddMesh(branch, "Bud", Bud, materials.buds, position) });
        }
        var portrait = portraits.AddPortrait(branch, CatmullRom(path, 1) + V(0.34f * side, 0.16f, -0.9f), 0.34f);
        foreach (var place in places.Values) place.m_Portrait = portrait;
        tree.m_CharacterTreeComponents.Add(horse.Id, places);
        tree.m_HideableBranchTranforms.Add(branch);
    }

    static Node AddMesh(Node parent, string name, string shape, Material material, Vector3 position) =>
        VideoScene.AddMesh(parent, name, Resources.LoadRequired<Mesh>(shape), material, position);

    static Particles Petals(Node parent)
    {
        var it = new Node("Petals", parent) { LocalPosition = V(0, 6, -2) }.Add<Particles>();
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(13, 5, 3);
        it.EmissionRate = 7;
        it.Lifetime = ParticleValue.Between(6, 9);
        it.StartSize = ParticleValue.Between(0.06f, 0.15f);
        it.StartSpeed = 0.15f;
        it.Gravity = 0.02f;
        it.IsPrewarmed = true;
        it.MaxParticles = 80;
        it.ColorOverLifetime = new((0, ToColor(Hex(0xFFC0DC), 0)), (0.2f, ToColor(Hex(0xFFC0DC), 0.9f)), (0.8f, ToColor(Hex(0xFFF2B0), 0.8f)),
            (1, ToColor(Hex(0xFFF2B0), 0)));
        it.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Puff");
        return it;
    }

    static TreetopFairyGuideBehaviour Fairy(Node root)
    {
        var node = new Node("Fairy", root);
        var it = node.Add<TreetopFairyGuideBehaviour>();
        Node AddAnchor(string name, float x, float y) => new(name, node) { LocalPosition = V(x, y, -90) };
        it.m_OffscreenAnchor = AddAnchor("Offscreen", 40, -480);
        it.m_IdlePositions = [AddAnchor("Trunk", -20, -190), AddAnchor("Right", 235, -255), AddAnchor("Left", -190, 265), AddAnchor("Top", 60, 150)];
        (it.m_IdleHorizontalOffsetRange, it.m_IdleVerticalOffsetRange) = (new(-30, 30), new(-20, 20));
        it.m_FairySwoosh = Sounds.Effect("Fairy_Swoosh");
        node.Add<FairyAppearance>().Size = 1.8f;
        return it;
    }

    // A young tree is smaller than one in full bloom.
    internal static float TreeScale
    {
        get
        {
            const float young = 0.80f, grown = 0.92f;
            float ratio = CustomAchievementManager.Instance.GetNbRewardsEarned() / (float)(CustomAchievementManager.MaxAchievements * Herd.All.Length);
            return young + (grown - young) * MathF.Sqrt(Math.Clamp(ratio, 0, 1));
        }
    }

    // Offsets from each flower to the place beside it on the screen: the tree is in 3D space, the fairy in screen units.
    static void SetFairyOffsets(TreetopController tree, Camera camera)
    {
        float focalLength = 384 / MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        foreach (var (horse, flowers) in tree.m_CharacterTreeComponents)
            tree.m_PayoffOffsets.Add(horse, [.. flowers.Values.Select(it =>
            {
                Vector3 flower = it.FlowerPosition, fromCamera = flower - camera.Node.Position;
                return V(fromCamera.X / fromCamera.Z * focalLength - 90 * MathF.Sign(fromCamera.X),
                    MathF.Max(fromCamera.Y / fromCamera.Z * focalLength + 90, -190), 0) - flower;
            })]);
    }
}
