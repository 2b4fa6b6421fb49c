using System.Reflection;
using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// A slow machine has no time for garbage collection. Once biomes are loaded and pools are full, the moving world allocates nothing.
public class RideAllocationTests(Xunit.Abstractions.ITestOutputHelper output)
{
    const int FramesPerMinute = 3600, BiomeFrames = 4761, LoadThreshold = 100_000;

    /// Counts frames that load a sky, or larger meshes than before, separately: they are rare.
    (double allocationFree, double average, int loads, long peak) MeasureAllocations(Headless game, int frames)
    {
        int allocationFree = 0, loads = 0;
        long total = 0, max = 0;
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            var biomeId = FrameUpdateVariables.CurrentBiomeId;
            game.Frame();
            if (FrameUpdateVariables.CurrentBiomeId != biomeId) continue;                    // the white light hides any delay
            long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            max = Math.Max(max, allocated);
            if (allocated == 0) allocationFree++;
            if (allocated > LoadThreshold) loads++;
            else total += allocated;
        }
        output.WriteLine($"{allocationFree * 100.0 / frames:0.00} % of the frames take none; {total / (double)frames:0.0} bytes a frame, {loads} loads, at most {max} bytes; {GC.GetTotalMemory(true) >> 10} KB in all");
        return ((double)allocationFree / frames, total / (double)frames, loads, max);
    }

    [Fact]
    public void A_ride_reuses_the_memory_of_earlier_rides()
    {
        using var fixture = RideFixture.In(eBiomeId.EVERBLOOM_WOODS, seed: 3, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile($$"""{"DistanceToCoverPerBiome_{{eBiomeId.EVERBLOOM_WOODS.Value}}": 100000}""");
        for (int ride = 1; ride <= 6; ride++)
        {
            fixture.StartRide(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.EVERBLOOM_WOODS], false, false, false, false));
            AutoPlayer.AddTo(fixture.Ride);
            fixture.Game.Seconds(20);
            var (allocationFree, average, loads, _) = MeasureAllocations(fixture.Game, FramesPerMinute * 2);
            if (ride < 6) continue;
            Assert.InRange(allocationFree, 0.98, 1);             // each ride meets other things, some of them for the first time
            Assert.InRange(average, 0, 60);
            Assert.InRange(loads, 0, 2);
        }
    }

    /// Through all five biomes at full speed, with their weathers and hours.
    [Fact]
    public void A_flight_reuses_the_memory_of_earlier_flights()
    {
        using var game =
            Headless.Start(options => options.Stage =
                [.. StageModule.Of(Assembly.Load("Velmora.Stage")).OrderBy(part => part.GetType().Name != "WorldFlight")]);
        for (int flight = 1; flight <= 6; flight++)
        {
            var (allocationFree, average, loads, max) = MeasureAllocations(game, BiomeFrames * 5);
            if (flight < 6) continue;
            Assert.InRange(allocationFree, 0.985, 1);
            Assert.InRange(average, 0, 30);
            Assert.InRange(loads, 0, 7);
            Assert.InRange(max, 0, 400_000);
        }
    }
}
