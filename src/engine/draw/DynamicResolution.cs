namespace Engine;

/// <summary>Renders the world at the highest resolution that a weak machine has time for; the user interface stays sharp. It drops as far as
/// necessary and rises in small steps, each a trial: a failed one makes the next wait longer.</summary>
static class DynamicResolution
{
    const int WindowFrames = 30;                     // frames per window: one decision each
    const int MaxTenths = 10, MinTenths = 6;         // tenths of the requested width and height
    const double Headroom = 0.85;                    // share of the frame budget that a frame with more pixels may take
    const double MinRenderShare = 0.1;               // share of the frame time; if less is spent on rendering, a late frame has another cause
    const double MaxLatency = 1.4;                   // frame budgets until a frame is complete: two are in flight, and some take longer than others
    const int Patience = 6, MaxPatience = 120;       // calm windows before a rise
    const int TrialWindows = 16;                     // a rise that lasted no longer was a failed trial
    const double MaxDelay = 0.5;                     // total delay per window, in frame budgets: visible if it persists

    /// <summary>Statistics of a window. The sums are in frame budgets.</summary>
    struct FrameStats { internal int Count, Late, Lagging, Hitches; internal double Time, Delay, TimeIfRaised; }

    static FrameStats current, previous;
    static int tenths, calmWindows, patience, windowsSinceRise;
    static double recentDelay;

    // A hardware GPU gives up antialiasing first: it costs the most.
    static int droppedSamples;                       // MSAA samples that it has given up
    static double msaaCost;                          // how many times longer frames take with MSAA, judging by the trials
    static int msaaPatience;                         // calm windows before MSAA returns: more each time, or it would come and go with the hills

    static DynamicResolution()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    internal static float Scale => tenths / (float)MaxTenths;

    static void Reset()
    {
        (current, previous, recentDelay, calmWindows, droppedSamples) = (default, default, 0, 0, 0);
        (tenths, patience, windowsSinceRise, msaaCost, msaaPatience) = (MaxTenths, Patience, MaxPatience, 1, Patience / 2);
    }

    /// <summary>Records how long a frame took and how long it may take, in any unit; how long it took until its last pixel was drawn; and the game's
    /// own part of the time, which a lower resolution does not reduce.</summary>
    internal static void RecordFrame(double frameTime, double budget, double latency = 0, double cpuTime = 0)
    {
        if (ShaderWarmup.IsRunning)                  // a new screen with a different load follows
        {
            (current, previous, recentDelay, patience) = (default, default, 0, Patience);
            return;
        }
        // Ignores hitches from loading or JIT compilation: fewer pixels would not have helped. But nothing loads for so many frames.
        if (frameTime > budget && (frameTime - cpuTime <= frameTime * MinRenderShare || frameTime > budget * 8 && ++current.Hitches <= WindowFrames)) return;
        bool isTrusted = droppedSamples == 0 || patience > Patience;  // a GPU with little to do clocks down: only a trial shows its limits
        double costRatio = tenths == MaxTenths ? msaaCost : isTrusted ? Math.Pow((tenths + 1.0) / tenths, 2) : 1;
        if (frameTime > budget) current.Late++;
        if (latency > budget * MaxLatency) current.Lagging++;
        current.Time += frameTime / budget;
        current.Delay += Math.Clamp(frameTime / budget - 1, 0, 1);  // small delays are rarely visible
        current.TimeIfRaised += Math.Min(2, Math.Max(IfRaised(frameTime) / Headroom, IfRaised(latency) / MaxLatency) / budget);  // caps single hitches
        if (++current.Count < WindowFrames) return;
        if (Decide() is bool rises) Adjust(rises);
        (previous, current) = (current, default);

        double IfRaised(double time) => time + Math.Max(0, time - cpuTime) * (costRatio - 1);
    }

    /// <summary>True: raise the resolution. False: lower it. Null: keep it.</summary>
    static bool? Decide()
    {
        bool isSlow = current.Late * 3 > WindowFrames || Math.Min(current.Late, previous.Late) * 10 > WindowFrames  // a few late frames are only a hitch
            || windowsSinceRise < 2 && current.Lagging * 3 > WindowFrames;
        recentDelay += Math.Min(current.Delay, 3 * MaxDelay) - recentDelay / 8;  // single events fade
        calmWindows = Math.Max(0, calmWindows + (current.TimeIfRaised < WindowFrames ? 1 : -3));  // one hitch does not reset it
        if (++windowsSinceRise == TrialWindows + 1) patience = Math.Max(Patience, patience / 2);  // the last trial has succeeded
        if (tenths > MinTenths && (isSlow || recentDelay > MaxDelay * 8)) return false;
        return (tenths < MaxTenths ? calmWindows >= patience : droppedSamples > 0 && calmWindows >= msaaPatience) ? true : null;
    }

    static void Adjust(bool rises)
    {
        bool hasFailed = !rises && windowsSinceRise <= TrialWindows;
        if (hasFailed) patience = Math.Min(patience * 2, MaxPatience);
        if (rises && tenths < MaxTenths) tenths++;
        else if (rises) (Host.MsaaSamples, droppedSamples) = (droppedSamples, 0);
        else if (Host.MsaaSamples > 1 && !Gpu.IsSoftware)
            (droppedSamples, Host.MsaaSamples, msaaPatience, msaaCost) =
                (Host.MsaaSamples, 0, Math.Min(msaaPatience * 2, MaxPatience), hasFailed ? msaaCost * 2 : msaaCost);
        else tenths = Math.Max(MinTenths, Math.Min(tenths - 1, (int)(tenths / Math.Sqrt(current.Time / WindowFrames))));
        (current, calmWindows, recentDelay, windowsSinceRise) = (default, 0, 0, rises ? 0 : MaxPatience);
    }
}
