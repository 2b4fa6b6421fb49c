using Engine;

namespace Velmora.Tests.Game;

public class CompanionTests
{
    [Fact]
    public void Two_horses_come_up_run_along_and_race_away_every_second_time()
    {
        using var saddle = Saddle.In(eBiomeId.FLOWER_FIELDS, hasPayoff: false);
        saddle.Gallop();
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
        Assert.All(both, it => Assert.InRange(FrameUpdateVariables.CenteredPosition.Z - it.Node.Position.Z, -6, 6));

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
