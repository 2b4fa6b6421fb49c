using System.Diagnostics;
using System.Runtime;

namespace Velmora.App;

/// <summary>Prints each frame that took too long, and what the time went into.</summary>
static class FrameHitches
{
    public static IEnumerator<bool> Watch(double max)
    {
        Session.EachFrame = null;
        if (max <= 0) yield break;
        long last = Stopwatch.GetTimestamp(), waited = Frame.BackEnd.PresentTicks;
        var (paused, compiled) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
        Session.EachFrame = () =>
        {
            long now = Stopwatch.GetTimestamp();
            double took = Milliseconds(now - last);
            var (pause, code) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
            if (took > max)
            {
                var parts = Enum.GetValues<Step>().Select(step => ($"{step}", Milliseconds(Frame.StepTicks[(int)step])))
                    .Append(("present", Milliseconds(Frame.BackEnd.PresentTicks - waited)))
                    .Append(("(GC", (pause - paused).TotalMilliseconds)).Append(("(JIT", (code - compiled).TotalMilliseconds))
                    .Where(it => it.Item2 >= 2).Select(it => string.Create(CultureInfo.InvariantCulture, $"{it.Item1} {it.Item2:0}{(it.Item1[0] == '(' ? ")" : "")}"));
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                    $"hitch of {took:0} ms until {now / (double)Stopwatch.Frequency:0.000} s, frame {Time.Frame}, {Views.Status}: {string.Join(", ", parts)}{(DynamicResolution.Scale < 1 ? ", reduced resolution" : "")}"));
            }
            (last, waited, paused, compiled) = (now, Frame.BackEnd.PresentTicks, pause, code);
        };
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
