namespace Velmora.Tests.Game.World;

public class MonumentTests
{
    /// Over hills and leaps, where the terrain sinks and rises beneath them.
    [Fact]
    public void Monuments_stand_on_the_ground_and_stay_until_they_are_passed()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, seed: 5, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HILL_LONG_SLIDE")!, SegmentManager.Instance.GetSegment("HILL_BIG_LEAP")!];
        fixture.StartRide(ride);
        AutoPlayer.AddTo(fixture.Ride);
        var biome = fixture.Ride.Biome!;
        var monuments = biome.m_LeftMonuments.m_Monuments.Concat(biome.m_RightMonuments.m_Monuments).ToArray();
        float[] depths = new float[monuments.Length];
        int count = 0;
        for (int half = 0; half < 240; half++)
        {
            if (half % 40 == 0) biome.ForceSideMonument();                 // few would come by chance
            fixture.Game.Seconds(0.5f);
            float here = FrameUpdateVariables.CenteredPosition.Z;
            for (int i = 0; i < monuments.Length; i++)
            {
                var position = monuments[i].Position;
                if (!monuments[i].Active || position.Z < here) continue;
                Assert.Equal(fixture.Ride.Terrain.GetHeight(position), position.Y, 0.5f);
                if (depths[i] == position.Z) continue;
                Assert.True(depths[i] < here, $"monument {i} left its place {depths[i] - here:0} units ahead");
                depths[i] = position.Z;
                count++;
            }
        }
        Assert.True(count >= 3, $"only {count} came");
    }
}
