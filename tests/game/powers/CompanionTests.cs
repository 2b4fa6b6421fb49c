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
        Assert.InRange(Behind(0), -7, -3);
        Assert.InRange(Behind(1), 2, 4.4f);                                // nearer to the eye: beside the rider it would hide it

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
}
