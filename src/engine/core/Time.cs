using System.Diagnostics;

namespace Engine;

public static class Time
{
    const float Longest = 0.1f;                                                           // a hiccup must not let horses jump through things

    static long started, last;
    static double step;                                                                   // fixed seconds a frame, 0 = as long as it takes
    static DateTime firstUtc;
    static TimeSpan fixedZone;
    static readonly List<(Component owner, float scale)> slowed = [];

    static Time()
    {
        Begin(0, null);
        Statics.OnReset(() => Begin(0, null));
    }

    public static float Delta { get; private set; }
    public static float RealDelta { get; private set; }
    internal static float Pace { get; set; }                                              // of whoever watches, whatever the game makes of its time
    public static float Now => (float)Clock;                                              // scaled seconds since start
    public static double WallClock => step > 0 ? RealClock : Stopwatch.GetElapsedTime(started).TotalSeconds;   // since start, never still
    public static int Frame { get; private set; }
    public static int TargetFrameRate { get; set; }                                       // 60: some movements count frames

    public static DateTime Utc => step > 0 ? firstUtc.AddSeconds(RealClock) : DateTime.UtcNow;
    public static DateTime Local => step > 0 ? DateTime.SpecifyKind(Utc + fixedZone, DateTimeKind.Local) : DateTime.Now;
    /// <summary>How far the clocks here are ahead of Greenwich.</summary>
    public static TimeSpan Zone => step > 0 ? fixedZone : TimeZoneInfo.Local.GetUtcOffset(DateTime.UtcNow);

    internal static double Clock { get; private set; }                                    // sums of what the frames took
    internal static double RealClock { get; private set; }
    internal static bool IsFixed => step > 0;

    /// <summary>How fast the game's time runs: as slowly as anybody wants who is still there.</summary>
    public static float Scale
    {
        get
        {
            float scale = 1;
            foreach (var it in slowed)
                if (it.owner.Exists) scale = MathF.Min(scale, it.scale);
            return scale;
        }
    }

    /// <summary>Until its owner lets it run again, with 1, or is gone. What others want still counts.</summary>
    public static void Slow(Component owner, float scale)
    {
        slowed.RemoveAll(it => it.owner == owner || !it.owner.Exists);
        if (scale < 1) slowed.Add((owner, scale));
    }

    /// <summary>The game says so: what is [Pausable] stands still. Time runs on, for the pages that lie over it.</summary>
    public static bool IsPaused { get; set; }

    /// <summary>Whoever has slowed it down.</summary>
    public static void RunOn() => slowed.Clear();

    internal static void Begin(double fixedStep, DateTime? utc)
    {
        step = fixedStep;
        (firstUtc, fixedZone) = (utc ?? DateTime.UtcNow, default);
        started = last = Stopwatch.GetTimestamp();
        Delta = RealDelta = 0;
        Pace = 1;
        slowed.Clear();
        IsPaused = false;
        Clock = RealClock = 0;
        Frame = 0;
        TargetFrameRate = 60;
    }

    internal static void SetUtc(DateTime utc) => firstUtc = utc.AddSeconds(-RealClock);
    internal static void SetZone(TimeSpan zone) => fixedZone = zone;

    internal static void Advance()
    {
        long now = Stopwatch.GetTimestamp();
        RealDelta = step > 0 ? (float)step : Math.Clamp((float)Stopwatch.GetElapsedTime(last, now).TotalSeconds, 0, Longest);
        last = now;
        Delta = RealDelta * Scale * Pace;
        RealClock += step > 0 ? step : RealDelta;
        Clock += step > 0 ? step * Scale * Pace : Delta;
        Frame++;
    }

    /// <summary>After standing still: the pause does not count as a frame.</summary>
    internal static void Resume() => last = Stopwatch.GetTimestamp();
}
