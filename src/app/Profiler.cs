using System.Diagnostics;

namespace Velmora.App;

/// <summary>Measures frames and prints one line of JSON.</summary>
static class Profiler
{
    const int WarmupFrames = 120;
    static double startMs, readyMs;

    public static IEnumerator<bool> Run(string secondsOrLoad, string? view)
    {
        bool isStressTest = secondsOrLoad == "load";  // a scene of its own, without the game
        if (isStressTest) Scenes.LoadNow("Load");
        yield return true;
        startMs = SinceStart;
        while (!Views.IsUsable && SinceStart < 60_000) yield return true;
        readyMs = SinceStart;
        if (!isStressTest)
            for (var steps = Views.Go(view ?? "GAME_SCENE"); steps.MoveNext();) yield return true;
        for (var work = Measure("velmora", isStressTest ? 10 : double.Parse(secondsOrLoad, CultureInfo.InvariantCulture)); work.MoveNext();) yield return true;
        Host.Quit();
    }

    /// <summary>Fixed steps run as fast as possible and always render the same frames. In real time, the frame rate stays limited.</summary>
    public static IEnumerator<bool> Measure(string name, double seconds)
    {
        int rate = Time.TargetFrameRate, frameInterval = RenderPipeline.FrameInterval;
        RenderPipeline.FrameInterval = 1;
        if (Time.IsFixed) Time.TargetFrameRate = 1000;
        for (int i = 0; i < WarmupFrames; i++) yield return true;

        var times = new List<double>(100_000);
        var process = Process.GetCurrentProcess();
        var mainCpuBefore = MainThreadTime(process);
        var cpuBefore = process.TotalProcessorTime;
        long allocatedBefore = GC.GetTotalAllocatedBytes(true), startTicks = Stopwatch.GetTimestamp(), lastTicks = startTicks, busyBefore = Frame.BusyTicks,
            presentBefore = Frame.BackEnd.PresentTicks;
        double startTime = Time.WallClock;
        double lowestRate = double.MaxValue;
        for (long secondStart = startTicks, frames = 0; Time.WallClock - startTime < seconds;)
        {
            yield return true;
            long now = Stopwatch.GetTimestamp();
            times.Add((now - lastTicks) * 1000.0 / Stopwatch.Frequency);
            lastTicks = now;
            frames++;
            if (now - secondStart < Stopwatch.Frequency) continue;
            lowestRate = Math.Min(lowestRate, frames / ((now - secondStart) / (double)Stopwatch.Frequency));
            (secondStart, frames) = (now, 0);
        }
        double elapsed = Stopwatch.GetElapsedTime(startTicks).TotalSeconds;
        double allocated = (double)(GC.GetTotalAllocatedBytes(true) - allocatedBefore) / times.Count;
        double mainTime = (Frame.BusyTicks - busyBefore) * 1000.0 / Stopwatch.Frequency / times.Count;
        double waiting = (double)(Frame.BackEnd.PresentTicks - presentBefore) / Stopwatch.Frequency / elapsed;
        double mainCpuTime = (MainThreadTime(process) - mainCpuBefore).TotalMilliseconds / times.Count;
        double cpuTime = (process.TotalProcessorTime - cpuBefore).TotalMilliseconds / times.Count;
        times.Sort();
        PrintJson(
            ("name", name), ("device_class", $"{TieredOptimizationHelper.GetDeviceClass()}"), ("render_scale", DynamicResolution.Scale),
            ("frames", times.Count), ("fps", times.Count / elapsed), ("slowest_second", Math.Min(lowestRate, times.Count)),
            ("p10_ms", times[times.Count / 10]), ("median_ms", times[times.Count / 2]), ("p99_ms", times[times.Count * 99 / 100]),
            ("main_ms", mainTime), ("main_cpu_ms", mainCpuTime), ("cpu_ms", cpuTime), ("waiting", waiting), ("alloc_bytes_per_frame", allocated),
            ("peak_mb", process.PeakWorkingSet64 >> 20), ("now_mb", process.WorkingSet64 >> 20), ("managed_mb", GC.GetTotalMemory(false) >> 20),
            ("draw_calls", Gpu.LastDrawCalls), ("triangles", Gpu.LastTriangles), ("start_ms", startMs), ("ready_ms", readyMs));
        (Time.TargetFrameRate, RenderPipeline.FrameInterval) = (rate, frameInterval);
    }

    static void PrintJson(params (string name, object value)[] figures) => Console.WriteLine("{" + string.Join(",", figures.Select(it =>
        $"\"{it.name}\":{(it.value is string text ? $"\"{text}\"" : string.Create(CultureInfo.InvariantCulture, $"{it.value:0.##}"))}")) + "}");

    static double SinceStart => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

    // Unlike wall time, this excludes time taken by other processes.
    static TimeSpan MainThreadTime(Process process)
    {
        process.Refresh();
        foreach (ProcessThread thread in process.Threads)
            if (thread.Id == process.Id && (OperatingSystem.IsLinux() || OperatingSystem.IsWindows())) return thread.TotalProcessorTime;
        return process.TotalProcessorTime;
    }
}
