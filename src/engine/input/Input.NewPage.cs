namespace Engine;

// Nobody decides what nobody could read. A new page takes no press for 0.6 seconds, nor for two from a busy hand: one that presses at once and goes on
// without a pause. Whoever asked for the page may know it, and is busy only after three presses in a row, or when the next one goes elsewhere. Where
// nothing has a price or an end, such a page feels a finger at once.
public static partial class Input
{
    const double Unread = 2, Look = 0.9;             // seconds; many rest for 0.8 between two double clicks
    static double shown = -Unread, stirred = -Unread;          // when the page came; the last press, or its end
    static bool isBusy, isAsked, isOpen, hasAsked = true;      // the hand; the page; to any finger; the last press
    static int row;                                  // presses without a pause
    static Vector2? early;                           // where one came too soon

    /// <summary>This press is on something, it does not steer.</summary>
    public static void Asks() => hasAsked = true;
    /// <summary>Who has only started the game has asked for its first page.</summary>
    public static bool HasJustAsked => hasAsked && (stirred < 0 || Time.RealClock - stirred < Walking.Surprise);

    public static void Surprised(bool isAsked, bool isSafe = false)
    {
        (shown, Input.isAsked, isOpen, early) = (Time.RealClock, isAsked, isAsked && isSafe, null);
        isBusy = !IsPause(Time.RealClock - stirred) && (!isAsked || row > 2);
    }

    /// <summary>What is there now leaves nothing to decide.</summary>
    public static void Unsurprised() => (shown, row) = (-Unread, 0);

    /// <summary>What is pressed now may decide something.</summary>
    public static bool IsMeant => isOpen && fingers.AreTapping || Time.RealClock - shown >= (isBusy ? Unread : Walking.Surprise);

    /// <summary>Somebody has pressed too soon, and may go on.</summary>
    public static bool IsHurried => early != null && Time.RealClock - shown < Unread;

    static bool IsPause(double seconds) => seconds >= (isAsked ? Walking.Surprise : Look);

    static void Judge(bool isDown, Vector2 place)
    {
        double now = Time.RealClock, pause = now - stirred;
        if (pause == 0) return;                      // a pen is a mouse and a finger at once
        stirred = now;
        if (!isDown) return;
        bool isEarly = now - shown < Walking.Surprise;
        bool isElsewhere = early is { } before && Vector2.Distance(before, place) > 2 * TapSlipHere;
        isBusy = isEarly && !isAsked || !IsPause(pause) && (isBusy || isElsewhere);
        if (isEarly) early = place;
        row = pause >= Walking.Surprise || isEarly && !isBusy ? 1 : row + 1;      // who knows the page tries until it answers, and may go on like this
        hasAsked = false;
    }
}
