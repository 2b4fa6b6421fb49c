namespace Engine;

/// <summary>A value on its way to another, begun with what is found when it starts. Scaled time; pausing the game's own clocks does not stop it.</summary>
public sealed partial class Tween : IWait
{
    static readonly List<Tween> running = [];
    static readonly Stack<Tween> spare = [];                                              // beats that are over

    object owner;
    readonly Func<(float distance, Action<float> place)>? begin;                          // none: it scales
    readonly Tween[] row = [];
    int madeIn = Time.Frame;
    Ease ease;
    float seconds, delay;
    bool isBySpeed;
    int times = 1;
    Action? onBegun, onStep, onDone;

    Action<float>? place;
    bool hasBegun;
    float length, past;
    int current;                                                                          // of a row
    bool isBeat;

    static int shakes;

    static Tween() => Statics.OnReset(() =>
    {
        running.Clear();
        spare.Clear();
        shakes = 0;
    });

    Tween(object owner, float seconds, Func<(float, Action<float>)>? begin)
    {
        (this.owner, this.seconds, this.begin) = (owner, MathF.Max(seconds, 0), begin);
        running.Add(this);
    }

    Tween(Tween[] row) : this(row.Length > 0 ? row[0].owner : new object(), 0, static () => (0, static _ => { }))
    {
        this.row = row;
        foreach (var step in row) running.Remove(step);
    }

    public bool IsOver { get; private set; }

    // Takes up its work again, as if it were new.
    Tween Renew(Node it, Vector3 to, float seconds)
    {
        (owner, this.to) = (it, to);
        this.seconds = MathF.Max(seconds, 0);
        delay = 0;
        isBySpeed = false;
        times = 1;
        ease = default;
        (IsOver, hasBegun, madeIn) = (false, false, Time.Frame);
        running.Add(this);
        return this;
    }

    public Tween With(Ease ease) { this.ease = ease; return this; }
    public Tween After(float delay) { this.delay = delay; return this; }
    public Tween AtSpeed() { isBySpeed = true; return this; }                             // "seconds" then means units a second
    public Tween Repeat(int times) { this.times = times; return this; }                   // runs in all, each from the start; below 0: for ever
    public Tween OnStep(Action step) { onStep += step; return this; }
    public Tween OnDone(Action done) { onDone += done; return this; }
    public Tween OnBegun(Action begun) { onBegun += begun; return this; }

    public void Kill(bool finish = false)
    {
        if (IsOver) return;
        if (finish) Complete();
        else IsOver = true;
    }

    /// <summary>Nodes and components own their tweens.</summary>
    public static void KillAll(object owner)
    {
        for (int i = 0; i < running.Count; i++)
            if (running[i].IsOwnedBy(owner)) running[i].Kill();
    }

    bool IsOwnedBy(object it)
    {
        if (ReferenceEquals(owner, it)) return true;
        foreach (var step in row)
            if (step.IsOwnedBy(it)) return true;
        return false;
    }

    /// <summary>The step Tweens. What was made this frame begins in the next one.</summary>
    internal static void StepAll()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            var it = running[i];
            if (it.IsOver || it.madeIn == Time.Frame) continue;
            try { it.Advance(Time.Delta); }
            catch (Exception error)
            {
                it.IsOver = true;
                Log.Error(error);
            }
        }
        running.RemoveAll(static it => it.Leaves());
    }

    bool Leaves()
    {
        if (!IsOver || !isBeat) return IsOver;
        // a screen that is gone must not hang on it
        owner = this;
        onBegun = onStep = onDone = null;
        spare.Push(this);
        return true;
    }

    // Answers the time that was left over at its end.
    float Advance(float delta)
    {
        if (owner is EngineObject { IsGone: true })
        {
            IsOver = true;                                                                // nobody is left to hear of it
            return delta;
        }
        if (delay > 0)
        {
            delay -= delta;
            if (delay > 0) return 0;
            delta = -delay;
            delay = 0;
        }
        if (!hasBegun) Begin();
        if (IsOver) return 0;
        return row.Length > 0 ? AdvanceRow(delta) : AdvanceSelf(delta);
    }

    void Begin()
    {
        float distance;
        if (begin == null) distance = BeginScale();
        else (distance, place) = begin();
        hasBegun = true;
        length = !isBySpeed ? seconds : seconds > 0 && float.IsFinite(seconds) ? distance / seconds : 0;
        past = 0;
        onBegun?.Invoke();
    }

    void Place(float part)
    {
        if (begin == null) PlaceScale(part);
        else place!(part);
    }

    float AdvanceSelf(float delta)
    {
        past += delta;
        while (past >= length)
        {
            Place(1);
            if (times == 1)
            {
                onStep?.Invoke();
                End();
                return past - length;
            }
            if (times > 0) times--;
            past = length > 0 ? past - length : 0;
            if (length <= 0) break;                                                       // no time to repeat in: once a frame
        }
        Place(ease.At(length > 0 ? past / length : 1));
        onStep?.Invoke();
        return 0;
    }

    float AdvanceRow(float delta)
    {
        for (int rounds = 0; rounds < 100; rounds++)
        {
            while (current < row.Length)
            {
                if (!row[current].IsOver) delta = row[current].Advance(delta);
                if (IsOver) return 0;
                if (!row[current].IsOver)
                {
                    onStep?.Invoke();
                    return 0;
                }
                current++;
            }
            if (times == 1)
            {
                onStep?.Invoke();
                End();
                return delta;
            }
            if (times > 0) times--;
            current = 0;
            foreach (var step in row) step.Rewind();
            if (delta <= 0) break;
        }
        return 0;
    }

    void Rewind()
    {
        (IsOver, past, current) = (false, 0, 0);
        if (hasBegun) Place(0);                                                              // repeats start where the first run did
        foreach (var step in row) step.Rewind();
    }

    // Over first: completions may start or stop others, this one too.
    void End()
    {
        if (IsOver) return;
        IsOver = true;
        onDone?.Invoke();
    }

    void Complete()
    {
        if (owner is EngineObject { IsGone: true })
        {
            IsOver = true;
            return;
        }
        if (!hasBegun) Begin();
        for (; current < row.Length; current++)
            if (!row[current].IsOver) row[current].Complete();
        Place(1);
        End();
    }
}
