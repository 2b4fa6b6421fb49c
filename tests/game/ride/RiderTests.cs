using System.Numerics;
using Engine;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Pausing;
using Direction = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Tests.Game;

public class RiderTests
{
    const float Lane = PathMeshGenerator.LANE_TO_LANE_DISTANCE;

    static void ClearRoad(RideFixture fixture)
    {
        foreach (var generator in fixture.Ride.Node.FindAll<PathItemGenerator>()) generator.ClearAllItems();
    }

    static void Swipe(RideFixture fixture, Direction direction) => fixture.Rider.OnNotify(fixture.Rider.SwipeDetector, direction);

    [Fact]
    public void A_key_and_a_finger_move_the_horse_in_the_same_frame()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        fixture.Game.Press(Keys.Left);
        Assert.Equal(-Lane, fixture.Rider.LanePositionOffset, 3);
        Assert.True(fixture.Rider.MovementAnchor.LocalPosition.X < 0);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(-Lane, fixture.Rider.MovementAnchor.LocalPosition.X, 3);

        var center = WholeGame.At(-171, 0);
        fixture.Game.Drag(center, center + WholeGame.ToPixels(200, 10), 0.1f);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(0, fixture.Rider.MovementAnchor.LocalPosition.X, 3);
        fixture.Game.Drag(center, center + WholeGame.ToPixels(10, 200), 0.1f);
        Assert.True(fixture.Rider.IsJumping);
    }

    /// What two fingers do, and which moves result from the left lane.
    /// Each character is 0.05 s: arrows glide, } and A dart, . rests, a space is no finger.
    [Theory]
    [InlineData(">>>>", "", ">")]
    [InlineData("}", "", ">"), InlineData("}..", "", ">"), InlineData("}........", "", ">"), InlineData("}.........", "", ">")]     // whenever it lifts
    [InlineData(">>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<", "", "><")]                // small arms swipe for longer than the horse needs to change lanes
    [InlineData(">>>>><<<<", "", ">")]                                        // the hand only swings back
    [InlineData(">>>>..........>>>>", "", ">>")]
    [InlineData("<<<<>>>>", "", ">")]                                         // there is no lane to the left
    [InlineData("^^^          A", "", "^^")]                                  // it had not landed yet
    [InlineData("} } A", "", ">>^")]
    [InlineData("...........................", "  .            >>>>", ">")]    // a thumb that holds the screen is never quite still
    [InlineData(">>>>..", " .....", ">"), InlineData(">>>>..", "   ...", ">")]                 // the next finger arrives while this one glides on
    [InlineData(">>>>      >>>>", "     ^^^^", ">^>"), InlineData("......^^^^", "  >>>>", ">^")]                 // two thumbs taking turns
    [InlineData(">>>>>>>>>>>>>>>>", ">>>>>>>>>>>>>>>>", ">")]                 // small hands often swipe with two fingers
    public void Gestures_of_two_fingers_are_interpreted_as_intended(string firstPattern, string secondPattern, string expectedMoves)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        fixture.Game.Press(Keys.Left);
        fixture.Game.Seconds(0.8f);
        Vector2[] positions = [WholeGame.At(-383, -84), WholeGame.At(17, 16)];
        string moves = "";
        for (int i = 0; i < firstPattern.Length + 20; i++)
        {
            Play(0, firstPattern, i);
            Play(1, secondPattern, i);
            for (int frame = 0; frame < 3; frame++)
            {
                var (lane, wasJumping) = (fixture.Rider.LanePositionOffset, fixture.Rider.IsJumping);
                fixture.Game.Frame();
                moves += (fixture.Rider.LanePositionOffset - lane) switch { > 0 => ">", < 0 => "<", _ => "" };
                if (fixture.Rider.IsJumping && !wasJumping) moves += "^";
            }
        }
        Assert.Equal(expectedMoves, moves);

        void Play(int finger, string pattern, int step)
        {
            char At(int i) => i >= 0 && i < pattern.Length ? pattern[i] : ' ';
            if (At(step) == ' ') return;
            if (At(step - 1) == ' ') Headless.Finger(finger, true, positions[finger]);
            Headless.MoveFinger(finger, positions[finger] += At(step) switch
            {
                '>' => WholeGame.ToPixels(30, 0),
                '<' => WholeGame.ToPixels(-30, 0),
                '^' => WholeGame.ToPixels(0, 30),
                '}' => WholeGame.ToPixels(120, 0),
                'A' => WholeGame.ToPixels(0, 120),
                _ => WholeGame.ToPixels(step % 2 * 2 - 1, 0),
            });
            if (At(step + 1) == ' ') Headless.Finger(finger, false, positions[finger]);
        }
    }

    /// It is in the air nearly all the time.
    [Fact]
    public void A_standing_horse_starts_even_if_the_jump_key_is_hammered()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        for (int i = 0; i < 20; i++)
        {
            fixture.Game.Press(Keys.Space);
            fixture.Game.Seconds(0.2f);
        }
        Assert.InRange(FrameUpdateVariables.Speed, 7, 15);
    }

    [Fact]
    public void In_side_view_a_swipe_that_curves_upwards_is_a_jump()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        fixture.Rider.IsSideMode = true;
        Vector2 start = WholeGame.At(-183, -84);
        Headless.Finger(0, true, start);
        foreach (Vector2 direction in new[] { WholeGame.ToPixels(32, 20), WholeGame.ToPixels(60, 70), WholeGame.ToPixels(80, 120) })
        {
            Headless.MoveFinger(0, start + direction);
            fixture.Game.Frame(2);
        }
        Assert.True(fixture.Rider.IsJumping);
    }

    [Fact]
    public void Swiping_over_the_pause_menu_does_not_steer()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        var rider = fixture.Rider;
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: PausePopupView }, 10);
        fixture.Game.Drag(WholeGame.At(-183, -264), WholeGame.At(117, -264), 0.15f);
        Assert.Equal(0, rider.LanePositionOffset);
    }

    [Fact]
    public void In_a_pause_the_sparkles_behind_the_horse_hang_still()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        var sparkles = fixture.Rider.Node.Find<BrushTrail>()!.Node.Find<Particles>()!;
        PauseManager.Instance.Pause();
        Vector3[] GetPositions() => [.. sparkles.Live.ToArray().Select(it => it.Position)];
        var before = GetPositions();
        fixture.Game.Seconds(0.5f);
        Assert.NotEmpty(before);
        Assert.Equal(before, GetPositions());
    }

    [Fact]
    public void Two_quick_swipes_cross_the_road_and_the_edge_holds()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        Swipe(fixture, Direction.LEFT);
        fixture.Game.Seconds(0.6f);
        Swipe(fixture, Direction.RIGHT);
        fixture.Game.Frame(3);
        Swipe(fixture, Direction.RIGHT);
        fixture.Game.Seconds(1);
        Assert.Equal(Lane, fixture.Rider.MovementAnchor.LocalPosition.X, 3);
        Swipe(fixture, Direction.RIGHT);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(Lane, fixture.Rider.MovementAnchor.LocalPosition.X, 3);
        Assert.True(fixture.Rider.SwipeDetector.ShouldHandleSwipe);
    }

    [Theory]
    [InlineData(1, Lane), InlineData(2, 0)]
    public void The_horse_steps_up_low_banks_but_not_high_ones(float height, float expectedOffset)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        FrameUpdateVariables.CenteredPositionLaneHeights[2] = height;
        Swipe(fixture, Direction.RIGHT);
        Assert.Equal(expectedOffset, fixture.Rider.LanePositionOffset, 3);
    }

    [Fact]
    public void A_jump_pressed_just_before_landing_still_counts()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        Swipe(fixture, Direction.UP);
        float top = 0;
        fixture.Game.Until(() => (top = MathF.Max(top, fixture.Rider.CurrentHeightAboveGround)) > fixture.Rider.CurrentHeightAboveGround + 0.8f);
        Assert.InRange(top, 1, 2.4f);
        fixture.Game.Until(() => fixture.Rider.CurrentHeightAboveGround < 0.9f);
        fixture.Game.Press(Keys.Space);
        fixture.Game.Until(() => fixture.Rider.CurrentHeightAboveGround > 1, 1);
    }

    [Fact]
    public void Every_landing_raises_dust()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        var dust = fixture.Rider.Node.FindAll<Particles>().Single(it => it.Node.Name == "LandingDust");
        for (int jump = 0; jump < 2; jump++)
        {
            ClearRoad(fixture);
            fixture.Game.Until(() => dust.Count == 0, 2);
            Swipe(fixture, Direction.UP);
            fixture.Game.Until(() => !fixture.Rider.IsJumping && dust.Count > 0, 1);
        }
    }

    /// The smallest horse, before it reaches full speed.
    [Fact]
    public void One_jump_collects_a_whole_arc_of_embers()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false, horse: eCharacterId.MAPLE);
        fixture.Gallop();
        ClearRoad(fixture);
        float[] arc = [1.92f, 2.52f, 2.88f, 3, 2.88f, 2.52f, 1.92f];
        for (int i = 0; i < arc.Length; i++)
            fixture.Ride.Node.Find<EmberGenerator>()!.FetchPathItem("Ember")!
                .Reposition(FrameUpdateVariables.GetPointOnPath(16 + 3 * i, 0), Vector3.UnitZ, new(0, arc[i], 0));
        float start = FrameUpdateVariables.CenteredPosition.Z, distance = 0;
        int before = fixture.Context.EmbersCollected;
        for (; distance < 38; distance = FrameUpdateVariables.CenteredPosition.Z - start)
        {
            fixture.Context.CurrentSpeedRatio = 0.9f;
            FrameUpdateVariables.SetSpeed(0.9f);
            if (distance is > 17.3f and < 18.3f) Swipe(fixture, Direction.UP);
            fixture.Game.Frame();
        }
        Assert.Equal(before + arc.Length, fixture.Context.EmbersCollected);
    }

    [Fact]
    public void A_collision_reduces_the_speed_in_steps()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        foreach (var (before, after) in new[] { (0.9f, 0.45f), (0.35f, 0.3f), (0.2f, 0.2f) })
        {
            fixture.Context.CurrentSpeedRatio = before;
            fixture.Context.SetOnCollisionSpeed();
            Assert.Equal(after, fixture.Context.CurrentSpeedRatio, 3);
        }
    }

    [Fact]
    public void A_collision_costs_one_heart_and_is_followed_by_a_second_of_invulnerability()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Gallop();
        ClearRoad(fixture);
        int hearts = fixture.Context.PlayerHealth;
        var log = FetchObstacle(fixture, "Log");
        fixture.Context.OnPathItemCollision(log);
        fixture.Context.OnPathItemCollision(log);
        Assert.Equal(hearts - 1, fixture.Context.PlayerHealth);
        fixture.Game.Seconds(1.5f);
        ClearRoad(fixture);
        fixture.Context.OnPathItemCollision(FetchObstacle(fixture, "Log"));
        Assert.Equal(hearts - 2, fixture.Context.PlayerHealth);
    }

    [Fact]
    public void Steering_during_a_stumble_is_not_repeated_afterwards()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        fixture.Rider.Behaviour!.TriggerCollision();
        fixture.Game.Frame(3);
        Swipe(fixture, Direction.LEFT);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(-Lane, fixture.Rider.MovementAnchor.LocalPosition.X, 3);
        Assert.False(fixture.Rider.Behaviour.Node.Find<Animator>()!.GetBool("ChangeLanes"));
    }

    [Theory]
    [InlineData("Log", 0), InlineData("Hedge", 0), InlineData("Rock", 1)]
    public void A_horse_that_jumps_too_early_hops_off_a_low_obstacle(string obstacleKey, int lostHearts)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Gallop();
        ClearRoad(fixture);
        int hearts = fixture.Context.PlayerHealth;
        Swipe(fixture, Direction.UP);
        fixture.Game.Until(() => fixture.Rider.CurrentHeightAboveGround > 1);
        fixture.Game.Until(() => fixture.Rider.CurrentHeightAboveGround < 0.5f);
        FetchObstacle(fixture, obstacleKey).Reposition(FrameUpdateVariables.GetPointOnPath(1.5f, 0), new(0, 0, 1));
        fixture.Game.Seconds(0.2f);
        Assert.Equal(lostHearts == 0, fixture.Rider.IsJumping);
        fixture.Game.Seconds(1);
        Assert.Equal(hearts - lostHearts, fixture.Context.PlayerHealth);
    }

    /// A slow horse that jumps at the very edge, jumps so early that they end right before the gap, and 15 frames per second.
    [Theory, InlineData(1, 0.6f, 60), InlineData(0.35f, 0.1f, 60), InlineData(1, 0.95f, 60), InlineData(0.8f, 0.67f, 15)]
    public void Early_and_late_jumps_clear_a_gap(float speedRatio, float leadTime, int frameRate)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false, frameRate: frameRate);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        fixture.StartRide(ride);
        var generator = fixture.Ride.Node.Find<ObstacleGenerator>()!;
        float Ahead(PathItem gap) => gap.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z;
        fixture.Context.SetCurrentState(ePlayerStateId.CONTROLLED_SPEED_STATE);
        fixture.Context.CurrentSpeedRatio = speedRatio;
        fixture.Game.Until(() => generator.ItemsInUse.GetValueOrDefault("Chasm")?.Exists(gap => Ahead(gap) < 3 + FrameUpdateVariables.Speed * leadTime) == true, 40);
        Swipe(fixture, Direction.UP);
        for (int i = 0; i < frameRate * 3 / 2; i++)
        {
            fixture.Game.Frame();
            Assert.False(fixture.Context.IsRespawning);
        }
    }

    /// The horse prepares for a heavy landing while it still falls.
    [Theory, InlineData(60), InlineData(30), InlineData(10)]
    public void At_any_frame_rate_a_fall_from_a_cliff_ends_in_a_heavy_landing(int frameRate)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false, frameRate: frameRate);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HILL_BIG_LEAP")!];
        fixture.StartRide(ride);
        var animator = fixture.Rider.Behaviour!.Node.Find<Animator>()!;
        for (int leap = 0; leap < 5; leap++)
        {
            fixture.Game.Until(() => fixture.Ride.m_Camera.CurrentState is RideCameraLeapEndState, 20);
            fixture.Game.Until(() => animator.GetState().Is("HeavyLand"), 1);
            fixture.Game.Until(() => fixture.Ride.m_Camera.CurrentState is not RideCameraLeapEndState, 5);
        }
    }

    /// It waits like this during the countdown after buying hearts.
    [Fact]
    public void A_standing_horse_does_not_sink_into_the_road()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Gallop();
        FrameUpdateVariables.SetSpeed(0);
        for (int i = 0; i < 30; i++)
        {
            FrameUpdateVariables.DeltaMovement = new(0, -0.0000005f, 0);             // rounding causes this where the road slopes
            fixture.Rider.UpdatePlayer();
        }
        Assert.InRange(fixture.Rider.CurrentHeightAboveGround, 0, 0.2f);
    }

    [Fact]
    public void A_horse_that_falls_into_a_gap_respawns_beyond_it()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Gallop();
        int hearts = fixture.Context.PlayerHealth;
        var gap = (RespawnObstacle)FetchObstacle(fixture, "Chasm");
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        float respawnDepth = gap.RespawnDepth;
        fixture.Context.OnPathItemCollision(gap);
        fixture.Game.Until(() => !fixture.Context.IsRespawning && FrameUpdateVariables.CenteredPosition.Z >= respawnDepth - 0.5f, 8);
        Assert.Equal(hearts - 1, fixture.Context.PlayerHealth);
        fixture.Context.OnPathItemCollision(gap);                        // the last part of a long gap, touched on the way
        Assert.False(fixture.Context.IsRespawning);
        fixture.Gallop(5);
    }

    [Fact]
    public void Swipes_and_pauses_wait_until_the_black_screen_after_a_fall_is_over()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        fixture.Gallop();
        var (ride, rider) = (fixture.Ride, fixture.Rider);
        for (int fall = 0; fall < 2; fall++)
        {
            var gap = (RespawnObstacle)FetchObstacle(fixture, "Chasm");
            gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
            fixture.Context.OnPathItemCollision(gap);
            fixture.Game.Until(() => ride.m_Camera.IsScreenBlack, 8);
            if (fall > 0) break;
            Headless.Finger(0, true, WholeGame.At(-183, -84));
            for (float x = -183; rider.LanePositionOffset == 0 && x < 417; x += 5, fixture.Game.Frame()) Headless.MoveFinger(0, WholeGame.At(x, -84));
            Headless.Finger(0, false, WholeGame.At(417, -84));
            Assert.Equal(Lane, rider.LanePositionOffset);
            fixture.Gallop(5);
        }
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        Assert.False(ride.m_Camera.IsScreenBlack);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_last_heart_ends_the_ride_once_and_another_begins(bool losesFocus)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS);
        EmberManager.Instance.SetTotalEmbers(50);                        // enough for an offer of new hearts
        ConfigurationManager.Instance.UpdateCustomFile("""{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "LowEnergyLabelVOThreshold": -1}""");
        fixture.Gallop();
        var ride = fixture.Ride;
        int runs = CustomSaveManager.Instance.RunNumber, hearts = fixture.Context.PlayerHealth;
        while (fixture.Context.PlayerHealth > 0)
        {
            fixture.Context.OnPathItemCollision(FetchObstacle(fixture, "Log"));
            if (fixture.Context.PlayerHealth > 0) fixture.Game.Seconds(1.2f);
        }
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: InsertCoinsPopupView }, 40);
        var corner = StableFixture.ToScreen(((InsertCoinsPopupView)FlowManager.Instance.CurrentView!).m_CloseBackgroundButton!.Node.Position);
        fixture.Game.Tap(corner.X, corner.Y);                            // meant for the pause button, which was there
        fixture.Game.Press(Keys.Escape);
        WaitForView<InsertCoinsPopupView>(fixture, losesFocus).m_CloseBackgroundButton!.OnButtonFire();
        WaitForView<FailedRunPopupView>(fixture, losesFocus).m_RestartButton.OnButtonFire();
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView next && next != ride, 30);
        fixture.WaitForRide();
        fixture.Gallop(5);
        Assert.Equal(hearts, fixture.Context.PlayerHealth);
        Assert.Equal(runs + 1, CustomSaveManager.Instance.RunNumber);
    }

    static T WaitForView<T>(RideFixture fixture, bool losesFocus) where T : View
    {
        for (int i = 0; losesFocus && i < 8; i++)
        {
            Headless.Focus(false);
            fixture.Game.Frame(2);
            Headless.Focus(true);
            fixture.Game.Seconds(0.33f);
        }
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is T && !FlowManager.Instance.IsBusy, 40);
        fixture.Game.Seconds(1);
        return (T)FlowManager.Instance.CurrentView!;
    }

    static LethalObstacle FetchObstacle(RideFixture fixture, string key)
    {
        var obstacle = (LethalObstacle)fixture.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem(key)!;
        obstacle.InitializeData(false);
        return obstacle;
    }
}
