namespace Engine;

/// <summary>The fingers on the screen, including the mouse.</summary>
sealed class Fingers
{
    internal const int Mouse = 0, Second = 1;
    const float MoveThreshold = 8, RestTime = 2;

    sealed class Finger
    {
        public Vector2 Position, LastPosition;
        public TouchPhase Phase;
        public bool IsDown, IsDebounced;
        public int TapCount;
        public double BeganAt, ChangedAt, EndedAt = -1, LastMovedAt;
        public Vector2 RestPosition;                 // where it came down, or last moved by more than MoveThreshold pixels
        public float DeltaTime;
    }

    readonly Finger[] all = [.. Enumerable.Range(0, 10).Select(_ => new Finger())];
    readonly Touch[] touches = new Touch[10];
    Vector2 offset;                                  // of finger 0 from the mouse, after a second finger was simulated
    int count;
    double debouncedAt = -1, debounceTime;           // when, and for how long repeated taps are ignored

    internal ReadOnlySpan<Touch> Touches => touches.AsSpan(0, count);

    /// <summary>True if no finger has moved for RestTime seconds. One may still be down: the thumb of the hand that holds the device.</summary>
    internal bool AreAtRest
    {
        get
        {
            for (int i = 0; i < count; i++)
                if (Time.WallClock - all[touches[i].Finger].LastMovedAt < RestTime) return false;
            return true;
        }
    }

    internal bool IsAnyPressedOrReleased => all.Any(it => it is { IsDown: true, Phase: TouchPhase.Began or TouchPhase.Ended });

    internal void BeginFrame()
    {
        foreach (var f in all)
        {
            if (!f.IsDown) continue;
            if (f.Phase is TouchPhase.Ended or TouchPhase.Canceled) f.IsDown = false;
            f.Phase = TouchPhase.Stationary;
            f.LastPosition = f.Position;
        }
    }

    /// <summary>Ignores repeated taps at the same place for a while: they were meant for what was there before.</summary>
    internal void Debounce(float seconds) => (debouncedAt, debounceTime) = (Time.RealClock, seconds);

    internal bool Down(int id, Vector2 at)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (f.IsDown) return f.Phase is not (TouchPhase.Ended or TouchPhase.Canceled);  // lifted in this very frame: retry in the next
        double now = Time.RealClock;                                              // real time: a slow page may open between two taps
        bool isRepeated = f.EndedAt >= 0 && now - f.EndedAt < NavigationKeys.ReactionTime && Vector2.Distance(f.Position, at) < Input.TouchSlopPixels;
        bool isDebounced = isRepeated && f.BeganAt <= debouncedAt && now - debouncedAt < debounceTime;
        f.IsDebounced = isDebounced;
        if (isDebounced)
        {
            (f.EndedAt, f.RestPosition) = (now, at);
            return true;
        }
        f.TapCount = isRepeated ? f.TapCount + 1 : 1;
        f.IsDown = true;
        f.BeganAt = now;
        f.Phase = TouchPhase.Began;
        f.Position = at;
        f.LastPosition = at;
        (f.ChangedAt, f.DeltaTime, f.LastMovedAt, f.RestPosition) = (Time.WallClock, 0, Time.WallClock, at);
        if (id == Mouse) offset = default;
        return true;
    }

    /// <summary>False when the finger came down in this frame: its path begins there, even if a slow frame covers all of it.</summary>
    internal bool Move(int id, Vector2 to)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (!f.IsDown)
        {
            if (!f.IsDebounced || Vector2.Distance(to, f.RestPosition) < Input.TouchSlopPixels) return true;
            f.EndedAt = -1;                                                       // a drag is no tap
            return !Down(id, f.RestPosition);
        }
        if (f.Phase == TouchPhase.Began && !to.Equals(f.Position)) return false;
        if (f.Phase == TouchPhase.Stationary && !to.Equals(f.Position)) f.Phase = TouchPhase.Moved;
        f.Position = to;
        if (Vector2.Distance(to, f.RestPosition) > MoveThreshold) (f.LastMovedAt, f.RestPosition) = (Time.WallClock, to);
        return true;
    }

    /// <summary>False when the finger came down in this frame.</summary>
    internal bool Up(int id, Vector2 at, TouchPhase phase)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (!f.IsDown)
        {
            if (f.EndedAt >= 0) f.EndedAt = Time.RealClock;                       // of an ignored tap: the next one is measured from here
            return true;
        }
        if (f.Phase == TouchPhase.Began) return false;
        f.Position = at;
        f.Phase = phase;
        f.EndedAt = Time.RealClock;
        return true;
    }

    internal bool MoveMouse(Vector2 to, bool isSecond)
    {
        var secondFinger = all[Second];
        if (!isSecond)
        {
            if (secondFinger.IsDown && secondFinger.Phase is TouchPhase.Moved or TouchPhase.Stationary)
            {
                Up(Second, secondFinger.Position, TouchPhase.Ended);
                offset = all[Mouse].Position - to;
            }
            return Move(Mouse, to + offset);
        }
        if (secondFinger.IsDown) return Move(Second, to);
        return Vector2.Distance(to, all[Mouse].Position) <= MoveThreshold || Down(Second, to);
    }

    internal void ReleaseMouse(Vector2 at)
    {
        if (all[Second].IsDown)
        {
            at = all[Mouse].Position - offset;
            all[Second].Phase = TouchPhase.Ended;
        }
        Up(Mouse, at + offset, TouchPhase.Ended);
    }

    internal void Cancel()
    {
        foreach (var f in all) if (f.IsDown) f.Phase = TouchPhase.Canceled;
    }

    internal void Clear()
    {
        foreach (var f in all)
        {
            f.IsDown = false;
            f.EndedAt = -1;
            f.TapCount = 0;
        }
        count = 0;
        debouncedAt = -1;
    }

    internal void EndFrame(bool isMultiTouch)
    {
        count = 0;
        double now = Time.WallClock;
        for (int i = 0; i < all.Length; i++)
        {
            var f = all[i];
            if (!f.IsDown) continue;
            if (f.Phase != TouchPhase.Stationary) (f.DeltaTime, f.ChangedAt) = ((float)(now - f.ChangedAt), now);
            touches[count++] = new(i, f.Position, f.Position - f.LastPosition, f.DeltaTime, f.TapCount, f.Phase);
            if (!isMultiTouch && now - f.LastMovedAt < RestTime) return;  // without multi-touch, one finger counts, besides a thumb that only holds the device
        }
    }
}
