using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// A machine without spare time cannot stop for its memory either.
public class SteadyRideTests(Xunit.Abstractions.ITestOutputHelper output)
{
    [Fact]
    public void A_ride_on_its_way_takes_no_new_memory_in_most_frames()
    {
        using var saddle = Saddle.In(eBiomeId.EVERBLOOM_WOODS, seed: 3, hasPayoff: false);
        ConfigurationManager.Instance.UpdateCustomFile($$"""{"DistanceToCoverPerBiome_{{eBiomeId.EVERBLOOM_WOODS.Value}}": 100000}""");
        saddle.Reset(RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.EVERBLOOM_WOODS], false, false, false, false));
        Jockey.Mount(saddle.Ride);
        saddle.Game.Seconds(60);
        const int frames = 3600;
        int quiet = 0;
        long all = 0, most = 0;
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            saddle.Game.Frame();
            long taken = GC.GetAllocatedBytesForCurrentThread() - before;
            all += taken;
            most = Math.Max(most, taken);
            if (taken == 0) quiet++;
        }
        output.WriteLine($"{all / frames} bytes a frame, at most {most}; {quiet * 100 / frames} % of the frames take none");
        Assert.InRange(quiet, frames * 65 / 100, frames);   // a petal, its sound and its place on the counter take a little
        Assert.InRange(all / frames, 0, 550);
        Assert.InRange(most, 0, 300_000);                    // a weather's pictures or a trophy's do not come in one piece
    }
}
