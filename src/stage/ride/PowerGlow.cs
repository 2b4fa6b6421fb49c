namespace Velmora.Stage;

/// <summary>Shows an active power on the horse: its rim glows in the power's color, a halo surrounds it, and small symbols of the power rise.
/// All of that pulses when the power is about to end.</summary>
sealed class PowerGlow : Component
{
    const float FadeSpeed = 3.5f, WarningRatio = 0.25f, Size = 1.75f, HaloAlpha = 0.5f;

    // Powers that are otherwise only visible ahead on the road, and the brush that leaves the same sparks.
    static readonly Dictionary<ePowerupId, string> brushIds = new()
    {
        [ePowerupId.FIRE] = "Flame", [ePowerupId.FREEZE] = "Snowflake", [ePowerupId.STARFALL] = "Star", [ePowerupId.PETAL_BURST] = "Flower",
        [ePowerupId.EMBER_BURST] = "Gold",
    };

    [Stored] public PlayerContext Rider = null!;
    [Stored] public Particles Stars = null!;

    HorseOpacity? horse;
    Material? haloMaterial;
    float strength;

    protected override void OnFrame()
    {
        if (Rider.PowerupContext is not { Exists: true } power) return;
        bool isActive = power.CurrentState is { StateId: "BEGIN_STATE" or "LOOP_STATE" };
        if (!isActive && strength == 0) return;
        if (horse == null) SetColors(power);
        if (isActive != Stars.IsPlaying)
        {
            if (isActive) Stars.Play();
            else Stars.Stop();
        }
        strength = Maths.Towards(strength, isActive ? 1 : 0, FadeSpeed * Time.Delta);
        float pulse = power.GetRatio() < WarningRatio ? 0.6f + 0.4f * MathF.Cos(Time.Now * 8) : 1;
        if (horse != null) horse.Aura = strength * pulse;
        haloMaterial!.Tint = new(1, 1, 1, strength * pulse * HaloAlpha);
    }

    // Called during the ride, because the horse, and with it the color, is not known before.
    void SetColors(PowerupContext power)
    {
        int color = PickupTemplates.ColorOf(power.m_PowerupId);
        horse = power.CharacterBehaviour?.Node.Find<HorseOpacity>(true);
        if (horse != null) horse.AuraColor = Mix(Hex(color), Vector3.One, 0.25f);
        Stars.Tint(Mix(Hex(color), Vector3.One, 0.35f), Vector3.One);
        if (brushIds.TryGetValue(power.m_PowerupId, out string? brush) && Array.Find(BrushTrails.Styles, it => it.Brush == brush) is { } style)
        {
            Stars.SharedMaterial = BrushTrails.MakeMaterial(style.Spark);
            Stars.Tint(style.MinColor, style.MaxColor);
        }
        if (haloMaterial != null) return;
        TrackParts.Halo(Node, color, Size, V(0, 1.4f, 1.1f), 1.3f, isAirborne: true);  // in front of the horse, seen from behind it
        haloMaterial = Node.Find<MeshRenderer>()!.Material;
    }

    public static void Make(Node lane, PlayerContext rider)
    {
        var it = new Node("PowerGlow", lane).Add<PowerGlow>();
        var stars = PowerParts.GlowParticles(new Node("Rising", it.Node) { LocalPosition = V(0, 1, 0.2f) }, "Stars", 0xFFFFFF, 0xFFFFFF, 0.95f, 20);
        stars.StartSize = ParticleValue.Between(0.24f, 0.42f);
        stars.Velocity = V(0, 1.1f, 0);
        stars.StartAngle = ParticleValue.Between(0, 90);
        stars.Spin = ParticleValue.Between(-90, 90);
        stars.SharedMaterial = BrushTrails.MakeMaterial("Glint");
        it.Rider = rider;
        it.Stars = stars;
    }
}
