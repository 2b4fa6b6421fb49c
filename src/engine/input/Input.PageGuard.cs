namespace Engine;

// Keeps players from deciding what they could not read yet. A new page ignores presses for 0.6 seconds, and for two seconds from a busy hand: one
// that presses at once and goes on without a pause. A player who asked for the page may know it, and is busy only after three presses in a row, or
// when the next one goes elsewhere. If nothing on a page asked for has a price or ends anything, it reacts to touches at once.
public static partial class Input
{
    const double BusyGuardTime = 2, PauseTime = 0.9;  // seconds; many pause for 0.8 between two double clicks
    static double pageShownAt = -BusyGuardTime, lastPressAt = -BusyGuardTime;  // when the page appeared; the last press or release
    // isUnguarded: touches count at once; hasPressedControl: the last press was on a control
    static bool isBusy, isUserInitiated, isUnguarded, hasPressedControl = true;
    static int pressesInRow;                         // presses without a pause
    static Vector2? earlyPress;                      // where a press came too soon

    /// <summary>Marks the current press as one on a control, not for steering.</summary>
    public static void NoteControlPress() => hasPressedControl = true;
    /// <summary>Also true before the first press: starting the game counts as asking for its first page.</summary>
    public static bool HasJustPressedControl => hasPressedControl && (lastPressAt < 0 || Time.RealClock - lastPressAt < NavigationKeys.ReactionTime);

    public static void GuardNewPage(bool isUserInitiated, bool isSafe = false)
    {
        (pageShownAt, Input.isUserInitiated, isUnguarded, earlyPress) = (Time.RealClock, isUserInitiated, isUserInitiated && isSafe, null);
        isBusy = !IsPause(Time.RealClock - lastPressAt) && (!isUserInitiated || pressesInRow > 2);
    }

    /// <summary>Call when the page has nothing left to decide.</summary>
    public static void EndPageGuard() => (pageShownAt, pressesInRow) = (-BusyGuardTime, 0);

    /// <summary>True when a press may decide something now.</summary>
    public static bool IsIntended =>
        isUnguarded && fingers.IsAnyPressedOrReleased || Time.RealClock - pageShownAt >= (isBusy ? BusyGuardTime : NavigationKeys.ReactionTime);

    /// <summary>True for a while after a press that came too soon: more may follow.</summary>
    public static bool HasEarlyPress => earlyPress != null && Time.RealClock - pageShownAt < BusyGuardTime;

    static bool IsPause(double seconds) => seconds >= (isUserInitiated ? NavigationKeys.ReactionTime : PauseTime);

    static void TrackPress(bool isDown, Vector2 position)
    {
        double now = Time.RealClock, pause = now - lastPressAt;
        if (pause == 0) return;                      // a pen reports both a mouse and a finger
        lastPressAt = now;
        if (!isDown) return;
        bool isEarly = now - pageShownAt < NavigationKeys.ReactionTime;
        bool isElsewhere = earlyPress is { } before && Vector2.Distance(before, position) > 2 * TouchSlopPixels;
        isBusy = isEarly && !isUserInitiated || !IsPause(pause) && (isBusy || isElsewhere);
        if (isEarly) earlyPress = position;
        // players who know the page press until it reacts, and may go on
        pressesInRow = pause >= NavigationKeys.ReactionTime || isEarly && !isBusy ? 1 : pressesInRow + 1;
        hasPressedControl = false;
    }
}
