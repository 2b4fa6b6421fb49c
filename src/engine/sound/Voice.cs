namespace Engine;

/// <summary>One sound that is playing. The mixer owns its position, the source its settings.</summary>
internal sealed class Voice(Source source) : IDisposable
{
    const int Most = 4;                                                                   // source frames for each mixed one, at the highest pitch
    static readonly float[] scratch = new float[(Mixer.Block * Most + 4) * 2], filtered = new float[Mixer.Block * 2];

    readonly SampleReader reader = new();
    Sound sound = null!;
    Muffler[]? filter;
    float ownVolume, volume;                                                              // -1: starts at its full volume, without a ramp

    public Source Source => source;
    public bool IsOneShot { get; private set; }
    public double Position;                                                               // in frames of the sound
    public long Start;                                                                    // on the mixer's clock; waits until then
    public long End;
    public bool IsPaused;
    public long Held;                                                                     // what was left to wait when it was paused
    public bool IsOver;
    public volatile float Heard;                                                          // the highest sample of its last block
    public volatile bool IsFree = true;                                                   // the mixer has let go of it: it may play another sound

    public Voice Begin(Sound sound, float ownVolume, bool isOneShot, long start, double position = 0)
    {
        this.sound = sound;
        this.ownVolume = ownVolume;
        IsOneShot = isOneShot;
        Start = start;
        Position = position;
        // No tick in the middle of a sound, nor where a loop takes over.
        volume = position > 0 || source.Loops && !isOneShot || source.Bus == Bus.Ambience ? 0 : -1;
        End = long.MaxValue;
        IsPaused = false;
        Held = 0;
        IsOver = IsFree = false;
        Heard = 0;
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
        if (to > from && !isSilent) Add(into, from, to, step, loops, Loudness * duck);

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

    /// <summary>Silence at once would click: what is held while it sounds gets one block to fade. What is stopped gets more, by keeping a share
    /// of its volume, else hooves and words sound chopped. True as long as it is heard.</summary>
    public bool FadeAway(Span<float> into, bool isSilent, float left = 0)
    {
        float goal = volume * left > 0.01f && !isSilent ? volume * left : 0;
        if (volume > 0 && !isSilent)
        {
            double step = Math.Clamp((double)source.Pitch, 0, Most * (double)Mixer.Rate / sound.Rate) * sound.Rate / Mixer.Rate;
            bool loops = source.Loops && !IsOneShot;
            int to = loops || step <= 0 ? Mixer.Block : (int)Math.Min(Mixer.Block, Math.Ceiling((sound.Samples - Position) / step));
            if (to > 0) Add(into, 0, to, step, loops, goal);
            if (goal > 0) Position += to * step;
        }
        if (volume > 0) volume = goal;
        return goal > 0;
    }

    void Add(Span<float> into, int from, int to, double step, bool loops, float goal)
    {
        int count = to - from;
        long first = (long)Math.Floor(Position) - 1;
        int needed = (int)(Position + (count - 1) * step) - (int)first + 3;
        reader.Read(first, needed, scratch, loops);

        var out1 = filtered.AsSpan(0, count * 2);
        if (step == 1 && Position == Math.Floor(Position)) scratch.AsSpan(2, count * 2).CopyTo(out1);
        else Resample(out1, Position - first, step);

        Muffle(out1);
        source.Filter?.Invoke(filtered, 2);

        if (volume < 0) volume = goal;
        // what a loop follows ends at full level: it sinks while the loop rises
        if (!loops && Position + count * step >= sound.Samples) goal = 0;
        float rise = (goal - volume) / (goal > 0 ? Mixer.Block : count);
        float peak = 0;
        for (int i = 0; i < count; i++)
        {
            volume += rise;
            into[(from + i) * 2] += out1[i * 2] * volume;
            into[(from + i) * 2 + 1] += out1[i * 2 + 1] * volume;
            peak = MathF.Max(peak, MathF.Abs(out1[i * 2]));
        }
        Heard = peak;
        volume = MathF.Max(volume, 0);                                                     // a hair below nothing would count as not begun
    }

    // A filter that comes or goes in the middle of a sound takes the whole block for it.
    void Muffle(Span<float> block)
    {
        var low = source.Low is { IsLive: true } it ? it : null;
        if (low == null && filter == null) return;
        bool isNew = filter == null;
        filter ??= [new(), new()];
        for (int side = 0; side < 2; side++)
        {
            if (low != null) filter[side].Set(low.Cutoff, low.Resonance);
            if (isNew) filter[side].Rest(block[side]);
        }
        float share = isNew && !IsAtStart ? 0 : 1, rise = ((low == null ? 0 : 1) - share) / block.Length;
        for (int i = 0; i < block.Length; i++) block[i] += (filter[i & 1].Next(block[i]) - block[i]) * (share += rise);
        if (low == null) filter = null;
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

/// <summary>Second-order low-pass. Its memory is the sound itself, so its cutoff may move while it sounds.</summary>
internal sealed class Muffler
{
    float cutoff = -1, resonance, a, b, c, swing, heard;

    public void Set(float newCutoff, float newResonance)
    {
        if (newCutoff == cutoff && newResonance == resonance) return;
        (cutoff, resonance) = (newCutoff, newResonance);
        float g = MathF.Tan(MathF.PI * Math.Clamp(cutoff, 10, Mixer.Rate * 0.45f) / Mixer.Rate);
        a = 1 / (1 + g * (g + 1 / (0.7071f * Math.Clamp(resonance, 1, 10))));
        b = g * a;
        c = g * b;
    }

    /// <summary>As if this had sounded for ever.</summary>
    public void Rest(float x) => (swing, heard) = (0, x);

    public float Next(float x)
    {
        float away = x - heard, band = a * swing + b * away, low = heard + b * swing + c * away;
        (swing, heard) = (2 * band - swing, 2 * low - heard);
        return low;
    }
}
