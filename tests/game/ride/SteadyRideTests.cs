using System.Reflection;
using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// A slow machine has no time for garbage collection. Once biomes are loaded and pools are full, the moving world allocates nothing.
public class SteadyRideTests(Xunit.Abstractions.ITestOutputHelper output)
{
    const int Minute = 3600, LandFrames = 4761, Load = 100_000;

    /// Counts frames that load a sky, or larger meshes than before, separately: they are rare.
    (double quiet, double average, int loads, long most) Count(Headless game, int frames)
    {
        int quiet = 0, loads = 0;
        long all = 0, max = 0;
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            var land = FrameUpdateVariables.CurrentBiomeId;
            game.Frame();
            if (FrameUpdateVariables.CurrentBiomeId != land) continue;                       // the white light hides any delay
            long taken = GC.GetAllocatedBytesForCurrentThread() - before;
            max = Math.Max(max, taken);
            if (taken == 0) quiet++;
            if (taken > Load) loads++;
            else all += taken;
        }
        output.WriteLine($"{quiet * 100.0 / frames:0.00} % of the frames take none; {all / (double)frames:0.0} bytes a frame, {loads} loads, at most {max} bytes; {GC.GetTotalMemory(true) >> 10} KB in all");
        return ((double)quiet / frames, all / (double)frames, loads, max);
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
            var (quiet, average, loads, _) = Count(fixture.Game, Minute * 2);
            if (ride < 6) continue;
            Assert.InRange(quiet, 0.98, 1);                      // each ride meets other things, some of them for the first time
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
            var (quiet, average, loads, max) = Count(game, LandFrames * 5);
            if (flight < 6) continue;
            Assert.InRange(quiet, 0.985, 1);
            Assert.InRange(average, 0, 30);
            Assert.InRange(loads, 0, 7);
            Assert.InRange(max, 0, 400_000);
        }
    }
}
