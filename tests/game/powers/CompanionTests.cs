using System.Numerics;
using Engine;

namespace Velmora.Tests.Game;

public class CompanionTests
{
    [Fact]
    public void Two_horses_come_up_run_along_and_race_away_every_second_time()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        saddle.Ride.PlayerContext.SetMaxSpeedScale("quick", 1.8f);
        var spawner = saddle.Ride.m_ExtraGuardianSpawner!;
        ExtraGuardianController[] both = [spawner.m_ExtraGuardianLeft, spawner.m_ExtraGuardianRight];
        static bool IsSeen(ExtraGuardianController it) => it.Node.Find<SkinRenderer>() != null;
        Assert.DoesNotContain(both, IsSeen);
        Assert.True(spawner.WillSpawnOnNext);

        FrameUpdateVariables.IsSideScrolling = true;
        Assert.All(both, it => Assert.True(IsSeen(it)));
        Assert.NotEqual(both[0].Node.Find<InGameCharacterBehaviour>(true)!.Name, both[1].Node.Find<InGameCharacterBehaviour>(true)!.Name);
        saddle.Game.Until(() => both.All(it => it.IsInMatchingState), 20);
        saddle.Game.Seconds(2);
        float Behind(int i) => FrameUpdateVariables.CenteredPosition.Z - both[i].Node.Position.Z;
        Assert.InRange(Behind(0), -8, -4);
        Assert.InRange(Behind(1), 2.5f, 5.1f);                               // beside the rider it would be hidden
        float Stride(int i) => both[i].Node.Find<Animator>()!.Now().Part;
        Assert.InRange(MathF.Abs(Stride(0) - Stride(1)) % 1, 0.2f, 0.8f);    // or they look like copies

        // while the rider has fallen into a creek, they do not wait in the air
        saddle.Ride.OnRespawnRequired(this, []);
        float[] there = [.. both.Select(it => it.Node.Position.Z)];
        saddle.Game.Seconds(0.3f);
        Assert.All(both, (it, i) => Assert.True(it.Node.Position.Z > there[i] + 2));
        saddle.Ride.OnRespawned(this, []);

        FrameUpdateVariables.IsSideScrolling = false;
        saddle.Game.Seconds(2);
        Assert.All(both, it => Assert.True(it.Node.Position.Z > FrameUpdateVariables.CenteredPosition.Z));
        saddle.Game.Seconds(3);
        Assert.DoesNotContain(both, IsSeen);

        Assert.False(spawner.WillSpawnOnNext);
        FrameUpdateVariables.IsSideScrolling = true;
        Assert.DoesNotContain(both, IsSeen);
        Assert.Empty(saddle.Game.Errors);
    }

    /// One comes from behind and passes when the side view is over.
    [Fact]
    public void Who_steers_to_their_side_at_once_has_them_beside_the_horse_and_not_within()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
        var friend = saddle.Ride.m_ExtraGuardianSpawner!.m_ExtraGuardianRight;
        FrameUpdateVariables.IsSideScrolling = true;
        saddle.Game.Until(() => friend.IsInMatchingState, 20);
        FrameUpdateVariables.IsSideScrolling = false;
        saddle.Rider.OnNotify(saddle.Rider.SwipeDetector, SwipeDetector.eSwipeDirection.LEFT);
        Vector3 Way() => saddle.Rider.Node.ToLocal(friend.m_CharacterAnchor.Position) - saddle.Rider.Node.ToLocal(saddle.Rider.m_CharacterAnchor.Position);
        float nearest = 9;
        saddle.Game.Until(() =>
        {
            if (MathF.Abs(Way().Z) < 2) nearest = MathF.Min(nearest, MathF.Abs(Way().X));
            return Way().Z > 3;
        });
        Assert.InRange(nearest, 0.6f, 2);
    }

    [Fact]
    public void Beside_the_horse_all_leap_over_the_creeks()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_CREEKS")!];
        saddle.Reset(ride);
        Jockey.Mount(saddle.Ride);
        var spawner = saddle.Ride.m_ExtraGuardianSpawner!;
        Node[] all = [spawner.m_ExtraGuardianLeft.Node, spawner.m_ExtraGuardianRight.Node, saddle.Rider.Node];
        Node[] bodies = [spawner.m_ExtraGuardianLeft.m_CharacterAnchor, spawner.m_ExtraGuardianRight.m_CharacterAnchor, saddle.Rider.m_CharacterAnchor];
        saddle.Game.Until(() => spawner.m_ExtraGuardianRight.IsInMatchingState, 30);
        saddle.Game.Seconds(0.5f);
        Assert.True(Sight(saddle.Ride.m_Camera.PerspectiveCamera) > 2, "what comes is seen too late");
        float highest = 0;
        saddle.Game.Until(() =>
        {
            foreach (var horse in all)
            {
                float above = horse.Position.Y - FrameUpdateVariables.CenteredPosition.Y;
                Assert.True(above > -2, $"{horse.Name} fell by {above}");
                highest = MathF.Max(highest, above);
            }
            Assert.All(bodies, body => Assert.True(body.Up.Y > 0.85f, "a leap is no somersault"));
            return !FrameUpdateVariables.IsSideScrolling;
        }, 20);
        Assert.True(highest > 1);
        Assert.Equal(5, saddle.State.PlayerHealth);
    }

    /// Bought hearts carry it on from there, and then it needs its lanes.
    [Fact]
    public void A_horse_that_rolls_out_of_the_side_view_without_hearts_is_seen_from_behind_again()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_MEADOW_HOPS")!, SegmentManager.Instance.GetSegment("EASY_HEDGE_PARTY")!];
        saddle.Reset(ride);
        Jockey.Mount(saddle.Ride);
        saddle.Game.Until(() => FrameUpdateVariables.IsSideScrolling, 30);
        saddle.Game.Until(() => Node.Everywhere<CameraTriggerObstacle>().Any(end =>
            end.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z is > 2 and < 10), 20);
        saddle.State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        saddle.Game.Until(() => FrameUpdateVariables.Speed <= 0, 20);
        Assert.False(FrameUpdateVariables.IsSideScrolling);
    }

    [Theory, InlineData(1), InlineData(5)]                                   // where the road bends to one side, and to the other
    public void On_their_way_home_they_leap_over_what_lies_there(int seed)
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, seed, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_MEADOW_HOPS")!, SegmentManager.Instance.GetSegment("EASY_HEDGE_PARTY")!];
        saddle.Reset(ride);
        Jockey.Mount(saddle.Ride);
        var horse = saddle.Ride.m_ExtraGuardianSpawner!.m_ExtraGuardianLeft;
        saddle.Game.Until(() => horse.IsInMatchingState, 30);
        saddle.Game.Until(() => !FrameUpdateVariables.IsSideScrolling, 20);
        float above = 0, before = horse.Node.Position.Z;
        saddle.Game.Until(() =>
        {
            float now = horse.Node.Position.Z;
            foreach (var hedge in saddle.Ride.Node.Find<ObstacleGenerator>()!.ItemsInUse.Values.SelectMany(it => it).Where(it => it.Node.Name == "Hedge"))
                if (hedge.Node.Position.Z > before && hedge.Node.Position.Z <= now) above = horse.CurrentHeightAboveGround;      // however far a slow picture leaps
            before = now;
            return above > 0;
        }, 4);
        Assert.True(above > 1, $"it ran through a hedge, {above} above the ground");
    }

    // In seconds of way, on a screen of 16:9.
    static float Sight(Camera eye)
    {
        float edge = MathF.Tan(float.DegreesToRadians(eye.FieldOfView / 2)) * 16 / 9, seconds = 0;
        while (seconds < 5)
        {
            var there = FrameUpdateVariables.GetPointOnPath(seconds * FrameUpdateVariables.Speed, 0.1f) - eye.Node.Position;
            if (Vector3.Dot(there, eye.Node.Right) > edge * Vector3.Dot(there, eye.Node.Forward)) break;
            seconds += 0.1f;
        }
        return seconds;
    }
}
