namespace Engine;

/// <summary>A weak machine draws the world with as many pixels as it has time for; letters and pictures of the interface stay sharp. It falls as far as
/// it must and rises by small steps, each a trial: one that fails makes the next one wait longer.</summary>
static class Sharpness
{
    const int Window = 30;                           // frames that decide together
    const int Whole = 10, Least = 6;                 // tenths of the width and height that the game asked for
    const double Air = 0.85;                         // of the time there is, is what a frame with more pixels may take
    const double Share = 0.1;                        // of a frame, or nobody waited for its pixels
    const double Making = 1.4;                       // times as long may a picture be in the making: two are at a time, and some take longer than others
    const int Patience = 6, Longest = 120;           // windows of calm
    const int Soon = 16;                             // a rise that lasted no longer was a failed trial
    const double Often = 0.5;                        // pictures too late in a window, again and again: one sees them

    /// <summary>What a window was like. The sums count the time there is as 1.</summary>
    struct Frames { internal int Count, Late, Behind, Halts; internal double Took, Delay, WithMore; }

    static Frames frames, before;
    static int tenths, calm, patience, sinceRise;
    static double strain;

    // A graphics card gives up smooth edges first: they cost it most.
    static int samples;                              // of each pixel, that it has given up
    static double price;                             // so many times as long does it take with them, as far as trials have told
    static int rest;                                 // windows of calm before they return: longer each time, or they would come and go with the hills

    static Sharpness()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    internal static float Scale => tenths / (float)Whole;

    static void Reset()
    {
        (frames, before, strain, calm, samples) = (default, default, 0, 0, 0);
        (tenths, patience, sinceRise, price, rest) = (Whole, Patience, Longest, 1, Patience / 2);
    }

    /// <summary>How long a frame took and how long it may take, in any unit; how long its picture took until the last pixel was there; and for how much of the
    /// frame the game itself was at work, which no smaller picture makes quicker.</summary>
    internal static void Note(double took, double allowed, double picture = 0, double own = 0)
    {
        if (Rehearsal.IsGoingOn)                     // another place, with another weight
        {
            (frames, before, strain, patience) = (default, default, 0, Patience);
            return;
        }
        // Something was loaded, or the code is still new: fewer pixels would not have helped. But nothing loads for so many frames.
        if (took > allowed && (took - own <= took * Share || took > allowed * 8 && ++frames.Halts <= Window)) return;
        bool isTrusted = samples == 0 || patience > Patience;      // a card with little to do works slowly: only a trial tells what it cannot do
        double more = tenths == Whole ? price : isTrusted ? Math.Pow((tenths + 1.0) / tenths, 2) : 1;
        if (took > allowed) frames.Late++;
        if (picture > allowed * Making) frames.Behind++;
        frames.Took += took / allowed;
        frames.Delay += Math.Clamp(took / allowed - 1, 0, 1);    // a little late is seldom seen
        frames.WithMore += Math.Min(2, Math.Max(WithMore(took) / Air, WithMore(picture) / Making) / allowed);       // one hitch does not tell how full the rest is
        if (++frames.Count < Window) return;
        if (Judge() is bool rises) Change(rises);
        (before, frames) = (frames, default);

        double WithMore(double time) => time + Math.Max(0, time - own) * (more - 1);
    }

    /// <summary>True: there is time for more. False: it must be less.</summary>
    static bool? Judge()
    {
        bool isSlow = frames.Late * 3 > Window || Math.Min(frames.Late, before.Late) * 10 > Window         // a few late frames were a hitch, a third of them is none
            || sinceRise < 2 && frames.Behind * 3 > Window;
        strain += Math.Min(frames.Delay, 3 * Often) - strain / 8;          // what only happened once fades
        calm = Math.Max(0, calm + (frames.WithMore < Window ? 1 : -3));    // one hitch does not end it
        if (++sinceRise == Soon + 1) patience = Math.Max(Patience, patience / 2);          // the latest trial has succeeded
        if (tenths > Least && (isSlow || strain > Often * 8)) return false;
        return (tenths < Whole ? calm >= patience : samples > 0 && calm >= rest) ? true : null;
    }

    static void Change(bool rises)
    {
        bool hasFailed = !rises && sinceRise <= Soon;
        if (hasFailed) patience = Math.Min(patience * 2, Longest);
        if (rises && tenths < Whole) tenths++;
        else if (rises) (Host.Samples, samples) = (samples, 0);
        else if (Host.Samples > 1 && !Gpu.IsSoftware)
            (samples, Host.Samples, rest, price) = (Host.Samples, 0, Math.Min(rest * 2, Longest), hasFailed ? price * 2 : price);
        else tenths = Math.Max(Least, Math.Min(tenths - 1, (int)(tenths / Math.Sqrt(frames.Took / Window))));
        (frames, calm, strain, sinceRise) = (default, 0, 0, rises ? 0 : Longest);
    }
}
