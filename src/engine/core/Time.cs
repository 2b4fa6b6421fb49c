namespace Engine;

public static class Time
{
    public static float Delta { get; }
    public static float RealDelta { get; }
    public static float Scale { get; set; }
    public static float Now { get; }                                                      // scaled seconds since start
    public static double RealNow { get; }                                                 // the wall clock since start, never still
    public static int Frame { get; }
    public static int TargetFrameRate { get; set; }                                       // 60: some movements count frames
    public static DateTime Utc { get; }
    public static DateTime Local { get; }                                                 // replaceable in tests
}
