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

    static int tenths, frames, late, behind, slow, calm, patience, sinceRise;
    static double sum, full, delay, strain;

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
        tenths = Whole;
        frames = late = behind = slow = calm = samples = 0;
        sum = full = delay = strain = 0;
        patience = Patience;
        price = 1;
        rest = Patience / 2;
        sinceRise = Longest;
    }

    /// <summary>How long a frame took and how long it may take, in any unit; how long its picture took until the last pixel was there; and for how much of the
    /// frame the game itself was at work, which no smaller picture makes quicker.</summary>
    internal static void Note(double took, double allowed, double picture = 0, double own = 0)
    {
        if (Rehearsal.IsGoingOn)                     // another place, with another weight
        {
            (frames, late, behind, slow, sum, full, delay, strain, patience) = (0, 0, 0, 0, 0, 0, 0, 0, Patience);
            return;
        }
        bool hasWaited = took - own > took * Share;
        if (took > allowed * (hasWaited ? 8 : 1)) return;        // something was loaded, or the code is still new: fewer pixels would not have helped
        bool isTrusted = samples == 0 || patience > Patience;      // a card with little to do works slowly: only a trial tells what it cannot do
        double more = tenths == Whole ? price : isTrusted ? Math.Pow((tenths + 1.0) / tenths, 2) : 1;
        if (took > allowed) late++;
        full += Math.Min(2, Math.Max(WithMore(took) / Air, WithMore(picture) / Making) / allowed);       // one hitch does not tell how full the rest is
        if (picture > allowed * Making) behind++;
        sum += took / allowed;
        delay += Math.Clamp(took / allowed - 1, 0, 1);           // a little late is seldom seen
        if (++frames < Window) return;
        bool hasAir = full < Window;
        slow = sinceRise < 2 && behind * 3 > Window || late * 3 > Window ? 2 : late * 10 <= Window ? 0 : slow + 1;
        strain += Math.Min(delay, 3 * Often) - strain / 8;       // what only happened once fades
        double share = Math.Max(1, sum / frames);    // of the time there is
        (frames, late, behind, sum, full, delay) = (0, 0, 0, 0, 0, 0);
        if (++sinceRise == Soon + 1) patience = Math.Max(Patience, patience / 2);          // the latest trial has succeeded
        calm = Math.Max(0, calm + (hasAir ? 1 : -3));           // one hitch does not end it
        if ((slow > 1 || strain > Often * 8) && tenths > Least)     // a few late frames were a hitch, a third of them is none
        {
            bool hasFailed = sinceRise <= Soon;
            if (hasFailed) patience = Math.Min(patience * 2, Longest);
            (slow, strain, calm, sinceRise) = (0, 0, 0, Longest);
            if (Host.Samples > 1 && !Gpu.IsSoftware)
            {
                if (hasFailed) price *= 2;
                rest = Math.Min(rest * 2, Longest);
                (samples, Host.Samples) = (Host.Samples, 0);
            }
            else tenths = Math.Max(Least, Math.Min(tenths - 1, (int)(tenths / Math.Sqrt(share))));
        }
        else if (tenths < Whole ? calm >= patience : samples > 0 && calm >= rest)
        {
            (calm, strain, sinceRise) = (0, 0, 0);
            if (tenths < Whole) tenths++;
            else (Host.Samples, samples) = (samples, 0);
        }

        double WithMore(double time) => time + Math.Max(0, time - own) * (more - 1);
    }
}
