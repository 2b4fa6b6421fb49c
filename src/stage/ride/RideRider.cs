using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>The nodes that carry the horse: the middle of the road, its lane, and the slope under it.</summary>
sealed class RideRider
{
    public readonly PlayerController Controller;
    public readonly PlayerContext Context;
    public readonly List<Particles> DustParticles = [];
    readonly Node root;

    public RideRider(Node scene, Node ui)
    {
        root = new Node("Rider", scene);
        root.Add<PausableParticleSystem>().m_RefreshOnPause = true;                                          // the horse and its trail come later
        Controller = root.Add<PlayerController>();
        Context = root.Add<PlayerContext>();
        Controller.m_PlayerSFXController = Context.m_PlayerSFXController = SetSounds(root.Add<PlayerSFXController>());
        Controller.m_SwipeDetector = AddSwipeArea(ui);

        var lane = Controller.m_MovementAnchor = new("MovementAnchor", root);
        Controller.m_SpecializedAnchor = new("SpecializedAnchor", lane) { LocalPosition = V(0, 0, 3) };
        var slope = Controller.m_InclineAnchor = new("InclineAnchor", lane);
        Controller.m_CharacterAnchor = new("CharacterAnchor", slope);
        (Controller.m_InclineSpeed, Controller.m_TurningSpeed) = (150, 110);
        Controller.m_LaneHeightChangeSpeed = 9;
        (Controller.m_FlightBankRotation, Controller.m_BankRatioSplit) = (V(0, 8, -15), 0.5f);

        var sensor = new Node("JumpSensor", scene);
        sensor.Add<KinematicBody>();
        sensor.Add<BoxCollider>().Size = V(1, 3, 1);
        Controller.m_JumpDetection = sensor.Add<JumpDetectionCollider>();

        foreach (float side in (float[])[-0.38f, 0.38f]) AddDust(lane, side);
        AddLandingDust(lane);
        PowerGlow.Make(lane, Context);
        OwnHorseMarker.Make(lane);
        Context.m_TopSpeedEffect = WindParticles(lane);
        (Context.m_TopSpeedSFX_Start, Context.m_TopSpeedSFX_Loop, Context.m_TopSpeedSFX_End) =
            (Sounds.Effect("Ride_TopSpeed_Start"), Sounds.Effect("Ride_TopSpeed_Loop"), Sounds.Effect("Ride_TopSpeed_End"));
        AddStates(lane);
    }

    // The whole screen takes swipes; buttons lie in front of it.
    static SwipeDetector AddSwipeArea(Node ui)
    {
        var area = new Node("Swipes", ui) { LocalPosition = V(0, 0, 400) };
        area.Add<BoxCollider>().Size = V(4000, 2000, 1);
        var it = area.Add<SwipeDetector>();
        it.m_MinimumSwipeDistance = 36;
        it.m_TriggerBeforeTouchEnds = true;
        it.m_FallBackOnTouchEndSwipe = true;
        it.m_TouchPriority = TouchPriority.Lowest;
        return it;
    }

    static PlayerSFXController SetSounds(PlayerSFXController it)
    {
        foreach (var biome in eBiomeId.ALL)
        {
            string asset = Vorel.Extensions.EnumExtensions.EnumToAssetName(biome.Value);
            it.m_BiomeMovementSFXDictionary.Add(biome.Value, new()
            {
                GallopSFX = Sounds.Effect("Ride_Gallop_" + asset), JumpSFX = Sounds.Effect("Ride_Jump_" + asset), LandingSFX = Sounds.Effect("Ride_Land_" + asset),
            });
        }
        (it.m_LaneChangeSFX, it.m_PetalCollectSFX, it.m_EmberCollectSFX) = (Sounds.All("Ride_Lane"), Sounds.All("Ride_Petal"), Sounds.All("Ride_Ember"));
        (it.m_NeighSFX, it.m_PowerupCollectSFX, it.m_HeartCollectSFX) = (Sounds.All("Ride_Neigh"), Sounds.All("Ride_Coin"), Sounds.All("Ride_Heart"));
        (it.m_ButtSlideStart, it.m_ButtSlideLoop, it.m_ButtSlideEnd) =
            (Sounds.Effect("Ride_Slide_Start"), Sounds.Effect("Ride_Slide_Loop"), Sounds.Effect("Ride_Slide_End"));
        return it;
    }

    void AddDust(Node lane, float side)
    {
        var it = PuffParticles(new Node("Dust", lane) { LocalPosition = V(side, 0.28f, -0.7f) }, "Dust", 0.75f, 0.9f);
        it.StartSpeed = ParticleValue.Between(0.5f, 1.6f);
        it.Gravity = -0.05f;
        SetUpDust(it, 0.93f);
        it.MaxParticles = 90;
        DustParticles.Add(it);
        var steps = it.Node.Add<PlayerRunningVFX>();
        steps.m_EmissionDistanceSqr = 0.7f;
        steps.m_BurstRange = new(2, 5);
        Controller.m_DustVFX.Add(steps);
    }

    // A ring of dust that spreads where the horse lands.
    void AddLandingDust(Node lane)
    {
        var dust = PuffParticles(new Node("LandingDust", lane) { LocalPosition = V(0, 0.12f, 0.2f), LocalAngles = V(90, 0, 0) }, "LandingDust", 1, 0.7f);
        dust.EmissionShape = Particles.Shape.Circle;
        dust.Radius = 0.7f;
        dust.StartSpeed = ParticleValue.Between(1.6f, 3.4f);
        dust.Gravity = -0.06f;
        dust.Loops = false;
        dust.Duration = 0.1f;
        dust.Bursts = [(0, 18, 23)];
        SetUpDust(dust, 0.9f);
        dust.MaxParticles = 50;
        dust.Tint(0xFFF8EA, 0xFFF8EA);                                                                       // lighter than any road
        dust.ColorOverLifetime = new((0, new(1, 1, 1, 0.9f)), (0.3f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
        Controller.m_CharacterAnchor.Add<HorseBounce>().Dust = dust;
    }

    // Lets dust keep up with the horse for a while, and lights it like the road.
    static void SetUpDust(Particles dust, float ratio)
    {
        dust.Node.Add<InheritMotion>().Ratio = ratio;
        dust.SharedMaterial!.Set("_Lit", 1);
    }

    // Streaks of air beside the horse.
    static Particles WindParticles(Node lane)
    {
        var it = PuffParticles(new Node("TopSpeed", lane) { LocalPosition = V(0, 2.2f, 16) }, "Wind", 0.12f, 0.7f);
        it.EmissionRate = 34;
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(13, 5.5f, 4);
        it.Velocity = V(0, 0, -34);
        it.IsStretched = true;
        it.StretchLength = 20;
        it.StartSpeed = 0;
        it.MaxParticles = 60;
        it.StartColorMin = it.StartColorMax = new((0, new(1, 1, 1)));
        // visible until they have passed the horse
        it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.3f, new(1, 1, 1, 0.6f)), (0.8f, new(1, 1, 1, 0.6f)), (1, new(1, 1, 1, 0)));
        it.InWorldSpace = false;
        return it;
    }

    internal static Particles PuffParticles(Node node, string name, float size, float lifetime)
    {
        var it = node.Add<Particles>();
        it.SharedMaterial = new Material(Shader.Find("particles")!) { Name = name };
        it.PlaysAtStart = false;
        it.InWorldSpace = true;
        it.EmissionRate = 0;
        it.Lifetime = ParticleValue.Between(lifetime * 0.6f, lifetime);
        it.StartSize = ParticleValue.Between(size * 0.6f, size * 1.2f);
        it.Radius = 0.2f;
        it.SizeOverLifetime = new((0, 0.4f), (1, 1.6f));
        it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (0.15f, new(1, 1, 1, 0.8f)), (1, new(1, 1, 1, 0)));
        return it;
    }

    void AddStates(Node lane)
    {
        Context.AddState<PlayerAccelerationState>(ePlayerStateId.ACCELERATION_STATE);
        Context.AddState<PlayerTopSpeedState>(ePlayerStateId.TOP_SPEED_STATE).m_SonicBoom = AddSonicBoom(lane);
        Context.AddState<ControlledSpeedState>(ePlayerStateId.CONTROLLED_SPEED_STATE);
        var slide = Context.AddState<PlayerHillSlideAccelerationState>(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
        slide.m_SpeedEffect = WindParticles(lane);
        slide.m_DustEffect = PuffParticles(new Node("SlideDust", lane) { LocalPosition = V(0, 0.3f, -0.9f) }, "SlideDust", 0.7f, 1);
        slide.m_DustEffect.EmissionPerDistance = 2.5f;
        SetUpDust(slide.m_DustEffect, 0.9f);
        DustParticles.Add(slide.m_DustEffect);
        Context.AddState<PlayerHillSlideDecelerationState>(ePlayerStateId.HILLSLIDE_DECELERATION_STATE);
        Context.AddState<PlayerFailedRunState>(ePlayerStateId.FAILEDRUN_STATE);
        Context.AddState<PlayerFailedRunCheckState>(ePlayerStateId.FAILEDRUN_CHECK_STATE);
        Context.AddState<PlayerSuccessfulRunState>(ePlayerStateId.SUCCESSFULRUN_STATE);
    }

    public T State<T>() where T : PlayerState => Context.States.OfType<T>().First();

    SonicBoomEffect AddSonicBoom(Node lane)
    {
        var node = new Node("SonicBoom", lane) { LocalPosition = V(0, 1, 0) };
        var it = node.Add<SonicBoomEffect>();
        it.m_Player = Controller;
        it.m_SonicBoomSFX = Sounds.Effect("Ride_SonicBoom");
        it.m_ParticleRing = PuffParticles(new Node("Ring", node) { LocalAngles = V(90, 0, 0) }, "Ring", 0.8f, 0.7f);
        it.m_ParticleRing.EmissionShape = Particles.Shape.Circle;
        it.m_ParticleRing.Radius = 1;
        it.m_ParticleRing.StartSpeed = 20;
        it.m_ParticleRing.Node.Add<InheritMotion>();
        it.m_ParticleRing.Loops = false;
        it.m_ParticleRing.Duration = 0.1f;
        it.m_ParticleRing.Bursts = [(0, 40, 41)];
        var sweep = new Node("Sweep", node);
        sweep.Add<KinematicBody>();
        it.m_SphereCollider = sweep.Add<SphereCollider>();
        sweep.Add<SonicBoomCollider>();
        return it;
    }
}
