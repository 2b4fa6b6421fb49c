using static Velmora.Stage.PowerParts;
using Ease1 = Velmora.InterpolateValue.EaseType;
using Step = Velmora.ePowerupStateId;

namespace Velmora.Stage;

/// <summary>The ten powers, each loaded by its name. A context and four states define what a power does; the rest is for show.</summary>
sealed class PowerTemplates : StageModule
{
    const string Folder = "Prefabs/Powerups/";

    public override void Register(AssetRegistry registry)
    {
        PowerParts.Register(registry);
        void Power<T>(ePowerupId id, Action<T> make) where T : PowerupContext, new() => registry.AddTemplate(Folder + id.Value, () =>
        {
            var power = new Node(id.Value).Add<T>();
            power.m_PowerupId = id;
            make(power);
            return power.Node;
        });

        Power<PowerupShieldContext>(ePowerupId.SHIELD, Shield);
        Power<PowerupChargeContext>(ePowerupId.CHARGE, Charge);
        Power<PowerupFireProjectileContext>(ePowerupId.FIRE, Fire);
        Power<PowerupFreezeContext>(ePowerupId.FREEZE, Freeze);
        Power<PowerupStarFallContext>(ePowerupId.STARFALL, StarFall);
        Power<PowerupPetalBurstContext>(ePowerupId.PETAL_BURST, power => Burst(power, "Power_PetalBurst"));
        Power<PowerupEmberBurstContext>(ePowerupId.EMBER_BURST, power => Burst(power, "Power_EmberBurst"));
        Power<PowerupMagnetContext>(ePowerupId.MAGNET, Magnet);
        Power<PowerupTransformContext>(ePowerupId.TRANSFORM, Transform);
        Power<PowerupWingsContext>(ePowerupId.WINGS, Wings);
    }

    static void AddStates<TBegin, TLoop, TEnd, TNone>(PowerupContext power)
        where TBegin : PowerupState, new() where TLoop : PowerupState, new() where TEnd : PowerupState, new() where TNone : PowerupState, new()
    {
        power.AddState<TBegin>(Step.BEGIN_STATE);
        power.AddState<TLoop>(Step.LOOP_STATE);
        power.AddState<TEnd>(Step.END_STATE);
        power.AddState<TNone>(Step.NOPOWERUP_STATE);
    }

    // For the whole time that a power lasts. What it does now and then, such as a shot, has its own sound: m_RandomSFX.
    static void SetLoopSounds(PowerupContext power, string name) =>
        (power.m_StartSFX, power.m_LoopSFX, power.m_EndSFX) = (Sounds.Effect(name + "_Start"), Sounds.Effect(name + "_Loop"), Sounds.Effect(name + "_End"));

    static void Shield(PowerupShieldContext power)
    {
        SetLoopSounds(power, "Power_Shield");
        AddStates<TimeBasedPowerupBeginState, PowerupShieldLoopState, PowerupShieldEndState, PowerupNoPowerupState>(power);
        var it = power.m_Shield = ShieldBubble<PowerupShield>(power.Node, "Bubble", V(0, 1.3f, 0.75f));
        it.m_GlowEffect = GlowParticles(it.Node, "Motes", 0x9ADCFF, 0xFFFFFF, 1.35f, 12);
    }

    static void Charge(PowerupChargeContext power)
    {
        SetLoopSounds(power, "Power_Charge");
        AddStates<PowerupChargeBeginState, PowerupChargeLoopState, PowerupChargeEndState, PowerupChargeNoPowerupState>(power);
        var it = power.m_Shield = ShieldBubble<PowerupChargeShield>(power.Node, "Comet", V(0, 1.25f, 0.85f));
        (it.m_ShieldRotationSpeed, it.m_SpeedLineLengthScale, it.m_SpeedLineDepthRange) = (70, new(20, 42), new(12, 9));
        it.m_SpeedLineEmissionRange = new(18, 44);
        it.m_ParticleEffectLengthScale = new(1, 7);
        it.m_SpeedLines = SpeedParticles(it.Node);
        it.m_GlowEffect = GlowParticles(it.Node, "Motes", 0xFFB03C, 0xFFF4B0, 1.2f, 26);
        it.m_GlowEffect.Velocity = V(0, 1, -3.5f);
        it.m_GlowEffect.InWorldSpace = false;
    }

    static void Fire(PowerupFireProjectileContext power)
    {
        SetLoopSounds(power, "Power_Fire");
        power.m_RandomSFX = Sounds.All("Power_Fire_Shot");
        AddStates<TimeBasedPowerupBeginState, PowerupProjectileLoopState, PowerupEndState, PowerupNoPowerupState>(power);
        var it = AddProjectile<FireProjectile>(power, "Fireball", 1.7f, 0.75f);
        it.Node.Get<SphereCollider>()!.Center = V(0, -0.5f, 0);           // floats high enough to be seen, and still hits low obstacles
        TrackParts.Halo(it.Node, 0xFF7A2A, 2.6f, height: 1.1f, isAirborne: true);
        var flame = TrackParts.AddMesh(it.Node, "Heart", "Shapes/Powers/Fireball", "Materials/Track/Gift").Node;
        flame.LocalAngles = V(90, 0, 0);
        flame.Add<RotateUpdate>().m_TurnSpeed = V(0, 320, 0);
        it.Node.LocalScale = new(1.5f);
        it.m_ParticleSystem = TrailParticles(it.Node, 0xFF5A28, 0xFFE070, 1.2f, 0.35f, 1.5f);  // fades before the horse rides through it
    }

    static void Freeze(PowerupFreezeContext power)
    {
        SetLoopSounds(power, "Power_Freeze");
        power.m_RandomSFX = Sounds.All("Power_Freeze_Shot");
        AddStates<TimeBasedPowerupBeginState, PowerupProjectileLoopState, PowerupEndState, PowerupNoPowerupState>(power);
        var it = AddProjectile<EffectProjectile>(power, "Snowball", 0.8f, 0.9f);
        TrackParts.Halo(it.Node, 0x2A84F0, 1.15f, height: 0.8f, isAirborne: true);   // a paler one would look white on sand
        TrackParts.AddMesh(it.Node, "Crystal", "Shapes/Powers/Crystal", "Materials/Track/Gift").Node.Add<RotateUpdate>().m_TurnSpeed = V(0, 40, 260);
        it.m_ParticleSystem = TrailParticles(it.Node, 0x9AE0FF, 0xFFFFFF, 0.5f, 0.7f, 1.8f);
        var iceEffect = power.m_PowerupEffect = new Node("Ice", power.Node).Add<PowerupObstacleEffect>();
        iceEffect.m_CausesFragility = true;
        iceEffect.m_EffectMaterialId = "Ice";
        iceEffect.m_CollisionParticles = TrackParts.DebrisParticles(iceEffect.Node, default, new(1.6f), 26, 0x8AD0FF, 0xF4FFFF, 0.3f, 5.5f);
        iceEffect.m_OnHitSFX = Sounds.Effect("Hit_Ice");
        // never visible: makes the ride prepare the ice material in advance, so that freezing an obstacle causes no stutter
        TrackParts.AddMesh(iceEffect.Node, "Look", "Shapes/Powers/Crystal", "Materials/PowerupEffects/Ice_Biome_All").Node.Active = false;
    }

    static void StarFall(PowerupStarFallContext power)
    {
        SetLoopSounds(power, "Power_Starfall");
        power.m_RandomSFX = Sounds.All("Power_Starfall_Shot");
        AddStates<TimeBasedPowerupBeginState, PowerupProjectileLoopState, PowerupEndState, PowerupNoPowerupState>(power);
        var it = AddProjectile<FallingStar>(power, "Star", 0, 1.1f);
        it.m_Speed = 75;
        it.m_StartingPosition = V(0, 55, 95);
        it.m_MaxHorizontalOffset = 40;
        it.m_LandingSFX = Sounds.Effect("Hit_Meteor");
        it.m_Star = new("Body", it.Node) { LocalScale = new(3.2f) };
        TrackParts.Halo(it.m_Star, 0xFFD24A, 3.8f, height: 3, isAirborne: true);
        var body = TrackParts.AddMesh(it.m_Star, "Star", "Shapes/Powers/Star", "Materials/Track/Star").Node;
        body.Add<RotateUpdate>().m_TurnSpeed = V(0, 0, 170);
        it.m_Ring = new("Ring", it.Node) { LocalPosition = V(0, 0.15f, 0), LocalScale = V(0.5f, 0, 0.5f) };
        TrackParts.AddMesh(it.m_Ring, "Wave", "Shapes/Powers/Disc", "Materials/Powers/Wave");
        var tail = TrailParticles(new Node("Trail", power.Node), 0xFF8A14, 0xFFCC40, 2.6f, 1, 0.8f);
        var explosion = TrackParts.DebrisParticles(power.Node, default, new(1.2f), 30, 0xFFC83C, 0xFFFFE0, 0.5f, 10, 0.5f, glow: 1);
        power.m_OptimizedTrails.Add(TieredOptimizationHelper.eDeviceClass.MID_END, tail);
        power.m_OptimizedExplosions.Add(TieredOptimizationHelper.eDeviceClass.MID_END, explosion);
    }

    static void Burst(PowerupItemBurstContext power, string sound)
    {
        (power.m_LoopSFX, power.m_EndSFX) = (Sounds.Effect(sound + "_Loop"), Sounds.Effect(sound + "_End"));  // no start sound: the first row has one
        power.m_RandomSFX = Sounds.All(sound);
        AddStates<TimeBasedPowerupBeginState, PowerupItemBurstLoopState, PowerupEndState, PowerupNoPowerupState>(power);
    }

    static void Magnet(PowerupMagnetContext power)
    {
        SetLoopSounds(power, "Power_Magnet");
        AddStates<PowerupMagnetBeginState, PowerupMagnetLoopState, PowerupMagnetEndState, PowerupMagnetNoPowerupState>(power);
        power.m_Effects = new("Pull", power.Node);
        // sparks that fall inward from all sides
        var sparks = GlowParticles(power.m_Effects, "Rush", 0xFF4F9A, 0xFFA8D0, 3.4f, 60);
        sparks.Node.LocalPosition = V(0, 1.1f, 0.8f);
        sparks.StartSpeed = ParticleValue.Between(-4.6f, -3.4f);
        sparks.Lifetime = 0.62f;
        sparks.EmissionShape = Particles.Shape.Sphere;
        sparks.StartSize = ParticleValue.Between(0.15f, 0.32f);
        sparks.SizeOverLifetime = new((0, 0.3f), (0.6f, 1), (1, 0.2f));
        sparks.IsStretched = true;
        sparks.StretchLength = 3.2f;
        sparks.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Crumbs");
        var glow = GlowParticles(power.m_Effects, "Glow", 0xFFB0D4, 0xFFFFFF, 0.9f, 10);
        glow.Node.LocalPosition = V(0, 1.2f, 0.2f);
    }

    static void Transform(PowerupTransformContext power)
    {
        SetLoopSounds(power, "Power_Transform");
        power.m_RandomSFX = Sounds.All("Power_PetalBurst");               // for obstacles that turn into petals
        AddStates<TimeBasedPowerupBeginState, PowerupTransformLoopState, PowerupEndState, PowerupNoPowerupState>(power);
        var it = power.m_Pulse = new Node("Pulse", power.Node).Add<TransformPulse>();
        // slower than a heartbeat: nothing on this screen may flicker
        (it.m_OffsetFromPlayer, it.m_PulseSpeed, it.m_FadeRatioPercentage) = (V(0, 0.12f, 0.2f), 0.85f, 0.7f);
        it.m_PulseEasing = Ease1.Linear;
        it.m_FadeEasing = Ease1.QuadOut;
        it.m_RadiusRange = new(0.4f, 2.6f);
        TrackParts.AddMesh(it.Node, "Ring", "Shapes/Powers/Disc", "Materials/Powers/Pulse").Node.LocalScale = new(6.5f);
        it.m_Effect = GlowParticles(it.Node, "Sparks", 0x7ADC8A, 0xFFE0F0, 1.1f, 20);
    }

    static void Wings(PowerupWingsContext power)
    {
        SetLoopSounds(power, "Power_Wings");
        AddStates<PowerupWingsBeginState, PowerupWingsLoopState, PowerupWingsEndState, PowerupWingsNoPowerupState>(power);
        power.m_DisablesHillSlides = true;
        power.m_FlightSpeed = 2.5f;
    }
}
