namespace Engine;

/// <summary>A weak machine draws the world with fewer pixels while its frames take too long; letters and pictures of the
/// interface stay sharp. The way back up is a trial: one that fails makes the next one wait longer.</summary>
static class Sharpness
{
    const int Window = 30;                           // frames that decide together
    const float Low = 0.6f;                          // most of a frame's work is not in its pixels: smaller steps save nothing that one could feel
    const double Air = 0.7;                          // of the time there is, before more pixels are tried
    const int Patience = 6, Longest = 120;           // windows

    static int frames, late, close, calm, patience = Patience, sinceRise = Longest;

    static Sharpness() => Statics.OnReset(Reset);

    /// <summary>Of the width and height that the game asked for.</summary>
    internal static float Scale { get; private set; } = 1;

    static void Reset()
    {
        Scale = 1;
        frames = late = close = calm = 0;
        patience = Patience;
        sinceRise = Longest;
    }

    /// <summary>How long a frame took and how long it may take, in any unit.</summary>
    internal static void Note(double took, double allowed)
    {
        if (took > allowed * 8) return;              // something was loaded: fewer pixels would not have helped
        if (took > allowed) late++;
        if (took > allowed * Air) close++;
        if (++frames < Window) return;
        bool isSlow = late * 3 > Window, hasAir = close * 10 < Window;
        (frames, late, close) = (0, 0, 0);
        sinceRise++;
        calm = hasAir ? calm + 1 : 0;
        if (isSlow && Scale == 1)
        {
            if (sinceRise <= Patience) patience = Math.Min(patience * 2, Longest);
            Scale = Low;
        }
        else if (calm >= patience && Scale < 1)
        {
            (calm, sinceRise) = (0, 0);
            Scale = 1;
        }
    }
}
