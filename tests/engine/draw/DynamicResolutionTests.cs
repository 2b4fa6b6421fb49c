using System.Diagnostics;

namespace Velmora.Tests.Engine;

/// Lowers the resolution while frames take too long, and raises it again when there is time.
public class DynamicResolutionTests
{
    static int RunFrames(double frameTime, Func<bool> until, double latency = 0)
    {
        int frames = 0;
        for (; frames < 20000 && !until(); frames++) DynamicResolution.RecordFrame(frameTime, 16, latency);
        return frames;
    }

    [Fact]
    public void Follows_the_frame_time()
    {
        using var game = Headless.Start();
        Assert.InRange(RunFrames(20, () => DynamicResolution.Scale < 1), 1, 30);  // every frame is late, so it is no mere hitch
        RunFrames(5, () => DynamicResolution.Scale >= 1);
        RunFrames(12, () => false);
        Assert.Equal(1, DynamicResolution.Scale);
        Assert.InRange(RunFrames(30, () => DynamicResolution.Scale < 0.75f), 1, 60);  // so late that it drops several steps at once
        RunFrames(20, () => false);
        Assert.Equal(0.6f, DynamicResolution.Scale);             // never below this
        int first = RunFrames(5, () => DynamicResolution.Scale > 0.65f);
        RunFrames(20, () => DynamicResolution.Scale < 0.65f);
        Assert.True(RunFrames(5, () => DynamicResolution.Scale > 0.65f) > first * 1.5f, "the next rise did not wait longer after one that failed");
        RunFrames(5, () => DynamicResolution.Scale >= 1);
        Assert.Equal(1, DynamicResolution.Scale);
        Assert.InRange(RunFrames(200, () => DynamicResolution.Scale < 1), 31, 60);  // loading never takes this long
    }

    [Fact]
    public void A_slow_GPU_loses_MSAA_before_resolution()
    {
        using var game = Headless.Start();
        Host.MsaaSamples = 4;
        Assert.InRange(RunFrames(20, () => Host.MsaaSamples == 0), 1, 30);
        Assert.Equal(1, DynamicResolution.Scale);
        for (int i = 0; i < 1000; i++) DynamicResolution.RecordFrame(Host.MsaaSamples > 0 ? 18 : 12, 16);
        Assert.Equal(0, Host.MsaaSamples);                       // there is no time for MSAA
        Assert.InRange(RunFrames(5, () => Host.MsaaSamples == 4), 1, 600);
    }

    // A GPU clocks down under light load, so its frame times do not show what it could do.
    [Fact]
    public void A_GPU_that_clocks_down_under_light_load_recovers_everything()
    {
        using var game = Headless.Start();
        Host.MsaaSamples = 4;
        RunFrames(24, () => DynamicResolution.Scale < 0.9f);
        Assert.InRange(RunFrames(13, () => DynamicResolution.Scale >= 1 && Host.MsaaSamples == 4), 1, 1200);
    }

    [Theory]
    [InlineData(8, 12, 4, 2)]                                    // was late for a second only
    [InlineData(11, 15.5, 4, 2)]                                 // likewise; only just in time with MSAA, like GPUs that clock down under light load
    [InlineData(6, 18, 0, 6)]                                    // MSAA triples the frame time
    [InlineData(13, 18, 0, 3)]
    public void MSAA_does_not_keep_toggling(double withoutMsaa, double withMsaa, int expectedSamples, int maxChanges)
    {
        using var game = Headless.Start();
        Host.MsaaSamples = 4;
        RunFrames(24, () => Host.MsaaSamples == 0);
        int changes = 1;
        for (int i = 0; i < 20000; i++)
        {
            int before = Host.MsaaSamples;
            DynamicResolution.RecordFrame(before > 0 ? withMsaa : withoutMsaa, 16);
            if (Host.MsaaSamples != before) changes++;
        }
        Assert.Equal(expectedSamples, Host.MsaaSamples);
        Assert.InRange(changes, 1, maxChanges);
    }

    // Every other hill leaves time for MSAA.
    [Fact]
    public void MSAA_does_not_toggle_with_every_change_of_load()
    {
        using var game = Headless.Start();
        Host.MsaaSamples = 4;
        int changes = 0;
        for (int i = 0; i < 20000; i++)
        {
            int before = Host.MsaaSamples;
            DynamicResolution.RecordFrame((before > 0 ? 1.5 : 1) * (i / 1200 % 2 == 0 ? 6 : 12), 16);
            if (Host.MsaaSamples != before) changes++;
        }
        Assert.InRange(changes, 1, 8);
    }

    // New code is slow for a second, and so is a heavy scene. The time is not spent waiting for pixels then.
    [Fact]
    public void Keeps_the_resolution_when_the_CPU_is_the_bottleneck()
    {
        using var game = Headless.Start();
        for (int i = 0; i < 300; i++) DynamicResolution.RecordFrame(24, 16, latency: 26, cpuTime: 23.5);
        Assert.Equal(1, DynamicResolution.Scale);
    }

    // A renderer with more threads than cores makes the game wait even while it submits its draw calls. That is not the game's own time.
    [Fact]
    public void CPU_time_excludes_waiting()
    {
        double cpuStart = ThreadCpuTime.Now;
        Thread.Sleep(50);
        Assert.InRange(ThreadCpuTime.Now - cpuStart, 0, 0.02);
        long startTime = Stopwatch.GetTimestamp();
        while (ThreadCpuTime.Now - cpuStart < 0.03) Assert.True(Stopwatch.GetElapsedTime(startTime).TotalSeconds < 20);
    }

    // Most of the frame time is the game's own, so more pixels cost less than proportionally.
    [Fact]
    public void Recovers_full_resolution_when_the_CPU_takes_most_of_the_frame()
    {
        using var game = Headless.Start();
        RunFrames(20, () => DynamicResolution.Scale < 0.65f);
        for (int i = 0; i < 1000; i++) DynamicResolution.RecordFrame(10, 16, latency: 18, cpuTime: 8);
        Assert.Equal(1, DynamicResolution.Scale);
    }

    // 60 frames per second are possible while the width is at most four fifths.
    [Fact]
    public void Finds_the_scale_that_fits_and_stays_there()
    {
        using var game = Headless.Start();
        int changes = 0;
        for (int i = 0; i < 20000; i++)
        {
            float before = DynamicResolution.Scale;
            DynamicResolution.RecordFrame(before > 0.85f ? 18 : 8, 16);
            if (i > 2000 && DynamicResolution.Scale != before) changes++;
        }
        Assert.InRange(DynamicResolution.Scale, 0.75f, 0.95f);
        Assert.InRange(changes, 0, 12);                          // two per attempt, in five minutes
    }

    [Fact]
    public void Does_not_try_what_cannot_fit()
    {
        using var game = Headless.Start();
        RunFrames(20, () => DynamicResolution.Scale < 0.65f);
        RunFrames(5, () => false, latency: 28);                  // of the 32 ms that each frame has while two are in flight
        Assert.Equal(0.6f, DynamicResolution.Scale);
    }

    [Theory]
    [InlineData(15, true)]                                       // two late frames per window, again and again
    [InlineData(120, false)]                                     // one every two seconds has nothing to do with pixels
    public void Reacts_to_recurring_late_frames(int interval, bool isLowered)
    {
        using var game = Headless.Start();
        for (int i = 1; i <= 600; i++) DynamicResolution.RecordFrame(i % interval == 0 ? 22 : 11, 16);
        Assert.Equal(isLowered, DynamicResolution.Scale < 1);
    }

    // Other programs need a core now and then. That must not keep the resolution low forever if there is time for more.
    [Fact]
    public void Recovers_full_resolution_despite_regular_hitches()
    {
        using var game = Headless.Start();
        RunFrames(30, () => DynamicResolution.Scale < 0.65f);
        for (int i = 0; i < 3000; i++) DynamicResolution.RecordFrame(i % 8 == 0 ? 15 : 9, 16, latency: i % 8 == 0 ? 24 : 12, cpuTime: 7);
        Assert.Equal(1, DynamicResolution.Scale);
    }
}
