using System.Diagnostics;
using System.Runtime;

namespace Velmora.App;

/// <summary>Prints each frame that took too long, and what the time went into.</summary>
static class FrameHitches
{
    public static IEnumerator<bool> Watch(double max)
    {
        Session.OnFrameEnd = null;
        if (max <= 0) yield break;
        long lastTime = Stopwatch.GetTimestamp(), lastPresentTicks = Frame.BackEnd.PresentTicks;
        var (lastPause, lastJitTime) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
        Session.OnFrameEnd = () =>
        {
            long now = Stopwatch.GetTimestamp();
            double duration = Milliseconds(now - lastTime);
            var (pause, jitTime) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
            if (duration > max)
            {
                var parts = Enum.GetValues<Step>().Select(step => ($"{step}", Milliseconds(Frame.StepTicks[(int)step])))
                    .Append(("present", Milliseconds(Frame.BackEnd.PresentTicks - lastPresentTicks)))
                    .Append(("(GC", (pause - lastPause).TotalMilliseconds)).Append(("(JIT", (jitTime - lastJitTime).TotalMilliseconds))
                    .Where(it => it.Item2 >= 2).Select(it => string.Create(CultureInfo.InvariantCulture, $"{it.Item1} {it.Item2:0}{(it.Item1[0] == '(' ? ")" : "")}"));
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                    $"hitch of {duration:0} ms until {now / (double)Stopwatch.Frequency:0.000} s, frame {Time.Frame}, {Views.Status}: {string.Join(", ", parts)}{(DynamicResolution.Scale < 1 ? ", reduced resolution" : "")}"));
            }
            (lastTime, lastPresentTicks, lastPause, lastJitTime) = (now, Frame.BackEnd.PresentTicks, pause, jitTime);
        };
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
