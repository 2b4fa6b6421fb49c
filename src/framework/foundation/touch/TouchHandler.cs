namespace Vorel.TouchInput;

/// <summary>Represents one object in the touch manager and keeps track of the fingers that it has claimed.</summary>
[Record]
public class TouchHandler
{
    public const int DefaultPriority = 12;
    public const int HighestPriority = 0;

    [Stored] public bool SwallowsTouches;                                                 // claimed fingers are not offered to anything behind it
    [Stored] public bool IsEnabled = true;                                                // fingers already claimed continue
    [Stored] public bool HandleMultipleTouch;
    [Stored] public bool ShouldCancelPreviousTouches;                                     // only with HandleMultipleTouch
    [Stored] public TouchPriority _priority = (TouchPriority)DefaultPriority;

    public ITouchHandler? Delegate { get; set; }
    public TouchPriority Priority { get => _priority; set => _priority = value; }
    public Dictionary<int, TouchEvent> ClaimedTouches { get; } = [];

    public bool TouchBegan(TouchEvent touch)
    {
        if (!IsEnabled || (!HandleMultipleTouch && !IsOnlyFinger())) return false;
        if (HandleMultipleTouch && ShouldCancelPreviousTouches) CancelPreviousTouches(touch);
        return Delegate!.FingerBegin(touch);
    }

    public void TouchMoved(TouchEvent touch) => Delegate?.FingerMove(touch);
    public void TouchEnded(TouchEvent touch) => Delegate?.FingerEnd(touch);
    public void TouchCanceled(TouchEvent touch) => Delegate?.FingerCancel(touch);

    public void CancelAllTouches() => Cancel(null);
    public void CancelPreviousTouches(TouchEvent currentTouch) => Cancel(currentTouch.FingerId);

    void Cancel(int? except)
    {
        if (ClaimedTouches.Count == 0) return;
        foreach (int finger in ClaimedTouches.Keys.ToArray())
            if (finger != except && ClaimedTouches.TryGetValue(finger, out var touch)) TouchCanceled(touch with { Phase = TouchPhase.Canceled });
        ClaimedTouches.Clear();
    }

    // When two thumbs tap in turn, the second may touch down while the first lifts.
    static bool IsOnlyFinger()
    {
        var touches = Input.Touches;
        if (touches.Length < 2) return true;
        if (touches.Length > 2) return false;
        return (touches[0].Phase == TouchPhase.Began && IsLifting(touches[1])) || (touches[1].Phase == TouchPhase.Began && IsLifting(touches[0]));
    }

    static bool IsLifting(Touch touch) => touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;

    public override string ToString()
    {
        var owner = Delegate?.Owner;
        string name = owner == null ? "NULL" : owner.Name;
        string depth = owner == null ? "NaN" : owner.Position.Z.ToString(CultureInfo.CurrentCulture);
        return $"[TouchHandler: priority={Priority}, owner={name}, depth={depth}]";
    }
}
