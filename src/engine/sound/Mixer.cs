namespace Engine;

/// <summary>Sums all voices in blocks of 10 ms. Positions and starts are exact to the sample.
/// The main thread and the mixing thread share it under one short lock.</summary>
internal static class Mixer
{
    public const int SampleRate = 48000, BlockSize = 480, MaxVoices = 48;
    const float DuckAttack = 0.25f, DuckRelease = 0.8f;                                   // seconds; a spoken line waits until the others are ducked
    const float Ceiling = 0.891f;                                                         // -1 dB
    const float StopDecay = 0.3f;                                                         // of stopped voices, per block: silent after 40 ms

    // Gain of each bus while somebody speaks, in the order of Bus: -12, -14, -12, 0, -8 and -8 dB.
    // Everything stays audible: a world that falls silent with each line sounds broken.
    static readonly float[] DuckGains = [0.25f, 0.2f, 0.25f, 1, 0.4f, 0.4f];
    const float EffectDuckDepth = 0.2f;  // 2 dB: how far music is ducked under loud effects, else it hides the hooves

    public static readonly System.Threading.Lock Lock = new();
    static readonly List<Voice> voices = [], fadingVoices = [];
    static float[] next = new float[BlockSize * 2], last = new float[BlockSize * 2];
    static readonly float[][] busBuffers = [.. Enum.GetValues<Bus>().Select(_ => new float[BlockSize * 2])];
    static float duckAmount, effectDuckAmount, lastTargetGain = 1, lastGain = 1;
    static bool wasPaused;

    public static long Clock { get; private set; }                                        // mixed frames
    public static bool IsPaused;                                                          // with the whole program
    public static float Volume = 1;

    static Mixer() => Statics.OnReset(Reset);

    static void Reset()
    {
        lock (Lock)
        {
            foreach (var voice in voices) voice.Dispose();
            foreach (var voice in fadingVoices) voice.Dispose();
            voices.Clear();
            fadingVoices.Clear();
            Clock = 0;
            IsPaused = wasPaused = false;
            Volume = 1;
            duckAmount = effectDuckAmount = 0;
            lastTargetGain = lastGain = 1;
            Array.Clear(last);
        }
    }

    public static void Add(Voice voice)
    {
        lock (Lock)
        {
            if (voices.Count >= MaxVoices && Quietest() is { } quietest)
            {
                quietest.IsOver = true;
                Remove(quietest);
            }
            voices.Add(voice);
        }
    }

    public static void Remove(Voice voice)
    {
        if (voices.Remove(voice)) fadingVoices.Add(voice);
    }

    static Voice? Quietest()
    {
        Voice? quietest = null;
        foreach (var voice in voices)
            if (voice.IsOneShot && (quietest == null || voice.Loudness < quietest.Loudness)) quietest = voice;
        return quietest;
    }

    /// <summary>Mixes one block of interleaved stereo. The output is one block late, so that the limiter can look ahead.</summary>
    public static void Mix(Span<float> output, bool isSilent = false)
    {
        lock (Lock)
        {
            if (IsPaused)
            {
                if (wasPaused) output.Clear();
                else Ramp(last, output, 1, 0);                                            // the same block is played again on resume
                wasPaused = true;
                return;
            }
            Array.Clear(next);
            Duck();
            for (int i = fadingVoices.Count - 1; i >= 0; i--)
            {
                var voice = fadingVoices[i];
                if (voice.FadeOut(BufferOf(voice), isSilent, StopDecay)) continue;
                fadingVoices.RemoveAt(i);
                voice.Dispose();
            }
            float effectPeak = 0;
            for (int i = voices.Count - 1; i >= 0; i--)
            {
                var voice = voices[i];
                var bus = voice.Source.Bus;
                float duckGain = MathF.Pow(DuckGains[(int)bus], duckAmount);
                if (bus == Bus.Voice && duckAmount < 1 && voice.IsAtStart && voice.IsAudible(Clock)) voice.Postpone(Clock);
                else voice.Mix(BufferOf(voice), Clock, bus == Bus.Music ? duckGain * (1 - EffectDuckDepth * effectDuckAmount) : duckGain, isSilent);
                if (bus == Bus.Effects && voice.IsAudible(Clock)) effectPeak = Math.Max(effectPeak, voice.Peak * voice.Loudness * duckGain);
                if (!voice.IsOver) continue;
                voices.RemoveAt(i);
                voice.Dispose();
            }
            effectDuckAmount = Math.Max(Math.Clamp((effectPeak - 0.15f) / 0.2f, 0, 1), effectDuckAmount * 0.82f);  // all but gone after a tenth of a second
            if (AudioOutput.OnBusesMixed is { } listener) SumBuses(listener);
            Clock += BlockSize;
            if (!isSilent) Limit(output);
            if (wasPaused) Ramp(output, output, 0, 1);
            wasPaused = false;
        }
    }

    // With a listener, each bus is mixed into a buffer of its own.
    static float[] BufferOf(Voice voice) => AudioOutput.OnBusesMixed == null ? next : busBuffers[(int)voice.Source.Bus];

    static void SumBuses(Action<float[][]> listener)
    {
        listener(busBuffers);
        foreach (float[] track in busBuffers)
        {
            for (int i = 0; i < next.Length; i++) next[i] += track[i];
            Array.Clear(track);
        }
    }

    static void Ramp(ReadOnlySpan<float> block, Span<float> into, float from, float to)
    {
        for (int i = 0; i < into.Length; i++) into[i] = block[i] * (from + (to - from) * (i / 2) / BlockSize);
    }

    static void Duck()
    {
        bool hasSpeech = false, hasOthers = false;
        foreach (var voice in voices)
        {
            if (!voice.IsAudible(Clock)) continue;
            if (voice.Source.Bus == Bus.Voice) hasSpeech = true;
            else hasOthers = true;
        }
        if (hasSpeech) duckAmount = hasOthers ? Math.Min(1, duckAmount + BlockSize / (SampleRate * DuckAttack)) : 1;
        else duckAmount = Math.Max(0, duckAmount - BlockSize / (SampleRate * DuckRelease));
    }

    // The gain changes linearly within a block, and at no edge does it exceed what both adjacent blocks allow.
    static void Limit(Span<float> output)
    {
        float peak = 0f;
        for (int i = 0; i < next.Length; i++)
        {
            next[i] *= Volume;
            peak = Math.Max(peak, Math.Abs(next[i]));
        }
        float targetGain = peak > Ceiling ? Ceiling / peak : 1;
        float endGain = Math.Min(Math.Min(targetGain, lastTargetGain), lastGain + 0.02f);
        for (int i = 0; i < BlockSize; i++)
        {
            float gain = lastGain + (endGain - lastGain) * i / BlockSize;
            output[i * 2] = last[i * 2] * gain;
            output[i * 2 + 1] = last[i * 2 + 1] * gain;
        }
        (last, next, lastTargetGain, lastGain) = (next, last, targetGain, endGain);
    }
}
