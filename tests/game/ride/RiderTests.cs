using System.Numerics;
using Engine;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.TouchInput;
using Way = Velmora.SwipeDetector.eSwipeDirection;

namespace Velmora.Tests.Game;

public class RiderTests
{
    const float Lane = PathMeshGenerator.LANE_TO_LANE_DISTANCE;

    static void Clear(Saddle saddle)
    {
        foreach (var maker in saddle.Ride.Node.All<PathItemGenerator>()) maker.ClearAllItems();
    }

    static void Swipe(Saddle saddle, Way way) => saddle.Rider.OnNotify(saddle.Rider.SwipeDetector, way);

    [Fact]
    public void A_key_and_a_finger_move_the_horse_in_the_same_frame()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        saddle.Game.Press(Keys.Left);
        Assert.Equal(-Lane, saddle.Rider.LanePositionOffset, 3);
        Assert.True(saddle.Rider.MovementAnchor.LocalPosition.X < 0);
        saddle.Game.Seconds(0.5f);
        Assert.Equal(-Lane, saddle.Rider.MovementAnchor.LocalPosition.X, 3);

        var middle = WholeGame.At(-171, 0);
        saddle.Game.Drag(middle, middle + WholeGame.Way(200, 10), 0.1f);
        saddle.Game.Seconds(0.5f);
        Assert.Equal(0, saddle.Rider.MovementAnchor.LocalPosition.X, 3);
        saddle.Game.Drag(middle, middle + WholeGame.Way(10, 200), 0.1f);
        Assert.True(saddle.Rider.IsJumping);
    }

    /// What two fingers do, and what comes of it from the left lane. Each sign is 0.05 s: arrows glide, } and A dart, . rests, a space is no finger.
    [Theory]
    [InlineData(">>>>", "", ">")]
    [InlineData("}", "", ">"), InlineData("}..", "", ">"), InlineData("}........", "", ">"), InlineData("}.........", "", ">")]     // whenever it lifts
    [InlineData(">>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<", "", "><")]                // small arms sweep longer than the horse needs for its lane
    [InlineData(">>>>><<<<", "", ">")]                                        // the hand only swings back
    [InlineData(">>>>..........>>>>", "", ">>")]
    [InlineData("<<<<>>>>", "", ">")]                                         // there was no lane
    [InlineData("^^^          A", "", "^^")]                                  // it had not landed yet
    [InlineData("} } A", "", ">>^")]
    [InlineData("...........................", "  .            >>>>", ">")]    // a thumb that holds the screen is never quite still
    [InlineData(">>>>..", " .....", ">"), InlineData(">>>>..", "   ...", ">")]                 // the next finger comes while this one glides on
    [InlineData(">>>>      >>>>", "     ^^^^", ">^>"), InlineData("......^^^^", "  >>>>", ">^")]                 // two thumbs in turn
    [InlineData(">>>>>>>>>>>>>>>>", ">>>>>>>>>>>>>>>>", ">")]                 // small hands often swipe with two fingers
    public void The_horse_does_what_the_fingers_mean(string one, string other, string deeds)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        saddle.Game.Press(Keys.Left);
        saddle.Game.Seconds(0.8f);
        Vector2[] places = [WholeGame.At(-383, -84), WholeGame.At(17, 16)];
        string done = "";
        for (int i = 0; i < one.Length + 20; i++)
        {
            Play(0, one, i);
            Play(1, other, i);
            for (int frame = 0; frame < 3; frame++)
            {
                var (lane, wasJumping) = (saddle.Rider.LanePositionOffset, saddle.Rider.IsJumping);
                saddle.Game.Frame();
                done += (saddle.Rider.LanePositionOffset - lane) switch { > 0 => ">", < 0 => "<", _ => "" };
                if (saddle.Rider.IsJumping && !wasJumping) done += "^";
            }
        }
        Assert.Equal(deeds, done);

        void Play(int finger, string signs, int now)
        {
            char At(int i) => i >= 0 && i < signs.Length ? signs[i] : ' ';
            if (At(now) == ' ') return;
            if (At(now - 1) == ' ') Headless.Finger(finger, true, places[finger]);
            Headless.Move(finger, places[finger] += At(now) switch
            {
                '>' => WholeGame.Way(30, 0),
                '<' => WholeGame.Way(-30, 0),
                '^' => WholeGame.Way(0, 30),
                '}' => WholeGame.Way(120, 0),
                'A' => WholeGame.Way(0, 120),
                _ => WholeGame.Way(now % 2 * 2 - 1, 0),
            });
            if (At(now + 1) == ' ') Headless.Finger(finger, false, places[finger]);
        }
    }

    /// It is in the air nearly all the time.
    [Fact]
    public void A_horse_that_stands_sets_out_though_somebody_drums_on_the_jump()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        for (int i = 0; i < 20; i++)
        {
            saddle.Game.Press(Keys.Space);
            saddle.Game.Seconds(0.2f);
        }
        Assert.InRange(FrameUpdateVariables.Speed, 7, 15);
    }

    [Fact]
    public void Seen_from_the_side_a_stroke_that_begins_flat_and_rises_is_a_jump()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        saddle.Rider.IsSideMode = true;
        Vector2 start = WholeGame.At(-183, -84);
        Headless.Finger(0, true, start);
        foreach (Vector2 way in new[] { WholeGame.Way(32, 20), WholeGame.Way(60, 70), WholeGame.Way(80, 120) })
        {
            Headless.Move(0, start + way);
            saddle.Game.Frame(2);
        }
        Assert.True(saddle.Rider.IsJumping);
    }

    [Fact]
    public void Who_strokes_over_the_pause_page_does_not_steer()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        var rider = saddle.Rider;
        saddle.Game.Press(Keys.Escape);
        saddle.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: PausePopupView }, 10);
        saddle.Game.Drag(WholeGame.At(-183, -264), WholeGame.At(117, -264), 0.15f);
        Assert.Equal(0, rider.LanePositionOffset);
    }

    [Fact]
    public void Two_quick_swipes_cross_the_road_and_the_edge_holds()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        Swipe(saddle, Way.LEFT);
        saddle.Game.Seconds(0.6f);
        Swipe(saddle, Way.RIGHT);
        saddle.Game.Frame(3);
        Swipe(saddle, Way.RIGHT);
        saddle.Game.Seconds(1);
        Assert.Equal(Lane, saddle.Rider.MovementAnchor.LocalPosition.X, 3);
        Swipe(saddle, Way.RIGHT);
        saddle.Game.Seconds(0.5f);
        Assert.Equal(Lane, saddle.Rider.MovementAnchor.LocalPosition.X, 3);
        Assert.True(saddle.Rider.SwipeDetector.ShouldHandleSwipe);
    }

    [Theory]
    [InlineData(1, Lane), InlineData(2, 0)]
    public void It_steps_up_a_low_bank_but_not_a_high_one(float height, float goal)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        FrameUpdateVariables.CenteredPositionLaneHeights[2] = height;
        Swipe(saddle, Way.RIGHT);
        Assert.Equal(goal, saddle.Rider.LanePositionOffset, 3);
    }

    [Fact]
    public void A_jump_pressed_just_before_landing_still_counts()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        Swipe(saddle, Way.UP);
        float top = 0;
        saddle.Game.Until(() => (top = MathF.Max(top, saddle.Rider.CurrentHeightAboveGround)) > saddle.Rider.CurrentHeightAboveGround + 0.8f);
        Assert.InRange(top, 1, 2.4f);
        saddle.Game.Until(() => saddle.Rider.CurrentHeightAboveGround < 0.9f);
        saddle.Game.Press(Keys.Space);
        saddle.Game.Until(() => saddle.Rider.CurrentHeightAboveGround > 1, 1);
    }

    /// The smallest horse, not yet at its fastest.
    [Fact]
    public void One_jump_gathers_a_whole_arc()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false, horse: eCharacterId.MAPLE);
        saddle.Gallop();
        Clear(saddle);
        float[] arc = [1.92f, 2.52f, 2.88f, 3, 2.88f, 2.52f, 1.92f];
        for (int i = 0; i < arc.Length; i++)
            saddle.Ride.Node.Find<EmberGenerator>()!.FetchPathItem("Ember")!
                .Reposition(FrameUpdateVariables.GetPointOnPath(16 + 3 * i, 0), Vector3.UnitZ, new(0, arc[i], 0));
        float start = FrameUpdateVariables.CenteredPosition.Z, way = 0;
        int before = saddle.State.EmbersCollected;
        for (; way < 38; way = FrameUpdateVariables.CenteredPosition.Z - start)
        {
            saddle.State.CurrentSpeedRatio = 0.9f;
            FrameUpdateVariables.SetSpeed(0.9f);
            if (way is > 17.3f and < 18.3f) Swipe(saddle, Way.UP);
            saddle.Game.Frame();
        }
        Assert.Equal(before + arc.Length, saddle.State.EmbersCollected);
    }

    [Fact]
    public void A_bump_lowers_the_pace_by_steps()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        foreach (var (before, after) in new[] { (0.9f, 0.45f), (0.35f, 0.3f), (0.2f, 0.2f) })
        {
            saddle.State.CurrentSpeedRatio = before;
            saddle.State.SetOnCollisionSpeed();
            Assert.Equal(after, saddle.State.CurrentSpeedRatio, 3);
        }
    }

    [Fact]
    public void A_bump_costs_one_heart_and_then_spares_the_horse_for_a_second()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Gallop();
        Clear(saddle);
        int hearts = saddle.State.PlayerHealth;
        var log = Obstacle(saddle, "Log");
        saddle.State.OnPathItemCollision(log);
        saddle.State.OnPathItemCollision(log);
        Assert.Equal(hearts - 1, saddle.State.PlayerHealth);
        saddle.Game.Seconds(1.5f);
        Clear(saddle);
        saddle.State.OnPathItemCollision(Obstacle(saddle, "Log"));
        Assert.Equal(hearts - 2, saddle.State.PlayerHealth);
    }

    [Fact]
    public void Who_steers_while_it_stumbles_does_not_swerve_again_afterwards()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        saddle.Rider.Behaviour!.TriggerCollision();
        saddle.Game.Frame(3);
        Swipe(saddle, Way.LEFT);
        saddle.Game.Seconds(0.5f);
        Assert.Equal(-Lane, saddle.Rider.MovementAnchor.LocalPosition.X, 3);
        Assert.False(saddle.Rider.Behaviour.Node.Find<Animator>()!.Flag("ChangeLanes"));
    }

    [Theory]
    [InlineData("Log", 0), InlineData("Hedge", 0), InlineData("Rock", 1)]
    public void Who_jumps_too_early_comes_down_on_a_low_thing_and_hops_on(string thing, int cost)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Gallop();
        Clear(saddle);
        int hearts = saddle.State.PlayerHealth;
        Swipe(saddle, Way.UP);
        saddle.Game.Until(() => saddle.Rider.CurrentHeightAboveGround > 1);
        saddle.Game.Until(() => saddle.Rider.CurrentHeightAboveGround < 0.5f);
        Obstacle(saddle, thing).Reposition(FrameUpdateVariables.GetPointOnPath(1.5f, 0), new(0, 0, 1));
        saddle.Game.Seconds(0.2f);
        Assert.Equal(cost == 0, saddle.Rider.IsJumping);
        saddle.Game.Seconds(1);
        Assert.Equal(hearts - cost, saddle.State.PlayerHealth);
    }

    /// Also at its very edge, where a horse that was bumped is slow, so early that it lands right before it, and on a machine that shows 15 pictures a second.
    [Theory, InlineData(1, 0.6f, 60), InlineData(0.35f, 0.1f, 60), InlineData(1, 0.95f, 60), InlineData(0.8f, 0.67f, 15)]
    public void Who_jumps_too_early_or_just_in_time_comes_over_a_gap(float pace, float early, int pictures)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false, pictures: pictures);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HARD_GREAT_CHASM")!];
        saddle.Reset(ride);
        var maker = saddle.Ride.Node.Find<ObstacleGenerator>()!;
        float Ahead(PathItem gap) => gap.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z;
        saddle.State.SetCurrentState(ePlayerStateId.CONTROLLED_SPEED_STATE);
        saddle.State.CurrentSpeedRatio = pace;
        saddle.Game.Until(() => maker.ItemsInUse.GetValueOrDefault("Chasm")?.Exists(gap => Ahead(gap) < 3 + FrameUpdateVariables.Speed * early) == true, 40);
        Swipe(saddle, Way.UP);
        for (int i = 0; i < pictures * 3 / 2; i++)
        {
            saddle.Game.Frame();
            Assert.False(saddle.State.IsRespawning);
        }
    }

    /// It waits so while the ride counts down after new hearts.
    [Fact]
    public void A_horse_that_stands_does_not_sink_into_the_road()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Gallop();
        FrameUpdateVariables.SetSpeed(0);
        for (int i = 0; i < 30; i++)
        {
            FrameUpdateVariables.DeltaMovement = new(0, -0.0000005f, 0);             // where the road slopes, rounding does that
            saddle.Rider.UpdatePlayer();
        }
        Assert.InRange(saddle.Rider.CurrentHeightAboveGround, 0, 0.2f);
    }

    [Fact]
    public void Who_falls_into_a_gap_comes_back_behind_it()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Gallop();
        int hearts = saddle.State.PlayerHealth;
        var gap = (RespawnObstacle)Obstacle(saddle, "Chasm");
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        float behind = gap.RespawnDepth;
        saddle.State.OnPathItemCollision(gap);
        saddle.Game.Until(() => !saddle.State.IsRespawning && FrameUpdateVariables.CenteredPosition.Z >= behind - 0.5f, 8);
        Assert.Equal(hearts - 1, saddle.State.PlayerHealth);
        saddle.State.OnPathItemCollision(gap);                           // the last piece of a long one, touched on the way
        Assert.False(saddle.State.IsRespawning);
        saddle.Gallop(5);
    }

    [Fact]
    public void In_the_dark_after_a_fall_a_swipe_and_the_pause_wait_for_the_light()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        saddle.Gallop();
        var (ride, rider) = (saddle.Ride, saddle.Rider);
        for (int fall = 0; fall < 2; fall++)
        {
            var gap = (RespawnObstacle)Obstacle(saddle, "Chasm");
            gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
            saddle.State.OnPathItemCollision(gap);
            saddle.Game.Until(() => ride.m_Camera.IsDark, 8);
            if (fall > 0) break;
            Headless.Finger(0, true, WholeGame.At(-183, -84));
            for (float x = -183; rider.LanePositionOffset == 0 && x < 417; x += 5, saddle.Game.Frame()) Headless.Move(0, WholeGame.At(x, -84));
            Headless.Finger(0, false, WholeGame.At(417, -84));
            Assert.Equal(Lane, rider.LanePositionOffset);
            saddle.Gallop(5);
        }
        saddle.Game.Press(Keys.Escape);
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is PausePopupView, 10);
        Assert.False(ride.m_Camera.IsDark);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void The_last_heart_ends_the_ride_once_and_another_begins(bool isWindowLeft)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS);
        EmberManager.Instance.SetTotalEmbers(50);                        // enough for the offer of new hearts
        ConfigurationManager.Instance.UpdateCustomFile("""{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "LowEnergyLabelVOThreshold": -1}""");
        saddle.Gallop();
        var ride = saddle.Ride;
        int runs = CustomSaveManager.Instance.RunNumber, hearts = saddle.State.PlayerHealth;
        while (saddle.State.PlayerHealth > 0)
        {
            saddle.State.OnPathItemCollision(Obstacle(saddle, "Log"));
            if (saddle.State.PlayerHealth > 0) saddle.Game.Seconds(1.2f);
        }
        saddle.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: InsertCoinsPopupView }, 40);
        var corner = StableVisit.Seen(((InsertCoinsPopupView)FlowManager.Instance.CurrentView!).m_CloseBackgroundButton!.Node.Position);
        saddle.Game.Tap(corner.X, corner.Y);                             // meant for the pause button, which lay there
        saddle.Game.Press(Keys.Escape);
        Open<InsertCoinsPopupView>(saddle, isWindowLeft).m_CloseBackgroundButton!.OnButtonFire();
        Open<FailedRunPopupView>(saddle, isWindowLeft).m_RestartButton.OnButtonFire();
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView next && next != ride, 30);
        saddle.WaitForRide();
        saddle.Gallop(5);
        Assert.Equal(hearts, saddle.State.PlayerHealth);
        Assert.Equal(runs + 1, CustomSaveManager.Instance.RunNumber);
    }

    static T Open<T>(Saddle saddle, bool isWindowLeft) where T : View
    {
        for (int i = 0; isWindowLeft && i < 8; i++)
        {
            Headless.Focus(false);
            saddle.Game.Frame(2);
            Headless.Focus(true);
            saddle.Game.Seconds(0.33f);
        }
        saddle.Game.Until(() => FlowManager.Instance.CurrentView is T && !FlowManager.Instance.IsBusy, 40);
        saddle.Game.Seconds(1);
        return (T)FlowManager.Instance.CurrentView!;
    }

    static LethalObstacle Obstacle(Saddle saddle, string key)
    {
        var obstacle = (LethalObstacle)saddle.Ride.Node.Find<ObstacleGenerator>()!.FetchPathItem(key)!;
        obstacle.InitializeData(false);
        return obstacle;
    }
}
