namespace Engine;

/// <summary>One sound that is playing. The mixer owns its position, the source its settings.</summary>
internal sealed class Voice(Source source) : IDisposable
{
    const int Most = 4;                                                                   // source frames for each mixed one, at the highest pitch
    static readonly float[] scratch = new float[(Mixer.Block * Most + 4) * 2], filtered = new float[Mixer.Block * 2];

    readonly SampleReader reader = new();
    Sound sound = null!;
    Biquad[]? filter;
    float ownVolume, volume;                                                              // -1: starts at its full volume, without a ramp

    public Source Source => source;
    public bool IsOneShot { get; private set; }
    public double Position;                                                               // in frames of the sound
    public long Start;                                                                    // on the mixer's clock; waits until then
    public long End;
    public bool IsPaused;
    public long Held;                                                                     // what was left to wait when it was paused
    public bool IsOver;
    public volatile bool IsFree = true;                                                   // the mixer has let go of it: it may play another sound

    public Voice Begin(Sound sound, float ownVolume, bool isOneShot, long start, double position = 0)
    {
        this.sound = sound;
        this.ownVolume = ownVolume;
        IsOneShot = isOneShot;
        Start = start;
        Position = position;
        // No tick in the middle of a sound, nor between two pieces of air. A loop may be put elsewhere before it sounds,
        // but one that waits for its time takes over from its own beginning in the same breath.
        bool isLoopAlone = source.Loops && !isOneShot && start <= Mixer.Clock;
        volume = position > 0 || isLoopAlone || source.Bus == Bus.Ambience ? 0 : -1;
        End = long.MaxValue;
        IsPaused = false;
        Held = 0;
        IsOver = IsFree = false;
        filter = null;
        reader.Open(sound);
        return this;
    }

    public bool IsAtStart => Position == 0;
    public float Loudness => source.IsMute ? 0 : Math.Clamp(source.Volume, 0, 1) * ownVolume;
    public bool IsHeard(long now) => !IsPaused && !IsOver && Start < now + Mixer.Block && Loudness > 0.001f;

    /// <summary>Adds the next block, starting and ending at the exact sample.</summary>
    public void Mix(Span<float> into, long now, float duck, bool isSilent)
    {
        if (IsPaused) FadeAway(into, isSilent);
        if (IsPaused || IsOver) return;
        if (Start >= now + Mixer.Block) return;
        if (End <= now)
        {
            IsOver = true;
            return;
        }
        int from = (int)Math.Max(0, Start - now), to = (int)Math.Min(Mixer.Block, End - now);
        double step = Math.Clamp((double)source.Pitch, 0, Most * (double)Mixer.Rate / sound.Rate) * sound.Rate / Mixer.Rate;
        bool loops = source.Loops && !IsOneShot;
        if (!loops && step > 0) to = (int)Math.Min(to, from + Math.Ceiling((sound.Samples - Position) / step));
        if (to > from && !isSilent) Add(into, from, to, step, loops, duck);

        Position += Math.Max(0, to - from) * step;
        if (loops) Position %= sound.Samples;
        else if (Position >= sound.Samples) IsOver = true;
        if (End <= now + Mixer.Block) IsOver = true;
    }

    public void Wait(long now)
    {
        long late = now + Mixer.Block - Start;
        Start += late;
        if (End != long.MaxValue) End += late;
    }

    /// <summary>Silence at once would click: what is stopped or held while it sounds gets one block to fade.</summary>
    public void FadeAway(Span<float> into, bool isSilent)
    {
        if (volume > 0 && !isSilent)
        {
            double step = Math.Clamp((double)source.Pitch, 0, Most * (double)Mixer.Rate / sound.Rate) * sound.Rate / Mixer.Rate;
            bool loops = source.Loops && !IsOneShot;
            int to = loops || step <= 0 ? Mixer.Block : (int)Math.Min(Mixer.Block, Math.Ceiling((sound.Samples - Position) / step));
            if (to > 0) Add(into, 0, to, step, loops, 0);
        }
        if (volume > 0) volume = 0;
    }

    void Add(Span<float> into, int from, int to, double step, bool loops, float duck)
    {
        int count = to - from;
        long first = (long)Math.Floor(Position) - 1;
        int needed = (int)(Position + (count - 1) * step) - (int)first + 3;
        reader.Read(first, needed, scratch, loops);

        var out1 = filtered.AsSpan(0, count * 2);
        if (step == 1 && Position == Math.Floor(Position)) scratch.AsSpan(2, count * 2).CopyTo(out1);
        else Resample(out1, Position - first, step);

        if (source.Low is { IsLive: true } low)
        {
            bool isNew = filter == null;
            filter ??= [new(), new()];
            for (int side = 0; side < 2; side++)
            {
                filter[side].Set(low.Cutoff, low.Resonance);
                if (isNew) filter[side].Rest(out1[side]);
            }
            for (int i = 0; i < out1.Length; i++) out1[i] = filter[i & 1].Next(out1[i]);
        }
        else filter = null;
        source.Filter?.Invoke(filtered, 2);

        float goal = Loudness * duck;
        // the air's first piece ends at full level: it and its loop meet at nothing
        if (source.Bus == Bus.Ambience && !loops && Position + count * step >= sound.Samples) goal = 0;
        if (volume < 0) volume = goal;
        float rise = (goal - volume) / (goal > 0 ? Mixer.Block : count);
        for (int i = 0; i < count; i++)
        {
            volume += rise;
            into[(from + i) * 2] += out1[i * 2] * volume;
            into[(from + i) * 2 + 1] += out1[i * 2 + 1] * volume;
        }
        volume = MathF.Max(volume, 0);                                                     // a hair below nothing would count as not begun
    }

    static void Resample(Span<float> into, double at, double step)
    {
        for (int i = 0; i < into.Length / 2; i++, at += step)
        {
            int whole = (int)at;
            float t = (float)(at - whole);
            for (int side = 0; side < 2; side++)
            {
                int k = whole * 2 + side;
                float a = scratch[Math.Max(k - 2, side)], b = scratch[k], c = scratch[k + 2], d = scratch[k + 4];
                into[i * 2 + side] = b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            }
        }
    }

    public void Dispose()
    {
        reader.Dispose();
        IsFree = true;
    }
}

/// <summary>Second-order low-pass.</summary>
internal sealed class Biquad
{
    float cutoff = -1, resonance, b0, b1, a1, a2, z1, z2;

    public void Set(float newCutoff, float newResonance)
    {
        if (newCutoff == cutoff && newResonance == resonance) return;
        (cutoff, resonance) = (newCutoff, newResonance);
        float angle = MathF.Tau * Math.Clamp(cutoff, 10, Mixer.Rate * 0.45f) / Mixer.Rate;
        var (sin, cos) = MathF.SinCos(angle);
        float alpha = sin / (2 * 0.7071f * Math.Clamp(resonance, 1, 10));
        float a0 = 1 + alpha;
        (b0, b1) = ((1 - cos) / 2 / a0, (1 - cos) / a0);
        (a1, a2) = (-2 * cos / a0, (1 - alpha) / a0);
    }

    /// <summary>As if this had sounded for ever.</summary>
    public void Rest(float x) => (z1, z2) = (x * (1 - b0), x * (b0 - a2));

    public float Next(float x)
    {
        float y = b0 * x + z1;
        z1 = b1 * x - a1 * y + z2;
        z2 = b0 * x - a2 * y;
        return y;
    }
}
