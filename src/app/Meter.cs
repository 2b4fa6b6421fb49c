using System.Diagnostics;
using System.Globalization;
using Engine;

namespace Velmora.App;

/// <summary>Counts frames and prints one line of figures.</summary>
static class Meter
{
    const int WarmUp = 120;

    public static IEnumerator<bool> Run(string what, string? view)
    {
        bool isLoad = what == "load";      // stands alone, without the game
        if (isLoad) Scenes.LoadNow("Load");
        yield return true;
        double start = SinceStart;
        while (!Views.IsUsable && SinceStart < 60_000) yield return true;
        double ready = SinceStart;
        if (!isLoad)
            for (var way = Views.Go(view ?? "GAME_SCENE"); way.MoveNext();) yield return true;
        double seconds = isLoad ? 10 : double.Parse(what, CultureInfo.InvariantCulture);
        for (int i = 0; i < WarmUp; i++) yield return true;

        var times = new List<double>(100_000);
        var process = Process.GetCurrentProcess();
        var cpu = OfMainThread(process);
        var all = process.TotalProcessorTime;
        long bytes = GC.GetTotalAllocatedBytes(true), began = Stopwatch.GetTimestamp(), last = began, work = Frame.Worked;
        while (Stopwatch.GetElapsedTime(began).TotalSeconds < seconds)
        {
            yield return true;
            long now = Stopwatch.GetTimestamp();
            times.Add((now - last) * 1000.0 / Stopwatch.Frequency);
            last = now;
        }
        double took = Stopwatch.GetElapsedTime(began).TotalSeconds;
        double allocated = (double)(GC.GetTotalAllocatedBytes(true) - bytes) / times.Count;
        double main = (Frame.Worked - work) * 1000.0 / Stopwatch.Frequency / times.Count;
        double busy = (OfMainThread(process) - cpu).TotalMilliseconds / times.Count;
        double total = (process.TotalProcessorTime - all).TotalMilliseconds / times.Count;
        times.Sort();
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $$"""{"name":"velmora","frames":{{times.Count}},"fps":{{times.Count / took:F1}},"median_ms":{{times[times.Count / 2]:F2}},"p99_ms":{{times[times.Count * 99 / 100]:F2}},"main_ms":{{main:F2}},"main_cpu_ms":{{busy:F2}},"cpu_ms":{{total:F2}},"alloc_bytes_per_frame":{{allocated:F0}},"peak_mb":{{process.PeakWorkingSet64 / 1048576.0:F0}},"managed_mb":{{GC.GetTotalMemory(false) / 1048576.0:F0}},"draws":{{Gpu.DrawsBefore}},"triangles":{{Gpu.TrianglesBefore}},"start_ms":{{start:F0}},"ready_ms":{{ready:F0}}}"""));
        Host.Quit();
    }

    static double SinceStart => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

    // Unlike the clock, this leaves out what other programs took.
    static TimeSpan OfMainThread(Process process)
    {
        process.Refresh();
        foreach (ProcessThread thread in process.Threads)
            if (thread.Id == process.Id && (OperatingSystem.IsLinux() || OperatingSystem.IsWindows())) return thread.TotalProcessorTime;
        return process.TotalProcessorTime;
    }
}
