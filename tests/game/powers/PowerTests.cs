using System.Numerics;
using Engine;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

/// Each power in a real ride, on the horse that has it.
public class PowerTests
{
    static RideFixture RideWith(eCharacterId horse)
    {
        var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 4, hasPayoff: false, horse: horse);
        fixture.Gallop();
        ClearRoad(fixture);
        return fixture;
    }

    static void ClearRoad(RideFixture fixture)
    {
        foreach (var generator in fixture.Ride.Node.FindAll<PathItemGenerator>()) generator.ClearAllItems();
    }

    static T Power<T>(RideFixture fixture) where T : PowerupContext => Assert.IsType<T>(fixture.Context.PowerupContext);
    static string CurrentStateId(RideFixture fixture) => fixture.Context.PowerupContext!.CurrentState!.StateId;

    /// Places an obstacle on the road at this distance.
    static LethalObstacle PlaceObstacle(RideFixture fixture, float ahead, int lane = 1)
    {
        var obstacle = (LethalObstacle)fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!;
        obstacle.Reposition(FrameUpdateVariables.GetPointOnPath(ahead, 0), new(0, 0, 1), new(PathItemGenerator.GetLaneOffset(lane), 0, 0));
        return obstacle;
    }

    public static TheoryData<string> Horses => [.. eCharacterId.ALL.Select(it => it.Value)];

    [Theory, MemberData(nameof(Horses))]
    public void Every_power_runs_without_allocations_and_ends_cleanly(string horse)
    {
        using var fixture = RideWith(horse);
        int used = VelmoraAnalyticsEvents.PowerUpsUsed;
        Assert.False(fixture.Context.IsPowerupActive);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(2.6f);
        Assert.Equal("LOOP_STATE", CurrentStateId(fixture));
        Assert.Equal(0, MedianAllocation(fixture.Game));
        fixture.Game.Seconds(0.9f);
        var power = (TimeBasedPowerupContext)fixture.Context.PowerupContext!;
        Assert.Equal("LOOP_STATE", CurrentStateId(fixture));
        Assert.InRange(power.GetRatio(), 0.2f, 0.9f);
        Assert.True(Vorel.Audio.AudioManager.Instance.IsLoopingSFXPlaying($"Powerup{power.m_PowerupId}SFX"));
        fixture.Game.Until(() => !fixture.Context.IsPowerupActive, 16);
        fixture.Game.Seconds(0.5f);
        Assert.False(fixture.Context.IsInvincible);
        Assert.Equal(1, fixture.Context.GetMaxSpeedScale(PowerupChargeContext.CHARGE_SCALE_KEY));
        Assert.Equal(used + 1, VelmoraAnalyticsEvents.PowerUpsUsed);
        Assert.Empty(fixture.Game.Errors);
    }

    /// There is no hard landing that would end it.
    [Theory, InlineData("JUMP"), InlineData("FALL")]
    public void The_wind_sound_of_a_leap_also_stops_in_flight(string way)
    {
        using var fixture = RideWith(eCharacterId.VIOLET);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(1);
        var camera = Node.FindEverywhere<RideCamera>().Single();
        camera.SetCurrentState($"LEAP_OF_FAITH_{way}_STATE");
        Assert.True(Vorel.Audio.AudioManager.Instance.IsLoopingSFXOn(RideCamera.AIR_SFX_TAG));
        camera.SetCurrentState($"LEAP_OF_FAITH_{way}_END_STATE");
        fixture.Game.Frame(5);
        Assert.False(Vorel.Audio.AudioManager.Instance.IsLoopingSFXOn(RideCamera.AIR_SFX_TAG));
    }

    [Fact]
    public void A_second_power_can_be_heard_while_the_first_one_fades_out()
    {
        using var fixture = RideWith(eCharacterId.LILY);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(2);
        var power = fixture.Context.PowerupContext!;
        power.StopLoopingSFX(false);
        Assert.Equal((false, true), Heard());
        power.PlayLoopingSFX();
        Assert.Equal((true, false), Heard());

        (bool loop, bool end) Heard()
        {
            fixture.Game.Frame(5);
            var sound = Vorel.Audio.AudioManager.Instance.LoopingSFXs[$"Powerup{power.m_PowerupId}SFX"];
            return (sound.LoopAudioSource!.IsPlaying, sound.EndAudioSource!.IsPlaying);
        }
    }

    /// After being put back on the road it starts from zero, like every horse, but with all its hearts.
    [Fact]
    public void After_a_fall_a_charge_does_not_continue()
    {
        using var fixture = RideWith(eCharacterId.OAKHEART);
        int hearts = fixture.Context.PlayerHealth;
        fixture.Context.TriggerPowerup();
        fixture.Game.Until(() => CurrentStateId(fixture) == "LOOP_STATE", 5);
        var gap = (RespawnObstacle)fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        fixture.Context.OnPathItemCollision(gap);
        fixture.Game.Until(() => FrameUpdateVariables.Speed == 0, 10);
        fixture.Game.Seconds(0.6f);
        Assert.InRange(FrameUpdateVariables.Speed, 0, 8);
        Assert.Equal(hearts, fixture.Context.PlayerHealth);
    }

    /// Of all meters, that of the power is the lowest.
    [Fact]
    public void The_pause_menu_hides_all_meters()
    {
        using var fixture = RideWith(eCharacterId.ROSE);
        var meters = fixture.Ride.Node.FindTransform("Meters")!;
        float Lowest() => meters.FindAll<MeshRenderer>(true).Where(it => it.Mesh != null)
            .Min(it => CameraManager.Instance.GUICamera!.WorldToViewport(it.Bounds.Min).Y);
        Assert.InRange(Lowest(), 0, 0.8f);
        fixture.Ride.m_GameScenePause.OnPauseButtonFired();
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        fixture.Game.Seconds(1);
        Assert.InRange(Lowest(), 1f, 2);
    }

    /// They are as large as the window, and the garbage collector knows about hardly any of their memory.
    [Fact]
    public void The_textures_of_a_pause_are_released_with_it()
    {
        using var fixture = RideWith(eCharacterId.ROSE);
        fixture.Ride.m_GameScenePause.OnPauseButtonFired();
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        var pause = (PausePopupView)FlowManager.Instance.CurrentView!;
        var sharp = pause.m_ScreenshotRenderer.SharedMaterial!.GetTexture("_MainTex")!;
        fixture.Game.Seconds(1);
        var soft = pause.m_BlurRenderer.SharedMaterial!.GetTexture("_MainTex")!;
        Assert.True(sharp.Exists && soft.Exists);
        Assert.True(FlowManager.Instance.TriggerAction("CLOSE"));
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView }, 10);
        Assert.False(sharp.Exists || soft.Exists);
    }

    /// If a scene provides a camera and a quad for it.
    [Fact]
    public void A_power_may_cover_the_view_with_a_glow_while_it_lasts()
    {
        using var fixture = RideWith(eCharacterId.ROSE);
        var power = fixture.Context.PowerupContext!;
        var camera = power.m_OutlineCamera = new Node("Eye").Add<Camera>();
        var quad = power.m_OutlineQuad = new("Sheet");
        var quadRenderer = quad.Add<MeshRenderer>();
        quadRenderer.SharedMaterial = new(Shader.Find("sprite")!);
        power.HighEndOptimization();
        power.ToggleOutlineQuad(false, true);
        fixture.Game.Frame(2);
        Assert.False(camera.Enabled || quad.Active);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(1.5f);
        Assert.Equal((true, true, 1), (camera.Enabled, quad.Active, quadRenderer.Material.GetColor("_Color").A));
        fixture.Game.Until(() => !fixture.Context.IsPowerupActive, 16);
        fixture.Game.Seconds(1.5f);
        Assert.False(camera.Enabled || quad.Active);
    }

    /// Returns the median of the bytes allocated per frame. Projectiles, bursts and items on the road are created now and then, but a usual frame allocates nothing.
    static long MedianAllocation(Headless game)
    {
        List<long> bytes = [];
        for (int i = 0; i < 90; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            game.Frame();
            bytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
        bytes.Sort();
        return bytes[45];
    }

    [Fact]
    public void A_second_coin_restarts_the_power_and_a_pause_stops_it()
    {
        using var fixture = RideWith(eCharacterId.ROSE);
        var power = Power<PowerupTransformContext>(fixture);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(4);
        fixture.Context.TriggerPowerup();
        Assert.Equal(power.PowerupDuration, power.PowerupTimeLeft, 3);
        fixture.Game.Seconds(1);
        float timeLeft = power.PowerupTimeLeft;
        PauseManager.Instance.Pause();
        fixture.Game.Seconds(2);
        Assert.Equal(timeLeft, power.PowerupTimeLeft);
        PauseManager.Instance.Resume();
        power.StopPowerup();
        Assert.Equal("END_STATE", CurrentStateId(fixture));
        power.StopPowerup();
        fixture.Game.Frame(3);
        Assert.Equal("NOPOWERUP_STATE", CurrentStateId(fixture));
        power.StopPowerup();
        Assert.Equal("NOPOWERUP_STATE", CurrentStateId(fixture));
    }

    [Theory, InlineData("THORN"), InlineData("OAKHEART")]
    public void Behind_a_shield_obstacles_break_and_no_heart_is_lost(string horse)
    {
        using var fixture = RideWith(horse);
        int hearts = fixture.Context.PlayerHealth;
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(1.1f);
        ClearRoad(fixture);
        var rock = PlaceObstacle(fixture, 18, fixture.Rider.TargetLaneIndex);
        fixture.Game.Until(() => !rock.IsColliderEnabled, 3);
        Assert.True(rock.Node.Position.Z > FrameUpdateVariables.CenteredPosition.Z + 0.8f, "the rock broke only when the horse was there");
        Assert.Equal(hearts, fixture.Context.PlayerHealth);
    }

    [Fact]
    public void The_speed_of_a_charge_ends_with_it()
    {
        using var fixture = RideWith(eCharacterId.OAKHEART);
        AutoPlayer.AddTo(fixture.Ride);                                   // a fall into a gap would end the speed, too
        fixture.Context.TriggerPowerup();
        fixture.Game.Until(() => CurrentStateId(fixture) == "LOOP_STATE", 4);
        fixture.Context.SetCurrentState(ePlayerStateId.HILLSLIDE_DECELERATION_STATE);     // a slope on the way does not end it
        fixture.Game.Frame(5);
        float speedGain = fixture.Context.GetMaxSpeedScale(PlayerContext.SpeedGainKey) - 1;
        Assert.Equal(fixture.Context.BaseMaxSpeed * (Power<PowerupChargeContext>(fixture).MaxSpeedScale + speedGain), FrameUpdateVariables.Speed, 2);
        fixture.Game.Until(() => !fixture.Context.IsPowerupActive, 14);
        Assert.Equal("ACCELERATION_STATE", fixture.Context.CurrentState!.StateId);
        Assert.InRange(fixture.Context.CurrentSpeedRatio, 0.55f, 0.7f);
    }

    [Fact]
    public void Fire_breaks_what_lies_in_its_lane_and_dies_out()
    {
        using var fixture = RideWith(eCharacterId.CRIMSON);
        int lane = fixture.Rider.TargetLaneIndex;
        LethalObstacle sameLane = PlaceObstacle(fixture, 45, lane), otherLane = PlaceObstacle(fixture, 45, (lane + 1) % 3);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(1.2f);
        Assert.False(sameLane.IsColliderEnabled);
        Assert.True(otherLane.IsColliderEnabled);
        fixture.Context.PowerupContext!.StopPowerup();
        fixture.Game.Seconds(2.5f);
        Assert.Single(fixture.Context.PowerupContext.Node.FindAll<Projectile>(true));  // the template for the others
    }

    [Fact]
    public void Ice_covers_all_lanes_breaks_harmlessly_and_leaves_no_trace()
    {
        using var fixture = RideWith(eCharacterId.MINT);
        LethalObstacle[] rocks = [PlaceObstacle(fixture, 45, 0), PlaceObstacle(fixture, 45, 1), PlaceObstacle(fixture, 45, 2)];
        Renderer bodyRenderer = rocks[1].Node.FindAll<MeshRenderer>().First(it => it.SharedMaterial!.Name == "Obstacle");
        Renderer shadowRenderer = rocks[1].Node.FindAll<MeshRenderer>().First(it => it.SharedMaterial!.Name == "Shade");
        Material? originalMaterial = bodyRenderer.SharedMaterial;
        var (bodyShader, shadowShader) = (originalMaterial!.Shader, shadowRenderer.SharedMaterial!.Shader);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(1.2f);
        Assert.NotEqual(bodyShader, bodyRenderer.SharedMaterial!.Shader);
        Assert.Equal(shadowShader, shadowRenderer.SharedMaterial.Shader);
        Assert.All(rocks, rock => Assert.True(rock is { IsFragile: true, IsColliderEnabled: true }));
        int hearts = fixture.Context.PlayerHealth;
        fixture.Context.OnPathItemCollision(rocks[1]);
        Assert.Equal(hearts, fixture.Context.PlayerHealth);
        Assert.Contains(rocks[1].Node.FindAll<Particles>(), it => it is { IsPlaying: true, Velocity.Z: > 5 });  // splinters keep up with the horse
        rocks[1].OnDespawnEvent();                                // still fading after the hit
        Assert.Equal(originalMaterial, bodyRenderer.SharedMaterial);
        Assert.True(originalMaterial!.Exists);
        Assert.False(rocks[1].HasEffect);
    }

    [Fact]
    public void Stars_bring_super_petals_onto_the_road_ahead()
    {
        using var fixture = RideWith(eCharacterId.STAR_FLOWER);
        var petals = fixture.Ride.Node.Find<PetalGenerator>()!;
        fixture.Context.TriggerPowerup();
        PathItem? petal = null;
        fixture.Game.Until(() => (petal = petals.ItemsInUse.GetValueOrDefault("PETAL_SUPER")?.FirstOrDefault()) != null, 8);
        Vector3 position = petal!.Node.Position;
        Assert.InRange(position.Z - FrameUpdateVariables.CenteredPosition.Z, 10, 60);
        float offset = position.X - FrameUpdateVariables.PathPoints.MinBy(it => MathF.Abs(it.Z - position.Z)).X;
        Assert.Contains([-2.6f, 0, 2.6f], lane => MathF.Abs(offset - lane) < 0.5f);
    }

    [Theory, InlineData("MAPLE"), InlineData("ORCHID")]
    public void A_burst_fills_rows_on_all_lanes_and_clears_the_road(string horse)
    {
        using var fixture = RideWith(horse);
        LethalObstacle near = PlaceObstacle(fixture, 20), far = PlaceObstacle(fixture, 60);
        PathItemGenerator pickups = horse == "MAPLE" ? fixture.Ride.Node.Find<PetalGenerator>()! : fixture.Ride.Node.Find<EmberGenerator>()!;
        string key = horse == "MAPLE" ? "PETAL_GROUP" : EmberGenerator.LARGE_EMBER_PATH;
        fixture.Context.TriggerPowerup();
        fixture.Game.Frame(3);
        var row = pickups.ItemsInUse[key].Where(it => it.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z is > 36 and < 42).ToList();
        Assert.Equal(3, row.Count);
        Assert.Equal([-2.6f, 0, 2.6f], row.Select(it => MathF.Round(it.LaneOffset, 2)).Order());
        Assert.False(near.IsColliderEnabled);
        Assert.True(far.IsColliderEnabled);
        fixture.Game.Seconds(0.6f);
        Assert.All(row, it => Assert.All(it.Node.FindAll<MeshRenderer>(), part => Assert.Equal(1, part.SharedMaterial!.GetColor("_Color").A)));

        HashSet<PathItem> known = [.. pickups.ItemsInUse[key]];
        int rows = 0;
        while (fixture.Context.IsPowerupActive)
        {
            fixture.Game.Frame();
            var ahead = pickups.ItemsInUse[key].Where(it => known.Add(it))
                .Select(it => it.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z).Where(it => it < 120).ToList();
            Assert.All(ahead, it => Assert.True(it > 25, "it appeared too close to be reached"));
            if (ahead.Count > 0) rows++;
            known.IntersectWith(pickups.ItemsInUse[key]);
        }
        Assert.InRange(rows, 4, 10);
    }

    [Fact]
    public void A_burst_continues_near_the_horse_after_a_portal()
    {
        using var fixture = RideWith(eCharacterId.ORCHID);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(2.5f);
        int biomeIndex = FrameUpdateVariables.CurrentBiomeIndex;
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        fixture.Game.Until(() => FrameUpdateVariables.CurrentBiomeIndex > biomeIndex, 5);
        ClearRoad(fixture);
        PathItem? ember = null;
        fixture.Game.Until(() => (ember = fixture.Ride.Node.Find<EmberGenerator>()!.ItemsInUse.GetValueOrDefault(EmberGenerator.LARGE_EMBER_PATH)?.FirstOrDefault()) != null, 5);
        Assert.InRange(ember!.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z, 30, 60);
    }

    [Fact]
    public void Petals_that_a_burst_takes_from_the_road_are_counted()
    {
        using var fixture = RideWith(eCharacterId.MAPLE);
        var petals = fixture.Ride.Node.Find<PetalGenerator>()!;
        for (int i = 0; i < 3; i++) petals.SpawnPetal(FrameUpdateVariables.GetPointOnPath(20 + i * 3, 0), SegmentLaneCell.eType.PETAL_INDIVIDUAL);
        int before = fixture.Context.PetalsCollected;
        fixture.Context.TriggerPowerup();
        fixture.Game.Frame(3);
        Assert.Equal(before + 3, fixture.Context.PetalsCollected);
    }

    [Fact]
    public void Petals_fly_to_the_magnet_from_other_lanes()
    {
        using var fixture = RideWith(eCharacterId.LILY);
        var petals = fixture.Ride.Node.Find<PetalGenerator>()!;
        fixture.Context.TriggerPowerup();
        fixture.Game.Frame(3);
        int before = fixture.Context.PetalsCollected;
        float laneOffset = PathItemGenerator.GetLaneOffset((fixture.Rider.TargetLaneIndex + 1) % 3);
        var petal = petals.GetPetalFromCellType(SegmentLaneCell.eType.PETAL_INDIVIDUAL)!;
        petal.Initialize(SegmentLaneCell.eType.PETAL_INDIVIDUAL);
        petal.Reposition(FrameUpdateVariables.GetPointOnPath(16, 0), new(0, 0, 1), new(laneOffset, 0, 0));
        fixture.Game.Until(() => !petal.IsColliderEnabled, 3);
        Assert.True(fixture.Context.PetalsCollected > before);
    }

    [Fact]
    public void Obstacles_near_the_horse_turn_into_petals()
    {
        using var fixture = RideWith(eCharacterId.ROSE);
        LethalObstacle near = PlaceObstacle(fixture, 23), far = PlaceObstacle(fixture, 40);
        fixture.Context.TriggerPowerup();
        fixture.Game.Frame(3);
        Assert.False(near.IsColliderEnabled);
        Assert.True(far.IsColliderEnabled);
        var petals = fixture.Ride.Node.Find<PetalGenerator>()!.ItemsInUse["PETAL_GROUP"];
        Assert.Contains(petals, it => Vector3.Distance(it.Node.Position, near.Node.Position) < 1);
    }

    [Fact]
    public void Wings_lift_the_horse_and_the_pickups_over_obstacles_and_land_it_again()
    {
        using var fixture = RideWith(eCharacterId.VIOLET);
        var wings = Power<PowerupWingsContext>(fixture);
        int hearts = fixture.Context.PlayerHealth;
        // else building it would stall the flight
        Assert.NotNull(wings.Wings!.Node.FindTransform(CharacterWings.DEFAULT_WING_BONE_NAME)!.Get<MeshRenderer>()!.Mesh);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(2.5f);
        Assert.Equal(wings.MaxFlightOffset, fixture.Rider.Behaviour!.FlightOffset);
        Assert.True(fixture.Rider.Behaviour.IsFlyingAnimPlaying);
        Assert.All((PathItemGenerator[])[fixture.Ride.Node.Find<PetalGenerator>()!, fixture.Ride.Node.Find<HeartGenerator>()!],
            it => Assert.Equal(wings.MaxFlightOffset, it.ItemAnchor.Position.Y, 3));
        Assert.Equal(0, fixture.Ride.Node.Find<ObstacleGenerator>()!.ItemAnchor.Position.Y, 3);
        Assert.True(Resources.LoadRequired<Mesh>("Shapes/Track/PortalVeil")!.Bounds.Max.Y > wings.MaxFlightOffset + 3, "its head would hit the portal");
        var obstacle = PlaceObstacle(fixture, 15, fixture.Rider.TargetLaneIndex);
        fixture.Game.Until(() => obstacle.Node.Position.Z < FrameUpdateVariables.CenteredPosition.Z - 3, 4);
        Assert.True(obstacle.IsColliderEnabled, "the flying horse hit it");

        wings.StopPowerup();
        float height = fixture.Rider.Behaviour.JumpAnchorPosition().Y, maxRise = 0, silence = 0;
        fixture.Game.Until(() =>
        {
            if (wings.FlightOffset == 0 && wings.PlayerSFXController.HoofbeatPhase == null) silence += Time.Delta;
            float now = fixture.Rider.Behaviour.JumpAnchorPosition().Y;
            (maxRise, height) = (MathF.Max(maxRise, now - height), now);
            return !fixture.Context.IsPowerupActive;
        }, 6);
        Assert.True(maxRise < 0.2f, $"it comes down, and then it is {maxRise} higher all at once");
        Assert.InRange(silence, 0, 0.6f);
        Assert.Equal(0, fixture.Rider.Behaviour.FlightOffset);
        fixture.Context.TriggerPowerup();                        // starts again at once
        fixture.Game.Seconds(2.5f);
        Assert.True(fixture.Context.IsInvincible, "the last landing must not end this flight's protection");
        Assert.Equal(hearts, fixture.Context.PlayerHealth);

        wings.StopPowerup();
        fixture.Game.Until(() => !fixture.Context.IsPowerupActive, 6);
        fixture.Context.TriggerPowerup();
        fixture.Game.Seconds(0.5f);
        Assert.Equal(Vector3.One, fixture.Context.m_PowerupUI!.m_PowerupUI!.m_AssetRoot!.LocalScale);          // no longer enlarged by the last warning
        wings.StopPowerup();                                     // while it climbs
        fixture.Game.Seconds(3);
        Assert.False(fixture.Context.m_PowerupUI!.m_PowerupUI!.m_AssetRoot!.Active, "the meter still shows the power");
    }

    [Fact]
    public void A_flight_that_ends_above_a_gap_continues_to_its_far_side()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.VIOLET, new(eCharacterId.VIOLET), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        fixture.StartRide(ride);
        fixture.Gallop();
        fixture.Context.TriggerPowerup();
        fixture.Game.Until(() => CurrentStateId(fixture) == "LOOP_STATE" && !fixture.Rider.HasGroundAhead(1.4f), 12);
        fixture.Context.PowerupContext!.StopPowerup();
        fixture.Game.Until(() => !fixture.Context.IsPowerupActive, 12);
        Assert.False(fixture.Context.IsRespawning);
        Assert.InRange(FrameUpdateVariables.Speed, 12, 40);
    }

    [Fact]
    public void Damaged_data_neither_hangs_nor_floods_the_ride()
    {
        using var fixture = RideWith(eCharacterId.CRIMSON);
        var power = Power<PowerupFireProjectileContext>(fixture);
        var file = DataAsset.Make<Vorel.Json.JsonFile>();
        file.ParseFromString("""{"Powerups": {"PowerupFireProperties": {"Duration": 1e9, "TimeBetweenProjectiles": 0, "ProjectileSpeed": "quick"}}}""");
        power.Load(file);
        Assert.Equal(120, power.PowerupDuration);
        Assert.Equal(100, power.NbOfProjectiles);
        Assert.Equal(0, power.GetFloatProperty("ProjectileSpeed", 60));
        Assert.Equal(7, power.GetFloatProperty("Missing", 7));
    }
}
