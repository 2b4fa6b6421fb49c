using System.Diagnostics;

namespace Engine;

public static class Time
{
    const float MaxDelta = 0.1f;                                                          // after a hitch, horses must not jump through things

    static long startTimestamp, lastTimestamp;
    static double fixedDelta;                                                             // fixed seconds per frame, 0 = real time
    static DateTime firstUtc;
    static TimeSpan fixedUtcOffset;
    static readonly List<(Component owner, float scale)> slowed = [];

    static Time()
    {
        Begin(0, null);
        Statics.OnReset(() => Begin(0, null));
    }

    public static float Delta { get; private set; }
    public static float RealDelta { get; private set; }
    internal static float PlaybackSpeed { get; set; }                                     // set on the command line, independent of the game's own Scale
    public static float Now => (float)Clock;                                              // scaled seconds since start
    // seconds since start; in real time, also runs while frames are halted
    public static double WallClock => fixedDelta > 0 ? RealClock : Stopwatch.GetElapsedTime(startTimestamp).TotalSeconds;
    public static int Frame { get; private set; }
    public static int TargetFrameRate { get; set; }                                       // 60: some movements are counted in frames

    public static DateTime Utc => fixedDelta > 0 ? firstUtc.AddSeconds(RealClock) : DateTime.UtcNow;
    public static DateTime Local => fixedDelta > 0 ? DateTime.SpecifyKind(Utc + fixedUtcOffset, DateTimeKind.Local) : DateTime.Now;
    /// <summary>Offset of local time from UTC.</summary>
    public static TimeSpan UtcOffset => fixedDelta > 0 ? fixedUtcOffset : TimeZoneInfo.Local.GetUtcOffset(DateTime.UtcNow);

    internal static double Clock { get; private set; }                                    // sums of the frame times
    internal static double RealClock { get; private set; }
    internal static bool IsFixed => fixedDelta > 0;

    /// <summary>Speed of game time: the slowest that any existing owner asks for.</summary>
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

    /// <summary>Applies until its owner passes 1 or is destroyed. Other owners' values still count.</summary>
    public static void Slow(Component owner, float scale)
    {
        slowed.RemoveAll(it => it.owner == owner || !it.owner.Exists);
        if (scale < 1) slowed.Add((owner, scale));
    }

    /// <summary>Set by the game: [Pausable] hooks are not called. Time runs on, for the popups shown meanwhile.</summary>
    public static bool IsPaused { get; set; }

    /// <summary>Clears the values of all owners.</summary>
    public static void ResetScale() => slowed.Clear();

    internal static void Begin(double fixedStep, DateTime? utc)
    {
        fixedDelta = fixedStep;
        (firstUtc, fixedUtcOffset) = (utc ?? DateTime.UtcNow, default);
        startTimestamp = lastTimestamp = Stopwatch.GetTimestamp();
        Delta = RealDelta = 0;
        PlaybackSpeed = 1;
        slowed.Clear();
        IsPaused = false;
        Clock = RealClock = 0;
        Frame = 0;
        TargetFrameRate = 60;
    }

    internal static void SetUtc(DateTime utc) => firstUtc = utc.AddSeconds(-RealClock);
    internal static void SetUtcOffset(TimeSpan offset) => fixedUtcOffset = offset;

    internal static void Advance()
    {
        long now = Stopwatch.GetTimestamp();
        RealDelta = fixedDelta > 0 ? (float)fixedDelta : Math.Clamp((float)Stopwatch.GetElapsedTime(lastTimestamp, now).TotalSeconds, 0, MaxDelta);
        lastTimestamp = now;
        Delta = RealDelta * Scale * PlaybackSpeed;
        RealClock += fixedDelta > 0 ? fixedDelta : RealDelta;
        Clock += fixedDelta > 0 ? fixedDelta * Scale * PlaybackSpeed : Delta;
        Frame++;
    }

    /// <summary>Called after a halt, so that it does not count as a frame.</summary>
    internal static void Resume() => lastTimestamp = Stopwatch.GetTimestamp();
}
