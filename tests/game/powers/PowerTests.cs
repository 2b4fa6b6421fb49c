using System.Numerics;
using Engine;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

/// Each power in a real ride, on the horse that brings it.
public class PowerTests
{
    static Saddle On(eCharacterId horse)
    {
        var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed: 4, hasPayoff: false, horse: horse);
        saddle.Gallop();
        Clear(saddle);
        return saddle;
    }

    static void Clear(Saddle saddle)
    {
        foreach (var maker in saddle.Ride.Node.All<PathItemGenerator>()) maker.ClearAllItems();
    }

    static T Power<T>(Saddle saddle) where T : PowerupContext => Assert.IsType<T>(saddle.State.PowerupContext);
    static string Step(Saddle saddle) => saddle.State.PowerupContext!.CurrentState!.StateId;

    /// An obstacle on the road, so far ahead.
    static LethalObstacle Put(Saddle saddle, float ahead, int lane = 1, string kind = "Rock")
    {
        var it = (LethalObstacle)saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem(kind)!;
        it.Reposition(FrameUpdateVariables.GetPointOnPath(ahead, 0), new(0, 0, 1), new(PathItemGenerator.GetLaneOffset(lane), 0, 0));
        return it;
    }

    public static TheoryData<string> Horses => [.. eCharacterId.ALL.Select(it => it.Value)];

    [Theory, MemberData(nameof(Horses))]
    public void Every_power_begins_lasts_without_new_memory_and_ends_with_its_meter(string horse)
    {
        using var saddle = On(horse);
        int used = VelmoraAnalyticsEvents.PowerUpsUsed;
        Assert.False(saddle.State.IsPowerupActive);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(2.6f);
        Assert.Equal("LOOP_STATE", Step(saddle));
        Assert.Equal(0, UsualFrame(saddle.Game));
        saddle.Game.Seconds(0.9f);
        var power = (TimeBasedPowerupContext)saddle.State.PowerupContext!;
        Assert.Equal("LOOP_STATE", Step(saddle));
        Assert.InRange(power.GetRatio(), 0.2f, 0.9f);
        Assert.True(Vorel.Audio.AudioManager.Instance.IsLoopingSFXPlaying($"Powerup{power.m_PowerupId}SFX"));
        saddle.Game.Until(() => !saddle.State.IsPowerupActive, 16);
        saddle.Game.Seconds(0.5f);
        Assert.False(saddle.State.IsInvincible);
        Assert.Equal(1, saddle.State.GetMaxSpeedScale(PowerupChargeContext.CHARGE_SCALE_KEY));
        Assert.Equal(used + 1, VelmoraAnalyticsEvents.PowerUpsUsed);
        Assert.Empty(saddle.Game.Errors);
    }

    /// There is no heavy landing that would end it.
    [Fact]
    public void Wings_that_come_in_a_great_leap_end_its_wind()
    {
        using var saddle = On(eCharacterId.VIOLET);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(1);
        var eye = Node.Everywhere<RideCamera>().Single();
        eye.SetCurrentState(eCameraStateId.LEAP_OF_FAITH_JUMP_STATE);
        Assert.True(Vorel.Audio.AudioManager.Instance.IsLoopingSFXOn(RideCamera.AIR_SFX_TAG));
        eye.SetCurrentState(eCameraStateId.LEAP_OF_FAITH_JUMP_END_STATE);
        saddle.Game.Frame(5);
        Assert.False(Vorel.Audio.AudioManager.Instance.IsLoopingSFXOn(RideCamera.AIR_SFX_TAG));
    }

    [Fact]
    public void A_second_power_is_heard_while_the_first_one_fades_away()
    {
        using var saddle = On(eCharacterId.LILY);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(2);
        var power = saddle.State.PowerupContext!;
        power.StopLoopingSFX(false);
        Assert.Equal((false, true), Heard());
        power.PlayLoopingSFX();
        Assert.Equal((true, false), Heard());

        (bool loop, bool end) Heard()
        {
            saddle.Game.Frame(5);
            var sound = Vorel.Audio.AudioManager.Instance.LoopingSFXs[$"Powerup{power.m_PowerupId}SFX"];
            return (sound.LoopAudioSource!.IsPlaying, sound.EndAudioSource!.IsPlaying);
        }
    }

    /// Put back on the road it sets out from nothing, like everybody, but with all its hearts.
    [Fact]
    public void Who_falls_in_a_charge_does_not_shoot_off_afterwards()
    {
        using var saddle = On(eCharacterId.OAKHEART);
        int hearts = saddle.State.PlayerHealth;
        saddle.State.TriggerPowerup();
        saddle.Game.Until(() => Step(saddle) == "LOOP_STATE", 5);
        var gap = (RespawnObstacle)saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        saddle.State.OnPathItemCollision(gap);
        saddle.Game.Until(() => FrameUpdateVariables.Speed == 0, 10);
        saddle.Game.Seconds(0.6f);
        Assert.InRange(FrameUpdateVariables.Speed, 0, 8);
        Assert.Equal(hearts, saddle.State.PlayerHealth);
    }

    /// The meter of a power hangs lowest of all.
    [Fact]
    public void A_page_over_the_ride_has_the_picture_to_itself()
    {
        using var saddle = On(eCharacterId.ROSE);
        var meters = saddle.Ride.Node.FindTransform("Meters")!;
        float Lowest() => meters.All<MeshRenderer>(true).Where(it => it.Mesh != null).Min(it => CameraManager.Instance.GUICamera!.ToViewport(it.Bounds.Min).Y);
        Assert.InRange(Lowest(), 0, 0.8f);
        saddle.Ride.m_GameScenePause.OnPauseButtonFired();
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        saddle.Game.Seconds(1);
        Assert.InRange(Lowest(), 1f, 2);
    }

    /// They are as large as the window, and hardly anything of them is known to the garbage collector.
    [Fact]
    public void The_pictures_behind_a_pause_go_with_it()
    {
        using var saddle = On(eCharacterId.ROSE);
        saddle.Ride.m_GameScenePause.OnPauseButtonFired();
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        var pause = (PausePopupView)FlowManager.Instance.CurrentView!;
        var sharp = pause.m_ScreenshotRenderer.SharedMaterial!.Texture("_MainTex")!;
        saddle.Game.Seconds(1);
        var soft = pause.m_BlurRenderer.SharedMaterial!.Texture("_MainTex")!;
        Assert.True(sharp.Exists && soft.Exists);
        Assert.True(FlowManager.Instance.TriggerAction("CLOSE"));
        saddle.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView }, 10);
        Assert.False(sharp.Exists || soft.Exists);
    }

    /// Where a scene gives it an eye and a sheet of its own.
    [Fact]
    public void The_whole_picture_may_glow_as_long_as_a_power_lasts()
    {
        using var saddle = On(eCharacterId.ROSE);
        var power = saddle.State.PowerupContext!;
        var eye = power.m_OutlineCamera = new Node("Eye").Add<Camera>();
        var sheet = power.m_OutlineQuad = new("Sheet");
        var light = sheet.Add<MeshRenderer>();
        light.SharedMaterial = new(Shader.Find("sprite")!);
        power.HighEndOptimization();
        power.ToggleOutlineQuad(false, true);
        saddle.Game.Frame(2);
        Assert.False(eye.Enabled || sheet.Active);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(1.5f);
        Assert.Equal((true, true, 1), (eye.Enabled, sheet.Active, light.Material.Color("_Color").A));
        saddle.Game.Until(() => !saddle.State.IsPowerupActive, 16);
        saddle.Game.Seconds(1.5f);
        Assert.False(eye.Enabled || sheet.Active);
    }

    /// The bytes that it takes. Shots, bursts and what lies on the road are made now and then: the usual frame makes nothing.
    static long UsualFrame(Headless game)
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
    public void A_second_coin_begins_the_power_anew_and_a_pause_holds_it()
    {
        using var saddle = On(eCharacterId.ROSE);
        var power = Power<PowerupTransformContext>(saddle);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(4);
        saddle.State.TriggerPowerup();
        Assert.Equal(power.PowerupDuration, power.PowerupTimeLeft, 3);
        saddle.Game.Seconds(1);
        float left = power.PowerupTimeLeft;
        PauseManager.Instance.Pause();
        saddle.Game.Seconds(2);
        Assert.Equal(left, power.PowerupTimeLeft);
        PauseManager.Instance.Resume();
        power.StopPowerup();
        Assert.Equal("END_STATE", Step(saddle));
        power.StopPowerup();
        saddle.Game.Frame(3);
        Assert.Equal("NOPOWERUP_STATE", Step(saddle));
        power.StopPowerup();
        Assert.Equal("NOPOWERUP_STATE", Step(saddle));
    }

    [Theory, InlineData("THORN"), InlineData("OAKHEART")]
    public void Behind_a_shield_obstacles_break_and_no_heart_is_lost(string horse)
    {
        using var saddle = On(horse);
        int hearts = saddle.State.PlayerHealth;
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(1.1f);
        Clear(saddle);
        var rock = Put(saddle, 18, saddle.Rider.TargetLaneIndex);
        saddle.Game.Until(() => !rock.IsColliderEnabled, 3);
        Assert.True(rock.Node.Position.Z > FrameUpdateVariables.CenteredPosition.Z + 0.8f, "it breaks before the horse gets there");
        Assert.Equal(hearts, saddle.State.PlayerHealth);
    }

    [Fact]
    public void A_charge_gives_its_speed_back()
    {
        using var saddle = On(eCharacterId.OAKHEART);
        saddle.State.TriggerPowerup();
        saddle.Game.Until(() => Step(saddle) == "LOOP_STATE", 4);
        saddle.Game.Frame(2);
        float way = saddle.State.GetMaxSpeedScale(PlayerContext.WaySpeed) - 1;
        Assert.Equal(saddle.State.BaseMaxSpeed * (Power<PowerupChargeContext>(saddle).MaxSpeedScale + way), FrameUpdateVariables.Speed, 2);
        saddle.Game.Until(() => !saddle.State.IsPowerupActive, 14);
        Assert.Equal("ACCELERATION_STATE", saddle.State.CurrentState!.StateId);
        Assert.InRange(saddle.State.CurrentSpeedRatio, 0.55f, 0.7f);
    }

    [Fact]
    public void Fire_breaks_what_lies_in_its_lane_and_dies_out()
    {
        using var saddle = On(eCharacterId.CRIMSON);
        int lane = saddle.Rider.TargetLaneIndex;
        LethalObstacle mine = Put(saddle, 45, lane), other = Put(saddle, 45, (lane + 1) % 3);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(1.2f);
        Assert.False(mine.IsColliderEnabled);
        Assert.True(other.IsColliderEnabled);
        saddle.State.PowerupContext!.StopPowerup();
        saddle.Game.Seconds(2.5f);
        Assert.Single(saddle.State.PowerupContext.Node.All<Projectile>(true));       // the one that the others are copied from
    }

    [Fact]
    public void Ice_covers_all_lanes_breaks_gently_and_leaves_no_trace()
    {
        using var saddle = On(eCharacterId.MINT);
        LethalObstacle[] rocks = [Put(saddle, 45, 0), Put(saddle, 45, 1), Put(saddle, 45, 2)];
        Renderer look = rocks[1].Node.All<MeshRenderer>().First(it => it.SharedMaterial!.Name == "Obstacle");
        Renderer shade = rocks[1].Node.All<MeshRenderer>().First(it => it.SharedMaterial!.Name == "Shade");
        Material? before = look.SharedMaterial;
        var (solid, soft) = (before!.Shader, shade.SharedMaterial!.Shader);
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(1.2f);
        Assert.NotEqual(solid, look.SharedMaterial!.Shader);
        Assert.Equal(soft, shade.SharedMaterial.Shader);
        Assert.All(rocks, rock => Assert.True(rock is { IsFragile: true, IsColliderEnabled: true }));
        int hearts = saddle.State.PlayerHealth;
        saddle.State.OnPathItemCollision(rocks[1]);
        Assert.Equal(hearts, saddle.State.PlayerHealth);
        rocks[1].OnDespawnEvent();                                // still fading from the blow
        Assert.Equal(before, look.SharedMaterial);
        Assert.True(before!.Exists);
        Assert.False(rocks[1].HasEffect);
    }

    [Fact]
    public void Stars_bring_rich_petals_onto_the_road_ahead()
    {
        using var saddle = On(eCharacterId.STAR_FLOWER);
        var petals = saddle.Ride.Node.Find<PetalGenerator>()!;
        saddle.State.TriggerPowerup();
        PathItem? petal = null;
        saddle.Game.Until(() => (petal = petals.ItemsInUse.GetValueOrDefault("PETAL_SUPER")?.FirstOrDefault()) != null, 8);
        Vector3 place = petal!.Node.Position;
        Assert.InRange(place.Z - FrameUpdateVariables.CenteredPosition.Z, 10, 60);
        float aside = place.X - FrameUpdateVariables.PathPoints.MinBy(it => MathF.Abs(it.Z - place.Z)).X;
        Assert.Contains([-2.6f, 0, 2.6f], lane => MathF.Abs(aside - lane) < 0.5f);
    }

    [Theory, InlineData("MAPLE"), InlineData("ORCHID")]
    public void A_burst_lays_rows_over_all_lanes_and_clears_the_way(string horse)
    {
        using var saddle = On(horse);
        LethalObstacle near = Put(saddle, 20), far = Put(saddle, 60);
        PathItemGenerator gifts = horse == "MAPLE" ? saddle.Ride.Node.Find<PetalGenerator>()! : saddle.Ride.Node.Find<EmberGenerator>()!;
        string key = horse == "MAPLE" ? "PETAL_GROUP" : EmberGenerator.LARGE_EMBER_PATH;
        saddle.State.TriggerPowerup();
        saddle.Game.Frame(3);
        var row = gifts.ItemsInUse[key].Where(it => it.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z is > 36 and < 42).ToList();
        Assert.Equal(3, row.Count);
        Assert.Equal([-2.6f, 0, 2.6f], row.Select(it => MathF.Round(it.LaneOffset, 2)).Order());
        Assert.False(near.IsColliderEnabled);
        Assert.True(far.IsColliderEnabled);
        saddle.Game.Seconds(0.6f);
        Assert.All(row, it => Assert.All(it.Node.All<MeshRenderer>(), part => Assert.Equal(1, part.SharedMaterial!.Color("_Color").A)));

        HashSet<PathItem> known = [.. gifts.ItemsInUse[key]];
        int rows = 0;
        while (saddle.State.IsPowerupActive)
        {
            saddle.Game.Frame();
            var ahead = gifts.ItemsInUse[key].Where(it => known.Add(it))
                .Select(it => it.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z).Where(it => it < 120).ToList();
            Assert.All(ahead, it => Assert.True(it > 25, "it can still be reached"));
            if (ahead.Count > 0) rows++;
            known.IntersectWith(gifts.ItemsInUse[key]);
        }
        Assert.InRange(rows, 4, 10);
    }

    [Fact]
    public void Petals_that_a_burst_takes_from_the_road_are_counted()
    {
        using var saddle = On(eCharacterId.MAPLE);
        var petals = saddle.Ride.Node.Find<PetalGenerator>()!;
        for (int i = 0; i < 3; i++) petals.SpawnPetal(FrameUpdateVariables.GetPointOnPath(20 + i * 3, 0), SegmentLaneCell.eType.PETAL_INDIVIDUAL);
        int before = saddle.State.PetalsCollected;
        saddle.State.TriggerPowerup();
        saddle.Game.Frame(3);
        Assert.Equal(before + 3, saddle.State.PetalsCollected);
    }

    [Fact]
    public void Petals_fly_to_the_magnet_from_other_lanes()
    {
        using var saddle = On(eCharacterId.LILY);
        var petals = saddle.Ride.Node.Find<PetalGenerator>()!;
        saddle.State.TriggerPowerup();
        saddle.Game.Frame(3);
        int before = saddle.State.PetalsCollected;
        float aside = PathItemGenerator.GetLaneOffset((saddle.Rider.TargetLaneIndex + 1) % 3);
        var petal = petals.GetPetalFromCellType(SegmentLaneCell.eType.PETAL_INDIVIDUAL)!;
        petal.Initialize(SegmentLaneCell.eType.PETAL_INDIVIDUAL);
        petal.Reposition(FrameUpdateVariables.GetPointOnPath(16, 0), new(0, 0, 1), new(aside, 0, 0));
        saddle.Game.Until(() => !petal.IsColliderEnabled, 3);
        Assert.True(saddle.State.PetalsCollected > before);
    }

    [Fact]
    public void Obstacles_near_the_horse_turn_into_petals()
    {
        using var saddle = On(eCharacterId.ROSE);
        LethalObstacle near = Put(saddle, 23), far = Put(saddle, 40);
        saddle.State.TriggerPowerup();
        saddle.Game.Frame(3);
        Assert.False(near.IsColliderEnabled);
        Assert.True(far.IsColliderEnabled);
        var petals = saddle.Ride.Node.Find<PetalGenerator>()!.ItemsInUse["PETAL_GROUP"];
        Assert.Contains(petals, it => Vector3.Distance(it.Node.Position, near.Node.Position) < 1);
    }

    [Fact]
    public void Wings_lift_the_horse_and_its_gifts_over_the_obstacles_and_set_it_down_again()
    {
        using var saddle = On(eCharacterId.VIOLET);
        var wings = Power<PowerupWingsContext>(saddle);
        int hearts = saddle.State.PlayerHealth;
        Assert.NotNull(wings.Wings!.Node.FindTransform(CharacterWings.DEFAULT_WING_BONE_NAME)!.Get<MeshRenderer>()!.Mesh);      // a flight must not halt for it
        saddle.State.TriggerPowerup();
        saddle.Game.Seconds(2.5f);
        Assert.Equal(wings.MaxFlightOffset, saddle.Rider.Behaviour!.FlightOffset);
        Assert.True(saddle.Rider.Behaviour.IsFlyingAnimPlaying);
        Assert.All((PathItemGenerator[])[saddle.Ride.Node.Find<PetalGenerator>()!, saddle.Ride.Node.Find<HeartGenerator>()!],
            it => Assert.Equal(wings.MaxFlightOffset, it.ItemAnchor.Position.Y, 3));
        Assert.Equal(0, saddle.Ride.Node.Find<ObstacleGenerator>()!.ItemAnchor.Position.Y, 3);
        var log = Put(saddle, 15, saddle.Rider.TargetLaneIndex);
        saddle.Game.Until(() => log.Node.Position.Z < FrameUpdateVariables.CenteredPosition.Z - 3, 4);
        Assert.True(log.IsColliderEnabled, "it was flown over");

        wings.StopPowerup();
        float height = saddle.Rider.Behaviour.JumpAnchorPosition().Y, leap = 0;
        saddle.Game.Until(() =>
        {
            float now = saddle.Rider.Behaviour.JumpAnchorPosition().Y;
            (leap, height) = (MathF.Max(leap, now - height), now);
            return !saddle.State.IsPowerupActive;
        }, 6);
        Assert.True(leap < 0.2f, $"it comes down, and then it is {leap} higher all at once");
        Assert.Equal(0, saddle.Rider.Behaviour.FlightOffset);
        saddle.State.TriggerPowerup();                           // and off again at once
        saddle.Game.Seconds(2.5f);
        Assert.True(saddle.State.IsInvincible, "the last landing must not end this flight's protection");
        Assert.Equal(hearts, saddle.State.PlayerHealth);
    }

    [Fact]
    public void A_flight_that_is_over_goes_on_to_the_far_side_of_a_gap()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.VIOLET, new(eCharacterId.VIOLET), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        saddle.Reset(ride);
        saddle.Gallop();
        saddle.State.TriggerPowerup();
        saddle.Game.Until(() => Step(saddle) == "LOOP_STATE" && !saddle.Rider.HasGround(1.4f), 12);
        saddle.State.PowerupContext!.StopPowerup();
        saddle.Game.Until(() => !saddle.State.IsPowerupActive, 12);
        Assert.False(saddle.State.IsRespawning);
        Assert.InRange(FrameUpdateVariables.Speed, 12, 40);
    }

    [Fact]
    public void Damaged_data_neither_hangs_nor_floods_the_ride()
    {
        using var saddle = On(eCharacterId.CRIMSON);
        var power = Power<PowerupFireProjectileContext>(saddle);
        var file = DataAsset.Make<Vorel.Json.JsonFile>();
        file.ParseFromString("""{"Powerups": {"PowerupFireProperties": {"Duration": 1e9, "TimeBetweenProjectiles": 0, "ProjectileSpeed": "quick"}}}""");
        power.Load(file);
        Assert.Equal(120, power.PowerupDuration);
        Assert.Equal(100, power.NbOfProjectiles);
        Assert.Equal(0, power.GetFloatProperty("ProjectileSpeed", 60));
        Assert.Equal(7, power.GetFloatProperty("Missing", 7));
    }
}
