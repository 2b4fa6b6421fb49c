using System.Diagnostics;

namespace Velmora.App;

/// <summary>Measures frames and prints one line of JSON.</summary>
static class Profiler
{
    const int WarmUp = 120;
    static double start, ready;

    public static IEnumerator<bool> Run(string what, string? view)
    {
        bool isLoad = what == "load";      // a scene of its own, without the game
        if (isLoad) Scenes.LoadNow("Load");
        yield return true;
        start = SinceStart;
        while (!Views.IsUsable && SinceStart < 60_000) yield return true;
        ready = SinceStart;
        if (!isLoad)
            for (var steps = Views.Go(view ?? "GAME_SCENE"); steps.MoveNext();) yield return true;
        for (var work = Measure("velmora", isLoad ? 10 : double.Parse(what, CultureInfo.InvariantCulture)); work.MoveNext();) yield return true;
        Host.Quit();
    }

    /// <summary>Fixed steps run as fast as possible and always render the same frames. In real time, the frame rate stays limited.</summary>
    public static IEnumerator<bool> Measure(string name, double seconds)
    {
        int rate = Time.TargetFrameRate, every = RenderPipeline.FrameInterval;
        RenderPipeline.FrameInterval = 1;
        if (Time.IsFixed) Time.TargetFrameRate = 1000;
        for (int i = 0; i < WarmUp; i++) yield return true;

        var times = new List<double>(100_000);
        var process = Process.GetCurrentProcess();
        var cpu = MainThreadTime(process);
        var all = process.TotalProcessorTime;
        long bytes = GC.GetTotalAllocatedBytes(true), began = Stopwatch.GetTimestamp(), last = began, work = Frame.BusyTicks, waited = Frame.BackEnd.PresentTicks;
        double since = Time.WallClock;
        double slowest = double.MaxValue;
        for (long second = began, frames = 0; Time.WallClock - since < seconds;)
        {
            yield return true;
            long now = Stopwatch.GetTimestamp();
            times.Add((now - last) * 1000.0 / Stopwatch.Frequency);
            last = now;
            frames++;
            if (now - second < Stopwatch.Frequency) continue;
            slowest = Math.Min(slowest, frames / ((now - second) / (double)Stopwatch.Frequency));
            (second, frames) = (now, 0);
        }
        double took = Stopwatch.GetElapsedTime(began).TotalSeconds;
        double allocated = (double)(GC.GetTotalAllocatedBytes(true) - bytes) / times.Count;
        double main = (Frame.BusyTicks - work) * 1000.0 / Stopwatch.Frequency / times.Count;
        double waiting = (double)(Frame.BackEnd.PresentTicks - waited) / Stopwatch.Frequency / took;
        double busy = (MainThreadTime(process) - cpu).TotalMilliseconds / times.Count;
        double total = (process.TotalProcessorTime - all).TotalMilliseconds / times.Count;
        times.Sort();
        PrintJson(
            ("name", name), ("device_class", $"{TieredOptimizationHelper.GetDeviceClass()}"), ("render_scale", DynamicResolution.Scale),
            ("frames", times.Count), ("fps", times.Count / took), ("slowest_second", Math.Min(slowest, times.Count)),
            ("p10_ms", times[times.Count / 10]), ("median_ms", times[times.Count / 2]), ("p99_ms", times[times.Count * 99 / 100]),
            ("main_ms", main), ("main_cpu_ms", busy), ("cpu_ms", total), ("waiting", waiting), ("alloc_bytes_per_frame", allocated),
            ("peak_mb", process.PeakWorkingSet64 >> 20), ("now_mb", process.WorkingSet64 >> 20), ("managed_mb", GC.GetTotalMemory(false) >> 20),
            ("draw_calls", Gpu.LastDrawCalls), ("triangles", Gpu.LastTriangles), ("start_ms", start), ("ready_ms", ready));
        (Time.TargetFrameRate, RenderPipeline.FrameInterval) = (rate, every);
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
