namespace Engine;

/// <summary>The fingers on the screen, the mouse among them.</summary>
sealed class Fingers
{
    internal const int Mouse = 0, Second = 1;
    const float Apart = 8, Resting = 2;

    sealed class Finger
    {
        public Vector2 Position, Before;
        public Phase Phase;
        public bool IsOn, IsHeldBack;
        public int Taps;
        public double Began, Changed, Ended = -1, Stirred;
        public Vector2 Place;                        // since it stirred
        public float Since;
    }

    readonly Finger[] all = [.. Enumerable.Range(0, 10).Select(_ => new Finger())];
    readonly Touch[] touches = new Touch[10];
    Vector2 offset;                                  // of finger 0 from the mouse, once a second finger was used
    int count;
    double answered = -1, rest;                      // when, and how long who drums on touches nothing

    internal ReadOnlySpan<Touch> Now => touches.AsSpan(0, count);

    /// <summary>None, or only the thumb of the hand that holds the device.</summary>
    internal bool AreAtRest
    {
        get
        {
            for (int i = 0; i < count; i++)
                if (Time.WallClock - all[touches[i].Finger].Stirred < Resting) return false;
            return true;
        }
    }

    internal bool AreTapping => all.Any(it => it is { IsOn: true, Phase: Phase.Began or Phase.Ended });

    internal void Begin()
    {
        foreach (var f in all)
        {
            if (!f.IsOn) continue;
            if (f.Phase is Phase.Ended or Phase.Canceled) f.IsOn = false;
            f.Phase = Phase.Stationary;
            f.Before = f.Position;
        }
    }

    /// <summary>Who goes on tapping at the same place still means what was there before.</summary>
    internal void Answered(float drumming) => (answered, rest) = (Time.RealClock, drumming);

    internal bool Down(int id, Vector2 at)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (f.IsOn) return f.Phase is not (Phase.Ended or Phase.Canceled);       // it left in this very frame: come back in the next
        double now = Time.RealClock;                                              // a page that opens slowly lies between two quick taps
        bool again = f.Ended >= 0 && now - f.Ended < Walking.Surprise && Vector2.Distance(f.Position, at) < Input.TapSlipHere;
        bool drums = again && f.Began <= answered && now - answered < rest;
        f.IsHeldBack = drums;
        if (drums)
        {
            (f.Ended, f.Place) = (now, at);
            return true;
        }
        f.Taps = again ? f.Taps + 1 : 1;
        f.IsOn = true;
        f.Began = now;
        f.Phase = Phase.Began;
        f.Position = at;
        f.Before = at;
        (f.Changed, f.Since, f.Stirred, f.Place) = (Time.WallClock, 0, Time.WallClock, at);
        if (id == Mouse) offset = default;
        return true;
    }

    /// <summary>False when it only came down in this frame: its way begins there, even if a slow frame saw all of it.</summary>
    internal bool Move(int id, Vector2 to)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (!f.IsOn)
        {
            if (!f.IsHeldBack || Vector2.Distance(to, f.Place) < Input.TapSlipHere) return true;
            f.Ended = -1;                                                         // it pulls, and that is no tap
            return !Down(id, f.Place);
        }
        if (f.Phase == Phase.Began && !to.Equals(f.Position)) return false;
        if (f.Phase == Phase.Stationary && !to.Equals(f.Position)) f.Phase = Phase.Moved;
        f.Position = to;
        if (Vector2.Distance(to, f.Place) > Apart) (f.Stirred, f.Place) = (Time.WallClock, to);
        return true;
    }

    /// <summary>False when it only came down in this frame.</summary>
    internal bool Up(int id, Vector2 at, Phase how)
    {
        if ((uint)id >= (uint)all.Length) return true;
        var f = all[id];
        if (!f.IsOn)
        {
            if (f.Ended >= 0) f.Ended = Time.RealClock;                           // of a tap that touched nothing: who drums goes on from here
            return true;
        }
        if (f.Phase == Phase.Began) return false;
        f.Position = at;
        f.Phase = how;
        f.Ended = Time.RealClock;
        return true;
    }

    internal bool MoveMouse(Vector2 to, bool second)
    {
        var other = all[Second];
        if (!second)
        {
            if (other.IsOn && other.Phase is Phase.Moved or Phase.Stationary)
            {
                Up(Second, other.Position, Phase.Ended);
                offset = all[Mouse].Position - to;
            }
            return Move(Mouse, to + offset);
        }
        if (other.IsOn) return Move(Second, to);
        return Vector2.Distance(to, all[Mouse].Position) <= Apart || Down(Second, to);
    }

    internal void ReleaseMouse(Vector2 at)
    {
        if (all[Second].IsOn)
        {
            at = all[Mouse].Position - offset;
            all[Second].Phase = Phase.Ended;
        }
        Up(Mouse, at + offset, Phase.Ended);
    }

    internal void Cancel()
    {
        foreach (var f in all) if (f.IsOn) f.Phase = Phase.Canceled;
    }

    internal void Clear()
    {
        foreach (var f in all)
        {
            f.IsOn = false;
            f.Ended = -1;
            f.Taps = 0;
        }
        count = 0;
        answered = -1;
    }

    internal void Finish(bool several)
    {
        count = 0;
        double now = Time.WallClock;
        for (int i = 0; i < all.Length; i++)
        {
            var f = all[i];
            if (!f.IsOn) continue;
            if (f.Phase != Phase.Stationary) (f.Since, f.Changed) = ((float)(now - f.Changed), now);
            touches[count++] = new(i, f.Position, f.Position - f.Before, f.Since, f.Taps, f.Phase);
            if (!several && now - f.Stirred < Resting) return;            // a thumb that only holds the device is no finger
        }
    }
}
