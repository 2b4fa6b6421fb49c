using System.Reflection;
using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// A machine without spare time cannot stop for its memory either: once lands are loaded and pools are full, the moving world takes none.
public class SteadyRideTests(Xunit.Abstractions.ITestOutputHelper output)
{
    const int Minute = 3600, LandFrames = 4761, Load = 100_000;

    /// Frames that load a sky, or shapes larger than any before, stand apart: that happens only so often.
    (double quiet, double average, int loads, long most) Count(Headless game, int frames)
    {
        int quiet = 0, loads = 0;
        long all = 0, most = 0;
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            var land = FrameUpdateVariables.CurrentBiomeId;
            game.Frame();
            if (FrameUpdateVariables.CurrentBiomeId != land) continue;                       // behind the white light there is time
            long taken = GC.GetAllocatedBytesForCurrentThread() - before;
            most = Math.Max(most, taken);
            if (taken == 0) quiet++;
            if (taken > Load) loads++;
            else all += taken;
        }
        output.WriteLine($"{quiet * 100.0 / frames:0.00} % of the frames take none; {all / (double)frames:0.0} bytes a frame, {loads} loads, at most {most} bytes; {GC.GetTotalMemory(true) >> 10} KB in all");
        return ((double)quiet / frames, all / (double)frames, loads, most);
    }

    [Fact]
    public void A_ride_lives_on_what_the_rides_before_it_took()
    {
        using var saddle = Saddle.In(eBiomeId.EVERBLOOM_WOODS, seed: 3, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile($$"""{"DistanceToCoverPerBiome_{{eBiomeId.EVERBLOOM_WOODS.Value}}": 100000}""");
        for (int ride = 1; ride <= 6; ride++)
        {
            saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.EVERBLOOM_WOODS], false, false, false, false));
            Jockey.Mount(saddle.Ride);
            saddle.Game.Seconds(20);
            var (quiet, average, loads, _) = Count(saddle.Game, Minute * 2);
            if (ride < 6) continue;
            Assert.InRange(quiet, 0.98, 1);                      // each ride meets other things: some are new to it
            Assert.InRange(average, 0, 60);
            Assert.InRange(loads, 0, 2);
        }
    }

    /// Through all five lands at full speed, with their weathers and hours.
    [Fact]
    public void A_flight_lives_on_what_the_flights_before_it_took()
    {
        using var game =
            Headless.Start(options => options.Stage =
                [.. StageModule.Of(Assembly.Load("Velmora.Stage")).OrderBy(part => part.GetType().Name != "WorldFlight")]);
        for (int flight = 1; flight <= 6; flight++)
        {
            var (quiet, average, loads, most) = Count(game, LandFrames * 5);
            if (flight < 6) continue;
            Assert.InRange(quiet, 0.985, 1);
            Assert.InRange(average, 0, 30);
            Assert.InRange(loads, 0, 7);
            Assert.InRange(most, 0, 400_000);
        }
    }
}
