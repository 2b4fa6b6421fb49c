namespace Velmora.Stage;

/// <summary>A power is seen on the horse for as long as it lasts: its rim shines in the power's colour, a light stands behind it,
/// small signs of what it does rise. Near the end all that breathes.</summary>
sealed class PowerGlow : Component
{
    const float Quickness = 3.5f, Ending = 0.25f, Size = 1.75f, LightShare = 0.5f;

    // Powers that otherwise are seen only ahead on the road, and the brush that leaves the same.
    static readonly Dictionary<ePowerupId, string> signs = new()
    {
        [ePowerupId.FIRE] = "Flame", [ePowerupId.FREEZE] = "Snowflake", [ePowerupId.STARFALL] = "Star", [ePowerupId.PETAL_BURST] = "Flower",
        [ePowerupId.EMBER_BURST] = "Gold",
    };

    [Stored] public PlayerContext m_Rider = null!;
    [Stored] public Particles m_Stars = null!;

    HorseVeil? horse;
    Material? light;
    float strength;

    protected override void OnFrame()
    {
        if (m_Rider.PowerupContext is not { Exists: true } power) return;
        bool lasts = power.CurrentState is { StateId: "BEGIN_STATE" or "LOOP_STATE" };
        if (!lasts && strength == 0) return;
        if (horse == null) Dress(power);
        if (lasts != m_Stars.IsPlaying)
        {
            if (lasts) m_Stars.Play();
            else m_Stars.Stop();
        }
        strength = Maths.Towards(strength, lasts ? 1 : 0, Quickness * Time.Delta);
        float breath = power.GetRatio() < Ending ? 0.6f + 0.4f * MathF.Cos(Time.Now * 8) : 1;
        if (horse != null) horse.Aura = strength * breath;
        light!.Tint = new(1, 1, 1, strength * breath * LightShare);
    }

    // Which horse it is, and so which colour, is known once the ride has begun.
    void Dress(PowerupContext power)
    {
        int ink = TreatTemplates.InkOf(power.m_PowerupId);
        horse = power.CharacterBehaviour?.Node.Find<HorseVeil>(true);
        if (horse != null) horse.AuraInk = Mix(Hex(ink), Vector3.One, 0.25f);
        m_Stars.Tint(Mix(Hex(ink), Vector3.One, 0.35f), Vector3.One);
        if (signs.TryGetValue(power.m_PowerupId, out string? brush) && Array.Find(BrushTrails.Looks, it => it.Brush == brush) is { } look)
        {
            m_Stars.SharedMaterial = BrushTrails.Paint(look.Spark);
            m_Stars.Tint(look.Low, look.High);
        }
        if (light != null) return;
        Parts.Halo(Node, ink, Size, V(0, 1.4f, 1.1f), 1.3f, flies: true);        // before the horse, seen from behind it
        light = Node.Find<MeshRenderer>()!.Material;
    }

    public static void Make(Node lane, PlayerContext rider)
    {
        var it = new Node("PowerGlow", lane).Add<PowerGlow>();
        var stars = PowerThings.Motes(new Node("Rising", it.Node) { LocalPosition = V(0, 1, 0.2f) }, "Stars", 0xFFFFFF, 0xFFFFFF, 0.95f, 20);
        stars.StartSize = Amount.Between(0.24f, 0.42f);
        stars.Velocity = V(0, 1.1f, 0);
        stars.StartAngle = Amount.Between(0, 90);
        stars.Spin = Amount.Between(-90, 90);
        stars.SharedMaterial = BrushTrails.Paint("Glint");
        it.m_Rider = rider;
        it.m_Stars = stars;
    }
}
