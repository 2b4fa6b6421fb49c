using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The daily gift box: one tap gives embers to every player. A second box may offer embers for watching an ad.</summary>
sealed class DailyBonusScene : StageModule
{
    const string Box = "Shapes/Payoff/Gift", VideoBox = "Shapes/Payoff/FilmGift", Lid = "Lid";

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh(Box, () => Gift(0xF58AB8).ToMesh());
        registry.AddMesh(Box + Lid, () => GiftLid(0xFFA8D0).ToMesh());
        registry.AddMesh(VideoBox, () => Gift(0x9A7AE8).ToMesh());                            // in the color of the ad icon
        registry.AddMesh(VideoBox + Lid, () => GiftLid(0xBCA4FA).ToMesh());
        registry.AddScene("DailyBonusPopup", () =>
        {
            var root = new Node("DailyBonusPopup");
            var view = root.Add<DailyBonusPopupView>();
            view.m_EmberUI = PayoffUi.Counter<EmberUIController>(root, isHidden: false);
            var idle = new Node("FairyPlace", root) { LocalPosition = V(-290, 0, -60) };
            var outside = new Node("FairyOutside", root) { LocalPosition = V(-600, 130, -60) };
            Ui.AnchorTo(outside, Edge.Left);

            var single = new Node("Single", root);
            view.m_SingleLayout = new(single, [Reward(single, 0, DailyBonusReward.eRewardButtonType.REGULAR, view)], idle, outside);
            var pair = new Node("Double", root);
            view.m_DoubleLayout = new(pair, [Reward(pair, -190, DailyBonusReward.eRewardButtonType.REGULAR, view),
                Reward(pair, 190, DailyBonusReward.eRewardButtonType.ADINCENTIVE, view)],
                new Node("FairyPlaceBeside", root) { LocalPosition = V(-420, -10, -60) }, outside);

            var voices = new Node("Voices", root).Add<PopupVoiceoverEventHandler>();
            voices.SubjectsList = [view];
            var fairyTouch = TouchFeedback.Make(root, default, 150, root, "Fairy_Clap");
            Ui.Finish(root);
            view.m_Fairy = PayoffUi.Fairy(root);
            view.m_Fairy?.Node.Add<FairyAppearance>().Size = 1.8f;
            view.m_Fairy?.m_PointDirection = FairyGuideContext.ePointDirection.LEFT;             // mirrored, so this points at the gift
            fairyTouch.Guide = view.m_Fairy;
            PayoffUi.AddFairyCamera(root);
        });
    }

    static DailyBonusReward Reward(Node parent, float x, DailyBonusReward.eRewardButtonType type, DailyBonusPopupView view)
    {
        var root = new Node(type.ToString(), parent) { LocalPosition = V(x, 0, 0) };
        if (x != 0) root.LocalScale = V(0.74f, 0.74f, 1);
        var it = root.Add<DailyBonusReward>();
        it.m_RewardButtonType = type;
        root.Add<PopIn>();
        it.m_TitleKey = "DAILY_BONUS_TITLE";
        it.m_OffscreenTransform = new Node("Outside", parent) { LocalPosition = V(x < 0 ? -1100 : 1100, 0, 0) };

        it.m_GodRayAnchor = new Node("GodRayAnchor", root) { LocalPosition = V(0, -10, -6) };            // in front of the dimming overlay
        PayoffUi.AddRays(it.m_GodRayAnchor);
        it.m_GodRayIntensityFactor = 1.6f;
        it.m_GodRayAnchor.Add<FollowLeader>();

        var box = new Node("Box", root) { LocalPosition = V(0, -20, -100) };
        box.Add<BoxCollider>().Size = V(300, 300, 40);                                     // sizes the focus indicator
        var hitArea = box.Add<BoxCollider>();                                              // larger: children also tap the bow, label, or ad icon
        (hitArea.Center, hitArea.Size) = (V(0, -20, 0), V(380, 470, 40));
        var button = box.Add<DailyBonusRewardButton>();
        it.m_GodRayAnchor.Get<FollowLeader>()!.Leader = box;
        it.m_RewardButton = button;
        button._touchPriority = TouchPriority.Interface2;
        button.IsDefault = type == DailyBonusReward.eRewardButtonType.REGULAR;
        (button.ButtonDownSFX, button.ButtonFireSFX) = (Sounds.Effect("UI_Down"), Sounds.Effect("UI_Fire"));
        var bounce = it.m_Bounce = button.m_BouncyScale = box.Add<BouncyScale>();
        bounce.m_ItemToScale = box;
        bounce.m_StartScale = new(0.9f);
        bounce.m_EndScale = Vector3.One;
        bounce.m_TimeBounceToEnd = 0.12f;
        bounce.m_Is2D = false;
        bounce.m_BounceValues = [new() { Scale = new(1.18f, 0.9f, 1), TimeToBounce = 0.12f, EaseType = Ease.OutQuad },
            new() { Scale = new(0.94f, 1.1f, 1), TimeToBounce = 0.12f }];
        var flat = new Node("Flat", box) { LocalScale = V(1, 1, 0.25f) };               // flattened: little depth between the overlay and the camera
        var model = new Node("Model", flat) { LocalScale = new(112), LocalAngles = V(-14, 28, 0) }.Add<MeshRenderer>();
        string shape = type == DailyBonusReward.eRewardButtonType.REGULAR ? Box : VideoBox;
        (model.Mesh, model.SharedMaterial) = (Resources.LoadRequired<Mesh>(shape), new Material(Shader.Find("lit untextured")!) { Name = "Gift" });
        model.Node.Add<IdleHop>();
        var lid = new Node("Lid", model.Node).Add<MeshRenderer>();
        (lid.Mesh, lid.SharedMaterial) = (Resources.LoadRequired<Mesh>(shape + Lid), model.SharedMaterial);
        lid.Node.Add<OpenLid>().Box = box;

        var title = new Node("TitleAnchor", root) { LocalPosition = V(0, -246, -20) };
        Ui.Sprite(title, "Ember", "EmberOrb", -180, 0, 0, RideAtlas.Path);
        it.m_TitleText = UiEffects.OutlinedText(Ui.Label(title, "TitleText", "", 22, 0, 324, 54, 30, 0xFFFFFF).Node);
        view.m_UIElements.Add(title);
        if (type == DailyBonusReward.eRewardButtonType.ADINCENTIVE)
            view.m_UIElements.Add(Ui.Sprite(root, "Film", "Film", 120, -150, -150, PayoffAtlas.Path).Node);

        var center = new Node("Centre", parent) { LocalPosition = V(0, -20, -100) };
        var emberEffect = it.m_EmberScaleAndBounce = center.Add<EmberScaleAndBounce>();               // bursts at the end of its flight
        emberEffect.m_CenteredTransform = center;
        emberEffect.m_GrowShakeTime = 0.7f;
        emberEffect.m_GrowScale = new(1.22f);
        emberEffect.m_Shake = V(9, 9, 0);
        (emberEffect.m_ExplodeTime, emberEffect.m_ExplodeScale) = (0.14f, Vector3.Zero);
        var effects = new Node("Effects", parent);                                        // outside the box, because the effects outlive it
        emberEffect.m_GlowShine = new Node("Shine", effects) { LocalPosition = V(0, 0, -10) };
        Ui.Sprite(emberEffect.m_GlowShine, "Light", "Rays", atlas: RideAtlas.Path);
        (emberEffect.m_GlowTime, emberEffect.m_GlowScale) = (0.35f, new(2.4f, 2.4f, 1));
        emberEffect.m_ExplosionParticles = UiEffects.Burst(effects, 0xFFC83C, 0xFFFFE8, 46, 30, 520);
        var embers = emberEffect.m_EmberParticles = UiEffects.Burst(effects, 0xFF9A2A, 0xFFF2A8, 22, 34, 330);
        embers.Lifetime = ParticleValue.Between(0.9f, 1.4f);
        (embers.Duration, embers.MaxParticles) = (1.1f, 160);
        embers.Bursts = [.. Enumerable.Range(0, 9).Select(i => (i * 0.12f, 10, 14))];          // the last ones arrive before the counter leaves
        embers.Gravity = 0;
        embers.SizeOverLifetime = null;
        embers.ColorOverLifetime = null;
        it.m_FloatingAmount = UiEffects.FloatingAmount(effects, V(0, -20, -120), 2.6f, 2.6f);
        it.m_FloatingAmount.m_EaseType = InterpolateValue.EaseType.QuadIn;
        emberEffect.m_ParticleSteering = embers.Node.Add<SteeredParticles>();
        (it.m_EmberDailyBonusSFX, it.m_EmberDailyJingle) = (Sounds.Effect("Payoff_Present"), Sounds.Music("VlM_Jingle_DailyBonus"));
        return it;
    }

    // Colored paper, a golden ribbon, and light inside.
    static MeshBuilder Gift(int paper)
    {
        Vector3 sides = Hex(paper), gold = Hex(0xFFC63A);
        var it = new MeshBuilder { Gloss = 0.25f };
        AddRoundedBox(it, V(0, -0.22f, 0), V(1, 0.72f, 1), 0.13f, sides * 0.86f, sides * 1.04f);
        for (int side = 0; side < 4; side++)      // white dots on the paper
            for (int i = 0; i < 6; i++)
            {
                var rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * MathF.PI / 2);
                float x = (i % 2 * 2 - 1) * (i / 2 == 1 ? 0.66f : 0.46f), y = 0.16f - 0.36f * (i / 2);
                it.Dome(Vector3.Transform(V(x, y, -1.004f), rotation), Vector3.Transform(V(0.10f, 0, 0), rotation), V(0, 0.10f, 0), 0,
                    [(1, Vector3.One, Vector3.One)], 18);
            }
        it.Box(V(0, -0.22f, 0), V(0.20f, 0.73f, 1.02f), gold).Box(V(0, -0.22f, 0), V(1.02f, 0.73f, 0.20f), gold);
        it.Glow = 1;
        return it.Box(V(0, 0.50f, 0), V(0.86f, 0.02f, 0.86f), Hex(0xFFF2A8));
    }

    // With a bow of four loops.
    static MeshBuilder GiftLid(int paper)
    {
        Vector3 lid = Hex(paper), gold = Hex(0xFFC63A), fold = Hex(0xF08A2A);
        var it = new MeshBuilder { Gloss = 0.25f };
        AddRoundedBox(it, V(0, 0.60f, 0), V(1.12f, 0.19f, 1.12f), 0.11f, lid * 0.94f, lid * 1.03f);
        it.Box(V(0, 0.60f, 0), V(0.20f, 0.20f, 1.14f), gold).Box(V(0, 0.60f, 0), V(1.14f, 0.20f, 0.20f), gold);
        it.Glow = 0.3f;                                                                  // without it, shaded silk turns olive
        for (int i = 0; i < 4; i++)
        {
            float angle = 0.5f + i * MathF.PI / 2, height = i % 2 == 0 ? 0.85f : 0.60f;
            var (sin, cos) = MathF.SinCos(angle);
            Vector3 Out(float far, float up) => V(sin * far, 0.80f + up, cos * far);
            it.Loft([Out(0.02f, 0), Out(0.35f, height), Out(0.95f, height * 0.95f), Out(0.85f, 0.20f), Out(0.05f, 0.03f)], _ => 0.13f,
                t => Mix(fold, Hex(0xFFE27A), MathF.Sin(t * MathF.PI)), 16, 6,
                thickness: 0.25f, wideAxis: V(cos, 0, -sin));
        }
        return it.Lathe(V(0, 0.78f, 0), [(0.17f, 0, gold), (0.22f, 0.1f, gold), (0.12f, 0.22f, Hex(0xFFEFA0)), (0, 0.25f, gold)], 10);
    }

    static void AddRoundedBox(MeshBuilder it, Vector3 position, Vector3 half, float round, Vector3 bottomColor, Vector3 topColor) =>
        it.Merge(new SdfModel { Gloss = 0.25f, Color = topColor }.Box(position, half, round)
            .Paint((p, _) => Mix(bottomColor, topColor, SmoothStep(position.Y - half.Y, position.Y + half.Y, p.Y))).Build(0.07f, 1, 0.3f));
}

/// <summary>Keeps the rays behind the box on its way to the center, and shrinks them with it.</summary>
sealed class FollowLeader : Component
{
    [Stored] public Node Leader = null!;

    protected override void OnLateFrame()
    {
        Node.LocalPosition = Node.LocalPosition with { X = Leader.LocalPosition.X };
        Node.LocalScale = new(MathF.Min(1, Leader.LocalScale.X));
    }
}

/// <summary>Scales a node up from almost nothing, with a slight overshoot.</summary>
sealed class PopIn : Component
{
    const float Duration = 0.45f;

    Vector3 originalScale;

    protected override void OnCreated() => originalScale = Node.LocalScale;

    protected override void OnEnabled()
    {
        Node.LocalScale = originalScale * 0.05f;
        Tween.Scale(Node, originalScale, Duration).With(Ease.OutBack);
    }
}

/// <summary>Lifts the lid off as the box swells.</summary>
sealed class OpenLid : Component
{
    const float OpenScale = 0.2f, LiftHeight = 1.1f, Tilt = 30;

    [Stored] public Node Box = null!;

    float openness;

    protected override void OnFrame()
    {
        Vector3 size = Box.LocalScale;                               // a bounce only stretches one axis, so the smallest one counts
        openness = MathF.Max(openness, Math.Clamp((MathF.Min(size.X, MathF.Min(size.Y, size.Z)) - 1) / OpenScale, 0, 1));
        float lift = openness * openness;
        (Node.LocalPosition, Node.LocalAngles) = (V(0, lift * LiftHeight, 0), V(lift * Tilt, 0, 0));
    }
}

/// <summary>Makes the box hop every three seconds to invite a tap.</summary>
sealed class IdleHop : Component
{
    const float Interval = 3, HopTime = 0.5f, Height = 0.22f;

    Vector3 restPosition;
    float elapsed;

    protected override void OnCreated() => restPosition = Node.LocalPosition;

    protected override void OnFrame()
    {
        elapsed = (elapsed + Time.Delta) % Interval;
        float t = elapsed / HopTime, lift = t < 1 ? 4 * t * (1 - t) : 0;
        Node.LocalPosition = restPosition + V(0, lift * Height * Node.LocalScale.Y, 0);
    }
}
