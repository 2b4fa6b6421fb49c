namespace Engine;

/// <summary>Animates a value to a target, from whatever it is when the tween starts. Runs on scaled time and ignores Time.IsPaused.</summary>
public sealed partial class Tween : IWait
{
    static readonly List<Tween> running = [];
    static readonly Stack<Tween> pool = [];                                               // finished tweens of ScalePooled

    object owner;
    readonly Func<(float distance, Action<float> apply)>? begin;                          // null: a scale tween
    readonly Tween[] sequence = [];
    int createdFrame = Time.Frame;
    Ease ease;
    float durationOrSpeed, delay;
    bool isBySpeed;
    int remainingRuns = 1;
    Action? onStart, onUpdate, onComplete;

    Action<float>? apply;
    bool hasBegun;
    float duration, elapsed;
    int current;                                                                          // index in the sequence
    bool isPooled;

    static int shakeCount;

    static Tween() => Statics.OnReset(() =>
    {
        running.Clear();
        pool.Clear();
        shakeCount = 0;
    });

    Tween(object owner, float seconds, Func<(float, Action<float>)>? begin)
    {
        (this.owner, this.durationOrSpeed, this.begin) = (owner, MathF.Max(seconds, 0), begin);
        running.Add(this);
    }

    Tween(Tween[] steps) : this(steps.Length > 0 ? steps[0].owner : new object(), 0, static () => (0, static _ => { }))
    {
        this.sequence = steps;
        foreach (var step in steps) running.Remove(step);
    }

    public bool IsOver { get; private set; }

    // Reinitializes a pooled tween.
    Tween Renew(Node it, Vector3 to, float seconds)
    {
        (owner, this.to) = (it, to);
        this.durationOrSpeed = MathF.Max(seconds, 0);
        delay = 0;
        isBySpeed = false;
        remainingRuns = 1;
        ease = default;
        (IsOver, hasBegun, createdFrame) = (false, false, Time.Frame);
        running.Add(this);
        return this;
    }

    public Tween With(Ease ease) { this.ease = ease; return this; }
    public Tween Delay(float delay) { this.delay = delay; return this; }
    public Tween AtSpeed() { isBySpeed = true; return this; }                             // "seconds" then means units per second
    public Tween Repeat(int times) { this.remainingRuns = times; return this; }           // total runs, each from the start; negative: forever
    public Tween OnUpdate(Action step) { onUpdate += step; return this; }
    public Tween OnComplete(Action done) { onComplete += done; return this; }
    public Tween OnStart(Action begun) { onStart += begun; return this; }

    public void Kill(bool finish = false)
    {
        if (IsOver) return;
        if (finish) Complete();
        else IsOver = true;
    }

    /// <summary>The owner is the node or component given when the tween was made.</summary>
    public static void KillAll(object owner)
    {
        for (int i = 0; i < running.Count; i++)
            if (running[i].IsOwnedBy(owner)) running[i].Kill();
    }

    bool IsOwnedBy(object it)
    {
        if (ReferenceEquals(owner, it)) return true;
        foreach (var step in sequence)
            if (step.IsOwnedBy(it)) return true;
        return false;
    }

    /// <summary>Runs in the Tweens step. Tweens made in this frame start in the next one.</summary>
    internal static void StepAll()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            var it = running[i];
            if (it.IsOver || it.createdFrame == Time.Frame) continue;
            try { it.Advance(Time.Delta); }
            catch (Exception error)
            {
                it.IsOver = true;
                Log.Error(error);
            }
        }
        running.RemoveAll(static it => it.RecycleIfOver());
    }

    bool RecycleIfOver()
    {
        if (!IsOver || !isPooled) return IsOver;
        // a pooled tween must not keep a closed screen alive
        owner = this;
        onStart = onUpdate = onComplete = null;
        pool.Push(this);
        return true;
    }

    // Returns the time left over after the end.
    float Advance(float delta)
    {
        if (owner is EngineObject { IsDestroyed: true })
        {
            IsOver = true;                                                                // the owner is gone: no callbacks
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
        return sequence.Length > 0 ? AdvanceSequence(delta) : AdvanceSelf(delta);
    }

    void Begin()
    {
        float distance;
        if (begin == null) distance = BeginScale();
        else (distance, apply) = begin();
        hasBegun = true;
        duration = !isBySpeed ? durationOrSpeed : durationOrSpeed > 0 && float.IsFinite(durationOrSpeed) ? distance / durationOrSpeed : 0;
        elapsed = 0;
        onStart?.Invoke();
    }

    void Apply(float part)
    {
        if (begin == null) ApplyScale(part);
        else apply!(part);
    }

    float AdvanceSelf(float delta)
    {
        elapsed += delta;
        while (elapsed >= duration)
        {
            Apply(1);
            if (remainingRuns == 1)
            {
                onUpdate?.Invoke();
                End();
                return elapsed - duration;
            }
            if (remainingRuns > 0) remainingRuns--;
            elapsed = duration > 0 ? elapsed - duration : 0;
            if (duration <= 0) break;                                                     // zero duration: repeat once a frame
        }
        Apply(ease.Evaluate(duration > 0 ? elapsed / duration : 1));
        onUpdate?.Invoke();
        return 0;
    }

    float AdvanceSequence(float delta)
    {
        for (int rounds = 0; rounds < 100; rounds++)
        {
            while (current < sequence.Length)
            {
                if (!sequence[current].IsOver) delta = sequence[current].Advance(delta);
                if (IsOver) return 0;
                if (!sequence[current].IsOver)
                {
                    onUpdate?.Invoke();
                    return 0;
                }
                current++;
            }
            if (remainingRuns == 1)
            {
                onUpdate?.Invoke();
                End();
                return delta;
            }
            if (remainingRuns > 0) remainingRuns--;
            current = 0;
            foreach (var step in sequence) step.Rewind();
            if (delta <= 0) break;
        }
        return 0;
    }

    void Rewind()
    {
        (IsOver, elapsed, current) = (false, 0, 0);
        if (hasBegun) Apply(0);                                                              // repeats start where the first run did
        foreach (var step in sequence) step.Rewind();
    }

    // Marked as over first: callbacks may start or stop tweens, this one included.
    void End()
    {
        if (IsOver) return;
        IsOver = true;
        onComplete?.Invoke();
    }

    void Complete()
    {
        if (owner is EngineObject { IsDestroyed: true })
        {
            IsOver = true;
            return;
        }
        if (!hasBegun) Begin();
        for (; current < sequence.Length; current++)
            if (!sequence[current].IsOver) sequence[current].Complete();
        Apply(1);
        End();
    }
}
