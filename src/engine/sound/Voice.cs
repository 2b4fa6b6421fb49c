namespace Engine;

/// <summary>A sound that is playing. The mixer owns its position, the source its settings.</summary>
internal sealed class Voice(SoundSource source) : IDisposable
{
    const int MaxStep = 4;                                                                // source frames per mixed one, at the highest pitch
    static readonly float[] scratch = new float[(Mixer.BlockSize * MaxStep + 4) * 2], filtered = new float[Mixer.BlockSize * 2];

    readonly SampleReader reader = new();
    Sound sound = null!;
    StateVariableFilter[]? filter;
    float ownVolume, volume;                                                              // volume is the current one; -1: starts at full volume, without a ramp

    public SoundSource Source => source;
    public bool IsOneShot { get; private set; }
    public double Position;                                                               // in frames of the sound
    public long Start;                                                                    // on the mixer's clock; waits until then
    public long End;
    public bool IsPaused;
    public long RemainingDelay;                                                           // the delay that was left when it was paused
    public bool IsOver;
    public volatile float Peak;                                                           // the highest sample of its last block, in the left channel
    public volatile bool IsFree = true;                                                   // released by the mixer: may play another sound

    public Voice Begin(Sound sound, float ownVolume, bool isOneShot, long start, double position = 0)
    {
        this.sound = sound;
        this.ownVolume = ownVolume;
        IsOneShot = isOneShot;
        Start = start;
        Position = position;
        // Ramps up from zero to avoid a click in the middle of a sound, or where a loop takes over.
        volume = position > 0 || source.Loops && !isOneShot || source.Bus == Bus.Ambience ? 0 : -1;
        End = long.MaxValue;
        IsPaused = false;
        RemainingDelay = 0;
        IsOver = IsFree = false;
        Peak = 0;
        filter = null;
        reader.Open(sound);
        return this;
    }

    public bool IsAtStart => Position == 0;
    public float Loudness => source.IsMute ? 0 : Math.Clamp(source.Volume, 0, 1) * ownVolume;
    public bool IsAudible(long now) => !IsPaused && !IsOver && Start < now + Mixer.BlockSize && Loudness > 0.001f;

    /// <summary>Adds the next block. Starts and ends are exact to the sample.</summary>
    public void Mix(Span<float> into, long now, float duck, bool isSilent)
    {
        if (IsPaused) FadeOut(into, isSilent);
        if (IsPaused || IsOver) return;
        if (Start >= now + Mixer.BlockSize) return;
        if (End <= now)
        {
            IsOver = true;
            return;
        }
        int from = (int)Math.Max(0, Start - now), to = (int)Math.Min(Mixer.BlockSize, End - now);
        double step = Math.Clamp((double)source.Pitch, 0, MaxStep * (double)Mixer.SampleRate / sound.SampleRate) * sound.SampleRate / Mixer.SampleRate;
        bool loops = source.Loops && !IsOneShot;
        if (!loops && step > 0) to = (int)Math.Min(to, from + Math.Ceiling((sound.SampleCount - Position) / step));
        if (to > from && !isSilent) Add(into, from, to, step, loops, Loudness * duck);

        Position += Math.Max(0, to - from) * step;
        if (loops) Position %= sound.SampleCount;
        else if (Position >= sound.SampleCount) IsOver = true;
        if (End <= now + Mixer.BlockSize) IsOver = true;
    }

    public void Postpone(long now)
    {
        long delay = now + Mixer.BlockSize - Start;
        Start += delay;
        if (End != long.MaxValue) End += delay;
    }

    /// <summary>Fades out, since sudden silence would click. A paused voice gets one block for that. A stopped one gets more, by keeping a share of
    /// its volume, or hooves and words would sound chopped. True while it can be heard.</summary>
    public bool FadeOut(Span<float> into, bool isSilent, float keptShare = 0)
    {
        float targetVolume = volume * keptShare > 0.01f && !isSilent ? volume * keptShare : 0;
        if (volume > 0 && !isSilent)
        {
            double step = Math.Clamp((double)source.Pitch, 0, MaxStep * (double)Mixer.SampleRate / sound.SampleRate) * sound.SampleRate / Mixer.SampleRate;
            bool loops = source.Loops && !IsOneShot;
            int to = loops || step <= 0 ? Mixer.BlockSize : (int)Math.Min(Mixer.BlockSize, Math.Ceiling((sound.SampleCount - Position) / step));
            if (to > 0) Add(into, 0, to, step, loops, targetVolume);
            if (targetVolume > 0) Position += to * step;
        }
        if (volume > 0) volume = targetVolume;
        return targetVolume > 0;
    }

    void Add(Span<float> into, int from, int to, double step, bool loops, float targetVolume)
    {
        int count = to - from;
        long first = (long)Math.Floor(Position) - 1;
        int needed = (int)(Position + (count - 1) * step) - (int)first + 3;
        reader.Read(first, needed, scratch, loops);

        var samples = filtered.AsSpan(0, count * 2);
        if (step == 1 && Position == Math.Floor(Position)) scratch.AsSpan(2, count * 2).CopyTo(samples);
        else Resample(samples, Position - first, step);

        ApplyLowPass(samples);
        source.Filter?.Invoke(filtered, 2);

        if (volume < 0) volume = targetVolume;
        // a sound that a loop follows ends at full level: it fades out while the loop fades in
        if (!loops && Position + count * step >= sound.SampleCount) targetVolume = 0;
        float volumeStep = (targetVolume - volume) / (targetVolume > 0 ? Mixer.BlockSize : count);
        float peak = 0;
        for (int i = 0; i < count; i++)
        {
            volume += volumeStep;
            into[(from + i) * 2] += samples[i * 2] * volume;
            into[(from + i) * 2 + 1] += samples[i * 2 + 1] * volume;
            peak = MathF.Max(peak, MathF.Abs(samples[i * 2]));
        }
        Peak = peak;
        volume = MathF.Max(volume, 0);                                                     // rounding below zero would count as not started
    }

    // A filter that is added or removed in the middle of a sound is faded over the whole block.
    void ApplyLowPass(Span<float> block)
    {
        var lowPass = source.LowPass is { IsLive: true } it ? it : null;
        if (lowPass == null && filter == null) return;
        bool isNew = filter == null;
        filter ??= [new(), new()];
        for (int channel = 0; channel < 2; channel++)
        {
            if (lowPass != null) filter[channel].Set(lowPass.Cutoff, lowPass.Resonance);
            if (isNew) filter[channel].Reset(block[channel]);
        }
        float wetRatio = isNew && !IsAtStart ? 0 : 1, wetStep = ((lowPass == null ? 0 : 1) - wetRatio) / block.Length;
        for (int i = 0; i < block.Length; i++) block[i] += (filter[i & 1].Process(block[i]) - block[i]) * (wetRatio += wetStep);
        if (lowPass == null) filter = null;
    }

    static void Resample(Span<float> into, double at, double step)
    {
        for (int i = 0; i < into.Length / 2; i++, at += step)
        {
            int index = (int)at;
            float t = (float)(at - index);
            for (int channel = 0; channel < 2; channel++)
            {
                int k = index * 2 + channel;
                float a = scratch[Math.Max(k - 2, channel)], b = scratch[k], c = scratch[k + 2], d = scratch[k + 4];
                into[i * 2 + channel] = b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            }
        }
    }

    public void Dispose()
    {
        reader.Dispose();
        IsFree = true;
    }
}

/// <summary>Second-order low-pass. Its state is the signal itself, so the cutoff may change during playback.</summary>
internal sealed class StateVariableFilter
{
    float cutoff = -1, resonance, a, b, c, bandState, lowState;

    public void Set(float newCutoff, float newResonance)
    {
        if (newCutoff == cutoff && newResonance == resonance) return;
        (cutoff, resonance) = (newCutoff, newResonance);
        float g = MathF.Tan(MathF.PI * Math.Clamp(cutoff, 10, Mixer.SampleRate * 0.45f) / Mixer.SampleRate);
        a = 1 / (1 + g * (g + 1 / (0.7071f * Math.Clamp(resonance, 1, 10))));
        b = g * a;
        c = g * b;
    }

    /// <summary>Sets the state as if this value had been playing for ever.</summary>
    public void Reset(float x) => (bandState, lowState) = (0, x);

    public float Process(float x)
    {
        float difference = x - lowState, band = a * bandState + b * difference, low = lowState + b * bandState + c * difference;
        (bandState, lowState) = (2 * band - bandState, 2 * low - lowState);
        return low;
    }
}
