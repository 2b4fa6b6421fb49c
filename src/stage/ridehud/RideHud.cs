using Vorel.Sprites;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The HUD of a ride: petals, embers, hearts, and the power that is left. All of it stays above the horizon, and waits off-screen.</summary>
sealed class RideHud
{
    const float SlideDistance = 260;

    /// <summary>Parts that glow by themselves, and keep glowing when the light of a biome change washes over the HUD.</summary>
    public static readonly List<string> GlowingElements = ["Sparks", "Burst", "Glint"];

    public readonly Node Root;
    readonly Node others;
    public readonly PetalMeter PetalMeter;
    public readonly PetalUIController Petals;
    public readonly InGameEmberUI Embers;
    public readonly HealthUIController Hearts;
    public readonly PowerupUIController Powers;
    public readonly PowerupUI PowerMeter;

    public RideHud(Node ui, RideRider rider)
    {
        Root = new Node("Meters", ui);
        others = new("Others", Root);
        others.Add<HideDuringPopups>();
        Petals = new Node("Petals", others).Add<PetalUIController>();
        PetalMeter = MakePetalMeter();
        var emberNode = new Node("Purse", Root);
        emberNode.Add<HideDuringPopups>().TakesEmbers = true;
        Embers = Ui.Embers<InGameEmberUI>(emberNode, name: "InGameEmberUI");
        Embers.m_BasePrefabPath = RideEmberCounter.EmberPanelPath;
        Embers.m_IsTotalEmberCount = false;
        Embers.m_PulseIconOnCollect = true;
        Sparks(Embers.Node, 0xFFB040);
        Hearts = MakeHearts();
        Powers = new Node("Powers", others).Add<PowerupUIController>();
        PowerMeter = MakePowerMeter();
        Petals.m_PetalPickupEffect = PickupParticles(rider, 0xFF7AB8, 0xFFE0F0, 0.20f, 4);
        Petals.m_PayoffPetalPickupEffect = PickupParticles(rider, 0xFF6AB0, 0xFFF0F8, 0.30f, 7);
        Petals.m_PayoffPetalPickupEffect.Bursts = [(0, 60, 80)];
        Embers.m_EmberPickupEffect = PickupParticles(rider, 0xFF9A2A, 0xFFF2A8, 0.16f, 4);
        Powers.m_PowerupPickupEffect = PickupParticles(rider, 0xFFC83C, 0xFFFFE8, 0.26f, 6);
        Powers.m_PowerupPickupEffect.Bursts = [(0, 30, 40)];
        Powers.m_PowerupPickupEffect.SharedMaterial = BrushTrails.MakeMaterial("Glint");
        rider.Context.m_PetalUI = Petals;
        rider.Context.m_EmberUI = Embers;
        rider.Context.m_HealthUI = Hearts;
        rider.Context.m_PowerupUI = Powers;
    }

    // Sparks that fly from the road to their meter.
    static SteeredParticles Sparks(Node parent, int color)
    {
        var node = new Node("Sparks", parent) { LocalPosition = V(0, 0, -20) };
        var it = RideRider.PuffParticles(node, "Sparks", 34, 0.8f);
        it.StartSpeed = ParticleValue.Between(90, 260);
        it.Lifetime = ParticleValue.Between(0.55f, 0.75f);
        it.MaxParticles = 60;
        it.Radius = 6;
        it.Tint(color, color);
        it.ColorOverLifetime = new((0.15f, new(1, 1, 1, 0)), (0.45f, new(1, 1, 1)));       // appears beside the horse, not as a spot on its back
        it.SizeOverLifetime = new((0, 1.3f), (0.3f, 0.9f), (1, 0.7f));
        it.SharedMaterial!.Set("_Glow", 0.15f);
        return node.Add<SteeredParticles>();
    }

    // A shower of sparks around the horse. It belongs to the world, not to the HUD.
    static Particles PickupParticles(RideRider rider, int minColor, int maxColor, float size, float speed)
    {
        var it = RideRider.PuffParticles(new Node("Shower", rider.Controller.MovementAnchor) { LocalPosition = V(0, 0.3f, 0.6f),
            LocalAngles = V(-90, 0, 0) }, "Shower", size, 0.8f);
        it.StartSpeed = ParticleValue.Between(speed * 0.4f, speed);
        it.Gravity = 0.5f;
        it.Radius = 0.6f;
        it.Loops = false;
        it.Duration = 0.1f;
        it.MaxParticles = 90;
        it.Tint(minColor, maxColor);
        it.Fade(0.6f);
        it.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Sparks");
        it.Node.Add<InheritMotion>().Ratio = 0.94f;
        return it;
    }

    static MeshRenderer RingGauge(Node parent, float radius, int color, float z)
    {
        var it = new Node("Gauge", parent) { LocalPosition = V(0, 0, z), LocalScale = V(2 * radius * 0.88f, 2 * radius * 0.88f, 1) }.Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("Velmora/Gauge")!) { Name = "Gauge" });
        it.SharedMaterial.Tint = ToColor(Hex(color));
        it.SharedMaterial.Set("_InnerRadius", 0.775f);
        return it;
    }

    public static BouncyScale AddBounce(Node node, float size = 1.18f)
    {
        var it = node.Add<BouncyScale>();
        it.m_ItemToScale = node;
        it.m_StartScale = Vector3.One;
        it.m_EndScale = Vector3.One;
        it.m_TimeBounceToEnd = 0.12f;
        it.m_BounceValues = [new() { Scale = new(size, size, 1), TimeToBounce = 0.08f, EaseType = Ease.OutQuad }];
        return it;
    }

    /// <summary>Presents a meter before the ride if armor improves it. The multiplier is on its right, or on its left if textX is negative.</summary>
    public static RideIntroUI AddIntroUi(Node node, UIPanel panel, float textX = 130, float below = 0)
    {
        var it = node.Add<RideIntroUI>();
        it.m_Panel = panel;
        it.m_IntroSprite = Ui.Sprite(node, "Glow", "Rays", 0, 0, 10, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_IntroSprite.Node.Active = false;
        it.m_ScaleGameobject = node;
        it.m_BigScale = new(1.24f, 1.24f, 1);
        it.m_BigTime = 0.3f;
        it.m_ShrinkTime = 0.3f;
        var label = Ui.Label(node, "MultiplierText", "", textX, -below, 160, 90, 44, 0xFFE45A);
        UiEffects.OutlinedText(label.Node, 0x8A3A78);
        var text = it.m_MultiplerText = label.Node.Add<RideIntroMultiplierText>();
        text.m_MultiplerText = label.Node.Get<WorldText>();
        text.m_StartPosition = V(textX / 2, -below / 2, -2);
        text.m_EndPosition = V(textX, -below, -2);
        text.m_StartFontSize = 4;
        text.m_EndFontSize = 10;
        (text.m_StartFadeTime, text.m_StartMoveTime, text.m_EndFadeTime) = (0.2f, 0.5f, 0.2f);
        return it;
    }

    PetalMeter MakePetalMeter()
    {
        var display = Petals.m_PetalUIDisplay = Petals.Node.Add<PetalUIDisplay>();
        var node = new Node("PetalMeter", Petals.Node) { LocalPosition = V(-268, 300, 0) };
        var it = display.m_PetalMeter = node.Add<PetalMeter>();
        it.m_RideIntroUI = AddIntroUi(node, Ui.SlidingPanel<UIPanel>(node, V(0, SlideDistance, 0), 0.35f), 96, 74);  // leaves room for the hearts
        var face = new Node("Face", node);
        ScaleFromEdge.AddTo(face, V(0, 76, 0));
        Ui.Sprite(face, "Plate", "PetalPlate", atlas: RideAtlas.Path);
        it.m_CircleFill = RingGauge(face, RideAtlas.PetalMeterRadius, 0xFF5FA2, -1);
        it.m_PetalText = UiEffects.OutlinedText(Ui.Label(face, "Count", "0", 0, -56, 130, 40, 27, 0xFFFFFF, z: -4).Node);
        var stages = new PetalMeter.sFlowerRatio[RideAtlas.FlowerStageCount];
        VorelSprite? previous = null;
        for (int i = 0; i < stages.Length; i++)
        {
            var flower = Ui.Sprite(face, "Flower" + i, "Flower" + i, 0, 4, -2 - i * 0.1f, RideAtlas.Path);
            stages[i] = new() { Ratio = i / (float)stages.Length, PreviousSprite = previous, Sprite = flower };
            previous = flower;
        }
        it.m_FlowerRatios = stages;
        Ui.Sprite(face, "FlowerHeart", "FlowerHeart", 0, 4, -2.9f, RideAtlas.Path);
        HorseFlowerTint.AddTo(face, stages.Select(stage => (stage.Sprite!, 0.2f)));
        display.m_PetalTrailSteering = Sparks(Petals.Node, 0xFF5AA4);
        display.m_UIBounce = AddBounce(face);
        display.m_PayoffParticles = UiEffects.Burst(Petals.Node, 0xFF7AB8, 0xFFF0F8, 60, 30, 420);
        display.m_PayoffParticles.Node.LocalPosition = node.LocalPosition + V(0, 0, -12);
        display.m_BurstSFX = Sounds.Effect("Ride_PetalBurst");
        return it;
    }

    HealthUIController MakeHearts()
    {
        var place = new Node("Lives", Root);
        place.Add<HideDuringPopups>().TakesHearts = true;
        var it = new Node("Hearts", place).Add<HealthUIController>();
        var node = new Node("Row", it.Node) { LocalPosition = V(0, 326, 0) };
        var row = it.m_PlayerHealthDisplay = Ui.SlidingPanel<PlayerHealthDisplay>(node, V(0, SlideDistance / 2, 0), 0.35f);
        var heart = new Node("Heart", node);
        var element = row.m_PlayerHealthUIElement = heart.Add<PlayerHealthUIElement>();
        element.m_Socket = Ui.Sprite(heart, "Socket", "HeartSocket", atlas: RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        element.m_FillingSprite = Ui.Sprite(heart, "Fill", "Heart", 0, 0, -1, RideAtlas.Path);
        element.m_HeartArmor = Ui.Sprite(heart, "Armour", "HeartArmour", 0, 0, -2, RideAtlas.Path);
        element.m_ShineElement = new Node("Glint", heart) { LocalPosition = V(0, 0, -3), LocalScale = V(46, 46, 1) }.Add<MeshRenderer>();
        (((MeshRenderer)element.m_ShineElement).Mesh, element.m_ShineElement.SharedMaterial) =
            (Mesh.Quad, new Material(Shader.Find("Velmora/Glint")!) { Name = "Glint" });
        element.m_ShineSprite = Ui.Sprite(heart, "Rays", "Rays", 0, 0, 6, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        element.m_ShineSprite.Node.LocalScale = V(0.32f, 0.32f, 1);
        element.m_RevealSparkles = UiEffects.Burst(heart, 0xFF7A8E, 0xFFF0F0, 14, 12, 130);
        element.m_HeartArmorParticles = UiEffects.Burst(heart, 0xE09A3A, 0xFFF0B0, 16, 13, 170);
        element.m_ArmourLossEffect = UiEffects.Burst(heart, 0xFFE08A, 0xFFFFF0, 8, 26, 60);
        return it;
    }

    PowerupUI MakePowerMeter()
    {
        var side = new Node("Side", Powers.Node) { LocalPosition = V(-430, 176, 0) };
        Ui.AnchorTo(side, Edge.Left);
        var node = new Node("PowerMeter", side);                     // slides by itself, so that a growing window does not reveal it
        var it = Powers.m_PowerupUI = node.Add<PowerupUI>();
        var panel = Ui.SlidingPanel<UIPanel>(node, V(-SlideDistance, 0, 0), 0.35f);
        panel.SfxHide = null;                                        // the "Keep riding?" popup would interrupt it, and play the rest on closing
        it.m_RideIntro = AddIntroUi(node, panel);
        var face = it.m_AssetRoot = new Node("Face", node);
        Ui.Sprite(face, "Plate", "PowerPlate", atlas: RideAtlas.Path);
        it.m_CircleFill = RingGauge(face, 46, 0x5CCFE0, -1);
        it.m_CircleFill.SharedMaterial!.Set("_EmptyOpacity", 0.35f);         // so that the whole ring turns red when the power is about to end
        PowerCoin.Make(face);
        it.m_AppearFX = UiEffects.Burst(node, 0xFFC83C, 0xFFFFE8, 22, 20, 230);
        it.m_WarningPulse = face.Add<Pulse>();
        it.m_WarningPulse.m_ResetScaleOnDisable = true;                      // or the next power would begin with a larger meter
        it.m_WarningPulse.m_MinScale = 1;
        it.m_WarningPulse.m_MaxScale = 1.12f;
        it.m_WarningPulse.m_Speed = MathF.Tau;                               // once a second, as the warning lasts two to three
        it.m_PowerupLayouts = [.. new[] { 0.7f, 0.8f, 0.9f, 1f }.Select(max => new PowerupUI.sPowerUpLayout { MaxRatio = max, WarningRatio = 0.25f })];
        it.m_DepletingPowerUp = Sounds.Effect("Ride_PowerSpent");
        return it;
    }

    /// <summary>Lets the states that end a ride hide the meters.</summary>
    public void BindEndStates(RideRider rider)
    {
        var check = rider.State<PlayerFailedRunCheckState>();
        check.m_HeartController = Hearts;
        check.m_PetalMeter = PetalMeter;
        check.m_PowerUpMeter = PowerMeter;
        check.m_UIElements = [Hearts.Node, Powers.Node];
        var success = rider.State<PlayerSuccessfulRunState>();
        success.m_PetalMeter = PetalMeter;
        success.m_UIElements = [Hearts.Node, Powers.Node];
    }
}

/// <summary>Keeps the outer edge of a meter on the screen while the meter is enlarged.</summary>
sealed class ScaleFromEdge : Component
{
    [Stored] public Vector3 Edge;
    float lastScale;

    public static void AddTo(Node face, Vector3 edge) => face.Add<ScaleFromEdge>().Edge = edge;

    protected override void OnLateFrame()
    {
        float size = Node.Parent!.LocalScale.X;
        if (size == lastScale) return;
        lastScale = size;
        Node.LocalPosition = size > 0.01f ? Edge * (1 / size - 1) : default;
    }
}
