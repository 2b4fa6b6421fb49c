using System.Numerics;
using Engine;

namespace Velmora.Tests.Game;

public class CompanionTests
{
    [Fact]
    public void Two_companions_appear_in_every_second_side_view()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        fixture.Ride.PlayerContext.SetMaxSpeedScale("quick", 1.8f);
        var spawner = fixture.Ride.m_ExtraGuardianSpawner!;
        ExtraGuardianController[] both = [spawner.m_ExtraGuardianLeft, spawner.m_ExtraGuardianRight];
        static bool IsVisible(ExtraGuardianController it) => it.Node.Find<SkinRenderer>() != null;
        Assert.DoesNotContain(both, IsVisible);
        Assert.True(spawner.WillSpawnOnNext);

        FrameUpdateVariables.IsSideScrolling = true;
        Assert.All(both, it => Assert.True(IsVisible(it)));
        Assert.NotEqual(both[0].Node.Find<InGameCharacterBehaviour>(true)!.Name, both[1].Node.Find<InGameCharacterBehaviour>(true)!.Name);
        fixture.Game.Until(() => both.All(it => it.IsInMatchingState), 20);
        fixture.Game.Seconds(2);
        float Behind(int i) => FrameUpdateVariables.CenteredPosition.Z - both[i].Node.Position.Z;
        Assert.InRange(Behind(0), -8, -4);
        Assert.InRange(Behind(1), 1.5f, 2.5f);                               // right beside the rider it would be hidden, farther behind off the screen
        float Stride(int i) => both[i].Node.Find<Animator>()!.GetState().Progress;
        Assert.InRange(MathF.Abs(Stride(0) - Stride(1)) % 1, 0.2f, 0.8f);    // otherwise they look like copies

        // while the rider is in a creek, they do not hang in the air
        fixture.Ride.OnRespawnRequired(this, []);
        float[] positions = [.. both.Select(it => it.Node.Position.Z)];
        fixture.Game.Seconds(0.3f);
        Assert.All(both, (it, i) => Assert.True(it.Node.Position.Z > positions[i] + 2));
        fixture.Ride.OnRespawned(this, []);

        FrameUpdateVariables.IsSideScrolling = false;
        fixture.Game.Seconds(2);
        Assert.All(both, it => Assert.True(it.Node.Position.Z > FrameUpdateVariables.CenteredPosition.Z));
        fixture.Game.Seconds(3);
        Assert.DoesNotContain(both, IsVisible);

        Assert.False(spawner.WillSpawnOnNext);
        FrameUpdateVariables.IsSideScrolling = true;
        Assert.DoesNotContain(both, IsVisible);
        Assert.Empty(fixture.Game.Errors);
    }

    /// One companion comes from behind and passes the rider when the side view is over.
    [Fact]
    public void Companions_do_not_run_into_a_horse_that_changes_lanes()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        fixture.Gallop();
        var companion = fixture.Ride.m_ExtraGuardianSpawner!.m_ExtraGuardianRight;
        FrameUpdateVariables.IsSideScrolling = true;
        fixture.Game.Until(() => companion.IsInMatchingState, 20);
        FrameUpdateVariables.IsSideScrolling = false;
        fixture.Rider.OnNotify(fixture.Rider.SwipeDetector, SwipeDetector.eSwipeDirection.LEFT);
        Vector3 Offset() => fixture.Rider.Node.ToLocal(companion.m_CharacterAnchor.Position) - fixture.Rider.Node.ToLocal(fixture.Rider.m_CharacterAnchor.Position);
        float nearest = 9;
        fixture.Game.Until(() =>
        {
            if (MathF.Abs(Offset().Z) < 2) nearest = MathF.Min(nearest, MathF.Abs(Offset().X));
            return Offset().Z > 3;
        });
        Assert.InRange(nearest, 0.6f, 2);
    }

    [Fact]
    public void Companions_jump_over_creeks()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_CREEKS")!];
        fixture.StartRide(ride);
        AutoPlayer.AddTo(fixture.Ride);
        var spawner = fixture.Ride.m_ExtraGuardianSpawner!;
        Node[] all = [spawner.m_ExtraGuardianLeft.Node, spawner.m_ExtraGuardianRight.Node, fixture.Rider.Node];
        Node[] bodies = [spawner.m_ExtraGuardianLeft.m_CharacterAnchor, spawner.m_ExtraGuardianRight.m_CharacterAnchor, fixture.Rider.m_CharacterAnchor];
        fixture.Game.Until(() => spawner.m_ExtraGuardianRight.IsInMatchingState, 30);
        fixture.Game.Seconds(0.5f);
        Assert.True(SecondsInView(fixture.Ride.m_Camera.PerspectiveCamera) > 2, "the road ahead comes into view too late");
        float highest = 0;
        fixture.Game.Until(() =>
        {
            foreach (var horse in all)
            {
                float height = horse.Position.Y - FrameUpdateVariables.CenteredPosition.Y;
                Assert.True(height > -2, $"{horse.Name} fell by {height}");
                highest = MathF.Max(highest, height);
            }
            Assert.All(bodies, body => Assert.True(body.Up.Y > 0.85f, "a horse tipped over in the leap"));
            return !FrameUpdateVariables.IsSideScrolling;
        }, 20);
        Assert.True(highest > 1);
        Assert.Equal(5, fixture.Context.PlayerHealth);
    }

    /// With bought hearts the ride continues from there, and then it needs its lanes.
    [Fact]
    public void The_side_view_ends_when_a_horse_without_hearts_leaves_it()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_MEADOW_HOPS")!, SegmentManager.Instance.GetSegment("EASY_HEDGE_PARTY")!];
        fixture.StartRide(ride);
        AutoPlayer.AddTo(fixture.Ride);
        fixture.Game.Until(() => FrameUpdateVariables.IsSideScrolling, 30);
        fixture.Game.Until(() => Node.FindEverywhere<CameraTriggerObstacle>().Any(end =>
            end.Node.Position.Z - FrameUpdateVariables.CenteredPosition.Z is > 2 and < 10), 20);
        fixture.Context.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        fixture.Game.Until(() => FrameUpdateVariables.Speed <= 0, 20);
        Assert.False(FrameUpdateVariables.IsSideScrolling);
    }

    [Theory, InlineData(1), InlineData(5)]                                   // seeds in which the road bends to either side
    public void Departing_companions_jump_over_obstacles(int seed)
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("SIDE_MEADOW_HOPS")!, SegmentManager.Instance.GetSegment("EASY_HEDGE_PARTY")!];
        fixture.StartRide(ride);
        AutoPlayer.AddTo(fixture.Ride);
        var horse = fixture.Ride.m_ExtraGuardianSpawner!.m_ExtraGuardianLeft;
        fixture.Game.Until(() => horse.IsInMatchingState, 30);
        fixture.Game.Until(() => !FrameUpdateVariables.IsSideScrolling, 20);
        float height = 0, previousZ = horse.Node.Position.Z;
        fixture.Game.Until(() =>
        {
            float currentZ = horse.Node.Position.Z;
            foreach (var hedge in fixture.Ride.Node.Find<ObstacleGenerator>()!.ItemsInUse.Values.SelectMany(it => it).Where(it => it.Node.Name == "Hedge"))
                // however far a slow frame leaps
                if (hedge.Node.Position.Z > previousZ && hedge.Node.Position.Z <= currentZ) height = horse.CurrentHeightAboveGround;
            previousZ = currentZ;
            return height > 0;
        }, 4);
        Assert.True(height > 1, $"it ran through a hedge, {height} above the ground");
    }

    // How far the camera sees, in seconds of riding, on a 16:9 screen.
    static float SecondsInView(Camera camera)
    {
        float edge = MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2)) * 16 / 9, seconds = 0;
        while (seconds < 5)
        {
            var offset = FrameUpdateVariables.GetPointOnPath(seconds * FrameUpdateVariables.Speed, 0.1f) - camera.Node.Position;
            if (Vector3.Dot(offset, camera.Node.Right) > edge * Vector3.Dot(offset, camera.Node.Forward)) break;
            seconds += 0.1f;
        }
        return seconds;
    }
}
