using Engine;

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

    [Theory]
    [InlineData("TUNDRA_FOREST"), InlineData("JUNGLE")]
    public void Slopes_beside_the_road_do_not_hide_monuments(string land)
    {
        using var fixture = RideFixture.In(land, seed: 5, hasPayoff: false);
        var biome = fixture.Ride.Biome!;
        biome.m_LeftMonuments.SpawnMonument();
        fixture.Game.Seconds(0.5f);
        var monument = biome.m_LeftMonuments.m_Monuments.First(it => it.Active).Position;
        for (float x = monument.X; x < FrameUpdateVariables.PathPoints[^1].X; x += 4)                   // a low hill may hide its foot
            Assert.True(fixture.Ride.Terrain.GetHeight(monument with { X = x }) < monument.Y + 7, $"hidden by the ground at {x}");
    }

    [Fact]
    public void No_monument_stands_on_a_road_that_bends_toward_the_edge_of_the_terrain()
    {
        using var fixture = RideFixture.In(eBiomeId.FLOWER_FIELDS, seed: 5, hasPayoff: false);
        var biome = fixture.Ride.Biome!;
        foreach (var it in biome.m_LeftMonuments.m_Monuments) it.Active = false;
        var road = FrameUpdateVariables.PathPoints[^1];
        fixture.Ride.Terrain.LeftSpawnPoint!.Position = road with { X = road.X - 15 };
        biome.m_LeftMonuments.SpawnMonument();
        Assert.InRange(road.X - biome.m_LeftMonuments.m_Monuments.First(it => it.Active).Position.X, 50, 100);
    }

    /// Otherwise it would hide them wherever the road lies low.
    [Fact]
    public void The_haze_in_front_of_distant_hills_follows_the_road_down()
    {
        using var fixture = RideFixture.In(eBiomeId.DESERT, seed: 5, hasPayoff: false);
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.DESERT], false, false, false, false);
        ride.LoopingSegments = [SegmentManager.Instance.GetSegment("HILL_LONG_SLIDE")!];
        fixture.StartRide(ride);
        AutoPlayer.AddTo(fixture.Ride);
        fixture.Game.Until(() => FrameUpdateVariables.CenteredWorldElevation < -20, 40);
        fixture.Game.Seconds(0.1f);
        var hills = fixture.Ride.Biome!.Node.FindChild("Horizon")!.Get<MeshRenderer>()!.SharedMaterial!;
        Assert.Equal(FrameUpdateVariables.CenteredWorldElevation, hills.GetFloat("_FogHeight"), 2f);
    }
}
