using System.Diagnostics;
using System.Runtime;

namespace Velmora.App;

/// <summary>Prints each frame in which the picture stood still, and what the time went into.</summary>
static class Halts
{
    public static IEnumerator<bool> Watch(double most)
    {
        Session.EachFrame = null;
        if (most <= 0) yield break;
        long last = Stopwatch.GetTimestamp(), waited = Frame.BackEnd.Waited;
        var (paused, compiled) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
        Session.EachFrame = () =>
        {
            long now = Stopwatch.GetTimestamp();
            double took = Milliseconds(now - last);
            var (pause, code) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
            if (took > most)
            {
                var parts = Enum.GetValues<Step>().Select(step => ($"{step}", Milliseconds(Frame.Took[(int)step])))
                    .Append(("showing", Milliseconds(Frame.BackEnd.Waited - waited)))
                    .Append(("(garbage", (pause - paused).TotalMilliseconds)).Append(("(new code", (code - compiled).TotalMilliseconds))
                    .Where(it => it.Item2 >= 2).Select(it => string.Create(CultureInfo.InvariantCulture, $"{it.Item1} {it.Item2:0}{(it.Item1[0] == '(' ? ")" : "")}"));
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                    $"halt {took:0} ms until {now / (double)Stopwatch.Frequency:0.000}, frame {Time.Frame}, {Views.Now}: {string.Join(", ", parts)}{(Sharpness.Scale < 1 ? ", coarse" : "")}"));
            }
            (last, waited, paused, compiled) = (now, Frame.BackEnd.Waited, pause, code);
        };
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;
}
