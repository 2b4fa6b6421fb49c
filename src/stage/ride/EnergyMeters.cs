namespace Velmora.Stage;

/// <summary>The two large bars that show a horse's energy before the ride. They wait off-screen.</summary>
static class EnergyMeters
{
    const float Width = 440, Height = 44;

    public static SpeedBurstHappinessMeterController Full(Node parent, float x, float y, PlayerController player)
    {
        var root = new Node("FullMeter", parent) { LocalPosition = V(x, y, 40) };
        var it = root.Add<SpeedBurstHappinessMeterController>();
        Ui.Sprite(root, "Bar", "EnergyFull", atlas: RideAtlas.Path);
        Ui.Sprite(root, "Apple", "Apple", -Width / 2, 4, -1.5f, RideAtlas.Path);
        Ui.Sprite(root, "Bolt", "Bolt", Width / 2 + 86, 2, -1.5f, RideAtlas.Path);
        var face = new Node("Face", root) { LocalPosition = V(Width / 2 + 18, 0, -2) };
        Ui.Sprite(face, "Ring", "FaceRing", atlas: RideAtlas.Path);
        var snapshot = face.Add<HorseFaceSnapshot>();
        snapshot.Player = player;
        snapshot.Quad = PayoffUi.ShaderQuad(face, "Window", "Velmora/Portrait", 2 * RideAtlas.FaceRadius, -0.5f);
        it.m_ShineElement = Ui.Sprite(root, "Shine", "Shine", -Width / 2, 0, -1, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_ShineStart = new("ShineStart", root) { LocalPosition = V(-Width / 2, 0, -1) };
        it.m_ShineEnd = new("ShineEnd", root) { LocalPosition = V(Width / 2, 0, -1) };
        it.m_SpeedAnchor = new("SpeedAnchor", root) { LocalPosition = V(0, -108, -2), LocalAngles = V(0, 0, 5) };
        var text = Ui.LocalizedLabel(it.m_SpeedAnchor, "SpeedText", "SPEED_TEXT", 0, 0, 460, 110, 82, 0xFFF2A0);
        it.m_SpeedText = UiEffects.OutlinedText(text.Node, 0xB23A60, 0.13f);
        it.m_SpeedBounce1 = AddBounce(text.Node, 1.25f);
        it.m_SpeedBounce2 = AddBounce(text.Node, 1.4f);
        it.m_SpeedBounce3 = AddBounce(text.Node, 1.6f);
        it.m_ExplosionParticles = UiEffects.Burst(it.m_SpeedAnchor, 0xFFC83C, 0xFFFFE8, 36, 44, 900);
        it.m_ExplosionParticles.Radius = 140;                     // from the whole word
        return it;
    }

    public static LowEnergyHappinessMeter Low(Node parent, float x, float y)
    {
        var root = new Node("LowMeter", parent) { LocalPosition = V(x, y, 40) };
        var it = root.Add<LowEnergyHappinessMeter>();
        var glow = Ui.Sprite(root, "Outline", "EnergyGlow", 0, 0, 1, RideAtlas.Path);
        it.m_RedOutline = glow.Node.GetOrAdd<MeshRenderer>();
        it.m_PulsingTransparencyObjects = [new() { m_Color = new(1, 1, 1), m_Sprite = glow, TransparencyLerpRanges = new(0.3f, 1) }];
        glow.Alpha = 0.65f;                                       // as the pulse begins
        it.m_MaxMeterAsset = Ui.Sprite(root, "Full", "EnergyFull", 0, 0, 0, RideAtlas.Path).Node;
        Ui.Sprite(root, "Back", "EnergyEmpty", 0, 0, 0.5f, RideAtlas.Path);
        var fill = Ui.Quad(new("Fill", root) { LocalPosition = V(0, 0, 0), LocalScale = V(Width - 20, Height - 16, 1) }, "Velmora/Filled Bar");
        it.m_NotFullMeterAsset = fill;
        it.m_Apple = Ui.Sprite(root, "Apple", "Apple", 0, 0, -1, RideAtlas.Path).Node;
        Ui.Sprite(root, "Bolt", "BoltOut", Width / 2 + 26, 0, -1, RideAtlas.Path);
        it.m_ExclamationMark = Ui.Sprite(root, "Mark", "Mark", Width / 2 + 72, 0, -1, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_Text = Ui.LocalizedLabel(root, "LowEnergyText", "LOW_ENERGY_TEXT", 0, -66, 360, 56, 30, 0xFFF2A0);
        UiEffects.OutlinedText(it.m_Text.Node, 0xB23A60);
        it.m_TextBounce = AddBounce(it.m_Text.Node, 1.15f);
        Ui.Sprite(it.m_Text.Node, "Thought", "Thought", 196, -138, 0, RideAtlas.Path);           // shows what would help
        it.m_Pulse = root.Add<Pulse>();
        it.m_Pulse.m_PlayOnAwake = false;
        it.m_Pulse.m_MinScale = 1;
        it.m_Pulse.m_MaxScale = 1.08f;
        it.m_Pulse.m_Speed = 4.2f;
        it.m_NumPulses = 2;
        return it;
    }

    static BouncyScale AddBounce(Node node, float size)
    {
        var it = node.Add<BouncyScale>();
        it.m_ItemToScale = node;
        it.m_StartScale = Vector3.One;
        it.m_EndScale = Vector3.One;
        it.m_TimeBounceToEnd = 0.14f;
        it.m_BounceValues = [new() { Scale = new(size, size, 1), TimeToBounce = 0.16f, EaseType = Ease.OutQuad },
            new() { Scale = new(0.94f, 0.94f, 1), TimeToBounce = 0.12f, EaseType = Ease.InOutQuad }];
        return it;
    }
}
